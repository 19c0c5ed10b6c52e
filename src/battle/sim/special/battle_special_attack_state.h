#pragma once
#include <map>

#include "battle/sim/flow/battle_fsm.h"
#include "battle/sim/units/battle_unit.h"

class SpecialAttackExtraData;
struct SpecialAttackData;

// The whole team strikes together: a cut-in and a motion play one after the other, and every HIT key hits all enemies.
// The damage is decided at the start; nobody falls before the end.
class BattleSpecialAttackState : public utility::State<BattleFSM> {
 public:
  FIELDS()
  void Enter() override;
  void Exit() override;

  // The general special attacks show the deck's own heroes, and one of them speaks.
  static bool ShowsDeckHeroes(std::int64_t specialAttackID);

  // The picture that the cut-in of a general special attack shows for this hero.
  void OnCutInTextureLoadedFin(const BattleUnitData& hero, Shared<Picture> picture);

  // Of the present hit; 0 for one that was not counted.
  int GetDamageValue(Ref<BattleUnit> target) const;

 protected:
  void OnDestroy() override;

 private:
  void initializeSpecialAttackDamage();
  void playEffect();
  void onEffectFin();
  void onSpecialAttackKeyEventOccured(int keyType);
  void hitAll();

  void modifySpecialAttackPrefab(Ref<Object> object);
  void changeCutIn(Ref<Object> cutIn);
  void fillPlaceholder(Ref<Object> placeholder);
  bool onSoundPlay(const std::string& sheet, const std::string& cue);

  const SpecialAttackData* specialAttackData = nullptr;                  // null while none is playing
  std::vector<Ref<BattleUnit>> heroBattleUnitList, enemyBattleUnitList;  // who lived as it began
  Ref<SpecialAttackExtraData> sides;                                     // their figures
  std::size_t currentEffectIndex = 0;
  std::size_t modifyEffectNameNum = 0;                       // the hero for the next placeholder
  std::map<std::uint32_t, std::vector<int>> DamageDict;      // by the target's Id; used from the back
  std::map<std::uint32_t, Shared<Picture>> cutInSpriteDict;  // by hero
  float oriSpeed = 1;
  std::optional<std::uint32_t> heroVoiceID;
  int hitNum = 0;  // still to come
};
