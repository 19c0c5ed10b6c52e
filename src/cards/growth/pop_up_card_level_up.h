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

  void ClickPlus() override;
  void ClickMinus() override;

  // The animation calls it.
  void PlayLevelUpVoice();

 protected:
  bool CheckNext() override;
  bool CheckPrev() override;
  void BindStepButton(Ref<Object> button, int step) override;
  void ResetAmount() override;
  void OnConfirm() override;
  void Celebrate() override;
  void Celebrated() override;

 private:
  void SetData();
  void UpdateDataText();

  int GetNowLv() const;

  // A level a frame, as far as it goes.
  Task LongPressPlusButton();
  Task LongPressMinusButton();

  // Shows the new level, here and on the small card.
  Callback<void()> Refresh();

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
