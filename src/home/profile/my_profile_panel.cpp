#include "home/profile/my_profile_panel.h"

#include <fmt/format.h>

#include "app/app_scene_manager.h"
#include "cards/card_data_manager.h"
#include "cards/details/card_details_popup.h"
#include "home/account/name_error.h"
#include "home/profile/pop_up_favorit_card.h"
#include "home/profile/profile_edit_popups.h"
#include "home/shell/header_controller.h"
#include "net/api_manager.h"
#include "net/client_api.h"
#include "net/models.h"
#include "net/own_rows.h"
#include "net/records/events.h"
#include "net/records/replies.h"
#include "net/table_manager.h"

REGISTER(MyProfileScene, AppFw::SceneBase)
REGISTER(MyProfilePanel, AppFw::PanelBase, UserStatusBtnClicked, PlayerStatusBtnClicked, SendEditData)

using PopUpType = PopUpManager::PopUpType;
using namespace Utility;

Task MyProfileScene::DoAwake() { co_await CardDataManager::GetUserCardData(); }

void MyProfileScene::DoStart() { GetObject().GetBelow<MyProfilePanel>(WithHidden)->Show(); }

static constexpr std::int64_t kFirstFavorite = 110201001;  // for whoever has chosen none

template <class T>
static int CountOwn() {
  return int(OwnRows<T>().size());
}

Task MyProfilePanel::DoAwake() { co_await NextFrame(); }

Task MyProfilePanel::OnBusiness() {
  ChangeTab(Status::USER_STATUS);
  HeaderController::SetUserInfoUI(HeaderController::UserStatusType::None);
  HeaderController::SetMainTiele("マイプロフィール");
  HeaderController::SetSubTiele("ユーザー情報を確認することができます");
  if (!OwnProfile()) co_await APIManager::Get("my_profile/get");
  if (!OwnProfile()) {  // the player has closed the failure popup: nothing to show here
    AppSceneManager::ChangePrev();
    co_return;
  }

  copyBtn->clicked.Set({this, &MyProfilePanel::OnClickCopyBtn});
  userNameChangeBtn->clicked.Set({this, &MyProfilePanel::OnClickUserNameChangeBtn});
  heroineFirstNamesBtn->clicked.Set({this, &MyProfilePanel::OnClickHeroineFirstNamesBtn});
  heroineLastNamesBtn->clicked.Set({this, &MyProfilePanel::OnClickHeroineLastNamesBtn});
  commenBtn->clicked.Set({this, &MyProfilePanel::OnClickCommenBtnBtn});
  cardButton->clicked.Set({this, &MyProfilePanel::OnClickExpansion});
  cardButton->onLongPress.Set({this, &MyProfilePanel::OnClickCardDetailPopup});
  changeBtn->clicked.Set({this, &MyProfilePanel::EditFavoriteCard});

  if (!userStatusFilled) SetUserStatus();
  SetPlayerStatus();
  SetUserData();
  ShowParkRank();
  co_await NextFrame();
  for (auto& animator : {mainPanelAniamtor, frontPanelAniamtor}) {
    animator->SetEnabled(true);
    animator->Play("In", 0, 0);
  }
}

// ---- the two pages --------------------------------------------------------------------------------------------------
void MyProfilePanel::SetUserStatus() {
  userStatusFilled = true;
  const DB::UserProfile& profile = *OwnProfile();
  const int rank = ClientAPI::GetRank();
  for (auto& row : userStatusGo->Children()) {
    if (auto gauge = row->Get<Text>("GaugeText"))
      gauge->text = ClientAPI::IsTopRank(rank) ? "MAX" : fmt::format("あと{}", ClientAPI::GetNextRankExp());
    Ref<Text> value = row->Get<Text>("Text");
    if (!value) continue;
    if (row->name == "UserID") value->text = APIManager::userId();
    if (row->name == "UserRank") value->text = std::to_string(rank);
    if (row->name == "UserName") value->text = profile.user_name;
    if (row->name == "HeroineLastNames") value->text = profile.last_name;
    if (row->name == "HeroineName") value->text = profile.first_name;
    if (row->name == "Comment") value->text = profile.comment;
    if (row->name == "Birthday") value->text = profile.birthday.Format("MM/dd");
  }
}

void MyProfilePanel::SetPlayerStatus() {
  const auto* user = OwnUser();
  const auto* logins = TableManager<DB::UserLogin>::Get(APIManager::UserId());
  for (auto& row : playerStatusGo->Children()) {
    Ref<Text> value = row->Get<Text>("Text");
    if (!value) continue;
    if (row->name == "ParkRank") value->text = std::to_string(ClientAPI::GetParkRank());
    if (row->name == "GameStart" && user) value->text = user->created_at.Format("yyyy/MM/dd");
    if (row->name == "LoginDays") value->text = std::to_string(logins ? logins->t_login_count : 0);
    if (row->name == "OpenMainStory")
      value->text = fmt::format("{}/{}", CountOwn<DB::UserStoryMain>(), TableManager<DB::StoryMain>::GetData().size());
    if (row->name == "OpenHeroStory")
      value->text = fmt::format("{}/{}", CountOwn<DB::UserStoryHero>(), TableManager<DB::StoryHero>::GetData().size());
  }
  const Ref<Object> diamonds = playerStatusGo->Child("Diamond");
  diamonds->Get<Text>("TotalHold/NumText")->text = std::to_string(DB::Model::UserDiamond::GetTotalBalance());
  diamonds->Get<Text>("Compensation/NumText")->text = std::to_string(DB::Model::UserDiamond::GetPaidBalance());
  diamonds->Get<Text>("NoCompensation/NumText")->text = std::to_string(DB::Model::UserDiamond::GetFreeBalance());
}

void MyProfilePanel::ShowParkRank() {
  if (auto icon = Picture::Find(fmt::format("icons/rank{}", ClientAPI::GetParkRank()))) parkIconImg->picture = icon;
}

void MyProfilePanel::ChangeTab(Status tab) {
  const bool user = tab == Status::USER_STATUS;
  userStatusGo->SetActive(user);
  playerStatusGo->SetActive(!user);
  userStatusTab->Child(0)->SetActive(user);
  userStatusTab->Child(1)->SetActive(!user);
  playerStatusTab->Child(0)->SetActive(!user);
  playerStatusTab->Child(1)->SetActive(user);
}

void MyProfilePanel::UserStatusBtnClicked() { ChangeTab(Status::USER_STATUS); }

void MyProfilePanel::PlayerStatusBtnClicked() { ChangeTab(Status::PLAYER_STATUS); }

void MyProfilePanel::OnClickCopyBtn() {
  Phone::Copy(APIManager::userId());
  PopUpManager::OpenPopUp(PopUpType::UserIdCopy);
}

// ---- changing a text ------------------------------------------------------------------------------------------------
template <class T>
Ref<T> MyProfilePanel::OpenEdit(PopUpType type, const char* field, std::string DB::UserProfile::* value,
                                Ref<Text> shown) {
  pending.clear();
  return PopUpManager::OpenPopUp<T>(type, {}, {this, [=, this] { SendEdit(field, value, shown); }});
}

Callback<void(const std::string&)> MyProfilePanel::TakeText() {
  return {this, [this](const std::string& text) { pending = text; }};
}

void MyProfilePanel::OnClickUserNameChangeBtn() {
  OpenEdit<PopUpUserNameEdit>(PopUpType::UserNameEdit, "user_name", &DB::UserProfile::user_name, nameText)
      ->OpenUpUserNamePopUpWindow(TakeText());
}

void MyProfilePanel::OnClickHeroineFirstNamesBtn() {
  OpenEdit<PopUpHeroineNameEdit>(PopUpType::HeroineNameEdit, "first_name", &DB::UserProfile::first_name, heroNameText)
      ->OpenHeroineNameEditPopUpWindow(TakeText());
}

void MyProfilePanel::OnClickHeroineLastNamesBtn() {
  OpenEdit<PopUpHeroineLastNameEdit>(PopUpType::HeroineLastNameEdit, "last_name", &DB::UserProfile::last_name,
                                     heroLastNameText)
      ->OpenHeroineLastNameEdiPopUpWindow(TakeText());
}

void MyProfilePanel::OnClickCommenBtnBtn() {
  Ref<PopUpCommentEdit> popup =
      OpenEdit<PopUpCommentEdit>(PopUpType::CommentEdit, "comment", &DB::UserProfile::comment, commentText);
  pending = OwnProfile()->comment;  // confirmed without a change
  popup->OpenCommentEditPopUpWindow(TakeText());
}

void MyProfilePanel::SendEdit(const char* field, std::string DB::UserProfile::* value, Ref<Text> shown) {
  const auto answered = [=](std::optional<API::MyProfileEdit> reply) {
    if (reply && reply->ng_word == 1) return PopUpManager::SwitchPopUp<NameError>(PopUpType::NameError)->WordError();
    shown->text = OwnProfile()->*value;
    PopUpManager::ClosePopUp(0);
  };
  StartTask(APIManager::Get<API::MyProfileEdit>("my_profile/edit", {this, answered}, {}, {{field, pending}}));
}

void MyProfilePanel::SendEditData() {
  StartTask(APIManager::Get("my_profile/edit", {}, {},
                            {{"user_name", nameText->text},
                             {"comment", commentText->text},
                             {"last_name", heroLastNameText->text},
                             {"first_name", heroNameText->text}}));
}

// ---- the favourite card ---------------------------------------------------------------------------------------------
std::int64_t MyProfilePanel::FavoriteCard() const {
  return OwnProfile()->favorite_card_id ? OwnProfile()->favorite_card_id : kFirstFavorite;
}

void MyProfilePanel::SetUserData() {
  const std::int64_t id = FavoriteCard();
  if (DB::Card* card = TableManager<DB::Card>::Get(id)) {
    const bool chosen = OwnProfile()->favorite_card_id != 0;
    favoCard->Set(card, CardDataManager::instance().GetUserCardByCardID(id), nullptr, CommonCardBase::SceneFilter::None,
                  CommonCardBase::AccessoriesFilter::None, !chosen);
    if (chosen) favoCard->SetCardImage(*card, OwnProfile()->bloom != 0);
  }
  gaugeImage->fill = ClientAPI::GetRankGuage();
}

void MyProfilePanel::OnClickExpansion() { zoom->Turn(); }

void MyProfilePanel::OnClickCardDetailPopup() {
  if (!zoom->IsForward())
    PopUpManager::OpenPopUp<CardDetailsPopup>(PopUpType::CardDetail)
        ->Initialize(FavoriteCard(), CardDetailsPopup::TabView::PROFILE_ONLY);
}

void MyProfilePanel::EditFavoriteCard() {
  auto picker = PopUpManager::OpenPopUp<PopUpFavoritCard>(PopUpType::FavoriteWindow);
  picker->Open({this, &MyProfilePanel::SendFavorite});
  picker->ShowCurrent(FavoriteCard(), OwnProfile()->bloom != 0);
}

void MyProfilePanel::SendFavorite(std::int64_t card, bool bloom) {
  StartTask(APIManager::Get("my_profile/edit", {this, &MyProfilePanel::SetUserData}, {},
                            {{"favorite_card_id", card}, {"favorite_card_is_bloom", int(bloom)}}));
}
