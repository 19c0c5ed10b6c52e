#pragma once
#include "battle/sim/units/battle_unit.h"

ENUM(BattleUnitPathType, HERO, ENEMY, BOSS)

// Where figures and their motion data lie.
struct BattleUnitPath {
  struct ResourcePath {
    FIELDS(UnitID, PrefabPath, AnimDataFileName)
    std::string UnitID, PrefabPath, AnimDataFileName;
  };
  FIELDS(ResourcePathList, EnemyResourcePathList, BossResourcePathList)
  std::vector<ResourcePath> ResourcePathList, EnemyResourcePathList, BossResourcePathList;
};

// Figures, motion data and short effects of fighters.
namespace BattleUtility {
// Tables of figures and effects are loaded.
bool IsInit();

// Waits for that.
Task ExeConstructor(Callback<void()> ready);

// All have ended; an empty list has.
bool IsAnimFin(const std::vector<Ref<Animator>>&);

bool IsAnimFin(Ref<Animator>, int layer = 0);

// figures; a task that gives none could not load it
TaskOf<Ref<Object>> GetBattleUnitGo(std::int64_t costume);
TaskOf<Ref<Object>> GetBattleUnitGo(std::string unit, BattleUnitPathType);
TaskOf<Ref<Object>> GetMyRoomUnitGo(std::string hero);

// Effects that hang on its bones.
Task SetBoneFollow(Ref<Object> figure, BattleUnitPath::ResourcePath);

const BattleUnitPath::ResourcePath& GetBattleUnitPrefabPath(std::int64_t costume);
const BattleUnitPath::ResourcePath& GetBattleUnitPrefabPath(const std::string& unit, BattleUnitPathType);
std::string GetBattleUnitDressHeroID(std::int64_t costume);
std::uint32_t GetBattleUnitID(const std::string& unit);
std::uint32_t GetBattleUnitAnimID(const std::string& unit, BattleUnitPathType);
BattleUnitAnimationData& GetBattleUnitAnimData(std::int64_t id);
BattleUnitAnimationData& GetBattleUnitAnimData(const std::string& unit, BattleUnitPathType);
void GetBattleAllUnitAnimData(Callback<void()> done);
void GetNeedDownloadBattleUnitAnimDataID(const std::vector<BattleUnitData>&, BattleUnitPathType,
                                         std::vector<std::int64_t>& missing);

// Colour of its shadow.
void BattleUnitInit(Ref<Object> figure);

// Number of its lines in shared sheets.
int UnitIdToVoiceID(std::int64_t hero);

void PlayBuffEffect(Ref<BattleUnit>, BuffType, bool up);
void PreLoadBuffEffect();
void PlaySound(const std::string& sheet, const std::string& cue);
std::string GetBattleSaveFilePath();
void ClearData();
}  // namespace BattleUtility
