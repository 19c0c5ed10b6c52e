// Ways over the floor: a grid of free cells, searched from cell to cell, then pulled straight.
#include "engine/motion/floor_grid.h"
#include <algorithm>
#include <charconv>
#include <cmath>

namespace engine {
REGISTER(Obstacle, Component)
REGISTER(WalkArea, Component)

namespace {
Lasting<std::vector<Ref<Obstacle>>> obstacles;
Lasting<std::vector<Ref<WalkArea>>> areas;
Lasting<WalkGrid> grid;
}  // namespace

void Obstacle::OnCreate() { obstacles->push_back(*this); }

void WalkArea::OnCreate() { areas->push_back(*this); }

bool Outline::Parse(std::string_view text, Outline& to) {
  std::vector<float> numbers;
  while (!text.empty()) {
    if (text[0] == ' ' || text[0] == ',') {
      text.remove_prefix(1);
      continue;
    }
    float n;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), n);
    if (error != std::errc() || !std::isfinite(n)) return false;
    numbers.push_back(n);
    text.remove_prefix(std::size_t(end - text.data()));
  }
  if (numbers.size() % 2) return false;
  to.corners.clear();
  for (std::size_t i = 0; i < numbers.size(); i += 2) to.corners.push_back({numbers[i], numbers[i + 1]});
  return true;
}

std::string Outline::Print() const {
  std::string text;
  for (auto& c : corners) {
    char pair[64];
    std::snprintf(pair, sizeof pair, "%s%g %g", text.empty() ? "" : ", ", double(c.x), double(c.y));
    text += pair;
  }
  return text;
}

WalkGrid& TheGrid() {
  grid->Refresh();
  return *grid;
}

PathStatus Floor::FindPath(Vec2 from, Vec2 to, float radius, Path& out) {
  return TheGrid().Find(from, to, radius, out);
}

// ---- cells ----------------------------------------------------------------------------------------------------------
void WalkGrid::Refresh() {
  std::vector<Area> nowAreas;
  std::vector<FlatBox> nowObstacles;
  std::erase_if(*areas, [](auto& a) { return !a; });
  std::erase_if(*obstacles, [](auto& o) { return !o; });
  for (auto& a : *areas)
    if (a->Running() && a->outline.corners.size() > 2) {
      const Vec3 at = a->GetObject().Position();
      nowAreas.push_back({a->outline.corners});
      for (auto& c : nowAreas.back().corners) c += Vec2(at.x, at.z);
    }
  for (auto& o : *obstacles)
    if (o->Running()) nowObstacles.push_back(Flatten(o->GetObject(), o->centre, o->size));
  if (made_ && nowAreas == areas_ && nowObstacles == obstacles_) return;
  const bool ground = !made_ || nowAreas != areas_;
  areas_ = std::move(nowAreas);
  obstacles_ = std::move(nowObstacles);
  free_.clear();
  if (ground) MakeGround();
}

void WalkGrid::MakeGround() {
  made_ = true;
  auto shapes = areas_;
  // Nobody has said where the floor ends.
  if (shapes.empty()) shapes.push_back({{{-15, -15}, {15, -15}, {15, 15}, {-15, 15}}});
  low_ = {none, none};
  Vec2 high(-none, -none);
  for (auto& s : shapes)
    for (auto& c : s.corners) {
      low_ = {std::min(low_.x, c.x), std::min(low_.y, c.y)};
      high = {std::max(high.x, c.x), std::max(high.y, c.y)};
    }
  // Clamped first: an int may not hold it.
  auto cells = [](float length) { return int(std::clamp(std::ceil(length / cell), 1.f, 1000.f)); };
  width_ = cells(high.x - low_.x);
  height_ = cells(high.y - low_.y);
  ground_.assign(std::size_t(width_) * std::size_t(height_), 0);
  auto inside = [](const std::vector<Vec2>& shape, Vec2 p) {
    bool in = false;
    for (std::size_t i = 0, j = shape.size() - 1; i < shape.size(); j = i++)
      if ((shape[i].y > p.y) != (shape[j].y > p.y) &&
          p.x < (shape[j].x - shape[i].x) * (p.y - shape[i].y) / (shape[j].y - shape[i].y) + shape[i].x)
        in = !in;
    return in;
  };
  for (std::size_t i = 0; i < ground_.size(); ++i)
    for (auto& s : shapes)
      if (inside(s.corners, Middle(int(i)))) ground_[i] = 1;
}

std::size_t WalkGrid::Index(Vec2 p) const {
  auto at = [](float way, int count) { return std::size_t(std::clamp(way / cell, 0.f, float(count - 1))); };
  return at(p.y - low_.y, height_) * std::size_t(width_) + at(p.x - low_.x, width_);
}

const WalkGrid::Cells& WalkGrid::Free(float radius) {
  if (auto made = free_.find(radius); made != free_.end()) return made->second;
  Cells& cells = free_[radius];
  cells = ground_;
  for (auto& o : obstacles_) {
    const Vec2 wide(radius, radius);
    if (!(o.high.x + radius > low_.x && o.high.y + radius > low_.y &&
          o.low.x - radius < low_.x + float(width_) * cell && o.low.y - radius < low_.y + float(height_) * cell))
      continue;
    const std::size_t first = Index(o.low - wide), last = Index(o.high + wide), row = std::size_t(width_);
    for (std::size_t y = first / row; y <= last / row; ++y)
      for (std::size_t x = first % row; x <= last % row; ++x) {
        const Vec2 middle = Middle(int(y * row + x)),
                   edge(std::clamp(middle.x, o.low.x, o.high.x), std::clamp(middle.y, o.low.y, o.high.y));
        if (Distance(middle, edge) < radius) cells[y * row + x] = 0;
      }
  }
  return cells;
}

bool WalkGrid::Straight(const Cells& cells, Vec2 from, Vec2 to) const {
  const int steps = int(std::min(Distance(from, to) / (cell / 2), 1e5f)) + 1;
  for (int i = 1; i <= steps; ++i)
    if (!cells[Index(Lerp(from, to, float(i) / float(steps)))]) return false;
  return true;
}

bool WalkGrid::MayGo(Vec2 from, Vec2 to) {
  const Cells& real = Free(.01f);  // what obstacles cover, without any distance to them
  return FreeAt(real, to) || !FreeAt(real, from);
}

int WalkGrid::Nearest(const Cells& cells, Vec2 p, float limit) const {
  if (FreeAt(cells, p)) return int(Index(p));
  int best = -1;
  for (std::size_t i = 0; i < cells.size(); ++i)
    if (cells[i])
      if (float d = Distance(Middle(int(i)), p); d < limit) {
        limit = d;
        best = int(i);
      }
  return best;
}

int WalkGrid::WayOut(const Cells& cells, Vec2 from, Path& way) {
  const int start = int(Index(from));
  if (FreeAt(cells, from)) return start;
  const Cells& real = Free(.01f);
  constexpr int unseen = -2;
  std::vector<int> queue{start}, before(cells.size(), unseen);
  before[std::size_t(start)] = -1;
  for (std::size_t k = 0; k < queue.size() && k < 400; ++k) {
    const int now = queue[k];
    if (cells[std::size_t(now)]) {
      for (int i = before[std::size_t(now)]; i >= 0 && i != start; i = before[std::size_t(i)]) way.push_back(Middle(i));
      std::reverse(way.begin(), way.end());
      return now;
    }
    for (int step : {1, -1, width_, -width_}) {
      const int next = now + step;
      if (next < 0 || next >= int(cells.size()) || (std::abs(step) == 1 && next / width_ != now / width_) ||
          before[std::size_t(next)] != unseen)
        continue;
      if (!real[std::size_t(next)] && real[std::size_t(now)]) continue;  // never into an obstacle
      before[std::size_t(next)] = now;
      queue.push_back(next);
    }
  }
  return Nearest(cells, from, 2);
}

// ---- the search -----------------------------------------------------------------------------------------------------
int WalkGrid::Search(const Cells& cells, int from, int to) {
  constexpr float diagonal = 1.41421f;
  auto estimate = [&](int i) {
    const float x = float(std::abs(i % width_ - to % width_)), y = float(std::abs(i / width_ - to / width_));
    return std::max(x, y) + (diagonal - 1) * std::min(x, y);
  };
  auto later = [](auto& a, auto& b) { return a.first > b.first; };
  cost_.assign(cells.size(), none);
  back_.assign(cells.size(), -1);
  open_.assign(1, {estimate(from), from});
  cost_[std::size_t(from)] = 0;
  int best = from;
  float bestEstimate = estimate(from);
  while (!open_.empty()) {
    std::pop_heap(open_.begin(), open_.end(), later);
    const auto [total, now] = open_.back();
    open_.pop_back();
    const float cost = cost_[std::size_t(now)];
    if (total > cost + estimate(now) + 1e-3f) continue;  // a shorter way was found since
    if (now == to) return to;
    if (estimate(now) < bestEstimate) {
      bestEstimate = estimate(now);
      best = now;
    }
    const int x = now % width_, y = now / width_;
    auto free = [&](int cx, int cy) {
      return cx >= 0 && cy >= 0 && cx < width_ && cy < height_ && cells[std::size_t(cy * width_ + cx)];
    };
    for (int dy = -1; dy <= 1; ++dy)
      for (int dx = -1; dx <= 1; ++dx) {
        if ((!dx && !dy) || !free(x + dx, y + dy)) continue;
        if (dx && dy && (!free(x + dx, y) || !free(x, y + dy))) continue;  // not across a corner
        const auto next = std::size_t((y + dy) * width_ + x + dx);
        const float way = cost + (dx && dy ? diagonal : 1);
        if (way >= cost_[next] - 1e-4f) continue;
        cost_[next] = way;
        back_[next] = now;
        open_.emplace_back(way + estimate(int(next)), int(next));
        std::push_heap(open_.begin(), open_.end(), later);
      }
  }
  return best;
}

PathStatus WalkGrid::Find(Vec2 from, Vec2 to, float radius, Path& out) {
  constexpr float near = .5f + cell;  // half a unit, and what the grid may be off
  out.clear();
  if (!std::isfinite(from.x + from.y + to.x + to.y) || Nearest(ground_, to, near) < 0) return PathStatus::invalid;
  const Cells& cells = Free(std::max(radius, .01f));
  Path lead;  // out of a place that is too tight
  const int start = WayOut(cells, from, lead), goal = Nearest(cells, to, none);
  if (start < 0 || goal < 0) return PathStatus::invalid;
  const int end = Search(cells, start, goal);
  Path way;
  for (int i = end; i >= 0; i = back_[std::size_t(i)]) way.push_back(Middle(i));
  std::reverse(way.begin(), way.end());
  if (end == goal && FreeAt(cells, to)) way.back() = to;
  out = lead;
  Vec2 at = lead.empty() ? from : lead.back();
  // Pull the string: go straight to the farthest point in sight.
  for (std::size_t i = 0; i < way.size();) {
    while (i + 1 < way.size() && Straight(cells, at, way[i + 1])) ++i;
    out.push_back(at = way[i++]);
  }
  return end == goal && Distance(Middle(goal), to) <= near ? PathStatus::complete : PathStatus::partial;
}
}  // namespace engine
