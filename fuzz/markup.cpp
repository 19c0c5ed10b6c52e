// Any text as a template, which is then copied, shown for two frames and destroyed.
#include "engine/core.h"
using namespace engine;

namespace {
ENUM(Size, S, M, L)

struct Part {
  FIELDS(id, parts, at)
  int id = 0;
  // Parts nest in themselves, so a text can ask for any depth.
  std::vector<Part> parts;
  Vec2 at;
};

// Has a field of every kind.
class Thing : public Component {
 public:
  FIELDS(text, number, share, flag, maybe, size, part, parts, names, to, things, pressed, colour, layers, date)
  std::string text;
  std::int16_t number = 0;
  float share = 0;
  bool flag = false;
  std::optional<int> maybe;
  Size size = Size::S;
  Part part;
  std::vector<Part> parts;
  std::vector<std::string> names;
  Ref<Object> to;
  std::vector<Ref<Thing>> things;
  Event<void(int)> pressed;
  Colour colour;
  LayerMask layers;
  DateTime date;

  void OnPress(int n) { number = std::int16_t(n); }

  void OnText(const std::string& s) { text = s; }

  // Goes on one frame after its start, so its press falls into a later step than the one from
  // OnStart.
  Task OnTask() {
    co_await NextFrame();
    pressed(1);
  }

 protected:
  void OnStart() override { pressed(2); }
};
REGISTER(Part, void)
REGISTER(Thing, Component, OnPress, OnText, OnTask)
}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const char* data, std::size_t size) {
  // The input has no closing zero, so a string adds one; a zero byte inside ends the template
  // early.
  if (auto o = Templates::Read(std::string(data, size).c_str(), "Fuzz")) {
    auto copy = Copy(o);
    Loop::Step(1 / 60.0);
    // This second copy is taken after a frame has run, from an object already in use.
    Copy(copy, copy);
    Loop::Step(1 / 60.0);
  }
  // Also runs for refused texts: the next input comes in the same process.
  Loop::Reset();
  return 0;
}
