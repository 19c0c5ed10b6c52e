#pragma once
// Drawings and bitmaps become pixels on other threads. For the source files of engine/draw only.
#include <atomic>
#include <mutex>
#include "engine/draw/pixels.h"

namespace engine {
// Pixels that are being made. An order that nobody holds any more is not begun.
class PixelOrder {
 public:
  explicit PixelOrder(PixelWork work) : work_(std::move(work)) {}

  static std::shared_ptr<PixelOrder> Give(PixelWork);

  bool Ready() const { return ready_; }

  // Does the work on this thread, or waits for the one that has begun it.
  void Finish();

  // Once.
  Pixels Take();

 private:
  PixelWork work_;
  std::once_flag once_;
  std::atomic<bool> ready_ = false;
  Pixels pixels_;
};
}  // namespace engine
