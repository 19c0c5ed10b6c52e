// The stage: its start, and who stands on it.
#include "park/stage/spine_manager.h"

#include <fmt/format.h>
#include <algorithm>

#include "app/scene_state_manager.h"
#include "assets/asset_bundle_manager.h"
#include "events/area/event_area_ui_manager.h"
#include "net/api_manager.h"
#include "net/client_api.h"
#include "net/records/cards.h"
#include "net/records/player.h"
#include "net/table_manager.h"
#include "park/area/area_look.h"
#include "park/room/my_room_scene.h"
#include "park/room/my_room_scene_state_manager.h"
#include "park/room/myroom_info.h"
#include "park/stage/my_room_unit.h"

REGISTER(Common::SpineManager, Component)

namespace Common {
namespace {
// The children of the first child of "Common/RequestBalloon".
enum RequestIcon { kNoIcon = -1, kOrdinaryIcon, kImportantIcon, kGiftIcon };

constexpr int kMarkerOrder = 1000;
constexpr float kDoubleTapSeconds = 1;  // of slow fingers, with the request that the first tap sends
constexpr int kContentWave = 3;         // of the tutorial: its guest has been helped
constexpr int kExtraIndex = 5;          // the sixth hero of a list behaves like a guest

// A hero and what it wears.
struct Cast {
  std::int32_t hero = 0;
  const DB::Dress* dress = nullptr;
  float forward = 0;  // how far before the row it begins
};

const DB::Dress* DressOrUniform(std::int64_t dress, std::int32_t hero) {
  if (const auto* chosen = TableManager<DB::Dress>::Get(dress)) return chosen;
  return TableManager<DB::Dress>::Get(fmt::format("{}1001", hero));
}

Cast CastOf(const CommonAreaUnitInfo& unit, bool isForce) {
  const std::int32_t hero = std::atoi(unit.SpineID.substr(0, 3).c_str());
  if (isForce) {
    for (const auto& dress : TableManager<DB::Dress>::GetData())
      if (dress.hero_id == hero && dress.spine_id == unit.SpineID) return {hero, &dress};
    return {hero, DressOrUniform(0, hero)};
  }
  const auto* master = TableManager<DB::Unit>::Get(hero);
  const auto* own = master ? Utility::ClientAPI::GetUserUnit(*master) : nullptr;
  return {hero, DressOrUniform(own ? own->dress_park_id : 0, hero)};
}

// The hero of the owner's favourite card; 0 for none.
std::int32_t FavouriteOf(std::int64_t owner) {
  const auto* profile = TableManager<DB::UserProfile>::Get(owner);
  const auto* card = profile ? TableManager<DB::Card>::Get(profile->favorite_card_id) : nullptr;
  return card ? card->unit_id : 0;
}

// The favourite begins in the middle, a step before the others.
std::vector<Cast> CastOfRoom(std::int64_t owner) {
  std::vector<Cast> cast;
  for (const auto* row : Utility::ClientAPI::GetMyHero(owner))
    cast.push_back({row->unit_id, DressOrUniform(row->dress_myroom_id, row->unit_id)});
  const auto favourite = std::ranges::find(cast, FavouriteOf(owner), &Cast::hero);
  if (favourite == cast.end()) return cast;
  favourite->forward = 1;
  std::iter_swap(favourite, cast.begin() + std::ssize(cast) / 2);
  return cast;
}

// On the balloon canvas, beside the crown of who stands there: a child's balloon hangs lower than a giant's.
Vec3 OverHead(Ref<MyRoomUnit> unit) {
  constexpr float kUsualCrown = 1.8f;
  Object& who = unit->GetObject();
  const Ref<Figure> figure = who.GetBelow<Figure>();
  const float crown = figure ? figure->Bone("ahoge").z - who.World().position.z : kUsualCrown;
  const Vec3 place = who.LocalPosition();
  return {place.x * 100 + 40, (place.z + crown) * 100 + 40, -10};
}
}  // namespace

void SpineManager::Init() {
  *IsDontTouch = false;
  MyRoomUnit::currentUserDecoIds->clear();
  SceneStateManager::Reset();

  FloorGrid = GridParent->Get<GridCreater>("FloorGrid");
  WallGrid = GridParent->Get<GridCreater>("WallGrid");
  for (auto& grid : {FloorGrid, WallGrid, quad->Get<GridCreater>()}) grid->Create();
  quad->Get<MeshRenderer>()->order = kMarkerOrder;

  balloon = Copy(Templates::Get("Common/Balloon"), balloonCanvas, Keep::Nothing);
  balloon->SetActive(false);
  StartSequencer();
}

const std::vector<Ref<MyRoomUnit>>& SpineManager::UnitList() {
  static const std::vector<Ref<MyRoomUnit>> nobody;
  return instance() ? instance()->_unitList : nobody;
}

// ---- heroes ---------------------------------------------------------------------------------------------------------
Task SpineManager::LoadSpineData(std::vector<CommonAreaUnitInfo> units, bool isForce) {
  const auto& room = SceneInfoManager::GetSceneInfo<MyroomInfo>();
  const bool inArea = !units.empty();
  // The record still names the friend when a visit was left by another way than its back button.
  isFriendRoom = room.friendRoom && !inArea;

  std::vector<Cast> cast;
  for (const auto& unit : units) cast.push_back(CastOf(unit, isForce));
  if (!inArea) cast = CastOfRoom(room.friendRoom ? room.FreiendId : APIManager::UserId());

  StopTasks("LoadHero");
  for (auto& unit : std::exchange(_unitList, {}))
    if (unit) DestroyNow(unit->GetObject());
  for (Spot& spot : guestSpots) Destroy(std::exchange(spot, {}).balloon);
  ResetMiniAdvCount();
  SetTouchState(Common::TouchState::Wait);

  std::vector<TaskHandle> loads;
  for (int i = 0; const Cast& member : cast) {
    if (member.dress)
      loads.push_back(StartTask(LoadHero(i, member.hero, member.dress->spine_id, inArea, member.forward), "LoadHero"));
    else
      Log::Error(fmt::format("hero {} has no costume and stays off the stage", member.hero));
    ++i;
  }
  while (std::ranges::any_of(loads, [](TaskHandle& load) { return load.Running(); })) co_await NextFrame();
}

Task SpineManager::LoadHero(int index, std::int32_t hero, std::string spineId, bool inArea, float forward) {
  Log::Debug("##### GetMyRoomSpine()");
  Ref<Object> figure = co_await AssetBundleManager::LoadObject(MyRoomUnit::FigurePath(spineId), GetObject());
  if (!figure) {
    Log::Error("no figure " + spineId + " for the stage");
    co_return;
  }
  Ref<MyRoomUnit> unit = MakeUnit(figure, Layer::Unit, std::to_string(hero), {2 * float(index) - 4, 0, -forward});
  unit->type = inArea ? MyRoomUnit::SD_TYPE::ATTRACTION : MyRoomUnit::SD_TYPE::MY_ROOM;
  CommonAreaUnitInfo info;
  info.UnitId = hero;
  info.SpineID = spineId;
  info.UnitType = index == kExtraIndex ? UnitType::Guest : UnitType::Hero;
  unit->ShowUnit(info);
  if (MyRoomSceneStateManager::InEditDecoTopMode()) unit->Hide();  // nobody is in the way of the room's editor
  Log::Debug("##### SDキャラのAssetBundle読み込み終了()");
}

Ref<MyRoomUnit> SpineManager::MakeUnit(Ref<Object> figure, Layer layer, std::string name, Vec3 place) {
  Ref<Object> object = Copy(Templates::Get("Prefabs/Unit/MoveUnitBase"), GetObject());
  object->name = std::move(name);
  object->SetLocalPosition(place);
  figure->SetParent(object, Keep::Local);
  figure->SetLocalPosition({0, 0, -.2f});
  figure->SetLocalRotation({90, 0, 0});
  object->SetLayer(layer);

  Ref<MyRoomUnit> unit = object->Get<MyRoomUnit>();
  unit->SetSpinrGameObject(figure);
  _unitList.push_back(unit);
  return unit;
}

// ---- guests ---------------------------------------------------------------------------------------------------------
// On the floor or beside it. Some scenes have less of it than the draw, and nobody finds a way back from further off.
static Vec3 DrawGuestPlace() {
  Vec3 place;
  Path way;
  for (int draws = 0; draws < 100; ++draws) {
    place = {Random::LookFloat(-4, 4), 0, Random::LookFloat(-3, -.9f)};
    const Vec2 spot{place.x, place.z};
    if (Floor::FindPath(spot, spot, 0, way) != PathStatus::invalid) break;
  }
  return place;
}

Ref<MyRoomUnit> SpineManager::PlaceGuest(Ref<Object> figure, int kind, Layer layer, std::string name) {
  const Vec3 place = kind == kWanderingGuest   ? DrawGuestPlace()
                     : kind == kImportantGuest ? IMPORTANT_GUEST_POSITION
                                               : GUEST_POSITION;
  Ref<MyRoomUnit> guest = MakeUnit(figure, layer, std::move(name), place);
  if (kind == kImportantGuest) figure->SetLocalRotation({-90, 0, 180});
  guest->type = kind == kWanderingGuest ? MyRoomUnit::SD_TYPE::GUEST : MyRoomUnit::SD_TYPE::WORK;
  CommonAreaUnitInfo info;
  info.UnitType = UnitType::Guest;
  guest->ShowUnit(info);
  if (kind == kWanderingGuest) guest->StepOffPieces();
  ShowSpineShadowColor(figure);
  return guest;
}

void SpineManager::LoadWorkSpineData(std::string spineId, int kind, int tutorialWave) {
  auto place = [this, kind, spineId, upset = tutorialWave < kContentWave](Ref<Object> figure) {
    if (kind != kWanderingGuest) EndWalkOf(spineId);
    Ref<MyRoomUnit> guest = PlaceGuest(figure, kind, Layer::Decoration, "WorkCharactor");
    guest->UnitInfo.SpineID = spineId;
    guest->Get<FloorBox>()->SetEnabled(false);
    if (kind == kWanderingGuest) return;
    guest->Get<Walker>()->SetEnabled(false);
    guest->GetObject().Add<Obstacle>()->size = {.7f, 1, .4f};
    guest->PlayAnimation(upset ? ConstantAnimation::UpSet : ConstantAnimation::Wait);
    ShowRequest(guest, kind, kind == kImportantGuest ? kImportantIcon : upset ? kOrdinaryIcon : kNoIcon);
  };
  if (kind == kWanderingGuest)
    AssetBundleManager::GetGuestSpine(std::move(spineId), GetObject(), {this, place});
  else
    AreaLook::LoadGuest(spineId, GetObject(), {this, place});
}

void SpineManager::LoadWorkEventSpineData(std::string id, std::string character, int kind,
                                          Callback<void(Ref<MyRoomUnit>)> made) {
  auto place = [this, kind, made, name = id + character.substr(0, 3)](Ref<Object> figure) {
    Ref<MyRoomUnit> guest = PlaceGuest(figure, kind, Layer::Spine, name);
    if (kind == kWanderingGuest) {
      guest->EntryBalloonIconObject(Copy(Templates::Get("Common/AreaBonusBalloonSpineIcon"), guest->GetObject()));
    } else {
      guest->PlayAnimation("wait");
      ShowRequest(guest, kind, kOrdinaryIcon);
    }
    made(guest);
  };
  AreaLook::LoadGuest(character, GetObject(), {this, place});
}

// Who comes with a request may be walking about already.
void SpineManager::EndWalkOf(const std::string& guest) {
  std::erase_if(_unitList, [this, &guest](Ref<MyRoomUnit> unit) {
    const bool walks =
        unit->UnitInfo.SpineID == guest && std::ranges::find(guestSpots, unit, &Spot::guest) == std::end(guestSpots);
    if (walks) Destroy(unit->GetObject());
    return walks;
  });
}

SpineManager::Spot& SpineManager::SpotOf(int kind) { return guestSpots[kind == kImportantGuest]; }

Ref<Object> SpineManager::MakeRequestBalloon(Ref<MyRoomUnit> unit, int icon) {
  Ref<Object> made = Copy(Templates::Get("Common/RequestBalloon"), balloonCanvas, Keep::Nothing);
  made->Add<PointerEvents>()->click.Add({this, [this, unit](const PointerEvent&) { PressBalloon(unit); }});
  for (auto& child : made->Child(0)->Children()) child->SetActive(child->Index() == icon);
  return made;
}

void SpineManager::ShowRequest(Ref<MyRoomUnit> guest, int kind, int icon) {
  Spot& spot = SpotOf(kind);
  Destroy(spot.balloon);
  spot = {guest, MakeRequestBalloon(guest, icon)};
  spot.balloon->SetLocalPosition(OverHead(guest));
}

void SpineManager::DisableGuestBalloon(int kind) {
  const Spot spot = std::exchange(SpotOf(kind), {});
  Destroy(spot.balloon);
  if (spot.guest) spot.guest->EndWork();
}

void SpineManager::CalmGuest(int kind) {
  const Spot& spot = SpotOf(kind);
  Destroy(spot.balloon);
  if (spot.guest) spot.guest->PlayAnimation(ConstantAnimation::Wait);
}

// ---- the hero with a gift -------------------------------------------------------------------------------------------
void SpineManager::SetShortCutTime(int index, Callback<void()> tapped) {
  if (index < 0 || index >= int(_unitList.size())) {
    Log::Error(fmt::format("no character {} on the stage to carry a gift", index));
    return;
  }
  timeShortCutAction = tapped;
  Ref<MyRoomUnit> unit = _unitList[std::size_t(index)];
  unit->isShortTime = true;
  StopTasks("FollowShortCut");
  Destroy(shortCutBalloon);
  shortCutBalloon = MakeRequestBalloon(unit, kGiftIcon);
  shortCutBalloon->SetIndex(0);
  StartTask(FollowShortCut(unit), "FollowShortCut");
}

Task SpineManager::FollowShortCut(Ref<MyRoomUnit> unit) {
  while (unit && unit->isShortTime) {
    shortCutBalloon->SetLocalPosition(OverHead(unit));
    co_await NextFrame();
  }
  // Its place takes the second tap of a double tap, which would open the ride behind.
  shortCutBalloon->motion.opacity = 0;
  co_await RealSeconds(kDoubleTapSeconds);
  shortCutBalloon->SetActive(false);
}

// ---- all of them ----------------------------------------------------------------------------------------------------
void SpineManager::HideSpineUnitList() {
  Log::Debug("##### HideSpineUnitList()");
  for (auto& unit : _unitList) unit->Hide();
}

void SpineManager::ShowSpineUnitList() {
  for (auto& unit : _unitList) {
    unit->StepOffPieces();
    unit->Restart();
  }
  SetTouchState(Common::TouchState::Wait);
}

void SpineManager::CallSceneChange() {
  for (auto& unit : _unitList) {
    unit->Stop();
    unit->StopAnimator();
  }
}

Vec3 SpineManager::GetVacantPlacePos(Ref<MyRoomUnit> unit) {
  auto isLeft = [](Ref<MyRoomUnit> who) { return who->GetObject().Position().x < 0; };
  const auto beside = std::ranges::count(UnitList(), isLeft(unit), isLeft);
  if (beside * 2 <= std::ssize(UnitList())) return {};
  return {Random::LookFloat(1, 5) * (isLeft(unit) ? 1.f : -1.f), 0, Random::LookFloat(-2, 2)};
}

void SpineManager::ResetMiniAdvCount() { miniAdvCount = 0; }

void SpineManager::AddMiniAdvCount() { ++miniAdvCount; }

void SpineManager::SubMiniAdvCount() { miniAdvCount = std::max(0, miniAdvCount - 1); }

void SpineManager::ShowSpineShadowColor(Ref<Object> figure) { SetSpineShadowColor(figure, {0, 0, 0, .5f}); }

void SpineManager::HideSpineShadowColor(Ref<Object> figure) { SetSpineShadowColor(figure, {0, 0, 0, 0}); }

void SpineManager::SetSpineShadowColor(Ref<Object> object, Colour colour) {
  if (auto figure = object->GetBelow<Figure>(WithHidden)) figure->SetColour("shadow", colour);
}
}  // namespace Common
