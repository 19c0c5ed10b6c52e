#include "battle/stage/info/stage_info_bodies.h"
#include <fmt/format.h>
#include <algorithm>
#include "app/common_utility.h"
#include "battle/sim/quest/challenge_system.h"
#include "battle/stage/info/stage_item_info.h"
#include "battle/stage/info/stage_select_popup_panel.h"
#include "battle/stage/stage_data_manager.h"
#include "battle/stage/stage_look.h"
#include "net/find_rows.h"
#include "net/models.h"
#include "rewards/items/item_info.h"
#include "ui/ui_common_utility.h"

REGISTER(StageInfoBaseUI, Component, OnCloseBtnClicked)
REGISTER(SortieStageInfo, StageInfoBaseUI)
REGISTER(HeroShowStageInfo, StageInfoBaseUI)
REGISTER(ChallengeItemInfo, void)
REGISTER(StageInfoWithChallengeUI, StageInfoBaseUI)
REGISTER(StageInfoAllUI, StageInfoWithChallengeUI)
REGISTER(StageInfoWithDistressTrapUI, StageInfoBaseUI)
REGISTER(StageInfoNoChallengeUI, StageInfoWithDistressTrapUI)

using DB::Model::Quest;
using Utility::Const::ItemType;

namespace {
constexpr float IconPitch = 90;
constexpr float IconsInRow = 5;  // more are drawn smaller
constexpr int PrizeForAll = 2;   // DB::QuestChallenge::type

StageDataManager& Stages() { return StageDataManager::instance(); }

// Name and words of the first trap. False: the stage has none, and both are hidden.
bool ShowTrap(const Quest& quest, Ref<Text> name, Ref<Text> detail) {
  const auto traps = Stages().GetDistressTrapData(quest);
  name->GetObject().SetActive(!traps.empty());
  detail->GetObject().SetActive(!traps.empty());
  if (traps.empty()) return false;
  name->text = traps.front()->name;
  detail->text = traps.front()->detail;
  return true;
}

const DB::QuestChallenge* PrizeForAllChallenges(const Quest& quest) {
  return FindRow<DB::QuestChallenge>([&](auto& row) { return row.quest_id == quest.id && row.type == PrizeForAll; });
}

std::string ChallengeText(const std::vector<ChallengeData>& challenges, std::size_t index) {
  return index < challenges.size() ? ChallengeSystem::GetChallengeString(challenges[index]) : "";
}

// None: this kind of stage shows no level.
std::optional<int> BossLevel(const Quest& quest) {
  if (quest.IsEventSpecialBoss()) {
    const DB::UserSpecialRaid* raid = Stages().GetSpecialRaid(quest.id);
    return raid ? std::optional(raid->level) : std::nullopt;
  }
  if (StageType(quest.type) == StageType::EVENT_BOSS) return {};
  const DB::UserRaid* raid = Stages().GetRaid(quest.id);
  return raid ? raid->level : quest.difficulty;
}
}  // namespace

void StageInfoBaseUI::Initialize(const Quest& quest) {
  UICommonUtility::ShowHideChildGo(TeamIconGo, fmt::format("TeamIcon{}", quest.team_id));
  NoTeamGo->SetActive(quest.team_id == 0);
  FavorablePropertyText->text = UICommonUtility::GetPropertyString(quest);
  UICommonUtility::ShowHideChildGo(PropertyGo, fmt::format("Attr{:02}", quest.element_bonus));
  NoPropertyGo->SetActive(quest.element_bonus == 0);
  StageLook::ShowDifficulty(DifficultyIconGo, quest);
  initializeItem(quest);
  initializeTrap(quest);
}

void StageInfoBaseUI::initializeItem(const Quest& quest) {
  auto prizes = Stages().GetQuestPrize(quest);
  std::erase_if(prizes, [](auto* prize) { return ItemType(prize->type) == ItemType::KISEKI; });
  CommonUtility::DestroyAllChilds(ItemRoot);
  for (std::size_t i = 0; i < prizes.size(); ++i) {
    const Ref<Object> icon = Copy(ItemTemplate, ItemRoot, Keep::Nothing);
    icon->SetLocalPosition({float(i) * IconPitch, 0, 0});
    icon->Get<StageItemInfo>()->Initialize(*prizes[i]);
  }
  const float scale = std::min(1.f, IconsInRow / float(std::max<std::size_t>(prizes.size(), 1)));
  ItemRoot->Parent()->SetLocalScale({scale, scale, 1});
  NoItemTextGo->SetActive(prizes.empty());
}

void StageInfoBaseUI::initializeTrap(const Quest& quest) {
  const bool trapped = ShowTrap(quest, TrapGo->Get<Text>("TitleText"), TrapGo->Get<Text>("Text"));
  TrapGo->Child("NoTrapText")->SetActive(!trapped);
}

void StageInfoBaseUI::OnCloseBtnClicked() { GetObject().GetAbove<StageSelectPopupPanel>()->OnCloseBtnClicked(); }

void SortieStageInfo::Initialize(const Quest& quest) {
  StageInfoBaseUI::Initialize(quest);
  BossNameText->text = quest.name;
  StageLook::ShowBossPoster(PosterImage, quest);
  const std::optional<int> level = BossLevel(quest);
  LvText->GetObject().SetActive(level.has_value());
  if (level) LvText->text = fmt::format("Lv.{}", *level);
}

void HeroShowStageInfo::Initialize(const Quest& quest) {
  StageInfoBaseUI::Initialize(quest);
  initializeChallengeList(quest);
  StageLook::ShowTitle(StageTitleGo, quest);
}

void HeroShowStageInfo::initializeChallengeList(const Quest& quest) {
  const DB::QuestChallenge* prize = PrizeForAllChallenges(quest);
  ChallengeCompleteGo->SetActive(prize != nullptr);
  if (prize)
    ChallengeCompleteGo->Get<ItemInfoUI>()->Initialize(prize->prize_id, prize->prize_num, ItemType(prize->prize_type));
  ChallengeCompleteGo->Child("Cmn_GetStamp01")->SetActive(Stages().IsAllChallengeClear(quest));

  const auto challenges = Stages().GetChallengeData(quest);
  for (std::size_t i = 0; i < ChallengeGoList.size(); ++i) {
    UICommonUtility::ShowHideGo(ChallengeGoList[i], Stages().IsChallengeClear(quest, int(i)));
    ChallengeGoList[i]->Get<Text>("Text")->text = ChallengeText(challenges, i);
  }
}

void StageInfoWithChallengeUI::Initialize(const Quest& quest) {
  StageInfoBaseUI::Initialize(quest);
  ChallengeClearGo->SetActive(Stages().IsAllChallengeClear(quest));
  const auto challenges = Stages().GetChallengeData(quest);
  if (challenges.empty()) return;
  for (std::size_t i = 0; i < ChallengeItemList.size(); ++i) {
    const ChallengeItemInfo& row = ChallengeItemList[i];
    const bool cleared = Stages().IsChallengeClear(quest, int(i));
    row.Info->GetObject().Parent()->SetActive(true);
    row.Info->text = ChallengeText(challenges, i);
    row.CheckGo->SetActive(cleared);
    row.UnCheckGo->SetActive(!cleared);
  }
}

void StageInfoAllUI::Initialize(const Quest& quest) {
  StageInfoWithChallengeUI::Initialize(quest);
  ShowTrap(quest, DistressTrapText, DistressTrapInfoText);
}

void StageInfoWithDistressTrapUI::Initialize(const Quest& quest) {
  StageInfoBaseUI::Initialize(quest);
  ShowTrap(quest, DistressTrapText, DistressTrapInfoText);
}
