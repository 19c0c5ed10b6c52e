#pragma once
#include "app/engine.h"

namespace Common {
// How a character's figure is turned: Left as it is drawn, Right mirrored. Heroes are drawn looking to the right of the
// screen, so a hero with Left looks right; guests are drawn the other way.
ENUM(Direction, Right, Left)

// How a line is said.
ENUM(SerifType, Normal, Shout, Thought)

// The speech balloon that all characters of a stage share: "Common/Balloon".
class TalkBalloon : public Component {
 public:
  FIELDS()

  // Opens at a point of the stage, on the side to which the speaker looks, with no letter visible yet. With `voice`
  // it has a button that plays it.
  void Open(Vec3 anchor, Direction speaker, SerifType, const std::string& text, std::optional<Callback<void()>> voice);

  // Types the text out, leaves time to read it and fades.
  Task Type();

  void Close();

 private:
  Ref<Object> side_;
};
}  // namespace Common
