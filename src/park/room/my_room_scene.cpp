#include "park/room/my_room_scene.h"

#include "app/app_scene_manager.h"
#include "app/game_const.h"
#include "app/player_prefs_util.h"
#include "app/unity_android.h"
#include "assets/loading_manager.h"
#include "assets/my_room_audio.h"
#include "cards/card_data_manager.h"
#include "home/banners/banner_manager.h"
#include "home/shell/header_controller.h"
#include "net/api_manager.h"
#include "net/records/replies.h"
#include "park/room/deco_decoration_manager.h"
#include "park/room/myroom_info.h"
#include "park/room/notice_popup.h"
#include "park/room/room_panel.h"
#include "park/room/room_welcome.h"
#include "park/stage/isometric_depth_sorting.h"
#include "park/stage/my_room_unit.h"
#include "park/stage/my_room_utility.h"
#include "park/stage/spine_manager.h"
#include "rewards/mission_notice.h"
#include "shop/purchaser.h"
#include "shop/shop_data_manager.h"
#include "ui/pop_up_manager.h"

REGISTER(MyRoomScene, AppFw::SceneBase, OnDisplayOff, OnDisplayOn, SpecialShopButtonOnClick)

// The special offers that the shop last showed.
static constexpr const char* kSeenOffers = "CURRENT_SPECIAL_SHOPID_LIST";

static void AskForTitle() { PopUpManager::OpenPopUp(PopUpManager::PopUpType::BackTitle); }

Task MyRoomScene::DoAwake() {
  HeaderController::SetFooterDontTouch(true);
  const MyroomInfo room = SceneInfoManager::GetSceneInfo<MyroomInfo>();
  APIManager::Params params;
  if (room.friendRoom) {
    params.push_back({"target_user_id", room.FreiendId});
    for (auto& child : usuallyCanvas->Children()) child->SetActive(false);
    visitCanvas->SetActive(true);
  } else {
    // It empties the stack of the back key, so it comes before the login cards push theirs.
    HeaderController::instance()->AddButtonEvent({this, [] { AskForTitle(); }});
  }

  {
    const auto quiet = MissionNotice::Ignore();
    co_await APIManager::Get<API::MyRoomResponse>("my_room/get_data", {this, &MyRoomScene::OnRoomData}, {}, params);
  }
  co_await CardDataManager::GetUserCardData();

  Deco::DecorationManager::Create(room.friendRoom ? room.FreiendId : APIManager::UserId());
  Deco::DecorationManager::PutMyRoomDeco();
  co_await spineManager->LoadSpineData();

  co_await APIManager::Get("shop/get");
  for (auto& hero : Common::SpineManager::UnitList()) hero->StepOffPieces();
  ShowSpecialShopMark();
  co_await NextFrame();
}

void MyRoomScene::OnRoomData(std::optional<API::MyRoomResponse> reply) {
  if (!reply) return;
  ShowCount(infoNotification, 0);
  ShowCount(presentNotification, reply->present_count);
  ShowCount(missionNotification, APIManager::missionResult->comp_count);
  if (bannerManager) bannerManager->Set(reply->active_banner_ids);
  noticePopup->gift_decoration_list = reply->gift_decoration_list;
  welcome->ShowLoginBonus(reply->received_login_bonus_table_id_arr);
}

Task MyRoomScene::ReloadHeroes() {
  co_await spineManager->LoadSpineData();
  for (auto& hero : Common::SpineManager::UnitList()) hero->StepOffPieces();
}

void MyRoomScene::ShowSpecialShopMark() {
  std::vector<std::int64_t> offers;
  for (const ShopData* offer : ShopDataManager::instance().GetShopDataList(ShopType::SPECIAL_SHOP))
    offers.push_back(offer->ShopDataID);
  const bool allSeen = offers == PlayerPrefsUtil::LoadList<std::int64_t>(kSeenOffers) &&
                       Prefs().Integer(Common::Global::SPECIAL_SHOP_NEWITEM_ALL_WATCHED) != 0;
  SpecialShopButton->Child("Cmn_AttentionIcon01_Footer")->SetActive(!allSeen);
}

void MyRoomScene::DoStart() {
  for (auto& child : spineManager->GetObject().Children()) {
    const MapIndex cell = MyRoomUtility::Transform3DToGrid(child->Position());
    utility::IsometricDepthSorting::instance()->Add(cell.Row, cell.Column, 1, 1, child,
                                                    utility::IsometricSortingtRenderer::ALL);
  }
  spineManager->SetEnabled(true);
  MyRoomAudio::PlayMyRoomBgm();
  AppSceneManager::PreSceneChangeAction = {this, &MyRoomScene::CallSceneChange};
  StartTask(FreeFooter());
  Purchase::Purchaser::ResumeOpenPurchases();
  if (!SceneInfoManager::GetSceneInfo<MyroomInfo>().friendRoom) welcome->OfferSavedBattle();
}

Task MyRoomScene::FreeFooter() {
  co_await Until([] { return !*LoadingManager::inLoading; });
  HeaderController::SetFooterDontTouch(false);
}

bool MyRoomScene::IsLoginBonusActive() const { return welcome->IsLoginBonusActive(); }

// Not under a tap that has just opened the editor: the back key would rest there.
void MyRoomScene::OnDisplayOff() {
  if (!RoomPanel::instanse->IsSwitching()) ShowUI(false);
}

void MyRoomScene::OnDisplayOn() { ShowUI(true); }

void MyRoomScene::ShowUI(bool shown) {
  if (inLoading) return;
  displayUIFlg = shown;
  for (auto& part : UIList) part->SetActive(shown);
  for (auto& part : displayUIBtnList) part->SetActive(!shown);
  if (!shown || usuallyCanvas->Active()) HeaderController::DisplayUI(shown);
  backKeyRests_ = shown ? Hold() : UnityAndroid::HoldEscape();
}

void MyRoomScene::SpecialShopButtonOnClick() { HeaderController::instance()->OnclickShop("Special"); }

void MyRoomScene::CallSceneChange() { spineManager->CallSceneChange(); }

std::string MyRoomScene::GetTwoDigitsText(int value) { return value > 99 ? "99+" : std::to_string(value); }

void MyRoomScene::ShowCount(Ref<Object> badge, int count) {
  badge->SetActive(count > 0);
  badge->GetBelow<Text>(WithHidden)->text = GetTwoDigitsText(count);
}
