#pragma once
#include "app/engine.h"
#include "battle/stage/stage_type.h"
#include "net/records/names.h"
class BattleUnit;

// What the pause, the questions around a defeat and the results all tell of the battle that is being fought.
namespace RunningBattle {
// An empty row when the table has none.
const DB::Model::Quest& Quest();

StageType Type();

// Living and fallen, in the order of the deck.
const std::vector<Ref<BattleUnit>>& Heroes();

// Name and level of a boss. The ordinary bosses of an event have no level.
void ShowBoss(Ref<Text> name, Ref<Text> level);

// What has been picked up so far.
void ShowDrops(Ref<Text> kiseki, Ref<Text> gold, Ref<Text> silver, Ref<Text> copper);

// The battle top will open with the list that this quest stands in.
void SetReturnTarget();
}  // namespace RunningBattle
