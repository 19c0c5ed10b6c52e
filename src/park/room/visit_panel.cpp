#include "park/room/visit_panel.h"

#include "app/app_scene_manager.h"
#include "app/scene_base.h"
#include "app/scenes.h"
#include "app/unity_android.h"
#include "cards/widgets/common_card_s.h"
#include "home/friends/like_pop_up.h"
#include "home/profile/user_profile.h"
#include "home/shell/header_controller.h"
#include "net/api_manager.h"
#include "net/models.h"
#include "net/table_manager.h"
#include "park/room/myroom_info.h"
#include "ui/pop_up_manager.h"

REGISTER(VisitPanel, Component, OnLikeSendBtn, OnUserDetalBtn, OnBackBtn, OnDisplayOff, OnDisplayOn)

void VisitPanel::OnStart() {
  const auto& room = SceneInfoManager::GetSceneInfo<MyroomInfo>();
  userId = room.FreiendId;
  totalLikeNum = room.totalLikeNum;
  friendLimitBreak = room.friendLimitBreak;
  Log::Debug(std::to_string(userId));
  userNameText->text = numText->text = "";
  ShowFriendship();
  StartTask(SetFriendUserData());
  CheckUserLikeData();
  StartTask(HideHeaderAndFooter());
  UnityAndroid::StackEscapeCallback({this, &VisitPanel::OnBackBtn});
}

// Not before the scene has loaded: until then both are on their way in, and would switch themselves on again.
Task VisitPanel::HideHeaderAndFooter() {
  co_await Until([] { return *AppFw::SceneBase::isInitializeScene; });
  HeaderController::HideFooter();
  HeaderController::HideHeader();
}

Task VisitPanel::SetFriendUserData() {
  Answer<std::optional<API::FriendStatus>> answer;
  co_await APIManager::Get<API::FriendStatus>("friend/get_detail", answer, {}, {{"target_user_id", userId}});
  if (!answer.Given()) co_return;
  const auto status = co_await answer;
  const auto* profile = TableManager<DB::UserProfile>::Get(userId);
  if (!status || !profile || !TableManager<DB::Model::User>::Get(userId)) co_return;

  userNameText->text = profile->user_name;
  numText->text = std::to_string(totalLikeNum);
  follow = status->is_following == 1;
  follower = status->is_followed == 1;
  ShowFriendship();
  ShowCard(*profile);
}

void VisitPanel::ShowCard(const DB::UserProfile& profile) {
  DB::Card* favourite = TableManager<DB::Card>::Get(profile.favorite_card_id);
  if (!favourite) return;
  Ref<Object> object = Copy(Templates::Get("Prefabs/Common/CommonCardS"), SampleCard->GetObject(), Keep::Nothing);
  Ref<CommonCardS> card = object->Get<CommonCardS>();
  card->SetFriendBloom(profile.bloom);
  card->Set(favourite, UserProfile::CardOf(userId, favourite->id), nullptr, CommonCardBase::SceneFilter::FriendRoom);
  card->SetBlackOut(false);
  card->OverLimitAnimation(friendLimitBreak);

  constexpr float fill = .9f;  // of the frame
  const Vec2 frame = SampleCard->Size(), own = object->Get<Rect>()->Size();
  object->SetLocalScale({own.x > 0 ? fill * frame.x / own.x : fill, own.y > 0 ? fill * frame.y / own.y : fill, 1});
}

void VisitPanel::CheckUserLikeData() {
  LikeMemory::Expire();
  LikeRemuneration::ShowState(likeSendBtn, userId);
}

Task VisitPanel::OnLikeSendBtn() {
  if (isSendingLike || LikeMemory::Has(userId)) co_return;
  isSendingLike = true;
  co_await LikeRemuneration::Send(likeSendBtn, userId, userNameText->text);
  isSendingLike = false;
  if (LikeMemory::Has(userId)) numText->text = std::to_string(totalLikeNum + 1);
}

// ---- the profile ----------------------------------------------------------------------------------------------------
void VisitPanel::OnUserDetalBtn() { OpenUserDetail(userId); }

void VisitPanel::OpenUserDetail(std::int64_t user) {
  UserProfile::Relation after;
  after.followed = {this, &VisitPanel::Follow};
  after.unfollowed = {this, &VisitPanel::UnFollow};
  after.removed = {this, &VisitPanel::UnFollower};
  StartTask(UserProfile::Ask(user, after, true, friendLimitBreak));
}

void VisitPanel::Follow() {
  follow = true;
  ShowFriendship();
  PopUpManager::ClosePopUp(0);
}

void VisitPanel::UnFollow() {
  follow = false;
  ShowFriendship();
  PopUpManager::CloseAllPopUp();
}

void VisitPanel::UnFollower() {
  follower = false;
  ShowFriendship();
  PopUpManager::ClosePopUp(0);
}

void VisitPanel::ShowFriendship() { FriendIcon->SetActive(follow && follower); }

// ---- the bar itself -------------------------------------------------------------------------------------------------
void VisitPanel::OnDisplayOff() { ShowBar(false); }

void VisitPanel::OnDisplayOn() { ShowBar(true); }

void VisitPanel::ShowBar(bool shown) {
  Left->SetActive(shown);
  Right->SetActive(shown);
  panel->SetActive(!shown);
}

void VisitPanel::OnBackBtn() {
  if (std::exchange(isLeaving, true)) return;
  SceneInfoManager::GetSceneInfo<MyroomInfo>().Init();
  if (AppSceneManager::PrevSceneName() == ClassName<MyRoomScene>())
    AppSceneManager::ReloadScene();
  else
    AppSceneManager::ChangeScene<FriendScene>();
}
