#pragma once
#include "app/panel_base.h"
#include "scout/scout_manager.h"

class ScoutBannerUI;
class ScoutPickupDisplay;
class ScoutSelectPopupPanel;
class ScoutTopPopupPanel;

// The scout tab.
class ScoutTopScene : public AppFw::SceneBase {
 public:
  FIELDS()
  Task DoAwake() override;
  void DoStart() override;
};

// The list of scouts, and the chosen one with its ways to draw. It sends the draws that its popups confirm.
class ScoutTopPanel : public AppFw::PanelBase {
 public:
  MEMBER_ENUM(HeaderType, NONE, SCOUT, GACHA)
  FIELDS(scrollRect, pagingObj, pagingParent, BgImage, BgShadow, GachaBtnAnimator, GachaBtnTemplate, DiamondText,
         FreeDiamondText, ParkCoinText, WingBlueText, pickup, ScoutTopPopupPanel, ScoutSelectPopupPanel, TradeBtnGo,
         CardDetailBtnGo, FeaturedProductListGo, HoldWingObj, CoinGachaHeaderObj, PremierScoutHeaderObj, BtnBase,
         limitTime, limitObj, scoutDetailButton, scoutContentDetailButton, cardDetailButton, detailBtnImage,
         bannerPrefab, bannerParent, screenBg, chosenView, emptyView, _isEnablePaging)

  // The scout of that id is chosen when the screen opens; none: the first one.
  static inline Lasting<Shared<ScoutData>> LastUseScout;

  Task DoAwake() override;
  Task OnBusiness() override;

  void OnSelectBanner(Ref<ScoutBannerUI>);

  // For a recycling list of banners.
  void OnBannerCreated(int index, Ref<Object> item);

  // To the exchange of feathers.
  void OnClickedTrade();

  Ref<::ScoutTopPopupPanel> ScoutTopPopupPanel;
  Ref<::ScoutSelectPopupPanel> ScoutSelectPopupPanel;

 protected:
  void OnDisable() override;

 private:
  void InitializeBanner();

  // Changes everything to the chosen scout behind a veil.
  Task ShowSelected();
  void initializeScoutBtn();
  Ref<Object> TakeButton(std::size_t index);
  void initializeBgImage();
  void initializePaging();
  void initializeDetailBtns();
  void initializeFeaturedProducts();
  void initializeLimitTime();

  // isScoutCallback: after a draw, whose bonus is a surprise until the result.
  void initializeItemUI(bool isScoutCallback);

  void onReceiveScoutCallback(ScoutManager::ScoutOperation, Shared<GachaInfo>, ScoutData::Choice);
  Task Draw(Shared<GachaInfo>, ScoutData::Choice);

  Ref<ScrollView> scrollRect;
  Ref<Object> pagingObj, pagingParent;
  Ref<Image> BgImage;
  Ref<Object> BgShadow;
  Ref<Animator> GachaBtnAnimator;
  Ref<Object> GachaBtnTemplate;
  Ref<Text> DiamondText, FreeDiamondText, ParkCoinText, WingBlueText;
  Ref<ScoutPickupDisplay> pickup;
  Ref<Object> TradeBtnGo, CardDetailBtnGo, FeaturedProductListGo, HoldWingObj;
  Ref<Object> CoinGachaHeaderObj, PremierScoutHeaderObj;
  Ref<Object> BtnBase;  // the tray below the buttons
  Ref<Text> limitTime;
  Ref<Object> limitObj;
  Ref<Button> scoutDetailButton, scoutContentDetailButton, cardDetailButton;
  std::vector<Shared<Picture>> detailBtnImage;  // for scouts, for coins
  Ref<Object> bannerPrefab, bannerParent;
  Ref<Object> screenBg;               // covers everything until the first scout is there
  Ref<Object> chosenView, emptyView;  // all about the chosen scout; what stands there when none is open
  bool _isEnablePaging = false;

  Shared<ScoutData> bannerSelected;
  HeaderType headerType = HeaderType::NONE;
  std::vector<Ref<ScoutBannerUI>> scoutBannerUIList;
  std::vector<Ref<Object>> gachaBtnGoList;  // all that were ever needed
};
