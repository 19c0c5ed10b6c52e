#include "battle/screens/results/encounter_special_boss_ui.h"
#include "assets/audio_manager.h"
#include "battle/stage/prepare_battle_scene.h"
#include "battle/stage/stage_data_manager.h"
#include "battle/stage/stage_look.h"
#include "net/models.h"
#include "net/records/events.h"
#include "ui/pop_up_manager.h"

REGISTER(EncounterSpecialBossUI, Component)

void EncounterSpecialBossUI::Initialize(const DB::Model::Quest& boss, std::int64_t event) {
  quest = &boss;
  eventID = event;
}

void EncounterSpecialBossUI::OnEnable() {
  if (!quest) return;
  const DB::UserSpecialRaid* raid = StageDataManager::instance().GetSpecialRaid(quest->id);
  const DB::EventBattle* battle = StageDataManager::instance().GetEventBattle(eventID, quest->id);
  AudioManager::Play("SE_Common", "SE_Battle_SpBattle");
  NameText->text = quest->name;
  LvText->text = std::to_string(raid ? raid->level : 1);
  StageLook::ShowBossStand(battle ? battle->boss_stand : "", CharacterImage, ShadowCharacterImage);
}

void EncounterSpecialBossUI::OnUpdate() {
  if (!quest || !TouchScreenGo->Active() || !Pointer::Pressed() || PopUpManager::GetOpenPopUpCount() > 0) return;
  *PrepareBattleScene::ToStageType = StageType::EVENT_BOSS;
  *PrepareBattleScene::ToQuestID = 0;
  *PrepareBattleScene::ToEventID = eventID;
  quest = nullptr;  // one tap is enough
  AppFw::SceneBase::currentScene->ChangeScene("PrepareBattleScene");
}
