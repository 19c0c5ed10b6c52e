#include "park/room/room_welcome.h"

#include <algorithm>

#include "app/common_utility.h"
#include "app/scene_state_manager.h"
#include "app/task_manager.h"
#include "battle/sim/battle_resources.h"
#include "battle/sim/battle_save_data.h"
#include "battle/sim/quest/quest_data_manager.h"
#include "net/api_manager.h"
#include "net/own_rows.h"
#include "net/records/player.h"
#include "park/room/editor/decoration_panel.h"
#include "park/room/notice_popup.h"
#include "park/stage/spine_manager.h"
#include "rewards/login_bonus_manager.h"

REGISTER(RoomWelcome, Component)

// The heroes of a saved battle whose motions must still be fetched, each once.
static std::vector<std::int64_t> MissingMotions(const BattleSaveData& save) {
  std::vector<BattleUnitData> heroes;
  for (const auto& hero : save.HeroUnitSaveDataList) heroes.push_back(hero.UnitData);
  std::vector<std::int64_t> distinct;
  for (std::int64_t id : BattleUtility::GetNeedDownloadBattleUnitAnimDataID(heroes, BattleUnitPathType::HERO))
    if (!std::ranges::count(distinct, id)) distinct.push_back(id);
  return distinct;
}

void RoomWelcome::ShowLoginBonus(const std::vector<std::int32_t>& loginBonusTableIds) {
  if (loginBonusTableIds.empty()) return;
  isLoginBonusActive = true;
  loginBonusManager->SetEndCallback({this, &RoomWelcome::EndLoginBonus});
  loginBonusManager->SetLoginData(loginBonusTableIds);
}

void RoomWelcome::EndLoginBonus() {
  *Common::SpineManager::IsDontTouch = false;
  isLoginBonusActive = false;
  noticePopup->Open();
}

void RoomWelcome::OfferSavedBattle() { TaskManager::StartCoroutine(CheckSavedBattle()); }

Task RoomWelcome::CheckSavedBattle() {
  const auto save = CommonUtility::LoadData<BattleSaveData>("BattleSave");
  if (!save) co_return;
  co_await BattleUtility::ExeConstructor({});

  Answer<> loaded;
  co_await APIManager::Get("battle/load_unit_data", loaded, {}, {{"unit_id_list", MissingMotions(*save)}});
  if (!loaded.Given()) co_return;
  const std::int64_t quest = save->QuestID;
  QuestDataManager::instance().CurrentStageInst = quest;
  const auto* battle = OwnRow<DB::UserBattle>([quest](const auto& row) { return row.quest_id == quest; });
  if (!battle || battle->suspend_wave <= 0 || !save->IsPaid(*battle)) co_return;
  co_await APIManager::Get("deck/get");
  co_await Until([this] { return IsRoomFree(); });
  decorationPanel->ShowResumeBattleUI();
}

// A quick player may have opened a popup or the editor meanwhile.
bool RoomWelcome::IsRoomFree() const {
  return !isLoginBonusActive && !Common::SpineManager::instance()->PopUpEnabled() && SceneStateManager::InDefaultMode();
}
