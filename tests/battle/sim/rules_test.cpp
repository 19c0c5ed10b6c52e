// Formulas, places, buffs and the choice of targets.
#include <cmath>

#include "arena.h"
#include "battle/sim/skills/skill_manager.h"
#include "battle/sim/special_attack_data_manager.h"

using namespace BattleUtility;
using Rules = Arena;

TEST_F(Rules, DamageFollowsItsDrawsTheElementsAndItsLimits) {
  BattleUnitData user = Hero();
  user.SkillID = Skill(1, 1, "", {{"Attack", R"({"amount":250,"elem":3})"}});
  BeginQuietly({user, Hero(2)}, {{Enemy()}});
  const auto attacker = hero(), target = enemy();
  DamageType type{};
  bool critical = false;

  // Hit, critical, spread: in this order.
  Random::Seed(7);
  // After the same seed an attack makes the same three draws. The first two are thrown away here,
  // so that the next one is the attack's own spread.
  Random::Float(0, 1);
  Random::Float(0, 1);
  const float base = Random::Float(.9f, 1.1f) * 75;  // 100 against a defence of 70
  target->CurrentDefense = 70;
  attacker->BattleUnitData.Property = 2;

  struct Case {
    std::uint8_t element;
    float criticalChance, factor;
    DamageType type;
  };

  // The attacker's element 2 is even with 1, strong against 4, weak against 3 and without effect
  // on 0. The last case adds a critical hit, 1.3 * 1.5 = 1.95; its chance of 2 is above any draw,
  // so it is certain.
  for (const Case& c : {Case{1, 0, 1, DamageType::NORMAL_DAMAGE}, Case{4, 0, 1.3f, DamageType::MORE_DAMAGE},
                        Case{3, 0, .7f, DamageType::LESS_DAMAGE}, Case{0, 0, 0, DamageType::LESS_DAMAGE},
                        Case{4, 2, 1.3f * 1.5f, DamageType::MORE_DAMAGE}}) {
    target->BattleUnitData.Property = c.element;
    attacker->CurrentCritical = c.criticalChance;
    Random::Seed(7);
    // Damage is negative and rounded up in size: with a spread of 1, 75 * 1.3 = 97.5 becomes -98.
    EXPECT_EQ(GetDamageValueByAttack(attacker, target, type, critical), -std::ceil(base * c.factor)) << int(c.element);
    EXPECT_EQ(type, c.type);
    EXPECT_EQ(critical, c.criticalChance > 0);
  }

  // A miss draws once.
  Random::Seed(7);
  // The first draw after the seed is also the skill's spread further down, because a skill draws
  // for no hit or critical before it.
  const float spread = Random::Float(.9f, 1.1f), second = Random::Float(0, 1);
  Random::Seed(7);
  // Above any draw, so the dodge is certain.
  target->CurrentAGL = 2;
  EXPECT_EQ(GetDamageValueByAttack(attacker, target, type, critical), 0);
  EXPECT_FALSE(critical);
  EXPECT_EQ(Random::Float(0, 1), second);

  // A skill has its own element, and nobody dodges it.
  target->BattleUnitData.Property = 2;
  Random::Seed(7);
  // The skill's element 3 is strong against 2, although its user has element 2. With a spread of
  // 1, 75 * 2.5 * 1.3 = 243.75 becomes -244.
  EXPECT_EQ(GetDamageValueBySkill(attacker, target, type), -std::ceil(spread * 75 * 2.5f * 1.3f));
  EXPECT_EQ(type, DamageType::MORE_DAMAGE);
  target->BattleUnitData.Property = 0;
  // Where an ordinary attack does nothing to element 0, a skill still takes 1.
  EXPECT_EQ(GetDamageValueBySkill(attacker, target, type), -1);

  // The special attack takes the mean of all heroes, the fallen too.
  hero(1)->CurrentAttack = 300;
  Kill(hero(1));
  // The attacks are 100 and 300: the mean is 200 with the fallen hero and would be 100 without.
  EXPECT_NEAR(GetDamageValueBySpecialAttack(attacker, target, type), -1500, 75);

  // Drives both attacks to their limits, which differ. The element has to leave 0 first, or the
  // skill would stay at 1.
  attacker->CurrentAttack = 1e9f;
  target->BattleUnitData.Property = 1;
  EXPECT_EQ(GetDamageValueBySkill(attacker, target, type), -999999);
  EXPECT_EQ(GetDamageValueBySpecialAttack(attacker, target, type), -9999);
  attacker->CurrentAttack = 0;
  EXPECT_EQ(GetRecoverValue(attacker, target, 2), 1);
}

TEST(Formulas, ThePartsOfAnAttackAddUp) {
  // The first two parts may stray a little from a third, and the last takes the rest: after -32
  // and -34 comes -34.
  const std::vector<int> parts = SplitDamage(-100, 3);
  ASSERT_EQ(parts.size(), 3u);
  EXPECT_NEAR(parts[0], -33, 2);
  EXPECT_NEAR(parts[1], -33, 2);
  EXPECT_EQ(parts[0] + parts[1] + parts[2], -100);
  EXPECT_TRUE(SplitDamage(-100, 0).empty());
}

TEST(Formulas, TheFieldIsASlantedGrid) {
  const Vec3 alone = GetBattleUnitBattlePosition(1, 0, 1, true);
  EXPECT_NEAR(alone.x, 146.63, .001);
  EXPECT_NEAR(alone.y, 19.25, .001);
  // That is 151.56.
  EXPECT_NEAR(GetBattleUnitBattlePosition(3, 0, 4, false).x, 142.65 + .65 + 14 * .59, .001);
  EXPECT_NEAR(GetBattleUnitPosition(1, 0, 1, true).x, 136.63, .001);
  // The points differ in height, so the slant takes 2 * .37 off the gap of 2 and leaves 1.26.
  EXPECT_NEAR(GetDistanceAtRowOne({150, 18.69f, 0}, {148, 19.3f, 0}), 2 - 2 * .37, .001);
  // Numbers beyond the grid are held at its limits: 9, 6 and 7 count as 3, 4 and 5.
  EXPECT_EQ(GetBattleUnitBattlePosition(9, 6, 7, false), GetBattleUnitBattlePosition(3, 4, 5, false));
}

TEST_F(Rules, AnAttackAimsAtTheNearestWhoIsNotDoomed) {
  BeginQuietly({Hero()}, {{Enemy(2), Enemy(1)}});
  const WaveBattle& wave = *battle->WaveBattle;
  EXPECT_EQ(GetAttackTargetUnit(hero(), wave), enemy(1));
  // The blow has not landed, but it is already counted against the enemy's health, so the next
  // attack turns to the other one.
  enemy(1)->EnqueuePrepareToDamageValue(hero(), {-1000});
  EXPECT_EQ(GetAttackTargetUnit(hero(), wave), enemy(0));
  Kill(enemy(0));
  // The doomed enemy still stands, yet nobody is left to aim at.
  EXPECT_FALSE(GetAttackTargetUnit(hero(), wave));
}

TEST_F(Rules, SkillsChooseTheirTargets) {
  // From the front: 4 3 2 1 0. The third has fallen.
  BeginQuietly({Hero(3), Hero(2, 9), Hero(2, 1), Hero(1, 9), Hero(1, 1)}, {{Enemy()}});
  const int health[] = {500, 900, 1000, 500, 200};
  for (std::size_t i = 0; i < 5; ++i) hero(i)->SetCurrentHP(health[i]);
  Kill(hero(2));

  const auto chosen = [&](std::size_t user, int motion, int type, const char* range) {
    // Each call makes a new skill for the user and returns the targets in the order chosen: "31"
    // is hero 3, then hero 1, and "E" an enemy.
    hero(user)->BattleUnitData.SkillID = Skill(motion, type, range);
    std::string indices;
    for (auto unit : SkillManager::instance().GetTargetBattleUnit(hero(user)))
      indices += unit->HeroOrEnemy ? std::to_string(unit->PositionIndex) : "E";
    return indices;
  };

  struct Case {
    int type;
    const char *range, *expected;
  };

  // The living are 4, 3, 1, 0 from the front. Type 4 counts from there: "[2,2]" starts at the
  // second and takes two, 3 and 1, and a start of 0 counts as 1. Type 5 counts from the back. Type
  // 6 takes the healthiest, 900 before the two with 500, and type 7 the weakest; on a tie the
  // lower index comes first. Types 8 and 9 begin with the user and go forward or back, as far as
  // there is anyone. Ranges that are incomplete or start too far out choose nobody.
  for (const Case& c : std::initializer_list<Case>{{1, "", "0134"},
                                                   {10, "", "0134"},
                                                   {2, "", "4"},
                                                   {3, "", "0"},
                                                   {4, "[2,2]", "31"},
                                                   {4, "[0,1]", "4"},
                                                   {4, "[6,1]", ""},
                                                   {4, "[1]", ""},
                                                   {5, "[2,3]", "134"},
                                                   {5, "[6,1]", ""},
                                                   {6, "[3]", "103"},
                                                   {7, "[2]", "40"},
                                                   {7, "[0]", ""},
                                                   {7, "", ""},
                                                   {8, "[2]", "13"},
                                                   {9, "[3]", "10"}})
    EXPECT_EQ(chosen(1, 2, c.type, c.range), c.expected) << c.type << c.range;
  // Motion 1 looks among the enemies, motion 2 among the user's own side.
  EXPECT_EQ(chosen(1, 1, 1, ""), "E");
  EXPECT_EQ(chosen(1, 1, 8, "[2]"), "");  // its user is not on that side

  // A skill number without a record gives no targets.
  hero(1)->BattleUnitData.SkillID = 7654321;
  EXPECT_TRUE(SkillManager::instance().GetTargetBattleUnit(hero(1)).empty());
}

TEST_F(Rules, BuffsCountFromTheBaseAndRunOutWithTheFightsTime) {
  BattleUnitData data = Hero();
  data.HP = 101;
  data.Defense = 50;
  BeginQuietly({data}, {{Enemy()}});
  const auto unit = hero();
  const auto give = [&](BuffType type, int amount, float seconds, bool preparation = false) {
    const auto buff =
        BattleUnitBuffFactory::GetOrCreateBattleUintBuffBase(type, unit, unit, amount, seconds, 0, preparation);
    unit->AddBuff(buff);
    return buff;
  };
  // Negative seconds mean no end. A preparation buff raises the attack, but ContainBuff does not
  // report it.
  give(BuffType::ATK, 30, -1, true);
  EXPECT_FALSE(unit->ContainBuff(BuffType::ATK, true));
  const auto first = give(BuffType::ATK, 20, 2);
  give(BuffType::DEF, -30, 2);
  give(BuffType::HP, 15, 2);
  // Percentages add up on the base: 100 + 30 + 20 = 150, where one upon the other would give 156.
  // Health is rounded up, 101 * 1.15 = 116.15 to 117.
  EXPECT_FLOAT_EQ(unit->CurrentAttack, 150);
  EXPECT_FLOAT_EQ(unit->CurrentDefense, 35);
  EXPECT_EQ(unit->CurrentMaxHP, 117);
  EXPECT_TRUE(unit->ContainBuff(BuffType::DEF, false));

  battle->BattleFSM->SwitchState(Flow::RESULT);
  // Longer than the two seconds of the buffs, which stand still outside BATTLE.
  visit.Wait(3);
  EXPECT_FLOAT_EQ(unit->CurrentAttack, 150);

  battle->BattleFSM->SwitchState(Flow::BATTLE);
  const auto second = give(BuffType::ATK, 10, 2);
  // Drops what was heard when the buffs were given, so that only their end is counted.
  news.clear();
  visit.Wait(2.1);
  // Only the preparation's 30 is left.
  EXPECT_FLOAT_EQ(unit->CurrentAttack, 130);
  EXPECT_FLOAT_EQ(unit->CurrentDefense, 50);
  EXPECT_EQ(unit->CurrentMaxHP, 101);
  // Four buffs run out, with one message for all.
  EXPECT_EQ(Heard(BattleOperation::HERO_BUFF_STATUS_CHANGED), 1);
  // Spent buffs are handed out again, the last one returned first.
  EXPECT_EQ(give(BuffType::ATK, 1, 1), second);  // used again
  EXPECT_EQ(give(BuffType::ATK, 1, 1), first);
}
