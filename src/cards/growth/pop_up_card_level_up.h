#pragma once
#include "cards/growth/card_growth_popup.h"

// Popup LevelUp: the player chooses how many levels to buy; a kiseki is a point of experience. At the card's cap it
// gives way to a notice, which leads on to the limit break while there is one.
class PopUpCardLevelUp : public CardGrowthPopup {
 public:
  FIELDS()

  // For a card below its cap. The small card, if any, is drawn anew with that label after a level-up.
  void Set(DB::UserCard&, Ref<CommonCardS>, CommonCardBase::AccessoriesFilter);

  // Reads card and kiseki anew; the amount goes back to one level.
  void UpdateData();

  // One level more or less, without asking whether that is possible.
  void ClickPlus();
  void ClickMinus();

  // The animation calls it.
  void PlayLevelUpVoice();

 protected:
  void Celebrate() override;
  void Celebrated() override;

 private:
  void SetData();
  void UpdateDataText();

  // Both set the looks of the buttons. True: the amount can be raised; lowered.
  bool CheckNext();
  bool CheckPrev();

  // Each gives a button its action.
  void SetLvUpButton(CommonCardBase::AccessoriesFilter);
  void SetPlusButton();
  void SetMinusButton();
  void SetMaxButton();
  void ResetButton();

  int GetNowLv() const;
  void BindStepButton(Ref<Object> button, int step);
  void OnStep(int step);
  void OnMax();
  void OnReset();
  void OnConfirm();

  // A level a frame, as far as it goes.
  Task LongPressPlusButton();
  Task LongPressMinusButton();

  // Shows the new level, here and on the small card.
  Callback<void()> Refresh();

  CommonCardBase::AccessoriesFilter filter_ = CommonCardBase::AccessoriesFilter::None;
  int kiseki = 0, useKiseki = 0;       // held; the price of the chosen levels
  int nowLv = 1, upLv = 1, maxLv = 1;  // the card's level; levels chosen; its cap
  bool noLvUp = false;                 // they cannot be paid
  TaskHandle longPress;
  bool wasHeld_ = false;  // the press that is ending was a long one
};

// A banner that tells a new level.
class LevelUpAnimationPopUp : public Component {
 public:
  FIELDS(attractionName, beforeLevel, afterLevel)
  void Show(const std::string& name, int level);
  void Hide();

 private:
  Ref<Text> attractionName, beforeLevel, afterLevel;
};
