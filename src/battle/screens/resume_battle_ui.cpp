#include "battle/screens/resume_battle_ui.h"

#include "app/common_utility.h"
#include "app/scenes.h"
#include "app/task_manager.h"
#include "app/unity_android.h"
#include "battle/sim/battle_resources.h"
#include "battle/sim/quest/quest_data_manager.h"
#include "net/api_manager.h"

REGISTER(ResumeBattleUI, AppFw::PanelBase, OnOkBtnClicked, OnCancelBtnClicked)

Task ResumeBattleUI::DoAwake() { co_await NextFrame(); }

Task ResumeBattleUI::OnBusiness() { co_await NextFrame(); }

Task ResumeBattleUI::HookOnShow() {
  canvasGroup->interactive = true;
  UnityAndroid::StackEscapeCallback({});  // the back key is no answer
  return play("In");
}

Task ResumeBattleUI::HookOnHide() {
  canvasGroup->interactive = false;  // one answer is enough
  UnityAndroid::ReleaseEscapeCallback(Callback<void()>());
  return play("Out");
}

Task ResumeBattleUI::play(std::string state) {
  const Ref<Animator> animator = GetObject().GetAbove<Animator>();
  if (!animator) co_return;
  animator->SetEnabled(true);
  animator->Play(state, 0, 0);
  co_await Until([animator] { return animator->Finished(); });
  animator->SetEnabled(false);
}

void ResumeBattleUI::OnOkBtnClicked() {
  Hide();
  QuestDataManager::instance().UseBattleSaveData = true;
  ChangeScene<BattleScene>();
}

void ResumeBattleUI::OnCancelBtnClicked() {
  TaskManager::StartCoroutine(APIManager::Get("battle/giveup"));
  CommonUtility::Delete(BattleUtility::GetBattleSaveFilePath());
  Hide();
}
