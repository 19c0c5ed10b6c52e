#include "cards/album/album_panel.h"

#include "app/scenes.h"
#include "assets/my_room_audio.h"
#include "cards/album/album_card_list.h"
#include "cards/card_data_manager.h"
#include "home/shell/header_controller.h"
#include "net/api_manager.h"
#include "net/own_rows.h"
#include "net/records/player.h"
#include "ui/showing.h"

REGISTER(AlbumScene, AppFw::SceneBase)
REGISTER(AlbumPanel, AppFw::PanelBase, GetCardList, GetCostumeList, GetStillList)

namespace {
// False: it has failed, and the player has given up.
TaskOf<bool> Fetch(std::string path) {
  Answer<> done;
  co_await APIManager::Get(std::move(path), done);
  co_return done.Given();
}

void SetTitles(const char* title, const char* hint) {
  HeaderController::SetMainTiele(title);
  HeaderController::SetSubTiele(hint);
}

void SetWayBack(Callback<void()> back) { HeaderController::instance()->AddButtonEvent(std::move(back)); }
}  // namespace

// The roads tell which cards have bloomed.
Task AlbumScene::DoAwake() { co_await CardDataManager::GetUserCardData(); }

void AlbumScene::DoStart() {
  MyRoomAudio::PlayMyRoomBgm();
  GetObject().GetBelow<AlbumPanel>(WithHidden)->Initialized();
}

Task AlbumPanel::DoAwake() { co_await NextFrame(); }

Task AlbumPanel::OnBusiness() { co_await NextFrame(); }

void AlbumPanel::DoStart() { SetHeader(); }

void AlbumPanel::Initialized() {
  AlbumTop->SetActive(true);
  AlbumList->SetActive(false);
}

void AlbumPanel::SetHeader() {
  SetTitles("アルバム", "確認するアルバムを選択してください");
  HeaderController::SetUserInfoUI();
  SetWayBack({this, &AlbumPanel::ChangeScene<MenuTopScene>});
}

// ---- the pages ----
Task AlbumPanel::GetCardList() {
  if (OwnRows<DB::UserCard>().empty() && !co_await Fetch("album/get_card_list")) co_return;
  CreateCardList();
}

void AlbumPanel::CreateCardList() {
  ShowPage(CardList, "アルバム　-カード一覧-", "情報を確認するヒーローカードをタップしてください");
  CardList->Get<AlbumCardList>()->OpenCardList();
}

Task AlbumPanel::GetCostumeList() {
  if (!co_await Fetch("album/get_dress_list")) co_return;
  ShowPage(CostumeList, "アルバム　-衣装一覧-", "情報を確認する衣装の画像をタップしてください");
  CostumeList->Get<DressList>()->OpenDressList({this, &AlbumPanel::OpenDress});
}

Task AlbumPanel::GetStillList() {
  if (!co_await Fetch("album/get_still_list")) co_return;
  ShowPage(StillList, "アルバム　-スチル一覧-", "確認するスチルをタップしてください");
  stillView->CloseEvent = {this, [this] { popUpGo->ClosePopUp(); }};
  const auto stills = StillList->Get<::StillList>();
  stills->OpenEvent = {this, &AlbumPanel::OpenStill};
  stills->OpenStillList(::StillList::StillType::Main);
}

void AlbumPanel::ShowPage(Ref<Object> page, const char* title, const char* hint) {
  ShowOnly({CardList, CostumeList, StillList}, page);
  AlbumTop->SetActive(false);
  AlbumList->SetActive(true);
  albumListAnimation->Play("In", 0, 0);
  SetTitles(title, hint);
  SetWayBack({this, &AlbumPanel::LeavePage});
}

void AlbumPanel::LeavePage() {
  if (!leaving_.Running()) leaving_ = StartTask(AnimationEnd());
}

Task AlbumPanel::AnimationEnd() {
  albumListAnimation->Play("Out", 0, 0);
  co_await HeaderController::WaitAnimation(albumListAnimation, {});
  SetHeader();
  Initialized();
}

// ---- the details ----
void AlbumPanel::OpenDress(DB::Dress& dress) {
  OpenInSlot(dressInfo->GetObject());
  dressInfo->SetNoData();
  dressInfo->SetData(dress);
}

void AlbumPanel::OpenStill(DB::Still& still) {
  OpenInSlot(stillView->GetObject());
  stillView->Set(still);
}

void AlbumPanel::OpenInSlot(Ref<Object> content) { popUpGo->Open({}, {}, content); }
