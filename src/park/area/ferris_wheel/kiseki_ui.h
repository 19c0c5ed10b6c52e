#pragma once
#include "app/engine.h"

namespace FerrisWheel {
class FerrisWheelPopupPanel;

// Below the wheel: the chosen gondola's level and bonus, and the button that pours kiseki into it while it is held.
// The longer the press, the faster it pours; the server hears of it when the press ends.
class KisekiUI : public Component {
 public:
  FIELDS(limitSeconds, baseKiseki, injectCurve, seekBarAnime, gondoraLvList, unitName, lvResultDetail, needKisekiNum,
         holdKisekiNum, gauge, offButton, onButton, levelUpAnime, popup, buttonAnime, maxLevelIcon, maxGuageIcon,
         attention)

  // Shows that hero's gondola as the data store has it.
  void UpdateInfo(int hero);

  // For a wheel without gondolas.
  void ShowNobody();

  // Bonus, level, holding and gauge with what the press has poured so far.
  void UpdateUI();

  // How far round the list the wheel has turned, -1 to 1.
  void SetSeekBar(float position);

  // Sends what the press has poured.
  void RequestInJect();

  // One press, a step a frame, until the kiseki or the levels run out.
  Task LongPressUpdate();

 protected:
  void OnStart() override;
  void OnDisable() override;

 private:
  // A press as it was sent: the wheel may show another hero when the reply comes.
  struct Injection {
    int hero, value, levelBefore, levelAfter;
  };

  void OnPressBegan();
  void OnPressEnded();
  void GainLevel();
  void ShowHolding();
  void ShowMaxLevel(bool reached);
  void ShowButton(bool usable);
  Task Send(Injection injection);
  static void ShowLevelUp(const Injection& injection);

  float limitSeconds = 5000;  // of pressTime: there the curve is read at 1
  int baseKiseki = 1;
  Curve injectCurve;  // kiseki a frame; its third key follows the level
  Ref<Animator> seekBarAnime;
  std::vector<Ref<Object>> gondoraLvList;  // a plate with "LvNumText" for each team
  Ref<Text> unitName, lvResultDetail, needKisekiNum, holdKisekiNum;
  Ref<Image> gauge;
  Ref<Object> offButton, onButton;
  Ref<Animator> levelUpAnime;
  Ref<FerrisWheelPopupPanel> popup;
  Ref<Animator> buttonAnime;
  Ref<Object> maxLevelIcon, maxGuageIcon;
  Ref<Object> attention;  // the player has no kiseki

  int unitID = 0, teamID = 0;
  int currentGondoraLevel = 0, currenKisekiPoint = 0, holdKiseki = 0;  // before the press
  int gondoraLv = 0;                                                   // as shown
  int pressValue = 0;                                                  // poured, not sent yet
  float pressTime = 0;                                                 // grows with the square of the time held
  bool isLvUp = false, isMaxLevel = false;
  TaskHandle longPress, request_;
};
}  // namespace FerrisWheel
