#include "heroes/road/hero_road_panel.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "app/unity_android.h"
#include "assets/audio_manager.h"
#include "cards/card_status.h"
#include "engine/ui/wheel.h"
#include "heroes/popups/road_results.h"
#include "heroes/road/hero_road_cost_ui.h"
#include "heroes/road/hero_road_grid_ui.h"
#include "heroes/road/hero_road_scene.h"
#include "heroes/road/hero_road_side_menu.h"
#include "heroes/road/road_rules.h"
#include "home/shell/header_controller.h"
#include "net/records/cards.h"
#include "net/records/player.h"
#include "ui/modal.h"
#include "ui/pop_up_manager.h"
#include "ui/showing.h"

REGISTER(HeroRoadTemplate, void)
REGISTER(HeroRoadPanel::ScrollSetting, void)
REGISTER(HeroRoadPanel, AppFw::PanelBase, OnPointerUpDelegate)

using RoadRules::GridType;
using PopUpType = PopUpManager::PopUpType;

namespace {
constexpr Vec2 kBloomIconPlace{-87, 43.5f};  // from the row
constexpr const char* kBloomFace = "Cmn_HeroRoadSquareEvolution01";
constexpr int kBloomSelectionLayer = 2;  // of its animator

constexpr int kFewestSquaresToScroll = 5;  // without the start
constexpr float kDragSpeed = 50;
constexpr float kUsualFrame = 1 / 60.f;  // the real one would let the road outrun the finger on a slow device
constexpr float kDragOfANotch = 130;
constexpr float kNarrowScreen = 1280, kWideScreenMargin = 70;

constexpr int kFramesBetweenSquares = 9;
constexpr float kLongestLighting = 2;  // seconds: a square that never reports its end must not lock the board

CardDataManager& Cards() { return CardDataManager::instance(); }

void MoveSideways(Ref<Object> object, float by) { object->SetLocalPosition(object->LocalPosition() + Vec3{by, 0, 0}); }

// Adds copies of the strip's first tile until it is longer than the road.
void TileStrip(Ref<Object> strip, float length) {
  const float width = strip->Get<Rect>()->Size().x;
  const int last = int(std::ceil(length / width));
  for (int tile = strip->ChildCount(); tile <= last; ++tile)
    Copy(strip->Child(0), strip)->SetLocalPosition({width * float(tile), 0, 0});
}
}  // namespace

// ---- coming and going -----------------------------------------------------------------------------------------------
Task HeroRoadPanel::DoAwake() {
  heroImagePos = HeroImage->GetObject().LocalPosition();
  gridRootDefaultPosition = GridRootGo->LocalPosition();
  for (const ScrollSetting& layer : ScrollSettingList)
    scrollTargetDefaultPositionList.push_back(layer.Go->LocalPosition());
  gridStartPos = StartGridGo->LocalPosition();
  gridWidth = SampleGridGo->LocalPosition().x - gridStartPos.x;
  if (Ref<PointerEvents> events = Get<PointerEvents>()) events->drag.Add({this, &HeroRoadPanel::OnPointerDrag});
  GetObject().GetOrAdd<WheelSteps>()->stepped.Add(
      {this, [this](int steps) { DragRoad(-kDragOfANotch * float(steps)); }});
  co_return;
}

Task HeroRoadPanel::OnBusiness() {
  Ref<HeroRoadScene> scene = heroRoadSceneObject ? heroRoadSceneObject->Get<HeroRoadScene>() : nullptr;
  if (!scene) co_return;
  scene->SetRno(HeroRoadScene::eSceneRno::Road);
  HeaderController::instance()->AddButtonEvent({scene, &HeroRoadScene::OnReturnBtnClick}, true);
  HeaderController::instance()->backButton->clicked.Add({this, &HeroRoadPanel::returnBtnClicked});
}

Task HeroRoadPanel::HookOnShow() {
  if (building_) canvasGroup->opacity = 0;  // it fades in once it is built
  co_await NextFrame();
}

void HeroRoadPanel::DoStart() {
  if (!GetObject().ActiveInTree()) return;  // it was left before it had started
  Cards().RegisterCardCallback({this, &HeroRoadPanel::onCardInfoChanged});
  HeaderController::SetUserStateVisible(HeaderController::UserStatusType::Diamond, true);
  StartTask(HeaderController::instance()->SetTitleUI("HeroRoadPanelScene"));
  HeaderController::SetMainTiele("ヒーローロード");
  HeaderController::SetSubTiele("開放するマスを選んでください");
  InitHeroCharacter();
  heroRoadCostUI()->SetOpenItemBtnState(true);
  scrollFlg = true;
  isInit = true;
}

void HeroRoadPanel::OnDisable() {
  isInit = false;
  building_ = true;
  Cards().UnRegisterCardCallack({this, &HeroRoadPanel::onCardInfoChanged});
  if (heroCharacterCamera) Destroy(heroCharacterCamera->GetObject().Parent());
  if (charRunFlg) returnBtnClicked();

  // The squares are paid for, however the player has left.
  if (const int square = std::exchange(openingUpTo_, 0)) Cards().SetHeroRoadOpenIndex(UserCardID, square);
  if (!HeaderController::instance()) return;
  SetLocked(false);
  HeaderController::SetUserStateVisible(HeaderController::UserStatusType::Diamond, false);
}

void HeroRoadPanel::returnBtnClicked() {
  charRunFlg = false;
  AudioManager::StopPlayback("SE_Common", "SE_Road_Move");
}

// ---- building -------------------------------------------------------------------------------------------------------
void HeroRoadPanel::Init_DB(DB::UserCard& userCard, DB::Card& card, Ref<CommonCardS> cell) {
  userCardDB = &userCard;
  cardDB = &card;
  commonCardS = cell;
}

void HeroRoadPanel::Initialize(std::int64_t userCardID) {
  building_ = true;
  StopTasks("delayInit");
  StartTask(delayInit(userCardID), "delayInit");
}

Task HeroRoadPanel::delayInit(std::int64_t userCardID) {
  co_await Until([this] { return isInit; });
  building_ = false;
  FadeIn();

  UserCardID = userCardID;
  Log::Debug(fmt::format(" *** UserCardID *** = {}", UserCardID));
  if (!userCardDB || userCardDB->id != UserCardID) {  // the hero tab names the card by its id alone
    userCardDB = Cards().GetUserCard(UserCardID);
    cardDB = Cards().GetCardByUserCardID(UserCardID);
    commonCardS = {};
  }

  HeroImage->GetObject().SetParent(GetObject(), Keep::Local);  // out of the row, which is emptied
  HeroImage->GetObject().SetActive(false);
  GridRootGo->SetLocalPosition(gridRootDefaultPosition);
  PlaceBloomIcon();
  initializeGrid();
  initializeBackground();
  StartTask(initializeHero());

  CostGo->SetActive(false);
  ShowBloomSelection(false);
  UpdateSideMenu();
  SetSDChangeAnimation();
}

const HeroRoadData* HeroRoadPanel::Road(const char* complaint) const {
  const HeroRoadData* road = userCardDB ? Cards().GetHeroRoadData(userCardDB->card_id) : nullptr;
  if (road && !road->GridList.empty()) return road;
  Log::Error(complaint);
  return nullptr;
}

void HeroRoadPanel::initializeGrid() {
  for (Ref<Object> old : GridRootGo->Children()) DestroyNow(old);
  heroRoadGridUIList.clear();
  selectedSquare_ = 0;
  const HeroRoadData* road = Road(" *** データベース取得失敗 *** ");
  if (!road) return;

  Copy(StartGridGo, GridRootGo)->SetActive(true);
  heroRoadGridUIList.resize(road->GridList.size());
  for (int square = 1; square < std::ssize(road->GridList); ++square) {
    if (road->GridList[square].GridValue.Type == GridType::ADVANCE) continue;
    Ref<Object> copy = Copy(SampleGridGo, GridRootGo);
    copy->name = fmt::format("grid{}", square);
    MoveSideways(copy, gridWidth * float(square - 1));
    copy->SetActive(true);

    Ref<HeroRoadGridUI> view = copy->Get<HeroRoadGridUI>();
    view->SetBaseComponent(this);
    view->Initialize(userCardDB, square - 1);
    heroRoadGridUIList[square] = view;
  }
  heroMoveSpeed = gridWidth;
}

void HeroRoadPanel::initializeBackground() {
  const HeroRoadData* road = Road(" *** DB取得エラー *** ");
  if (!road) return;
  const int lastSquare = int(road->GridList.size()) - 1;
  const float length = gridWidth * float(lastSquare);
  gridMaxX = ScrollLimit(lastSquare);

  for (std::size_t i = 0; i < ScrollSettingList.size(); ++i) {
    Ref<Object> layer = ScrollSettingList[i].Go;
    layer->SetLocalPosition(scrollTargetDefaultPositionList[i]);
    if (NameHas(layer, "Line"))
      StretchLine(layer, length);
    else
      TileStrip(layer, length);
  }
  const int open = Cards().GetHeroRoadIndex(UserCardID);
  LightLineUpTo(open);
  onScrollGrid(-gridWidth * float(open));
}

// The last square comes to rest in the last whole place before the screen's edge. A road that fits stays where it is.
float HeroRoadPanel::ScrollLimit(int lastSquare) {
  Ref<Rect> start = StartGridGo->Get<Rect>();
  Vec3 edge = start->ToScreen({});
  edge.x = float(Screen::Size().x);
  const float placesInView = std::floor(start->ToLocal(edge).x / gridWidth);
  const bool wide = GetObject().GetAbove<CanvasScaler>()->reference.x > kNarrowScreen;
  const float hidden = gridWidth * (float(lastSquare) - placesInView) + (wide ? kWideScreenMargin : 0);
  return std::min(gridRootDefaultPosition.x - hidden, 0.f);
}

void HeroRoadPanel::StretchLine(Ref<Object> layer, float length) {
  for (Ref<Object> line : layer->Children()) {
    line->Get<Rect>()->size.x = length;
    Vec3 place = line->Position();
    place.x = StartGridGo->Position().x;
    line->SetPosition(place);
    MoveSideways(line, length / 2);
    if (NameHas(line, "On")) lineOnImage = line->Get<Image>();
  }
}

void HeroRoadPanel::LightLineUpTo(int square) {
  const int lastSquare = int(heroRoadGridUIList.size()) - 1;
  if (lineOnImage) lineOnImage->fill = lastSquare > 0 ? float(square) / float(lastSquare) : 0;
}

Ref<HeroRoadGridUI> HeroRoadPanel::SquareView(int square) const {
  return square >= 0 && square < std::ssize(heroRoadGridUIList) ? heroRoadGridUIList[square] : nullptr;
}

Ref<HeroRoadCostUI> HeroRoadPanel::heroRoadCostUI() { return CostGo->Get<HeroRoadCostUI>(); }

// ---- following the card ---------------------------------------------------------------------------------------------
void HeroRoadPanel::UpdateSideMenu() {
  if (!userCardDB || !cardDB) return;
  sideMenu->Get<HeroRoadSideMenu>()->InitializeCardInfo(*userCardDB, *cardDB);
  UpdateBloomingIcon();

  for (int square = 1; square < std::ssize(heroRoadGridUIList); ++square) {
    Ref<HeroRoadGridUI> view = SquareView(square);
    if (!view || !view->IsUnable() || RoadRules::IsOutOfReach(Cards().GetStatusLimit(*userCardDB, square))) continue;
    if (square == selectedSquare_)
      view->SetSelectInAnimation();
    else
      view->OnUnSelectGrid();
  }
}

void HeroRoadPanel::UpdateBloomingIcon() {
  if (!cardDB) return;
  const bool bloomed = UserCardUtility::IsUserCardBloom(UserCardID, cardDB->id);
  bloomCompleteIcon->SetActive(bloomed);
  Ref<Button> button = bloomingIcon->Get<Button>();
  button->SetEnabled(!bloomed);
  button->clicked.Set({this, &HeroRoadPanel::BloomingOpenInfoPopUp});
  if (bloomed) ShowBloomSelection(false);

  Ref<Animator> face = bloomingIcon->Get<Animator>(kBloomFace);
  face->Play("Default", kBloomSelectionLayer);
  face->Play(bloomed ? "ReleasedLoop" : "UnopenedLoop");
}

void HeroRoadPanel::onCardInfoChanged(std::int64_t userCardID, CardDataManager::CardOperation) {
  if (userCardID == UserCardID)
    UpdateSideMenu();
  else
    UpdateBloomingIcon();
}

// ---- scrolling ------------------------------------------------------------------------------------------------------
void HeroRoadPanel::OnPointerDrag(const PointerEvent& event) {
  const Ref<Rect> rect = Get<Rect>();
  DragRoad(rect->ToLocal(event.at).x - rect->ToLocal(event.at - event.delta).x);
}

void HeroRoadPanel::DragRoad(float way) {
  if (std::ssize(heroRoadGridUIList) > kFewestSquaresToScroll && scrollFlg)
    onScrollGrid(way * kUsualFrame * kDragSpeed);
}

void HeroRoadPanel::onScrollGrid(float deltaX) {
  const float before = GridRootGo->LocalPosition().x;
  const float moved = std::clamp(before + deltaX, gridMaxX, 0.f) - before;
  MoveSideways(GridRootGo, moved);
  PlaceBloomIcon();
  for (const ScrollSetting& layer : ScrollSettingList) MoveSideways(layer.Go, moved * layer.Speed);
}

void HeroRoadPanel::PlaceBloomIcon() {
  const Vec3 place{GridRootGo->LocalPosition().x + kBloomIconPlace.x, kBloomIconPlace.y, 0};
  bloomingIcon->SetLocalPosition(place);
  bloomingCursor->SetLocalPosition(place);
}

// ---- choosing -------------------------------------------------------------------------------------------------------
void HeroRoadPanel::OnGridBtnClicked(int gridIndex) {
  if (!TakesTaps()) return;
  Ref<HeroRoadGridUI> view = SquareView(gridIndex);
  if (!userCardDB || !view) return Log::Error(" *** DB取得エラー *** ");

  ClearSquareSelection();
  ShowBloomSelection(false);
  if (Cards().IsHeroRoadOpen(*userCardDB, gridIndex)) {
    view->SetBlockRaCast(false);
    CostGo->SetActive(false);
    return;
  }
  selectedSquare_ = gridIndex;
  if (!view->IsUnable()) view->SetSelectInAnimation();
  InitializeCost(gridIndex);
}

void HeroRoadPanel::InitializeCost(int gridIndex) {
  heroRoadCostUI()->SetBaseComponent(this);
  heroRoadCostUI()->OpenInfoWindow(gridIndex, UserCardID, commonCardS);
  CostGo->SetActive(true);
}

void HeroRoadPanel::BloomingOpenInfoPopUp() {
  if (!TakesTaps() || heroRoadGridUIList.empty()) return;
  Log::Debug("BloomingOpenInfoPopUp()");
  ClearSquareSelection();  // the panel tells of the flower now
  heroRoadCostUI()->SetBaseComponent(this);
  heroRoadCostUI()->InitializeOpenBlooming(userCardDB->card_id);
  ShowBloomSelection(true);
  CostGo->SetActive(true);
}

void HeroRoadPanel::OnPointerUpDelegate() {
  Log::Debug(" --- 押 --- ");
  if (!TakesTaps()) return;
  CostGo->SetActive(false);
  ShowBloomSelection(false);
  ClearSquareSelection();
}

void HeroRoadPanel::ClearSquareSelection() {
  selectedSquare_ = 0;
  for (int square = 1; square < std::ssize(heroRoadGridUIList); ++square) {
    Ref<HeroRoadGridUI> view = SquareView(square);
    if (!view) continue;
    view->OnUnSelectGrid();
    if (RoadRules::IsOutOfReach(Cards().GetStatusLimit(*userCardDB, square))) view->SetUnableAnimaiton();
  }
}

void HeroRoadPanel::ShowBloomSelection(bool selected) {
  bloomingIcon->Child("Cmn_RoadCircleEffect02")->SetActive(selected);
  bloomingCursor->Child("Cmn_Cursor03")->SetActive(selected);
  bloomingIcon->Get<Modal>()->catches = !selected;  // a second tap reaches the scenery
  bloomingIcon->Get<Animator>(kBloomFace)->Play(selected ? "SelectIn" : "Default", kBloomSelectionLayer, 0);
  if (!selected) return;
  bloomingIcon->Get<Animator>()->Play("In", 0, 0);
  bloomingCursor->Get<Animator>()->Play("In", 0, 0);
}

// ---- opening --------------------------------------------------------------------------------------------------------
void HeroRoadPanel::OnOpenGrid(int toGridIndex) { StartTask(openGridEffect(toGridIndex)); }

void HeroRoadPanel::SetLocked(bool locked) {
  scrollFlg = !locked;
  stays_.clear();
  if (locked) stays_ = {HeaderController::HoldBackButton(), UnityAndroid::HoldEscape()};
}

Task HeroRoadPanel::openGridEffect(int toGridIndex) {
  const int start = Cards().GetHeroRoadIndex(UserCardID);
  SetLocked(true);
  heroRoadCostUI()->SetOpenItemBtnState(false);
  CostGo->SetActive(false);
  selectedSquare_ = 0;

  co_await LightSquares(start, toGridIndex);
  scrollFlg = true;  // one may follow the hero
  co_await MoveHeroToGrid(toGridIndex);
  SetLocked(false);
  if (toGridIndex == RoadRules::kBloomSquare) co_return;

  LightLineUpTo(toGridIndex);
  co_await ShowResult(start, toGridIndex);
  CostGo->SetActive(false);
}

// The squares listen to the open index. After a bloom `to` lies before `from`, and the index stays as it is.
Task HeroRoadPanel::LightSquares(int from, int to) {
  openingUpTo_ = to;
  for (int square = from; square <= to; ++square) {
    Cards().SetHeroRoadOpenIndex(UserCardID, square);
    co_await Frames(kFramesBetweenSquares);
  }
  openingUpTo_ = 0;

  const auto animates = [this](int square) { return SquareView(square) && SquareView(square)->IsPlayAnim; };
  const double giveUp = Clock::time + kLongestLighting;
  for (int square = from; square < to; ++square)
    while (animates(square) && Clock::time < giveUp) co_await NextFrame();
  co_await Seconds(.1f);

  for (int square = from; square <= to; ++square)
    if (Ref<HeroRoadGridUI> view = SquareView(square)) view->PlayFinAnim();
}

// One popup for all the new squares: a story counts more than a voice, and a voice more than values.
Task HeroRoadPanel::ShowResult(int from, int to) {
  std::vector<HeroRoadData::Grid> stats, voices, stories;
  const HeroRoadData* road = Road(" *** DB取得エラー *** ");
  for (int square = from + 1; road && square <= to; ++square) {
    const HeroRoadData::Grid& grid = road->GridList.at(std::size_t(square));
    if (RoadRules::IsStat(grid.GridValue.Type)) stats.push_back(grid);
    if (grid.GridValue.Type == GridType::VOICE) voices.push_back(grid);
    if (grid.GridValue.Type == GridType::STORY) stories.push_back(grid);
  }
  if (!stories.empty()) return Coroutine_OpenGridEffect(GridType::STORY, stories, to, from);
  if (!voices.empty()) return Coroutine_OpenGridEffect(GridType::VOICE, voices, to, from);
  Log::Debug(fmt::format("*** HeroRoadData.GridType.HP/DEF/ATK 01 *** ={}", stats.size()));
  return Coroutine_OpenGridEffect(GridType::HP, stats, to, from);
}

Task HeroRoadPanel::Coroutine_OpenGridEffect(GridType gridType, std::vector<HeroRoadData::Grid> gridDataList,
                                             int gridIndex, int startIndex) {
  heroRoadCostUI()->SetOpenItemBtnState(true);
  AudioManager::Play(fmt::format("VO_Hero_{}", cardDB->unit_id), "VO_HERO_022");
  if (RoadRules::IsStat(gridType)) {
    Log::Debug("*** HeroRoadData.GridType.HP/DEF/ATK 01 ***");
    PopUpManager::OpenPopUp<PopUpStatusUp>(PopUpType::StatusUp)->Set(UserCardID, gridDataList);
  } else if (gridType == GridType::VOICE) {
    Log::Debug("*** HeroRoadData.GridType.VOICE ***");
    PopUpManager::OpenPopUp<PopUpVoiceOpen>(PopUpType::VoiceOpen)->OpenVoice(*cardDB, startIndex, gridIndex);
  } else if (gridType == GridType::STORY) {
    Log::Debug("*** HeroRoadData.GridType.STORY ***");
    PopUpManager::OpenPopUp<PopUpEpisodeOpen>(PopUpType::EpisodeOpen)->Set(*cardDB, startIndex, gridIndex);
  }
  co_await NextFrame();
}
