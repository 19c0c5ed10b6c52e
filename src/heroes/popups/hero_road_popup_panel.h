#pragma once
#include "cards/hero_road_data.h"
#include "ui/popup_ui_base.h"

class HeroRoadPanel;

// The board's own popups, for buttons that a scene binds to them.
class HeroRoadPopupPanel : public PopupUIBase {
 public:
  FIELDS(DiamondUseGo, RoadStatusGo, StoryOpenGo, VoiceOpenGo, StatusUpGo, AdvanceGo)
  void OpenDiamondUseGo(std::string message, Callback<void()> okCallback, int cost);
  void OpenRoadStatusGo();
  void OpenStoryOpenGo(std::string info);
  void OpenVoiceOpenGo(std::string info);
  void OpenStatusUpGo(std::int64_t userCardID, const std::vector<HeroRoadData::Grid>& gridDataList);

  // Over whatever the panel shows already.
  void OpenAdvanceGo();

 private:
  Ref<Object> ShowView(Ref<Object> view);
  void openHeroRoadOpenUI(Ref<Object> view, std::string info);

  Ref<Object> DiamondUseGo, RoadStatusGo, StoryOpenGo, VoiceOpenGo, StatusUpGo, AdvanceGo;
};

// What the board's road gives in all, and how much of it is open. It counts whenever it is shown.
class HeroRoadStatus : public Component {
 public:
  FIELDS(HeroRoadPanel, GridText, HpStatusText, AtkStatusText, DefStatusText, AdvanceText, VoiceText, StoryText)
  void OnCloseBtnClicked();

 protected:
  void OnEnable() override;

 private:
  Ref<::HeroRoadPanel> HeroRoadPanel;
  Ref<Text> GridText, HpStatusText, AtkStatusText, DefStatusText, AdvanceText, VoiceText, StoryText;
};

// A notice in words.
class HeroRoadOpenUI : public Component {
 public:
  FIELDS(InfoText)
  void Initialize(std::string info);
  void OnCloseBtnClicked();

 private:
  Ref<Text> InfoText;
};

// The notice of a bloom. Closing it leaves the panel open.
class HeroRoadBloomingPopupUI : public Component {
 public:
  FIELDS()
  void OnCloseBtnClicked();
};

// An area around a popup: a tap on it hides the popup.
class HeroRoadClick : public Component {
 public:
  FIELDS(popUpObject)
  void OnPointerClick(const PointerEvent&);

 protected:
  void OnCreate() override;

 private:
  Ref<Object> popUpObject;
};
