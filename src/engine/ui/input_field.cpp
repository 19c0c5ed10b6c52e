// A field that players type into. SDL hands over finished characters and, while an input method is open, the half-typed
// ones: these are shown underlined at the caret and belong to `text` only when they are finished.
#include <SDL.h>
#include <algorithm>
#include "engine/data.h"
#include "engine/draw/text_layout.h"
#include "engine/ui/input.h"
#include "engine/ui/internal.h"
#include "engine/ui/typing.h"

namespace engine {
REGISTER(InputField, Component)

static Ref<InputField> edited;    // the one that gets the keys
static bool allSelected = false;  // of that one: the next key replaces its text

constexpr int kLongest = 1000;  // UTF-16 units, in fields without a limit of their own: somebody may paste a whole book

// The caret, and the line below half-typed text.
class InputCaret : public Graphic {
 public:
  FIELDS()
  Ref<InputField> field;

 protected:
  void Draw(Painter&, const Box&) override;

 private:
  // Where each character of the text stands.
  const TextLayout& LayoutOf(const Text&, float width);

  std::string text_;  // of the layout
  float width_ = 0;
  TextLayout layout_;
};
REGISTER(InputCaret, Graphic)

// Beside a field: where the enter key leads. To the next field, as the tab key does, or it presses a button that a tap
// would reach.
class EnterKey : public Component {
 public:
  FIELDS(target)
  Ref<Rect> target;

  Ref<InputField> NextField() const { return target ? target->Get<InputField>() : Ref<InputField>(); }

  void Follow() const {
    if (!target) return;
    if (const Ref<InputField> next = NextField()) return next->Edit();
    if (const Ref<Button> button = target->Get<Button>()) PressIfReached(*button);
  }
};
REGISTER(EnterKey, Component)

namespace {
int CharacterStart(const std::string& s, int at) {
  while (at > 0 && at < int(s.size()) && (s[std::size_t(at)] & 0xc0) == 0x80) --at;
  return at;
}

int LastStart(const std::string& s, int at) { return at <= 0 ? 0 : CharacterStart(s, at - 1); }

int NextStart(const std::string& s, int at) {
  if (at < int(s.size())) ++at;
  while (at < int(s.size()) && (s[std::size_t(at)] & 0xc0) == 0x80) ++at;
  return at;
}

char32_t Decode(std::string_view s) {
  const auto b = [&](std::size_t i) { return char32_t(static_cast<unsigned char>(s[i])); };
  switch (s.size()) {
    case 1: return b(0);
    case 2: return (b(0) & 0x1f) << 6 | (b(1) & 0x3f);
    case 3: return (b(0) & 0xf) << 12 | (b(1) & 0x3f) << 6 | (b(2) & 0x3f);
    case 4: return (b(0) & 7) << 18 | (b(1) & 0x3f) << 12 | (b(2) & 0x3f) << 6 | (b(3) & 0x3f);
    default: return 0;
  }
}

std::string Encode(char32_t c) {
  auto tail = [&](int shift) { return char(0x80 | ((c >> shift) & 0x3f)); };
  if (c < 0x80) return {char(c)};
  if (c < 0x800) return {char(0xc0 | c >> 6), tail(0)};
  if (c < 0x10000) return {char(0xe0 | c >> 12), tail(6), tail(0)};
  return {char(0xf0 | c >> 18), tail(12), tail(6), tail(0)};
}

bool HasKeyboard() { return SDL_WasInit(SDL_INIT_VIDEO) != 0; }
}  // namespace

// ---- what it shows --------------------------------------------------------------------------------------------------
std::string InputField::Shown(const std::string& s) const {
  if (!masked) return s;
  std::string dots;
  for (int i = 0; i < int(s.size()); i = NextStart(s, i)) dots += "●";
  return dots;
}

void InputField::Refresh() {
  at_ = std::min(at_, int(text.size()));
  if (!shown_) return;
  shown_->markup = false;
  const bool empty = text.empty() && half_.empty();
  shown_->text = empty ? hint : Shown(text.substr(0, std::size_t(at_))) + half_ + Shown(text.substr(std::size_t(at_)));
  shown_->colour = empty ? ink_.WithAlpha(ink_.a * .45f) : ink_;
}

void InputField::OnCreate() {
  shown_ = GetObject().GetBelow<Text>(WithHidden);
  if (shown_) ink_ = shown_->colour;
  at_ = int(text.size());
  Refresh();
  // The input method forgets, or sends late, what is half typed when the window is left.
  Loop::focused.Add({this, [this](bool here) {
    if (!here && !half_.empty()) EndEdit();
  }});
}

void InputField::OnLateUpdate() {
  if (editing_ && !Running()) EndEdit();
}

// What is half typed goes with the field: whoever confirms has touched a button, which has ended the edit.
void InputField::OnDisable() {
  half_.clear();
  EndEdit();
}

// Kept while the text stays: the caret blinks, so it is drawn again and again.
const TextLayout& InputCaret::LayoutOf(const Text& text, float width) {
  if (layout_.carets.empty() || text_ != text.text || width_ != width) {
    text_ = text.text;
    width_ = width;
    layout_ = LayOut({.text = text_,
                      .markup = false,
                      .font = text.font,
                      .size = text.size,
                      .spacing = text.spacing,
                      .align = text.align,
                      .width = width,
                      .typed = true,
                      .carets = true});
  }
  return layout_;
}

void InputCaret::Draw(Painter& p, const Box&) {
  if (!field || !field->editing_ || !field->shown_) return;
  const Text& text = *field->shown_;
  auto rect = text.Get<Rect>();
  if (!rect) return;
  const Vec2 size = rect->Size();
  const std::string before = field->Shown(field->text.substr(0, std::size_t(field->at_)));
  const TextLayout& layout = LayoutOf(text, text.wrap ? size.x : 0);
  const float height = layout.lineHeight > 0 ? layout.lineHeight : text.size * 1.4f;
  const float shrunk =
      !text.wrap && text.shrink && layout.size.x > size.x && layout.size.x > 0 ? size.x / layout.size.x : 1;
  const float width = layout.size.x * shrunk, tall = std::max(layout.size.y, height) * shrunk;
  const float left = -rect->at.pivot.x * size.x + (size.x - width) * float(text.align) / 2;
  const float top = (1 - rect->at.pivot.y) * size.y - (size.y - tall) * float(text.valign) / 2;
  auto at = [&](int character) {
    if (layout.carets.empty()) return Vec2(left, top - height * shrunk);
    const Vec2 c = layout.carets[std::size_t(std::clamp(character, 0, int(layout.carets.size()) - 1))];
    return Vec2(left + c.x * shrunk, top + c.y * shrunk);
  };
  p.SetWorld(text.GetObject().World());
  if (allSelected) return p.Fill({{left, top - tall}, {width, tall}}, Colour("@sky").WithAlpha(.35f));
  const int start = Utf16Length(before), end = start + Utf16Length(field->half_);
  const Vec2 from = at(start), to = at(end), caret = at(start + field->halfAt_);
  if (end > start && from.y == to.y) p.Fill({{from.x, from.y}, {to.x - from.x, 2}}, field->ink_);
  const double blink = Clock::unscaledTime - field->since_;
  if (blink - double(int(blink)) < .55) p.Fill({{caret.x - 1, caret.y + 2}, {2.5f, height * shrunk - 4}}, field->ink_);
}

// ---- editing --------------------------------------------------------------------------------------------------------
bool InputField::Takes(PointerKind k) const { return k == PointerKind::click; }

void InputField::Take(PointerKind, const PointerEvent&) {
  if (interactable) Edit();
}

void InputField::Edit() {
  if (editing_ || !interactable) return;
  if (edited) edited->EndEdit();
  edited = this;
  editing_ = true;
  allSelected = false;
  at_ = int(text.size());
  half_.clear();
  halfAt_ = 0;
  since_ = Clock::unscaledTime;
  if (!caret_) {
    Object& o = GetObject();
    auto first = o.Child(0);
    caret_ = Object::Create(o.name + " Input Caret", first ? first : Ref<Object>(&o));
    caret_->Add<Rect>()->at = {{0, 0}, {1, 1}, {.5f, .5f}};
    auto caret = caret_->Add<InputCaret>();
    caret->field = this;
    caret->catches = false;
  }
  Refresh();
  if (!HasKeyboard()) return;
  SDL_StartTextInput();
  if (auto r = Get<Rect>()) {  // the list of an input method opens beside the field
    const auto [low, high] = OnScreen(*r);
    const SDL_Rect place{int(low.x), int(float(Screen::Size().y) - high.y), int(high.x - low.x), int(high.y - low.y)};
    SDL_SetTextInputRect(&place);
  }
}

void InputField::EndEdit() {
  if (!editing_) return;
  editing_ = false;
  // What the input method makes of it now comes too late: SDL passes no more text on.
  if (const std::string half = half_; !half.empty()) Type(half);
  if (edited == this) {
    edited = nullptr;
    if (HasKeyboard()) SDL_StopTextInput();
  }
  Refresh();
  ended(text);
}

void InputField::Type(std::string_view typed) {
  half_.clear();
  halfAt_ = 0;
  const std::string before = text;
  if (std::exchange(allSelected, false)) {
    text.clear();
    at_ = 0;
  }
  const std::string all(typed);
  const int most = limit > 0 ? limit : kLongest;
  int length = Utf16Length(text);
  for (int i = 0; i < int(all.size());) {
    const int next = NextStart(all, i);
    char32_t c = Decode(std::string_view(all).substr(std::size_t(i), std::size_t(next - i)));
    i = next;
    if (c >= 32 && c != 127 && accept) c = accept(c);
    if (c < 32 || c == 127) continue;
    const std::string one = Encode(c);
    length += Utf16Length(one);
    if (length > most) break;
    text.insert(std::size_t(at_), one);
    at_ += int(one.size());
  }
  since_ = Clock::unscaledTime;
  Refresh();
  if (text != before) changed(text);
}

void InputField::Compose(std::string_view half, int caret) {
  half_ = half;
  halfAt_ = half.empty() ? 0 : caret;
  Refresh();
}

void InputField::Key(int key) {
  const std::string before = text;
  auto erase = [this](int from, int to) {
    text.erase(std::size_t(from), std::size_t(to - from));
    at_ = from;
  };
  if (allSelected && (key == SDLK_BACKSPACE || key == SDLK_DELETE)) erase(0, int(text.size()));
  switch (key) {
    case SDLK_BACKSPACE: erase(LastStart(text, at_), at_); break;
    case SDLK_DELETE: erase(at_, NextStart(text, at_)); break;
    case SDLK_LEFT: at_ = allSelected ? 0 : LastStart(text, at_); break;
    case SDLK_RIGHT: at_ = NextStart(text, at_); break;
    case SDLK_HOME: at_ = 0; break;
    case SDLK_END: at_ = int(text.size()); break;
    case SDLK_RETURN:
    case SDLK_KP_ENTER:
      EndEdit();
      if (Ref<EnterKey> enter = Get<EnterKey>()) enter->Follow();
      return;
    case SDLK_TAB:
      if (Ref<EnterKey> enter = Get<EnterKey>(); enter && enter->NextField()) enter->Follow();
      return;
    case SDLK_ESCAPE:
    case SDLK_AC_BACK: EndEdit(); return;
    default: return;
  }
  allSelected = false;
  since_ = Clock::unscaledTime;
  Refresh();
  if (text != before) changed(text);
}

// ---- from SDL -------------------------------------------------------------------------------------------------------
void Typing::OnText(const char* finished) {
  if (edited) edited->Type(finished);
}

void Typing::OnHalfTyped(const char* piece, int start, int length) {
  if (edited) edited->Compose(start > 0 ? edited->half_ + piece : piece, start + length);
}

bool Typing::OnKey(const SDL_KeyboardEvent& e) {
  if (!edited) return false;
  if (!edited->half_.empty()) return true;  // the input method has the keys
  const bool leavesField = e.keysym.sym == SDLK_RETURN || e.keysym.sym == SDLK_KP_ENTER || e.keysym.sym == SDLK_TAB;
  if (e.repeat && leavesField) return true;  // once for each press, or it would run through all fields
  if (e.keysym.sym == SDLK_a && e.keysym.mod & KMOD_CTRL) {
    allSelected = !edited->text.empty();
    edited->at_ = int(edited->text.size());
    return true;
  }
  if (e.keysym.sym == SDLK_v && e.keysym.mod & KMOD_CTRL) {
    if (char* s = SDL_GetClipboardText()) {
      edited->Type(s);
      SDL_free(s);
    }
    return true;
  }
  edited->Key(e.keysym.sym);
  return true;
}

void Typing::Touched(const Ref<Object>& o) {
  if (edited && o != &edited->GetObject()) edited->EndEdit();
}
}  // namespace engine
