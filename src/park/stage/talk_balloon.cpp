#include "park/stage/talk_balloon.h"

#include <algorithm>

#include "park/stage/spine_manager.h"

REGISTER(Common::TalkBalloon, Component)

namespace Common {
namespace {
constexpr float kLetterSeconds = .07f, kReadingSeconds = 3, kFadeSeconds = .18f;
constexpr float kHeadroom = 2;           // what the balloon and the header need above the anchor, in stage units
constexpr float kFarthestMiddle = 3.3f;  // to either side: beyond it the screen's buttons would cover the words
constexpr float kCanvasUnits = 100;      // to one unit of the stage
}  // namespace

void TalkBalloon::Open(Vec3 anchor, Direction speaker, SerifType style, const std::string& line,
                       std::optional<Callback<void()>> voice) {
  Close();
  side_ = Child(speaker == Direction::Left ? "Right" : "Left");
  Ref<Camera> camera = SpineManager::instance()->Camera;
  const float highest = camera->GetObject().Position().z + camera->size - kHeadroom;
  const float aside = side_->Get<Rect>()->pos.x / kCanvasUnits;
  const float x = std::clamp(anchor.x + aside, -kFarthestMiddle, kFarthestMiddle) - aside;
  Get<Rect>()->pos = Vec2(x, std::min(anchor.z, highest)) * kCanvasUnits;

  for (SerifType each : AllOf<SerifType>()) side_->Child(ToText(each))->SetActive(each == style);
  Ref<Button> voiceButton = side_->Get<Button>("Cmn_VoiceBtn01");
  voiceButton->GetObject().SetActive(voice.has_value());
  if (voice) voiceButton->clicked.Set(*voice);
  Ref<Text> text = side_->Get<Text>("Text");
  text->text = line;
  text->visible = 0;
  side_->SetActive(true);
  GetObject().SetActive(true);
}

Task TalkBalloon::Type() {
  Ref<Object> side = side_;
  Ref<Text> text = side->Get<Text>("Text");
  while (text->visible < text->Characters()) {
    ++text->visible;
    co_await RealSeconds(kLetterSeconds);
  }
  co_await RealSeconds(kReadingSeconds - kFadeSeconds);
  side->Get<Animator>()->Play("Out");
  co_await RealSeconds(kFadeSeconds);
}

void TalkBalloon::Close() {
  if (side_) side_->SetActive(false);
  side_ = {};
  GetObject().SetActive(false);
}
}  // namespace Common
