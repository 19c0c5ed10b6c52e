#include "battle/stage/list/stage_row.h"
#include <algorithm>
#include <cmath>

REGISTER(StageRow, Component)

float StageRow::Pitch() const { return Get<Rect>("..")->Size().x; }

void StageRow::SetCells(std::vector<Ref<Object>> row) {
  cells = std::move(row);
  const Ref<Rect> content = Get<Rect>();
  content->size.x = Pitch() * float(cells.size());
  content->pos.x = 0;
  // The last cell is the left neighbour of the first. The tutorial counts the children in this order.
  if (IsEndless()) cells.back()->SetIndex(0);
}

void StageRow::OnLateUpdate() {
  const float pitch = Pitch();
  const float count = float(cells.size());
  const float middle = -Get<Rect>()->pos.x / pitch;  // in cells
  for (std::size_t i = 0; i < cells.size(); ++i) {
    const float straight = float(i) - middle;
    const float away = IsEndless() ? std::remainder(straight, count) : straight;
    const float scale = std::lerp(1.f, neighbourScale, std::min(std::abs(away), 1.f));
    cells[i]->SetLocalPosition({(middle + away + .5f) * pitch, 0, 0});
    cells[i]->SetLocalScale({scale, scale, 1});

    // A cell has faded when it changes sides.
    const Ref<Group> group = cells[i]->GetOrAdd<Group>();
    group->opacity = IsEndless() ? std::clamp(count - 2 * std::abs(away), 0.f, 1.f) : 1;
    group->catches = group->opacity > .5f;
  }
}
