// The album: cards, costumes and the pictures of stories.
#include "walk.h"

namespace {
// Visits the three lists of the album, cards, costumes and stills, and saves what each shows. Play
// looks at single entries with a new account, after a request has marked a story as read, so that
// there is a still to see. PlayFull uses an advanced account and the order, possession and tab
// buttons instead.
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
  // Two steps back follow each other, and the pause lets the first one finish before the second.
  walk.Wait(1);
  walk.Back();
  walk.WaitForScene("MenuTopScene");
}

// Every card, every costume and every picture.
void PlayFull(Walk& walk) {
  walk.Tap("Group/Menu");
  walk.Tap("Buttons/AlbumBtn");
  walk.WaitForScene("AlbumScene");
  walk.Tap("CardListBtn");
  walk.Strip("Opening", 6, .06);
  walk.Drag({.5f, .3f}, {.5f, .6f});
  walk.Wait(1);
  // Turning the order round brings the last cards to the top, with no need to scroll to the end.
  walk.Open("Cards/Order", "LastCardsFirst");
  walk.Back();
  walk.Tap("CostumeListBtn");
  walk.Tap("Costumes/Possession");
  walk.Open("Costumes/Order", "OwnedCostumes");
  walk.Look("Content/1/Picture", "Costume");
  walk.Back();
  walk.Open("StillListBtn", "Stills");
  walk.Open("HeroTab", "HeroStills");
  walk.Open("EventTab", "EventStills");
}

const Chapter album("album", Begin::New, Play);
const Chapter fullAlbum("album-full", Begin::Advanced, PlayFull);
}  // namespace
