#include "battle/stage/info/special_boss_confirmation_ui.h"
#include <fmt/format.h>
#include "app/unity_android.h"
#include "battle/sim/quest/quest_data_manager.h"
#include "battle/stage/stage_data_manager.h"
#include "battle/stage/stage_look.h"
#include "net/models.h"
#include "net/records/events.h"
#include "ui/ui_common_utility.h"

REGISTER(SpecialBossConfirmationUI, Component, OnRulseOnBtnClicked, OnCloseBtnClicked)

namespace {
const BattleUnitData* BossOf(std::int64_t quest) {
  const QuestData* data = QuestDataManager::instance().GetQuestData(quest);
  if (!data) return nullptr;
  for (const WaveData& wave : data->QuestInfo.WaveList)
    for (const BattleUnitData& unit : wave.BattleUnitDataList)
      if (unit.IsBoss) return &unit;
  return nullptr;
}
}  // namespace

void SpecialBossConfirmationUI::Initialize(std::int64_t event, std::int64_t quest, Callback<void()> repalBtnClicked) {
  const auto& stages = StageDataManager::instance();
  if (!stages.GetQuest(quest)) return;
  questID = quest;
  onRepalBtnClicked = repalBtnClicked;
  StopTasks();
  GetObject().SetActive(true);

  const DB::EventBattle* battle = stages.GetEventBattle(event, quest);
  StageLook::ShowBossStand(battle ? battle->boss_stand : "", AdvCharacter, ShadowAdvCharacter);
  NameText->text = stages.GetQuest(quest)->name;
  PointNumText->text = std::to_string(battle ? battle->reward_event_point : 0);

  const DB::UserSpecialRaid* raid = stages.GetSpecialRaid(quest);
  LvText->GetObject().Parent()->SetActive(raid != nullptr);
  RemainTimeText->GetObject().Parent()->SetActive(raid != nullptr);
  UICommonUtility::ShowHideButton(FightButton, raid != nullptr);
  if (raid) LvText->text = std::to_string(raid->level);
  ShowStrength();
  Every(0, 1, {this, &SpecialBossConfirmationUI::updateRemainTime});
  UnityAndroid::VolatilityEscapeCallback({this, &SpecialBossConfirmationUI::OnCloseBtnClicked});
}

void SpecialBossConfirmationUI::ShowStrength() {
  const BattleUnitData* boss = BossOf(questID);
  const DB::UserSpecialRaid* raid = StageDataManager::instance().GetSpecialRaid(questID);
  const int whole = boss ? boss->HP : 0;
  const int left = raid ? raid->health : whole;
  HpGauge->fill = whole > 0 ? float(left) / float(whole) : 0;
  HpText->text = fmt::format("{}/{}", left, whole);
  UICommonUtility::ShowHideChildGo(AttrGo, boss ? std::to_string(boss->Property) : "");
}

void SpecialBossConfirmationUI::updateRemainTime() {
  const auto& stages = StageDataManager::instance();
  RemainTimeText->text = UICommonUtility::GetRemainingTimeString(stages.GetLeftTime(*stages.GetQuest(questID)));
}

// The back key is given up first: the fight may answer with a message that takes it.
void SpecialBossConfirmationUI::OnRulseOnBtnClicked() {
  OnCloseBtnClicked();
  onRepalBtnClicked();
}

void SpecialBossConfirmationUI::OnCloseBtnClicked() {
  UnityAndroid::ReleaseVolatilityEscapeCallback();
  StartTask(waitForClose());
}

Task SpecialBossConfirmationUI::waitForClose() {
  co_await NextFrame();
  GetObject().SetActive(false);
}
