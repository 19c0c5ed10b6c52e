#pragma once
// Decodes a movie file into pictures, on a thread of its own and a few pictures ahead. All calls come from the main thread.
#include <atomic>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <vector>
#include "engine/core/math.h"
#include <string>

namespace engine {
class Movie {
 public:
  struct Picture {
    double at = 0;                                           // seconds since the start of the first round
    bool newRound = false;
    std::vector<std::uint8_t> rgba;
    std::vector<float> sound;                                // stereo at 48 kHz, heard from this picture on
  };
  Movie(std::string file, bool loop, bool withSound);
  ~Movie();
  void SetLoop(bool on) { loop_ = on; }                      // counts at the end of a round
  void Wait(double seconds);                                 // until it is known what it is, and there is a picture or the end

  struct Glance { bool known, ended; Vec2i size; double next; };        // known: it has a picture or is broken; ended: no picture follows; next: when the next is due
  Glance Look();
  Picture Take();                                            // the next picture; only when one is there
  void GiveBack(Picture);                                    // its memory serves another
  std::string Error();                                       // why it is broken; "" when it is not
 private:
  void Decode();
  std::string DecodeRound(double& start, bool again);
  bool Offer(Picture&&, Vec2i size);                         // false: nobody wants more

  const std::string file_;
  const bool withSound_;
  std::atomic<bool> loop_, quit_ = false;
  std::mutex mutex_;                                         // for all below
  std::condition_variable room_, news_;
  std::deque<Picture> pictures_;
  std::vector<std::vector<std::uint8_t>> spare_;
  bool known_ = false, ended_ = false;
  Vec2i size_{16, 9};
  std::string error_;
  std::thread thread_;
};
}  // namespace engine
