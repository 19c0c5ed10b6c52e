#pragma once
// The menus that slide in when an attraction is tapped.
#include "app/panel_base.h"
#include "park/area/popups/base_popup.h"
class AttractionInfoBase;
class CommonAreaScene;

namespace Common {
// What both menus do: come, go, make room for each other. While one is open, characters take no touches and the back
// key closes it.
class AttractionMenuBase : public Component {
 public:
  FIELDS(scene, popUpAnimation, otherMenu, name, level, levelUpButton, levelUpOffButton, levelMaxObject)

  // It is open, or on its way in.
  bool Select() const { return select; }

  void Hide();

  // Only when it is open. act: when it has slid out.
  void Hide(Callback<void()> act);

 protected:
  // Marks it as open for the attraction that the animator moves.
  void Open(Ref<Animator>);

  // Slides out, and leaves the characters as they are.
  void Close(Callback<void()> act = {});

  void ShowLevel(const AttractionInfoBase&);

  Ref<CommonAreaScene> scene;
  Ref<Text> level;

 private:
  void SetSelect(bool);
  void OnBackKey();
  void OnSlidOut();

  Ref<PopUpAnimation> popUpAnimation;
  Ref<AttractionMenuBase> otherMenu;
  Ref<Text> name;
  Ref<Button> levelUpButton;
  Ref<Object> levelUpOffButton, levelMaxObject;
  Ref<Animator> animator;
  bool select = false;
};

// Of the main attraction: boost or shorten, level up, details.
class AttractionMenu : public AttractionMenuBase {
 public:
  FIELDS(boostButton, boostDisableButton, boostAttention, shortButton)
  Ref<Button> boostButton;

  void Show(Ref<Animator>);
  void OnClickBoost();
  void OnClickShort();
  void OnClickLevelUp();
  void OnClickInfo();

  // The result popup without a result.
  void OnClickResult();

  // state: 1 with a ticket, 0 shortening with diamonds.
  void TutorialShow(Ref<Animator>, int state);
  void TutorialOnClickBoost(int state);

  // Characters stay untouchable.
  void TutorialHide();

 private:
  void ShowButtons(bool boost, bool lacksTickets, bool shorten);

  Ref<Object> boostDisableButton, boostAttention, shortButton;
};

// Of either time attraction: the time until its next stock, fill, level up, details.
class TimeAttractionMenu : public AttractionMenuBase {
 public:
  FIELDS(timer, shortOnButton, shortOffButton, attention02)

  void Show(int index, Ref<Animator>);
  void SetTime(std::string text);

  // Until the next stock; the most negative span when none is pending.
  TimeSpan GeStocktRemainingTime() const;

  void OnClickLevelUp();
  void OnClickInfo();
  void OnClickShort();

 protected:
  void OnUpdate() override;

 private:
  Ref<Text> timer;  // its parent is shown while stock is pending
  Ref<Object> shortOnButton, shortOffButton;
  Ref<Object> attention02;  // no fill is left today
  int index = 0;
};

// Holds both menus.
class CommonAreaMenuPanel : public AppFw::PanelBase {
 public:
  FIELDS(MainAttraction, TimeAttraction)
  Ref<AttractionMenu> MainAttraction;
  Ref<TimeAttractionMenu> TimeAttraction;

  Task DoAwake() override;
  Task OnBusiness() override;

  // _anim: of the attraction that was tapped.
  void ShowMainAttraction(Ref<Animator> _anim);
  void ShowTimeAttraction(int index, Ref<Animator> _anim);

  // Whichever is open.
  void HideMenu();

  // A tap beside the menu no longer closes it.
  void TutorialShowMainAttraction(Ref<Animator> _anim, bool state);
};

// A note of the main menu that leads to the result.
class ErrorBoost : public BasePopup {
 public:
  FIELDS(attractionMenu)
  Ref<AttractionMenu> attractionMenu;
  void OnclickResultConfirm();
};

// A short form of a boost's result, for attractions from development files.
class ResultPopUp : public BasePopup {
 public:
  FIELDS(name, itemWindow, itemNode, attractionMenu)
  Ref<Text> name;
  Ref<Object> itemWindow, itemNode;
  Ref<AttractionMenu> attractionMenu;

  void Show(const AttractionInfoBase& info);
  void ReBoost();
  void Hide();
};
}  // namespace Common
