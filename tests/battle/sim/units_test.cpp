// What a fighter does: attacks, skills, hits that it takes, and its fall.
#include "arena.h"
#include "battle/sim/quest/drop_item_manager.h"

using AnimType = BattleUnit::AnimType;
using KeyType = BattleAnimKeyType;

class Fighters : public Arena {
 protected:
  // Gives hero 201, or another, these keys for one motion: seconds, and what happens then.
  static void SetKeys(AnimType motion, const std::vector<std::pair<float, BattleUnitAnimation::KeyValue>>& keys,
                      std::uint32_t animID = 201) {
    BattleUtility::GetBattleUnitAnimData(std::vector{animID});
    auto& motions = BattleUtility::GetBattleUnitAnimData(animID).BattleAnimDataList;
    // An existing clip of the same motion is removed first, so the new one is the only one to be
    // found. The list is edited in place, and every unit that uses this animID sees the change.
    std::erase_if(motions, [motion](auto& clip) { return clip.AnimType == motion; });
    BattleAnimClipData& clip = motions.emplace_back();
    clip.AnimType = motion;
    for (const auto& [time, value] : keys) clip.AnimKeyList.push_back({time, {value}});
  }

  // A fighter may strike with either motion, so both get the same keys and the outcome does not
  // depend on the choice.
  static void SetAttacks(const std::vector<std::pair<float, BattleUnitAnimation::KeyValue>>& keys) {
    SetKeys(AnimType::ATTACK, keys);
    SetKeys(AnimType::Attack2, keys);
  }

  static inline const BattleUnitAnimation::KeyValue hit{KeyType::HIT, "", ""};
};

TEST_F(Fighters, AnAttackLandsPartByPartAndTakesBackWhatIsInterrupted) {
  SetAttacks({{.11f, hit}, {.31f, hit}, {.51f, hit}});
  BattleUnitData user = Hero();
  user.SkillID = Skill(1, 1, "");
  BeginQuietly({user}, {{Enemy()}});

  hero()->Attack(enemy());
  // The damage is settled when the attack begins and is held here, as a negative number, until the
  // hits deliver it. The enemy's health is still untouched at that moment.
  const int total = enemy()->PrepareToDamageValue;
  EXPECT_NEAR(total, -150, 16);
  EXPECT_EQ(enemy()->CurrentHP(), 1000);
  visit.Wait(.2);
  // Only the hit at .11 has landed after .2 seconds, which is a third of the total: about 50 of
  // 150.
  EXPECT_NEAR(enemy()->CurrentHP(), 1000 + total / 3, 3);
  EXPECT_EQ(enemy()->GetCurrentUnitState(), UnitState::BE_ATTACKED);
  EXPECT_TRUE(enemy()->UnitGo->GetBelow<Figure>()->replacement);
  Finish(hero());
  EXPECT_EQ(enemy()->CurrentHP(), 1000 + total);
  // An attack is worth 200 on the gauge, divided by its hits in whole numbers: 200 / 3 is 66, and
  // three times that is 198.
  EXPECT_EQ(hero()->CurrentSkillValue(), 198);

  hero()->Attack(enemy());
  visit.Wait(.2);
  // The trap's blow breaks the attack off after its first hit. What was still announced against
  // the enemy has to be taken back, or the enemy would carry damage that never arrives.
  hero()->BeAttacked({}, BattleUtility::AttackType::DISTRESS_TRAP);
  EXPECT_EQ(enemy()->PrepareToDamageValue, 0);
  Finish(hero());

  // Taken up again at 0.25 seconds, two hits are still to come.
  const int before = enemy()->CurrentHP();
  // The second argument is a share of the motion, hence the division by its length.
  hero()->Attack(AnimType::ATTACK, .25f / hero()->GetAnimLength(AnimType::ATTACK));
  Finish(hero());
  // The two hits that are left share the full damage between them.
  EXPECT_NEAR(enemy()->CurrentHP(), before - 150, 16);
  // 198 from the first attack, 66 from the one hit before the interruption, and twice 200 / 2 from
  // the two hits after it.
  EXPECT_EQ(hero()->CurrentSkillValue(), 198 + 66 + 200);

  // A miss makes nobody flinch, and still charges the gauge.
  Finish(enemy());
  // This makes the next attack miss. The enemy's last flinch has to be over first, or the check
  // for IDLE would see that one.
  enemy()->CurrentAGL = 2;
  hero()->SetCurrentSkillValue(0);
  hero()->Attack(enemy());
  visit.Wait(.2);
  EXPECT_EQ(enemy()->GetCurrentUnitState(), UnitState::IDLE);
  EXPECT_EQ(hero()->CurrentSkillValue(), 66);
}

TEST_F(Fighters, AShotOutlivesItsMotionButNotTheFight) {
  SetAttacks(
      {{.05f, {KeyType::START_TO_ATTACK, ";20;0.3", ";False"}}, {.51f, {KeyType::START_TO_ATTACK, ";20;1", ""}}});
  BeginQuietly({Hero()}, {{Enemy()}});

  hero()->Attack(enemy());
  Finish(hero());
  EXPECT_EQ(enemy()->CurrentHP(), 1000);
  // The motion is over but the shot is still on its way, so the damage stays announced and the
  // health unchanged.
  EXPECT_LT(enemy()->PrepareToDamageValue, 0);
  visit.Wait(1);
  const int left = enemy()->CurrentHP();
  EXPECT_NEAR(left, 850, 16);

  hero()->Attack(enemy());
  Finish(hero());
  // Now the fight ends with shots in the air. They must not land any more, and their announced
  // damage has to be cleared.
  battle->BattleFSM->SwitchState(Flow::RESULT);
  visit.Wait(1);
  EXPECT_EQ(enemy()->CurrentHP(), left);
  EXPECT_EQ(enemy()->PrepareToDamageValue, 0);
}

TEST_F(Fighters, ASkillRunsItsEffectsAtEachHitAndItsDebuffAtTheLast) {
  SetKeys(AnimType::SKILL_ATTACK, {{.21f, hit}, {.41f, hit}, {.61f, hit}});
  BattleUnitData user = Hero();
  // Four effects with different rules: damage and buff count at every hit, the debuff once at the
  // end, and the unknown one is logged and passed over.
  user.SkillID = Skill(1, 1, "",
                       {{"Attack", R"({"amount":200,"elem":1})"},
                        {"Buff", R"({"type":1,"time":5,"amount":10})"},
                        {"Debuff", R"({"type":2,"time":5,"amount":20})"},
                        {"Juggle", "{}"}});
  errorsExpected = 6;  // the unknown one, at three hits on two targets
  BattleUnitData armoured = Enemy();
  armoured.Defense = 70;
  BeginQuietly({user}, {{armoured, Enemy(2)}});

  // A full gauge alone must not start the skill while the automatic is off. Switched on, it starts
  // at once, without a new charge.
  battle->SetSkillAuto(false);
  hero()->SetCurrentSkillValue(1000);
  visit.Wait(.5);
  EXPECT_TRUE(battle->IsIn(Flow::BATTLE));
  battle->SetSkillAuto(true);
  WaitFor(Flow::SKILL, .1);
  WaitFor(Flow::BATTLE);

  // The armour of 70 halves the loss: about 150 here against 300 for the second enemy.
  EXPECT_NEAR(enemy(0)->CurrentHP(), 850, 16);
  EXPECT_NEAR(enemy(1)->CurrentHP(), 700, 31);
  // Three hits add 10 percent each to 100, which gives 130. The debuff counts once: 70 less 20
  // percent is 56.
  EXPECT_FLOAT_EQ(enemy(0)->CurrentAttack, 130);
  EXPECT_FLOAT_EQ(enemy(0)->CurrentDefense, 56);
  EXPECT_EQ(hero()->CurrentSkillValue(), 0);
}

TEST_F(Fighters, AHeroWhoCallsItsSkillStrikesNobodyOffTheStage) {
  SetAttacks({{.11f, hit}});
  BattleUnitData healer = Hero();
  healer.SkillID = Skill(2, 1, "", {{"Recover", R"({"amount":10})"}});
  BeginQuietly({healer}, {{Enemy()}});

  // Attack and skill are both due at the same moment. The skill only heals, so any loss of the
  // enemy's would come from a blow struck in spite of it.
  hero()->ElapsedAttackTime = 3;
  hero()->SetCurrentSkillValue(1000);
  WaitFor(Flow::SKILL, .1);
  WaitFor(Flow::BATTLE);
  EXPECT_EQ(enemy()->CurrentHP(), 1000);
}

TEST_F(Fighters, AnOrdinaryEnemyUsesItsSkillInPlaceOfAnAttackAndABossTakesTheStage) {
  BattleUnitData healer = Enemy(), boss = Enemy(2), target = Hero();
  SetKeys(AnimType::SKILL_RECOVER, {{.21f, hit}}, 10037);
  healer.SkillID = Skill(2, 7, "[1]", {{"Regeneration", R"({"amount":100,"time":5,"interval":2})"}});
  boss.SkillID = target.SkillID = Skill(1, 2, "", {{"Attack", R"({"amount":100,"elem":1})"}});
  boss.IsBoss = true;
  BeginQuietly({target}, {{healer, boss}});

  // Leaves room for healing, which full health would hide.
  enemy(1)->SetCurrentHP(100);
  enemy(0)->SetCurrentSkillValue(1000);
  enemy(0)->ElapsedAttackTime = 3;
  visit.Wait(.1);
  EXPECT_EQ(enemy(0)->GetCurrentUnitState(), UnitState::SKILL);
  EXPECT_EQ(enemy(0)->CurrentSkillValue(), 0);
  Finish(enemy(0));
  visit.Wait(6);
  // No SKILL_START was heard, so the ordinary enemy used its skill within the running fight and
  // the stage was not taken.
  EXPECT_EQ(Heard(BattleOperation::SKILL_START), 0);
  // An effect of 5 seconds with an interval of 2 works twice, at about 300 each time: 100 becomes
  // 700.
  EXPECT_NEAR(enemy(1)->CurrentHP(), 100 + 2 * 300, 62);

  enemy(1)->SetCurrentSkillValue(1000);
  WaitFor(Flow::SKILL, .1);
  // The boss goes through the state SKILL, and the battle has to come back from it by itself.
  // Being hit also charges the hero's gauge.
  WaitFor(Flow::BATTLE);
  EXPECT_LT(hero()->CurrentHP(), 1000);
  EXPECT_GE(hero()->CurrentSkillValue(), 60);
}

TEST_F(Fighters, TheFallenLeaveTheirDropsFadeAndAreFollowedUp) {
  BattleUnitData carrier = Enemy(), boss = Enemy(3);
  carrier.DropItemInfo = {{.ItemNum = 12, .ItemType = 2}};
  boss.IsBoss = true;
  BeginQuietly({Hero(), Hero(2)}, {{carrier, boss, Enemy(3)}});
  // Noted before anybody moves, to be compared with the distance after the walk.
  const float gapBetweenHeroes = hero(0)->Position().x - hero(1)->Position().x;

  Kill(enemy(0));
  Kill(enemy(1));
  EXPECT_EQ(battle->DropItemMgr->GetOwnedItemNum(2, 0), 12);
  EXPECT_EQ(battle->SpecialAttackValue(), 3);
  EXPECT_EQ(battle->GetTotalEnemyAliveNum(), 1);
  // A quarter of a second after the motion of falling, the figure is half transparent.
  visit.Wait(enemy(0)->GetAnimLength(AnimType::DIE) + .25);
  EXPECT_NEAR(enemy(0)->UnitGo->GetBelow<Figure>()->replacement->GetColour("_SpineColor").a, .5, .1);

  // The walk is interrupted by a trap and pushed about by a blow, and still ends where it should.
  visit.WaitFor("the advance", {anyone, [this] { return hero()->GetCurrentUnitState() == UnitState::MOVE; }});
  EXPECT_FALSE(enemy(0)->UnitGo->Active());
  // Pushes the second hero and, a little later, stops the first one with a trap, both during the
  // walk. Neither may change where the group comes to rest.
  battle->TargetPushMove(hero(1)->UnitGo, -1, 0, 2);
  visit.Wait(.2);
  hero()->BeAttacked({}, BattleUtility::AttackType::DISTRESS_TRAP);
  visit.Wait(3);
  // This checks the position that the unit itself reports, the next line that of the objects on
  // the field. The two could drift apart after a push.
  EXPECT_NEAR(enemy(2)->Position().x - hero()->Position().x, 1.5 * BattleUtility::GetConvoyDeltaX(), .001);
  EXPECT_NEAR(hero(0)->UnitGo->Position().x - hero(1)->UnitGo->Position().x, gapBetweenHeroes, .001);
}

TEST_F(Fighters, TheCameraComesBackFromAFiguresRigWhenTheMotionEndsFirst) {
  SetAttacks({{.11f, {KeyType::CHARACTER_CAMERA, "Rig", "Default"}}});
  BeginQuietly({Hero()}, {{Enemy()}});
  // The key looks for "Rig" below the figure, so the object is hung there and then given exactly
  // that name. Its animator has speed 0 and never gets to an end, so the end of the hero's motion
  // has to release the camera.
  const Ref<Object> rig = Copy(
      Templates::Read(R"(<object name="Rig"><Animator controller="ui" speed="0"/></object>)", "Rig"), hero()->UnitGo);
  rig->name = "Rig";
  const Ref<Object> camera = Camera::Main()->GetObject(), home = camera->Parent();
  const std::string name = camera->name;

  hero()->Attack(enemy());
  visit.Wait(.3);
  EXPECT_EQ(camera->Parent(), rig);
  visit.Wait(1);
  EXPECT_EQ(camera->Parent(), home);
  // The name is checked as well as the parent, because the camera has to come back in every
  // respect as it was.
  EXPECT_EQ(camera->name, name);
}

TEST_F(Fighters, NoHeroFallsInTheTutorial) {
  // Set before the battle begins, since the skill automatic is already expected to be off right
  // after the start.
  battle->IsTutorial = true;
  BeginQuietly({Hero()}, {{Enemy(), Enemy()}});
  EXPECT_FALSE(battle->SkillAuto());
  hero()->SetCurrentHP(20);
  hero()->HPChange(-50, DamageType::NORMAL_DAMAGE, false);
  // A blow of 50 against 20 points would be deadly, yet the hero is left with 50. Enemies have no
  // such protection, as the kill below shows.
  EXPECT_EQ(hero()->CurrentHP(), 50);
  Kill(enemy());
  EXPECT_FALSE(enemy()->IsAlive());
}
