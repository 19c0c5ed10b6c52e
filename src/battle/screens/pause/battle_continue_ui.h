#pragma once
#include "app/engine.h"

// After a defeat: fight on for diamonds, or give up. A hidden part of the battle's display.
// Template: "Battle/Pause/Continue".
class BattleContinueUI : public Component {
 public:
  FIELDS(AdvCharacter, HoldNumText, NoHoldNumText, CostNumText, DiamondImage, OkBtnGo, OffBtnGo, KisekiText, GoldText,
         SiliverText, CopperText, AttentionGo)
  static constexpr int CONTINUE_DIAMOND_NUM = 50;  // only shown: the server takes them

  // Shows the offer. The first comes when the server has taken the diamonds, the second after a refusal.
  void Initialize(Callback<void()> onOk, Callback<void()> onCancel);

  void OnOkBtnClicked();
  void OnCancelBtnClicked();

 private:
  Task showSadCharacter();
  void showPrice();
  void showDiamond();
  void onContinueSuccessful();

  Ref<Object> AdvCharacter;
  Ref<Text> HoldNumText, NoHoldNumText;  // when the diamonds suffice, and when not
  Ref<Text> CostNumText;
  Ref<Image> DiamondImage;  // keeps the icon's place
  Ref<Object> OkBtnGo, OffBtnGo, AttentionGo;
  Ref<Text> KisekiText, GoldText, SiliverText, CopperText;

  Ref<Image> diamondRowImage;  // the icon, made at the first use
  Callback<void()> onOkBtnClickCallback, onCancelBtnClickedCallback;
  TaskHandle payment;
};
