// The short looks and sounds of raised, lowered and healed values.
#include <set>

#include "app/task_manager.h"
#include "assets/audio_manager.h"
#include "battle/sim/battle_manager.h"
#include "battle/sim/battle_resources.h"
#include "battle/sim/units/battle_unit.h"
#include "ui/ui_common_utility.h"

namespace {
struct Look {
  const char* file;
  float checkTime;  // seconds in which the unit shows no other
  const char* cue;  // of "SE_Battle", or null

  std::string Path() const { return std::string("Assets/AssetBundle/Effects/Battle/Prefabs/Other/") + file; }
};

constexpr Look kBuff{"Ef_Common_Buff_01.prefab", 1, "GAME_SE_05BTL_0501_Eff_Buff"};
constexpr Look kDebuff{"Ef_Common_Debuff_01.prefab", 1, "GAME_SE_05BTL_0502_Eff_DeBuff"};
constexpr Look kCure{"Ef_Common_Cure_01.prefab", 1, "GAME_SE_05BTL_0500_Eff_Recovery"};
constexpr Look kRegeneration{"Ef_Common_Regene_01.prefab", 0, nullptr};
constexpr Look kRegenerationTick{"Ef_Common_Regene_02.prefab", 0, nullptr};
constexpr float kLifeTime = 5;

Lasting<std::set<std::uint32_t>> effectSet;  // figures whose check time runs, by Id

const Look* LookOf(BuffType type, bool isBuff) {
  switch (type) {
    case BuffType::ATK:
    case BuffType::DEF: return isBuff ? &kBuff : &kDebuff;
    case BuffType::HP_RECOVER:
    case BuffType::HP: return isBuff ? &kCure : nullptr;
    case BuffType::HP_REGENE: return &kRegeneration;
    case BuffType::HP_REGENE_OCCURED: return &kRegenerationTick;
  }
  return nullptr;
}

Task BlockFor(std::uint32_t figure, float seconds) {
  effectSet->insert(figure);
  co_await Seconds(seconds);
  effectSet->erase(figure);
}
}  // namespace

namespace BattleUtility {
void PlayBuffEffect(Ref<BattleUnit> unit, BuffType type, bool isBuff) {
  const Look* look = LookOf(type, isBuff);
  if (!look || !unit || !unit->UnitGo || effectSet->contains(unit->UnitGo->Id())) return;
  LoadAndAttachEffect(look->Path(), unit, kLifeTime, look->checkTime);
  if (look->cue) PlaySound("SE_Battle", look->cue);
}

void LoadAndAttachEffect(const std::string& path, Ref<BattleUnit> unit, float lifeTime, float checkTime) {
  const Ref<EffectManager> effects = EffectManager::instance();
  if (!effects || !unit || !unit->UnitGo) return;
  effects->Spawn(path, unit->UnitGo, lifeTime, true);
  TaskManager::StartCoroutine(BlockFor(unit->UnitGo->Id(), checkTime));
}

void PreLoadBuffEffect() {
  const Ref<EffectManager> effects = EffectManager::instance();
  const Ref<BattleManager> director = BattleManager::instance();
  if (!effects || !director) return;
  for (const Look& look : {kRegeneration, kRegenerationTick, kCure, kBuff, kDebuff})
    director->StartTask(effects->InitializeSfx(look.Path()));
  director->StartTask(effects->InitializeSfx(TRAP_HIT_EFFECT));
}

void ClearData() { effectSet->clear(); }

void PlaySound(const std::string& sheet, const std::string& cue) { AudioManager::Play(sheet, cue); }
}  // namespace BattleUtility
