#include "battle/screens/running_battle.h"

#include <fmt/format.h>

#include "app/const.h"
#include "battle/sim/battle_manager.h"
#include "battle/sim/quest/drop_item_manager.h"
#include "battle/stage/prepare_battle_scene.h"
#include "battle/stage/stage_data_manager.h"
#include "net/models.h"

namespace RunningBattle {
const DB::Model::Quest& Quest() {
  static const DB::Model::Quest unknown;
  const DB::Model::Quest* quest = StageDataManager::instance().GetQuest(BattleManager::instance()->QuestID);
  return quest ? *quest : unknown;
}

StageType Type() { return StageType(Quest().type); }

const std::vector<Ref<BattleUnit>>& Heroes() { return BattleManager::instance()->WaveBattle->HeroBattleUnitList; }

void ShowBoss(Ref<Text> name, Ref<Text> level) {
  name->text = Quest().name;
  level->text = fmt::format("Lv.{}", BattleManager::instance()->QuestLv);
  level->GetObject().SetActive(Type() != StageType::EVENT_BOSS || Quest().IsEventSpecialBoss());
}

void ShowDrops(Ref<Text> kiseki, Ref<Text> gold, Ref<Text> silver, Ref<Text> copper) {
  const DropItemManager& drops = *BattleManager::instance()->DropItemMgr;
  const DropItemManager::Boxes boxes = drops.GetItemNum();
  kiseki->text = std::to_string(drops.GetOwnedItemNum(int(Utility::Const::ItemType::KISEKI), 0));
  gold->text = std::to_string(boxes.goldNum);
  silver->text = std::to_string(boxes.silverNum);
  copper->text = std::to_string(boxes.copperNum);
}

void SetReturnTarget() {
  *PrepareBattleScene::ToStageType = Type();
  *PrepareBattleScene::ToQuestID = BattleManager::instance()->QuestID;
  *PrepareBattleScene::ToEventID = BattleManager::instance()->EventID;
}
}  // namespace RunningBattle
