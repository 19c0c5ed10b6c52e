#include "app/scene_base.h"
#include "scenario/tutorial/tutorial_adv.h"

// The guide on a stage of its own, with the script that AdvInfo names. No lesson comes here.
class TutorialAdvScene : public AppFw::SceneBase {
 public:
  FIELDS(TutorialAdvPanel)

  Task DoAwake() override { co_await NextFrame(); }

  void DoStart() override {
    TutorialAdvPanel->m_scenario = SceneInfoManager::GetSceneInfo<AdvInfo>().ScenariFileName;
    if (!TutorialAdvPanel->m_scenario.empty()) TutorialAdvPanel->Initialize();
  }

 private:
  Ref<TutorialAdv> TutorialAdvPanel;
};

REGISTER(TutorialAdvScene, AppFw::SceneBase)
