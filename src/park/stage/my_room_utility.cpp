#include "park/stage/my_room_utility.h"

#include <algorithm>
#include <cmath>

#include "park/room/deco_decoration_data.h"
#include "park/room/decoration_manager.h"
#include "park/stage/spine_manager.h"

float MapIndex::DistanceSquare(MapIndex a, MapIndex b) {
  const float rows = float(a.Row - b.Row), columns = float(a.Column - b.Column);
  return rows * rows + columns * columns;
}

std::size_t MapIndex::Hash::operator()(MapIndex index) const {
  return (std::size_t(index.Row) * 31 + std::size_t(index.Column)) * 31 + std::size_t(index.Height);
}

namespace MyRoomUtility {
namespace {
// A row leans by 38 degrees: it is 0.4 deep and lies 0.512 to the left of the one before.
constexpr float kRowLength = .64970773f, kSine = .61566144f, kCosine = .7880108f;
constexpr float kCell = .72f;
constexpr int kWallRow = 13;
constexpr float kBoundary = 5.2000003f, kWallLeft = -6.6556969f;
constexpr const char* kIconFolder = "Images/Decos/M/";

struct FloorMaterials {
  Shared<Material> free, blocked;
};

Lasting<FloorMaterials> floorMaterials;

Vec2 OnFloor(Vec2 screen) { return Common::SpineManager::instance()->Camera->ToFloor(screen); }
}  // namespace

MapIndex Transform3DToGrid(Vec3 at) {
  MapIndex index;
  index.Height = std::max(0, int(std::floor((at.z + .36f - kBoundary) / kCell)));
  index.Row = int(std::floor(std::min(at.z + .2f, kBoundary) / kRowLength / kSine));
  const float x = at.x + .36f;
  if (index.Row < kWallRow)
    index.Column = int(std::floor((x + float(index.Row) * kRowLength * kCosine) / kCell));
  else
    index.Column = int(std::floor((x - kWallLeft) / kCell)) - 1;
  return index;
}

Vec3 TransformGridTo3D(int row, int column, int height) {
  const float along = float(row) * kRowLength;
  const float x = row < kWallRow ? along * -kCosine + float(column) * kCell : float(column + 1) * kCell + kWallLeft;
  return {x, 0, along * kSine + float(height) * kCell};
}

float GetFloorWallBoundary() { return kBoundary; }

bool GetHitPoint(Vec2 screen, Vec3& point) {
  const Vec2 at = OnFloor(screen);
  if (Floor::Under(at, Layer::Grid).empty()) return false;
  point = {at.x, 0, at.y};
  return true;
}

MapIndex GetMapIndexByMousePosition(Vec2 screen) {
  Vec3 point;
  return GetHitPoint(screen, point) ? Transform3DToGrid(point) : MapIndex::InvalidValue;
}

MapIndex GetScreenCenterMapIndex(bool floor) {
  Vec3 point;
  if (!GetHitPoint(Vec2i{Screen::Size().x / 2, Screen::Size().y / 2}, point)) return MapIndex::ZeroIndex;
  return Transform3DToGrid(floor ? Vec3{point.x, 0, TransformGridTo3D(6, 0, 0).z} : Vec3{point.x, 3.5f, 7});
}

void HideGrids() {
  Common::SpineManager::SwitchFloorGrid(false);
  Common::SpineManager::SwitchWallGrid(false);
}

bool IsMousePressed() { return (Pointer::Pressed() || Pointer::Held()) && !Pointer::OverUi(); }

std::vector<Ref<Object>> GetSelectedObjects(Layer layer, Callback<Ref<Object>(Ref<Object>)> mapper) {
  std::vector<Ref<Object>> objects;
  for (const FloorHit& hit : Floor::Under(OnFloor(Pointer::Position()), layer))
    objects.push_back(mapper ? mapper(hit.object) : hit.object);
  return objects;
}

Ref<Object> GetSelectedObject(Layer layer) {
  const auto objects = GetSelectedObjects(layer);
  return objects.empty() ? Ref<Object>() : objects.front();
}

void SetDecorationFloorColor(Ref<Object> footprint, bool free) {
  const auto renderers = footprint->AllBelow<Renderer>(WithHidden);
  if (renderers.empty()) return;
  if (!floorMaterials->free) {
    floorMaterials->free = new Material(renderers.front()->material);
    floorMaterials->free->Set("_ColorWeight", 1.f);
    floorMaterials->blocked = new Material(renderers.front()->material);
    floorMaterials->blocked->Set("_ColorWeight", 0.f);
  }
  for (auto& renderer : renderers) renderer->material = free ? floorMaterials->free : floorMaterials->blocked;
}

std::string GetDecorationImagePath(const DecorationData& piece) { return kIconFolder + piece.PrefabName; }

std::string GetDecorationImagePath(const Deco::DecorationData& piece) { return kIconFolder + piece.PrefabName(); }

std::string GetDecorationrPrefabPath(const DecorationData& piece) { return "Area/Prefabs/" + piece.PrefabName; }
}  // namespace MyRoomUtility
