#pragma once
#include "app/engine.h"

// Lays out the content of a scroll view as a row of cells, each as wide as the view. The neighbours of the cell in the
// view stand beside it. With more than two cells the row has no end: a cell that leaves at one side comes back at the
// other.
class StageRow : public Component {
 public:
  FIELDS(neighbourScale)
  float neighbourScale = 1;

  // The cells, children of this object, from left to right.
  void SetCells(std::vector<Ref<Object>> row);

  bool IsEndless() const { return cells.size() > 2; }

 protected:
  void OnLateUpdate() override;

 private:
  float Pitch() const;

  std::vector<Ref<Object>> cells;
};
