#pragma once
#include "battle/sim/battle_unit_path.h"

class BattleUnit;
struct BattleUnitAnimationData;
struct BattleUnitData;
struct SpecialAttackEffectScriptObject;
enum class BuffType : int;

// Gives the shadow of its figure another colour.
class BattleUnitShadow : public Component {
 public:
  FIELDS(ShadowColor)
  Colour ShadowColor{0, 0, 0, .5f};

 protected:
  void OnCreate() override;
};

// Figures, motions and small effects of fighters, for battles and for the screens that show fighters.
namespace BattleUtility {
inline const std::string BATTLE_SAVE_FILE_NAME = "BattleSave";

inline constexpr float FLY_TIME = 20;
inline constexpr float CHARACTER_HEIGHT = 2;
inline constexpr int SKILL_ATTACK_NUM = 5;
inline constexpr int MAX_BATTLE_UNIT_ANIM_DATA_NUM = 35;
inline constexpr Colour ShadowColor{0, 0, 0, .5f};

// ---- the three tables ----

// Whether the list of figures and the timelines have been fetched. Asking starts the loads that are missing, so a wait
// for it survives scene changes. A table that could not be fetched is empty until a later scene asks again.
bool IsInit();

// The next IsInit asks for what could not be fetched.
void AskAgain();

// Waits for IsInit.
Task ExeConstructor(Callback<void()> ready);

const ::BattleUnitPath& BattleUnitPath();
SpecialAttackEffectScriptObject& SpecialAttackEffectData();
SpecialAttackEffectScriptObject& CutInEffectData();

// ---- figures; a task that gives none could not load it ----

// An unknown hero is shown as hero 201, an unknown enemy or boss as any enemy.
const ::BattleUnitPath::ResourcePath& GetBattleUnitPrefabPath(const std::string& unit, BattleUnitPathType type);
const ::BattleUnitPath::ResourcePath& GetBattleUnitPrefabPath(std::int64_t costume);

// The entry that editors keep for one unit; `done` gets null when there is none.
void GetBattleUnitPrefabPath(const std::string& unit, int type, Callback<void(BattleUnitResourcePath*)> done);

// How a figure is made.
struct FigureOptions {
  bool showBoneFollow = true;                            // with the effects on its bones, where there are any
  Callback<bool()> waitForSetBoneFollow{};               // they come when this is true
  Callback<void(const std::string&)> assetBundleName{};  // hears the path that is loaded
};

// A new figure at the top of the scene.
TaskOf<Ref<Object>> GetBattleUnitGo(std::int64_t costume, FigureOptions options = {});
TaskOf<Ref<Object>> GetBattleUnitGo(std::string unit, BattleUnitPathType type, FigureOptions options = {});
TaskOf<Ref<Object>> GetMyRoomUnitGo(std::string hero, Callback<void(const std::string&)> assetBundleName = {});

// Colours the shadow of a figure.
void BattleUnitInit(Ref<Object> figure, Colour shadow = ShadowColor);

// Hangs an entry's effects on the figure's bones. Nothing in a scene without an EffectManager.
Task SetBoneFollow(Ref<Object> figure, ::BattleUnitPath::ResourcePath entry, Callback<bool()> wait = {});

// The hero who wears it, with three digits.
std::string GetBattleUnitDressHeroID(std::int64_t costume);

// 3 for "3_2".
std::uint32_t GetBattleUnitID(const std::string& unit);

// ---- what happens at which moment of a motion ----

// 32 for the hero "3_2"; enemies count from 10000, bosses from 20000.
std::uint32_t GetBattleUnitAnimID(const std::string& unit, BattleUnitPathType type);

// Those of these units that have not been read yet. type: HERO for a deck, ENEMY for enemies and bosses.
std::vector<std::uint32_t> GetNeedDownloadBattleUnitAnimDataID(const std::vector<BattleUnitData>& units,
                                                               BattleUnitPathType type);

// Reads their rows of DB::SerialData. Records are kept for the run and never move.
void GetBattleUnitAnimData(const std::vector<std::uint32_t>& animIDs);

// An empty record for a unit without a readable row.
const BattleUnitAnimationData& GetBattleUnitAnimData(const std::string& unit, BattleUnitPathType type);
const BattleUnitAnimationData& GetBattleUnitAnimData(std::int64_t costume);

// For editors: what has been read under this id, else a new record.
BattleUnitAnimationData& GetBattleUnitAnimData(std::uint32_t animID);

// For editors: reads every row anew, over what they have changed.
void GetBattleAllUnitAnimData(Callback<void()> done = {});

// A record from the text of a row. None: it is none, which is logged.
template <class T>
std::optional<T> deserialize(const std::string& target) {
  const std::optional<std::string> text = Unbase64(target);
  std::optional<T> record = text ? Json::Read<T>(*text) : std::nullopt;
  if (!record) Log::Error("unreadable row of serial_data: " + target.substr(0, 24));
  return record;
}

// ---- small effects ----

// The look and sound of a raised, lowered or healed value. A unit shows one a second.
void PlayBuffEffect(Ref<BattleUnit> unit, BuffType type, bool isBuff);

// Shows a template on the unit; PlayBuffEffect shows nothing on it for checkTime seconds.
void LoadAndAttachEffect(const std::string& path, Ref<BattleUnit> unit, float lifeTime, float checkTime);

// What a trap's damage looks like.
inline const std::string TRAP_HIT_EFFECT = "Assets/AssetBundle/Effects/Battle/Prefabs/Bosses/Ef_Hit_Purple.prefab";

void PreLoadBuffEffect();

// Forgets which units have just shown an effect.
void ClearData();

// ---- others ----

// Draws the pictures below an object now, so that its first showing does not hold up a frame of the fight.
void PreparePictures(Ref<Object> object);

void PlaySound(const std::string& sheet, const std::string& cue);

// All have ended; an empty list has.
bool IsAnimFin(const std::vector<Ref<Animator>>& animators);
bool IsAnimFin(Ref<Animator> animator, int layer = 0);

// The number of a hero's lines in sheets that all share, 1 to 21.
int UnitIdToVoiceID(std::int64_t hero);

std::string GetBattleSaveFilePath();
std::string GetBattleBackgroundPrefabPath();

// As DB::Quest::type; the quests of the tutorial need no row.
int GetStageType(std::int64_t quest);
}  // namespace BattleUtility
