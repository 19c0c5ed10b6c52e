#include "tools/newcomer.h"

#include <fmt/format.h>

#include "scenario/tutorial/tutorial_manager.h"

namespace {
constexpr double kPatience = 600;  // seconds: longer than the whole tutorial
}

void Newcomer::LogIn() {
  player_.WaitForScene("TitleScene");
  player_.Tap(Vec2{.5f, .4f});
  const auto hasLeft = [] { return Scenes::Active() != "TitleScene"; };
  player_.WaitFor("the terms", {anyone, [&] { return player_.CanTap("AgreeBtn") || hasLeft(); }}, kPatience);
  TapOneOf({"AgreeBtn"});
  player_.WaitFor("the tutorial", {anyone, hasLeft}, kPatience);
}

void Newcomer::PlayUntil(const std::string& what, Callback<bool()> reached) {
  for (const double end = Clock::realTime + kPatience; !reached(); Act())
    if (Clock::realTime > end)
      throw Player::Stuck(fmt::format("played in vain for {}: step {} in {}\n{}", what, TutorialManager::StoredSeqNo(),
                                      Scenes::Active(), Loop::Report()));
}

void Newcomer::PlayUntilStep(int seq_no) {
  PlayUntil(fmt::format("step {}", seq_no), {anyone, [seq_no] { return TutorialManager::StoredSeqNo() >= seq_no; }});
}

void Newcomer::PlayUntilGuideTalks() {
  PlayUntil("the guide", {anyone, [this] { return !GuideSays().empty(); }});
}

void Newcomer::PlayToRoom() {
  PlayUntil("the room", {anyone, [] { return Scenes::Active() == "MyRoomScene"; }});
  player_.WaitForScene("MyRoomScene");
}

void Newcomer::Skip() {
  player_.Tap("GuideSkipBtn");
  player_.Tap("TutorialSkip(Clone)/OkBtn");
  player_.Wait(1);
}

std::string Newcomer::GuideSays() {
  return player_.Sees("BgBackCanvas/WindowCanvas/Wait") ? player_.Text("BgBackCanvas/WindowCanvas/TextSpace/Text") : "";
}

bool Newcomer::TapOneOf(std::initializer_list<const char*> names) {
  for (const char* name : names) {
    if (!player_.CanTap(name)) continue;
    if (beforeTap) beforeTap(name);
    if (player_.CanTap(name)) player_.Tap(name);  // the game may have gone on meanwhile
    return true;
  }
  return false;
}

void Newcomer::Act() {
  const std::string scene = Scenes::Active();
  bool tapped = false;
  if (scene == "TutorialScene" && player_.Sees("OkOffBtn") && player_.CanTap("Form/Name")) return Register();
  if (scene == "TutorialScene") {
    tapped = TapOneOf({"Form/OkBtn"});
  } else if (scene == "AdvScene") {
    tapped = TapOneOf({"MovieSkip(Clone)/OkBtn", "AdvSkip(Clone)/OkBtn", "MovieBtn"}) ||
             (readsOpenings ? TapOneOf({"Display"}) : TapOneOf({"Buttons/SkipBtn", "StoryMenuBtn", "Display"}));
  } else if (player_.Sees("BgBackCanvas/WindowCanvas/TextSpace")) {
    tapped = TapOneOf({"Modal"});
  } else if (player_.Sees("TutorialScoutActUI(Clone)")) {
    tapped = player_.Sees("TapHint") && TapOneOf({"TutorialScoutActUI(Clone)/Fade"});
  } else {
    tapped = TapOneOf({"Hole", "LevelTap", "TutorialBtn/SelectBtn"}) ||
             (player_.Sees("TutorialLabel") && TapOneOf({"Of5/Slot2"}));
  }
  if (!tapped) player_.Wait(.2);
}

void Newcomer::Register() {
  for (auto [field, name] :
       {std::pair{"Form/Name", "ひなた"}, {"Form/LastName", "星野"}, {"Form/FirstName", "あかり"}}) {
    player_.Tap(field);
    player_.Type(name);
  }
  player_.Wait(.2);
}
