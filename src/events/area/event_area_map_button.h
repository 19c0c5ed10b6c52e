#pragma once
#include "app/engine.h"

// The event area on the park's map, with its period and a mark while a gift waits there.
class EventAreaMapButton : public Component {
 public:
  FIELDS(buttonImage, buttonLusterImage, openPeriodObject, closePeriodObject, periodText, bonusIconObject)

  // Fills the button and shows it once both of its pictures have come; where one cannot be had, that of the markup
  // stays. Start it on something that is shown. isOpenEvent: false when only rewards are left.
  Task SetTextureAndShow(std::int64_t eventId, bool isOpenEvent);

  void Show();
  void Hide();
  void SsetButtonImage(Shared<Picture> texture);
  void SsetButtonLusterImage(Shared<Picture> texture);

 private:
  Ref<Image> buttonImage, buttonLusterImage;
  Ref<Object> openPeriodObject, closePeriodObject;
  Ref<Text> periodText;
  Ref<Object> bonusIconObject;
};
