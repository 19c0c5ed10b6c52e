#include "home/friends/friend_panel.h"

#include <fmt/format.h>
#include <algorithm>

#include "app/texts.h"
#include "home/profile/user_profile.h"
#include "home/shell/header_controller.h"
#include "net/api_manager.h"
#include "net/models.h"
#include "net/table_manager.h"
#include "ui/pop_up_manager.h"
#include "ui/ui_common_utility.h"

REGISTER(FriendScene, AppFw::SceneBase)
REGISTER(FriendPanel, AppFw::PanelBase, ChangeTab, ChangeSearchTab, OnOrderChangeBtnClick, InputCheck, OpenIdSearchPop,
         ReleaseFollower)
REGISTER(FriendUserData, Component, DetailButton, ReleaseButton, LikeBtnOnClick)

static constexpr int LIST_MAX = UserProfile::LIST_MAX;
static constexpr int kRows = 10;  // that wander round while one scrolls
static constexpr int kMostSearches = 3;
static constexpr int kMutualStatus = 2;  // two players who follow each other

Task FriendScene::DoAwake() { co_await NextFrame(); }

Task FriendPanel::DoAwake() { co_await NextFrame(); }

Task FriendPanel::OnBusiness() {
  HeaderController::SetMainTiele("フレンド");
  HeaderController::SetSubTiele("詳細を確認するフレンドを選択してください");
  HeaderController::SetUserInfoUI(HeaderController::UserStatusType::None);
  SetTab(Tab::FOLLOW);
  co_await Until([this] { return getDataFlag; });
}

// ---- tabs -----------------------------------------------------------------------------------------------------------
void FriendPanel::SetTab(Tab tab) {
  GetObject().SetActive(true);
  FriendAnimation->Play("In", 0, 0);
  tabStatus = tab;
  searchTabStatus = SearchTab::RANDOM;
  UICommonUtility::ShowHideButton(followTab, tab == Tab::FOLLOW);
  UICommonUtility::ShowHideButton(followerTab, tab == Tab::FOLLOWER);
  UICommonUtility::ShowHideButton(searchTab, tab == Tab::SEARCH);
  follow->SetActive(tab == Tab::FOLLOW);
  follower->SetActive(tab == Tab::FOLLOWER);
  listCountObject->SetActive(tab != Tab::SEARCH);
  sort->SetActive(tab != Tab::SEARCH);
  randomTab->Parent()->SetActive(tab == Tab::SEARCH);
  releaseButton->SetActive(false);
  releaseList.clear();
  getDataFlag = false;
  for (auto& hidden : {idSearch, noFollowText, noFollowerText, noSearchResultText, ListView}) hidden->SetActive(false);
  if (tab == Tab::SEARCH) return ChangeSearchTab(SearchTab::RANDOM);

  StartTask(LoadList(tab));
}

Task FriendPanel::LoadList(Tab tab) {
  const bool follows = tab == Tab::FOLLOW;
  const char* path = follows ? "friend/get_to_user_by_from_user_id" : "friend/get_from_user_by_to_user_id";
  const auto show = [this, tab, follows](std::optional<API::FriendData> reply) {
    if (tab != tabStatus) return;  // the player has moved on
    (follows ? noFollowText : noFollowerText)->SetActive(!reply || reply->user_friend_info_arr.empty());
    SetListData(reply);
  };
  co_await APIManager::Get<API::FriendData>(path, {this, show}, {},
                                            {{follows ? "from_user_id" : "to_user_id", APIManager::userId()}});
  getDataFlag = true;  // or the player has given up: the other tabs may still work
}

void FriendPanel::ChangeTab(Tab tab) {
  if (!isOutAnimationPlaying) StartTask(ChangeTabAfterOut(tab));
}

Task FriendPanel::ChangeTabAfterOut(Tab tab) {
  isOutAnimationPlaying = true;
  Finally out([this] { isOutAnimationPlaying = false; });
  FriendAnimation->Play("Out", 0, 0);
  co_await NextFrame();
  co_await Until([this] { return FriendAnimation->State().time >= 1; });
  SetTab(tab);
}

void FriendPanel::ChangeSearchTab(SearchTab tab) {
  searchTabStatus = tab;
  UICommonUtility::ShowHideButton(randomTab, tab == SearchTab::RANDOM);
  UICommonUtility::ShowHideButton(idSearchTab, tab == SearchTab::IDSEARCH);
  idSearch->SetActive(tab == SearchTab::IDSEARCH);
  ListView->SetActive(false);
  noSearchResultText->SetActive(false);
  if (tab == SearchTab::IDSEARCH) return;
  StartTask(APIManager::Get<API::FriendData>("friend/search", {this, [this](std::optional<API::FriendData> reply) {
    if (tabStatus != Tab::SEARCH || searchTabStatus != SearchTab::RANDOM) return;
    noSearchResultText->SetActive(!reply || reply->user_friend_info_arr.empty());
    SetListData(reply);
  }}));
}

// ---- the list -------------------------------------------------------------------------------------------------------
void FriendPanel::SetListData(std::optional<API::FriendData> reply) {
  friendDatas = reply ? std::move(reply->user_friend_info_arr) : std::vector<Data>();
  const auto own = std::erase_if(friendDatas, [](const Data& data) { return data.user_id == APIManager::UserId(); });
  if (own && tabStatus == Tab::SEARCH && ++searches < kMostSearches) return ChangeSearchTab(SearchTab::RANDOM);
  searches = 0;
  SetListDataCore();
}

void FriendPanel::SetListDataCore() {
  ListView->SetActive(false);
  const int count = int(friendDatas.size());
  numText->text = fmt::format("{}/{}", count, LIST_MAX);
  if (tabStatus != Tab::SEARCH)
    std::ranges::sort(friendDatas, [this](const Data& a, const Data& b) {
      return isOrderAsc ? a.last_login_date < b.last_login_date : a.last_login_date > b.last_login_date;
    });
  if (!count) return;
  list->SetMaxColumn(count);
  list->SetAction({this, [this](int index, Ref<Object> row) {
    row->Get<FriendUserData>()->SetUserData(friendDatas[std::size_t(index)], tabStatus);
  }});
  list->Get<InfiniteScroll>()->instantateItemCount = std::min(count, kRows);
  list->ResetItem();
  ListView->SetActive(true);
}

void FriendPanel::OnOrderChangeBtnClick() {
  isOrderAsc = !isOrderAsc;
  orderAscText->SetActive(isOrderAsc);
  orderDescText->SetActive(!isOrderAsc);
  SetListDataCore();
}

// ---- releasing followers --------------------------------------------------------------------------------------------
void FriendPanel::SelectFollower(std::int64_t user, bool select) {
  std::erase(releaseList, user);
  if (select) releaseList.push_back(user);
  releaseButton->SetActive(!releaseList.empty());
  releaseNum->text = fmt::format("{}/{}", releaseList.size(), friendDatas.size());
}

void FriendPanel::ReleaseFollower() {
  std::string ids;
  for (auto id : releaseList) ids += (ids.empty() ? "" : ", ") + std::to_string(id);
  StartTask(APIManager::Get("friend/unfollower", {this, [this] { ChangeTab(Tab::FOLLOWER); }}, {},
                            {{"from_user_id_csv", ids}}));
}

// ---- other players --------------------------------------------------------------------------------------------------
void FriendPanel::InputCheck() { UICommonUtility::ShowHideButton(searchButton, !idInputField->text.empty()); }

void FriendPanel::OpenIdSearchPop() {
  if (idInputField->text.empty()) return;
  // Blanks may have been copied with the id.
  const std::int64_t id = ToNumber<std::int64_t>(Trimmed(idInputField->text)).value_or(0);
  if (id != 0 && id != APIManager::UserId()) return OpenUserDetail(id, false);
  PopUpManager::OpenPopUp<FriendSearchError>(PopUpManager::PopUpType::FriendSearchError)
      ->SetDetailText(std::to_string(id));
}

void FriendPanel::OpenUserDetail(std::int64_t user, bool limitBreak) {
  UserProfile::Relation after;
  after.followed = after.removed = {this, [this] {
    PopUpManager::ClosePopUp(0);
    ChangeTab(tabStatus);
  }};
  after.unfollowed = {this, [this] {
    PopUpManager::CloseAllPopUp();
    ChangeTab(tabStatus);
  }};
  StartTask(UserProfile::Ask(user, after, false, limitBreak));
}

// ---- a row ----------------------------------------------------------------------------------------------------------
void FriendUserData::SetUserData(API::FriendData::Data& data, FriendPanel::Tab tab) {
  friendData = &data;
  row->Show(PlayerRow::Player::Of(data), data.status == kMutualStatus, CommonCardBase::SceneFilter::FriendList);
  row->ShowLikeButton(tab == FriendPanel::Tab::FOLLOW);
  releaseButton->SetActive(tab == FriendPanel::Tab::FOLLOWER);
  detailHint->SetActive(tab == FriendPanel::Tab::SEARCH);
  ShowSelected();
}

void FriendUserData::ShowSelected() {
  selectObject->SetActive(friendData->select);
  releaseButtonOn->SetActive(friendData->select);
  releaseButtonOff->SetActive(!friendData->select);
}

void FriendUserData::DetailButton() {
  GetObject().GetAbove<FriendPanel>()->OpenUserDetail(friendData->user_id, friendData->favorite_card_LimitBreak);
}

void FriendUserData::ReleaseButton() {
  friendData->select = !friendData->select;
  ShowSelected();
  GetObject().GetAbove<FriendPanel>()->SelectFollower(friendData->user_id, friendData->select);
}

void FriendUserData::LikeBtnOnClick() { row->SendLike(); }
