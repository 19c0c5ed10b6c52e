#pragma once
#include "heroes/profile/costume_change.h"

// The costume tab: the hero as seen in the room and in the park, each with a button to change clothes.
class HeroProfileCostumeUI : public Component {
 public:
  using CostumeType = HeroProfileCostumeChangePopupUI::CostumeType;
  FIELDS(MyRoomSDPosition, ParkSDPosition)
  void Initialize(std::uint32_t heroID);
  void OnMyRoomSDChangeBtnClicked();
  void OnParkSDChangeBtnClicked();

  // The popup was closed without a change.
  void OnClosePopUp();

  // … or with one.
  void OnDressChange(CostumeType, std::int64_t dressID);

  // For the scene's own costume popup: shows the figures again when that has gone.
  Task checkCostumeIfFin();

 private:
  void Wear(CostumeType, std::int64_t dressID);
  void OpenChange(CostumeType, std::int64_t worn);

  Ref<Object> MyRoomSDPosition, ParkSDPosition;
  std::int64_t myRoomDressID = 0, parkDressID = 0;
  bool onClick = false;  // the popup is open
};
