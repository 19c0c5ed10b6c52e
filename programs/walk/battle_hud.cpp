// What is seen of a battle: its display, blows, a skill, traps, the special attacks, and both of its ends.
#include "battle/sim/battle_manager.h"
#include "battle/sim/special_attack_data_manager.h"
#include "net/own_rows.h"
#include "net/records/player.h"
#include "tools/battle_visit.h"
#include "walk.h"

namespace {
using Flow = BattleFSM::BattleState;

// Puts battles into the states that are worth a picture instead of waiting for luck to bring them.
// BattleVisit starts a battle, strikes down waves and waits for a state of the flow; the chapters
// then set health, skill values, time or the special attack directly on the manager and save what
// the display makes of it. Such changes mostly follow a wait for the BATTLE state, since the flow
// leaves it for talks, skills and changes of wave. The helpers Battle and Heroes need a battle
// that is already running.
constexpr std::int64_t kFirstShow = 119001, kShowWithTraps = 119004, kSortie = 222001;
constexpr std::int64_t kSpecialBoss = 441004, kTeaParty = 3001;

BattleManager& Battle() { return *BattleManager::instance(); }

// The list belongs to the current wave's battle, so it is asked for anew at each use and not kept.
const std::vector<Ref<BattleUnit>>& Heroes() { return Battle().WaveBattle->HeroBattleUnitList; }

// Nobody falls while the pictures are taken.
void Toughen(bool heroOrEnemy) {
  for (Ref<BattleUnit> unit : Battle().WaveBattle->UnitsOf(heroOrEnemy)) {
    // The text is switched off around the change so that filling up the health puts no number on
    // the screen, and switched on again for the blows that follow.
    unit->IsShowDamageText = false;
    // The maximum is raised first, so that the new health of 60000 is never above it.
    unit->CurrentMaxHP = 60000;
    unit->SetCurrentHP(unit->CurrentMaxHP);
    unit->IsShowDamageText = true;
  }
}

// The first show with the first deck, from the curtain to the second wave.
void PlayShow(Walk& walk) {
  BattleVisit::Start(walk, kFirstShow);
  walk.Tap("AutoBtn");
  walk.WaitToSee("ShowStart");
  walk.Strip("start", 9, .15);
  BattleVisit::WaitFor(walk, Flow::BATTLE);
  walk.Wait(1);
  walk.Strip("blows", 12, .1);

  // Filled by code, so that a ready skill can be shown without waiting for the fight to earn it.
  Heroes().front()->SetCurrentSkillValue(BattleUnit::MAX_SKILL_VALUE);
  Battle().SetSpecialAttackValue(60);
  walk.Wait(.3);
  walk.Save("skill-ready");
  BattleVisit::StrikeDown(walk, false);
  walk.Strip("wave-cleared", 15, .25);
}

// The last wave of a sortie, at double speed, and the victory.
void PlayBoss(Walk& walk) {
  walk.Post("debug/raid", {{"quest_id", std::to_string(kSortie)}});
  BattleVisit::Start(walk, kSortie);
  BattleVisit::StrikeDown(walk, false);
  walk.WaitToSee("SortieBoss");
  walk.Strip("boss-warning", 6, .3);
  BattleVisit::WaitFor(walk, Flow::BATTLE);
  Toughen(false);
  walk.Tap("SpeedBtn/Speed1");
  walk.Tap("SpeedBtn/Speed2");
  Battle().SetSpecialAttackValue(BattleManager::MAX_SPECIAL_ATTACK_VALUE);
  walk.Wait(1.6);
  walk.Save("boss");
  walk.Strip("double-speed", 9, .1);

  // The strip may have ended in the middle of a skill, so the fight is awaited again before
  // anything is set.
  BattleVisit::WaitFor(walk, Flow::BATTLE);
  // With the heroes' skills held back and the speed at 1, the next skill to come is the boss's
  // own, shown at its usual pace.
  Battle().SetSkillAuto(false);
  Battle().SetSpeed(1);
  // A full value makes the enemies use their skill, which the wait for SKILL below depends on.
  for (Ref<BattleUnit> enemy : Battle().WaveBattle->EnemyBattleUnitList)
    enemy->SetCurrentSkillValue(BattleUnit::MAX_SKILL_VALUE);
  BattleVisit::WaitFor(walk, Flow::SKILL);
  walk.Strip("boss-skill", 9, .22);
  BattleVisit::StrikeDown(walk, false);
  walk.WaitToSee("Victory");
  walk.Strip("victory", 6, .3);
}

// Strikes down the waves before the boss of that warning.
void MeetBoss(Walk& walk, const std::string& warning) {
  const auto isWarned = [&] { return walk.Sees("03Canvas/" + warning); };
  // A wave just struck down can still be in the BATTLE state, so the count of living enemies keeps
  // it from being struck twice.
  const auto canStrike = [] { return Battle().IsIn(Flow::BATTLE) && Battle().WaveBattle->EnemyAliveNum > 0; };
  for (;;) {
    // Each turn waits for whichever comes first, the warning or a wave to strike. With two waves
    // before the boss, the loop strikes twice and leaves on the third turn.
    walk.WaitFor(warning, {anyone, [&] { return isWarned() || canStrike(); }}, 90);
    // The warning is checked first, because both conditions can hold and the boss himself must not
    // be struck down here.
    if (isWarned()) break;
    BattleVisit::StrikeDown(walk, false);
  }
  walk.Strip(warning + "Warning", 6, .25);
  BattleVisit::WaitFor(walk, Flow::BATTLE);
  walk.Wait(1);
  walk.Save(warning);
}

void PlayWarnings(Walk& walk) {
  BattleVisit::Enter(walk, kShowWithTraps);
  MeetBoss(walk, "Boss");
  walk.Post("debug/raid", {{"quest_id", std::to_string(kSpecialBoss)}});
  // Asks for the battles again after the boss was called, so that the game knows of him before his
  // battle starts.
  walk.Ask("battle/get");
  BattleVisit::Start(walk, kSpecialBoss, kTeaParty);
  MeetBoss(walk, "SpecialBoss");
}

// A hard show: talk, a trap, skills, and a defeat.
void PlayTraps(Walk& walk) {
  BattleVisit::Enter(walk, kShowWithTraps);
  Battle().SetSkillAuto(false);
  BattleVisit::WaitFor(walk, Flow::MOVE);
  walk.Wait(.8);
  // Whether the heroes talk is a matter of luck.
  const bool talks = Battle().IsIn(Flow::DIALOGUE);
  const BattlePayload line{.text = "三人ぶん、ぱーんってやるの！"};
  // If no talk began by itself, one is staged with the last hero as the speaker; a real one is
  // left as it is.
  if (!talks) Battle().SendBattleCallback(BattleOperation::QUEST_TALK, Heroes().back(), line);
  walk.Wait(.3);
  walk.Save("talk");
  // Only a staged talk is ended by hand. A real one ends by itself, and the wait below covers
  // both.
  if (!talks) Battle().SendBattleCallback(BattleOperation::QUEST_TALK_END);
  BattleVisit::WaitFor(walk, Flow::BATTLE);
  Toughen(true);
  Toughen(false);
  walk.Wait(.5);
  walk.Save("trap-warning");
  walk.WaitToSee("TrapTop");
  walk.Wait(.5);
  walk.Save("trap");
  // With the .5 before the last picture, this makes about 1.75 from the trap's appearance to its
  // strike.
  walk.Wait(1.25);
  walk.Save("trap-strikes");

  for (Ref<BattleUnit> hero : {Heroes().front(), Heroes().back()}) {
    BattleVisit::WaitFor(walk, Flow::BATTLE);
    hero->SetCurrentSkillValue(BattleUnit::MAX_SKILL_VALUE);
    // Automatic skills are on just long enough for the filled one to start. They go off again at
    // once, so that no other hero's skill gets into the strip.
    Battle().SetSkillAuto(true);
    BattleVisit::WaitFor(walk, Flow::SKILL);
    Battle().SetSkillAuto(false);
    walk.Strip("skill", 12, .18);
  }

  BattleVisit::WaitFor(walk, Flow::BATTLE);
  // Four changes are made together so that one picture holds them all: a fall, a heavy wound, a
  // recovery and a blow of 0.
  Heroes().front()->HPChange(-Heroes().front()->CurrentHP(), BattleUnit::DamageType::MORE_DAMAGE, true);
  // Takes four fifths of what is left: a hero with 60000 is dealt 48000 and keeps 12000.
  Heroes().back()->HPChange(-Heroes().back()->CurrentHP() * 4 / 5, BattleUnit::DamageType::LESS_DAMAGE, false);
  Heroes()[1]->HPChange(250, BattleUnit::DamageType::RECOVER, false);
  Battle().WaveBattle->EnemyBattleUnitList.back()->HPChange(0, BattleUnit::DamageType::NORMAL_DAMAGE, false);
  // Leaves 9 on the clock: with a limit of 180 the elapsed time becomes 171. The display hears of
  // it through the callback sent next.
  Battle().BattleElapsedTime = Battle().BattleLimitTime() - 9;
  Battle().SendBattleCallback(BattleOperation::BATTLE_TIME_CHANGED);
  walk.Wait(.25);
  walk.Save("in-trouble");
  // Only one hero has been brought down, so the defeat is declared by code and not awaited.
  Battle().OnBattleFinish(false, Flow::RESULT);
  walk.Wait(1.6);
  walk.Save("defeat");
}

// Each special attack against the first wave of a sortie.
void PlaySpecialAttacks(Walk& walk) {
  BattleVisit::Enter(walk, kSortie);
  Battle().SetSkillAuto(false);
  walk.WaitToSee("SortieStart");
  walk.Wait(.7);
  walk.Save("sortie");
  BattleVisit::WaitFor(walk, Flow::BATTLE);
  Toughen(true);
  // The enemies have to outlast all four attacks, as the loop does nothing to meet a new wave.
  Toughen(false);
  for (std::int64_t id : {5001, 1, 16, 17}) {
    BattleVisit::WaitFor(walk, Flow::BATTLE);
    // The attack is exchanged before its value is filled and before it is called, so each turn
    // shows its own. The pointer leads to the manager's own entry.
    Battle().SpecialAttackData = &SpecialAttackDataManager::instance().GetSpecialAttackData(id);
    Battle().SetSpecialAttackValue(BattleManager::MAX_SPECIAL_ATTACK_VALUE);
    walk.Wait(.6);
    Battle().SpecialAttack();
    walk.Wait(.7);
    walk.Strip(std::to_string(id), 15, .5);
  }
}

// The other teams in their encore costumes, against the strongest enemies there are.
void PlayEncores(Walk& walk) {
  using std::to_string;
  constexpr std::int64_t kLastShow = 118004;
  // Four decks of five and a last one of four, 24 heroes in all.
  const std::vector<int> decks[] = {{301, 302, 303, 304, 401},
                                    {402, 403, 404, 501, 502},
                                    {503, 601, 602, 603, 701},
                                    {702, 801, 802, 803, 804},
                                    {805, 806, 807, 808}};
  for (const std::vector<int>& heroes : decks) {
    std::string copies;
    for (const int hero : heroes) {
      // Hero 301 gives 140000001 + 301000 = 140301001.
      const std::int64_t rarest = 140'000'001 + hero * 1000;
      // The row is used without a check, so the account has to own this card of every hero listed.
      const auto* copy = OwnRow<DB::UserCard>([rarest](auto& row) { return row.card_id == rarest; });
      // The first id goes in without a comma: 7 and 8 become "7,8".
      copies += (copies.empty() ? "" : ",") + to_string(copy->id);
    }
    walk.Ask("deck/update_card", {{"no", "1"}, {"user_card_id_csv", copies}});
    // Dresses are set by slot, so the cards must be in the deck before. Slots count from 1: hero
    // 301 in slot 1 gets dress 3012002.
    for (int slot = 1; const int hero : heroes)
      walk.Ask("deck/update_dress", {{"no", "1"}, {"slot", to_string(slot++)}, {"dress_id", to_string(hero) + "2002"}});
    BattleVisit::Enter(walk, kLastShow);
    BattleVisit::WaitFor(walk, Flow::BATTLE);
    Toughen(true);
    walk.Wait(1);
    // Named after the first hero of the deck, so the first picture is 301 and the last 805.
    walk.Save(to_string(heroes.front()));
  }
}

const Chapter show("hud", Begin::New, PlayShow);
const Chapter boss("hud-boss", Begin::Advanced, PlayBoss);
const Chapter warnings("hud-warnings", Begin::Advanced, PlayWarnings);
const Chapter traps("hud-traps", Begin::Advanced, PlayTraps);
const Chapter encores("hud-encores", Begin::Advanced, PlayEncores);
const Chapter specialAttacks("hud-special", Begin::Advanced, PlaySpecialAttacks);
}  // namespace
