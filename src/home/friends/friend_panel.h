#pragma once
#include "app/panel_base.h"
#include "home/friends/player_row.h"
#include "net/records/replies.h"
#include "ui/infinite_scroll.h"

// The scene around FriendPanel.
class FriendScene : public AppFw::SceneBase {
 public:
  FIELDS()
  Task DoAwake() override;
};

// Whom the player follows, who follows the player, and the search for others.
class FriendPanel : public AppFw::PanelBase {
 public:
  MEMBER_ENUM(Tab, FOLLOW, FOLLOWER, SEARCH)
  MEMBER_ENUM(SearchTab, RANDOM, IDSEARCH)
  FIELDS(followTab, followerTab, searchTab, follow, follower, ListView, numText, listCountObject, sort, noFollowText,
         noFollowerText, noSearchResultText, releaseButton, releaseNum, randomTab, idSearchTab, idSearch, idInputField,
         searchButton, list, orderAscText, orderDescText, FriendAnimation)
  Task DoAwake() override;
  Task OnBusiness() override;

  // Also fetches the present one anew.
  void ChangeTab(Tab);

  void ChangeSearchTab(SearchTab);
  void OnOrderChangeBtnClick();

  // After every change of the id.
  void InputCheck();

  void OpenIdSearchPop();
  void ReleaseFollower();

  // To be released.
  void SelectFollower(std::int64_t user, bool select);

  void OpenUserDetail(std::int64_t user, bool limitBreak);

 private:
  using Data = API::FriendData::Data;
  void SetTab(Tab);

  // Of the first two tabs.
  Task LoadList(Tab);

  Task ChangeTabAfterOut(Tab);
  void SetListData(std::optional<API::FriendData>);
  void SetListDataCore();
  Ref<Object> followTab, followerTab, searchTab;
  Ref<Object> ListView;  // what the list is seen in
  Ref<Object> follow, follower, listCountObject, sort, noFollowText, noFollowerText, noSearchResultText, releaseButton;
  Ref<Object> randomTab, idSearchTab, idSearch, searchButton, orderAscText, orderDescText;
  Ref<Text> numText, releaseNum;
  Ref<InputField> idInputField;
  Ref<BaseItemControllerLimited> list;
  Ref<Animator> FriendAnimation;
  std::vector<Data> friendDatas;
  std::vector<std::int64_t> releaseList;  // followers that are selected, in that order
  Tab tabStatus = Tab::FOLLOW;
  SearchTab searchTabStatus = SearchTab::RANDOM;
  bool isOrderAsc = false, isOutAnimationPlaying = false;
  bool getDataFlag = false;  // the list of this tab has come, or never will
  int searches = 0;          // random ones in a row that found the player
};

// What a row has here besides the player.
class FriendUserData : public Component {
 public:
  FIELDS(row, selectObject, releaseButton, releaseButtonOn, releaseButtonOff, detailHint)
  void SetUserData(API::FriendData::Data&, FriendPanel::Tab);
  void DetailButton();
  void ReleaseButton();
  void LikeBtnOnClick();

 private:
  void ShowSelected();
  Ref<PlayerRow> row;
  Ref<Object> selectObject, releaseButton, releaseButtonOn, releaseButtonOff;
  Ref<Object> detailHint;                       // in place of a button, where the row has none
  API::FriendData::Data* friendData = nullptr;  // the panel's
};
