#pragma once
#include <algorithm>
#include <cmath>
#include <limits>

#include "battle/sim/special/timeline_data.h"
#include "battle/sim/units/battle_anim_data.h"

// Editing a list of key frames, be it a timeline's or a motion's. Frames stay in the order in which they were made.
namespace KeyFrames {
inline bool SameTime(float a, float b) {
  return std::abs(a - b) <
         std::max(1e-6f * std::max(std::abs(a), std::abs(b)), 8 * std::numeric_limits<float>::denorm_min());
}

// The keys of a frame of either kind.
auto& KeysOf(auto& frame) {
  if constexpr (requires { frame.KeyList; })
    return frame.KeyList;
  else
    return frame.KeyValueDataList;
}

// The place of the first frame at that time; -1 for none.
template <class Frame>
int IndexAt(const std::vector<Frame>& frames, float time) {
  const auto found = std::ranges::find_if(frames, [time](const Frame& frame) { return SameTime(frame.Time, time); });
  return found == frames.end() ? -1 : int(found - frames.begin());
}

// Null for none.
template <class Frame>
Frame* At(std::vector<Frame>& frames, float time) {
  const int index = IndexAt(frames, time);
  return index < 0 ? nullptr : &frames[std::size_t(index)];
}

// To the frame at that time, or to a new last one. Returns the frame's place.
template <class Frame, class Key>
int AddKey(std::vector<Frame>& frames, float time, Key key) {
  if (!At(frames, time)) frames.emplace_back().Time = time;
  KeysOf(*At(frames, time)).push_back(std::move(key));
  return IndexAt(frames, time);
}

// Nothing when there is no such key.
template <class Frame, class Key>
void ReplaceKey(std::vector<Frame>& frames, float time, int index, Key key) {
  Frame* frame = At(frames, time);
  if (frame && std::size_t(index) < KeysOf(*frame).size()) KeysOf(*frame)[std::size_t(index)] = std::move(key);
}

template <class Frame>
void RemoveFrame(std::vector<Frame>& frames, float time) {
  if (const int index = IndexAt(frames, time); index >= 0) frames.erase(frames.begin() + index);
}

// A frame goes with its last key.
template <class Frame>
void RemoveKey(std::vector<Frame>& frames, float time, int index) {
  Frame* frame = At(frames, time);
  if (!frame) return;
  auto& keys = KeysOf(*frame);
  if (std::size_t(index) < keys.size()) keys.erase(keys.begin() + index);
  if (keys.empty()) RemoveFrame(frames, time);
}

// Adds the keys of one frame again at another time, or at the same.
template <class Frame>
void CopyFrame(std::vector<Frame>& frames, float from, float to) {
  const Frame* frame = At(frames, from);
  if (!frame) return;
  const auto keys = KeysOf(*frame);  // adding moves the frames
  for (const auto& key : keys) AddKey(frames, to, key);
}

// Its keys join a frame that is there already.
template <class Frame>
void MoveFrame(std::vector<Frame>& frames, float from, float to) {
  const Frame* frame = At(frames, from);
  if (!frame || SameTime(frame->Time, to)) return;
  CopyFrame(frames, from, to);
  RemoveFrame(frames, from);
}

// The type that most of its keys have: the lowest of equals, 0 without keys.
template <class Frame>
int MainType(const Frame& frame) {
  int best = 0;
  std::ptrdiff_t most = 0;
  for (const auto& key : KeysOf(frame)) {
    const auto count = std::ranges::count(KeysOf(frame), key.Type, [](const auto& other) { return other.Type; });
    if (count < most || (count == most && int(key.Type) >= best)) continue;
    best = int(key.Type);
    most = count;
  }
  return best;
}
}  // namespace KeyFrames
