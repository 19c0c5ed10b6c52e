#pragma once
#include "app/engine.h"

namespace DB {
struct UserProfile;
}

// What lies over a friend's room: whose it is, a like, the profile and the way back.
class VisitPanel : public Component {
 public:
  FIELDS(Left, Right, panel, likeSendBtn, numText, SampleCard, userNameText, FriendIcon)

  Task OnLikeSendBtn();
  void OnUserDetalBtn();
  void OpenUserDetail(std::int64_t user);

  // To the own room if the visit began there, else to the friends.
  void OnBackBtn();

  // Hides the bar until the next tap.
  void OnDisplayOff();

  void OnDisplayOn();

 protected:
  void OnStart() override;

 private:
  Task HideHeaderAndFooter();
  Task SetFriendUserData();
  void ShowCard(const DB::UserProfile&);
  void CheckUserLikeData();
  void ShowBar(bool shown);
  void Follow();
  void UnFollow();
  void UnFollower();
  void ShowFriendship();

  Ref<Object> Left, Right;
  Ref<Object> panel;  // takes the tap that brings the bar back
  Ref<Object> likeSendBtn;
  Ref<Text> numText;     // likes that the owner has received
  Ref<Rect> SampleCard;  // the frame of the owner's favourite card
  Ref<Text> userNameText;
  Ref<Object> FriendIcon;  // the two follow each other

  std::int64_t userId = 0, totalLikeNum = 0;
  bool follow = false, follower = false;
  bool friendLimitBreak = false;
  bool isSendingLike = false, isLeaving = false;
};
