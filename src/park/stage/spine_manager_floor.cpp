// The stage: its grids, and what is drawn over what.
#include <algorithm>

#include "net/records/park.h"
#include "park/room/deco_decoration.h"
#include "park/stage/my_room_unit.h"
#include "park/stage/spine_manager.h"

namespace Common {
// ---- grids ----------------------------------------------------------------------------------------------------------
namespace {
Vec3 CornerOf(Ref<GridCreater> grid, int triangleIndex) {
  const Mesh& mesh = *grid->Get<MeshRenderer>()->mesh;
  return mesh.points[mesh.triangles[std::size_t(triangleIndex)]] + grid->GetObject().LocalPosition();
}

void Switch(Ref<GridCreater> grid, bool on) {
  grid->Get<MeshRenderer>()->SetEnabled(on);
  grid->Get<FloorMesh>()->SetEnabled(on);
}

// Who and what is in the way of a character that shall stand on the cell.
void LookForOthers(GridInfo& cell, Ref<MyRoomUnit> unit) {
  const Vec2 corner{cell.posi.x, cell.posi.z};
  for (const FloorHit& hit : Floor::Under(corner, Layer::Unit)) {
    Ref<MyRoomUnit> other = hit.object->Get<MyRoomUnit>();
    if (other && other != unit && !cell.onUnit) cell.onUnit = other;
  }
  for (const FloorHit& hit : Floor::Under(corner, Layer::Decoration)) {
    Ref<Deco::Decoration> piece = hit.object->GetAbove<Deco::Decoration>();
    if (piece && piece->decorationData->CanPlaceFloor() && !piece->CheckGridAreaUnderUnit(cell.triangleIndex))
      cell.onOther = true;
  }
}
}  // namespace

GridInfo SpineManager::GetGridPosision(Vec2 screen, Vec3 grabOffset, Ref<Deco::Decoration> piece,
                                       Ref<MyRoomUnit> unit) {
  constexpr float inset = .05f;  // a point right on a corner means the cell that begins there
  const Vec2 at = instance()->Camera->ToFloor(screen) - Vec2(grabOffset.x - inset, grabOffset.z - inset);
  GridInfo cell;
  Ref<GridCreater> grid;
  if (const auto hits = Floor::Under(at, Layer::Grid); !hits.empty()) {
    grid = hits.front().object->Get<GridCreater>();
    cell.onGrid = true;
    cell.triangleIndex = hits.front().triangle / 2 * GridCreater::kEntriesPerCell;
    cell.posi = CornerOf(grid, cell.triangleIndex);
    if (unit) LookForOthers(cell, unit);
  }
  if (piece) {
    // Counted in cells: a probe at the far corner of the drawn footprint, whose rows are flatter than the floor's,
    // would let a deep piece hang over the edge.
    const DB::Decoration& master = *piece->decorationData->decotation;
    cell.onGrid = grid && grid->Holds(cell.triangleIndex, master.width, master.height);
    cell.onOther = !piece->CheckGridArea(cell.triangleIndex);
  }
  return cell;
}

GridInfo SpineManager::GetUnitGridPosision(Vec2 screen, Ref<MyRoomUnit> unit) {
  return GetGridPosision(screen, {}, {}, unit);
}

GridInfo SpineManager::GetGridInfo(int triangleIndex, bool floor) {
  Ref<GridCreater> grid = GetGridCreater(floor);
  GridInfo cell;
  if (grid->Holds(triangleIndex))
    cell.triangleIndex = triangleIndex;
  else
    Log::Error("the grid has no cell at " + std::to_string(triangleIndex));
  cell.posi = CornerOf(grid, cell.triangleIndex);
  return cell;
}

Ref<GridCreater> SpineManager::GetGridCreater(bool floor) {
  return floor ? instance()->FloorGrid : instance()->WallGrid;
}

void SpineManager::SwitchFloorGrid(bool on) { Switch(instance()->FloorGrid, on); }

void SpineManager::SwitchWallGrid(bool on) { Switch(instance()->WallGrid, on); }

// ---- drawing order --------------------------------------------------------------------------------------------------
namespace {
constexpr int kLastCellBeforeWall = 1434;  // as a triangle index: pieces behind it lie under all characters
constexpr int kWallPieceDrop = 10;

// Something that stands on the stage.
struct Standing {
  Vec3 foot;
  int arrival = 0;
  Ref<Renderer> renderer;
  Ref<Deco::Decoration> piece;
};

void Collect(std::vector<Standing>& all, Object& object, Ref<Deco::Decoration> piece) {
  Ref<Object> foot = object.Child("UnderLine");
  all.push_back({foot ? foot->Position() : object.Position(), int(all.size()), object.GetBelow<Renderer>(), piece});
}

int OrderOf(const Deco::Decoration& piece, int place) {
  if (!piece.decorationData->CanPlaceFloor()) return place - kWallPieceDrop;
  return piece.gridInfo.triangleIndex > kLastCellBeforeWall ? -1 : place;
}
}  // namespace

void SpineManager::StartSequencer() {
  StopSequencer();
  instance()->StartTask(instance()->Sequencer(), "Sequencer");
}

void SpineManager::StopSequencer() { instance()->StopTasks("Sequencer"); }

Task SpineManager::Sequencer() {
  std::vector<Standing> all;
  for (;;) {
    all.clear();
    for (auto& unit : _unitList) Collect(all, unit->GetObject(), {});
    for (auto& piece : *Deco::Decoration::decorationList)
      if (piece && piece->decorationData && !piece->decorationData->isThema()) Collect(all, piece->GetObject(), piece);
    std::ranges::sort(all, {}, [](const Standing& s) { return std::tuple(-s.foot.z, -s.foot.x, s.arrival); });

    for (int place = 0; const Standing& thing : all) {
      const int order = thing.piece ? OrderOf(*thing.piece, place) : place;
      if (thing.renderer) thing.renderer->order = order;
      if (thing.piece) thing.piece->sortingOrderValue = order;
      ++place;
    }
    co_await NextFrame();
  }
}
}  // namespace Common
