// A field that shows one of several options; a tap opens the list of them above everything.
#include <algorithm>
#include "engine/ui/internal.h"

namespace engine {
REGISTER(DropDown, Component)

namespace {
constexpr int aboveAll = 65;                  // order of its canvas: over popups, loading screens and toasts
constexpr float rowHeight = 56, longest = 7;  // rows shown at once
}  // namespace

std::string DropDown::Selected() const {
  return value >= 0 && value < int(options.size()) ? options[std::size_t(value)] : std::string();
}

void DropDown::Refresh() {
  if (!options.empty()) value = std::clamp(value, 0, int(options.size()) - 1);
  if (auto shown = GetObject().GetBelow<Text>(WithHidden)) shown->text = Selected();
  last_ = value;
}

void DropDown::OnCreate() { Refresh(); }

void DropDown::OnLateUpdate() {
  if (value == last_) return;
  Refresh();
  changed(value);
}

void DropDown::OnDisable() { Close(); }

bool DropDown::Takes(PointerKind k) const { return k == PointerKind::click; }

void DropDown::Take(PointerKind, const PointerEvent&) {
  if (list_)
    Close();
  else
    Open();
}

void DropDown::Choose(int option) {
  value = option;
  Close();
  OnLateUpdate();
}

void DropDown::Close() {
  if (list_) Destroy(list_);
  list_ = nullptr;
}

void DropDown::Open() {
  auto own = Get<Rect>();
  if (options.empty() || !own) return;
  list_ = Copy(Templates::Get("ui/Options"));
  if (!list_) return;
  auto canvas = list_->Get<Canvas>();
  canvas->order = aboveAll;
  auto root = UiTree::RootCanvas(GetObject());
  // As large as the screen around the field.
  if (auto scaler = root ? root->Get<CanvasScaler>() : Ref<CanvasScaler>()) {
    auto same = list_->GetOrAdd<CanvasScaler>();
    same->reference = scaler->reference;
    same->match = scaler->match;
  }
  auto outside = list_->Get<Button>("Outside");
  if (outside) outside->clicked.Add({this, &DropDown::Close});

  // Below the field, or above it where there is more room.
  auto screen = list_->Get<Rect>(), sheet = list_->Get<Rect>("List");
  const Corner2 field = OnScreen(*own);
  const Vec2 low = screen->ToLocal(field.low), high = screen->ToLocal(field.high), view = screen->Size();
  const float below = low.y + view.y / 2, above = view.y / 2 - high.y;
  const float wanted = std::min(longest, float(options.size())) * rowHeight + 28;
  const bool down = below >= std::min(wanted, above);
  const float height = std::min(wanted, (down ? below : above) - 20);
  sheet->at = {{.5f, .5f}, {.5f, .5f}, {0, down ? 1.f : 0.f}};
  sheet->size = {std::max(180.f, high.x - low.x), height};
  sheet->pos = {low.x, down ? low.y - 4 : high.y + 4};

  auto rows = list_->Child("List/View/Content"), row = list_->Child("Patterns/Row");
  for (int i = 0; i < int(options.size()); ++i) {
    auto o = Copy(row, rows);
    o->Get<Text>("Text")->text = options[std::size_t(i)];
    if (auto mark = o->Child("Mark")) mark->SetActive(i == value);
    o->Get<Button>()->clicked.Add({this, [this, i] { Choose(i); }});
  }
  sheet->LayoutNow();
  if (auto rolls = list_->Get<ScrollView>("List"); rolls && options.size() > 1)
    rolls->SetPosition({0, 1 - float(value) / float(options.size() - 1)});
}
}  // namespace engine
