#pragma once
#include "battle/sim/effects/effect_manager.h"

ENUM(BattleUnitPathType, HERO, ENEMY, BOSS)

// Where the figures of battles lie: a data asset.
struct BattleUnitPath {
  // An effect that a figure always wears.
  struct AttachEffectData {
    FIELDS(FolderType, EffectName)
    EffectManager::EffectFolderType FolderType = EffectManager::EffectFolderType::ENEMY;
    std::string EffectName;
  };

  struct ResourcePath {
    FIELDS(UnitID, PrefabPath, AnimDataFileName, EffectDataList)
    std::string UnitID;  // "201"; enemies and bosses with three digits
    std::string PrefabPath;
    std::string AnimDataFileName;  // motions made of segments; "" for none
    std::vector<AttachEffectData> EffectDataList;
  };

  FIELDS(ResourcePathList, EnemyResourcePathList, BossResourcePathList)
  std::vector<ResourcePath> ResourcePathList, EnemyResourcePathList, BossResourcePathList;
};

// One entry as a data asset of its own, for editors.
struct BattleUnitResourcePath : BattleUnitPath::ResourcePath {
  FIELDS()
};
