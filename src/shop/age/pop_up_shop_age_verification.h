#pragma once
#include "app/engine.h"
class DrumScroll;

// Popup ShopAgeVerification: the date of birth on three drums, asked for before the first purchase with real money.
class PopUpShopAgeVerification : public Component {
 public:
  FIELDS(yearObj, yearContent, monthObj, monthContent, dayObj, dayContent)

  void Initialize();

  // Stores the date and closes, or says that there is no such day.
  void OkBtn();

  // True: nobody was born on that day.
  static bool CheckBirthDay(int year, int month, int day);

 protected:
  void OnUpdate() override;

 private:
  void BuildDrums();
  void ShowDefaults();

  Ref<Object> yearObj, monthObj, dayObj;  // the rows to copy
  Ref<Object> yearContent, monthContent, dayContent;
  Ref<DrumScroll> yearDrum, monthDrum, dayDrum;
  bool InitFlg = false;   // the rows are there
  bool AnimeEnd = false;  // it has come in: the drums are the player's
};
