#pragma once
#include "app/engine.h"

namespace AdvEngine {
// The card with an episode's title. It holds the script up from its entrance to the end of its exit.
class TitleAnim : public Component {
 public:
  MEMBER_ENUM(AnimType, Normal, Special)
  MEMBER_ENUM(StoryType, All, Hero, None)
  FIELDS(mainText, numberText, part, chapter, line, chapterLabel, partLabel, teamLabel, heroTeam, allTeam)

  // title | number, title | number, title, team | part, chapter, number, title
  void NormalShow(const std::vector<std::string>& args);

  // Layout "A" to "E", story type, the layout's labels, then title, a colour and the word that gets it.
  void SpecialShow(const std::vector<std::string>& args);

  // Plays the exit; then `callback` runs and the card goes.
  void Hide(AnimType, Callback<void()> callback = {});

  bool Enable = false;  // it is on the screen

 private:
  void Enter();
  void ShowTeam(const std::string& number);
  void FitTitle(Vec2 place, bool withNumber);
  Task Leave(AnimType, Callback<void()> callback);

  Ref<Text> mainText, numberText, part, chapter;
  Ref<Object> line, chapterLabel, partLabel, teamLabel, heroTeam, allTeam;
  Ref<Animator> animator;
  TaskHandle leaving;
};
}  // namespace AdvEngine
