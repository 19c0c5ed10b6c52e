// The developers' menu, and the long press that leads to it.
#include "app/scenes.h"
#include "battle/sim/quest/quest_data_manager.h"
#include "tools/menu/developer_scene.h"

// The developer menu: a button for each tool.
class SystemMenuScene : public DefaultScene {
 public:
  FIELDS()
};

// A finger that rests on the screen for four seconds opens the menu. For players it does nothing.
class Deb_SystemMenu : public Component {
 public:
  FIELDS(m_longPressMax)
  int m_longPressMax = 240;  // frames

 protected:
  void OnStart() override { SetEnabled(IsDeveloper()); }

  void OnUpdate() override {
    if (Pointer::Held()) ++m_pushCnt;
    if (Pointer::Released()) m_pushCnt = 0;
    if (m_pushCnt != m_longPressMax) return;
    m_pushCnt = 0;
    AppSceneManager::ChangeScene<SystemMenuScene>(true);
  }

 private:
  int m_pushCnt = 0;
};

// Ways into two scenes of the game, with whatever their hand-over records hold.
class SystemMenuPanel01 : public DefaultPanel {
 public:
  FIELDS()

  void ChangeAdvScene() { ChangeScene<AdvScene>(); }

  void ChangeAreaScene() { AppSceneManager::ChangeScene("AreaScene"); }
};

// The names of all quests. Its battle is the one that was chosen last in the game, whatever the list shows.
class QuestPanel : public DefaultPanel {
 public:
  FIELDS(QuestListDropdown)
  Ref<DropDown> QuestListDropdown;

  Task OnBusiness() override {
    co_await NextFrame();
    QuestListDropdown->options = QuestDataManager::instance().GetAllQuestsName();
    QuestListDropdown->Refresh();
  }

  void ChangeSystemMenuScene() { ChangeScene<SystemMenuScene>(); }

  void ChangeBattleScene() { ChangeScene<BattleScene>(); }
};

REGISTER(SystemMenuScene, DefaultScene)
REGISTER(Deb_SystemMenu, Component)
REGISTER(SystemMenuPanel01, DefaultPanel, ChangeAdvScene, ChangeAreaScene)
REGISTER(QuestPanel, DefaultPanel, ChangeSystemMenuScene, ChangeBattleScene)
