#pragma once
#include "app/engine.h"

namespace EventArea {
class EventAreaChargeSelectController;
class EventAttractionView;

// The menu of the selected attraction: its details, its levels, and the charge.
class EventAttractionMenuView : public Component {
 public:
  FIELDS(labelBaseSprites, textColors, infoBaseSprites, titleLabeImage, titleText, lvText, animator, infoButton,
         chargeButton, lvSettingButton, chargeSelectController, FeverTime)

  void Initialize();
  void Show(Ref<EventAttractionView> view);

  // Begins to leave, and lets go of the attraction.
  void Hide();

  bool IsEndAnimation() const;
  void SetActive(bool isActive);

  // Both write the level anew: after one was opened, and after one was chosen.
  void UpDateLv();
  void UpdateSetLvCallback();

  void OnInfoButton();
  void OnChargButton();
  void OnLvSettingButton();

 protected:
  void OnUpdate() override;

 private:
  std::vector<Shared<Picture>> labelBaseSprites, infoBaseSprites;  // one for each attraction, like the colours
  std::vector<Colour> textColors;
  Ref<Image> titleLabeImage;
  Ref<Text> titleText, lvText;
  Ref<Animator> animator;
  Ref<Button> infoButton, chargeButton, lvSettingButton;
  Ref<EventAreaChargeSelectController> chargeSelectController;
  Ref<Object> FeverTime;
  Ref<EventAttractionView> eventAttractionView;
};
}  // namespace EventArea
