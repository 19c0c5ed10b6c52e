#include "tools/battle_visit.h"

#include "app/app_scene_manager.h"
#include "app/scenes.h"
#include "battle/sim/battle_manager.h"
#include "battle/sim/battle_utility.h"
#include "battle/sim/quest/quest_data_manager.h"
#include "decks/deck_edit_manager.h"
#include "net/api_manager.h"
#include "net/records/replies.h"
#include "tools/visit.h"

namespace BattleVisit {
namespace {
using Flow = BattleFSM::BattleState;

BattleManager& Battle() { return *BattleManager::instance(); }

bool IsSpecialAttackReady() {
  const WaveBattle& wave = *Battle().WaveBattle;
  return Battle().IsIn(Flow::BATTLE) && wave.EnemyAliveNum > 0 &&
         wave.HeroAliveNum == std::ssize(wave.HeroBattleUnitList) && Battle().CanUseSpecialAttack();
}
}  // namespace

void Start(Visit& visit, std::int64_t quest, std::int64_t event, int deck) {
  Answer<std::optional<API::BattleStart>> reply;
  APIManager::Instance().StartTask(
      APIManager::Get<API::BattleStart>("battle/start", reply, {}, {{"quest_id", quest}, {"no", deck + 1}}));
  visit.WaitFor("the start of the battle", {anyone, [reply] { return reply.Given() && !APIManager::IsRequesting(); }});
  *BattleManager::linkBonus = reply.await_resume().value_or(API::BattleStart{}).link_bonus;
  Enter(visit, quest, event, deck);
}

void Enter(Visit& visit, std::int64_t quest, std::int64_t event, int deck) {
  visit.Ask("deck/get");
  DeckEditManager::instance().UpdateDeckData();
  QuestDataManager& next = QuestDataManager::instance();
  next.CurrentStageInst = quest;
  next.CurrentEventID = event;
  next.CurrentDeckIndex = deck;

  const Ref<BattleManager> before = BattleManager::instance();
  if (before)
    AppSceneManager::ReloadScene();
  else
    AppSceneManager::ChangeScene<BattleScene>(true);
  visit.WaitFor("the battle", {anyone, [before] { return !before && BattleManager::instance() && Battle().BattleFSM; }},
                120);
  visit.WaitForScene("BattleScene");
}

void WaitFor(Visit& visit, Flow state, double seconds) {
  visit.WaitFor(std::string("the battle's ") + ToText(state), {anyone, [state] { return Battle().IsIn(state); }},
                seconds);
}

bool FightToEnd(Visit& visit, double seconds) {
  const auto play = [] {
    if (IsSpecialAttackReady()) Battle().SpecialAttack();
    return Battle().IsGameFin();
  };
  visit.WaitFor("the end of the battle", play, seconds);
  return Battle().Win;
}

void StrikeDown(Visit& visit, bool heroOrEnemy) {
  visit.WaitFor("the fight", [] { return Battle().IsIn(Flow::BATTLE) && Battle().WaveBattle->IsInit; }, 120);
  for (Ref<BattleUnit> unit : BattleUtility::GetAllAliveBattleUnits(heroOrEnemy, *Battle().WaveBattle))
    unit->HPChange(-unit->CurrentHP(), BattleUnit::DamageType::NORMAL_DAMAGE, false);
}

void WinAtOnce(Visit& visit) {
  do {
    StrikeDown(visit, false);
  } while (Battle().HaveNextWave());
}
}  // namespace BattleVisit
