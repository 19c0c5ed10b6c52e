// The album: cards, costumes and the pictures of stories.
#include "walk.h"

namespace {
void Play(Walk& walk) {
  walk.Ask("story/read_story", {{"type", "1"}, {"story_id", "100001"}});
  walk.Tap("Group/Menu");
  walk.Tap("Buttons/AlbumBtn");
  walk.Arrive("AlbumScene");

  walk.Open("CardListBtn", "Cards");
  walk.Open("Cards/Possession", "OwnedCards");
  walk.Look("Content/0", "Card");
  walk.Back();

  walk.Open("CostumeListBtn", "Costumes");
  walk.Look("Content/0/Picture", "Costume");
  walk.Back();

  walk.Open("StillListBtn", "Stills");
  walk.Look("Content/0", "Still", "StillView");
  walk.Open("HeroTab", "NoStills");
  walk.Back();
  walk.Wait(1);
  walk.Back();
  walk.WaitForScene("MenuTopScene");
}

const Chapter album("album", Begin::New, Play);
}  // namespace
