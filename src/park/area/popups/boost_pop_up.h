#pragma once
#include "park/area/popups/diamond_popup.h"
class CommonAreaScene;

namespace Common {
class CommonAreaActEffect;

// Offers to end a running boost at once. The price falls while it is open, and it closes when the boost is over.
class BoostPopUp : public DiamondPopup {
 public:
  FIELDS(titleText, boostDetail, remaingTime, itemText, boostButton, boostAttention)

  // The `state` of the tutorial's forms.
  static constexpr int kWithDiamonds = 0, kWithTicket = 1;

  Ref<Button> boostButton;

  // Opens what fits the main attraction now: the question for tickets, or this popup. Nothing for a finished boost.
  static void Offer(Ref<CommonAreaScene>);

  // In diamonds.
  static int CostOf(TimeSpan remaining);

  void Show(Ref<CommonAreaScene>, Ref<CommonAreaActEffect> = {});
  void OnClickBoostButton();

  // For the area that is shown, whatever is handed in.
  void TutorialShow(Ref<CommonAreaScene>, Ref<CommonAreaActEffect>, int state);

  void TutorialOnClickBoostButton(int state);

 protected:
  void OnUpdate() override;

 private:
  void Ask(bool withTicket);
  void ShowTime(TimeSpan remaining);
  Task Shorten();

  Ref<Text> titleText, boostDetail, itemText;
  Ref<Text> remaingTime;  // shown with its parent
  Ref<Object> boostAttention;
  Ref<CommonAreaScene> scene;
  bool isClose = false;  // it has closed itself, or its request is under way
  bool isTutorial = false;
};
}  // namespace Common
