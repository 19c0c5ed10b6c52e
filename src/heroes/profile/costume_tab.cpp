#include "heroes/profile/costume_tab.h"

#include "decks/hero_cloth_data_manager.h"
#include "heroes/profile/hero_profile_popups.h"
#include "heroes/profile/hero_profile_scene.h"
#include "net/own_rows.h"
#include "net/records/player.h"
#include "ui/pop_up_manager.h"

REGISTER(HeroProfileCostumeUI, Component, OnMyRoomSDChangeBtnClicked, OnParkSDChangeBtnClicked)

namespace {
constexpr Vec3 kFeet{0, -100, 0};
constexpr float kFigureScale = 100;
}  // namespace

void HeroProfileCostumeUI::Initialize(std::uint32_t heroID) {
  const DB::UserUnit* hero = OwnRow<DB::UserUnit>([heroID](auto& row) { return row.unit_id == int(heroID); });
  Wear(CostumeType::MYROOM, hero ? hero->dress_myroom_id : 0);
  Wear(CostumeType::PARK, hero ? hero->dress_park_id : 0);
  OnClosePopUp();
}

void HeroProfileCostumeUI::Wear(CostumeType type, std::int64_t dressID) {
  const bool park = type == CostumeType::PARK;
  (park ? parkDressID : myRoomDressID) = dressID;
  ShowCostumeFigure(park ? ParkSDPosition : MyRoomSDPosition, HeroClothDataManager::instance().GetClothData(dressID),
                    kFeet, kFigureScale, Layer::Spine);
}

void HeroProfileCostumeUI::OnMyRoomSDChangeBtnClicked() { OpenChange(CostumeType::MYROOM, myRoomDressID); }

void HeroProfileCostumeUI::OnParkSDChangeBtnClicked() { OpenChange(CostumeType::PARK, parkDressID); }

void HeroProfileCostumeUI::OpenChange(CostumeType type, std::int64_t worn) {
  if (std::exchange(onClick, true)) return;
  PopUpManager::OpenPopUp<HeroProfileCostumeChangePopupUI>(PopUpManager::PopUpType::CostumeChange,
                                                           {this, &HeroProfileCostumeUI::OnClosePopUp})
      ->OpenCostumeChangePopup(type, HeroClothDataManager::instance().GetClothData(worn),
                               Ref<HeroProfileCostumeUI>(this));
}

void HeroProfileCostumeUI::OnClosePopUp() { onClick = false; }

void HeroProfileCostumeUI::OnDressChange(CostumeType type, std::int64_t dressID) {
  Wear(type, dressID);
  OnClosePopUp();
}

Task HeroProfileCostumeUI::checkCostumeIfFin() {
  Ref<Object> popup = GetObject().GetAbove<HeroProfileScene>()->heroProfilePopupPanel->CostumeChangeGo;
  co_await Until([popup] { return !popup->ActiveInTree(); });  // it may go with its panel
  MyRoomSDPosition->SetActive(true);
  ParkSDPosition->SetActive(true);
}
