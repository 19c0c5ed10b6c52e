#include "park/room/my_room_scene.h"

#include "app/scenes.h"
#include "app/unity_android.h"
#include "assets/my_room_audio.h"
#include "home/banners/banner_manager.h"
#include "home/friends/like_pop_up.h"
#include "home/shell/header_controller.h"
#include "home/web/web_view_manager.h"
#include "net/api_manager.h"
#include "net/client_api.h"
#include "net/records/player.h"
#include "net/records/replies.h"
#include "net/table_manager.h"
#include "rewards/login_bonus_manager.h"
#include "rewards/presents/present_box.h"

REGISTER(MyRoomScene, AppFw::SceneBase)
REGISTER(RoomPanel, AppFw::PanelBase, OnMissionBtnClicked, OnFriendBtnClicked, OnLikeBtnClicked, OnPresentBtnClicked,
         OnItemBtnClicked, OnNoticeBtnClicked)

// The player's favourites stand in the room.
static void ShowHeroes(Ref<Object> canvas) {
  const auto heroes = Utility::ClientAPI::GetMyHero(APIManager::UserId());
  for (std::size_t i = 0; i < heroes.size() && i < 5; ++i) {
    static constexpr int places[] = {2, 1, 3, 0, 4};  // from the middle outwards
    Ref<Object> place = canvas->FindBelow("Hero" + std::to_string(places[i]));
    if (!place) return;
    place->Get<Figure>()->hero = std::to_string(heroes[i]->unit_id) + "_A001";
    place->SetActive(true);
  }
}

Task MyRoomScene::DoAwake() {
  Answer<std::optional<API::MyRoomResponse>> answer;
  co_await APIManager::Get<API::MyRoomResponse>("my_room/get_data", answer);
  std::optional<API::MyRoomResponse> room;
  if (answer.Given()) room = co_await answer;
  ShowHeroes(Child("Canvas"));
  if (!room) co_return;
  loginBonuses_ = room->received_login_bonus_table_id_arr;
  if (auto banners = GetObject().GetBelow<BannerManager>(WithHidden)) banners->Set(room->active_banner_ids);
  if (auto notices = GetObject().GetBelow<NoticePopup>(WithHidden))
    notices->gift_decoration_list = room->gift_decoration_list;
  if (auto panel = GetObject().GetBelow<RoomPanel>(WithHidden))
    panel->SetCounts(room->comp_mission_count, room->present_count, room->info_count);
}

void MyRoomScene::DoStart() {
  MyRoomAudio::PlayMyRoomBgm();
  UnityAndroid::ResetCallbackAll();
  UnityAndroid::TitleStackCallback();  // there is no way back from home, only out
  if (loginBonuses_.empty()) return;
  Ref<LoginBonusManager> cards = GetObject().GetBelow<LoginBonusManager>();
  cards->SetLoginData(loginBonuses_);
  cards->SetEndCallback({this, &MyRoomScene::EndLoginBonus});
}

bool MyRoomScene::IsLoginBonusActive() const { return !loginBonuses_.empty(); }

void MyRoomScene::EndLoginBonus() {
  if (loginBonuses_.empty()) return;  // the notices open once a day
  loginBonuses_.clear();
  if (auto notices = GetObject().GetBelow<NoticePopup>(WithHidden)) notices->Open();
}

bool MyRoomScene::DisplayUIFlg() const { return displayUI_; }

void MyRoomScene::OnDisplayOn() { HeaderController::DisplayUI(displayUI_ = true); }

void MyRoomScene::OnDisplayOff() { HeaderController::DisplayUI(displayUI_ = false); }

std::string MyRoomScene::GetTwoDigitsText(int value) { return value > 99 ? "99+" : std::to_string(value); }

// ---- what lies over the room ----------------------------------------------------------------------------------------
Task RoomPanel::DoAwake() { co_await NextFrame(); }

Task RoomPanel::OnBusiness() { co_await NextFrame(); }

static void ShowCount(Ref<Object> badge, int count) {
  badge->SetActive(count > 0);
  badge->GetBelow<Text>(WithHidden)->text = MyRoomScene::GetTwoDigitsText(count);
}

void RoomPanel::SetCounts(int missions, int presents, int notices) {
  ShowCount(missionBadge, missions);
  ShowCount(presentBadge, presents);
  ShowCount(noticeBadge, notices);
}

void RoomPanel::InitializeUI() {
  int waiting = 0;
  for (auto& present : TableManager<DB::UserPresentBox>::GetData()) waiting += present.status == 1;
  ShowCount(presentBadge, waiting);
}

void RoomPanel::OnMissionBtnClicked() { ChangeScene<MissionScene>(); }

void RoomPanel::OnFriendBtnClicked() { ChangeScene<FriendScene>(); }

void RoomPanel::OnLikeBtnClicked() {
  if (auto popup = Find<LikePopUp>(WithHidden)) popup->OpenLike();
}

void RoomPanel::OnPresentBtnClicked() { PresentBox::Open(); }

void RoomPanel::OnItemBtnClicked() { ChangeScene<ItemListScene>(); }

void RoomPanel::OnNoticeBtnClicked() {
  if (auto notices = Scene()->GetObject().GetBelow<NoticePopup>(WithHidden)) notices->Open();
}
