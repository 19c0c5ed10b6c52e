#include "engine/motion/clips.h"
#include "engine/motion/spline.h"

namespace engine {
bool CurveByName(std::string_view name, signed char& to) {
  if (name == "smooth") {
    to = ClipKey::smooth;
    return true;
  }
  if (name == "step") {
    to = ClipKey::step;
    return true;
  }
  Ease ease;
  std::string text(name);
  if (!FromText(text, ease)) {
    if (text.empty() || text.starts_with("ease")) return false;
    text[0] = char(text[0] & ~32);  // "outBack" stands for "easeOutBack"
    if (!FromText("ease" + text, ease)) return false;
  }
  to = static_cast<signed char>(ease);
  return true;
}

// ---- values ---------------------------------------------------------------------------------------------------------
std::size_t Track::Segment(float t, float& way) const {
  way = 0;
  if (!(t > keys.front().time)) return 0;
  if (t >= keys.back().time) return keys.size() - 1;
  std::size_t i = 0;
  while (keys[i + 1].time <= t) ++i;
  way = (t - keys[i].time) / (keys[i + 1].time - keys[i].time);
  return i;
}

float Track::At(float t) const {
  float way;
  std::size_t i = Segment(t, way);
  const ClipKey& a = keys[i];
  if (way == 0 || a.curve == ClipKey::step) return a.value;
  const ClipKey& b = keys[i + 1];
  if (a.curve == ClipKey::smooth) return SplineAt(a.value, a.slope, b.value, b.slope, b.time - a.time, way);
  return a.value + (b.value - a.value) * Eased(Ease(a.curve), way);
}

Colour Track::ColourAt(float t) const {
  float way;
  std::size_t i = Segment(t, way);
  if (way == 0 || keys[i].curve == ClipKey::step) return colours[i];
  return Lerp(colours[i], colours[i + 1],
              keys[i].curve == ClipKey::smooth ? way * way * (3 - 2 * way) : Eased(Ease(keys[i].curve), way));
}

// ---- reading --------------------------------------------------------------------------------------------------------
namespace {
bool PropertyByName(std::string_view name, Track& track) {
  static constexpr std::string_view names[] = {"x",       "y",    "rot",  "scale",  "sx",     "sy",
                                               "opacity", "tint", "fill", "active", "sprite", "show"};
  for (std::size_t i = 0; i < std::size(names); ++i)
    if (name == names[i]) {
      track.property = Property(i);
      return true;
    }
  auto dot = name.find('.');
  if (dot == name.npos || dot == 0 || dot + 1 == name.size()) return false;
  track.property = Property::Field;
  track.component = name.substr(0, dot);
  track.field = name.substr(dot + 1);
  return true;
}

// Flat at peaks and at the ends; a loop whose ends have the same value runs through them.
void SetSlopes(Track& track, bool loop) {
  auto& k = track.keys;
  std::size_t n = k.size();
  if (n < 2) return;
  auto rise = [&](std::size_t i) { return (k[i + 1].value - k[i].value) / std::max(1e-5f, k[i + 1].time - k[i].time); };
  k.front().slope = k.back().slope = loop && k.front().value == k.back().value ? SplineSlope(rise(n - 2), rise(0)) : 0;
  for (std::size_t i = 1; i + 1 < n; ++i) k[i].slope = SplineSlope(rise(i - 1), rise(i));
}

// "." scale 0 .72 outBack .25 1; a single value holds for the whole clip. Returns what is wrong, or "".
std::string ReadTrack(const WordLine& line, Track& track) {
  track.target = line.At(0);
  if (!PropertyByName(line.At(1), track)) return "no property \"" + line.At(1) + "\"";
  const bool words = track.property == Property::Sprite || track.property == Property::Show,
             colours = track.property == Property::Tint;
  std::size_t i = 2;
  const bool single = line.words.size() == 3;
  if (line.words.size() < 3) return "a track needs keys";
  while (i < line.words.size()) {
    ClipKey key;
    if (!single && !ReadNumber(line.At(i++), key.time)) return "\"" + line.At(i - 1) + "\" is no time";
    if (i >= line.words.size()) return "a time without a value";
    const std::string& value = line.At(i++);
    if (words) {
      key.value = float(track.words.size());
      key.curve = ClipKey::step;
      track.words.push_back(value);
    } else if (colours) {
      Colour c;
      if (!Colour::Parse(value, c)) return "\"" + value + "\" is no colour";
      key.value = float(track.colours.size());
      track.colours.push_back(c);
    } else if (!ReadNumber(value, key.value))
      return "\"" + value + "\" is no value";
    float number;
    if (i < line.words.size() && !ReadNumber(line.At(i), number) && !CurveByName(line.At(i++), key.curve))
      return "no curve \"" + line.At(i - 1) + "\"";
    if (!track.keys.empty() && key.time < track.keys.back().time) return "times must grow";
    track.keys.push_back(key);
  }
  return {};
}
}  // namespace

ClipData* ClipSet::Find(std::string_view name) const {
  for (auto& c : clips)
    if (c->name == name) return c.get();
  return nullptr;
}

namespace {
// The words after its name. Returns the length, if they give one.
std::optional<float> ReadHead(const WordFile& file, const WordLine& line, const ClipSet& earlier, ClipData& clip) {
  std::optional<float> length;
  for (std::size_t i = 2; i < line.words.size(); ++i) {
    if (line.At(i) == "loop") {
      clip.loop = true;
    } else if (line.At(i) == "like") {
      const ClipData* model = earlier.Find(line.At(++i));
      if (!model || model == &clip) {
        file.Wrong(line, "no earlier clip \"" + line.At(i) + "\"");
        continue;
      }
      clip.tracks = model->tracks;
      clip.events = model->events;
      clip.length = model->length;
      clip.loop |= model->loop;
    } else if (float seconds = 0; ReadNumber(line.At(i), seconds) && seconds >= 0) {
      length = seconds;
    } else {
      file.Wrong(line, "\"" + line.At(i) + "\" means nothing here");
    }
  }
  return length;
}

void AddEvent(const WordFile& file, const WordLine& line, ClipData& clip) {
  float time = -1;
  const bool hasTime = line.At(1) == "end" || (ReadNumber(line.At(1), time) && time >= 0);
  if (!hasTime || line.At(2).empty()) return file.Wrong(line, "an event needs a time and a method");
  clip.events.push_back({time, line.At(2), line.At(3)});
}

// In place of an earlier one for the same target and property.
void AddTrack(const WordFile& file, const WordLine& line, ClipData& clip) {
  Track track;
  if (const std::string reason = ReadTrack(line, track); !reason.empty()) return file.Wrong(line, reason);
  std::erase_if(clip.tracks, [&](const Track& other) {
    return other.target == track.target && other.property == track.property && other.component == track.component &&
           other.field == track.field;
  });
  clip.tracks.push_back(std::move(track));
}

// Without a length of its own it lasts until its last key.
void Finish(ClipData& clip, std::optional<float> length) {
  for (Track& track : clip.tracks) {
    SetSlopes(track, clip.loop);
    clip.length = std::max(clip.length, track.keys.back().time);
  }
  clip.length = std::max(length.value_or(clip.length), 1 / 60.f);  // so that nobody divides by zero
}
}  // namespace

void ClipSet::Read(const WordFile& file) {
  ClipData* clip = nullptr;
  std::optional<float> length;
  for (auto& line : file.lines) {
    if (line.At(0) == "clip") {
      if (clip) Finish(*clip, length);
      clip = nullptr;
      if (line.At(1).empty()) {
        file.Wrong(line, "a clip needs a name");
        continue;
      }
      if (Find(line.At(1))) file.Wrong(line, "a second clip \"" + line.At(1) + "\"");
      clip = clips.emplace_back(new ClipData).get();
      clip->name = line.At(1);
      length = ReadHead(file, line, *this, *clip);
    } else if (!clip) {
      file.Wrong(line, "no clip yet");
    } else if (line.At(0) == "event") {
      AddEvent(file, line, *clip);
    } else {
      AddTrack(file, line, *clip);
    }
  }
  if (clip) Finish(*clip, length);
}
}  // namespace engine
