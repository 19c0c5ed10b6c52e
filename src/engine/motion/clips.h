#pragma once
// Clips: timed tracks on named targets, for objects and for the bones of figures. The format:
//   clip pop-in .25                       name, seconds (else the last key), "loop", "like <earlier clip>"
//   . scale 0 .72 outBack .25 1           target, property, then: time value [curve to the next key]
//   event .2 OnNextEffect                 time or "end", method, one optional argument
#include <memory>
#include "engine/motion.h"
#include "engine/motion/words.h"

namespace engine {
enum class Property : std::uint8_t {
  X,
  Y,
  Turn,
  Scale,
  ScaleX,
  ScaleY,
  Opacity,
  Tint,
  Fill,
  Active,
  Sprite,
  Show,
  Field
};

struct ClipKey {
  float time = 0, value = 0;
  signed char curve = smooth;  // to the next key: an Ease, or one of these
  float slope = 0;
  static constexpr signed char smooth = -1, step = -2;
};

struct Track {
  std::string target;  // "." or a child path; a bone or slot of a figure
  Property property = Property::X;
  std::string component, field;    // of Property::Field
  std::vector<ClipKey> keys;       // at least one, in order of time
  std::vector<std::string> words;  // Sprite, Show: a key's value is an index into them
  std::vector<Colour> colours;     // Tint: the same
  int part = -1;                   // index of the bone or slot
  float At(float seconds) const;
  Colour ColourAt(float seconds) const;

 private:
  // The key before it, and how far it is to the next one.
  std::size_t Segment(float seconds, float& way) const;
};

// Time below 0: the clip's end.
struct ClipEvent {
  float time;
  std::string method, argument;
};

struct ClipData : Clip {
  std::vector<Track> tracks;
  std::vector<ClipEvent> events;
};

// In file order: searches take the first that fits.
class ClipSet {
 public:
  std::vector<std::unique_ptr<ClipData>> clips;
  void Read(const WordFile&);
  ClipData* Find(std::string_view name) const;
};

// "outBack", "easeOutBack", "smooth", "step".
bool CurveByName(std::string_view, signed char&);
}  // namespace engine
