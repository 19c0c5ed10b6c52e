#include "battle/screens/results/battle_win_ui.h"

#include <fmt/format.h>
#include <algorithm>

#include "app/task_manager.h"
#include "assets/audio_manager.h"
#include "battle/screens/results/battle_rank_up_ui.h"
#include "battle/screens/results/card_state_ui.h"
#include "battle/screens/results/lv_up_slider_anim_manager.h"
#include "battle/screens/running_battle.h"
#include "battle/sim/battle_manager.h"
#include "battle/sim/battle_utility.h"
#include "cards/card_data_manager.h"
#include "net/models.h"

REGISTER(BattleWinUI, Component)

using ResultSteps::NextTap;
using ResultSteps::RankProgress;
using ResultSteps::TrustRankUp;
using RunningBattle::Heroes;

namespace {
constexpr const char* kSounds = "SE_Common";
constexpr int kRankLayer = 0, kCellLayer = 1, kPromptLayer = 3;
constexpr float kWings = 133;  // left of the stage, out of sight
constexpr float kWalkOffDistance = 20, kWalkOffTime = 1.5f;

void PlayVictoryMusic() {
  AudioManager::Play("BGM_Battle", "Battle_BGM_012", "", 0, true);
  AudioManager::PlayCoroutine(.64f, kSounds, "SE_Battle_Succes");
  if (Heroes().empty()) return;
  const Ref<BattleUnit> speaker = Heroes()[std::size_t(Random::LookInt(0, int(Heroes().size())))];
  AudioManager::Play(fmt::format("VO_Battle_{}", speaker->BattleUnitData.HeroID), "VO_BATTLE_116");
}

Task HeroesHaveArrived() {
  co_await Until([] { return BattleUtility::IsFinMove(true); });
}
}  // namespace

void BattleWinUI::Initialize(int userExp, int bp, int maxBp, CardStatuses cards, Trusts trusts) {
  oriUserExp = userExp;
  oriBp = bp;
  oriMaxBp = maxBp;
  oriCardStatus = std::move(cards);
  oldTrustValueDict = std::move(trusts);
  animator = Get<Animator>();
  GetObject().SetActive(true);

  const bool isBossFight = IsBossFight(RunningBattle::Type());
  SortieSuccess->SetActive(isBossFight);
  HeroShowSuccess->SetActive(!isBossFight);
  TaskManager::StartCoroutine(doBattleWin());
}

Task BattleWinUI::doBattleWin() {
  co_await heroGoToTheStage();
  if (!BattleResultPanel->IsGoResultUI()) co_return;
  if (BattleManager::instance()->IsTutorial) {
    PlayVictoryMusic();
    animator->Play("TutorialIn", kRankLayer, 0);
    co_return;
  }
  co_await doUserRank();
  co_await doCard();
  co_await doScreenTransition();
}

std::vector<Ref<CardStateUI>> BattleWinUI::usedCells() const {
  std::vector<Ref<CardStateUI>> cells;
  for (std::size_t slot = 0; slot < std::min(HeroStatusList.size(), Heroes().size()); ++slot)
    cells.push_back(HeroStatusList[slot]->GetBelow<CardStateUI>(WithHidden));
  return cells;
}

Task BattleWinUI::playIn(int layer) {
  animator->Play("In", layer, 0);
  co_await Until([this, layer] { return animator->Finished(layer); });
}

// ---- the bow --------------------------------------------------------------------------------------------------------

Task BattleWinUI::heroGoToTheStage() {
  // The cells cannot be seen yet, but they say where the heroes stand: a small party gathers in the middle.
  for (std::size_t slot = 0; slot < HeroStatusList.size(); ++slot)
    HeroStatusList[slot]->SetActive(slot < Heroes().size());
  HeroStatusList.front()->Get<Rect>("..")->LayoutNow();

  for (std::size_t slot = 0; Ref<CardStateUI> cell : usedCells()) {
    const Ref<BattleUnit> hero = Heroes()[slot++];
    if (!hero->IsAlive()) hero->SetPosition({kWings, hero->Position().y, hero->Position().z});
    hero->RecordNextCommand(UnitState::IDLE);
    hero->SwitchState(UnitState::IDLE);
    hero->RevertToOriginalMaterial();
    hero->ShowHideUnitGo(true);
    cell->InitializeBattleUnitPosition(hero);
  }
  AudioManager::Play(kSounds, "SE_Battle_Move");
  co_await HeroesHaveArrived();
  for (Ref<BattleUnit> hero : Heroes()) hero->SwitchState(UnitState::WIN);
}

// ---- the player's rank ----------------------------------------------------------------------------------------------

Task BattleWinUI::doUserRank() {
  const RankProgress before(oriUserExp);
  const RankProgress now(ResultSteps::Player().rank_point);
  const int gain = ResultSteps::Player().rank_point - oriUserExp;
  UserRankText->text = std::to_string(before.rank);
  GetExpText->text = fmt::format("+{}", gain);
  NextLvText->text = before.NextText();
  UserRankImage->fill = before.Fill();
  PlayVictoryMusic();
  co_await playIn(kRankLayer);

  isUpdate = gain > 0;
  Get<LvUpSliderAnimManager>()->AddLvUpSliderAnim(
      UserRankImage, before.rank, float(before.reached), float(before.width), float(gain), 3,
      {this, &BattleWinUI::onUserExpValueChanged}, {this, &BattleWinUI::onUserRankUp},
      {this, &BattleWinUI::onUserRankUpFin});
  AudioManager::Play(kSounds, "SE_Battle_Res_Exp");
  co_await Until([this] { return !isUpdate; });
  AudioManager::Stop(kSounds);
  UserRankText->text = std::to_string(now.rank);  // the gauge knows of no last rank
  if (now.rank == before.rank) co_return;

  Get<BattleRankUpUI>()->OnUserRankUp(before.rank, now.rank, oriBp, oriMaxBp);
  co_await NextTap();
  Get<BattleRankUpUI>()->CloseUserRankUp();
}

void BattleWinUI::onUserExpValueChanged(LvUpSliderAnim& anim) {
  NextLvText->text = ResultSteps::CountdownText(anim.MaxValue, anim.CurrnetValue);
}

void BattleWinUI::onUserRankUp(LvUpSliderAnim& anim) {
  anim.MaxValue = float(ResultSteps::WidthOfRank(anim.CurrentLv));
  UserRankText->text = std::to_string(anim.CurrentLv);
}

void BattleWinUI::onUserRankUpFin(LvUpSliderAnim&) { isUpdate = false; }

// ---- the cards ------------------------------------------------------------------------------------------------------

Task BattleWinUI::doCard() {
  const std::vector<Ref<CardStateUI>> cells = usedCells();
  for (std::size_t slot = 0; slot < cells.size(); ++slot) {
    const Ref<BattleUnit> hero = Heroes()[slot];
    cells[slot]->Initialize(this, hero, int(slot), oriCardStatus[hero->BattleUnitData.UserCardID]);
  }
  const std::vector<TrustRankUp> rankUps = checkTrustRankUp();
  co_await playIn(kCellLayer);

  for (Ref<CardStateUI> cell : cells) StartTask(cell->doCardExpAndTrustAnim());
  co_await Until([&cells] { return std::ranges::all_of(cells, [](auto cell) { return cell->IsPlayAnimFin(); }); });
  co_await ResultSteps::ShowTrustRankUps(Get<BattleRankUpUI>(), rankUps);
}

// A hero who had no trust before is not celebrated.
std::vector<TrustRankUp> BattleWinUI::checkTrustRankUp() {
  std::vector<TrustRankUp> rankUps;
  for (Ref<BattleUnit> unit : Heroes()) {
    const std::int64_t hero = unit->BattleUnitData.HeroID;
    const auto before = oldTrustValueDict.find(hero);
    if (before == oldTrustValueDict.end() || std::ranges::count(rankUps, hero, &TrustRankUp::hero) > 0) continue;
    const int oldRank = ResultSteps::TrustRankOf(before->second);
    const int newRank = ResultSteps::TrustRankOf(CardDataManager::instance().GetTrustValue(hero));
    if (oldRank < newRank) rankUps.push_back({hero, newRank, oldRank});
  }
  playTrustUpVoice = !rankUps.empty();
  return rankUps;
}

// ---- leaving --------------------------------------------------------------------------------------------------------

Task BattleWinUI::doScreenTransition() {
  animator->Play("In", kPromptLayer, 0);
  co_await NextTap();
  animator->Play("Out", kPromptLayer, 0);
  for (Ref<BattleUnit> hero : Heroes())
    hero->Move(MoveType::TIME, kWalkOffTime, hero->Position() + Vec3{kWalkOffDistance, 0, 0});
  AudioManager::Play(kSounds, "SE_Battle_Move");
  co_await HeroesHaveArrived();
  OnNextBtnClicked();
}

void BattleWinUI::OnNextBtnClicked() {
  GetObject().SetActive(false);
  BattleResultPanel->OnBattleWinFin();
}
