#include "tools/trials/puzzle.h"

#include <fmt/format.h>
#include <algorithm>
#include <cstdlib>
#include <set>

#include "app/common_utility.h"

namespace PZ {
REGISTER(PZIcon, Component)
REGISTER(PZSystem, Component)

namespace {
constexpr float kPadding = 22, kPitch = 152, kSide = 130;
constexpr Colour kSelected{1, 0, 0, 1};
Ref<Image> board;

using Cell = std::pair<int, int>;  // column and row

Ref<PZIcon>& At(Cell cell) { return (*PZ::rows)[std::size_t(cell.second)][std::size_t(cell.first)]; }

bool Between(int value, int a, int b) { return std::min(a, b) <= value && value <= std::max(a, b); }

// from and to: none tints nothing.
void Tint(Ref<PZIcon> from, Ref<PZIcon> to) {
  for (auto& row : *PZ::rows)
    for (auto& icon : row) {
      const bool inside = from && to && Between(icon->x, from->x, to->x) && Between(icon->y, from->y, to->y);
      icon->Get<Image>()->colour = inside ? kSelected : Colour();
    }
}

// The line that runs from a cell two columns to the right, and `slope` rows down with each.
void LineCheck(Cell first, int slope, std::set<Cell>& matched) {
  const Cell second{first.first + 1, first.second + slope};
  const Cell third{first.first + 2, first.second + 2 * slope};
  if (At(first)->no == At(second)->no && At(second)->no == At(third)->no) matched.insert({first, second, third});
}
}  // namespace

void PZ::Init(Ref<Image> field) {
  board = field;
  CommonUtility::DestroyAllChilds(field->GetObject());
  for (int y = 0; y < kRows; ++y)
    for (int x = 0; x < kColumns; ++x) createNewIcon(x, y);
}

void PZ::createNewIcon(int x, int y) {
  const Ref<Object> tile = Copy(Templates::Get("Tools/Icon"), board->GetObject());
  tile->name = fmt::format("{}_{}", x, y);
  tile->Get<Rect>()->pos = {kPitch * float(x) + kPadding, -(kPitch * float(y) + kPadding)};
  tile->Get<Rect>()->size = {kSide, kSide};
  const Ref<PZIcon> icon = At({x, y}) = tile->Add<PZIcon>();
  icon->x = x;
  icon->y = y;
  icon->SetNo();
}

void PZ::OnDrag() {
  if (startIcon && endIcon) Tint(startIcon, endIcon);
}

void PZ::OnPointerUp() {
  Log::Debug("OnPointerUp");
  Tint({}, {});
  if (!startIcon || !endIcon || std::abs(startIcon->x - endIcon->x) != 2) return;
  const int left = std::min(startIcon->x, endIcon->x);
  const int top = std::min(startIcon->y, endIcon->y);

  std::set<Cell> matched;
  if (std::abs(startIcon->y - endIcon->y) == 2) {
    Log::Debug(fmt::format("{} {} {}", startIcon->y, startIcon->x, matched.size()));
    for (int row = top; row < top + 3; ++row) LineCheck({left, row}, 0, matched);
    LineCheck({left, top}, 1, matched);
    LineCheck({left, top + 2}, -1, matched);
  } else {
    LineCheck({left, startIcon->y}, 0, matched);
  }
  for (Cell cell : matched) {
    At(cell)->Remove();
    createNewIcon(cell.first, cell.second);
  }
}

void PZIcon::SetNo() {
  no = Random::Int(1, 3);
  GetObject().GetBelow<Text>()->text = std::to_string(no);
}

void PZIcon::Remove() { Destroy(GetObject()); }

void PZIcon::OnCreate() {
  const Ref<PointerEvents> pointer = GetObject().GetOrAdd<PointerEvents>();
  pointer->down.Add({this, &PZIcon::OnDown});
  pointer->enter.Add({this, [this](const PointerEvent&) { PZ::endIcon = this; }});
  pointer->drag.Add({this, [](const PointerEvent&) { PZ::OnDrag(); }});
  pointer->up.Add({this, &PZIcon::OnUp});
}

void PZIcon::OnDown(const PointerEvent&) {
  PZ::startIcon = this;
  PZ::endIcon = this;
  status = STATUS::SELECTED;
}

void PZIcon::OnUp(const PointerEvent&) {
  status = STATUS::NONE;
  PZ::OnPointerUp();
  PZ::startIcon = {};
  PZ::endIcon = {};
}
}  // namespace PZ
