// What the player can press during a battle. A press at the wrong moment does nothing.
#include <algorithm>
#include <numeric>

#include "battle/screens/hud/battle_ui_panel.h"
#include "battle/screens/hud/battle_unit_info.h"
#include "battle/screens/hud/hud_utility.h"
#include "battle/sim/battle_manager.h"
#include "battle/sim/skills/skill_manager.h"
#include "ui/pop_up_manager.h"
#include "ui/showing.h"

using Step = BattleFSM::BattleState;

namespace {
constexpr int kFullTeam = 5;
constexpr float kFillOfFullGauge = .75f;

// The cells stand as the heroes do: the back line at the left.
bool heroIconOrderCompare(const BattleUnitData& a, const BattleUnitData& b) {
  return std::pair(a.Convoy, a.BattleOrder) > std::pair(b.Convoy, b.BattleOrder);
}

bool SettingsAreLocked() {
  const Ref<BattleManager> director = BattleManager::instance();
  return director->IsIn(Step::RESULT) || director->IsIn(Step::SPECIAL_ATTACK);
}

bool AllHeroesLive() {
  const Ref<WaveBattle> wave = BattleManager::instance()->WaveBattle;
  return wave && wave->HeroAliveNum == kFullTeam;
}

void OnMenuClosed() {
  const Ref<BattleManager> director = BattleManager::instance();
  if (!director) return;
  director->SendBattleCallback(BattleOperation::POPUP_OFF);
  director->SetGameStop(false);
}
}  // namespace

// ---- the heroes' cells ----------------------------------------------------------------------------------------------

void BattleUIPanel::initializeHeroIcon() {
  const Ref<BattleManager> director = BattleManager::instance();
  if (director->IsTutorial && !heroIconGoList.empty()) return;
  deckIndexToHeroIconIndexDict.clear();
  heroIconGoList.clear();
  for (Ref<Object> cell : HeroInfoGo->Children()) DestroyNow(cell);

  const std::vector<BattleUnitData>& heroes = director->HeroBattleUnitDataList;
  std::vector<std::size_t> places(heroes.size());
  std::iota(places.begin(), places.end(), 0);
  std::sort(places.begin(), places.end(),
            [&heroes](std::size_t a, std::size_t b) { return heroIconOrderCompare(heroes[a], heroes[b]); });
  for (std::size_t place : places) {
    const Ref<Object> copy = Copy(HeroIconTemplate, HeroInfoGo, Keep::Nothing);
    copy->SetActive(true);
    const Ref<BattleUnitInfo> cell = copy->Get<BattleUnitInfo>();
    cell->Initialize(heroes[place]);
    deckIndexToHeroIconIndexDict[int(place)] = int(heroIconGoList.size());
    heroIconGoList.push_back(cell);
  }
  RegisterAllSkillBtn();
}

void BattleUIPanel::RegisterAllSkillBtn() {
  for (const auto& [place, cell] : deckIndexToHeroIconIndexDict) {
    const int index = place;
    heroIconGoList[std::size_t(cell)]->SkillBtn->clicked.Set({this, [this, index] { onSkillBtnClicked(index); }});
  }
}

void BattleUIPanel::TutorialInitHpBar() {
  for (Ref<BattleUnitInfo> cell : heroIconGoList) cell->HpValueImage->fill = 1;
}

void BattleUIPanel::onSkillBtnClicked(int index) {
  const Ref<BattleManager> director = BattleManager::instance();
  if (!director->IsIn(Step::BATTLE)) return;
  const auto& heroes = director->WaveBattle->HeroBattleUnitList;
  if (std::size_t(index) >= heroes.size()) return;
  const Ref<BattleUnit> hero = heroes[std::size_t(index)];
  if (!hero->CanUseSkill() || SkillManager::instance().GetTargetBattleUnit(hero).empty()) return;
  director->UseSkill(hero);
}

// ---- auto and speed -------------------------------------------------------------------------------------------------

void BattleUIPanel::initializeSkillAutoImage() {
  const bool isAuto = BattleManager::instance()->SkillAuto();
  SkillAutoOnGo->SetActive(isAuto);
  SkillAutoOffGo->SetActive(!isAuto);
}

void BattleUIPanel::OnSkillAutoBtnClicked() {
  if (SettingsAreLocked()) return;
  const Ref<BattleManager> director = BattleManager::instance();
  director->SetSkillAuto(!director->SkillAuto());
  HudUtility::PlaySound("SE_00CMN_0009_Tab");
}

void BattleUIPanel::initializeSpeedBtn() {
  const int look = std::clamp(int((BattleManager::instance()->Speed() - .5f) * 2) - 1, 0, 2);
  ShowOnly(SpeedOnGoList, look);
}

void BattleUIPanel::OnSpeedBtnClicked() {
  if (SettingsAreLocked()) return;
  const Ref<BattleManager> director = BattleManager::instance();
  const float speed = director->Speed();
  director->SetSpeed(speed >= 2 ? 1 : speed >= 1.5f ? 2 : 1.5f);
  initializeSpeedBtn();
  HudUtility::PlaySound("SE_00CMN_0009_Tab");
}

// ---- the special attack ---------------------------------------------------------------------------------------------

// isForceOn: the heroes are not on the field yet, and count as all there.
void BattleUIPanel::initializeSpecialAttackImage(bool isForceOn) {
  const Ref<BattleManager> director = BattleManager::instance();
  const bool wasFull = SpecialAttackImage->fill >= kFillOfFullGauge;
  const bool isFull = director->SpecialAttackValue() >= BattleManager::MAX_SPECIAL_ATTACK_VALUE;
  SpecialAttackImage->fill =
      kFillOfFullGauge * float(director->SpecialAttackValue()) / BattleManager::MAX_SPECIAL_ATTACK_VALUE;

  const bool complete = director->SpecialAttackData && AllHeroesLive();
  for (Ref<Object> light : SpecialAttackLightOnGo) light->SetActive(isFull && (AllHeroesLive() || isForceOn));
  for (Ref<Object> cover : SpecialAttackLightOffGo) cover->SetActive(!complete && !isForceOn);

  if (!isFull || !complete || !director->CanUseSpecialAttack()) {
    SpecialAttackAnimator->Play("Default");
  } else if (!wasFull) {
    HudUtility::PlaySound("SE_Battle_SpSkill");
    SpecialAttackAnimator->Play("In");
    StartTask(delayToPlaySpecialAttackAnimAnim("Loop"));
  }
}

// A gauge that is full already lights up once more.
void BattleUIPanel::announceSpecialAttackAnew() {
  SpecialAttackImage->fill = 0;
  initializeSpecialAttackImage(false);
}

Task BattleUIPanel::delayToPlaySpecialAttackAnimAnim(std::string name) {
  co_await NextFrame();
  co_await Until([this] { return SpecialAttackAnimator->Finished(); });
  if (SpecialAttackAnimator->State().name == "In") SpecialAttackAnimator->Play(name);
}

void BattleUIPanel::OnSpecialAttackBtnClicked() {
  const Ref<BattleManager> director = BattleManager::instance();
  if (!director->IsIn(Step::BATTLE) || director->WaveBattle->EnemyAliveNum < 1) return;
  if (!director->CanUseSpecialAttack() || !AllHeroesLive()) return;
  SpecialAttackAnimator->Play("Out");
  director->SpecialAttack();
}

// ---- the menu -------------------------------------------------------------------------------------------------------

void BattleUIPanel::OnStopBtnClicked() {
  const Ref<BattleManager> director = BattleManager::instance();
  if (!director->IsIn(Step::BATTLE) || director->IsGameStop) return;
  director->SetGameStop(true);
  HudUtility::PlaySound("SE_00CMN_0007_Choose");
  PopUpManager::OpenPopUp(PopUpManager::PopUpType::BattleMenu, [] { OnMenuClosed(); });
}
