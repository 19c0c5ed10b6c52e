#pragma once
// The floor as walkers see it. Here a Vec2 is x and z of the world.
#include <map>
#include "engine/motion.h"

namespace engine {
// The shadow of a box on the floor.
struct FlatBox {
  Vec2 low, high;
  float top = 0;  // its highest point
  bool operator==(const FlatBox&) const = default;

  bool Holds(Vec2 p) const { return p.x >= low.x && p.x <= high.x && p.y >= low.y && p.y <= high.y; }
};

FlatBox Flatten(const Object&, Vec3 centre, Vec3 size);

// Cells that are free for a walker of a certain size.
class WalkGrid {
 public:
  using Cells = std::vector<char>;

  // Looks whether an area or obstacle came, went or moved.
  void Refresh();

  const Cells& Free(float radius);
  PathStatus Find(Vec2 from, Vec2 to, float radius, Path& out);

  // Whether the straight way is free.
  bool Straight(const Cells&, Vec2 from, Vec2 to) const;

  bool FreeAt(const Cells& cells, Vec2 p) const { return Within(p) && cells[Index(p)]; }

  // Never into something, always out of it.
  bool MayGo(Vec2 from, Vec2 to);

 private:
  static constexpr float cell = .25f, none = 1e9f;

  struct Area {
    std::vector<Vec2> corners;
    bool operator==(const Area&) const = default;
  };

  std::vector<Area> areas_;
  std::vector<FlatBox> obstacles_;
  bool made_ = false;
  Vec2 low_;
  int width_ = 0, height_ = 0;
  Cells ground_;
  std::map<float, Cells> free_;  // by radius

  // Of the search, kept for their memory.
  std::vector<float> cost_;
  std::vector<int> back_;
  std::vector<std::pair<float, int>> open_;

  void MakeGround();

  bool Within(Vec2 p) const {
    return p.x >= low_.x && p.y >= low_.y && p.x < low_.x + float(width_) * cell &&
           p.y < low_.y + float(height_) * cell;
  }

  std::size_t Index(Vec2 p) const;

  Vec2 Middle(int index) const {
    return {low_.x + (float(index % width_) + .5f) * cell, low_.y + (float(index / width_) + .5f) * cell};
  }

  // -1.
  int Nearest(const Cells&, Vec2, float limit) const;

  // The first free cell, and the points up to there.
  int WayOut(const Cells&, Vec2 from, Path& way);

  // The cell nearest to the goal that can be reached; the way stands in back_.
  int Search(const Cells&, int from, int to);
};

// Refreshed.
WalkGrid& TheGrid();
}  // namespace engine
