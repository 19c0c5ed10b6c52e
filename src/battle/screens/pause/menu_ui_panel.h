#pragma once
#include "app/engine.h"

// The pause: the battle stands still, and the player sees its goals, the drops so far and how the heroes are doing.
// The popup "BattleMenu".
class MenuUIPanel : public Component {
 public:
  FIELDS(HeroShowGo, SortieGo, HeroIconTemplate)

  // Also the back key, and a tap outside.
  void OnCloseBtnClicked();

  void OnSettingBtnClicked();
  void OnLeaveBtnClicked();

  // Opens the menu anew.
  void Revert();

  // Motions for a game that stands still. This one hides both layouts and plays the menu's own "SwitchingIn".
  Task playSwitchPopupAnimation();

  // Plays "In", and a sound at its end.
  Task onPopupOpen(Ref<Animator> animator);

  // Drives a state by the real clock, for the length of the controller's first clip.
  Task playAnimator(Ref<Animator> animator, std::string state, int layer);

 protected:
  void OnEnable() override;

 private:
  Task open();
  void showQuest();
  void showChallenges(Ref<Object> list);
  void showHeroes(Ref<Object> content);

  void onUpperPopupClosed() { isClick = false; }

  Ref<Object> HeroShowGo, SortieGo;  // the layouts for shows and for bosses
  Ref<Object> HeroIconTemplate;
  bool isClick = false;  // one of its buttons is at work
};
