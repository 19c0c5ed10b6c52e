#include "ui/recycle_grid_layout_group.h"

#include <algorithm>
#include <cmath>

#include "app/task_manager.h"

REGISTER(ListItemContent, Component)
REGISTER(RecycleGridLayoutGroup, Component)

void ListItemContent::SetState(eState state) {
  state_ = hidden_ && state == eState::LoadCompleted ? eState::Ready : state;
}

void ListItemContent::Hide(bool hide) {
  hidden_ = hide;
  SetState(state_);
}

Ref<Rect> RecycleGridLayoutGroup::View() const {
  Ref<Object> parent = GetObject().Parent();
  return parent ? parent->Get<Rect>() : Ref<Rect>();
}

float RecycleGridLayoutGroup::ViewTop() const { return -Get<Rect>()->pos.y; }

float RecycleGridLayoutGroup::ViewBottom() const { return ViewTop() - View()->Size().y + padding.y; }

void RecycleGridLayoutGroup::OnStart() { TaskManager::StartCoroutine(InitScrollArea()); }

void RecycleGridLayoutGroup::OnEnable() { StartCleaningCoroutine(); }

void RecycleGridLayoutGroup::OnDisable() { StopCleaningCoroutine(); }

void RecycleGridLayoutGroup::StartCleaningCoroutine() {
  StopCleaningCoroutine();
  cleaning_ = Every(1, 1, {this, &RecycleGridLayoutGroup::OnCleaning});
}

void RecycleGridLayoutGroup::StopCleaningCoroutine() { cleaning_.Stop(); }

void RecycleGridLayoutGroup::SetLineCount(int columns) { lineCount = std::max(1, columns); }

float RecycleGridLayoutGroup::GetColsPosByIndex(int index) const {
  return padding.x + Pitch().x * float(index % lineCount);
}

float RecycleGridLayoutGroup::GetRowsPosByIndex(int index) const {
  return padding.y - Pitch().y * float(index / lineCount);
}

Task RecycleGridLayoutGroup::InitScrollArea() {
  ready_ = false;
  Begin(false);
  co_await NextFrame();
  Measure();
  ready_ = true;
  co_await NextFrame();
  OnMoveScrollEvent();
}

void RecycleGridLayoutGroup::ResetList() {
  Begin(true);
  Measure();
  ready_ = true;
  OnMoveScrollEvent();
}

void RecycleGridLayoutGroup::Begin(bool now) {
  if (!recycleBox_) {
    recycleBox_ = Object::Create("RecycleContent", GetObject().Parent());
    recycleBox_->Add<Rect>();
  }
  shown_.clear();
  parked_.clear();
  for (Ref<Object> place : {Ref<Object>(GetObject()), recycleBox_})
    for (auto& cell : place->Children()) now ? DestroyNow(cell) : Destroy(cell);
}

// After the view has moved its content. Its position alone would not tell of a window that has grown, nor of entries
// that have become few enough to fit.
void RecycleGridLayoutGroup::OnLateUpdate() {
  if (!ready_) return;
  if (View()->Size() != measuredView_)
    Measure();
  else if (ViewTop() != shownTop_)
    OnMoveScrollEvent();
}

void RecycleGridLayoutGroup::Measure() {
  measuredView_ = View()->Size();
  scale_ = 1;
  SetLineCount(int(std::floor(measuredView_.x / Pitch().x)));
  if (mostGrowth > 1) GrowFewCells();
  for (auto& [index, cell] : shown_) PlaceCell(*cell);
  CalcScrollArea();
}

void RecycleGridLayoutGroup::PlaceCell(ListItemContent& cell) {
  cell.GetObject().SetLocalScale({scale_, scale_, 1});
  cell.Get<Rect>()->pos = {GetColsPosByIndex(cell.index()), GetRowsPosByIndex(cell.index())};
}

void RecycleGridLayoutGroup::GrowFewCells() {
  constexpr float kWorthIt = 1.1f;  // a smaller gain would only change the columns
  const Vec2 room = View()->Size() - Vec2{padding.x, sizeOffestY};
  float best = kWorthIt;
  for (int columns = std::min(count_, lineCount); columns > 0; --columns) {
    const int rows = (count_ + columns - 1) / columns;
    const float scale = std::min({mostGrowth, (room.x / float(columns) - cellSpacing.x) / cellSize.x,
                                  (room.y / float(rows) - cellSpacing.y) / cellSize.y});
    if (scale <= best) continue;
    scale_ = best = scale;
    SetLineCount(columns);
  }
}

int RecycleGridLayoutGroup::listItemCount() const { return count_; }

void RecycleGridLayoutGroup::SetListItemCount(int count) {
  count_ = count;
  if (!ready_ || mostGrowth <= 1 || count == 0) return CalcScrollArea();
  Measure();
}

void RecycleGridLayoutGroup::CalcScrollArea() {
  SetLineCount(lineCount);
  const int rows = (count_ + lineCount - 1) / lineCount;
  Get<Rect>()->size = {0, sizeOffestY + Pitch().y * float(rows)};
  OnMoveScrollEvent();
}

void RecycleGridLayoutGroup::OnMoveScrollEvent() {
  shownTop_ = ViewTop();
  if (!ready_ || count_ == 0) return;
  HideObjectsOutsideView(ViewTop(), ViewBottom());
  ShowObjectsInsideView(ViewTop(), ViewBottom());
  if (spareRow) MakeSpareRow();
}

void RecycleGridLayoutGroup::UpdateListAll() {
  for (auto shown = shown_; auto& [index, cell] : shown) HideListItem(cell);
  if (ready_ && count_ != 0) ShowObjectsInsideView(ViewTop(), ViewBottom());
}

void RecycleGridLayoutGroup::HideObjectsOutsideView(float top, float bottom) {
  for (auto shown = shown_; auto& [index, cell] : shown) {
    const float y = cell->Get<Rect>()->pos.y;
    if (y < bottom || y - Pitch().y + padding.y > top) HideListItem(cell);
  }
}

void RecycleGridLayoutGroup::ShowObjectsInsideView(float top, float bottom) {
  const int first = lineCount * int(std::max(0.f, -top) / Pitch().y);
  for (int i = first; i < count_ && GetRowsPosByIndex(i) >= bottom; ++i) RecycleListItem(i);
}

Ref<ListItemContent> RecycleGridLayoutGroup::RecycleListItem(int index) {
  if (index < 0 || index >= count_) return {};
  if (const auto shown = shown_.find(index); shown != shown_.end()) return shown->second;
  Ref<ListItemContent> cell;
  // A cell that still waits for its picture is left alone: the picture would appear on another entry.
  auto free = std::find_if(parked_.begin(), parked_.end(),
                           [](auto& c) { return c && c->state_ == ListItemContent::eState::Ready; });
  if (free != parked_.end()) {
    cell = *free;
    parked_.erase(free);
    cell->GetObject().SetParent(GetObject(), Keep::Nothing);
    cell->GetObject().SetActive(true);
  } else {
    cell = MakeCell(GetObject());
  }
  shown_[index] = cell;
  cell->GetObject().name = std::to_string(index);
  cell->index_ = index;
  cell->Hide(false);
  cell->SetState(ListItemContent::eState::Loading);
  cell->Get<Rect>()->size = cellSize;
  PlaceCell(*cell);

  Callback<void()> done{cell, [cell] { cell->SetState(ListItemContent::eState::LoadCompleted); }};
  if (onVisibleListItem)
    onVisibleListItem(cell, done);
  else
    done();
  return cell;
}

Ref<ListItemContent> RecycleGridLayoutGroup::MakeCell(Ref<Object> parent) {
  Ref<Object> made = Copy(listItemPrefab, parent, Keep::Nothing);
  Anchors::Parse("top-left", made->GetOrAdd<Rect>()->at);
  made->SetActive(true);
  return made->GetOrAdd<ListItemContent>();
}

void RecycleGridLayoutGroup::MakeSpareRow() {
  const int mostInView = lineCount * (int(View()->Size().y / Pitch().y) + 2);
  while (int(shown_.size() + parked_.size()) < std::min(count_, mostInView)) {
    parked_.push_back(MakeCell(recycleBox_));
    parked_.back()->GetObject().SetActive(false);
  }
}

void RecycleGridLayoutGroup::HideListItem(Ref<ListItemContent> cell) {
  shown_.erase(cell->index_);
  parked_.push_back(cell);
  cell->GetObject().SetActive(false);
  cell->GetObject().SetParent(recycleBox_, Keep::Nothing);
  cell->Hide(true);
  onHideListItem(cell);
}

void RecycleGridLayoutGroup::DestroyListItem(Ref<ListItemContent> cell) {
  if (std::ssize(parked_) <= bufferLength * lineCount) return;
  std::erase_if(shown_, [&](auto& entry) { return entry.second == cell; });
  std::erase(parked_, cell);
  Destroy(cell->GetObject());
}

// A few spare cells at a time, so that no frame is late because of it.
void RecycleGridLayoutGroup::OnCleaning() {
  const std::size_t stock = std::size_t(bufferLength * lineCount);
  int budget = 8;
  for (std::size_t i = parked_.size(); i-- > 0 && parked_.size() > stock && budget > 0;) {
    if (!parked_[i] || parked_[i]->state_ != ListItemContent::eState::Ready) continue;
    DestroyListItem(parked_[i]);
    --budget;
  }
}
