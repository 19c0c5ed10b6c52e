// The display's life, its header, and how it answers the battle's news.
#include "battle/screens/hud/battle_ui_panel.h"

#include <algorithm>

#include <fmt/format.h>

#include "app/template_queue.h"
#include "app/unity_android.h"
#include "battle/screens/battle_scene.h"
#include "battle/screens/hud/battle_drop_item_effect_manager.h"
#include "battle/screens/hud/battle_unit_info.h"
#include "battle/screens/hud/battle_unit_marks.h"
#include "battle/screens/hud/hud_utility.h"
#include "battle/screens/pause/battle_continue_ui.h"
#include "battle/screens/results/battle_result_panel.h"
#include "battle/screens/running_battle.h"
#include "battle/sim/battle_manager.h"
#include "battle/sim/battle_resources.h"
#include "battle/sim/flow/battle_states.h"
#include "battle/sim/special_attack_data_manager.h"
#include "battle/stage/prepare_battle_scene.h"
#include "net/error_pop_up_manager.h"
#include "ui/touch_effect.h"

REGISTER(BattleUIPanel, AppFw::PanelBase, OnSkillAutoBtnClicked, OnSpeedBtnClicked, OnSpecialAttackBtnClicked,
         OnStopBtnClicked)
REGISTER(WaveChangePanel, AppFw::PanelBase)

using HudUtility::HasEnded;
using ItemType = Utility::Const::ItemType;

namespace {
// Bars, counters and controls: after a victory the stage belongs to the heroes.
constexpr const char* kPartsOfTheFight[] = {"01Canvas", "02Canvas"};
}  // namespace

Task WaveChangePanel::DoAwake() { co_await NextFrame(); }

Task WaveChangePanel::OnBusiness() { co_await NextFrame(); }

// ---- life -----------------------------------------------------------------------------------------------------------

void BattleUIPanel::PreInitialize() {
  // The tutorial builds a second battle in the same scene.
  const BattleManager::Listener listener{this, &BattleUIPanel::OnReceiveBattleInfo};
  BattleManager::instance()->UnRegisterBattleCallback(listener);
  BattleManager::instance()->RegisterBattleCallback(listener);
  showEffects(WinEffectGo, false);  // of the battle before: it would begin anew while this one loads
  preloadTrapPictures();
  for (const char* sheet : {"SE_Common", "VO_BattleTalk"}) AudioManager::PreLoadAdb(sheet);
  BattleUtility::PreparePictures(Child("03Canvas"));
}

void BattleUIPanel::AfterInitialize() {
  constexpr int kBannersAhead = 5;
  if (!linkBonusQueue) linkBonusQueue = new TemplateQueue(LinkBonusTemplate, kBannersAhead);
  for (const char* part : kPartsOfTheFight) Child(part)->SetActive(true);

  miracleNumText = HeaderGo->Get<Text>("Group/Kiseki/Text");
  initializeWaveInfo();
  initializeSkillAutoImage();
  initializeSpecialAttackImage(true);
  initializeHeroIcon();
  RunningBattle::ShowDrops(miracleNumText, ItemGoldNumText, ItemSilverNumText, ItemCopperNumText);
  initializeSpeedBtn();
  initBattleTimeUI();
}

Task BattleUIPanel::DoAwake() { co_await NextFrame(); }

Task BattleUIPanel::OnBusiness() { co_await NextFrame(); }

void BattleUIPanel::DoStart() { UnityAndroid::StackEscapeCallback({this, &BattleUIPanel::OnStopBtnClicked}); }

void BattleUIPanel::OnDestroy() {
  if (const Ref<BattleManager> director = BattleManager::instance())
    director->UnRegisterBattleCallback({this, &BattleUIPanel::OnReceiveBattleInfo});
  if (linkBonusQueue) Destroy(linkBonusQueue);
}

// ---- news -----------------------------------------------------------------------------------------------------------

void BattleUIPanel::OnReceiveBattleInfo(BattleOperation operation, Ref<BattleUnit> unit, const BattlePayload& payload) {
  using enum BattleOperation;
  UnitMarks->OnReceiveBattleInfo(operation, unit, payload);
  switch (operation) {
    case BATTLE_START: playStartScreen(); break;
    case BATTLE_START_END:
      announceSpecialAttackAnew();
      StartTask(onFinPlayStartScreen());
      break;
    case QUEST_TALK: onQuestTalkStart(unit, payload.text); break;
    case QUEST_TALK_END: onQuestTalkEnd(); break;
    case WAVE_CHANGE_START: StartTask(playWaveChangeStart()); break;
    case WAVE_CHANGE_END: StartTask(playWaveChangeAtEnd()); break;
    case LINK_BONUS_OCCUR: StartTask(playLinkBonusUI(payload.links)); break;
    case HPBAR_CREATED: break;  // the marks have heard it
    case SKILL_AUTO_CHANGED: initializeSkillAutoImage(); break;
    case SKILL_START:
    case SKILL_END: StartTask(showHideSkillMaskImage()); break;
    case SPECIAL_ATTACK_VALUE_CHANGED: initializeSpecialAttackImage(false); break;
    case SPECIAL_ATTACK_START: showHideBattleUI(false); break;
    case SPECIAL_ATTACK_END: showHideBattleUI(true); break;
    case VIEW_SPECIAL_ATTACK_NAME: StartTask(showSpeicalAttackName()); break;
    case HERO_HP_CHANGED:
      if (const Ref<BattleUnitInfo> cell = cellOf(unit)) cell->UpdateHP(unit);
      break;
    case HERO_SKILL_VALUE_CHANGED:
      if (const Ref<BattleUnitInfo> cell = cellOf(unit)) cell->UpdateSkillValue(unit);
      break;
    case HERO_BUFF_STATUS_CHANGED:
      if (const Ref<BattleUnitInfo> cell = cellOf(unit)) cell->UpdateBuffIconGo(unit);
      break;
    case TOWARD_NEXT_WAVE: initializeWaveInfo(); break;
    case DISTRESS_TRAP_WARNING:
      if (payload.trap) StartTask(onDistrssTrapOccured(payload.trap));
      break;
    case DISTRESS_TRAP_OCCURED:
      if (!TrapTopGo->Active()) StartTask(showDistressTrapMessage(payload.trap));
      break;
    case GET_DROP_ITEM:
      BattleDropItemEffectMgr->AddDropItem(*payload.item, unit->UnitGo->Position(),
                                           {this, &BattleUIPanel::initializeDropItemInfo});
      break;
    case POPUP_ON: onPopupOpen(); break;
    case POPUP_OFF: StartTask(onPopupClose()); break;
    case BATTLE_TIME_CHANGED: initBattleTimeUI(); break;
    case BATTLE_FAILURE: onBattleFailure(); break;
    case BATTLE_RESULT: StartTask(onBattleResult()); break;
  }
}

Ref<BattleUnitInfo> BattleUIPanel::cellOf(Ref<BattleUnit> unit) const {
  const auto place = deckIndexToHeroIconIndexDict.find(unit->PositionIndex);
  if (!unit->HeroOrEnemy || place == deckIndexToHeroIconIndexDict.end()) return {};
  return heroIconGoList[std::size_t(place->second)];
}

StageType BattleUIPanel::stageType() {
  return StageType(BattleUtility::GetStageType(BattleManager::instance()->QuestID));
}

BattleUIPanel::Animators BattleUIPanel::showEffects(const std::vector<Ref<Object>>& effects, bool shown) {
  Animators animators;
  for (Ref<Object> effect : effects) {
    effect->SetActive(shown);
    for (Ref<Animator> animator : effect->AllBelow<Animator>()) animators.push_back(animator);
  }
  return animators;
}

// ---- the header -----------------------------------------------------------------------------------------------------

void BattleUIPanel::initializeWaveInfo() {
  const Ref<BattleManager> director = BattleManager::instance();
  auto number = [this](int index) {
    return WaveNumSpriteList[std::size_t(std::clamp(index, 0, int(WaveNumSpriteList.size()) - 1))];
  };
  CurrentWaveImage->picture = number(director->CurrentWaveIndex);
  TotalWaveImage->picture = number(int(director->WaveDataList.size()) - 1);
}

void BattleUIPanel::initBattleTimeUI() {
  constexpr int kLastSeconds = 10;
  const Ref<BattleManager> director = BattleManager::instance();
  const int left = std::max(0, int(director->BattleLimitTime()) - int(director->BattleElapsedTime));
  const Ref<Object> timer = HeaderGo->Child("Group/Time");
  auto show = [timer, left](const char* icon, const char* text, bool shown) {
    timer->Child(icon)->SetActive(shown);
    timer->Child(text)->SetActive(shown);
    timer->Get<Text>(text)->text = fmt::format("{:02}:{:02}", left / 60 % 60, left % 60);
  };
  show("Cmn_TimeIcon02", "DefaultText", left > kLastSeconds);
  show("Cmn_TimeIcon03", "FewRemainingText", left <= kLastSeconds);
}

// A drop has reached the header. Kiseki count by their number, boxes one by one.
void BattleUIPanel::initializeDropItemInfo(BattleUnitData::ItemInfo item) {
  const Ref<Text> boxes[] = {ItemGoldNumText, ItemSilverNumText, ItemCopperNumText};
  const bool isKiseki = ItemType(item.ItemType) == ItemType::KISEKI;
  const bool isBox = ItemType(item.ItemType) == ItemType::ITEM && item.Rank >= 1 && item.Rank <= std::size(boxes);
  if (!isKiseki && !isBox) return;

  const Ref<Text> counter = isKiseki ? miracleNumText : boxes[item.Rank - 1];
  counter->text = std::to_string(std::stoll(counter->text) + (isKiseki ? item.ItemNum : 1));
  if (const Ref<Animator> animator = counter->GetObject().GetAbove<Animator>())
    StartTask(playItemIconAnimator(animator));
}

Task BattleUIPanel::playItemIconAnimator(Ref<Animator> counter) {
  counter->Play("In", 0, 0);
  co_await Until([counter] { return counter->Finished(); });
  counter->Play("Default");
}

// ---- the start ------------------------------------------------------------------------------------------------------

Ref<Object> BattleUIPanel::startEffect() const {
  return stageType() == StageType::SORTIE ? SortieStartPlayEffectGo : HeroShowStartPlayEffectGo;
}

void BattleUIPanel::playStartScreen() {
  const auto start = BattleManager::instance()->BattleFSM->GetState<BattleStartState>(BattleFSM::BattleState::START);
  start->UIEffectAnimator = showEffects({startEffect()});
  HudUtility::PlaySound("SE_Battle_Start");
}

Task BattleUIPanel::onFinPlayStartScreen() {
  const Ref<Object> effect = startEffect();
  const Ref<Animator> animator = effect->Get<Animator>();
  animator->Play("Out", 0, 0);
  co_await Until([animator] { return HasEnded(animator, "Out"); });
  effect->SetActive(false);
}

// ---- the pause ------------------------------------------------------------------------------------------------------
// The popup moves the same blur: a state that is playing already goes on, or the picture would flicker.

Ref<Animator> BattleUIPanel::blurAnimator() const {
  return GetObject().GetAbove<Canvas>()->camera->GetObject().GetAbove<Animator>();
}

void BattleUIPanel::onPopupOpen() {
  const Ref<BattleManager> director = BattleManager::instance();
  if (director->Speed() != 0) oriSpeed = director->Speed();
  director->SetSpeed(0);
  blurAnimator()->SetEnabled(true);
  blurAnimator()->Play("In");
}

Task BattleUIPanel::onPopupClose() {
  BattleManager::instance()->SetSpeed(oriSpeed);
  TouchEffect::SetSwitchActivation(true);
  const Ref<Animator> blur = blurAnimator();
  blur->Play("Out");
  co_await Until([blur] { return blur->State().name != "Out" || HasEnded(blur, "Out"); });
  co_await NextFrame();
  if (HasEnded(blur, "Out")) blur->SetEnabled(false);
}

// ---- the end --------------------------------------------------------------------------------------------------------

void BattleUIPanel::onBattleFailure() {
  if (ContinueUI)
    ContinueUI->Initialize({this, &BattleUIPanel::restartBattle}, {this, &BattleUIPanel::onCancelBattle});
  else
    onCancelBattle();
}

void BattleUIPanel::onCancelBattle() {
  BattleManager::instance()->BattleFSM->SwitchState(BattleFSM::BattleState::RESULT);
}

Task BattleUIPanel::onBattleResult() {
  const Ref<BattleManager> director = BattleManager::instance();
  SpecialAttackDataManager& gauge = SpecialAttackDataManager::instance();
  gauge.SetSpecialAttackValue(director->SpecialAttackValue());
  gauge.Save();

  const bool won = director->Win;
  if (won) {
    for (const char* part : kPartsOfTheFight) Child(part)->SetActive(false);
    const Animators animators = showEffects(WinEffectGo);
    if (ResultUIPanel) BattleScene->ShowPanel(ResultUIPanel);
    co_await NextFrame();
    co_await Until([&animators] { return BattleUtility::IsAnimFin(animators); });
  } else {
    co_await playDefeat();
  }
  if (!won || !ResultUIPanel) returnToBattleTop();
  Hide();
}

Task BattleUIPanel::playDefeat() {
  const StageType type = stageType();
  LoseEffectGo->SetActive(true);
  LoseEffectGo->Child("MissFont/Show")->SetActive(IsShow(type));
  LoseEffectGo->Child("MissFont/Sortie")->SetActive(IsBossFight(type));

  AudioManager::Play("BGM_Battle", "Battle_BGM_014", true);
  HudUtility::PlaySound("SE_Battle_Lose");
  const auto& heroes = BattleManager::instance()->WaveBattle->HeroBattleUnitList;
  if (!heroes.empty()) {
    const Ref<BattleUnit> speaker = heroes[std::size_t(Random::LookInt(0, int(heroes.size())))];
    AudioManager::Play(fmt::format("VO_Battle_{}", speaker->BattleUnitData.HeroID), "VO_BATTLE_115");
  }

  const Ref<Animator> animator = LoseEffectGo->Get<Animator>();
  co_await NextFrame();
  co_await Until([animator] { return animator->Finished(); });
  // The defeat is being reported meanwhile: a tap on the popup of a failure is that popup's alone.
  co_await Until([] { return Pointer::Pressed() && !ErrorPopUpManager::IsOpenPopup(); });
  animator->Play("Out", 0, 0);
  co_await NextFrame();
}

void BattleUIPanel::returnToBattleTop() {
  RunningBattle::SetReturnTarget();
  ChangeScene<PrepareBattleScene>();
  AudioManager::StopAll();
}
