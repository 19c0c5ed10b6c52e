// Row, Column, Grid and Fitter: they place what lies below them, once a frame after all late updates.
// Widths come first, then heights, because the height of a text follows from its width. Within each, the innermost say
// how large they need to be, then the outermost place what they hold.
#include <algorithm>
#include <cmath>
#include "engine/ui/internal.h"

namespace engine {
REGISTER(LayoutGroup, Component)
REGISTER(Row, LayoutGroup)
REGISTER(Column, LayoutGroup)
REGISTER(Grid, LayoutGroup)
REGISTER(Fitter, Component)

namespace {
enum Axis { X, Y };

float& Part(Vec2& v, Axis a) { return a == X ? v.x : v.y; }

float Part(const Vec2& v, Axis a) { return a == X ? v.x : v.y; }

float Pads(const Padding& p, Axis a) { return a == X ? p.left + p.right : p.top + p.bottom; }

template <class T>
T* As(Component* c) {
  static const TypeInfo& t = TypeOf<T>();
  return c->GetType().Is(t) ? static_cast<T*>(c) : nullptr;
}

template <class T>
T* On(const Object& o) {
  for (auto* c : o.Components())
    if (c->Enabled())
      if (auto* t = As<T>(c)) return t;
  return nullptr;
}

// The children that a group places.
std::vector<Rect*>& Held(const LayoutGroup& g) {
  static std::vector<Rect*> held;
  held.clear();
  for (auto* o : UiTree::ChildrenOf(g.GetObject()))
    if (UiTree::Shown(*o))
      if (auto* r = UiTree::RectOf(*o)) held.push_back(r);
  return held;
}

void Resize(Rect& r, Axis a, float to) { Part(r.size, a) += to - Part(r.Size(), a); }

struct Cells {
  int columns, rows;
};

Cells CellsOf(const Grid& g, int count) {
  int columns = g.columns;
  if (columns <= 0) {
    const float room = g.Get<Rect>()->Size().x - Pads(g.pad, X) + g.gap.x;
    columns = std::max(1, int(std::floor(room / std::max(1.f, g.cell.x + g.gap.x) + .001f)));
  }
  columns = std::max(1, std::min(columns, count));
  return {columns, (count + columns - 1) / columns};
}

// How much room a group's children take, without its padding.
float Extent(LayoutGroup& g, Axis a) {
  auto& held = Held(g);
  if (held.empty()) return 0;
  if (auto* grid = As<Grid>(&g)) {
    const Cells n = CellsOf(*grid, int(held.size()));
    const int count = a == X ? n.columns : n.rows;
    return float(count) * Part(grid->cell, a) + float(count - 1) * Part(grid->gap, a);
  }
  float sum = 0, largest = 0;
  for (auto* r : held) {
    const float s = Part(r->Size(), a);
    sum += s;
    largest = std::max(largest, s);
  }
  const Axis along = As<Row>(&g) ? X : Y;
  return a == along ? sum + Part(g.gap, a) * float(held.size() - 1) : largest;
}

void Fit(Fitter& f, Axis a) {
  if (!(a == X ? f.width : f.height)) return;
  const Object& o = f.GetObject();
  auto* rect = UiTree::RectOf(o);
  if (!rect) return;
  if (auto* group = On<LayoutGroup>(o))
    Resize(*rect, a, Extent(*group, a) + Pads(group->pad, a));
  else if (auto* text = On<Text>(o))
    Resize(*rect, a, std::ceil(Part(text->Preferred(a == X || !text->wrap || f.width ? 0 : rect->Size().x), a)));
  else if (auto* image = On<Image>(o); image && image->picture)
    Resize(*rect, a, Part(image->picture->size, a));
}

// Counts the child's place from the upper left corner; a child that was stretched keeps its size.
void PlaceAt(Rect& r, Axis a, float from, float size) {
  const float pivot = Part(r.at.pivot, a), edge = a == X ? 0.f : 1.f;
  Part(r.at.min, a) = Part(r.at.max, a) = edge;
  Part(r.size, a) = size;
  Part(r.pos, a) = a == X ? from + pivot * size : -from - (1 - pivot) * size;
}

void Arrange(LayoutGroup& g, Axis a) {
  auto* own = UiTree::RectOf(g.GetObject());
  if (!own) return;
  const float before = a == X ? g.pad.left : g.pad.top, room = Part(own->Size(), a) - Pads(g.pad, a);
  const float share = a == X ? float(g.align) / 2 : float(g.valign) / 2;  // how much of the free room lies before
  const float start = before + (room - Extent(g, a)) * share;
  auto& held = Held(g);
  if (auto* grid = As<Grid>(&g)) {
    const Cells n = CellsOf(*grid, int(held.size()));
    const float cell = Part(grid->cell, a), step = cell + Part(grid->gap, a);
    for (std::size_t i = 0; i < held.size(); ++i)
      PlaceAt(*held[i], a, start + step * float(a == X ? int(i) % n.columns : int(i) / n.columns), cell);
    return;
  }
  auto* row = As<Row>(&g);
  auto* column = As<Column>(&g);
  if (!row && !column) return;
  const bool stretch = row ? row->stretch : column->stretch;
  if (a == (row ? X : Y)) {
    float at = start;
    for (auto* r : held) {
      const float size = Part(r->Size(), a);
      PlaceAt(*r, a, at, size);
      at += size + Part(g.gap, a);
    }
  } else
    for (auto* r : held) {
      const float size = stretch ? room : Part(r->Size(), a);
      PlaceAt(*r, a, before + (room - size) * share, size);
    }
}

void Run(const std::vector<Component*>& outerFirst) {
  for (Axis a : {X, Y}) {
    for (auto i = outerFirst.rbegin(); i != outerFirst.rend(); ++i)
      if (auto* f = As<Fitter>(*i)) Fit(*f, a);
    for (auto* c : outerFirst)
      if (auto* g = As<LayoutGroup>(c)) Arrange(*g, a);
  }
}

std::vector<Component*> running;  // every group and fitter that is enabled and active

void Begin(Component* c) { running.push_back(c); }

void End(Component* c) {
  if (auto i = std::find(running.begin(), running.end(), c); i != running.end()) {
    *i = running.back();
    running.pop_back();
  }
}

void LayoutAll() {
  if (running.empty()) return;

  struct Entry {
    int depth;
    std::uint32_t id;
    Component* component;
  };

  static std::vector<Entry> order;
  static std::vector<Component*> sorted;
  order.clear();
  sorted.clear();
  for (auto* c : running) {
    int depth = 0;
    for (Object* o = &c->GetObject(); o; o = UiTree::ParentOf(*o)) ++depth;
    order.push_back({depth, c->Id(), c});
  }
  std::sort(order.begin(), order.end(),
            [](const Entry& x, const Entry& y) { return x.depth != y.depth ? x.depth < y.depth : x.id < y.id; });
  for (auto& e : order) sorted.push_back(e.component);
  Run(sorted);
}

const Loop::Hook layoutAll(Phase::Layout, &LayoutAll);

void Gather(Object& o, std::vector<Component*>& found) {
  if (!UiTree::Shown(o)) return;
  for (auto* c : o.Components())
    if (c->Enabled() && (As<LayoutGroup>(c) || As<Fitter>(c))) found.push_back(c);
  for (auto* child : UiTree::ChildrenOf(o)) Gather(*child, found);
}
}  // namespace

void LayoutGroup::OnEnable() { Begin(this); }

void LayoutGroup::OnDisable() { End(this); }

void Fitter::OnEnable() { Begin(this); }

void Fitter::OnDisable() { End(this); }

void UiTree::Layout(Object& top) {
  std::vector<Component*> found;
  for (auto* c : top.Components())
    if (c->Enabled() && (As<LayoutGroup>(c) || As<Fitter>(c))) found.push_back(c);
  for (auto* child : ChildrenOf(top)) Gather(*child, found);
  Run(found);
}

void Rect::LayoutNow() { UiTree::Layout(GetObject()); }
}  // namespace engine
