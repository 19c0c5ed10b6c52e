#pragma once
#include "app/engine.h"

// A piece that is dragged over slanted cells, a whole one at a time. Its name ends in its size: "Sofa_2x3".
class DragParts : public Component {
 public:
  FIELDS(gridW, gridH, addGridW)
  float gridW = 92, gridH = 39, addGridW = 50;  // a cell; how far a row is shifted
 protected:
  void OnStart() override;

 private:
  void OnDrag(const PointerEvent&);
  Vec2 pending_;  // dragged, but not yet a whole cell
  float rows_ = 1;
};
