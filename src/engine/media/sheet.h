#pragma once
// A sound sheet as it lies on disk: a cue file and a wave file.
//
// The wave file is Ogg/Opus files in a row. The cue file is text, its lines in the order of the cues:
//   cue CMN_BGM_002 BGM loop                         name, category (else SE), "loop", "volume .8"
//     wave 402759 555724                             place and size in the wave file
//     wave 958483 555508 ParkBGM_Change 0:1 1:1 2:0  heard by the value of a control, straight lines between the points
//   cue BGM_Room
//     control ParkBGM_Change 1 over 1                for the playbacks that run: sets a control, in one second
//     level BGM .5 over .4                           lowers music
//     stop ALL over .3                               or BGM, SE, VO
#include "engine/media.h"

namespace engine::Sound {
// Of a wave that is missing or lies outside its file, the size is 0.
struct Wave {
  std::int64_t at = 0, size = 0;
  std::string control;
  std::vector<Vec2> curve;  // value of the control, loudness
  float Loudness(float value) const;
};

struct Action {
  enum class Kind { Stop, Level, Control };
  Kind kind = Kind::Stop;
  int category = -1;  // -1: all
  std::string control;
  float value = 0, over = .01f;
};

struct Cue {
  std::string name;
  Category category = Category::SE;
  bool loop = false;
  float volume = 1;
  std::vector<Wave> waves;  // start together and stay together
  std::vector<Action> actions;
};

// The cues of a sheet, and its open wave file.
class SheetData : public Counted {
 public:
  ~SheetData() override;
  std::string name;  // the cue file's
  std::vector<Cue> cues;
  int file = -1;  // of waves; -1: there is none
};
}  // namespace engine::Sound
