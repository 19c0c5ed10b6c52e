#pragma once
#include "app/panel_base.h"

class ScoutResultItem;
class ScoutSelectPopupPanel;
class ScoutTopPopupPanel;

namespace Scout {
struct ScoutResultInfo;
}

// The end of a draw: all prizes at a glance, receipts for what came with them, and the way to draw again.
class ScoutResultPanel : public AppFw::PanelBase {
 public:
  FIELDS(screen, scoutItemParentList, continueObj, continueButton, okButton, okOnlyButton, singleItemList,
         multiItemList, tradePlate01, tradePlate02, tradePlate03, ScoutTopPopupPanel, ScoutSelectPopupPanel,
         limitObjList)

  Task DoAwake() override { co_return; }

  Task OnBusiness() override { co_return; }

  // Right after Show().
  void Initialize();

  void OnClickContinueButton();
  void OnClickOKButton();

  // Costumes that came with new cards.
  const std::vector<std::int64_t>& GetCardData() const { return cardDressDataList; }

  // For a recycling list of banners.
  void OnBannerCreated(int index, Ref<Object> item);

 protected:
  void OnDisable() override;

 private:
  const Scout::ScoutResultInfo& Draw();
  void InitializeCard();
  void InitializeUI();
  void ShowFeathers();

  // Collects the receipts.
  void CheckPopup();

  // Seconds that the cells need before a receipt may cover them.
  float CheckEffectWait();
  Task ShowPopup(float waitSeconds);

  Ref<Object> screen;                            // takes all taps until the receipts are through
  std::vector<Ref<Object>> scoutItemParentList;  // one for each of multiItemList, with a child "MultiGroup"
  Ref<Object> continueObj, continueButton;
  Ref<Object> okButton, okOnlyButton;  // beside "again"; alone
  std::vector<Ref<ScoutResultItem>> singleItemList;
  std::vector<Ref<ScoutResultItem>> multiItemList;       // each is copied for every prize
  Ref<Object> tradePlate01, tradePlate02, tradePlate03;  // with none, one or both of limit break and conversion
  Ref<::ScoutTopPopupPanel> ScoutTopPopupPanel;
  Ref<::ScoutSelectPopupPanel> ScoutSelectPopupPanel;
  std::vector<Ref<Object>> limitObjList;  // they move after a limit break
  std::vector<Ref<Object>> resultObjList;
  std::vector<std::int64_t> cardDressDataList;
  std::vector<std::int64_t> cardLimitBreakList;  // decorations for last limit breaks
  bool isBonus = false;
};

// A scene for the result screen alone.
class ScoutResultScene : public AppFw::SceneBase {
 public:
  FIELDS()
  Task DoAwake() override;
  void DoStart() override;
};
