#pragma once
#include "cards/card_data_manager.h"

class CommonCardS;
class HeroRoadPanel;

// The cost panel, on the board's object "OpenInfo": what it takes to open every square up to the chosen one, or to
// bloom. It asks once more, pays, and hands the opening to the board. A card that is not ready gets a way to grow.
class HeroRoadCostUI : public Component {
 public:
  MEMBER_ENUM(JemButtonOpenType, Normal, Bloom, None)
  FIELDS(InfoText, ErrorText, ItemCostGoList, LevelCostText, AdvanceStarList, AdvanceLvText, GemsUseBtnGo, DiamondGo,
         DiamondOnText, DiamondSubText, DiamondIcon, lvUpButton, limitOverButton, diamondUseButton, jemUseButton,
         bloomingObj)

  void SetBaseComponent(Ref<HeroRoadPanel> board);

  // For a square of one of the player's cards.
  void OpenInfoWindow(int gridIndex, std::int64_t userCard, Ref<CommonCardS> cell);

  // For the bloom of a master card.
  void InitializeOpenBlooming(std::int64_t card);

  // Whether the two buttons that pay take taps.
  void SetOpenItemBtnState(bool btnInteractable);

  // The card has grown in a popup over the board.
  void callback_LvUp();
  void callback_LimitBreak();

  void UpdateSideMenu();

  // ---- paying; each does nothing while another one is on its way ----
  void OnOpenGridByGems();
  void JemUseActionButton();
  void onOkToOpenGridByDiamond();

  // The cut-scene follows when the server has said yes.
  Task BloomAnimation();

  void callback_Blooming();

 private:
  // As the server counts them.
  enum class Payment { Diamonds = 1, Items };

  void Fill(const std::vector<HeroRoadData::ItemCost>&, const CardDataManager::Need&, JemButtonOpenType);
  void SetItemJemType(const std::vector<HeroRoadData::ItemCost>&);
  void ShowNeeds(const CardDataManager::Need&);
  void ColourNeeds(int level, int limitBreaks);
  void ShowDiamondPrice();
  void ShowButtons();
  void ShowMessage(HeroRoadOpenResult, bool isError);
  void UpdateCostUI();

  const HeroRoadData::Grid& Selected() const;

  // How many squares open together.
  int RangeLength() const;

  HeroRoadData::InfoButtonType GetInfoButtonType() const;
  std::string SuccessMessgeText() const;
  std::string getCardOpenResultString(HeroRoadOpenResult) const;

  void OnItemBtnClicked(JemButtonOpenType);
  void OnDiamondBtnClicked();
  void OnLvUpBtnClicked();
  void OnLimitBreakBtnClicked();

  // False, with a line in the log, without a board.
  bool HasBoard() const;

  Task OpenRange(Payment);

  // True: the server has opened the selected square.
  TaskOf<bool> RequestOpening(Payment);

  void callback_OpenGridSuccessful();
  void callback_OpenGridFailure();
  void OnBloomEnd(const DB::CardEvolution*);

  Ref<Text> InfoText, ErrorText;            // one of them is shown
  std::vector<Ref<Object>> ItemCostGoList;  // the slots for one, two and three kinds of items
  Ref<Text> LevelCostText, AdvanceLvText;
  std::vector<Ref<Object>> AdvanceStarList;
  Ref<Object> GemsUseBtnGo, DiamondGo;  // the looks of the two buttons that pay
  Ref<Object> DiamondOnText, DiamondSubText, DiamondIcon;
  Ref<Object> lvUpButton, limitOverButton, diamondUseButton, jemUseButton;
  Ref<Object> bloomingObj;

  Ref<HeroRoadPanel> heroRoadPanel;
  DB::UserCard* userCardDB = nullptr;
  Ref<CommonCardS> commonCardS;
  int selectGridIndex = 0;
  int diamondCost = 0;
  bool isJemUButton = true;  // the items suffice
  bool paying_ = false;
};
