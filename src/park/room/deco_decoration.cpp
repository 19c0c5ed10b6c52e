#include "park/room/deco_decoration.h"

#include <algorithm>

#include "app/task_manager.h"
#include "assets/audio_manager.h"
#include "assets/resource_manager.h"
#include "net/records/park.h"
#include "net/records/player.h"
#include "park/room/deco_decoration_manager.h"
#include "park/room/editor/edit_panel.h"
#include "park/room/fade_color.h"
#include "park/room/my_room_scene_state_manager.h"
#include "park/room/my_room_ui_manager.h"
#include "park/stage/my_room_utility.h"
#include "park/stage/spine_manager.h"

REGISTER(Deco::Decoration, Component)

namespace Deco {
namespace {
using Common::GridInfo;
using Common::SpineManager;
using EditFlags = MyRoomSceneStateManager;

constexpr Vec3 kLift{.01f, 0, .05f};
constexpr int kSlideFrames = 5;
constexpr Colour kBlockedTint{1, .55f, .55f, .8f};

void PlaySound(const char* cue) { AudioManager::Play("SE_Deco", cue); }

Vec3 OnStage(Vec2 screen) {
  const Vec2 at = SpineManager::instance()->Camera->ToFloor(screen);
  return {at.x, 0, at.y};
}

// From a cell's corner to its middle.
Vec3 HalfCell(bool floor) {
  const auto corner = [floor](int cell) {
    return SpineManager::GetGridInfo(cell * GridCreater::kEntriesPerCell, floor).posi;
  };
  return (corner(SpineManager::GetGridCreater(floor)->grid_x + 1) - corner(0)) * .5f;
}

// A block of cells.
struct Footprint {
  int column, row, columns, rows;

  bool Overlaps(Footprint other) const {
    return column < other.column + other.columns && other.column < column + columns && row < other.row + other.rows &&
           other.row < row + rows;
  }
};

Footprint BlockAt(int triangleIndex, bool floor, int columns, int rows) {
  const int cell = triangleIndex / GridCreater::kEntriesPerCell;
  const int cellsInRow = SpineManager::GetGridCreater(floor)->grid_x;
  return {cell % cellsInRow, cell / cellsInRow, columns, rows};
}

Footprint FootprintOf(const DecorationData& piece, int triangleIndex) {
  return BlockAt(triangleIndex, piece.CanPlaceFloor(), piece.decotation->width, piece.decotation->height);
}
}  // namespace

void Decoration::OnCreate() {
  decorationList->push_back(this);
  effect = GetObject().GetBelow<Effect::FadeColor>(WithHidden);
}

void Decoration::OnDestroy() {
  std::erase(*decorationList, Ref<Decoration>(this));
  if (grid) Destroy(grid->GetObject());
}

void Decoration::SetData(Ref<DecorationData> record, GridInfo cell, Ref<GridCreater> footprint) {
  decorationData = record;
  gridInfo = originGridInfo = lastSafeGridInfo = cell;
  if (record->isThema()) return;

  grid = footprint;
  texGridSafe = grid->Get<MeshRenderer>()->picture;
  texGridOut = ResourceManager::GetResource<Picture>("Images/Other/GridOut");
  StandOn(cell.posi);

  Ref<PointerEvents> events = GetObject().GetOrAdd<PointerEvents>();
  events->click.Set({this, &Decoration::OnPointerClick});
  events->down.Set({this, &Decoration::OnPointerDown});
  events->drag.Set({this, &Decoration::OnDrag});
  events->up.Set({this, &Decoration::OnPointerUp});
}

// ---- cells ----------------------------------------------------------------------------------------------------------
bool Decoration::CheckGridArea(int triangleIndex) const {
  const Footprint wanted = FootprintOf(*decorationData, triangleIndex);
  return std::ranges::none_of(*decorationList, [&](Ref<Decoration> other) {
    if (other.Get() == this || !other->GetObject().Active()) return false;
    const DecorationData& piece = *other->decorationData;
    return !piece.isThema() && piece.CanPlaceFloor() == decorationData->CanPlaceFloor() &&
           wanted.Overlaps(FootprintOf(piece, other->gridInfo.triangleIndex));
  });
}

bool Decoration::CheckGridAreaUnderUnit(int triangleIndex) const {
  return !FootprintOf(*decorationData, gridInfo.triangleIndex).Overlaps(BlockAt(triangleIndex, true, 1, 1));
}

Vec3 Decoration::GetDecorationPos(Vec3 corner) const {
  return decorationData->CanPlaceFloor() ? GridInfo::GetDecorationPos(decorationData->decotation->height, corner)
                                         : corner;
}

GridInfo Decoration::PickCell(Vec2 screen, Vec3 grabOffset) {
  return SpineManager::GetGridPosision(screen, grabOffset, this);
}

void Decoration::StandOn(Vec3 corner, Vec3 lift) {
  GetObject().SetLocalPosition(GetDecorationPos(corner + lift));
  grid->GetObject().SetLocalPosition(corner);
}

// Takes the cell, for now; one off the grid means the last one on it.
void Decoration::Settle(GridInfo cell) {
  if (cell.onGrid) lastSafeGridInfo = cell;
  gridInfo = lastSafeGridInfo;
  grid->GetObject().SetLocalPosition(gridInfo.posi);
  if (gridInfo.onOther)
    SetGridOut();
  else
    SetGridSafe();
  decorationData->gridInfo = gridInfo;
  decorationData->SetUpdateState();
}

// ---- how it looks in an edit ----------------------------------------------------------------------------------------
void Decoration::SetGrid(bool blocked) {
  Ref<GridCreater> room = SpineManager::GetGridCreater(decorationData->CanPlaceFloor());
  grid->angle = decorationData->CanPlaceFloor() ? Common::GridData::sAngle : Common::GridData::angle;
  grid->width = room->width;
  grid->height = room->height;
  grid->grid_x = decorationData->decotation->width;
  grid->grid_y = decorationData->decotation->height;
  grid->Create();
  if (blocked)
    SetGridOut();
  else
    SetGridSafe();
  grid->GetObject().SetActive(true);
}

void Decoration::SetGridSafe() {
  SetGridTexture(texGridSafe);
  GetObject().GetBelow<Sprite>(WithHidden)->colour = Colour();
  MyRoomUIManager::SetInteractablePutButtun(true);
}

void Decoration::SetGridOut() {
  SetGridTexture(texGridOut);
  // On the wall a piece hides its own cells.
  GetObject().GetBelow<Sprite>(WithHidden)->colour = kBlockedTint;
  MyRoomUIManager::SetInteractablePutButtun(false);
}

void Decoration::SetGridTexture(Shared<Picture> picture) { grid->Get<MeshRenderer>()->picture = picture; }

void Decoration::Animate(std::string_view state) { GetObject().GetBelow<Animator>(WithHidden)->Play(state, 0, 0); }

// Stars or smoke over its picture, which may outlast it.
void Decoration::Burst(const char* name) {
  constexpr float seconds = 1;
  Ref<Object> burst = Copy(Templates::Get("Area/Prefabs/DecoBurst"));
  burst->SetPosition(Child("UnderLine")->Position());
  Ref<Object> particles = burst->Child(name);
  particles->SetActive(true);
  particles->Get<ParticleSystem>()->After(seconds, {burst, [burst] { Destroy(burst); }});
}

// ---- choosing, putting down, giving up ------------------------------------------------------------------------------
bool Decoration::IsSelected() const { return DecorationManager::instance()->selectedDecoration.Get() == this; }

bool Decoration::IsBeingPlaced() const { return IsSelected() && EditFlags::InMoveDecoMode(); }

void Decoration::SelectedDecoration() {
  PlaySound("Deco_002_Hit");
  BeginEdit(false);
}

void Decoration::BeginEdit(bool blocked) {
  DecorationManager::instance()->selectedDecoration = this;
  DecorationManager::DecoSelect();
  EditFlags::SetEditDecoFlag();
  effect->Play();
  Animate("Hop");
  SetGrid(blocked);
  MyRoomUIManager::instance()->EditPanel->Get<EditPanel>()->SetInfoTarget(decorationData);
}

void Decoration::EndEdit() {
  CancelDirectMove();
  isHold = isDrag = false;
  MyRoomUtility::HideGrids();
  EditFlags::UnsetEditDecoFlag();
  EditFlags::UnsetMoveDecoFlag();
  EditFlags::UnsetMovingDecoFlag();
  SetGridSafe();
  grid->GetObject().SetActive(false);
  effect->Stop();
  DecorationManager::instance()->selectedDecoration = {};
}

void Decoration::Installation() {
  if (gridInfo.onOther) {
    Cancel();
    return;
  }
  EndEdit();
  originGridInfo = gridInfo;
  StandOn(gridInfo.posi);
  Animate("Land");
  Burst("Stars");
  PlaySound("GAME_SE_02MYR_0031_Deco_Put");

  decorationData->userDecoration->status = int(DecorationData::EnumState::PUTON);
  DecorationManager::AddCurrentDecoList(this);
  DecorationManager::AddUpdateDecoList(decorationData->userDecoration->id);
  DecorationManager::UpdateData();
}

void Decoration::Cancel() {
  EndEdit();
  decorationData->isUpdated = false;
  if (!decorationData->isPutInRoom()) {
    Leave();
    return;
  }
  gridInfo = lastSafeGridInfo = originGridInfo;
  StandOn(gridInfo.posi);
  Animate("Rest");
}

void Decoration::BackInStockRoom() {
  EndEdit();
  Burst("Smoke");
  Leave();
}

void Decoration::Leave() {
  DecorationManager::RemoveUpdateDecoList(decorationData->userDecoration->id);
  DecorationManager::RemoveCurrentDecoList(this);
  DestroyNow(GetObject());
}

// ---- the finger -----------------------------------------------------------------------------------------------------
void Decoration::OnPointerClick(const PointerEvent& event) {
  isHold = isDrag = false;
  if (!EditFlags::InEditDecoTopMode() || EditFlags::InMoveDecoMode() || IsSelected()) return;
  if (Ref<Decoration> other = DecorationManager::instance()->selectedDecoration) other->Cancel();
  EventSendSingle(event, PointerKind::click);
  SelectedDecoration();
}

void Decoration::OnPointerDown(const PointerEvent& event) {
  EventSendSingle(event, PointerKind::down);
  isDrag = false;
  if (!IsBeingPlaced() || EditFlags::InMovingDecoMode()) return;
  PlaySound("Deco_008_Take");
  CancelDirectMove();
  diff = OnStage(event.at) - gridInfo.posi;
  StandOn(gridInfo.posi, kLift);
  Animate("Held");
  EditFlags::SetMovingDecoFlag();
  isHold = true;
}

void Decoration::OnDrag(const PointerEvent& event) {
  EventSendMulti(event, PointerKind::drag);
  if (!IsBeingPlaced() || !EditFlags::InMovingDecoMode()) return;
  // Half a cell further in: the nearest corner wins, to whichever side the finger goes.
  gridInfo = PickCell(event.at, diff - HalfCell(decorationData->CanPlaceFloor()));
  StandOn(OnStage(event.at) - diff, kLift);
  if (gridInfo.onGrid) {
    grid->GetObject().SetLocalPosition(gridInfo.posi);
    lastSafeGridInfo = gridInfo;
  }
  if (gridInfo.onGrid && !gridInfo.onOther)
    SetGridSafe();
  else
    SetGridOut();
  isDrag = true;
  dragPos = event.at;
}

void Decoration::OnPointerUp(const PointerEvent& event) {
  EventSendMulti(event, PointerKind::up);
  if (!IsBeingPlaced() || !isHold) return;
  PlaySound("Deco_009_Pull");
  Settle(PickCell(isDrag ? dragPos : event.at, diff - HalfCell(decorationData->CanPlaceFloor())));
  StandOn(gridInfo.posi, kLift);
  Animate("Land");
  EditFlags::UnsetMovingDecoFlag();
  isHold = isDrag = false;
}

// A piece that lies over the chosen one would take what is meant for that one.
void Decoration::EventSendMulti(const PointerEvent& event, PointerKind kind) {
  Ref<Decoration> selected = DecorationManager::instance()->selectedDecoration;
  if (selected && !IsSelected()) Pointer::Send(selected->GetObject(), kind, event);
}

// The same, unless the finger is on this piece alone.
void Decoration::EventSendSingle(const PointerEvent& event, PointerKind kind) {
  if (std::ranges::count(Pointer::Hits(event.at), Layer::Decoration, &Pointer::Hit::layer) > 1)
    EventSendMulti(event, kind);
}

// ---- moves without a drag -------------------------------------------------------------------------------------------
void Decoration::DirectMove(Vec2 screen) {
  if (isHold || !IsBeingPlaced() || !PickCell(screen).onGrid) return;
  CancelDirectMove();
  _directMoveCoroutine = StartTask(_DirectMove(screen));
}

void Decoration::CancelDirectMove() { _directMoveCoroutine.Stop(); }

// The cell is taken at once, so the slide may be cut short at any frame.
Task Decoration::_DirectMove(Vec2 screen) {
  Settle(PickCell(screen));
  PlaySound("Deco_009_Pull");
  const Vec3 from = GetObject().LocalPosition();
  for (int frame = 1; frame <= kSlideFrames; ++frame) {
    const float way = Eased(Ease::easeOutQuad, float(frame) / kSlideFrames);
    GetObject().SetLocalPosition(Lerp(from, GetDecorationPos(gridInfo.posi), way));
    co_await NextFrame();
  }
  EditFlags::UnsetMovingDecoFlag();
}

void Decoration::MoveToPoint(const PointerEvent& event) {
  if (!IsBeingPlaced()) return;
  Settle(PickCell(event.at));
  StandOn(gridInfo.posi, kLift);
}

void Decoration::SetToPoint(const PointerEvent&) { TaskManager::StartCoroutine(_SetToPoint()); }

// A quarter of the screen below or above its middle. A tall screen shows more wall than the grid covers: there it is
// the first point further down at which the piece fits.
Vec2 Decoration::SetOutPoint() {
  const Vec2 screen = Screen::Size();
  Vec2 point{screen.x * .5f, screen.y * (decorationData->CanPlaceFloor() ? .25f : .75f)};
  while (point.y > 0 && !PickCell(point).onGrid) point.y -= screen.y * .02f;
  return point;
}

Task Decoration::_SetToPoint() {
  if (!EditFlags::InEditDecoTopMode() || EditFlags::InEditDecoMode()) co_return;
  const bool floor = decorationData->CanPlaceFloor();
  SpineManager::SwitchFloorGrid(floor);
  SpineManager::SwitchWallGrid(!floor);
  Settle(PickCell(SetOutPoint()));
  StandOn(gridInfo.posi);
  GetObject().SetActive(true);
  PlaySound("Deco_009_Pull");
  BeginEdit(gridInfo.onOther);
  MyRoomUtility::HideGrids();
}
}  // namespace Deco
