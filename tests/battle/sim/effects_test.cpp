/*
 * Puts single effects on a staged battle and checks where their copies stand, how they move and
 * when they go, then checks that the world's figures, motions and tables load. The effect tests
 * build an attribute by hand, spawn it through the effect manager, let time pass, and look at the
 * particle systems below the object SFX or at the manager's count of copies in use. Tests that
 * provoke an error on purpose set errorsExpected. The last tests turn from the stage to the
 * lookups that lead from a unit's name or number to its prefab, motions and voice.
 */
#include "app/app_scene_manager.h"
#include "app/scenes.h"
#include "assets/asset_bundle_manager.h"
#include "battle/sim/battle_resources.h"
#include "net/records/cards.h"
#include "net/records/items.h"
#include "net/table_manager.h"
#include "support/on_stage.h"

namespace {
using Attribute = EffectAttribute;
using Folder = EffectManager::EffectFolderType;
using Around = EffectManager::CharacterAround;

const std::string kPrefabs = "Assets/AssetBundle/Effects/Battle/Prefabs/Other/";

class Effects : public OnStage {
 protected:
  static Attribute Spark() {
    Attribute spark;
    spark.PrefabName = kPrefabs + "Ef_Common_Spark.prefab";
    spark.Target = Attribute::TargetType::ENEMY;
    // Long enough to be there after a wait of half a second, and over after one and a half.
    spark.DestroyTime = 1;
    return spark;
  }

  // From the first hero against the first two enemies.
  void Play(const Attribute& attribute, float flySpeed = 0, Around around = Around::FRONT) {
    const EffectData2 effect{"made up", {attribute}};
    // Both enemies are handed over whatever the attribute's scope; the scope decides whether one
    // copy stands at the first, one between the two, or one at each.
    manager().Spawn(&effect, hero()->UnitGo, {hero()->UnitGo}, {enemy(0)->UnitGo, enemy(1)->UnitGo}, flySpeed, around,
                    false);
  }

  static EffectManager& manager() { return *EffectManager::instance(); }

  static std::vector<Ref<ParticleSystem>> Shown() { return FindObject("SFX")->AllBelow<ParticleSystem>(); }
};

TEST_F(Effects, StandAtTheirTargetsAndGoBackToThePool) {
  Begin();
  const Vec3 first = enemy(0)->UnitGo->Position(), second = enemy(1)->UnitGo->Position(), chest{0, .5f, 0};
  const std::pair<Attribute::ScopeType, std::vector<Vec3>> cases[] = {
      {Attribute::ScopeType::SINGLE, {first}},
      {Attribute::ScopeType::RANGE, {Lerp(first, second, .5f)}},
      {Attribute::ScopeType::MULTI, {first, second}}};
  for (const auto& [scope, places] : cases) {
    Attribute spark = Spark();
    spark.Scope = scope;
    Play(spark, 0, Around::ALLBACK);
    visit.Wait(.5);
    ASSERT_EQ(Shown().size(), places.size());
    // Sums, over the expected places, the way to the nearest copy. As the counts are equal, a sum
    // near 0 means that each place has its copy: were both copies of MULTI at the first enemy, the
    // gap to the second would remain.
    float distance = 0;
    for (Vec3 place : places) {
      float nearest = 100;
      for (auto copy : Shown()) nearest = std::min(nearest, Distance(copy->GetObject().Position(), place + chest));
      distance += nearest;
    }
    EXPECT_LT(distance, .001f) << ToText(scope);
    // Comes from the ALLBACK in the call of Play, whose default is FRONT.
    EXPECT_EQ(Shown().front()->order, -1);
    visit.Wait(1);
    EXPECT_EQ(manager().UsingSfxNum(), 0);
  }
}

TEST_F(Effects, AShotFliesAtItsSpeedAndIsTakenAwayEvenWhenItsHitEffectIsMissing) {
  Begin();
  Attribute shot = Spark();
  shot.Type = Attribute::SFXType::PROJECTILE;
  shot.HitEffectName = "NoSuchEffect";
  shot.DestroyTime = 0;
  // The way along x serves as the speed too, so the flight takes one second. With a way of 10, the
  // shot must be 5 from the hero after half a second, give or take 0.5.
  const float from = hero()->UnitGo->Position().x, way = enemy()->UnitGo->Position().x - from;
  Play(shot, way);  // one second
  visit.Wait(.5);
  ASSERT_EQ(Shown().size(), 1u);
  EXPECT_NEAR(Shown().front()->GetObject().Position().x, from + way / 2, way * .05);
  visit.Wait(3);
  EXPECT_TRUE(Shown().empty());
  // The hit effect that cannot be found costs one logged error, but must not leave the shot
  // hanging in the field.
  errorsExpected = 1;
}

TEST_F(Effects, ClearingTakesEveryCopyAwayButWhatAFigureWears) {
  Begin();
  Attribute worn = Spark();
  worn.Follow = true;
  worn.FollowBoneName = "torso";
  const EffectData2 aura{"aura", {worn}};
  manager().Spawn(&aura, hero(1)->UnitGo, false);
  manager().Spawn(&aura, hero(2)->UnitGo, true);
  BattleUtility::PlayBuffEffect(hero(), BuffType::ATK, true);
  BattleUtility::PlayBuffEffect(hero(), BuffType::DEF, false);  // too soon after the first
  visit.Wait(.5);
  // Three effects have begun and the DEF one was refused, yet two count: one of the three is
  // outside the manager's count.
  EXPECT_EQ(manager().UsingSfxNum(), 2);

  // A load that is cut off must not keep the next one waiting.
  manager().Spawn(kPrefabs + "Ef_Sp_Hats.prefab", hero()->UnitGo, 5, false);
  // No time passes between the spawn and this call, so that the clearing meets the load under way.
  manager().ClearAllUsingSfx();
  EXPECT_TRUE(Shown().empty());
  // Hidden objects are searched as well, so a copy that went back to the pool with its follower
  // still on it would be found here.
  EXPECT_TRUE(FindObject("SFX")->AllBelow<BoneFollower>(WithHidden).empty());
  EXPECT_TRUE(hero(1)->UnitGo->GetBelow<BoneFollower>());
  manager().Spawn(kPrefabs + "Ef_Sp_Hats.prefab", hero()->UnitGo, 5, false);
  visit.Wait(1);
  // Only the second spawn counts; if the load that was cut off still delivered its copy, there
  // would be two.
  EXPECT_EQ(manager().UsingSfxNum(), 1);
}

// Loads every figure of the list, and every effect that its keys name.
Task LoadEverything(std::vector<BattleUnitPath::ResourcePath> entries, BattleUnitPathType type, Folder folder) {
  // The list is a parameter by value, which the coroutine keeps in its own frame: entry stays
  // valid across each co_await, whatever becomes of the caller's list.
  for (const BattleUnitPath::ResourcePath& entry : entries) {
    EXPECT_TRUE(co_await BattleUtility::GetBattleUnitGo(entry.UnitID, type)) << entry.PrefabPath;
    const BattleUnitAnimationData& motions = BattleUtility::GetBattleUnitAnimData(entry.UnitID, type);
    EXPECT_FALSE(motions.BattleAnimDataList.empty()) << entry.UnitID;
    for (const BattleAnimClipData& motion : motions.BattleAnimDataList) {
      const auto keys = BattleUnitAnimation::GetAllBattleAnimKeyData(
          motions, {BattleAnimKeyType::EFFECT, BattleAnimKeyType::START_TO_ATTACK}, {motion.AnimType});
      for (const auto& key : keys) {
        // The effect's name ends at the first semicolon: "Ef_A;3" gives "Ef_A". Without a
        // semicolon, find returns npos and the whole text is the name.
        const std::string name = key.Value1.substr(0, key.Value1.find(';'));
        if (name.empty()) continue;
        const Ref<EffectManager> effects = EffectManager::instance();
        co_await effects->PreLoadEffectPrefab(co_await effects->GetEffectData(name, folder));
      }
    }
  }
}

TEST_F(Effects, EveryFighterOfTheWorldHasItsFigureMotionsAndEffects) {
  Begin();
  // Keeps the fight from running on while the loads take their time.
  battle->SetSpeed(0);
  const BattleUnitPath& paths = BattleUtility::BattleUnitPath();
  TaskHandle loads[] = {
      battle->StartTask(LoadEverything(paths.ResourcePathList, BattleUnitPathType::HERO, Folder::UNIT)),
      battle->StartTask(LoadEverything(paths.EnemyResourcePathList, BattleUnitPathType::ENEMY, Folder::ENEMY)),
      battle->StartTask(LoadEverything(paths.BossResourcePathList, BattleUnitPathType::BOSS, Folder::BOSS))};
  // All three loads have started before the first is waited for, so they run side by side.
  for (TaskHandle& load : loads) visit.WaitFor("the loads", {anyone, [&load] { return !load.Running(); }}, 300);

  constexpr int kBattleCostume = 2;
  for (const DB::Dress& costume : TableManager<DB::Dress>::GetData()) {
    if (costume.type != kBattleCostume) continue;
    EXPECT_EQ(BattleUtility::GetBattleUnitPrefabPath(costume.id).UnitID, std::to_string(costume.hero_id));
  }
}

TEST_F(Effects, TheTablesComeAlthoughASceneChangeForgetsTheirFirstLoad) {
  // With all slots taken, the three loads still wait for their turn when the scene changes.
  for (int i = 0; i < 40; ++i) AssetBundleManager::GetAny(kPrefabs + "Ef_Sp_Hats.prefab", {});
  // The forty requests come first, so the tables cannot be in yet.
  EXPECT_FALSE(BattleUtility::IsInit());
  AppSceneManager::ChangeScene<MenuTopScene>(true);
  visit.WaitForScene("MenuTopScene");
  visit.WaitFor("the tables", [] { return BattleUtility::IsInit(); });
  // No figure is listed as 999: a hero falls back to 201, and a boss still gets a path.
  EXPECT_EQ(BattleUtility::GetBattleUnitPrefabPath("999", BattleUnitPathType::HERO).UnitID, "201");
  EXPECT_FALSE(BattleUtility::GetBattleUnitPrefabPath("999", BattleUnitPathType::BOSS).PrefabPath.empty());

  // A record that cannot be read must end in an empty list of motions and one logged error.
  TableManager<DB::SerialData>::Get(202)->data = "not a record";
  EXPECT_TRUE(BattleUtility::GetBattleUnitAnimData("202", BattleUnitPathType::HERO).BattleAnimDataList.empty());
  errorsExpected = 1;
}

TEST(UnitNumbers, FollowTheirNames) {
  // Heroes keep their digits without the underscore, enemies start from 10000 and bosses from
  // 20000. So 013 becomes 10013, and equal names of different types do not collide.
  EXPECT_EQ(BattleUtility::GetBattleUnitAnimID("3_2", BattleUnitPathType::HERO), 32u);
  EXPECT_EQ(BattleUtility::GetBattleUnitAnimID("013", BattleUnitPathType::ENEMY), 10013u);
  EXPECT_EQ(BattleUtility::GetBattleUnitAnimID("105", BattleUnitPathType::BOSS), 20105u);
  EXPECT_EQ(BattleUtility::GetBattleUnitDressHeroID(79999), "007");
  for (auto [hero, voice] : {std::pair{201, 1}, {304, 9}, {501, 14}, {702, 21}, {999, 1}})
    EXPECT_EQ(BattleUtility::UnitIdToVoiceID(hero), voice);
}
}  // namespace
