// The stamp cards that greet the player: those of the first day, then the other kinds.
#include "rewards/login_bonus_manager.h"
#include "walk.h"

namespace {
void Card(Walk& walk, const std::string& name) {
  walk.Wait(2.5);
  walk.Save(name);
  walk.Open("LoginPrompt", name + "Tomorrow");
  walk.Tap("LoginPrompt");
}

void Play(Walk& walk) {
  constexpr int kDay = 24 * 60 * 60;
  walk.PassTime(kDay);
  walk.Restart();
  walk.WaitForScene("TitleScene");
  walk.Tap(Vec2{.5f, .4f});
  walk.WaitForScene("MyRoomScene");
  Card(walk, "Beginner");
  walk.Strip("Stamp", 12, .12);
  Card(walk, "Normal");
  walk.ClearRoom();

  Find<LoginBonusManager>(WithHidden)->SetLoginData({306, 404, 207});
  for (const std::string name : {"Comeback", "LastDay", "Event"}) Card(walk, name);
}

const Chapter login("login", Begin::New, Play);
}  // namespace
