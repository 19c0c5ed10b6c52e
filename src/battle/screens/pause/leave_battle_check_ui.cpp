#include "battle/screens/pause/leave_battle_check_ui.h"

#include "assets/audio_manager.h"
#include "battle/screens/running_battle.h"
#include "battle/sim/battle_manager.h"
#include "ui/pop_up_manager.h"

REGISTER(LeaveBattleCheckUI, Component, OnOkBtnClicked, OnCancelBtnClicked)

void LeaveBattleCheckUI::OnEnable() {
  if (!BattleManager::instance()) return;
  RunningBattle::ShowDrops(MiracleText, GoldText, SiliverText, CopperText);
  DetailText->text = "バトルから撤退しますか？";
  setAnswered(false);
  PopUpManager::SetOutBtnAction({this, &LeaveBattleCheckUI::OnCancelBtnClicked});
}

void LeaveBattleCheckUI::setAnswered(bool answered) {
  isClick = answered;
  OkBtn->interactable = !answered;
  CancelBtn->interactable = !answered;
}

void LeaveBattleCheckUI::OnOkBtnClicked() {
  if (isClick) return;
  setAnswered(true);
  const Ref<BattleManager> battle = BattleManager::instance();
  battle->SetSpeed(1);
  battle->SendBattleCallback(BattleOperation::POPUP_OFF);  // brings back the player's speed, which the end then saves
  battle->OnBattleFinish(false, BattleFSM::BattleState::RESULT);
  PopUpManager::CloseAllPopUp();
  AudioManager::Play("SE_Common", "SE_00CMN_0005_Button");
  RunningBattle::SetReturnTarget();
}

void LeaveBattleCheckUI::OnCancelBtnClicked() {
  if (isClick) return;
  setAnswered(true);
  AudioManager::Play("SE_Common", "SE_00CMN_0004_PopClose", "", 0);
}
