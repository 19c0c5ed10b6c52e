#include "engine/ui/internal.h"

namespace engine {
// The window that stands in for a screen or popup that does not exist yet: it says what was asked for, and has a way
// out.
class Missing : public Component {
 public:
  FIELDS(title)
  Ref<Text> title;  // the core writes what was asked for into it
 protected:
  void OnStart() override;

 private:
  void Leave();
};
REGISTER(Missing, Component)

// The scene that was shown before the present one.
struct Way {
  std::string now, before;
};

static Lasting<Way> way;

static void Remember() {
  if (way->now != Scenes::Active()) {
    way->before = std::move(way->now);
    way->now = Scenes::Active();
  }
}

static const Loop::Hook remember(Phase::Layout, &Remember);

void Missing::OnStart() {
  for (const char* name : {"CancelBtn", "CloseBtn"})  // the buttons of a popup know what to do already
    if (auto button = Get<Button>(name); button && button->clicked.Empty())
      button->clicked.Add({this, &Missing::Leave});
}

void Missing::Leave() {
  const auto parent = GetObject().Parent();
  const bool isScene = parent && UiTree::CanvasOn(*parent) && !Scenes::Exists(Scenes::Active());
  if (isScene && !way->before.empty())
    Scenes::Load(way->before);
  else
    Destroy(GetObject());
}
}  // namespace engine
