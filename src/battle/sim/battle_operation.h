#pragma once
#include "battle/sim/units/battle_unit_data.h"
#include "net/records/names.h"
struct LinkDataInst;

// The battle's news. HERO_HP_CHANGED, HERO_SKILL_VALUE_CHANGED and HERO_BUFF_STATUS_CHANGED come for enemies too.
// HPBAR_CREATED: a fighter has its figure, and whoever shows bars makes one for it.
ENUM(BattleOperation, BATTLE_START, BATTLE_START_END, QUEST_TALK, QUEST_TALK_END, WAVE_CHANGE_START, WAVE_CHANGE_END,
     LINK_BONUS_OCCUR, HPBAR_CREATED, SKILL_AUTO_CHANGED, SKILL_START, SKILL_END, SPECIAL_ATTACK_VALUE_CHANGED,
     SPECIAL_ATTACK_START, SPECIAL_ATTACK_END, VIEW_SPECIAL_ATTACK_NAME, HERO_HP_CHANGED, HERO_SKILL_VALUE_CHANGED,
     HERO_BUFF_STATUS_CHANGED, TOWARD_NEXT_WAVE, DISTRESS_TRAP_WARNING, DISTRESS_TRAP_OCCURED, GET_DROP_ITEM, POPUP_ON,
     POPUP_OFF, BATTLE_TIME_CHANGED, BATTLE_FAILURE, BATTLE_RESULT)

// What comes with the news; valid during the call.
struct BattlePayload {
  const DB::QuestTrap* trap = nullptr;             // DISTRESS_TRAP_OCCURED, DISTRESS_TRAP_WARNING (null: it has no row)
  const BattleUnitData::ItemInfo* item = nullptr;  // GET_DROP_ITEM
  std::string text{};                              // QUEST_TALK
  bool showDamageText = false;                     // HERO_HP_CHANGED; false: set, not by a blow or by healing
  int hpBefore = 0;                                // HERO_HP_CHANGED
  std::vector<LinkDataInst*> links{};              // LINK_BONUS_OCCUR
};
