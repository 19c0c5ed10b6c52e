// What is fetched behind the loading screen: first for the fighters, then for the special attack.
#include <fmt/format.h>

#include "assets/asset_bundle_manager.h"
#include "assets/audio_manager.h"
#include "battle/sim/battle_manager.h"
#include "battle/sim/battle_resources.h"
#include "battle/sim/flow/battle_skill_state.h"
#include "battle/sim/skills/skill_manager.h"
#include "battle/sim/special/battle_special_attack_state.h"
#include "battle/sim/special/special_attack_effect_manager.h"
#include "battle/sim/special_attack_data_manager.h"
#include "battle/sim/start/battle_setup.h"
#include "cards/card_data_manager.h"
#include "cards/card_status.h"

namespace {
BattleAnimType SkillMotionOf(const BattleUnitData& unit) {
  const DB::Skill* skill = SkillManager::instance().GetSkillData(unit.SkillID);
  if (skill && skill->skill_motion_id == SkillManager::ATTACK_MOTION) return BattleAnimType::SKILL_ATTACK;
  if (skill && skill->skill_motion_id == SkillManager::RECOVER_MOTION) return BattleAnimType::SKILL_RECOVER;
  return BattleAnimType::IDLE;
}

Task PreLoadSheet(std::string sheet) {
  Answer<> loaded;
  AudioManager::PreLoadAdb(sheet, loaded);
  co_await loaded;
}

// Waits for the description; its templates follow in the background.
Task PreLoadEffect(std::string name, EffectManager::EffectFolderType folder) {
  const Ref<EffectManager> effects = EffectManager::instance();
  if (!effects || name.empty()) co_return;
  if (EffectData2* effect = co_await effects->GetEffectData(name, folder))
    BattleManager::instance()->StartTask(effects->PreLoadEffectPrefab(effect));
}

// Sounds and effects that the keys of its attacks, its skill, its flinching and its fall name.
Task PreLoadUnit(BattleUnitData unit, bool heroOrEnemy) {
  using Key = BattleAnimKeyType;
  const BattleUnitAnimationData& motions =
      heroOrEnemy
          ? BattleUtility::GetBattleUnitAnimData(unit.ClothID)
          : BattleUtility::GetBattleUnitAnimData(BattleSetup::EnemyNameOf(unit), BattleSetup::PathTypeOf(unit, false));
  const auto folder = BattleSetup::EffectFolderOf(unit, heroOrEnemy);
  const auto keys = BattleUnitAnimation::GetAllBattleAnimKeyData(
      motions, {Key::EFFECT, Key::START_TO_ATTACK, Key::SOUND},
      {BattleAnimType::ATTACK, BattleAnimType::Attack2, SkillMotionOf(unit), BattleAnimType::DAMAGE,
       BattleAnimType::HEAVY_DAMAGE, BattleAnimType::DIE});
  for (const auto& key : keys) {
    if (key.Type == Key::SOUND)
      co_await PreLoadSheet(BattleAnimKeyData::GetSoundValue(key).sheet);
    else if (key.Type == Key::EFFECT)
      co_await PreLoadEffect(BattleAnimKeyData::GetEffectValue(key).name, folder);
    else
      co_await PreLoadEffect(BattleAnimKeyData::GetStartToAttackValue(key).name, folder);
  }

  if (const auto effects = EffectManager::instance(); effects && (heroOrEnemy || unit.IsBoss))
    co_await effects->InitializeSfx(BattleSkillState::BackgroundPath(unit, heroOrEnemy));
}

// A figure's pictures are drawn once and shared. A spare copy has them drawn now, and keeps them for the scene.
// preparing: those under way; several are read at a time. False: there is none.
TaskOf<bool> PreLoadFigure(BattleUnitData unit, bool heroOrEnemy, Ref<Object> spares,
                           std::vector<TaskHandle>* preparing) {
  const std::string name = heroOrEnemy ? std::to_string(unit.ClothID) : BattleSetup::EnemyNameOf(unit);
  const BattleUnitPathType kind = BattleSetup::PathTypeOf(unit, heroOrEnemy);
  const std::string label = fmt::format("{} {}", ToText(kind), name);
  if (spares->Child(label)) co_return true;

  BattleUtility::FigureOptions bare;
  bare.showBoneFollow = false;
  const Ref<Object> spare = co_await (heroOrEnemy ? BattleUtility::GetBattleUnitGo(unit.ClothID, bare)
                                                  : BattleUtility::GetBattleUnitGo(name, kind, bare));
  if (!spare) co_return false;
  spare->name = label;
  spare->SetParent(spares);
  if (const Ref<Figure> figure = spare->GetBelow<Figure>(WithHidden))
    preparing->push_back(BattleManager::instance()->StartTask(figure->Prepare()));
  co_return true;
}

// False: one of them has no figure.
TaskOf<bool> PreLoadFighters(std::vector<BattleUnitData> heroes, std::vector<BattleUnitData> enemies,
                             Ref<Object> spares) {
  std::vector<TaskHandle> preparing;
  for (const BattleUnitData& hero : heroes) {
    co_await PreLoadUnit(hero, true);
    if (!co_await PreLoadFigure(hero, true, spares, &preparing)) co_return false;
    if (const DB::Card* card = CardDataManager::instance().GetCard(hero.CardID))
      AssetBundleManager::GetCardDeckThumbnail(card->asset_id, "S", Callback<void(Shared<Picture>)>());
  }
  for (const BattleUnitData& enemy : enemies) {
    co_await PreLoadUnit(enemy, false);
    if (!co_await PreLoadFigure(enemy, false, spares, &preparing)) co_return false;
  }
  while (std::ranges::any_of(preparing, &TaskHandle::Running)) co_await NextFrame();
  co_return true;
}
}  // namespace

TaskOf<bool> BattleSetup::preLoadEffectData(std::vector<BattleUnitData> heroDataList, std::vector<WaveData> waveList) {
  BattleUtility::PreLoadBuffEffect();
  AudioManager::PreLoadAdb("VO_SpSkill");
  const Ref<Object> spares = Object::Create("SpareFigures");
  spares->SetActive(false);
  const bool complete = co_await PreLoadFighters(heroDataList, GetWaveEnemyList(waveList), spares);
  if (!complete) Destroy(spares);  // the next try begins anew
  co_return complete;
}

Task BattleManager::InitializeResources(std::int64_t specialAttackID, std::vector<BattleUnitData> listData) {
  const ::SpecialAttackData& special = SpecialAttackDataManager::instance().GetSpecialAttackData(specialAttackID);
  if (BattleSpecialAttackState::ShowsDeckHeroes(special.SpecialAttackID)) {
    for (const BattleUnitData& hero : listData) {
      const DB::Card* card = CardDataManager::instance().GetCard(hero.CardID);
      if (!card) continue;
      const int bloom = UserCardUtility::IsUserCardBloom(hero.UserCardID, hero.CardID);
      const Shared<Picture> picture = co_await AssetBundleManager::LoadPicture(
          fmt::format("Assets/AssetBundle/Images/Card/L/CardL{}_{}.png", card->asset_id, bloom));
      if (picture) StartTask(waitForInit(hero, picture), "waitForInit");
    }
  }

  const Ref<SpecialAttackEffectManager> player = SpecialAttackEffectManager::instance();
  if (!player) co_return;
  for (const auto& [type, name] : special.SpecialAttackEffectNameList)
    if (const auto* timeline = player->GetSpecialAttackEffectData(name, int(type))) co_await player->PreLoad(*timeline);
}

// The pictures are there before the state that shows them.
Task BattleManager::waitForInit(BattleUnitData battleUnitData, Shared<Picture> picture) {
  co_await Until([this] { return bool(BattleFSM); });
  BattleFSM->GetState<BattleSpecialAttackState>(Flow::SPECIAL_ATTACK)->OnCutInTextureLoadedFin(battleUnitData, picture);
}
