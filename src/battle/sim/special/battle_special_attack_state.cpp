#include "battle/sim/special/battle_special_attack_state.h"

#include <algorithm>

#include <fmt/format.h>

#include "app/common_utility.h"
#include "battle/sim/battle_manager.h"
#include "battle/sim/battle_utility.h"
#include "battle/sim/quest/challenge_system.h"
#include "battle/sim/special/special_attack_effect_manager.h"
#include "battle/sim/special_attack_data_manager.h"
#include "cards/card_status.h"
#include "net/records/cards.h"
#include "net/table_manager.h"
#include "ui/showing.h"

REGISTER(BattleSpecialAttackState, utility::StateBase)

namespace {
constexpr std::size_t kTeamSize = 5;

const SpecialAttackEffectData* TimelineOf(const SpecialAttackData::Data& entry) {
  return SpecialAttackEffectManager::instance()->GetSpecialAttackEffectData(entry.Name, int(entry.Type));
}

int CountHits(const SpecialAttackData& attack) {
  int hits = 0;
  for (const SpecialAttackData::Data& entry : attack.SpecialAttackEffectNameList) {
    const SpecialAttackEffectData* timeline = TimelineOf(entry);
    if (!timeline || entry.Type == SpecialAttackType::CUT_IN) continue;
    for (const SpecialAttackKeyFrameData& frame : timeline->KeyFrameList) {
      for (const TimelineUtility::KeyData& key : frame.KeyList) hits += key.Type == int(SpecialAttackKeyType::HIT);
    }
  }
  return hits;
}

std::vector<Ref<Object>> FiguresOf(const std::vector<Ref<BattleUnit>>& units) {
  std::vector<Ref<Object>> figures;
  for (Ref<BattleUnit> unit : units) figures.push_back(unit->UnitGo);
  return figures;
}

// The point of a card's picture that stands in the middle of its window.
Vec2 CutInPivot(const BattleUnitData& hero) {
  for (const DB::SkillCutinOffset& row : TableManager<DB::SkillCutinOffset>::GetData()) {
    if (row.card_id != hero.CardID) continue;
    const bool bloomed = UserCardUtility::IsUserCardBloom(hero.UserCardID, hero.CardID);
    const Vec2i point = bloomed ? Vec2i{row.evo_value_x, row.evo_value_y} : Vec2i{row.value_x, row.value_y};
    return Vec2(point) * (1 / 10000.f);
  }
  return {.5f, .5f};
}

// A double of a hero, who is hidden meanwhile, without what makes it fight.
void changePrefab(Ref<Object> hero, Ref<Object> parent, std::size_t index) {
  const Ref<Object> copy = Copy(hero, parent, Keep::Nothing);
  for (const char* part : {"BattleUnitMachine", "BoneFollow"}) {
    if (const Ref<Object> child = copy->Child(part)) DestroyNow(child);
  }
  copy->name = fmt::format("{:03}_show_eff", index + 1);
  copy->SetActive(true);
  BattleUtility::BattleUnitInit(copy);
}
}  // namespace

void BattleSpecialAttackState::Enter() {
  const Ref<BattleManager> director = BattleManager::instance();
  const SpecialAttackData* attack = director->SpecialAttackData;
  if (!attack || attack->SpecialAttackEffectNameList.empty()) {
    machine->SwitchState(BattleFSM::BattleState::BATTLE);
    return;
  }
  specialAttackData = attack;
  initializeSpecialAttackDamage();

  director->SendBattleCallback(BattleOperation::SPECIAL_ATTACK_START);
  heroVoiceID.reset();
  oriSpeed = director->Speed();
  director->SetSpeed(1);
  const Ref<SpecialAttackEffectManager> player = SpecialAttackEffectManager::instance();
  player->RegisterPrefabLoadChangeCallback({this, &BattleSpecialAttackState::modifySpecialAttackPrefab});
  player->RegisterSoundPlayCallback({this, &BattleSpecialAttackState::onSoundPlay});

  WaveBattle& wave = *director->WaveBattle;
  wave.AllBattleUnitsSwitchStateTo(UnitState::IDLE, {UnitState::BE_ATTACKED, UnitState::STAND, UnitState::DEAD});
  wave.ResetAllBattleUnitPrepareToDamageValue();
  heroBattleUnitList = BattleUtility::GetAllAliveBattleUnits(true, wave);
  for (Ref<BattleUnit> hero : heroBattleUnitList) hero->ShowHideUnitGo(false);

  if (!sides) sides = new SpecialAttackExtraData;
  sides->SelfGoList = FiguresOf(heroBattleUnitList);
  sides->EnemyGoList = FiguresOf(enemyBattleUnitList);
  currentEffectIndex = 0;
  playEffect();
}

void BattleSpecialAttackState::Exit() {
  if (!std::exchange(specialAttackData, nullptr)) return;
  const Ref<SpecialAttackEffectManager> player = SpecialAttackEffectManager::instance();
  player->UnRegisterPrefabLoadChangeCallback({this, &BattleSpecialAttackState::modifySpecialAttackPrefab});
  player->UnRegisterSoundPlayCallback({this, &BattleSpecialAttackState::onSoundPlay});
  player->RemoveObjects();  // in the frame in which the heroes come back: nobody is seen twice

  const Ref<BattleManager> director = BattleManager::instance();
  director->SetSpecialAttackValue(0);
  director->ChallengeSys->OnUseSpecialAttack();
  for (Ref<BattleUnit> hero : heroBattleUnitList) {
    hero->UpdateAttackInterval();
    hero->ShowHideUnitGo(true);
  }
  director->SetSpeed(oriSpeed);
  for (Ref<BattleUnit> enemy : enemyBattleUnitList) {
    enemy->ShowHideUnitGo(true);  // a timeline may have left it hidden
    if (enemy->CurrentHP() < 1) enemy->ToDeadState();
  }
  director->SendBattleCallback(BattleOperation::SPECIAL_ATTACK_END);
}

void BattleSpecialAttackState::OnDestroy() {
  if (sides) Destroy(sides);
}

// ---- playing --------------------------------------------------------------------------------------------------------

// Plays the next timeline that exists; after the last one the fight goes on.
void BattleSpecialAttackState::playEffect() {
  modifyEffectNameNum = 0;
  const auto& entries = specialAttackData->SpecialAttackEffectNameList;
  for (; currentEffectIndex < entries.size(); ++currentEffectIndex) {
    if (const SpecialAttackEffectData* timeline = TimelineOf(entries[currentEffectIndex])) {
      SpecialAttackEffectManager::instance()->Spawn(*timeline, {this, &BattleSpecialAttackState::onEffectFin}, sides,
                                                    {this, &BattleSpecialAttackState::onSpecialAttackKeyEventOccured});
      return;
    }
    Log::Error("no timeline " + entries[currentEffectIndex].Name);
  }
  machine->SwitchState(BattleFSM::BattleState::BATTLE);
}

void BattleSpecialAttackState::onEffectFin() {
  if (!specialAttackData) return;
  ++currentEffectIndex;
  playEffect();
}

void BattleSpecialAttackState::onSpecialAttackKeyEventOccured(int keyType) {
  if (!specialAttackData) return;
  if (SpecialAttackKeyType(keyType) == SpecialAttackKeyType::SPECIAL_ATTACK_NAME)
    BattleManager::instance()->SendBattleCallback(BattleOperation::VIEW_SPECIAL_ATTACK_NAME);
  else if (SpecialAttackKeyType(keyType) == SpecialAttackKeyType::HIT)
    hitAll();
}

// ---- damage ---------------------------------------------------------------------------------------------------------

void BattleSpecialAttackState::initializeSpecialAttackDamage() {
  const WaveBattle& wave = *BattleManager::instance()->WaveBattle;
  hitNum = CountHits(*specialAttackData);
  DamageDict.clear();
  enemyBattleUnitList = BattleUtility::GetAllAliveBattleUnits(false, wave);
  for (Ref<BattleUnit> enemy : enemyBattleUnitList) {
    BattleUnit::DamageType type{};
    const int total = BattleUtility::GetDamageValueBySpecialAttack(wave.HeroBattleUnitList.front(), enemy, type);
    DamageDict[enemy->Id()] = BattleUtility::SplitDamage(total, hitNum);
  }
}

void BattleSpecialAttackState::hitAll() {
  --hitNum;
  const auto strongest = std::max_element(heroBattleUnitList.begin(), heroBattleUnitList.end(),
                                          [](auto a, auto b) { return a->CurrentAttack < b->CurrentAttack; });
  if (strongest == heroBattleUnitList.end()) return;
  for (Ref<BattleUnit> enemy : enemyBattleUnitList)
    enemy->BeAttacked(*strongest, BattleUtility::AttackType::SPECIAL_ATTACK);
}

int BattleSpecialAttackState::GetDamageValue(Ref<BattleUnit> target) const {
  const auto parts = DamageDict.find(target->Id());
  const auto index = std::size_t(hitNum);
  return parts != DamageDict.end() && index < parts->second.size() ? parts->second[index] : 0;
}

// ---- the deck's own heroes ------------------------------------------------------------------------------------------

bool BattleSpecialAttackState::ShowsDeckHeroes(std::int64_t id) {
  return id == SpecialAttackDataManager::DEFAULT_SPECIAL_ATTACK_ID ||
         id == SpecialAttackDataManager::ANNIV1_SPECIAL_ATTACK_ID ||
         id == SpecialAttackDataManager::DISTRESS_SPECIAL_ATTACK_ID;
}

void BattleSpecialAttackState::OnCutInTextureLoadedFin(const BattleUnitData& hero, Shared<Picture> picture) {
  if (!picture) return;
  picture->pivot = CutInPivot(hero);
  picture->Prepare();
  cutInSpriteDict[hero.HeroID] = picture;
}

void BattleSpecialAttackState::modifySpecialAttackPrefab(Ref<Object> object) {
  if (!ShowsDeckHeroes(specialAttackData->SpecialAttackID)) return;
  if (NameHas(object, "Ef_CutIn_General")) {
    changeCutIn(object);
  } else if (NameHas(object, "GeneralCharacter") || NameHas(object, "General_Anniversary_Character") ||
             NameHas(object, "General_Distress_Character")) {
    fillPlaceholder(object);
  }
}

// The window "Common_3" shows the third hero in its child "Chara_03".
void BattleSpecialAttackState::changeCutIn(Ref<Object> cutIn) {
  const auto& heroes = BattleManager::instance()->WaveBattle->HeroBattleUnitList;
  for (Ref<Object> window : cutIn->Children()) {
    const std::vector<std::int64_t> numbers = NumbersIn(window->name);
    if (!NameHas(window, "Common") || numbers.empty()) continue;
    const auto index = std::size_t(numbers.back() - 1);
    if (index >= heroes.size()) continue;
    const auto picture = cutInSpriteDict.find(heroes[index]->BattleUnitData.HeroID);
    const Ref<Sprite> sprite = window->Get<Sprite>(fmt::format("Chara_{:02}", numbers.back()));
    if (sprite && picture != cutInSpriteDict.end()) sprite->picture = picture->second;
  }
}

void BattleSpecialAttackState::fillPlaceholder(Ref<Object> placeholder) {
  const auto& heroes = BattleManager::instance()->WaveBattle->HeroBattleUnitList;
  if (modifyEffectNameNum >= heroes.size()) return;
  if (const Ref<Object> hero = heroes[modifyEffectNameNum]->UnitGo) {
    CommonUtility::DestroyAllChilds(placeholder);
    changePrefab(hero, placeholder, modifyEffectNameNum);
  }
  modifyEffectNameNum = (modifyEffectNameNum + 1) % kTeamSize;
}

// Each hero has two lines in "VO_SpSkill": one for the cut-in, one for the blow.
bool BattleSpecialAttackState::onSoundPlay(const std::string& sheet, const std::string& cue) {
  if (sheet != "VO_GeneralCharacter" || !ShowsDeckHeroes(specialAttackData->SpecialAttackID)) return false;
  if (!heroVoiceID) {
    const auto& heroes = BattleManager::instance()->WaveBattle->HeroBattleUnitList;
    heroVoiceID = heroes[std::size_t(Random::LookInt(0, int(heroes.size())))]->BattleUnitData.HeroID;
  }
  const int line = 2 * BattleUtility::UnitIdToVoiceID(*heroVoiceID) - (cue == "VO_SpCMN_01" ? 1 : 0);
  BattleUtility::PlaySound("VO_SpSkill", fmt::format("VO_SpCMN_{:02}", line));
  return true;
}
