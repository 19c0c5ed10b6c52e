// The pointer: reads the events of SDL, finds what lies under the finger and tells it in the order that screens rely
// on.
#include <SDL.h>
#include <algorithm>
#include <cmath>
#include <deque>
#include "engine/core/rest.h"
#include "engine/draw/scene_drawer.h"
#include "engine/motion.h"
#include "engine/ui/finger_scale.h"
#include "engine/ui/input.h"
#include "engine/ui/internal.h"
#include "engine/ui/typing.h"

namespace engine {
REGISTER(PointerEvents, Component)

bool PointerEvents::Takes(PointerKind k) const {
  const Event<void(const PointerEvent&)>* all[] = {&enter, &leave, &down, &up, &click, &potentialDrag, &drag, &endDrag};
  return !all[int(k)]->Empty();
}

void PointerEvents::Take(PointerKind k, const PointerEvent& e) {
  const Event<void(const PointerEvent&)>* all[] = {&enter, &leave, &down, &up, &click, &potentialDrag, &drag, &endDrag};
  (*all[int(k)])(e);
}

namespace {
// ---- what lies under a point ----------------------------------------------------------------------------------------
// The line of sight, in the units of one object.
struct Line {
  Vec3 from, along;
};

Line Inside(const Line& l, const Pose& p) {
  Vec3 from = l.from - p.position, along = l.along;
  if (p.rotation.x != 0 || p.rotation.y != 0 || p.rotation.z != 0) {
    const Quat back = p.rotation.Inverse();
    from = back(from);
    along = back(along);
  }
  return {Divide(from, p.scale), Divide(along, p.scale)};
}

bool Meets(const Line& l, const Frame2& f) {
  const Vec3 at = std::abs(l.along.z) < 1e-9f ? l.from : l.from + l.along * (-l.from.z / l.along.z);
  const float x = at.x + f.pivot.x * f.size.x, y = at.y + f.pivot.y * f.size.y;
  return x >= 0 && y >= 0 && x < f.size.x && y < f.size.y;
}

struct Found {
  Object* object;
  bool graphic;
};

// Whether what lies below an object can be touched here: not outside its clip or mask, not where a group lets touches
// through.
bool Open(const Object& o, const Line& l, const Frame2& frame) {
  for (auto* c : o.Components())
    if (c->Enabled()) switch (RoleOf(*c)) {
        case Role::Clip:
          if (!Meets(l, frame)) return false;
          break;
        case Role::Mask:
          if (Meets(l, frame) == static_cast<Mask*>(c)->hole) return false;
          break;
        case Role::Group:
          if (!static_cast<Group*>(c)->catches) return false;
          break;
        default: break;
      }
  return true;
}

// Letters, icons and the trimmings of windows.
bool IsOrnament(Graphic& graphic) {
  if (dynamic_cast<Text*>(&graphic)) return true;
  auto* image = dynamic_cast<Image*>(&graphic);
  if (!image || !image->picture) return false;
  const std::string& picture = image->picture->name;
  return picture.starts_with("icons/") || picture.starts_with("frames/");
}

PointerTaker* TakerOn(const Object& o, PointerKind k);

// An ornament takes touches only as a part of something that can be pressed, or where it is dragged itself.
bool Catches(Graphic& graphic) {
  if (!graphic.catches || !IsOrnament(graphic)) return graphic.catches;
  if (TakerOn(graphic.GetObject(), PointerKind::drag)) return true;
  for (const Object* o = &graphic.GetObject(); o; o = UiTree::ParentOf(*o))
    if (TakerOn(*o, PointerKind::click) || TakerOn(*o, PointerKind::down)) return true;
  return false;
}

void Search(Object& o, const Line& above, const Frame2& aboveFrame, std::vector<Found>& found);

void SearchFrom(Object& o, const Line& line, const Frame2& frame, std::vector<Found>& found) {
  bool catches = false, clear = false;
  for (auto* c : o.Components())
    if (c->Enabled()) {
      const Role role = RoleOf(*c);
      if (role == Role::Graphic)
        catches = catches || (Meets(line, frame) && Catches(*static_cast<Graphic*>(c)));
      else if (role == Role::Group)
        clear |= !static_cast<Group*>(c)->catches;
    }
  if (clear) return;
  if (catches) found.push_back({&o, true});
  if (UiTree::ChildrenOf(o).empty() || !Open(o, line, frame)) return;
  for (auto* child : UiTree::ChildrenOf(o)) Search(*child, line, frame, found);
}

void Search(Object& o, const Line& above, const Frame2& aboveFrame, std::vector<Found>& found) {
  if (!UiTree::Shown(o)) return;
  // With ownOrder it comes by itself.
  if (auto* c = UiTree::CanvasOn(o); c && c->Enabled() && (c->ownOrder || !c->touch)) return;
  auto* rect = UiTree::RectOf(o);
  SearchFrom(o, Inside(above, UiTree::PoseOf(o, rect, aboveFrame)),
             rect ? UiTree::FrameOf(*rect, aboveFrame) : Frame2(), found);
}

void SearchCanvas(Canvas& canvas, Vec2 at, std::vector<Found>& found) {
  if (!canvas.touch) return;
  Object& o = canvas.GetObject();
  auto* root = UiTree::RootCanvas(o);
  const Ref<Camera> camera = root ? root->camera : canvas.camera;
  Line sight{{at.x, at.y, 0}, {0, 0, 1}};
  if (camera) {
    sight.from = camera->ToWorld({at.x, at.y, 1});
    sight.along = camera->ToWorld({at.x, at.y, 2}) - sight.from;
  }
  if (root != &canvas)  // clips and masks around a canvas with its own order hold for it too
    for (auto* above = UiTree::ParentOf(o); above; above = UiTree::ParentOf(*above))
      if (!Open(*above, Inside(sight, above->World()), UiTree::FrameOn(*above))) return;
  SearchFrom(o, Inside(sight, o.World()), UiTree::FrameOn(o), found);
}

bool Below(const Object* o, const Object* top) {
  for (; o; o = UiTree::ParentOf(*o))
    if (o == top) return true;
  return false;
}

// Back to front. Colliders on the floor take their place among the canvases from the renderers below them: the front
// one counts. Those that draw nothing lie behind everything that their camera shows.
std::vector<Found> TargetsAt(Vec2 at) {
  const auto order = DrawingOrder();

  struct Collider {
    Object* object;
    std::size_t place;
  };

  std::vector<Collider> colliders;
  for (auto& camera : CamerasInOrder()) {
    if (std::abs(camera->GetObject().World().rotation({0, 0, 1}).y) < .01f) continue;  // sees no floor
    auto hits = Floor::Under(camera->ToFloor(at), camera->layers);
    std::size_t first = 0;
    while (first < order.size() && order[first].camera != camera) ++first;
    for (auto hit = hits.rbegin(); hit != hits.rend(); ++hit) {
      Object* o = hit->object.Get();
      if (!o || std::any_of(colliders.begin(), colliders.end(), [o](auto& c) { return c.object == o; })) continue;
      std::size_t place = first;
      for (std::size_t i = order.size(); i-- > first;)
        if (order[i].camera == camera && order[i].renderer && Below(&order[i].renderer->GetObject(), o)) {
          place = i;
          break;
        }
      colliders.push_back({o, place});
    }
  }
  std::stable_sort(colliders.begin(), colliders.end(), [](auto& a, auto& b) { return a.place < b.place; });
  std::vector<Found> found;
  auto next = colliders.begin();
  for (std::size_t i = 0; i < order.size(); ++i) {
    for (; next != colliders.end() && next->place <= i; ++next) found.push_back({next->object, false});
    if (order[i].canvas) SearchCanvas(*order[i].canvas, at, found);
  }
  for (; next != colliders.end(); ++next) found.push_back({next->object, false});
  return found;
}

// ---- who gets an event ----------------------------------------------------------------------------------------------
PointerTaker* TakerOn(const Object& o, PointerKind k) {
  for (auto* c : o.Components())
    if (c->Running())
      if (auto* t = dynamic_cast<PointerTaker*>(c); t && t->Takes(k)) return t;
  return nullptr;
}

// Below a group that is not interactive.
bool Rests(const Object& o) {
  for (auto* c : o.Components())
    if (c->Enabled() && RoleOf(*c) == Role::Group && !static_cast<Group*>(c)->interactive) return true;
  return false;
}

// The first object from here upwards that takes one of the kinds. A group that is not interactive swallows presses on
// what lies below it; a list around it can still be dragged.
Ref<Object> TakerFrom(Object* o, std::initializer_list<PointerKind> kinds) {
  const bool press = *kinds.begin() <= PointerKind::click;
  Object* taker = nullptr;
  for (; o; o = UiTree::ParentOf(*o)) {
    if (!taker)
      for (auto k : kinds)
        if (TakerOn(*o, k)) {
          taker = o;
          break;
        }
    if (Rests(*o)) {
      if (press) return {};
      taker = nullptr;
    }
  }
  return taker;
}

struct Finger {
  Vec2 at, last, pressedAt;
  bool known = false;  // it has been somewhere
  bool down = false, pressed = false, released = false, dragging = false;
  bool lost = false;        // the window was left while it was down: nobody has told where it was lifted
  bool keepsPress = false;  // SDL believes that it is still down, and will not tell of the next press
  // A real finger, not the mouse; the first one counts.
  bool touch = false, touching = false;
  SDL_FingerID first = 0;
  // The front hit; who got the press, would get the click, gets the drag.
  Ref<Object> pressedOn, presser, clicker, dragger, selected;
  std::vector<Ref<Object>> under;  // has been entered, innermost first
};

Lasting<Finger> finger;
constexpr float dragDistance = 10;  // times FingerScale

void SendTo(Ref<Object> to, PointerKind k, Vec2 delta = {}) {
  if (to) Pointer::Send(to, k, {finger->at, delta, finger->pressedAt, finger->pressedOn});
}

Object* Front(Vec2 at) {
  auto found = TargetsAt(at);
  return found.empty() ? nullptr : found.back().object;
}

// Leave what is no longer under the pointer, innermost first; enter the rest, outermost first.
void Hover(Object* front) {
  std::vector<Ref<Object>> now;
  for (Object* o = front; o; o = UiTree::ParentOf(*o)) now.push_back(o);
  const auto before = std::exchange(finger->under, now);
  auto has = [](const std::vector<Ref<Object>>& v, const Ref<Object>& o) {
    return std::find(v.begin(), v.end(), o) != v.end();
  };
  for (auto& o : before)
    if (o && !has(now, o)) SendTo(o, PointerKind::leave);
  for (auto o = now.rbegin(); o != now.rend(); ++o)
    if (*o && !has(before, *o)) SendTo(*o, PointerKind::enter);
}

void Move(Vec2 to) {
  auto& f = *finger;
  const Vec2 step = to - f.at;
  f.at = to;
  f.known = true;
  if (!f.down || !f.dragger) return;
  if (!f.dragging) {
    if (Distance(to, f.pressedAt) < dragDistance * FingerScale()) return;
    f.dragging = true;
    if (f.presser != f.dragger) {  // a list takes the finger from its buttons
      SendTo(f.presser, PointerKind::up);
      f.presser = f.clicker = nullptr;
    }
  }
  if (step != Vec2()) SendTo(f.dragger, PointerKind::drag, step);
}

void Press(Vec2 at) {
  auto& f = *finger;
  f.at = f.pressedAt = at;
  f.known = true;
  f.down = f.pressed = true;
  f.dragging = false;
  Object* front = Front(at);
  f.pressedOn = front;
  Hover(front);
  f.presser = TakerFrom(front, {PointerKind::down, PointerKind::click});
  f.clicker = TakerFrom(front, {PointerKind::click});
  f.dragger = TakerFrom(front, {PointerKind::potentialDrag, PointerKind::drag, PointerKind::endDrag});
  f.selected = f.presser;
  Typing::Touched(f.presser);
  SendTo(f.presser, PointerKind::down);
  SendTo(f.dragger, PointerKind::potentialDrag);
}

void Release(Vec2 at, bool clicks = true) {
  auto& f = *finger;
  if (!f.down) return;
  Move(at);
  f.down = false;
  f.released = true;
  const auto presser = f.presser, clicker = f.clicker, dragger = f.dragger;
  const bool dragged = f.dragging;
  SendTo(presser, PointerKind::up);
  if (clicks && clicker && clicker == TakerFrom(Front(at), {PointerKind::click})) SendTo(clicker, PointerKind::click);
  if (dragged) SendTo(dragger, PointerKind::endDrag);
  f.presser = f.clicker = f.dragger = nullptr;
  f.dragging = false;
  if (f.touch) Hover(nullptr);  // a finger that was lifted is nowhere
}

// ---- events ---------------------------------------------------------------------------------------------------------
struct Input {
  enum Kind { move, press, release } kind;

  Vec2 at;
  bool touch;
};

Lasting<std::deque<Input>> waiting;
Lasting<std::vector<int>> keys;
Lasting<float> notches;

void Read(const SDL_Event& e) {
  auto& f = *finger;
  auto mouse = [](Input::Kind kind, int x, int y) {
    if (!Loop::Resting()) waiting->push_back({kind, Screen::FromWindow({float(x), float(y)}), false});
  };
  auto touch = [&e](Input::Kind kind) {
    if (Loop::Resting()) return;
    Vec2i window = Screen::Size();
    if (SDL_Window* touched = SDL_GetWindowFromID(e.tfinger.windowID)) SDL_GetWindowSize(touched, &window.x, &window.y);
    waiting->push_back(
        {kind, Screen::FromWindow({e.tfinger.x * float(window.x), e.tfinger.y * float(window.y)}), true});
  };
  // Where no window manager gives the focus back to a window that is clicked, the game would rest for ever.
  const bool presses = e.type == SDL_MOUSEBUTTONDOWN || e.type == SDL_FINGERDOWN;
  if (presses && Loop::Resting()) SDL_SetWindowInputFocus(Screen::Window());
  switch (e.type) {
    case SDL_MOUSEMOTION:
      if (e.motion.which != SDL_TOUCH_MOUSEID) mouse(Input::move, e.motion.x, e.motion.y);
      return;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP: {
      if (e.button.which == SDL_TOUCH_MOUSEID || e.button.button != SDL_BUTTON_LEFT) return;
      const bool isPress = e.type == SDL_MOUSEBUTTONDOWN;
      if (std::exchange(f.keepsPress, false) && !isPress) mouse(Input::press, e.button.x, e.button.y);
      mouse(isPress ? Input::press : Input::release, e.button.x, e.button.y);
      return;
    }
    case SDL_FINGERDOWN:
      if (!f.touching) {
        f.touching = true;
        f.first = e.tfinger.fingerId;
        touch(Input::press);
      }
      return;
    case SDL_FINGERMOTION:
      if (f.touching && e.tfinger.fingerId == f.first) touch(Input::move);
      return;
    case SDL_FINGERUP:
      if (f.touching && e.tfinger.fingerId == f.first) {
        f.touching = false;
        touch(Input::release);
      }
      return;
    case SDL_KEYDOWN:
      if (!Typing::OnKey(e.key) && !e.key.repeat) keys->push_back(e.key.keysym.sym);
      return;
    case SDL_TEXTINPUT: Typing::OnText(e.text.text); return;
    case SDL_TEXTEDITING: Typing::OnHalfTyped(e.edit.text, e.edit.start, e.edit.length); return;
    case SDL_MOUSEWHEEL: *notches += float(e.wheel.y ? e.wheel.y : -e.wheel.x); return;
    case SDL_KEYUP: return;
    default: Screen::OnEvent(e);
  }
}

bool IsDown(Uint32 buttons) { return buttons & SDL_BUTTON_LMASK; }

void Poll() {
  auto& f = *finger;
  f.pressed = f.released = false;
  f.last = f.at;
  keys->clear();
  *notches = 0;
  if (SDL_WasInit(SDL_INIT_EVENTS))
    for (SDL_Event e; SDL_PollEvent(&e);) Read(e);
  if (Loop::Resting()) {
    f.lost = f.down;
    waiting->clear();
    *notches = 0;
    return;
  }
  if (std::exchange(f.lost, false)) {
    Release(f.at, /*clicks=*/false);
    f.keepsPress = IsDown(SDL_GetMouseState(nullptr, nullptr)) && !IsDown(SDL_GetGlobalMouseState(nullptr, nullptr));
  }
  const bool any = !waiting->empty();
  // A tap shorter than a frame is told over two.
  for (bool pressed = false; !waiting->empty();) {
    const Input i = waiting->front();
    if ((i.kind == Input::release && pressed) || (i.kind == Input::press && f.released)) break;
    waiting->pop_front();
    f.touch = i.touch;
    if (i.kind == Input::press) {
      if (!f.known) f.last = i.at;
      pressed = true;
      Press(i.at);
    } else if (i.kind == Input::release)
      Release(i.at);
    else {
      if (!f.known) f.last = i.at;
      Move(i.at);
    }
  }
  if (f.known && (any || !f.touch) && !(f.touch && !f.down)) Hover(Front(f.at));
}

const Loop::Hook poll(Phase::Input, &Poll);

// A click into the window that had no focus.
const bool wakes = (Loop::WakeWhen([] {
  if (!SDL_WasInit(SDL_INIT_EVENTS)) return false;
  SDL_PumpEvents();
  return SDL_HasEvents(SDL_FIRSTEVENT, SDL_LASTEVENT) == SDL_TRUE;
}),
                    true);
}  // namespace

float FingerScale() {
  const Vec2 screen = Screen::Size();
  return std::max(1.f, std::min(screen.x / 1280, screen.y / 720));
}

void PressIfReached(Button& button) {
  const Ref<Rect> rect = button.Get<Rect>();
  if (!rect) return;
  const auto [low, high] = OnScreen(*rect);
  const Ref<Object> reached = TakerFrom(Front((low + high) * .5f), {PointerKind::click});
  if (reached == &button.GetObject()) Pointer::Send(reached, PointerKind::click, {});
}

float Wheel::Turned() { return *notches; }

bool Keys::Pressed(int key) { return std::find(keys->begin(), keys->end(), key) != keys->end(); }

namespace Pointer {
Vec2 Position() { return finger->at; }

Vec2 Delta() { return finger->at - finger->last; }

bool Pressed() { return finger->pressed; }

bool Held() { return finger->down; }

bool Released() { return finger->released; }

std::vector<Hit> Hits(Vec2 at) {
  std::vector<Hit> hits;
  auto found = TargetsAt(at);
  for (auto t = found.rbegin(); t != found.rend(); ++t) hits.push_back({t->object, t->object->layer});
  return hits;
}

bool OverUi() {
  auto found = TargetsAt(finger->at);
  return !found.empty() && found.back().graphic;
}

Ref<Object> Selected() { return finger->selected; }

void Send(Ref<Object> to, PointerKind k, const PointerEvent& e) {
  if (!to) return;
  std::vector<Ref<Component>> all;
  for (auto* c : to->Components())
    if (c->Running()) all.push_back(c);
  for (auto& c : all) {  // an earlier one may have destroyed a later one
    auto* taker = c ? dynamic_cast<PointerTaker*>(c.Get()) : nullptr;
    if (taker && taker->Takes(k)) try {
        taker->Take(k, e);
      } catch (...) {
        ReportException("a pointer event");
      }
  }
}
}  // namespace Pointer
}  // namespace engine
