#include "battle/screens/results/battle_result_summary_ui.h"

#include <fmt/format.h>

#include "app/task_manager.h"
#include "assets/audio_manager.h"
#include "battle/screens/running_battle.h"
#include "battle/sim/battle_manager.h"
#include "battle/sim/battle_resources.h"
#include "battle/sim/quest/challenge_system.h"
#include "battle/sim/quest/drop_item_manager.h"
#include "battle/stage/stage_data_manager.h"
#include "battle/stage/stage_look.h"
#include "net/item_manager.h"
#include "net/models.h"
#include "net/records/events.h"
#include "net/table_manager.h"
#include "rewards/items/item_info.h"
#include "rewards/receive_prize_util.h"
#include "rewards/results/receives_result_list_popups.h"
#include "rewards/results/receives_result_single_popup.h"
#include "ui/pop_up_manager.h"
#include "ui/showing.h"

REGISTER(BattleResultNoChallengeUI, Component)
REGISTER(BattleResultWithChallengeUI, BattleResultNoChallengeUI)

using PopUpType = PopUpManager::PopUpType;
using Utility::Const::ItemType;

namespace {
constexpr const char* kSounds = "SE_Common";
constexpr float kCountingTime = 1.5f;
constexpr float kItemPitch = 100;
constexpr float kPointLineHeight = 56;  // the window with challenges has no room to spare for it
constexpr int kAllClearReward = 2;      // DB::QuestChallenge::type

BattleManager& Battle() { return *BattleManager::instance(); }

Task ShowReward(ReceivesResultSinglePopup::Type type, Utility::BaseItemData item, int eventPoint = 0) {
  const auto popup = PopUpManager::OpenPopUp<ReceivesResultSinglePopup>(PopUpType::ReceivesResultSingle);
  popup->Open(type, item, false, false, eventPoint);
  co_await UntilHidden(popup->GetObject());
}

void ShowPrize(Ref<Object> cell, std::int64_t challenge) {
  const auto* row = TableManager<DB::QuestChallenge>::Get(challenge);
  if (!row) return;
  cell->SetActive(true);
  cell->Get<ItemInfoUI>()->Initialize(row->prize_id, row->prize_num, ItemType(row->prize_type));
}
}  // namespace

void BattleResultNoChallengeUI::Initialize(int kiseki, int eventPoint, const API::RecievePrizeResult& reply,
                                           std::vector<Ref<Animator>> animators) {
  oriKiseki = kiseki;
  oriEventPoint = eventPoint;
  extras = reply;
  animatorList = std::move(animators);
  isFin = false;
  TaskManager::StartCoroutine(doEffect());
  showTitles();
  showHero();
}

void BattleResultNoChallengeUI::showTitles() {
  HeroShowTitleGo->SetActive(IsShow(RunningBattle::Type()));
  SortieTitleGo->SetActive(IsBossFight(RunningBattle::Type()));
  StageLook::ShowTitle(HeroShowTitleGo, RunningBattle::Quest());
  RunningBattle::ShowBoss(SortieTitleGo->Get<Text>("TitleText"), SortieTitleGo->Get<Text>("LvText"));
  StageLook::ShowDifficulty(DifficultyIconGo, RunningBattle::Quest());
}

void BattleResultNoChallengeUI::showHero() {
  const auto& heroes = RunningBattle::Heroes();
  const Ref<Figure> leader = heroes.empty() ? Ref<Figure>() : heroes.front()->UnitGo->GetBelow<Figure>(WithHidden);
  if (!leader) return;
  HeroFigure->Get<Figure>()->hero = leader->hero;
  HeroFigure->SetActive(true);
  HeroFigure->Get<Animator>()->Play("win", 0, 0);
}

Task BattleResultNoChallengeUI::doEffect() {
  // Each is a task of its own: after an error in one, the player can still leave.
  co_await TaskManager::StartCoroutine(doAnimatorEffect());
  co_await TaskManager::StartCoroutine(doAcquireKisekiEffect());
  co_await TaskManager::StartCoroutine(doEventPointEffect());
  co_await Seconds(.1f);
  co_await TaskManager::StartCoroutine(doChallengeEffect());
  co_await TaskManager::StartCoroutine(doItemEffect());
  co_await TaskManager::StartCoroutine(ReceivePrizeUtil::ShowExtras(extras));
  isFin = true;
}

Task BattleResultNoChallengeUI::doAnimatorEffect() {
  co_await Until([this] { return BattleUtility::IsAnimFin(animatorList); });
}

// ---- kiseki ---------------------------------------------------------------------------------------------------------

Task BattleResultNoChallengeUI::doAcquireKisekiEffect() {
  const int held = Utility::ItemManager::GetNum(ItemType::KISEKI);
  const int gain = held - oriKiseki;
  KisekiAcquireNumText->Child("../..")->SetActive(true);
  if (gain > 0) co_await countKiseki(gain);
  KisekiAcquireNumText->text = fmt::format("+ {}", gain);
  co_await NextFrame();
  KisekiNumText->text = fmt::format("（ 　所持数　{}）", held);
  KisekiNumText->Child("../..")->SetActive(true);
}

Task BattleResultNoChallengeUI::countKiseki(int gain) {
  const std::size_t digits = std::to_string(gain).size();
  AudioManager::Play(kSounds, "SE_Battle_Res_Exp");
  for (float elapsed = 0; elapsed < kCountingTime; elapsed += Clock::delta) {
    KisekiAcquireNumText->text = fmt::format("+ {:0{}}", int(float(gain) * elapsed / kCountingTime), digits);
    co_await NextFrame();
    if (Pointer::Pressed()) break;
  }
  AudioManager::Stop(kSounds);
}

// ---- an event's points ----------------------------------------------------------------------------------------------

Task BattleResultNoChallengeUI::doEventPointEffect() {
  const bool givesPoints = RunningBattle::Type() == StageType::EVENT_BOSS;
  AcquiretEventPointNumText->Child("../../..")->SetActive(givesPoints);
  if (!givesPoints) {
    co_await NextFrame();
    co_return;
  }
  const int points = StageDataManager::instance().GetEventPoint(Battle().EventID);
  AcquiretEventPointNumText->text = fmt::format("+ {}", points - oriEventPoint);
  EventPointNumText->text = fmt::format("（pt所持数　{}）", points);
  co_await showPointRewards(points);
}

// Those that this battle's points have reached.
Task BattleResultNoChallengeUI::showPointRewards(int points) {
  std::vector<Utility::BaseItemData> items;
  for (const DB::EventBattlePointReward& row : TableManager<DB::EventBattlePointReward>::GetData()) {
    if (row.event_id != Battle().EventID || row.total_point <= oriEventPoint || row.total_point > points) continue;
    if (const auto item = Utility::ItemManager::GetItem(ItemType(row.reward_type), row.reward_id, row.reward_amount))
      items.push_back(*item);
  }
  if (items.size() == 1) {
    co_await ShowReward(ReceivesResultSinglePopup::Type::EVENT_BATTLE, items.front(), points);
  } else if (!items.empty()) {
    const auto popup =
        PopUpManager::OpenPopUp<ReceivesResultMultipleEventPopup>(PopUpType::ReceivesResultMultipleEvent);
    popup->OpenEventBattleReward(items, points);
    co_await UntilHidden(popup->GetObject());
  }
}

// ---- drops ----------------------------------------------------------------------------------------------------------

Task BattleResultNoChallengeUI::doItemEffect() {
  const DropItemManager& drops = *Battle().DropItemMgr;
  ItemRoot->Parent()->SetActive(true);
  for (const int type : drops.ItemTypes()) {
    if (ItemType(type) == ItemType::KISEKI) continue;
    for (const BattleUnitData::ItemInfo& item : drops.GetOwnedItemNum(type)) {
      const float x = kItemPitch * float(ItemRoot->ChildCount());
      const Ref<Object> icon = Copy(ItemTemplate, ItemRoot, Keep::Nothing);
      icon->SetLocalPosition({x, 0, 0});
      icon->Get<ItemInfoUI>()->Initialize(item.ItemID, item.ItemNum, ItemType(type));
    }
  }
  NoListTextGo->SetActive(ItemRoot->ChildCount() == 0);
  co_await playDropItemEffect();
  PresentBoxGo->SetActive(!extras.to_presento_box_results.empty());
}

Task BattleResultNoChallengeUI::playDropItemEffect() {
  for (Ref<Object> icon : ItemRoot->Children()) {
    icon->SetActive(true);
    AudioManager::Play(kSounds, "SE_Battle_Res_Item");
    co_await Frames(5);
  }
}

// ---- challenges -----------------------------------------------------------------------------------------------------

Task BattleResultNoChallengeUI::doChallengeEffect() { co_await NextFrame(); }

void BattleResultWithChallengeUI::Initialize(int kiseki, int eventPoint, const API::RecievePrizeResult& reply,
                                             bool challengeAllClear, std::vector<Ref<Animator>> animators) {
  oriChallengeAllClear = challengeAllClear;
  if (RunningBattle::Type() == StageType::EVENT_BOSS) Get<Rect>()->size.y += kPointLineHeight;
  BattleResultNoChallengeUI::Initialize(kiseki, eventPoint, reply, std::move(animators));
}

Task BattleResultWithChallengeUI::doChallengeEffect() {
  const Ref<ChallengeSystem> challenges = Battle().ChallengeSys;
  const Ref<Object> panel = ChallengeGoList.front()->Parent();
  oriChallengeAllClear = challenges->IsAllClear().value_or(oriChallengeAllClear);
  panel->SetActive(true);
  for (int slot = 0; Ref<Object> row : ChallengeGoList) {
    const std::string words = challenges->GetChallengeString(slot);
    row->SetActive(!words.empty());
    row->Get<Text>("Text")->text = words;
    row->Child("On")->SetActive(challenges->WasClearedBefore(slot));
    ++slot;
  }
  co_await Until([panel] { return BattleUtility::IsAnimFin(panel->Get<Animator>()); });

  for (int slot = 0; Ref<Object> row : ChallengeGoList) {
    const Ref<Object> star = row->Child("On");
    const std::int64_t challenge = challenges->Datas[std::size_t(slot)].ChallengeId;
    const bool isMet = challenges->IsChallengeClear(slot++);
    row->Child("Off")->SetActive(!isMet);
    if (!isMet || star->Active()) continue;
    ShowPrize(row->Child("Prize"), challenge);
    star->SetActive(true);
    star->Get<Animator>()->Play("In", 0, 0);
    AudioManager::Play(kSounds, "SE_Battle_Res_Stamp");
  }
  co_await showAllClearReward();
  co_await Seconds(.5f);
}

Task BattleResultWithChallengeUI::showAllClearReward() {
  const DB::Model::Quest& quest = RunningBattle::Quest();
  if (oriChallengeAllClear || !StageDataManager::instance().IsAllChallengeClear(quest)) co_return;
  for (const DB::QuestChallenge& row : TableManager<DB::QuestChallenge>::GetData()) {
    if (row.quest_id != quest.id || row.type != kAllClearReward) continue;
    const auto item = Utility::ItemManager::GetItem(ItemType(row.prize_type), row.prize_id, row.prize_num);
    if (!item) co_return;
    co_await Seconds(.6f);  // the last star lands before the popup covers it
    co_await ShowReward(ReceivesResultSinglePopup::Type::BATTLE_CHALLENGE_POPUP, *item);
    co_return;
  }
}
