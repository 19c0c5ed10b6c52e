// Friends, another player's card, likes, and the popups that lie over each other there.
#include "walk.h"

namespace {
// Three follows in all: the first by way of the player's card, then two in the loop, each through
// the first row, Content/0.
void FollowSome(Walk& walk) {
  walk.Open("Main/Search", "Search");
  walk.Open("Content/0", "OtherPlayer");
  walk.Open("UserProfile(Clone)/Card", "OtherPlayersCard");
  walk.Back();
  walk.Tap("UserProfile(Clone)/Follow/On");
  for (int i = 0; i < 2; ++i) {
    walk.Wait(1.5);
    walk.Tap("Content/0");
    walk.Tap("UserProfile(Clone)/Follow/On");
  }
  walk.Wait(1.5);
  walk.Open("SearchTabs/Id", "IdSearch");
  walk.Tap("IdSearch/Field");
  walk.Type("12345");
  walk.Look("IdSearch/SearchBtn", "Unknown");
}

// Needs the follows that FollowSome has made: Content/1 is the second row, as rows count from 0,
// so one follow would not be enough.
void LikeAndUnfollow(Walk& walk) {
  walk.Tap("Main/Follow");
  walk.Wait(1);
  walk.Look("0/LikeBtn", "Liked");
  walk.Wait(.5);
  walk.Save("Follows");
  walk.Tap("Content/1");
  walk.Tap("UserProfile(Clone)/Follow/Release");
  walk.Wait(.5);
  walk.Save("Unfollow");
  walk.Tap("Unfollow(Clone)/OkBtn");
  walk.Wait(1.5);
  walk.Tap("Main/Follower");
  walk.Wait(1);
  walk.Open("0/ReleaseBtn", "Followers");
  walk.Open("Main/ReleaseBtn", "Released");
}

// The likes come first because their button is tapped before the menu is opened; Back clears the
// way to Group/Menu.
void Play(Walk& walk) {
  walk.Open("LikeBtn", "Likes");
  walk.Open("Window/To", "NoLikesSent");
  walk.Back();
  walk.Tap("Group/Menu");
  walk.WaitForScene("MenuTopScene");
  walk.Tap("Buttons/FriendBtn");
  walk.Arrive("FriendScene");
  FollowSome(walk);
  LikeAndUnfollow(walk);
}

const Chapter friends("friends", Begin::New, Play);
}  // namespace
