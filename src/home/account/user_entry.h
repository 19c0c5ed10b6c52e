#pragma once
#include "app/scene_base.h"
#include "home/account/name_error.h"

class TutorialScene : public AppFw::SceneBase { public: FIELDS() Task DoAwake() override; };     // so far only the registration

class UserEntry : public Component {                   // the registration: names and birthday of a new player
 public:
  FIELDS(userText, heroineLastText, heroineText, monthText, dayText, changeBtn, okBtnOn, okBtnOff, stamp, panel)
  void ChangeBirthDayBtn();
  void SetBirthDay(int monthNum, int dayNum);
  void SetUserName();                                  // after every change of a field
  void SetHeroineLastName();
  void SetHeroineName();
  void OkBtn();
  void MoveOn();                                       // the tutorial takes over again
 protected:
  void OnCreate() override;
  void OnUpdate() override;
 private:
  bool IsImpossibleDay() const;
  void Lock(bool);
  Task Register();
  Task CheckLoading();
  Ref<InputField> userText, heroineLastText, heroineText;
  Ref<Text> monthText, dayText;
  Ref<Button> changeBtn;
  Ref<Object> okBtnOn, okBtnOff, stamp;                // one of the first two is shown
  Ref<Image> panel;                                    // covers the page until the loading screen has gone
  int month = 1, day = 1;
  float alpha = 1;
  bool isFade = false, locked = false;
};

class AgeVerification : public Component {             // popup AgeVerification: two drums, for month and day
 public:
  FIELDS(month, day, number)
  void Initialize();
  void OkBtn();
 private:
  void Fill(Ref<DrumScroll>);
  Task ShowNumbers();
  Ref<DrumScroll> month, day;
  Ref<Object> number;                                  // copied for each number
  bool InitFlg = false;                                // the drums have their numbers
};
