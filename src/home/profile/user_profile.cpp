#include "home/profile/user_profile.h"

#include <fmt/format.h>
#include <algorithm>

#include "app/app_scene_manager.h"
#include "app/common_utility.h"
#include "app/scenes.h"
#include "app/task_manager.h"
#include "app/time_info.h"
#include "net/api_manager.h"
#include "net/error_manager.h"
#include "net/error_pop_up_manager.h"
#include "net/find_rows.h"
#include "net/models.h"
#include "net/records/replies.h"
#include "net/table_manager.h"
#include "park/room/myroom_info.h"
#include "ui/pop_up_manager.h"
#include "ui/showing.h"

REGISTER(UserProfile, Component, OnVisitBtnClick, OnClickExpansion)
REGISTER(UnFollowCheck, Component)
REGISTER(VisitConfirm, Component)
REGISTER(FriendSearchError, Component)

using PopUpType = PopUpManager::PopUpType;

DB::UserCard* UserProfile::CardOf(std::int64_t user, std::int64_t card) {
  return FindRow<DB::UserCard>([&](auto& own) { return own.user_id == user && own.card_id == card; });
}

std::string UserProfile::TimeSince(DateTime moment) {
  const TimeSpan passed = std::max(TimeInfo::NowData() - moment, TimeSpan{});
  if (passed.Days() > 0) return fmt::format("{}日前", passed.Days());
  if (passed.Hours() > 0) return fmt::format("{}時間前", passed.Hours());
  return fmt::format("{}分前", passed.Minutes());
}

void UserProfile::ShowParkRank(Ref<Object> parent, int rank) { ShowOnlyChild(parent, rank - 1); }

// ---- the profile ----------------------------------------------------------------------------------------------------
Task UserProfile::Ask(std::int64_t id, Relation after, bool inTheirRoom, bool limitBreak) {
  Answer<std::optional<API::FriendStatus>> answer;
  co_await APIManager::Get<API::FriendStatus>("friend/get_detail", answer, {}, {{"target_user_id", id}});
  if (!answer.Given()) co_return;
  const auto status = co_await answer;
  const auto* user = TableManager<DB::Model::User>::Get(id);
  const auto* profile = TableManager<DB::UserProfile>::Get(id);
  if (!status || status->not_found == 1 || !user || !profile) {
    PopUpManager::OpenPopUp<FriendSearchError>(PopUpType::FriendSearchError)->SetDetailText();
    co_return;
  }
  after.following = status->is_following == 1;
  after.follower = status->is_followed == 1;
  after.full = status->my_follow_count >= LIST_MAX || status->terget_user_follower_count >= LIST_MAX;
  PopUpManager::OpenPopUp<UserProfile>(PopUpType::UserProfile)
      ->Set(*user, *profile, after, status->park_rank, inTheirRoom, limitBreak);
}

void UserProfile::Set(const DB::Model::User& shown, const DB::UserProfile& profile, Relation after, int parkRank,
                      bool inTheirRoom, bool limitBreak) {
  user = &shown;
  userProfile = &profile;
  after_ = after;
  parkRank_ = parkRank;
  LimitBreak = limitBreak;

  CommonUtility::DestroyAllChilds(cardLL);
  CommonCard = {};
  if (DB::Card* favorite = TableManager<DB::Card>::Get(profile.favorite_card_id)) {
    CommonCard = Copy(Templates::Get("Prefabs/Common/CommonCardLL"), cardLL)->Get<CommonCardLL>();
    CommonCard->SetFriendBloom(profile.bloom);
    CommonCard->Set(favorite, CardOf(shown.id, favorite->id));
  }
  zoom->Reset();
  userRank->text = std::to_string(shown.GetRank());
  userName->text = profile.user_name;
  birthday->text = fmt::format("{}/{}", profile.birthday.Month(), profile.birthday.Day());
  lastLogin->text = TimeSince(shown.updated_at);
  comment->text = profile.comment;
  visitBtn->Child(0)->SetActive(inTheirRoom);  // there already: nothing to press
  visitBtn->Child(1)->SetActive(!inTheirRoom);
  ShowParkRank(parkRankParent, parkRank);
  SetFollowButton(after.full, after.following);
  SetFollowerButton(after.follower);
  followButton->clicked.Set({this, &UserProfile::Follow});
  followReleaseButton->clicked.Set({this, &UserProfile::UnFollow});
  followerReleaseButton->clicked.Set({this, &UserProfile::UnFollower});
}

void UserProfile::SetFollowButton(bool full, bool following) {
  followOn->SetActive(!following && !full);
  followOff->SetActive(!following && full);
  followRelease->SetActive(following);
}

void UserProfile::SetFollowerButton(bool follower) {
  followerReleaseOn->SetActive(follower);
  followerReleaseOff->SetActive(!follower);
}

void UserProfile::Follow() { StartTask(SendFollow()); }

Task UserProfile::SendFollow() {
  const ErrorManager::LateRefusal refusal;
  co_await APIManager::Get("friend/follow", after_.followed, after_.followFailed,
                           {{"from_user_id", APIManager::userId()}, {"to_user_id", user->id}});
  if (refusal.Code() == 0) co_return;
  SetFollowButton(true, false);
  ErrorPopUpManager::OpenPopUp(ErrorPopUpManager::PopUpType::Message, "フォローできません",
                               "あなたのフォロー枠か、\n相手のフォロワー枠が\nいっぱいです。");
}

void UserProfile::UnFollow() {
  PopUpManager::OpenPopUp<UnFollowCheck>(PopUpType::UnFollow, {}, {this, &UserProfile::SendUnFollow})
      ->Set(*user, *userProfile, after_.follower && after_.following, parkRank_);
}

void UserProfile::SendUnFollow() {
  // Above another popup the question has taken this one's place, and a hidden object runs no tasks.
  TaskManager::StartCoroutine(APIManager::Get("friend/unfollow", after_.unfollowed, after_.unfollowFailed,
                                              {{"from_user_id", APIManager::userId()}, {"to_user_id_csv", user->id}}));
}

void UserProfile::UnFollower() {
  StartTask(APIManager::Get("friend/unfollower", after_.removed, after_.removeFailed,
                            {{"from_user_id_csv", user->id}, {"to_user_id", APIManager::userId()}}));
}

void UserProfile::OnClickExpansion() {
  if (CommonCard) zoom->Turn();
}

static void Visit(std::int64_t friendId, bool limitBreak) {
  auto& room = SceneInfoManager::GetSceneInfo<MyroomInfo>();
  const auto* likes = TableManager<DB::UserLike>::Get(friendId);
  room.Init();
  room.friendRoom = true;
  room.FreiendId = friendId;
  room.totalLikeNum = likes ? likes->take_count : 0;
  room.friendLimitBreak = limitBreak;
  if (AppSceneManager::CurrentSceneName() == ClassName<MyRoomScene>())
    AppSceneManager::ReloadScene();
  else
    AppSceneManager::ChangeScene<MyRoomScene>();
}

void UserProfile::OnVisitBtnClick() {
  const Callback<void()> visit{anyone, [id = userProfile->user_id, limitBreak = LimitBreak] { Visit(id, limitBreak); }};
  PopUpManager::OpenPopUp<VisitConfirm>(PopUpType::VisitConfim, {}, visit)->Set(userProfile->user_name);
}

// ---- the small popups around it -------------------------------------------------------------------------------------
void UnFollowCheck::Set(const DB::Model::User& user, const DB::UserProfile& profile, bool isFriend, int rank) {
  DB::Card* favorite = TableManager<DB::Card>::Get(profile.favorite_card_id);
  card->GetObject().SetActive(favorite);
  if (favorite) {
    card->SetFriendBloom(profile.bloom);
    card->Set(favorite, UserProfile::CardOf(user.id, favorite->id), nullptr, CommonCardBase::SceneFilter::FriendList);
    card->UnsetExButton();
  }
  userName->text = profile.user_name;
  lastLogin->text = UserProfile::TimeSince(user.updated_at);
  UserProfile::ShowParkRank(parkRank, rank);
  friendIcon->SetActive(isFriend);
}

void VisitConfirm::Set(std::string userName) { text->text = userName + "のマイルームに\n訪問しますか？"; }

void FriendSearchError::SetDetailText(std::string id) {
  text->text = !id.empty() && id == APIManager::userId() ? "自身のIDを検索することはできません"
                                                         : "検索したIDのユーザーが存在しません";
}
