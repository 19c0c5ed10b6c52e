#pragma once
#include "app/engine.h"

// An event's special boss before the fight: who he is, how much he has left, and what he gives.
class SpecialBossConfirmationUI : public Component {
 public:
  FIELDS(ShadowAdvCharacter, AdvCharacter, NameText, LvText, HpGauge, HpText, AttrGo, RemainTimeText, PointNumText,
         FightButton)

  // Shows it.
  void Initialize(std::int64_t event, std::int64_t quest, Callback<void()> repalBtnClicked);

  // The fight button.
  void OnRulseOnBtnClicked();

  void OnCloseBtnClicked();

 private:
  void ShowStrength();
  void updateRemainTime();
  Task waitForClose();

  Ref<Image> ShadowAdvCharacter, AdvCharacter, HpGauge;
  Ref<Text> NameText, HpText, PointNumText;
  Ref<Text> LvText, RemainTimeText;  // their parents are shown while he is there
  Ref<Object> AttrGo;                // a child for each element, with its number in the name
  Ref<Object> FightButton;
  std::int64_t questID = 0;
  Callback<void()> onRepalBtnClicked;
};
