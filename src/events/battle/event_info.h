#pragma once
#include "app/engine.h"
#include "net/records/names.h"

// The banner of a battle event, where several are held at once; a tap enters the event.
class EventInfo : public Component {
 public:
  FIELDS(timeText, bgImage)
  void Initialize(const DB::Event& event);
  void OnEventBtnClicked();

  // "2021/03/31 23:59まで": the end of its battles.
  static std::string PeriodText(const DB::Event& event);

  // The picture that announces the event, or its results.
  static std::string BannerPath(const DB::Event& event, bool hasResults);

 private:
  Ref<Text> timeText;
  Ref<Image> bgImage;
  const DB::Event* et = nullptr;
};
