#include "battle/stage/skip/battle_skip_result_panel.h"
#include <fmt/format.h>
#include <algorithm>
#include "app/common_utility.h"
#include "app/unity_android.h"
#include "assets/audio_manager.h"
#include "battle/screens/results/battle_rank_up_ui.h"
#include "battle/screens/results/lv_up_slider_anim_manager.h"
#include "battle/screens/results/result_steps.h"
#include "battle/sim/battle_utility.h"
#include "battle/sim/quest/quest_data_manager.h"
#include "battle/sim/special_attack_data_manager.h"
#include "battle/stage/prepare_battle_scene.h"
#include "battle/stage/skip/stage_skip_confirmation_ui.h"
#include "battle/stage/stage_data_manager.h"
#include "battle/stage/stage_look.h"
#include "cards/card_data_manager.h"
#include "decks/deck_edit_manager.h"
#include "home/shell/header_controller.h"
#include "net/item_manager.h"
#include "net/models.h"
#include "net/table_manager.h"
#include "rewards/items/item_info.h"
#include "rewards/receive_prize_util.h"

REGISTER(BattleSkipResultPanel, AppFw::PanelBase, OnOkBtnClicked, OnCancelBtnClicked)

using namespace ResultSteps;
using Utility::Const::ItemType;

namespace {
constexpr const char* Sounds = "SE_Common";
constexpr const char* CountingSound = "SE_Battle_Res_Exp";
constexpr float ItemPitch = 100;

// Each thing once, with its whole amount; diamonds and kiseki are no items.
std::vector<DB::QuestPrize> DroppedItems(const std::string& prizeIDs) {
  std::vector<DB::QuestPrize> items;
  for (const std::int64_t id : NumbersIn(prizeIDs)) {
    const DB::QuestPrize* prize = TableManager<DB::QuestPrize>::Get(id);
    if (!prize) Log::Error(fmt::format("a skip has dropped the unknown prize {}", id));
    if (!prize || prize->type <= int(ItemType::KISEKI)) continue;
    const auto same = std::ranges::find_if(
        items, [prize](auto& item) { return item.type == prize->type && item.prize_id == prize->prize_id; });
    if (same == items.end())
      items.push_back(*prize);
    else
      same->num += prize->num;
  }
  return items;
}

// -1 for an empty deck.
int CheeringSlot(const DeckData& deck) {
  const int chosen = DeckEditManager::instance().GetRandomHeroIDIndex(deck);
  if (chosen >= 0 && deck.CardIDList[std::size_t(chosen)] != 0) return chosen;
  std::vector<int> filled;
  for (int slot = 0; slot < DeckData::MAX_CARD_NUM; ++slot)
    if (deck.CardIDList[std::size_t(slot)] != 0) filled.push_back(slot);
  return filled.empty() ? -1 : filled[std::size_t(Random::LookInt(0, int(filled.size())))];
}

Task Appear(Ref<Object> block) {
  block->SetActive(true);
  co_await Until([block] { return block->Get<Animator>()->Finished(); });
}
}  // namespace

void BattleSkipResultPanel::Initialize(SkipOutcome skipped) {
  outcome = std::move(skipped);
  quest = StageDataManager::instance().GetQuest(outcome.questID);
  UpdateSpecialAttackGauge();
  ShowHeading();
  disableAllGo();
  HeaderController::HideHeader();
  HeaderController::HideFooter();
  if (GetObject().Active()) {
    StartSequence();
    return;
  }
  UnityAndroid::StackEscapeCallback({this, &BattleSkipResultPanel::OnBackKey});
  Show();
  StartTask(loadSDCharacter());
}

Task BattleSkipResultPanel::DoAwake() {
  lvUpSliderMgr = Get<LvUpSliderAnimManager>();
  co_await NextFrame();
}

Task BattleSkipResultPanel::OnBusiness() {
  StartSequence();
  co_await NextFrame();
}

void BattleSkipResultPanel::UpdateSpecialAttackGauge() {
  const QuestData* data = QuestDataManager::instance().GetQuestData(outcome.questID);
  if (!data) return;
  auto& gauge = SpecialAttackDataManager::instance();
  int value = gauge.SpecialAttackValue();
  for (const WaveData& wave : data->QuestInfo.WaveList)
    for (const BattleUnitData& enemy : wave.BattleUnitDataList) value += BattleUtility::SpecialAttackGain(enemy.IsBoss);
  gauge.SetSpecialAttackValue(value);
  gauge.Save();
}

void BattleSkipResultPanel::ShowHeading() {
  if (quest->team_id == 0)
    StageLook::ShowTitle(TitleGo, "Joint", *quest);  // also in an event
  else
    StageLook::ShowTitle(TitleGo, *quest);
  StageLook::ShowDifficulty(DifficultyGo, *quest);
}

Task BattleSkipResultPanel::loadSDCharacter() {
  if (SdGo) Destroy(SdGo);
  const DeckData& deck = DeckEditManager::instance().GetDeckData(outcome.deckIndex);
  const int slot = CheeringSlot(deck);
  if (slot < 0) co_return;
  const std::int64_t hero = CardDataManager::instance().GetHeroID(deck.CardIDList[std::size_t(slot)]);
  SdGo = co_await BattleUtility::GetBattleUnitGo(deck.ClothIDList[std::size_t(slot)]);
  if (!SdGo) co_return;
  SdGo->SetParent(Child("BackCanvas/SkipResult/Frm/Group"), Keep::Nothing);
  SdGo->SetLocalPosition({375, 45, 0});
  SdGo->SetLocalScale({100, 100, 100});
  SdGo->SetActive(true);
  SdGo->GetBelow<Animator>()->Play("win", 0, 0);
  AudioManager::Play(fmt::format("VO_Battle_{}", hero), "VO_BATTLE_116");
}

void BattleSkipResultPanel::disableAllGo() {
  for (const auto& block : {UserRankGo, ExpGo, TrustGo, KisekiAcquisitionGo, KisekiPossessionGo, ItemListGo,
                            CancelBtnGo, OkBtnGo, DescriptionGo})
    block->SetActive(false);
}

// ---- the sequence ---------------------------------------------------------------------------------------------------
void BattleSkipResultPanel::StartSequence() {
  sequence.Stop();
  sequence = StartTask(doInitialize());
}

Task BattleSkipResultPanel::doInitialize() {
  backCanvasAnimator->Play("In", 0, 0);
  co_await Until([this] { return backCanvasAnimator->Finished(); });
  co_await ShowUserRank();
  co_await CountUp(ExpGo, GreatestGain(outcome.oriExp, &DB::UserCard::exp), 1.5f, false,
                   quest->card_exp > 0 ? "MAX" : "+ 0");
  co_await ShowTrust();
  co_await ShowKiseki();
  co_await ShowItems();
  co_await ReceivePrizeUtil::ShowExtras(outcome.reply);
  if (const std::int64_t sortie = co_await OfferSortie())
    co_await onClose(sortie);
  else
    onOtherBtn();
}

Task BattleSkipResultPanel::ShowUserRank() {
  const RankProgress before(outcome.oriUserExp);
  const int gained = Player().rank_point - outcome.oriUserExp;
  const Ref<Image> gauge = UserRankGo->Get<Image>("Cmn_Slc_BattleResultUserGauge01");
  UserRankGo->Get<Text>("RankNumText")->text = std::to_string(before.rank);
  UserRankGo->Get<Text>("GetNumText")->text = fmt::format("+{}", gained);
  UserRankGo->Get<Text>("NextLvText")->text = before.NextText();
  gauge->fill = before.Fill();
  co_await Appear(UserRankGo);

  AudioManager::Play(Sounds, CountingSound);
  lvUpSliderMgr->AddLvUpSliderAnim(gauge, before.rank, float(before.reached), float(before.width), float(gained), 3,
                                   {this, &BattleSkipResultPanel::onUserRankValueChanged},
                                   {this, &BattleSkipResultPanel::onUserRankUp});
  co_await Until([this] { return !lvUpSliderMgr->IsRunning(); });
  AudioManager::Stop(Sounds);
  const RankProgress now(Player().rank_point);
  UserRankGo->Get<Text>("RankNumText")->text = std::to_string(now.rank);
  UserRankGo->Get<Text>("NextLvText")->text = now.NextText();
  if (now.rank == before.rank) co_return;

  const int bpAfterCost = std::max(0, outcome.oriBp - StageDataManager::instance().QuestCost);
  battleRankUpUI->OnUserRankUp(before.rank, now.rank, bpAfterCost, outcome.oriMaxBp);
  co_await Seconds(.5f);
  co_await NextTap();
  battleRankUpUI->CloseUserRankUp();
}

void BattleSkipResultPanel::onUserRankValueChanged(LvUpSliderAnim& anim) {
  UserRankGo->Get<Text>("NextLvText")->text = CountdownText(anim.MaxValue, anim.CurrnetValue);
}

void BattleSkipResultPanel::onUserRankUp(LvUpSliderAnim& anim) {
  anim.MaxValue = float(WidthOfRank(anim.CurrentLv));
  UserRankGo->Get<Text>("RankNumText")->text = std::to_string(anim.CurrentLv);
}

int BattleSkipResultPanel::GreatestGain(const std::map<std::int64_t, int>& before, int DB::UserCard::* value) {
  int greatest = 0;
  for (const auto [id, had] : before)
    if (const DB::UserCard* card = CardDataManager::instance().GetUserCard(id))
      greatest = std::max(greatest, card->*value - had);
  return greatest;
}

Task BattleSkipResultPanel::CountUp(Ref<Object> block, int gain, float seconds, bool withSound, const char* none) {
  const Ref<Text> number = block->Get<Text>("GetNumText");
  number->text = gain > 0 ? "+ 0" : none;
  co_await Appear(block);
  if (gain <= 0) co_return;
  lvUpSliderMgr->AddNumAnim(
      0, gain, seconds, {number, [number](NumAnim& anim) { number->text = fmt::format("+ {}", anim.CurrentValue); }});
  if (withSound) AudioManager::Play(Sounds, CountingSound);
  co_await Until([this] { return !lvUpSliderMgr->IsRunning(); });
  if (withSound) AudioManager::Stop(Sounds);
}

Task BattleSkipResultPanel::ShowTrust() {
  co_await CountUp(TrustGo, GreatestGain(outcome.oriTrust, &DB::UserCard::trust), .5f, true,
                   quest->trust > 0 ? "MAX" : "+ 0");
  std::vector<TrustRankUp> rankUps;
  for (const auto [hero, trust] : DeckEditManager::instance().GetDeckData(outcome.deckIndex).GetUnitTrustValue()) {
    const auto before = outcome.oriUnitTrstValueDict.find(hero);
    const int oldRank = before == outcome.oriUnitTrstValueDict.end() ? 1 : TrustRankOf(before->second);
    const int newRank = TrustRankOf(trust);
    if (oldRank < newRank) rankUps.push_back({hero, newRank, oldRank});
  }
  co_await ShowTrustRankUps(battleRankUpUI, rankUps);
}

Task BattleSkipResultPanel::ShowKiseki() {
  const int held = Utility::ItemManager::GetNum(ItemType::KISEKI);
  co_await CountUp(KisekiAcquisitionGo, int(held - outcome.oriKiseki), 1.5f, true);
  co_await Seconds(.5f);
  KisekiPossessionGo->SetActive(true);
  KisekiPossessionGo->Get<Text>("HoldText")->text = fmt::format("（ 　所持数　{}）", held);
  co_await Seconds(.5f);
}

Task BattleSkipResultPanel::ShowItems() {
  const std::vector<DB::QuestPrize> items = DroppedItems(outcome.reply.prize_csv);
  const Ref<Object> root = ItemListGo->Child("ItemRoot");
  CommonUtility::DestroyAllChilds(root);
  ItemListGo->Child("NoListText")->SetActive(items.empty());
  ItemListGo->Child("PresentBox")->SetActive(!outcome.reply.to_presento_box_results.empty());
  co_await Appear(ItemListGo);
  for (std::size_t i = 0; i < items.size(); ++i) {
    const Ref<Object> cell = Copy(ItemListGo->Child("Item01"), root, Keep::Nothing);
    cell->SetActive(true);
    cell->SetLocalPosition({float(i) * ItemPitch, 0, 0});
    cell->Get<ItemInfoUI>()->Initialize(items[i].prize_id, items[i].num, ItemType(items[i].type));
    co_await Frames(5);
  }
}

TaskOf<std::int64_t> BattleSkipResultPanel::OfferSortie() {
  const DB::Model::Quest* sortie = NewSortie(outcome.sortieIDList);
  if (!sortie) co_return 0;
  Answer<bool> goesThere;
  const Callback<void(bool)> decide = goesThere;
  battleRankUpUI->OnSortieOccured(*sortie, {this, [decide] { decide(false); }}, {this, [decide] { decide(true); }});
  const bool toSortie = co_await goesThere;
  co_return toSortie ? sortie->id : 0;
}

// ---- the end --------------------------------------------------------------------------------------------------------
void BattleSkipResultPanel::onOtherBtn() {
  for (const auto& part : {CancelBtnGo, OkBtnGo, DescriptionGo}) part->SetActive(true);
  DescriptionGo->Get<Text>("Group/NecessaryBp/Text")->text = StageLook::CostText();
  DoUpdate();
}

// Battle points come back while the player looks, by time or by an item.
void BattleSkipResultPanel::DoUpdate() {
  if (DescriptionGo->Active()) DescriptionGo->Get<Text>("Group/Bp/NumText")->text = StageLook::BpText();
}

void BattleSkipResultPanel::OnOkBtnClicked() {
  if (!sequence.Running()) stageSkipConfirmation->ActionSkip({this, &BattleSkipResultPanel::disableAllGo});
}

void BattleSkipResultPanel::OnCancelBtnClicked() {
  if (!sequence.Running()) sequence = StartTask(onClose(outcome.questID));
}

// The key is this screen's for as long as it is shown: below it lies that of the hidden header.
void BattleSkipResultPanel::OnBackKey() {
  if (CancelBtnGo->Active()) OnCancelBtnClicked();
}

Task BattleSkipResultPanel::onClose(std::int64_t nextQuest) {
  backCanvasAnimator->Play("Out", 0, 0);
  co_await Until([this] { return backCanvasAnimator->Finished(); });
  if (SdGo) Destroy(SdGo);
  disableAllGo();
  UnityAndroid::ReleaseEscapeCallback({this, &BattleSkipResultPanel::OnBackKey});
  GetObject().GetAbove<PrepareBattleScene>()->OnToSelectDeckBtnClicked(nextQuest, outcome.eventID);
  HeaderController::ShowFooter();
  HeaderController::ShowHeader();
}
