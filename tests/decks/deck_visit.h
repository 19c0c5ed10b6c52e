#pragma once
#include <gtest/gtest.h>

#include "decks/edit/deck_edit_scene.h"
#include "engine/core/log_watch.h"
#include "tools/visit.h"

// A player who has every card, a full first deck and five empty ones. Nothing may be logged as an error.
class DeckVisit : public testing::Test {
 protected:
  ~DeckVisit() override { EXPECT_EQ(Log::ErrorCount(), errorsBefore); }

  void EnterEditor() {
    player.Tap("Group/Hero");
    player.WaitForScene("HeroScene");
    Do("DeckBtn");
    player.WaitFor("the decks", {anyone, [this] { return player.CanTap("AutoBtn"); }});
    player.Wait(.5);
  }

  void Do(const std::string& button) {
    player.Tap(button);
    player.Wait(.7);
  }

  void Back() {
    player.Back();
    player.Wait(.7);
  }

  // The next request to that path is refused; its popup is then closed by `Dismiss`.
  void Refuse(const std::string& path) { player.Post("demo/fail", {{"path", path}, {"rc", "60100"}}); }

  void Dismiss() {
    player.Wait(.5);
    Back();
    errorsBefore = Log::ErrorCount();
  }

  // Of the deck in view, from 0.
  void TapSlot(int slot) {
    player.Tap(Vec2{.5f + float(slot - 2) * 204 / 1280, .5f});
    player.Wait(.8);
  }

  static DeckData& Deck(int index = 0) { return DeckEditManager::instance().GetDeckData(index); }

  static std::vector<Ref<DeckCardInfoUI>> Slots(int deck = 0) {
    return Find<DeckEditBasePanel>()->DeckScrollRect->content->GetObject().Child(deck)->AllBelow<DeckCardInfoUI>();
  }

  Visit player{Begin::Advanced};
  int errorsBefore = Log::ErrorCount();
};
