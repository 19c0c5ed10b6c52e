#include "ui/infinite_scroll.h"

#include <algorithm>
#include <cmath>

REGISTER(IScrollNode, Component)
REGISTER(IInfiniteScrollSetup, Component)
REGISTER(InfiniteScroll, Component)
REGISTER(LayoutScroll, InfiniteScroll)
REGISTER(BaseItemControllerInfinite, IInfiniteScrollSetup)
REGISTER(BaseItemControllerLimited, IInfiniteScrollSetup)
REGISTER(BaseScrollControllerInfinite, IInfiniteScrollSetup)
REGISTER(BaseScrollControllerLayout, BaseScrollControllerInfinite)

namespace {
// Components beside the scroll that want to hear of its copies.
std::vector<IInfiniteScrollSetup*> Controllers(Object& object) {
  std::vector<IInfiniteScrollSetup*> found;
  for (Component* c : object.Components())
    if (auto* controller = dynamic_cast<IInfiniteScrollSetup*>(c)) found.push_back(controller);
  return found;
}

// Shows the copy when its entry exists.
bool ShowIfWithin(int index, int count, Ref<Object> item) {
  item->SetActive(index >= 0 && index < count);
  return item->Active();
}
}  // namespace

// ---- the copies -----------------------------------------------------------------------------------------------------
Ref<ScrollView> InfiniteScroll::View() {
  if (!scrollRect) scrollRect = GetObject().GetAbove<ScrollView>();
  return scrollRect;
}

float InfiniteScroll::anchoredPosition() const {
  const Vec2 pos = Get<Rect>()->pos;
  return direction == Direction::Horizontal ? pos.x : -pos.y;
}

float InfiniteScroll::itemScale() const {
  if (!itemPrototype) return -1;
  return direction == Direction::Horizontal ? itemPrototype->size.x : itemPrototype->size.y;
}

void InfiniteScroll::OnStart() {
  if (itemList.empty()) {  // a controller may have filled it already
    Take();
    ModifyInstantateItemCount(instantateItemCount);
  }
}

void InfiniteScroll::Take() {
  if (Ref<ScrollView> view = View()) {
    view->horizontal = direction == Direction::Horizontal;
    view->vertical = direction == Direction::Vertical;
    view->content = Get<Rect>();
  }
  if (itemPrototype) itemPrototype->GetObject().SetActive(false);
}

void InfiniteScroll::InitScroll() {
  if (!View()) return;
  Ref<Rect> own = Get<Rect>();
  own->pos = {own->pos.x, 0};
  diffPreFramePosition = 0;
  currentItemNo = 0;
  Take();
  ModifyInstantateItemCount(instantateItemCount);
}

void InfiniteScroll::SetInstantateItemCount(int count) {
  if (count == instantateItemCount) return;
  instantateItemCount = count;
  if (!itemList.empty()) InitScroll();
}

void InfiniteScroll::ModifyInstantateItemCount(int count) {
  for (auto& old : itemList) Destroy(old);
  itemList.clear();
  instantateItemCount = count;
  const auto controllers = Controllers(GetObject());
  for (int i = 0; i < count; ++i) {
    Ref<Object> item = Copy(itemPrototype->GetObject(), GetObject(), Keep::Local);
    item->name = std::to_string(i);
    PlaceItem(item, i);
    itemList.push_back(item);
    item->SetActive(true);
    for (auto* controller : controllers) controller->OnUpdateItem(i, item);
  }
  if (Ref<ScrollView> view = View()) {  // too few copies to fill the view need no scrolling
    const Vec2 window = view->Get<Rect>()->Size(), item = itemPrototype->size;
    view->horizontal = direction == Direction::Horizontal && float(count) >= std::ceil(window.x / item.x);
    view->vertical = direction == Direction::Vertical && float(count) >= std::ceil(window.y / item.y);
  }
  for (auto* controller : controllers) controller->OnPostSetupItems();
}

void InfiniteScroll::PlaceItem(Ref<Object> item, int index) {
  const float along = itemScale() * float(index);
  item->Get<Rect>()->pos = direction == Direction::Horizontal ? Vec2{along, 0} : Vec2{0, -along};
}

Ref<Object> InfiniteScroll::MoveFirstToEnd() {
  std::rotate(itemList.begin(), itemList.begin() + 1, itemList.end());
  return itemList.back();
}

Ref<Object> InfiniteScroll::MoveLastToFront() {
  std::rotate(itemList.begin(), itemList.end() - 1, itemList.end());
  return itemList.front();
}

void InfiniteScroll::OnUpdate() {
  if (!itemList.empty() && itemScale() > 0) Recycle();
}

void InfiniteScroll::Recycle() {
  while (anchoredPosition() - diffPreFramePosition < -2 * itemScale()) {
    diffPreFramePosition -= itemScale();
    Ref<Object> item = MoveFirstToEnd();
    const int entry = currentItemNo + instantateItemCount;
    PlaceItem(item, entry);
    onUpdateItem(entry, item);
    ++currentItemNo;
  }
  while (anchoredPosition() - diffPreFramePosition > 0) {
    diffPreFramePosition += itemScale();
    Ref<Object> item = MoveLastToFront();
    --currentItemNo;
    PlaceItem(item, currentItemNo);
    onUpdateItem(currentItemNo, item);
  }
}

// ---- with a column --------------------------------------------------------------------------------------------------
float LayoutScroll::itemScale() const {
  if (!itemPrototype || direction == Direction::Horizontal) return InfiniteScroll::itemScale();
  Ref<Column> column = Get<Column>();
  return itemPrototype->size.y + (column ? column->gap.y : 0);
}

void LayoutScroll::Take() {
  InfiniteScroll::Take();
  if (!itemList.empty())
    PaddingTopReset();  // else what has been scrolled away would stay above the list
  else if (Ref<Column> column = Get<Column>())
    verticalTop = int(column->pad.top);
}

void LayoutScroll::PaddingTopReset() {
  if (Ref<Column> column = Get<Column>()) column->pad.top = float(verticalTop);
}

void LayoutScroll::SetPaddingTop() {
  if (Ref<Column> column = Get<Column>()) column->pad.top = float(verticalTop + int(-diffPreFramePosition));
}

void LayoutScroll::PlaceItem(Ref<Object> item, int index) {
  Ref<Rect> rect = item->Get<Rect>();
  const float along = itemScale() * float(index) + float(verticalTop);
  if (direction == Direction::Horizontal)
    rect->pos.x = along;
  else
    rect->pos.y = -along;
}

float LayoutScroll::anchoredPosition() const {
  return std::min(0.f, std::nearbyint(InfiniteScroll::anchoredPosition()));
}

void LayoutScroll::Recycle() {
  InfiniteScroll::Recycle();
  SetPaddingTop();
}

// ---- controllers ----------------------------------------------------------------------------------------------------
void BaseItemControllerInfinite::SetAction(Callback<void(int, Ref<Object>)> act) { action = act; }

// However often the list is set up anew; other listeners stay.
static void ListenOnce(InfiniteScroll& scroll, const Callback<void(int, Ref<Object>)>& listener) {
  scroll.onUpdateItem.Remove(listener);
  scroll.onUpdateItem.Add(listener);
}

void BaseItemControllerInfinite::OnPostSetupItems() {
  Ref<InfiniteScroll> scroll = Get<InfiniteScroll>();
  ListenOnce(*scroll, {this, &BaseItemControllerInfinite::OnUpdateItem});
  if (Ref<ScrollView> view = scroll->View()) view->movement = ScrollView::Movement::free;
}

void BaseItemControllerInfinite::OnUpdateItem(int index, Ref<Object> item) { action(index, item); }

void BaseItemControllerLimited::SetAction(Callback<void(int, Ref<Object>)> act) { action = act; }

void BaseItemControllerLimited::SetMaxColumn(int count) { max = count; }

void BaseItemControllerLimited::ResetItem() { Get<InfiniteScroll>()->InitScroll(); }

void BaseItemControllerLimited::OnPostSetupItems() {
  Ref<InfiniteScroll> scroll = Get<InfiniteScroll>();
  ListenOnce(*scroll, {this, &BaseItemControllerLimited::OnUpdateItem});
  if (Ref<ScrollView> view = scroll->View()) view->movement = ScrollView::Movement::elastic;
  Get<Rect>()->size.y = scroll->itemScale() * float(max);
}

void BaseItemControllerLimited::OnUpdateItem(int index, Ref<Object> item) {
  if (ShowIfWithin(index, max, item)) action(index, item);
}

void BaseScrollControllerInfinite::SetMaxCount(int count) { maxCount = count; }

void BaseScrollControllerInfinite::SetIndex(float start) { index = start; }

void BaseScrollControllerInfinite::SetScrollSize() { Get<InfiniteScroll>()->InitScroll(); }

void BaseScrollControllerInfinite::OnPostSetupItems() {
  Ref<InfiniteScroll> scroll = Get<InfiniteScroll>();
  ListenOnce(*scroll, {this, &BaseScrollControllerInfinite::OnUpdateItem});
  Resize(scroll);
}

void BaseScrollControllerInfinite::Resize(Ref<InfiniteScroll> scroll) {
  Ref<ScrollView> view = scroll->View();
  if (!view) return;
  view->movement = ScrollView::Movement::elastic;
  Ref<Rect> content = Get<Rect>();
  content->size.y = scroll->itemScale() * float(maxCount) - float(scroll->Bottom);
  view->SetPosition({0, 1});
  content->pos.y += index * scroll->itemPrototype->size.y;
}

void BaseScrollControllerInfinite::OnUpdateItem(int entry, Ref<Object> item) {
  if (!ShowIfWithin(entry, maxCount, item)) return;
  if (Ref<IScrollNode> node = item->GetBelow<IScrollNode>()) node->UpdateItem(entry);
}

void BaseScrollControllerLayout::SetMaxCount(int count) {
  followsView = false;
  maxCount = count;
  SetInstantateItemCount(count);
}

void BaseScrollControllerLayout::SetInstantateItemCount(int count) { Get<LayoutScroll>()->instantateItemCount = count; }

int BaseScrollControllerLayout::CopiesForView() {
  constexpr int kSpare = 4;  // half-hidden ones at both ends, and those that wait to be moved
  Ref<LayoutScroll> scroll = Get<LayoutScroll>();
  return std::min(maxCount, int(scroll->View()->Get<Rect>()->Size().y / scroll->itemScale()) + kSpare);
}

void BaseScrollControllerLayout::Fill(int count) {
  SetMaxCount(count);
  SetInstantateItemCount(CopiesForView());
  SetScrollSize();
  followsView = true;
}

void BaseScrollControllerLayout::OnUpdate() {
  if (!followsView || CopiesForView() <= Get<LayoutScroll>()->instantateItemCount) return;
  Ref<Rect> content = Get<Rect>();
  const float scrolled = content->pos.y;
  SetInstantateItemCount(CopiesForView());
  SetScrollSize();
  content->pos.y = scrolled;
}

void BaseScrollControllerLayout::SetEnable(bool on) { Get<LayoutScroll>()->SetEnabled(on); }

void BaseScrollControllerLayout::SetScrollSize() {
  Get<LayoutScroll>()->PaddingTopReset();
  Get<LayoutScroll>()->InitScroll();
}

void BaseScrollControllerLayout::OnPostSetupItems() {
  Ref<LayoutScroll> scroll = Get<LayoutScroll>();
  scroll->PaddingTopReset();
  ListenOnce(*scroll, {this, &BaseScrollControllerInfinite::OnUpdateItem});
  Ref<Column> column = Get<Column>();
  Get<Rect>()->size = {0, scroll->itemScale() * float(maxCount) + (column ? column->pad.top + column->pad.bottom : 0)};
  if (Ref<ScrollView> view = scroll->View()) {
    view->movement = ScrollView::Movement::elastic;
    view->SetPosition({0, maxCount > 1 ? 1 - index / float(maxCount - 1) : 1});
  }
}
