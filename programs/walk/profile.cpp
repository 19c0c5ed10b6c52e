// The player's own profile with everything that can be changed there.
#include "walk.h"

namespace {
void Play(Walk& walk) {
  walk.Tap("Group/Menu");
  walk.WaitForScene("MenuTopScene");
  walk.Tap("Buttons/ProfileBtn");
  walk.Arrive("MyProfileScene");
  walk.Tap("UserName/EditBtn");
  walk.Tap("UserNameEdit(Clone)/Field");
  // Five dense characters, so the picture shows whether the font keeps them legible.
  walk.Type("園霧継鬱設");
  walk.Save("Name");
  walk.Tap("UserNameEdit(Clone)/OkBtn");
  walk.Look("HeroineLastNames/EditBtn", "LastName");
  walk.Look("HeroineName/EditBtn", "FirstName");
  walk.Tap("Comment/EditBtn");
  walk.Tap("CommentEdit(Clone)/Field");
  // Nine characters, six times over, offer the field 54; the picture Longest then shows how the
  // profile copes with them.
  for (int i = 0; i < 6; ++i) walk.Type("観覧車がだいすき。");
  walk.Save("Comment");
  walk.Open("CommentEdit(Clone)/OkBtn", "Longest");
  walk.Look("CopyBtn", "Copied");
  walk.Look("ChangeBtn", "FavoriteCard", "ListPopup(Clone)/CloseBtn");
  walk.Open("Front/Grow", "Enlarged");
  // Leaves the enlarged card first, because PlayerTab belongs to the profile beneath it.
  walk.Back();
  walk.Open("PlayerTab", "Park");
}

const Chapter profile("profile", Begin::Advanced, Play);
}  // namespace
