#include "engine/draw/pixel_order.h"
#include <SDL_thread.h>
#include <algorithm>
#include <condition_variable>
#include <deque>
#include <thread>

namespace engine {
namespace {
// A few threads that take orders in turn.
class Workshop {
 public:
  Workshop() {
    const unsigned count = std::clamp(std::thread::hardware_concurrency() / 2, 1u, 3u);
    for (unsigned i = 0; i < count; ++i) threads_.emplace_back([this](std::stop_token closing) { Work(closing); });
  }

  void Add(std::weak_ptr<PixelOrder> order) {
    const std::lock_guard lock(mutex_);
    waiting_.push_back(std::move(order));
    added_.notify_one();
  }

 private:
  void Work(const std::stop_token& closing) {
    std::unique_lock lock(mutex_);
    while (added_.wait(lock, closing, [this] { return !waiting_.empty(); }) && !closing.stop_requested()) {
      std::shared_ptr<PixelOrder> order = waiting_.front().lock();
      waiting_.pop_front();
      lock.unlock();
      if (order) order->Finish();
      order.reset();
      lock.lock();
    }
    SDL_TLSCleanup();  // what the picture decoders keep for a thread
  }

  std::mutex mutex_;
  std::condition_variable_any added_;
  std::deque<std::weak_ptr<PixelOrder>> waiting_;
  std::vector<std::jthread> threads_;  // last, so that they end first
};
}  // namespace

std::shared_ptr<PixelOrder> PixelOrder::Give(PixelWork work) {
  static Workshop workshop;
  auto order = std::make_shared<PixelOrder>(std::move(work));
  workshop.Add(order);
  return order;
}

void PixelOrder::Finish() {
  std::call_once(once_, [this] {
    pixels_ = work_();
    ready_ = true;
  });
}

Pixels PixelOrder::Take() {
  Finish();
  return std::move(pixels_);
}
}  // namespace engine
