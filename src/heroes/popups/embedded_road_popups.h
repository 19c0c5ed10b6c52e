#pragma once
// Road popups for scenes that keep a popup container of their own: a PopUpBase two levels above the component. Their
// CallBack… methods are for buttons: each reads the road from the server, and then shows a content of that container.
#include "heroes/popups/road_results.h"
#include "ui/pop_up_base.h"

class ButtonExtention;
class HeroRoadPanel;

// Asks before diamonds are spent.
class HeroRoadDiamondUseUI : public DialogBox {
 public:
  FIELDS(ItemImage, CostNumText, HoldNumText)
  using DialogBox::Initialize;
  void Initialize(std::string message, Callback<void()> okCallback, int cost);
  void OnOkBtnClicked() override;
  void OnCancelBtnClicked() override;
  void CallBack_PopUpOpenDiamondUseButton();

 private:
  Ref<Image> ItemImage;
  Ref<Text> CostNumText, HoldNumText;
};

// The values that some squares have raised.
class HeroRoadStatusPopupUI : public StatChangeView {
 public:
  FIELDS(statusCloseButton)
  void Initialize(std::int64_t userCardID, const std::vector<HeroRoadData::Grid>& gridDataList);
  void OnCloseBtnClicked();
  void CallBack_PopUpOpenInfoStatus();

  std::int64_t UserCardId = 0;

 private:
  Ref<Object> statusCloseButton;
};

// Opens the container's question about items.
class HeroRoadStatusUpPopupUI : public StatChangeView {
 public:
  FIELDS(statusUpCloseButton)
  void CallBack_PopUpOpenStatusUp();

  Ref<Object> TF_CloseButton() const { return statusUpCloseButton; }

 private:
  Ref<Object> statusUpCloseButton;
};

// Opens the container's notice of an episode.
class HeroRoadEpisodePopupUI : public StatChangeView {
 public:
  FIELDS(episodeCancelButton, episodeGoToObj)
  void CallBack_PopUpOpenEpisode();

  std::int64_t UserCardId = 0;
  Ref<ButtonExtention> buttonComp;  // the one that leads on, once the notice is open

 private:
  Ref<Object> episodeCancelButton, episodeGoToObj;
};

// The same for a voice.
class HeroRoadVoicePopupUI : public StatChangeView {
 public:
  FIELDS(voiceCancelButton, voiceGoToObj)
  void CallBack_PopUpOpenEpisode();

  std::int64_t UserCardId = 0;
  Ref<ButtonExtention> buttonComp;

 private:
  Ref<Object> voiceCancelButton, voiceGoToObj;
};

// Pays with items what the cost panel shows.
class HeroRoadJemUsePopupUI : public StatChangeView {
 public:
  FIELDS(jemUseCancelButton, TF_OpenInfo)
  void GoToJemUse();

  Ref<Object> TF_CancelButton() const { return jemUseCancelButton; }

  Ref<Object> TF_OpenInfo;  // carries the cost panel

 private:
  Ref<Object> jemUseCancelButton;
};

// Opens the container's status of the board's road.
class RoadStatusPopup : public Component {
 public:
  FIELDS(heroRoadPanel)
  void CallBack_PopUpOpenInfoStatusButton();

 private:
  Ref<HeroRoadPanel> heroRoadPanel;
};
