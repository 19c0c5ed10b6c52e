// What the heroes bring into a battle from outside it. The order of the steps decides their values.
#include "app/team_info.h"
#include "battle/sim/battle_manager.h"
#include "battle/sim/battle_resources.h"
#include "battle/sim/start/battle_area_bonus.h"
#include "battle/sim/units/battle_unit.h"
#include "battle/stage/stage_data_manager.h"
#include "decks/link_data_manager.h"
#include "net/client_api.h"
#include "net/models.h"
#include "net/records/cards.h"
#include "net/table_manager.h"

namespace {
constexpr float perCent = .01f;
constexpr float favouredTeamFactor = 1.5f;
constexpr float forEver = -1;

// It is no healing, so no number shows.
void FillHP(Ref<BattleUnit> hero) {
  hero->IsShowDamageText = false;
  hero->SetCurrentHP(hero->CurrentMaxHP);
  hero->IsShowDamageText = true;
}

bool IsMember(const LinkData& link, std::int64_t member, const BattleUnitData& hero) {
  return (link.Target == LinkData::LinkTarget::HERO && member == hero.HeroID) ||
         (link.Target == LinkData::LinkTarget::CARD && member == hero.CardID);
}

void GiveLinkBuff(const LinkData& link, Ref<BattleUnit> hero) {
  if (link.LinkBonusType < LinkData::BonusType::HP || link.LinkBonusType > LinkData::BonusType::DEF) return;
  const BuffType type = LinkDataManager::GetBuffType(link.LinkBonusType);
  hero->AddBuff(
      BattleUnitBuffFactory::GetOrCreateBattleUintBuffBase(type, hero, hero, link.LinkBonusValue, forEver, 0, true));
  if (type == BuffType::HP) FillHP(hero);
  BattleUtility::PlayBuffEffect(hero, type, true);
}
}  // namespace

void BattleManager::InitializeLinkBonusEffect(bool playUIEffect) {
  for (const LinkDataInst* link : linkDataList)
    for (const std::int64_t member : link->LinkData.HeroIDList)
      for (const Ref<BattleUnit>& hero : WaveBattle->HeroBattleUnitList)
        if (hero->IsAlive() && IsMember(link->LinkData, member, hero->BattleUnitData))
          GiveLinkBuff(link->LinkData, hero);
  InitializeAreaTeamBonus();
  InitializeGondolaBonus();
  initializeFavorableTeam();
  if (playUIEffect) SendBattleCallback(BattleOperation::LINK_BONUS_OCCUR, {}, {.links = linkDataList});
}

void BattleManager::InitializeAreaTeamBonus() {
  BattleAreaBonus areas;
  areas.Init();
  for (const Ref<BattleUnit>& hero : WaveBattle->HeroBattleUnitList) {
    const BattleUnitData& base = hero->BattleUnitData;
    const DB::Unit* row = TableManager<DB::Unit>::Get(base.HeroID);
    const BattleAreaBonus::TeamBuff bonus = areas.GetTeamBuff(row ? row->team_id : 0);
    hero->CurrentMaxHP += int(bonus.hp * perCent * float(base.HP));
    FillHP(hero);
    hero->CurrentAttack += base.Attack * bonus.atk * perCent;
    hero->CurrentDefense += base.Defense * bonus.def * perCent;
  }
}

void BattleManager::InitializeGondolaBonus() {
  using namespace Utility::ClientAPI;
  for (const Ref<BattleUnit>& hero : WaveBattle->HeroBattleUnitList) {
    const BattleUnitData& base = hero->BattleUnitData;
    const float share = GetGondoraEffect(GeTGondoraLV(base.HeroID)) * perCent;
    hero->CurrentMaxHP += int(share * float(base.HP));
    FillHP(hero);
    hero->CurrentAttack += share * base.Attack;
    hero->CurrentDefense += share * base.Defense;
  }
}

void BattleManager::initializeFavorableTeam() {
  const DB::Model::Quest* quest = StageDataManager::instance().GetQuest(QuestID);
  if (!quest || quest->team_id < 1) return;
  for (const Ref<BattleUnit>& hero : WaveBattle->HeroBattleUnitList)
    if (TeamInfo::GetTeamId(TeamInfo::GetTeamTypeOfHero(hero->BattleUnitData.HeroID)) == quest->team_id)
      hero->CurrentAttack *= favouredTeamFactor;
}

void BattleManager::InitializeDistressTrap() {
  for (const WaveData& wave : WaveDataList) {
    if (wave.TrapID == 0) continue;
    const DB::QuestTrap* trap = TableManager<DB::QuestTrap>::Get(wave.TrapID);
    return SendBattleCallback(BattleOperation::DISTRESS_TRAP_WARNING, {}, {.trap = trap});
  }
}

void BattleManager::saveLinkBonusData() {
  linkBonus->clear();
  LinkDataManager& links = LinkDataManager::instance();
  for (const LinkDataInst* link : linkDataList) links.Read(link->LinkData.LinkID);
  links.SaveLinkBonusData();
}
