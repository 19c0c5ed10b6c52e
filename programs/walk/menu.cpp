// The menu with its pages and popups, the profile, friends and likes.
#include "walk.h"

namespace {
void Pages(Walk& walk) {
  for (const std::string page : {"TakeOver", "Option", "Help", "Cache", "Title"})
    walk.Look("Buttons/" + page + "Btn", page);
  walk.Open("Buttons/SupportBtn", "Support");
  for (const std::string paper : {"Inquiry", "FrontInquiry", "Information"}) walk.Look("List/" + paper + "Btn", paper);
  walk.Back();
}

void Profile(Walk& walk) {
  walk.Tap("Buttons/ProfileBtn");
  walk.Arrive("MyProfileScene");
  walk.Look("ChangeBtn", "FavoriteCard", "CloseBtn");
  walk.Back();
  walk.WaitForScene("MenuTopScene");
}

void Friends(Walk& walk) {
  walk.Tap("Buttons/FriendBtn");
  walk.Arrive("FriendScene");
  walk.Open("Search/Btn", "Search");
  walk.Look("0", "OtherPlayer", "CloseBtn");  // the first row
  walk.Back();
  walk.WaitForScene("MenuTopScene");
}

void Play(Walk& walk) {
  walk.Look("LikeBtn", "Likes", "Window/CloseBtn");
  walk.Tap("Group/Menu");
  walk.Arrive("MenuTopScene");
  Pages(walk);
  Profile(walk);
  Friends(walk);
}

const Chapter menu("menu", Begin::New, Play);
}  // namespace
