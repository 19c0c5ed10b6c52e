#pragma once
#include <map>

#include "cards/widgets/common_card_ll.h"
#include "cards/widgets/common_card_s.h"
#include "net/api_manager.h"

class HeroRoadCostUI;

// What the popups for level-up and limit break share: a large card, a stepper for the amount, one paid request, and a
// small celebration. From the tap until the celebration has ended, a cover takes all touches.
class CardGrowthPopup : public Component {
 public:
  FIELDS()

  // One level or break more or less, without asking whether that is possible.
  virtual void ClickPlus() = 0;
  virtual void ClickMinus() = 0;

 protected:
  // Takes the card, finds the parts and shows the hero. `stepper` is the path of the object with plus and minus,
  // `reset` that of the button.
  void Begin(DB::UserCard&, Ref<CommonCardS> cell, const std::string& stepper, const std::string& reset);

  void ShowLargeCard(CommonCardBase::SceneFilter);
  void Write(const std::string& textName, std::string text);

  // "HoldNumText": what is held, and what will be left of it; in red alone when it is too little.
  void WriteHoldings(int held, int left, bool tooLittle);

  // Gives every button its action. The label is that of the small card.
  void BindButtons(CommonCardBase::AccessoriesFilter label);

  // Lets a tap on plus (1) or minus (-1) call OnStep.
  virtual void BindStepButton(Ref<Object> button, int step);
  void OnStep(int step);

  // Both set the looks of the buttons. True: the amount can be raised; lowered.
  virtual bool CheckNext() = 0;
  virtual bool CheckPrev() = 0;

  // Back to one level or break.
  virtual void ResetAmount() = 0;
  virtual void OnConfirm() = 0;

  // The grey look takes no taps.
  static void SetUsable(Ref<Object> stepButton, bool usable);
  void SetConfirmUsable(bool usable);

  static void PlayTick();
  void PlayHeroVoice(const char* cue) const;

  // Sends the request. After its reply come Celebrate, the animation, `refresh` and Celebrated. `refresh` also runs
  // when the player has closed the popup meanwhile; the other two do not.
  void Send(std::string path, APIManager::Params, Callback<void()> refresh);

  virtual void Celebrate() = 0;
  virtual void Celebrated() = 0;

  // Whether Celebrated tells of something that was given: the back key rests until then.
  virtual bool BroughtGift() const { return false; }

  // Draws the small card anew, unless it shows another one by then.
  Callback<void()> CellRefresh(CommonCardBase::SceneFilter, CommonCardBase::AccessoriesFilter) const;

  // None unless the hero road is the screen behind.
  static Ref<HeroRoadCostUI> RoadBehind();

  void OnDisable() override;

  DB::UserCard* userCard = nullptr;
  DB::Card* card = nullptr;
  Ref<CommonCardS> cardUi;
  CommonCardBase::AccessoriesFilter filter_ = CommonCardBase::AccessoriesFilter::None;  // its label
  Ref<CommonCardLL> largeCard;
  Ref<Object> plusButton, minusButton, maxButton, resetButton, lvUpButton;
  Ref<Object> warningText, maxText;  // too little to pay with; no more is possible

 private:
  // Each gives a button its action.
  void SetLvUpButton(CommonCardBase::AccessoriesFilter);
  void SetPlusButton();
  void SetMinusButton();
  void SetMaxButton();
  void ResetButton();

  void OnMax();
  void OnReset();

  Task Request(std::string path, APIManager::Params, Callback<void()> refresh);
  Task AnimationEnd();

  std::map<std::string, Ref<Text>> textDataList;
  Ref<Animator> lvUpAnimation;
  Ref<Object> animEndTouch;  // the cover
  Callback<void()> pendingRefresh_;
  int showing_ = 0;  // counts up when it opens and closes: a reply knows whether its popup is still there
};
