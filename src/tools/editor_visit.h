#pragma once
// The editors for a player made of code.
#include <algorithm>

#include "app/app_scene_manager.h"
#include "tools/finger.h"
#include "tools/visit.h"

namespace EditorVisit {
// Until the editor that is open has something on its bar.
inline void WaitForTimeline(Visit& visit) {
  visit.WaitFor("a timeline",
                {anyone, [&visit] { return visit.Sees("Timeline") && visit.Text("Controls/End") != "0"; }});
  visit.Wait(.5);
}

// As a developer, from any scene.
inline void Open(Visit& visit, const std::string& scene) {
  Config::Set("developer", "1");
  AppSceneManager::ChangeScene(scene);
  visit.WaitForScene(scene);
  WaitForTimeline(visit);
}

// An option of a drop-down list.
inline void Choose(Visit& visit, const std::string& list, const std::string& option) {
  const Ref<DropDown> options = visit.See(list)->Get<DropDown>();
  const auto found = std::ranges::find(options->options, option);
  if (found == options->options.end()) throw Player::Stuck(list + " has no option " + option);
  options->Choose(int(found - options->options.begin()));
  visit.Wait(.3);
}

// In place of a field's text, and ends the edit.
inline void Enter(Visit& visit, const std::string& field, const std::string& text) {
  visit.Tap(field);
  finger::Key(SDLK_a, KMOD_CTRL);
  visit.Type(text);
  finger::Key(SDLK_RETURN);
  visit.Wait(.3);
}

// To that part of the bar's length.
inline void DragSign(Visit& visit, const std::string& sign, float part) {
  const Ref<Rect> bar = visit.See("Timeline/Signs")->Get<Rect>();
  const Vec2 from = finger::Middle(visit.See(sign));
  const float to = bar->ToScreen({(part - .5f) * bar->Size().x, 0}).x;
  const Vec2 screen = Screen::Size();
  visit.Drag({from.x / screen.x, from.y / screen.y}, {to / screen.x, from.y / screen.y});
}
}  // namespace EditorVisit
