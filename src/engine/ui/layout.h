#pragma once
// Rows, columns and grids that place their children.
#include "engine/ui/rect.h"

namespace engine {
ENUM(Align, left, center, right)
ENUM(VAlign, top, middle, bottom)

struct Padding {
  float left = 0, top = 0, right = 0, bottom = 0;

  static bool Parse(std::string_view s, Padding& p) { return ParseNumbers(s, &p.left, 4); }

  std::string Print() const { return PrintNumbers(&left, 4); }
};

// Places its active children in order.
class LayoutGroup : public Component {
 public:
  FIELDS(gap, pad, align, valign)
  Vec2 gap;
  Padding pad;
  Align align = Align::left;
  VAlign valign = VAlign::top;

 protected:
  void OnEnable() override;
  void OnDisable() override;
};

// Places its active children from the left to the right.
class Row : public LayoutGroup {
 public:
  FIELDS(stretch)
  bool stretch = false;  // children get its full height
};

// Places its active children from the top downwards.
class Column : public LayoutGroup {
 public:
  FIELDS(stretch)
  bool stretch = false;  // children get its full width
};

// Places its active children in rows of equal cells.
class Grid : public LayoutGroup {
 public:
  FIELDS(cell, columns)
  Vec2 cell{100, 100};
  int columns = 0;  // 0: as many as fit
};

// Makes its rectangle as large as its content needs.
class Fitter : public Component {
 public:
  FIELDS(width, height)
  bool width = false, height = false;

 protected:
  void OnEnable() override;
  void OnDisable() override;
};
}  // namespace engine
