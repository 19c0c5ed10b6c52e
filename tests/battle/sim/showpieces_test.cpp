// Skills, special attacks, traps and talks in a running battle.
#include "battle/sim/quest/challenge_system.h"
#include "battle/sim/special_attack_data_manager.h"
#include "battle/sim/talk/quest_talk_manager.h"
#include "battle/sim/traps/distress_trap_system.h"
#include "net/table_manager.h"
#include "support/on_stage.h"

namespace {
class Showpieces : public OnStage {
 protected:
  // Fills the gauge directly, so a test can call a skill at a chosen moment instead of waiting for
  // blows to charge it.
  void UseSkill(Ref<BattleUnit> user) {
    user->SetCurrentSkillValue(BattleUnit::MAX_SKILL_VALUE);
    battle->UseSkill(user);
  }

  // Everybody is seen, before the place, by the camera as it was.
  void ExpectFieldAsBefore() {
    for (Ref<BattleUnit> unit : battle->WaveBattle->AllUnits()) EXPECT_TRUE(unit->UnitGo->Active());
    EXPECT_TRUE(battle->BackGroundGo->Active());
    const Ref<Camera> camera = Camera::Main();
    // A parent left over would mean that the camera still hangs in the rig of a skill or special
    // attack and would move or vanish with it.
    EXPECT_FALSE(camera->GetObject().Parent());
    EXPECT_LT(Distance(camera->GetObject().Position(), {147.5f, 20, -150}), .001f);
    // Compares the size times the aspect, the visible half width, so the check does not depend on
    // the shape of the window.
    EXPECT_NEAR(camera->size * camera->Aspect(), 6.4f, .001f);
  }
};

TEST_F(Showpieces, ASkillTakesTheStageAndGivesItBackOnEveryWayOut) {
  Begin();
  // A second hero is in the middle of an attack when the skill begins. It is hidden meanwhile and
  // has to take the attack up again afterwards, which the state check after the skill shows.
  hero(1)->Attack(enemy());
  visit.Wait(.1);
  UseSkill(hero());
  visit.Wait(.5);
  EXPECT_FALSE(hero(1)->UnitGo->Active());
  EXPECT_FALSE(battle->BackGroundGo->Active());
  EXPECT_TRUE(visit.Sees("Ef_BG_Skillattack_Pelmora(Clone)(Clone)"));
  // Less than the usual 6.4, so the camera has come closer.
  EXPECT_LT(Camera::Main()->size * Camera::Main()->Aspect(), 6);
  WaitFor(Flow::BATTLE);
  ExpectFieldAsBefore();
  EXPECT_EQ(hero(1)->GetCurrentUnitState(), UnitState::ATTACK);
  EXPECT_LT(enemy()->CurrentHP(), kHealth);
  EXPECT_EQ(hero()->CurrentSkillValue(), 0);
  EXPECT_EQ(battle->ChallengeSys->UseSkillNum, 1);

  // Breaks the skill off twice, once right after its start and once while the camera shakes.
  // Field, camera and background effect must be restored by leaving the state, because the skill
  // never gets to its own last step.
  for (bool duringShake : {false, true}) {
    visit.Wait(3);
    UseSkill(hero());
    visit.Wait(.1);
    if (duringShake) visit.WaitFor("the shake", [] { return bool(FindObject("ShakeGo")); });
    battle->BattleFSM->SwitchState(Flow::BATTLE);
    visit.Wait(.5);
    ExpectFieldAsBefore();
    EXPECT_FALSE(visit.Sees("Ef_BG_Skillattack_Pelmora(Clone)(Clone)"));
  }
}

TEST_F(Showpieces, EverySpecialAttackOfTheWorldDealsAllItsHitsAndShowsEachHeroOnce) {
  Begin();
  int misses = 0;
  // Counts reports of changed health that carry no damage. Added to an int, the comparison is
  // worth 1 or 0.
  const auto count = [&misses](BattleOperation news, Ref<BattleUnit> unit, const BattlePayload&) {
    misses += news == BattleOperation::HERO_HP_CHANGED && unit->DamageValue == 0;
  };
  battle->RegisterBattleCallback({battle, count});
  // Any speed but 1 would do here: the special attack plays at 1 and has to give the old value
  // back at its end.
  battle->SetSpeed(2);
  for (const SpecialAttackData* attack : SpecialAttackDataManager::instance().GetSpecialAttackDataList()) {
    SCOPED_TRACE(attack->Name);
    const int before = enemy()->CurrentHP();
    // Replaces the attack within one running battle, so each round also shows that the one before
    // has left nothing behind. The gauge is filled anew every time because each attack empties it.
    battle->SpecialAttackData = attack;
    battle->SetSpecialAttackValue(100);
    battle->SpecialAttack();
    EXPECT_EQ(battle->Speed(), 1);
    visit.Wait(1.2);
    EXPECT_EQ(visit.Text("SpecialAttackName"), attack->Name);
    EXPECT_FALSE(visit.Sees("AutoBtn"));

    // The placeholder "…3" holds "003_show_eff", or the keys that move it find nobody.
    const auto watch = [this] {
      for (Ref<Figure> figure : FindAll<Figure>()) {
        const Object& copy = figure->GetObject();
        // The third character of the copy is compared with the last one of its parent:
        // "003_show_eff" has '3' at index 2 and belongs below a name that ends in '3'.
        if (copy.name.ends_with("_show_eff")) EXPECT_EQ(copy.name[2], copy.Parent()->name.back());
      }
      // A failure ends the wait at once. Otherwise a misplaced figure would be reported again at
      // every look until the attack is over.
      return battle->IsIn(Flow::BATTLE) || HasFailure();
    };
    visit.WaitFor("its end", {anyone, watch});
    visit.Wait(.5);
    ExpectFieldAsBefore();
    EXPECT_LT(enemy()->CurrentHP(), before);
    EXPECT_EQ(misses, 0);
    EXPECT_EQ(battle->Speed(), 2);
    EXPECT_EQ(battle->SpecialAttackValue(), 0);
    EXPECT_TRUE(visit.Sees("AutoBtn"));
  }
}

TEST_F(Showpieces, NobodyFallsBeforeTheSpecialAttackEndsAndAnEmptyOneCostsNothing) {
  Begin();
  const SpecialAttackData* real = battle->SpecialAttackData;
  const SpecialAttackData empty;
  // An attack without data is refused before anything is spent: state, speed, gauge and count stay
  // as they were.
  battle->SpecialAttackData = &empty;
  battle->SetSpeed(1.5f);
  battle->SetSpecialAttackValue(100);
  battle->SpecialAttack();
  EXPECT_TRUE(battle->IsIn(Flow::BATTLE));
  EXPECT_EQ(battle->Speed(), 1.5f);
  EXPECT_EQ(battle->SpecialAttackValue(), 100);
  EXPECT_EQ(battle->ChallengeSys->UseSpecialAttackNum, 0);

  battle->SpecialAttackData = real;
  enemy()->SetCurrentHP(1);
  // No new charge is needed, since the refused call has left the gauge at 100.
  battle->SpecialAttack();
  visit.Wait(5);
  EXPECT_EQ(enemy()->CurrentHP(), 0);
  // At zero health but not yet DEAD: the fall is held back until the battle goes on, so that the
  // hits still to come find their target.
  EXPECT_NE(enemy()->GetCurrentUnitState(), UnitState::DEAD);
  WaitFor(Flow::BATTLE);
  EXPECT_EQ(enemy()->GetCurrentUnitState(), UnitState::DEAD);
  EXPECT_EQ(battle->ChallengeSys->UseSpecialAttackNum, 1);
}

TEST_F(Showpieces, ATrapWarnsAndStrikesItsSidesOnlyDuringTheFight) {
  constexpr std::int64_t kButton = 8051, kNap = 8071, kDrizzle = 8011;  // all strike after 12 seconds
  Begin();
  // Sent by hand, so the panel is tested without a trap system. A second and a half later it must
  // have closed by itself.
  battle->SendBattleCallback(BattleOperation::DISTRESS_TRAP_WARNING, {},
                             {.trap = TableManager<DB::QuestTrap>::Get(kButton)});
  EXPECT_EQ(visit.Text("Trap/List"), "ポチのおすなボタン");
  visit.Wait(1.5);
  EXPECT_FALSE(visit.Sees("Band/Trap"));

  const Ref<DistressTrapSystem> traps = new DistressTrapSystem;
  // The battle's own timer drives the system, which is not attached to anything else here.
  battle->Every(0, 0, {traps, [traps] { traps->Update(); }});

  traps->SetQuestTrapEffect(kButton);
  // The 12 seconds are over, so the warning is up, but the blow has not fallen yet.
  visit.Wait(12.3);
  EXPECT_TRUE(visit.Sees("TrapTop"));
  EXPECT_EQ(hero()->CurrentHP(), kHealth);
  traps->SetQuestTrapEffect(0);  // what has been announced still happens
  battle->SetSpecialAttackValue(100);
  // The special attack begins between warning and blow. The trap must hold back for as long as it
  // plays, and strikes within a tenth of a second after the fight goes on.
  battle->SpecialAttack();
  visit.Wait(2);
  EXPECT_EQ(hero()->CurrentHP(), kHealth);
  WaitFor(Flow::BATTLE);
  visit.Wait(.1);
  EXPECT_EQ(hero(4)->CurrentHP(), kHealth - 20);

  // The special attack has hurt the enemy before this, which leaves room for the 25 points that
  // the next trap gives back.
  const int wounded = enemy()->CurrentHP();
  traps->SetQuestTrapEffect(kNap);
  // 12 seconds until the warning, and the rest for the warning itself and the effect.
  visit.Wait(13.7);
  EXPECT_EQ(enemy()->CurrentHP(), wounded + 25);

  traps->SetQuestTrapEffect(kDrizzle);
  visit.Wait(13.7);
  // The effect lasts 6 seconds, so it can still be seen this soon after the strike, and on the
  // heroes' side alone.
  EXPECT_TRUE(hero()->ContainBuff(BuffType::ATK, false));
  EXPECT_FALSE(enemy()->ContainBuff(BuffType::ATK, false));
  EXPECT_EQ(DistressTrapUtility::GetDistressTrapInfo(*TableManager<DB::QuestTrap>::Get(kDrizzle)),
            "12秒ごとに15％のATKデバフを6秒間付与する");
  Destroy(traps);
}

TEST_F(Showpieces, ATalkNeedsItsCostumesAndGoesOnByTimeOrTap) {
  // Every talk suits this quest and has a rate of 100, so chance plays no part. The conditions set
  // below then decide.
  for (DB::QuestTalk& row : TableManager<DB::QuestTalk>::GetData()) row.condition_json = R"({"quest":119001})";
  for (DB::QuestTalkRate& row : TableManager<DB::QuestTalkRate>::GetData()) row.rate = 100;
  // Asks for a costume that nobody in the team wears, so this talk must drop out. The key "dress"
  // stands twice and both values count, which a reader that keeps one value per key would miss.
  TableManager<DB::QuestTalk>::Get(2)->condition_json = R"({"dress":2012001,"dress":7012001})";
  DB::QuestTalk& talk = *TableManager<DB::QuestTalk>::Get(1);
  // The quotes carry backslashes here, while other rows have plain ones. Both spellings have to be
  // read, even mixed within one text as in the lines of the talk below.
  talk.condition_json = R"({\"dress\":2012001, \"dress\":2022001})";
  talk.talk_json = R"([{"t":2,"i":2012001,"w":"いち"},{"t":2,"i":7012001,"w":"いない"},
                       {\"t\":2,\"i\":2022001,\"w\":\"に\"},{"t":2,"i":2012001,"w":"さん"}])";

  BattleVisit::Enter(visit, kFirstShow);
  battle = BattleManager::instance();
  EXPECT_EQ(battle->QuestTalkMgr->GetQuestTalkData(kFirstShow, battle->WaveBattle->HeroBattleUnitList).size(), 1u);
  WaitFor(Flow::DIALOGUE);
  // The first line still stands at 1.8 seconds and has changed at 2.2, so a line lasts about two
  // seconds. The line of the absent costume is passed over without a pause.
  visit.Wait(1.8);
  EXPECT_EQ(visit.Text("Balloon/Right"), "いち");
  EXPECT_FALSE(visit.Sees("AutoBtn"));
  visit.Wait(.4);
  EXPECT_EQ(visit.Text("Balloon/Right"), "に");
  // The second line has stood for a fraction of its time, so the change a tenth of a second later
  // is due to the tap.
  visit.Tap(Vec2{.5f, .5f});
  visit.Wait(.1);
  EXPECT_EQ(visit.Text("Balloon/Right"), "さん");
  WaitFor(Flow::START);
  EXPECT_TRUE(visit.Sees("AutoBtn"));
  EXPECT_FALSE(visit.Sees("Balloon/Right"));
}
}  // namespace
