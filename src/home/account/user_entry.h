#pragma once
#include "app/scene_base.h"
#include "home/account/drum_scroll.h"

// The first step of the tutorial: the registration.
class TutorialScene : public AppFw::SceneBase {
 public:
  FIELDS()
  Task DoAwake() override;
  void DoStart() override;
};

// The registration: names and birthday of a new player.
class UserEntry : public Component {
 public:
  FIELDS(userText, heroineLastText, heroineText, monthText, dayText, changeBtn, okBtnOn, okBtnOff, stamp, panel)
  void ChangeBirthDayBtn();
  void SetBirthDay(int monthNum, int dayNum);

  // After every change of a field.
  void SetUserName();

  void SetHeroineLastName();
  void SetHeroineName();
  void OkBtn();

  // The tutorial takes over again.
  void MoveOn();

 protected:
  void OnCreate() override;
  void OnUpdate() override;

 private:
  // True: there is no such day, not even in a leap year.
  bool CheckBirthDay() const;
  void Lock(bool);
  Task Register();
  Task CheckLoading();
  Ref<InputField> userText, heroineLastText, heroineText;
  Ref<Text> monthText, dayText;
  Ref<Button> changeBtn;
  Ref<Object> okBtnOn, okBtnOff, stamp;  // one of the first two is shown
  Ref<Image> panel;                      // covers the page until the loading screen has gone
  int month = 1, day = 1;
  float alpha = 1;
  bool isFade = false, locked = false;
};

// Popup AgeVerification: two drums, for month and day.
class AgeVerification : public Component {
 public:
  FIELDS(month, day, number)
  void Initialize();
  void OkBtn();

 private:
  void Fill(Ref<DrumScroll>);
  Task ShowNumbers();
  Ref<DrumScroll> month, day;
  Ref<Object> number;    // copied for each number
  bool InitFlg = false;  // the drums have their numbers
};
