// The tables of battles, and the figures and motions that they lead to.
#include "battle/sim/battle_resources.h"

#include <algorithm>

#include <fmt/format.h>

#include "app/common_utility.h"
#include "app/task_manager.h"
#include "app/texts.h"
#include "assets/asset_bundle_manager.h"
#include "battle/sim/special/special_attack_effect_data.h"
#include "battle/sim/units/battle_anim_data.h"
#include "battle/sim/units/battle_unit_data.h"
#include "net/models.h"
#include "net/records/cards.h"
#include "net/records/items.h"
#include "net/table_manager.h"

REGISTER(BattleUnitPath::AttachEffectData, void)
REGISTER(BattleUnitPath::ResourcePath, void)
REGISTER(BattleUnitPath, void)
REGISTER(BattleUnitResourcePath, BattleUnitPath::ResourcePath)
REGISTER(BattleUnitShadow, Component)

void BattleUnitShadow::OnCreate() { BattleUtility::BattleUnitInit(&GetObject(), ShadowColor); }

namespace {
using Entry = BattleUnitPath::ResourcePath;

const std::string kTables = "Assets/AssetBundle/ScriptableObject/";
const std::string kDefaultHero = "201";

// A data asset that is kept for the run, whatever becomes of its bundle.
template <class T>
struct Table {
  T data;
  bool loaded = false;
  bool answered = false;  // loaded, or refused
};

struct Resources {
  Table<BattleUnitPath> figures;
  Table<SpecialAttackEffectScriptObject> specialAttacks, cutIns;
  bool listening = false;
  bool askedInThisScene = false;  // a scene change forgets loads that still wait for their turn
  std::map<std::uint32_t, BattleUnitAnimationData> battleUnitAnimDataDict;
};

Lasting<Resources> resources;

template <class T>
void Fetch(Table<T>* table, const std::string& file) {
  if (table->loaded) return;
  table->answered = false;
  auto finish = [table, file](Ref<DataAsset> asset) {
    table->answered = true;
    if (table->loaded) return;
    const T* data = asset ? asset->As<T>() : nullptr;
    if (!data) {
      Log::Error("no table " + file);
      return;
    }
    table->data = *data;
    table->loaded = true;
  };
  AssetBundleManager::GetObject<DataAsset>(kTables + file, {anyone, finish}, {anyone, [finish] { finish({}); }});
}

const Entry* FindEntry(const std::vector<Entry>& entries, const std::string& unit) {
  auto found = std::find_if(entries.begin(), entries.end(), [&unit](const Entry& e) { return e.UnitID == unit; });
  return found == entries.end() ? nullptr : &*found;
}

const Entry& OrEmpty(const Entry* entry) {
  static const Entry empty;
  return entry ? *entry : empty;
}

const Entry& DefaultHero() { return OrEmpty(FindEntry(resources->figures.data.ResourcePathList, kDefaultHero)); }

TaskOf<Ref<Object>> MakeFigure(Entry entry, BattleUnitPathType type, BattleUtility::FigureOptions options) {
  options.assetBundleName(entry.PrefabPath);
  Ref<Object> figure;
  if (!entry.PrefabPath.empty()) figure = co_await AssetBundleManager::LoadObject(entry.PrefabPath);
  if (!figure) {
    Log::Error("no figure " + entry.PrefabPath);
    const bool hasStandIn = type == BattleUnitPathType::HERO && entry.PrefabPath != DefaultHero().PrefabPath;
    if (!hasStandIn) co_return figure;
    co_return co_await MakeFigure(DefaultHero(), type, options);
  }
  if (options.showBoneFollow && !entry.EffectDataList.empty())
    TaskManager::StartCoroutine(BattleUtility::SetBoneFollow(figure, entry, options.waitForSetBoneFollow));
  BattleUtility::BattleUnitInit(figure);
  co_return figure;
}

void ReadAnimData(const DB::SerialData& row) {
  if (auto record = BattleUtility::deserialize<BattleUnitAnimationData>(row.data))
    resources->battleUnitAnimDataDict.try_emplace(record->BattleUnitID, std::move(*record));
}
}  // namespace

namespace BattleUtility {
bool IsInit() {
  Resources& all = *resources;
  if (!std::exchange(all.listening, true))
    Scenes::loaded.Add([](const std::string&, LoadMode) { resources->askedInThisScene = false; });
  if (!std::exchange(all.askedInThisScene, true)) {
    Fetch(&all.figures, "BattleUnitPath.asset");
    Fetch(&all.specialAttacks, "SpecialAttackEffectData.asset");
    Fetch(&all.cutIns, "CutInEffectData.asset");
  }
  return all.figures.answered && all.specialAttacks.answered && all.cutIns.answered;
}

void AskAgain() { resources->askedInThisScene = false; }

Task ExeConstructor(Callback<void()> ready) {
  co_await Until(&IsInit);
  ready();
}

const ::BattleUnitPath& BattleUnitPath() { return resources->figures.data; }

SpecialAttackEffectScriptObject& SpecialAttackEffectData() { return resources->specialAttacks.data; }

SpecialAttackEffectScriptObject& CutInEffectData() { return resources->cutIns.data; }

// ---- figures --------------------------------------------------------------------------------------------------------

const Entry& GetBattleUnitPrefabPath(const std::string& unit, BattleUnitPathType type) {
  const ::BattleUnitPath& paths = BattleUnitPath();
  if (type == BattleUnitPathType::HERO) {
    const Entry* hero = FindEntry(paths.ResourcePathList, unit);
    return hero ? *hero : DefaultHero();
  }
  const std::vector<Entry>& enemies = paths.EnemyResourcePathList;
  const Entry* found = FindEntry(type == BattleUnitPathType::BOSS ? paths.BossResourcePathList : enemies, unit);
  if (found || enemies.empty()) return OrEmpty(found);
  return enemies[std::size_t(Random::Int(0, int(enemies.size())))];
}

const Entry& GetBattleUnitPrefabPath(std::int64_t costume) {
  const DB::Dress* dress = TableManager<DB::Dress>::Get(costume);
  if (!dress) return DefaultHero();
  for (const Entry& entry : BattleUnitPath().ResourcePathList) {
    if (Contains(entry.PrefabPath, dress->spine_id)) return entry;
  }
  return DefaultHero();
}

void GetBattleUnitPrefabPath(const std::string& unit, int type, Callback<void(BattleUnitResourcePath*)> done) {
  constexpr const char* kFolders[] = {"Units", "Enemies", "Bosses"};
  const char* folder = std::size_t(type) < std::size(kFolders) ? kFolders[type] : "";
  auto finish = [done](Ref<DataAsset> asset) { done(asset ? asset->As<BattleUnitResourcePath>() : nullptr); };
  AssetBundleManager::GetObject<DataAsset>(fmt::format("{}BattleUnitPathData/{}/{}.asset", kTables, folder, unit),
                                           {anyone, finish}, {anyone, [finish] { finish({}); }});
}

TaskOf<Ref<Object>> GetBattleUnitGo(std::int64_t costume, FigureOptions options) {
  co_await Until(&IsInit);
  co_return co_await MakeFigure(GetBattleUnitPrefabPath(costume), BattleUnitPathType::HERO, options);
}

TaskOf<Ref<Object>> GetBattleUnitGo(std::string unit, BattleUnitPathType type, FigureOptions options) {
  co_await Until(&IsInit);
  co_return co_await MakeFigure(GetBattleUnitPrefabPath(unit, type), type, options);
}

TaskOf<Ref<Object>> GetMyRoomUnitGo(std::string hero, Callback<void(const std::string&)> assetBundleName) {
  const std::string path = "Assets/AssetBundle/Spines/Units/MyRoom/" + hero + "/A001/spine.prefab";
  const Ref<Object> figure = co_await AssetBundleManager::LoadObject(path);
  if (!figure) co_return figure;
  assetBundleName(path);
  BattleUnitInit(figure);
  co_return figure;
}

void BattleUnitInit(Ref<Object> figure, Colour shadow) {
  if (Ref<Figure> body = figure ? figure->GetBelow<Figure>(WithHidden) : Ref<Figure>())
    body->SetColour("shadow", shadow);
}

Task SetBoneFollow(Ref<Object> figure, Entry entry, Callback<bool()> wait) {
  co_await Until([&wait] { return !wait || wait(); });
  if (!figure) co_return;
  const Ref<Object> holder = Object::Create("BoneFollow", figure);
  for (const auto& worn : entry.EffectDataList) {
    const Ref<EffectManager> effects = EffectManager::instance();
    if (!effects) co_return;
    const EffectData2* effect = co_await effects->GetEffectData(worn.EffectName, worn.FolderType);
    effects->Spawn(effect, holder, false);
  }
}

std::string GetBattleUnitDressHeroID(std::int64_t costume) {
  const DB::Dress* dress = TableManager<DB::Dress>::Get(costume);
  return fmt::format("{:03}", dress ? dress->hero_id : costume / 10000);
}

std::uint32_t GetBattleUnitID(const std::string& unit) { return std::uint32_t(FirstNumberIn(unit)); }

// ---- motions --------------------------------------------------------------------------------------------------------

std::uint32_t GetBattleUnitAnimID(const std::string& unit, BattleUnitPathType type) {
  constexpr std::uint32_t kIdsOfEachType = 10000;
  const std::vector<std::int64_t> numbers = NumbersIn(unit);
  std::uint32_t id = GetBattleUnitID(unit);
  if (numbers.size() > 1) id = id * 10 + std::uint32_t(numbers[1]);
  return id + kIdsOfEachType * std::uint32_t(type);
}

std::vector<std::uint32_t> GetNeedDownloadBattleUnitAnimDataID(const std::vector<BattleUnitData>& units,
                                                               BattleUnitPathType type) {
  std::vector<std::uint32_t> missing;
  for (const BattleUnitData& unit : units) {
    const BattleUnitPathType enemyType = unit.IsBossUnit ? BattleUnitPathType::BOSS : BattleUnitPathType::ENEMY;
    const std::uint32_t id = type == BattleUnitPathType::HERO
                                 ? GetBattleUnitAnimID(GetBattleUnitPrefabPath(unit.ClothID).UnitID, type)
                                 : GetBattleUnitAnimID(std::to_string(unit.HeroID), enemyType);
    if (!resources->battleUnitAnimDataDict.contains(id)) missing.push_back(id);
  }
  return missing;
}

void GetBattleUnitAnimData(const std::vector<std::uint32_t>& animIDs) {
  for (const DB::SerialData& row : TableManager<DB::SerialData>::GetData()) {
    if (std::find(animIDs.begin(), animIDs.end(), GetBattleUnitID(row.id)) != animIDs.end()) ReadAnimData(row);
  }
}

const BattleUnitAnimationData& GetBattleUnitAnimData(const std::string& unit, BattleUnitPathType type) {
  static const BattleUnitAnimationData empty;
  const std::uint32_t id = GetBattleUnitAnimID(unit, type);
  const auto& known = resources->battleUnitAnimDataDict;
  if (!known.contains(id)) GetBattleUnitAnimData(std::vector{id});
  return known.contains(id) ? known.at(id) : empty;
}

const BattleUnitAnimationData& GetBattleUnitAnimData(std::int64_t costume) {
  return GetBattleUnitAnimData(GetBattleUnitPrefabPath(costume).UnitID, BattleUnitPathType::HERO);
}

BattleUnitAnimationData& GetBattleUnitAnimData(std::uint32_t animID) {
  BattleUnitAnimationData& record = resources->battleUnitAnimDataDict[animID];
  record.BattleUnitID = animID;
  return record;
}

void GetBattleAllUnitAnimData(Callback<void()> done) {
  for (const DB::SerialData& row : TableManager<DB::SerialData>::GetData()) {
    if (auto record = deserialize<BattleUnitAnimationData>(row.data))
      GetBattleUnitAnimData(record->BattleUnitID) = *record;
  }
  done();
}

// ---- others ---------------------------------------------------------------------------------------------------------

void PreparePictures(Ref<Object> object) {
  for (Ref<Sprite> sprite : object->AllBelow<Sprite>(WithHidden)) {
    if (sprite->picture) sprite->picture->Prepare();
  }
  for (Ref<Image> image : object->AllBelow<Image>(WithHidden)) {
    if (image->picture) image->picture->Prepare();
  }
}

bool IsAnimFin(const std::vector<Ref<Animator>>& animators) {
  return std::all_of(animators.begin(), animators.end(), [](Ref<Animator> animator) { return IsAnimFin(animator); });
}

bool IsAnimFin(Ref<Animator> animator, int layer) { return !animator || animator->Finished(layer); }

int UnitIdToVoiceID(std::int64_t hero) {
  constexpr int kSpeakers[] = {201, 202, 203, 204, 205, 301, 302, 303, 304, 401, 402,
                               403, 404, 501, 502, 503, 601, 602, 603, 701, 702};
  const int* found = std::find(std::begin(kSpeakers), std::end(kSpeakers), hero);
  return found == std::end(kSpeakers) ? 1 : int(found - kSpeakers) + 1;
}

std::string GetBattleSaveFilePath() { return CommonUtility::SavePath(BATTLE_SAVE_FILE_NAME); }

std::string GetBattleBackgroundPrefabPath() { return "Battle/Prefabs/Background/Bg001"; }

int GetStageType(std::int64_t quest) {
  constexpr std::int64_t kTutorialSortie = 2001;
  if (const DB::Model::Quest* row = TableManager<DB::Model::Quest>::Get(quest)) return row->type;
  return quest == kTutorialSortie ? 2 : 1;
}
}  // namespace BattleUtility
