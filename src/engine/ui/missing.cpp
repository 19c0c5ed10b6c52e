#include "engine/ui/internal.h"

namespace engine {
// The window that stands in for a screen or popup that does not exist yet: it says what was asked for, and has a way out.
class Missing : public Component {
 public:
  FIELDS(title)
  Ref<Text> title;
  void OnClose();
  static inline Lasting<std::string> before;                 // the scene that was shown before the missing one
 protected:
  void OnCreate() override;
  void OnStart() override;
};
REGISTER(Missing, Component, OnClose)

static bool StandsForScene(const Object& o) { return o.GetScene() && o.GetScene()->name == Scenes::Active() && !Scenes::Exists(Scenes::Active()); }

void Missing::OnCreate() {
  if (!title || title->text != "タイトル") return;           // somebody has written what was asked for
  std::string name = GetObject().name;
  if (auto end = name.find("(Clone)"); end != name.npos) name.resize(end);
  title->text = name == "Window" ? Scenes::Active() : name;
}
void Missing::OnStart() {
  for (const char* way : {"CancelBtn", "CloseBtn"})
    if (auto b = Get<Button>(way); b && b->clicked.Empty()) b->clicked.Add({this, &Missing::OnClose});      // a popup's buttons know what to do already
}
void Missing::OnClose() {
  if (GetObject().name == "Window" && StandsForScene(GetObject()) && !before->empty()) Scenes::Load(*before);
  else Destroy(GetObject());
}
}  // namespace engine
