#pragma once
#include "app/panel_base.h"

// Whether the program was started with the setting "developer".
bool IsDeveloper();

// Lies in every scene for developers (template "Tools/Scene"). It sends whoever is none to the title, hides header and
// footer, switches the debug log on, and gives the scene its ways out.
class DeveloperScene : public Component {
 public:
  FIELDS()

  // To the scene of that name.
  void Go(std::string scene);

  // Adds a line that can be tapped to a list of a tool. Returns it; its text lies in the child "Text".
  static Ref<Object> AddRow(Ref<Object> list, const std::string& text, Callback<void()> tapped = {});

 protected:
  void OnStart() override;
  void OnLateUpdate() override;
  void OnDestroy() override;

 private:
  Task TakeOver();
};

// A scene that does nothing of its own.
class DefaultScene : public AppFw::SceneBase {
 public:
  FIELDS()
  Task DoAwake() override;
};

// A panel that does nothing of its own.
class DefaultPanel : public AppFw::PanelBase {
 public:
  FIELDS()
  Task DoAwake() override;
  Task OnBusiness() override;
};
