#include "park/stage/isometric_depth_sorting.h"

#include <algorithm>

REGISTER(utility::IsometricDepthSorting, Component)

namespace utility {
namespace {
std::vector<Ref<Renderer>> RenderersOf(Ref<Object> object, IsometricSortingtRenderer kind) {
  auto renderers = object->AllBelow<Renderer>();
  std::erase_if(renderers, [kind](Ref<Renderer> renderer) {
    const bool sprite = renderer->GetType().Is(TypeOf<Sprite>());
    return kind == (sprite ? IsometricSortingtRenderer::MESH : IsometricSortingtRenderer::SPRITE);
  });
  return renderers;
}

float HeightOf(Ref<Object> object) { return object ? object->Position().y : 0; }

// Whether b is drawn over a.
bool isFront(const IsometricSortingData& a, const IsometricSortingData& b) {
  if (a.Row == b.Row && a.Column == b.Column && a.RowSize == b.RowSize && a.ColumnSize == b.ColumnSize)
    return HeightOf(b.Go) > HeightOf(a.Go);
  return b.Row < a.Row + a.RowSize && b.Column < a.Column + a.ColumnSize;
}

void SetOrder(const std::vector<Ref<Renderer>>& renderers, int order) {
  for (auto& renderer : renderers)
    if (renderer) renderer->order = order;
}
}  // namespace

IsometricSortingData* IsometricDepthSorting::NodeOf(Ref<Object> object) {
  const auto found = std::ranges::find(sortingList, object, &IsometricSortingData::Go);
  return object && found != sortingList.end() ? &*found : nullptr;
}

void IsometricDepthSorting::Add(int row, int column, int rowSize, int columnSize, Ref<Object> object,
                                IsometricSortingtRenderer kind) {
  if (!object || NodeOf(object)) return;
  Register({row, column, rowSize, columnSize, object, {}, {}, false, RenderersOf(object, kind)});
}

void IsometricDepthSorting::Register(IsometricSortingData data) {
  data.dependency.clear();
  IsometricSortingData& node = sortingList.emplace_back(std::move(data));
  for (auto& other : sortingList) {
    if (&other == &node) continue;
    if (isFront(other, node)) other.dependency.push_back(&node);
    if (isFront(node, other)) node.dependency.push_back(&other);
  }
  ++sortObjectNum;
  DoSorting();
}

void IsometricDepthSorting::Remove(Ref<Object> object) {
  IsometricSortingData* node = NodeOf(object);
  if (!node) return;
  for (auto& other : sortingList) std::erase(other.dependency, node);
  sortingList.remove_if([node](const IsometricSortingData& other) { return &other == node; });
  --sortObjectNum;
}

bool IsometricDepthSorting::UpdatePosition(int row, int column, Ref<Object> object) {
  const IsometricSortingData* node = NodeOf(object);
  return node && UpdateData(row, column, node->RowSize, node->ColumnSize, object);
}

bool IsometricDepthSorting::UpdateSize(int rowSize, int columnSize, Ref<Object> object) {
  const IsometricSortingData* node = NodeOf(object);
  return node && UpdateData(node->Row, node->Column, rowSize, columnSize, object);
}

bool IsometricDepthSorting::UpdateData(int row, int column, int rowSize, int columnSize, Ref<Object> object) {
  const IsometricSortingData* node = NodeOf(object);
  if (!node) return false;
  IsometricSortingData moved{row, column, rowSize, columnSize, object, {}, node->Children, false, node->Renderer};
  Remove(object);
  Register(std::move(moved));
  return true;
}

void IsometricDepthSorting::AddToChild(Ref<Object> parent, Ref<Object> child, int length,
                                       IsometricSortingtRenderer kind, int priority) {
  IsometricSortingData* node = NodeOf(parent);
  if (!node) return;
  node->Children.push_back({length, child, RenderersOf(child, kind), priority});
  std::ranges::sort(node->Children, {}, [](const auto& c) { return std::pair(c.Priority, -HeightOf(c.Go)); });
  ++sortObjectNum;
  DoSorting();
}

void IsometricDepthSorting::RemoveChild(Ref<Object> parent, Ref<Object> child) {
  IsometricSortingData* node = NodeOf(parent);
  if (!node) return;
  const auto found = std::ranges::find(node->Children, child, &IsometricSortingChildData::Go);
  if (found == node->Children.end()) return;
  node->Children.erase(found);
  --sortObjectNum;
}

void IsometricDepthSorting::DoSorting() {
  for (auto& node : sortingList) node.isVisited = false;
  isNeedSort = true;
}

void IsometricDepthSorting::OnLateUpdate() {
  if (!isNeedSort) return;
  isNeedSort = false;
  int number = sortObjectNum;
  for (auto& node : sortingList) Visit(node, number);
}

// What lies on top is numbered first and so gets the higher numbers.
void IsometricDepthSorting::Visit(IsometricSortingData& node, int& number) {
  if (node.isVisited) return;
  node.isVisited = true;
  for (auto* above : node.dependency) Visit(*above, number);
  for (auto& child : node.Children) SetOrder(child.Renderer, number--);
  SetOrder(node.Renderer, number--);
}
}  // namespace utility
