#include "battle/sim/special_attack_data_manager.h"

#include <algorithm>

#include "app/common_utility.h"
#include "battle/sim/units/battle_unit.h"
#include "cards/card_data_manager.h"
#include "decks/deck_data.h"
#include "net/records/cards.h"
#include "net/records/player.h"
#include "net/table_manager.h"

REGISTER(SpecialAttackSaveData, void)

namespace {
// Who stands in a deck or in a battle.
struct Members {
  std::vector<std::int64_t> heroes, cards;

  bool Suffice(const SpecialAttackData& attack) const {
    const auto hasHero = [this](std::int64_t hero) { return std::ranges::count(heroes, hero) > 0; };
    const auto hasCard = [this](std::int64_t card) { return std::ranges::count(cards, card) > 0; };
    if (!attack.HeroList.empty() && std::ranges::all_of(attack.HeroList, hasHero)) return true;
    return std::ranges::count_if(attack.CardList, hasCard) >= attack.TargetNum;
  }
};

Members MembersOf(const DeckData& deck) {
  Members members{deck.GetHeroID(), {}};
  for (std::int64_t id : deck.CardIDList)
    if (const DB::UserCard* own = CardDataManager::instance().GetUserCard(id)) members.cards.push_back(own->card_id);
  return members;
}
}  // namespace

// ---- the catalogue --------------------------------------------------------------------------------------------------
void SpecialAttackDataManager::init() {
  saveData = CommonUtility::LoadData<SpecialAttackSaveData>(SAVE_DATA).value_or(SpecialAttackSaveData{});
}

void SpecialAttackDataManager::FollowMasterData() {
  if (!masterData_.Changed()) return;
  SpecialAttackDict.clear();
  createSpecialAttackData(DEFAULT_SPECIAL_ATTACK_ID, "ヒーローラッシュ",
                          "正義の力で哀しみを打ち砕く、ヒーローの力を集めた基本の必殺技", 10, "CutIn_General",
                          "General", 0);
  for (auto& hero : TableManager<DB::Unit>::GetData())
    for (SpecialAttackData* attack : NamedIn(hero.super_skill_id)) attack->HeroList.push_back(hero.id);
  for (auto& card : TableManager<DB::Card>::GetData())
    for (SpecialAttackData* attack : NamedIn(card.super_skill_id)) attack->CardList.push_back(card.id);
}

std::vector<SpecialAttackData*> SpecialAttackDataManager::NamedIn(const std::string& ids) {
  std::vector<SpecialAttackData*> named;
  for (std::int64_t id : NumbersIn(ids)) {
    const DB::SuperSkill* row = TableManager<DB::SuperSkill>::Get(id);
    if (!row) continue;
    if (!Listed(id))
      createSpecialAttackData(id, row->name, row->detail, float(row->coefficient), row->cutin_id, row->motion_id,
                              row->target_count);
    named.push_back(Listed(id));
  }
  return named;
}

SpecialAttackData& SpecialAttackDataManager::createSpecialAttackData(std::int64_t id, std::string name,
                                                                     std::string info, float motionCoeff,
                                                                     std::string cutIn, std::string motion,
                                                                     int targetNum, std::vector<std::int64_t> heroes) {
  FollowMasterData();
  SpecialAttackData& attack = records_.emplace_back();
  attack.SpecialAttackID = id;
  attack.Name = std::move(name);
  attack.Info = std::move(info);
  attack.MotionCoeff = motionCoeff;
  attack.HeroList = std::move(heroes);
  attack.TargetNum = targetNum;
  attack.SpecialAttackEffectNameList = {{SpecialAttackType::CUT_IN, std::move(cutIn)},
                                        {SpecialAttackType::SPECIAL_ATTACK, std::move(motion)}};
  if (!Listed(id)) SpecialAttackDict.push_back(&attack);
  return attack;
}

SpecialAttackData* SpecialAttackDataManager::Listed(std::int64_t id) const {
  const auto found = std::ranges::find(SpecialAttackDict, id, &SpecialAttackData::SpecialAttackID);
  return found == SpecialAttackDict.end() ? nullptr : *found;
}

const SpecialAttackData& SpecialAttackDataManager::GetSpecialAttackData(std::int64_t id) {
  FollowMasterData();
  const SpecialAttackData* attack = Listed(id);
  return attack ? *attack : *Listed(DEFAULT_SPECIAL_ATTACK_ID);
}

std::vector<const SpecialAttackData*> SpecialAttackDataManager::GetSpecialAttackDataList() {
  FollowMasterData();
  return {SpecialAttackDict.begin(), SpecialAttackDict.end()};
}

// ---- who can use them -----------------------------------------------------------------------------------------------
std::vector<const SpecialAttackData*> SpecialAttackDataManager::GetSpecialAttackDataList(const DeckData& deck) {
  const Members members = MembersOf(deck);
  std::vector<const SpecialAttackData*> attacks = GetSpecialAttackDataList();
  std::erase_if(attacks, [&](const SpecialAttackData* attack) { return !members.Suffice(*attack); });
  return attacks;
}

bool SpecialAttackDataManager::CanUseThisSpecialAttack(const DeckData& deck, std::int64_t id) {
  return deck.CardCount() == DeckData::MAX_CARD_NUM && MembersOf(deck).Suffice(GetSpecialAttackData(id));
}

bool SpecialAttackDataManager::CanUseThisSpecialAttack(const std::vector<Ref<BattleUnit>>& heroes, std::int64_t id) {
  Members members;
  for (const Ref<BattleUnit>& unit : heroes) {
    if (!unit) continue;
    if (unit->IsAlive()) members.heroes.push_back(unit->BattleUnitData.HeroID);
    members.cards.push_back(unit->BattleUnitData.CardID);
  }
  return members.Suffice(GetSpecialAttackData(id));
}

// ---- the gauge ------------------------------------------------------------------------------------------------------
int SpecialAttackDataManager::SpecialAttackValue() const { return saveData.SpecialAttackValue; }

void SpecialAttackDataManager::SetSpecialAttackValue(int value) {
  saveData.SpecialAttackValue = std::clamp(value, 0, MAX_SPECIAL_ATTACK_VALUE);
}

void SpecialAttackDataManager::Save() { CommonUtility::SaveData(SAVE_DATA, saveData); }
