#include "engine/ui/internal.h"

namespace engine {
REGISTER(Button, Component)
REGISTER(Toggle, Component)
REGISTER(Slider, Component)
REGISTER(ScrollBar, Component)
REGISTER(ScrollView, Component)
REGISTER(DropDown, Component)
REGISTER(InputField, Component)
REGISTER(PointerEvents, Component)
Vec2 ScrollView::Position() const { return {0, 1}; }
void ScrollView::SetPosition(Vec2) {}
void ScrollView::Stop() { velocity = {}; }
void ScrollView::Follow() {}
void DropDown::Refresh() {}
std::string DropDown::Selected() const { return value >= 0 && value < int(options.size()) ? options[std::size_t(value)] : std::string(); }
void InputField::Refresh() {}
namespace Pointer {
Vec2 Position() { return {}; }
Vec2 Delta() { return {}; }
bool Pressed() { return false; }
bool Held() { return false; }
bool Released() { return false; }
std::vector<Hit> Hits(Vec2) { return {}; }
bool OverUi() { return false; }
Ref<Object> Selected() { return {}; }
void Send(Ref<Object>, PointerKind, const PointerEvent&) {}
}
}  // namespace engine
