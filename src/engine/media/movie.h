#pragma once
#include <atomic>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <string>
#include <thread>
#include <vector>
#include "engine/core/math.h"

namespace engine {
// A movie file, decoded a few pictures ahead by a thread of its own. All calls come from the main thread.
class Movie {
 public:
  struct Picture {
    double at = 0;  // seconds since the start of the first round
    bool newRound = false;
    std::vector<std::uint8_t> rgba;
    std::vector<float> sound;  // stereo at 48 kHz, heard from this picture on
  };

  Movie(std::string file, bool loop, bool withSound);
  ~Movie();

  // Counts at the end of a round.
  void SetLoop(bool on) { loop_ = on; }

  // Until it is known what it is, and there is a picture or the end.
  void Wait(double seconds);

  static constexpr double kNoPicture = 1e300;  // the time of the next one while none is decoded

  // known: it has a picture or is broken; ended: no picture follows; next: when the next is due.
  struct Glance {
    bool known, ended;
    Vec2i size;
    double next;
  };

  Glance Look();

  // The next picture; only when one is there.
  Picture Take();

  // Its memory serves another.
  void GiveBack(Picture);

  // Why it is broken; "" when it is not.
  std::string Error();

 private:
  void Decode();
  std::string DecodeRound(double& start, bool again);

  // False: nobody wants more.
  bool Offer(Picture&&, Vec2i size);

  const std::string file_;
  const bool withSound_;
  std::atomic<bool> loop_, quit_ = false;
  std::mutex mutex_;  // for all below
  std::condition_variable room_, news_;
  std::deque<Picture> pictures_;
  std::vector<std::vector<std::uint8_t>> spare_;
  bool known_ = false, ended_ = false;
  Vec2i size_{16, 9};
  std::string error_;
  std::thread thread_;
};
}  // namespace engine
