#pragma once
#include "app/engine.h"

// The rule for what arrives late: a newer load for the same target, or the end of the target, discards it.
// Every call of AssetBundleManager that takes an Image follows it by itself.
//   const LatestLoad load(image);
//   GetCardImage(…, {this, [this, load](Shared<Picture> picture) { if (load.Arrive()) image->picture = picture; }});
class LatestLoad {
 public:
  explicit LatestLoad(Ref<Entity> target);

  // Ask once, when the result is there. False: nobody wants it any more.
  bool Arrive() const;

  // Discards what is on its way to that target.
  static void Cancel(Ref<Entity> target);

  // For a place that holds one thing, such as a figure: empties it, and copies that template into it when it arrives.
  // `done` gets the copy; it does not run for a discarded or failed load.
  static void Replace(Ref<Object> place, std::string path, Callback<void(Ref<Object>)> done = {});

 private:
  Ref<Entity> target_;
  std::uint64_t targetId_ = 0;
  std::uint64_t number_ = 0;
};
