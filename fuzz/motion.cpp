// Any text as clips, a controller with its animator, a curve and an outline.
#include "engine/motion/controllers.h"
using namespace engine;

extern "C" int LLVMFuzzerTestOneInput(const char* data, std::size_t size) {
  const std::string_view text(data, size);
  ClipSet clips;
  clips.Read(WordFile("clips", text));
  for (auto& clip : clips.clips)
    for (auto& track : clip->tracks)
      for (float s : {-1.f, 0.f, .1f, 1e9f})
        track.property == Property::Tint ? void(track.ColourAt(s)) : void(track.At(s));
  auto animator = Object::Create("Animator")->Add<Animator>();
  animator->controller = ReadController(text, "controller");
  for (auto* clip : animator->Clips()) {
    // The clips' own names serve as triggers, each followed by a tenth of a second of play.
    animator->Trigger(clip->name);
    Loop::Step(.1);
  }
  Curve curve;
  if (Curve::Parse(text, curve)) (void)curve.At(.5f);
  Outline outline;
  // Added before the path search, which runs with or without an outline.
  if (Outline::Parse(text, outline)) animator->GetObject().Add<WalkArea>()->outline = outline;
  Path way;
  (void)Floor::FindPath({0, 0}, {1, 1}, .4f, way);
  Loop::Reset();
  return 0;
}
