#include "tools/battle_visit.h"

#include "app/app_scene_manager.h"
#include "app/scenes.h"
#include "assets/loading_manager.h"
#include "battle/sim/battle_manager.h"
#include "battle/sim/battle_utility.h"
#include "battle/sim/quest/quest_data_manager.h"
#include "decks/deck_edit_manager.h"
#include "net/api_manager.h"
#include "net/records/replies.h"
#include "tools/visit.h"
#include "ui/pop_up_manager.h"

namespace BattleVisit {
namespace {
using Flow = BattleFSM::BattleState;

BattleManager& Battle() { return *BattleManager::instance(); }

bool IsSpecialAttackReady() {
  const WaveBattle& wave = *Battle().WaveBattle;
  return Battle().IsIn(Flow::BATTLE) && wave.EnemyAliveNum > 0 &&
         wave.HeroAliveNum == std::ssize(wave.HeroBattleUnitList) && Battle().CanUseSpecialAttack();
}

// What waits for a tap now; what lies on top comes first.
std::optional<Result> WaitingResult(Visit& visit) {
  if (PopUpManager::GetOpenPopUpCount() > 0) return Result{"Reward", "CloseBtn"};
  if (visit.Sees("Encount")) return Result{"Sortie", "LaterBtn"};
  if (visit.Sees("SpecialBoss/TouchScreen")) return Result{"SpecialBoss"};
  if (visit.Sees("UserRankUp")) return Result{"RankUp"};
  if (visit.Sees("TrustRankUp")) return Result{"TrustUp"};
  const auto isIn = [&visit](const char* view, int layer) {
    return visit.Sees(view) && visit.See(view)->Get<Animator>()->State(layer).name.ends_with("In");
  };
  constexpr int kPromptLayer = 3;
  if (isIn("ResultPanel/Win", kPromptLayer)) return Result{"Cards"};
  if (isIn("ResultPanel/FrontCanvas", 0) && visit.Sees("Cmn_TouchScreen01")) return Result{"Summary"};
  return std::nullopt;
}
}  // namespace

void Start(Visit& visit, std::int64_t quest, std::int64_t event, int deck) {
  Answer<std::optional<API::BattleStart>> reply;
  visit.Await("battle/start",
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

std::optional<Result> NextResult(Visit& visit) {
  const auto hasLeft = [] { return Scenes::Active() != "BattleScene"; };
  const auto waits = [&visit] { return !*LoadingManager::inLoading && WaitingResult(visit); };
  visit.WaitFor("a result", {anyone, [&] { return hasLeft() || waits(); }}, 90);
  return hasLeft() ? std::nullopt : WaitingResult(visit);
}

void Dismiss(Visit& visit, const Result& result) {
  visit.Wait(.4);
  if (result.button.empty())
    visit.Tap(Vec2{.5f, .5f});
  else
    visit.Tap(result.button);
}

std::vector<std::string> ReadResults(Visit& visit) {
  std::vector<std::string> names;
  while (const std::optional<Result> result = NextResult(visit)) {
    names.push_back(result->name);
    Dismiss(visit, *result);
  }
  visit.WaitForScene("PrepareBattleScene");
  return names;
}
}  // namespace BattleVisit
