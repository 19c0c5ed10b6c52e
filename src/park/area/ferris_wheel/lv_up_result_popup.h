#pragma once
#include "ui/popup_ui_base.h"

namespace FerrisWheel {
// Popup LvUpResult: a hero cheers for the new level of the gondola.
class LvUpResultPopup : public Component {
 public:
  struct Data {
    std::int32_t unitID = 0;
    std::int32_t before = 0, after = 0;  // levels
    std::string detail;
    std::int32_t nextExp = 0;  // kiseki to the next level
  };

  FIELDS(nameList, beforNum, afterNum, detail, nextExp, effect, spineParent)
  void Show(const Data& data);

 private:
  void LoadHero(std::int32_t unitID);
  void PlaceHero(Ref<Object> figure);

  std::vector<Ref<Object>> nameList;  // a plate for each team
  Ref<Text> beforNum, afterNum, detail, nextExp;
  Ref<Object> effect, spineParent;
  Ref<Object> spine;
};

// The same result as a panel of a screen's own.
class FerrisWheelPopupPanel : public PopupUIBase {
 public:
  FIELDS(LvUpResult)
  void ShowLvUpResult(const LvUpResultPopup::Data& data);

 private:
  Ref<Object> LvUpResult;
};

// A page of that panel, which closes the panel with itself.
class AddKisekiResultUpPopUp : public Component {
 public:
  FIELDS()
  void Show();
  void Hide();
};
}  // namespace FerrisWheel
