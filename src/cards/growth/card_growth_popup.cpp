#include "cards/growth/card_growth_popup.h"

#include <fmt/format.h>

#include "app/scenes.h"
#include "app/task_manager.h"
#include "app/unity_android.h"
#include "assets/audio_manager.h"
#include "cards/card_data_manager.h"
#include "cards/card_status.h"
#include "cards/widgets/card_parts.h"
#include "heroes/road/hero_road_cost_ui.h"
#include "net/client_api.h"
#include "net/records/cards.h"
#include "net/records/player.h"
#include "ui/change_text.h"
#include "ui/list_up_dictionary.h"
#include "ui/pop_up_manager.h"

REGISTER(CardGrowthPopup, Component)

namespace {
void ShowLook(Ref<Object> button, bool usable, int usableChild) {
  button->Child(usableChild)->SetActive(usable);
  button->Child(1 - usableChild)->SetActive(!usable);
  button->Get<Button>()->interactable = usable;
}
}  // namespace

// ---- showing --------------------------------------------------------------------------------------------------------
void CardGrowthPopup::Begin(DB::UserCard& own, Ref<CommonCardS> cell, const std::string& stepper,
                            const std::string& reset) {
  if (textDataList.empty()) textDataList = ListUpDictionary::ListupComponent<Text>(GetObject(), true);
  ++showing_;
  userCard = &own;
  card = CardDataManager::instance().GetCard(own.card_id);
  cardUi = cell;

  plusButton = Child(stepper + "/PlusBtn");
  minusButton = Child(stepper + "/MinusBtn");
  maxButton = Child(stepper + "/MaxBtn");
  warningText = Child(stepper + "/WarningText");
  maxText = Child(stepper + "/Cmn_BpMax01");
  resetButton = Child(reset);
  lvUpButton = Child("LvUpBtn");
  animEndTouch = Child("LvUpEndButton");
  lvUpAnimation = Get<Animator>();

  warningText->SetActive(false);
  maxText->SetActive(false);
  animEndTouch->SetActive(false);
  lvUpAnimation->Play("Default", 0, 0);
  CardParts::ShowTeam(Child("HeroName/HeroNameBase"), CardUtility::GetTeamID(card));
  Write("NameText", Utility::ClientAPI::GetUnitNameFrome(card->unit_id));
  Write("NickNameText", card->name);
}

void CardGrowthPopup::ShowLargeCard(CommonCardBase::SceneFilter scene) {
  largeCard = CardParts::PlaceLargeCard(Child("Card/CardLL"));
  largeCard->Set(card, userCard, nullptr, scene);
}

void CardGrowthPopup::Write(const std::string& textName, std::string text) {
  textDataList.at(textName)->text = std::move(text);
}

void CardGrowthPopup::WriteHoldings(int held, int left, bool tooLittle) {
  using namespace Utility::Const;
  Write("HoldNumText", tooLittle ? fmt::format("<color={}>{}</color>", NOT_COLOR, held) : ChangeText(held, left));
}

void CardGrowthPopup::SetUsable(Ref<Object> stepButton, bool usable) { ShowLook(stepButton, usable, 0); }

void CardGrowthPopup::SetConfirmUsable(bool usable) { ShowLook(lvUpButton, usable, 1); }

void CardGrowthPopup::PlayTick() { AudioManager::PlayOnRom("Sound_OnROM", "SE_00CMN_0009_Tab"); }

void CardGrowthPopup::PlayHeroVoice(const char* cue) const {
  AudioManager::Play(fmt::format("VO_Hero_{}", card->unit_id), cue);
}

// ---- choosing -------------------------------------------------------------------------------------------------------
void CardGrowthPopup::BindButtons(CommonCardBase::AccessoriesFilter label) {
  SetLvUpButton(label);
  SetPlusButton();
  SetMaxButton();
  SetMinusButton();
  ResetButton();
}

void CardGrowthPopup::SetLvUpButton(CommonCardBase::AccessoriesFilter label) {
  filter_ = label;
  lvUpButton->Get<Button>()->clicked.Set({this, &CardGrowthPopup::OnConfirm});
}

void CardGrowthPopup::SetPlusButton() { BindStepButton(plusButton, 1); }

void CardGrowthPopup::SetMinusButton() { BindStepButton(minusButton, -1); }

void CardGrowthPopup::SetMaxButton() { maxButton->Get<Button>()->clicked.Set({this, &CardGrowthPopup::OnMax}); }

void CardGrowthPopup::ResetButton() { resetButton->Get<Button>()->clicked.Set({this, &CardGrowthPopup::OnReset}); }

void CardGrowthPopup::BindStepButton(Ref<Object> button, int step) {
  button->Get<Button>()->clicked.Set({this, [this, step] { OnStep(step); }});
}

void CardGrowthPopup::OnStep(int step) {
  step > 0 ? ClickPlus() : ClickMinus();
  CheckNext();
  CheckPrev();
  PlayTick();
}

void CardGrowthPopup::OnMax() {
  while (CheckNext()) ClickPlus();
  CheckPrev();
  PlayTick();
}

void CardGrowthPopup::OnReset() {
  ResetAmount();
  PlayTick();
}

// ---- growing --------------------------------------------------------------------------------------------------------
void CardGrowthPopup::Send(std::string path, APIManager::Params params, Callback<void()> refresh) {
  TaskManager::StartCoroutine(Request(std::move(path), std::move(params), refresh));  // it goes on if the popup closes
}

Task CardGrowthPopup::Request(std::string path, APIManager::Params params, Callback<void()> refresh) {
  const int showing = showing_;
  animEndTouch->SetActive(true);
  Answer<> reply;
  co_await APIManager::Get(std::move(path), reply, {}, std::move(params));
  if (!reply.Given()) {
    animEndTouch->SetActive(false);
  } else if (showing != showing_) {
    refresh();
  } else {
    pendingRefresh_ = refresh;
    StartTask(AnimationEnd());
  }
}

Task CardGrowthPopup::AnimationEnd() {
  const Hold stay = BroughtGift() ? UnityAndroid::HoldEscape() : Hold();
  const int popups = PopUpManager::GetOpenPopUpCount();
  lvUpAnimation->Play("In", 0, 0);
  Celebrate();
  co_await NextFrame();
  co_await Until([this] { return lvUpAnimation->State().time >= 1; });

  animEndTouch->SetActive(false);
  std::exchange(pendingRefresh_, {})();
  lvUpAnimation->Play("Default", 0, 0);
  const bool leaving = PopUpManager::GetOpenPopUpCount() < popups;  // by the back key
  if (!leaving) Celebrated();
}

void CardGrowthPopup::OnDisable() {
  ++showing_;
  const bool closed = !GetObject().Active();  // not the end of the scene
  if (const Callback<void()> refresh = std::exchange(pendingRefresh_, {}); closed) refresh();
}

Callback<void()> CardGrowthPopup::CellRefresh(CommonCardBase::SceneFilter scene,
                                              CommonCardBase::AccessoriesFilter label) const {
  const auto refresh = [cell = cardUi, card = card, own = userCard, scene, label] {
    if (cell->CardId == card->id) cell->Set(card, own, nullptr, scene, label);
  };
  return {cardUi, refresh};
}

Ref<HeroRoadCostUI> CardGrowthPopup::RoadBehind() {
  Ref<Object> info = Scenes::Active() == ClassName<HeroRoadScene>() ? FindObject("OpenInfo") : Ref<Object>();
  return info ? info->Get<HeroRoadCostUI>() : Ref<HeroRoadCostUI>();
}
