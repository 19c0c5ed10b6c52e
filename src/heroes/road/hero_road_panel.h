#pragma once
#include "app/hold.h"
#include "app/panel_base.h"
#include "cards/card_data_manager.h"
#include "park/stage/action_lottery.h"

class CommonCardS;
class HeroRoadCostUI;
class HeroRoadGridUI;

// The template that a scene names for a kind of square, by the number of its HeroRoadData::GridType.
struct HeroRoadTemplate {
  FIELDS(Type, Template)
  int Type = 0;
  Ref<Object> Template;
};

using HeroRoadTemplateDict = std::vector<HeroRoadTemplate>;

// The board: the road of one card as a row of squares that is dragged sideways, with the hero on the last open one.
// A tap on a square or on the flower shows its price; the cost panel pays, and the board shows the opening.
class HeroRoadPanel : public AppFw::PanelBase {
 public:
  // A layer of the scenery, and how fast it goes by: 1 is the speed of the squares.
  struct ScrollSetting {
    FIELDS(Go, Speed)
    Ref<Object> Go;
    float Speed = 1;
  };

  FIELDS(debug_move_speed, GridRootGo, StartGridGo, SampleGridGo, GridTemplateDict, CostGo, HeroImage,
         ScrollSettingList, heroRoadSceneObject, sideMenu, bloomingIcon, bloomingCursor, imageSD, characterScale,
         bloomCompleteIcon)
  Task DoAwake() override;
  Task OnBusiness() override;
  Task HookOnShow() override;
  void DoStart() override;
  void DoUpdate() override;

  // Before Initialize. The small card, if any, follows a level-up that begins here.
  void Init_DB(DB::UserCard&, DB::Card&, Ref<CommonCardS>);

  // Builds the road of that card as soon as the board has started.
  void Initialize(std::int64_t userCardID);

  Ref<HeroRoadCostUI> heroRoadCostUI();

  // After the card has grown: side menu, flower, and the squares that it can reach now.
  void UpdateSideMenu();

  void UpdateBloomingIcon();

  // ---- touches ----
  void OnGridBtnClicked(int gridIndex);

  // Shows the price of everything up to that square.
  void InitializeCost(int gridIndex);

  // A tap on the flower.
  void BloomingOpenInfoPopUp();

  void OnPointerDrag(const PointerEvent&);

  // The road goes nearly as far as the finger, which is told in units of the board.
  void DragRoad(float way);

  // A release on the scenery: nothing is chosen any more.
  void OnPointerUpDelegate();

  void onScrollGrid(float deltaX);

  // ---- an opening that the server has accepted ----
  // The squares up to that one light up, the hero walks there, and a popup tells what they gave. 0 is the bloom.
  Task openGridEffect(int toGridIndex);

  // Starts it.
  void OnOpenGrid(int toGridIndex);

  // That popup.
  Task Coroutine_OpenGridEffect(HeroRoadData::GridType, std::vector<HeroRoadData::Grid> gridDataList, int gridIndex,
                                int startIndex);

  // ---- the hero ----
  // Ends when the hero has arrived.
  Task MoveHeroToGrid(int gridIndex);

  // One of the hero's four reactions.
  void PlayerAnimation();

  Common::ActionState GetStateLottely() const;

  std::int64_t UserCardID = 0;

 protected:
  void OnDisable() override;

 private:
  Task delayInit(std::int64_t userCardID);
  void initializeGrid();
  void initializeBackground();
  float ScrollLimit(int lastSquare);
  void StretchLine(Ref<Object> layer, float length);
  void LightLineUpTo(int square);
  void PlaceBloomIcon();

  // Null, with a line in the log, when the card or its road is missing.
  const HeroRoadData* Road(const char* complaint) const;

  // None for the start.
  Ref<HeroRoadGridUI> SquareView(int square) const;

  bool TakesTaps() const { return scrollFlg && !charRunFlg; }

  void ClearSquareSelection();
  void ShowBloomSelection(bool selected);
  void SetLocked(bool locked);
  Task LightSquares(int from, int to);
  Task ShowResult(int from, int to);
  void onCardInfoChanged(std::int64_t userCardID, CardDataManager::CardOperation);
  void returnBtnClicked();

  // In hero_road_figure.cpp. The hero stands in a studio outside the canvas, whose camera draws into HeroImage.
  void InitHeroCharacter();
  Task initializeHero();
  Task coroutine_HeroCharacterSpineDataSetting(const DB::Card* card);
  void OnHeroLoaded(Ref<Object> figure, std::int64_t card);
  void SetAnimationData();
  void SetSDChangeAnimation();
  Task heroMove(Vec3 targetPos);

  float debug_move_speed = 2;             // squares a second
  Ref<Object> GridRootGo;                 // holds the squares and the hero; scrolling moves it
  Ref<Object> StartGridGo, SampleGridGo;  // hidden beside it, where the first two squares lie
  HeroRoadTemplateDict GridTemplateDict;
  Ref<Object> CostGo, sideMenu;
  Ref<RawImage> HeroImage;
  std::vector<ScrollSetting> ScrollSettingList;
  Ref<Object> heroRoadSceneObject;  // none in other scenes
  Ref<Object> bloomingIcon, bloomingCursor, bloomCompleteIcon;
  Ref<Object> imageSD;  // has the hero's "TouchArea"
  Vec3 characterScale{1.105f, 1.105f, 1};

  // As the markup had it, so that every card's road is laid out from the same places.
  Vec3 gridRootDefaultPosition, gridStartPos, heroImagePos;
  std::vector<Vec3> scrollTargetDefaultPositionList;
  float gridWidth = 0;  // from one square to the next

  DB::UserCard* userCardDB = nullptr;
  DB::Card* cardDB = nullptr;
  Ref<CommonCardS> commonCardS;
  std::vector<Ref<HeroRoadGridUI>> heroRoadGridUIList;  // by square
  Ref<Image> lineOnImage;
  float gridMaxX = 0;        // the row's place when it is scrolled to its end
  int selectedSquare_ = 0;   // 0: none
  int openingUpTo_ = 0;      // the square that an opening has still to reach; 0: none
  bool isInit = false;       // this showing has started
  bool building_ = true;     // the road on it is still another card's
  bool scrollFlg = true;     // false while squares light up
  std::vector<Hold> stays_;  // until the hero has arrived nobody leaves: header's back button and back key rest
  bool charRunFlg = false;   // the hero walks

  Ref<Camera> heroCharacterCamera;
  Ref<Object> heroCharacterObject;
  Ref<Animator> animator;
  float heroMoveSpeed = 0;  // the length of a square
  TaskHandle heroMoveEnumerator;
};
