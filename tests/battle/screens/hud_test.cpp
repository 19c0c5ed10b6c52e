/*
 * Plays battles on the stage and checks what the HUD shows and which taps it takes. The tests
 * change a fighter, a gauge or the clock directly, or send the battle's own callbacks, and then
 * read pictures, texts and animator states from the panel. Waits are measured against the motions,
 * so the length of a wait is often part of the check. Most begin with Begin(), after which the
 * battle, its panel and the fighters can be reached.
 */
#include <algorithm>

#include "battle/screens/hud/battle_link_bonus_ui.h"
#include "battle/screens/hud/battle_ui_panel.h"
#include "battle/screens/hud/battle_unit_hp_bar.h"
#include "battle/screens/hud/battle_unit_info.h"
#include "battle/screens/hud/battle_unit_marks.h"
#include "battle/screens/hud/damage_panel.h"
#include "battle/sim/flow/battle_skill_state.h"
#include "battle/sim/special_attack_data_manager.h"
#include "decks/link_data_manager.h"
#include "engine/media/mixer_watch.h"
#include "support/on_stage.h"
#include "tools/finger.h"

namespace {
constexpr std::int64_t kSortie = 222001;

class Hud : public OnStage {
 protected:
  // Looked up at each call, so a panel must already be on the stage.
  static BattleUIPanel& hud() { return *Find<BattleUIPanel>(); }

  // Of the first enemy.
  Ref<BattleUnitHpBar> bar() const { return hud().UnitMarks->BarOf(enemy()); }

  // The numbers over the fighters, the oldest first.
  static std::vector<std::string> Numbers() {
    // Read from the pictures themselves: 30012 comes from five images whose picture names end in
    // 3, 0, 0, 1 and 2. Digits found beside an active "Miss" would be appended to the word, and
    // the comparison would fail.
    std::vector<std::string> numbers;
    for (Ref<DamageTextEffect> number : FindAll<DamageTextEffect>()) {
      std::string& digits = numbers.emplace_back(number->Child("Miss")->Active() ? "miss" : "");
      for (Ref<Image> image : number->GetObject().AllBelow<Image>()) {
        if (image->GetObject().name.starts_with("Digit")) digits += image->picture->name.back();
      }
    }
    return numbers;
  }
};

TEST_F(Hud, EachCellIsTheSkillButtonOfItsOwnHero) {
  Begin();
  const auto cells = hud().HeroInfoGo->AllBelow<BattleUnitInfo>();
  ASSERT_EQ(cells.size(), 5u);
  // A copy, so sorting it leaves the battle's own list in its order. Cell i must belong to entry i
  // here, with the highest Convoy first and the higher BattleOrder first among equals.
  std::vector<Ref<BattleUnit>> backToFront = battle->WaveBattle->HeroBattleUnitList;
  std::sort(backToFront.begin(), backToFront.end(), [](Ref<BattleUnit> a, Ref<BattleUnit> b) {
    return std::pair(a->BattleUnitData.Convoy, a->BattleUnitData.BattleOrder) >
           std::pair(b->BattleUnitData.Convoy, b->BattleUnitData.BattleOrder);
  });

  // Also the plate that calls for the tap, and the gauges below the card.
  for (auto [i, part] : {std::pair{0u, "Body/Call"}, {1u, "Body/Hp"}, {3u, "Body/Skill"}, {4u, "Body/Card"}}) {
    // Aims at a point of the screen rather than at a named button, so whatever lies on top there
    // has to pass the tap on to the skill.
    const auto tap = [&] { visit.TapPixel(Vec3(finger::Middle(cells[i]->Child(part)))); };
    tap();
    EXPECT_TRUE(battle->IsIn(Flow::BATTLE)) << "its gauge is empty";
    backToFront[i]->SetCurrentSkillValue(BattleUnit::MAX_SKILL_VALUE);
    EXPECT_EQ(cells[i]->SkillAnimator.front()->State().name, "Loop");
    tap();
    ASSERT_TRUE(battle->IsIn(Flow::SKILL)) << part;
    EXPECT_EQ(battle->BattleFSM->GetState<BattleSkillState>(Flow::SKILL)->UseSkillBattleUnit, backToFront[i]);
    WaitFor(Flow::BATTLE);
    EXPECT_EQ(cells[i]->SkillAnimator.front()->State().name, "Default");
  }

  backToFront[1]->SetCurrentHP(kHealth / 4);
  EXPECT_EQ(cells[1]->HpValueImage->fill, .25f);
  EXPECT_EQ(cells[1]->HpValueImage->picture, Picture::Find("box:hud.bar.red"));
  // A change to an enemy must not reach the cells, which still show a full bar for the fifth hero.
  enemy()->SetCurrentHP(1);
  EXPECT_EQ(cells[4]->HpValueImage->fill, 1);

  // Only the living call for a tap.
  backToFront[2]->SetCurrentSkillValue(BattleUnit::MAX_SKILL_VALUE);
  // The skill gauge stays full throughout. At 0 health the plate and the loop go, and at full
  // health both return without the gauge being set again.
  for (const int health : {0, kHealth}) {
    backToFront[2]->SetCurrentHP(health);
    EXPECT_EQ(cells[2]->Child("Body/Call")->Active(), health > 0);
    EXPECT_EQ(cells[2]->SkillAnimator.front()->State().name, health > 0 ? "Loop" : "Default");
  }
}

TEST_F(Hud, SpeedAutoAndPause) {
  Begin();
  // Each button bears the name of the speed it replaces: tapping Speed1 gives 1.5. The round ends
  // at 1.5 and not 1, so the pop-up check below can tell a restored speed from the default.
  for (auto [button, speed] : {std::pair{"Speed1", 1.5f}, {"Speed2", 2.f}, {"Speed3", 1.f}, {"Speed1", 1.5f}}) {
    visit.Tap(button);
    EXPECT_EQ(battle->Speed(), speed);
  }
  visit.Tap("AutoBtn");
  EXPECT_TRUE(battle->SkillAuto());
  EXPECT_TRUE(visit.Sees("AutoBtn/On"));

  // Pop-ups are not counted: after two ON a single OFF must end the pause, and a second OFF must
  // change nothing.
  battle->SendBattleCallback(BattleOperation::POPUP_ON);
  battle->SendBattleCallback(BattleOperation::POPUP_ON);
  visit.Wait(1);
  const Ref<Camera> screen = FindObject("UI_Camera")->Get<Camera>();
  EXPECT_EQ(battle->Speed(), 0);
  EXPECT_EQ(screen->blur, 1);
  for (int twice = 0; twice < 2; ++twice) {
    battle->SendBattleCallback(BattleOperation::POPUP_OFF);
    visit.Wait(1);
    EXPECT_EQ(battle->Speed(), 1.5f);
    EXPECT_EQ(screen->blur, 0);
  }

  // Time left is rounded up, so 10.5 reads 00:11. After the wait of .6 s, between 9.6 and 9.9 are
  // left, whether or not the speed of 1.5 counts, and the other text takes over with 00:10.
  battle->BattleElapsedTime = battle->BattleLimitTime() - 10.5f;
  battle->SendBattleCallback(BattleOperation::BATTLE_TIME_CHANGED);
  EXPECT_EQ(visit.Text("Time/DefaultText"), "00:11");
  visit.Wait(.6);
  EXPECT_FALSE(visit.Sees("Time/DefaultText"));
  EXPECT_EQ(visit.Text("Time/FewRemainingText"), "00:10");
}

TEST_F(Hud, TheSpecialAttackNeedsAFullGaugeAndAllFive) {
  Begin();
  battle->SetSpecialAttackValue(50);
  // The fill is not the plain share of the gauge: 50 of 100 fills .375 of the picture.
  EXPECT_EQ(hud().SpecialAttackImage->fill, .375f);
  EXPECT_FALSE(visit.CanTap("SpecialAttack/Ready"));
  battle->SetSpecialAttackValue(100);
  visit.Wait(1);
  EXPECT_EQ(hud().SpecialAttackAnimator->State().name, "Loop");
  visit.Tap("SpecialAttack/Ready");
  EXPECT_TRUE(battle->IsIn(Flow::SPECIAL_ATTACK));
  // Calls the handler directly, past the button, so the handler itself has to refuse. Otherwise
  // the speed would step from 1 to 1.5.
  hud().OnSpeedBtnClicked();
  EXPECT_EQ(battle->Speed(), 1);

  WaitFor(Flow::BATTLE);
  battle->SetSpecialAttackValue(100);
  // The gauge is full again, so only the fallen hero can be what locks the attack.
  hero()->HPChange(-kHealth, DamageType::NORMAL_DAMAGE, false);
  visit.Wait(1);
  EXPECT_TRUE(visit.Sees("SpecialAttack/Locked"));
  hud().OnSpecialAttackBtnClicked();
  EXPECT_TRUE(battle->IsIn(Flow::BATTLE));

  // A defeat keeps the gauge, and stays until a tap.
  battle->OnBattleFinish(false, Flow::RESULT);
  visit.Wait(5);
  EXPECT_EQ(SpecialAttackDataManager::instance().SpecialAttackValue(), 100);
  EXPECT_TRUE(visit.Sees("MissFont/Show"));
  visit.Tap(Vec2{.5f, .5f});
  visit.WaitForScene("PrepareBattleScene");
}

TEST_F(Hud, NumbersStackAndTheBarDrainsFromWhatItShows) {
  Begin();
  const Ref<Image> trail = bar()->Get<Image>("Middle");
  enemy()->HPChange(-40000, DamageType::NORMAL_DAMAGE, false);
  visit.Wait(.15);
  const float shown = trail->fill;
  EXPECT_NEAR(shown, .8f, .03f);
  // Lands in the middle of the first drain. The trail must go on from where it stands and lose
  // about .04 in one frame, not jump to the health left by the first hit.
  enemy()->HPChange(-30012, DamageType::MORE_DAMAGE, true);
  enemy(1)->HPChange(0, DamageType::NORMAL_DAMAGE, false);
  visit.Wait(1 / 60.0);
  EXPECT_NEAR(trail->fill, shown - .04f, .01f);
  EXPECT_EQ(Numbers(), (std::vector<std::string>{"40000", "30012", "miss"}));
  const auto flying = FindAll<DamageTextEffect>();
  // Both belong to the first enemy: the newer number pushes the older one up by 20.
  EXPECT_NEAR(flying[0]->GetObject().LocalPosition().y - flying[1]->GetObject().LocalPosition().y, 20, .01);
  visit.Wait(1);
  EXPECT_TRUE(Numbers().empty());
  EXPECT_FALSE(bar()->GetObject().Active());

  // Healed in the middle of a drain, and hit back to exactly where that began.
  for (int change : {-1000, 2000, -1000}) enemy()->HPChange(change, DamageType::NORMAL_DAMAGE, false);
  visit.Wait(.1);
  EXPECT_NEAR(trail->fill, .305f, .005f);
  for (int i = 0; i < 12; ++i) hero()->HPChange(-1, DamageType::NORMAL_DAMAGE, false);
  // Three from the enemy's changes and twelve from the hero's: hits in the same frame are not
  // merged.
  EXPECT_EQ(Numbers().size(), 15u);

  // A skill takes the stage: what hung over the field before does not hang over it.
  hero()->SetCurrentSkillValue(BattleUnit::MAX_SKILL_VALUE);
  battle->SetSkillAuto(true);
  WaitFor(Flow::SKILL);
  EXPECT_TRUE(Numbers().empty());
  EXPECT_EQ(hud().SkillMaskImage->colour.a, 1) << "the flash hides the change from its first frame on";
}

TEST_F(Hud, DropsAreCountedWhenTheyArriveAndBannersComeInGroups) {
  Begin();
  // The items live only until the loop ends, long before the counters move, so their data must be
  // taken during the callback. Amounts add up for Kiseki, 30 + 7 = 37, while Silver rises by 1 and
  // not by 5 or 9.
  for (const BattleUnitData::ItemInfo& item :
       {BattleUnitData::ItemInfo{1, 5, 3, 2}, {1, 30, 2, 0}, {1, 7, 2, 0}, {1, 9, 3, 5}})
    battle->SendBattleCallback(BattleOperation::GET_DROP_ITEM, enemy(), {.item = &item});
  visit.Wait(1.3);
  EXPECT_EQ(visit.Text("Group/Kiseki"), "0");
  visit.Wait(.4);
  EXPECT_EQ(visit.Text("Group/Kiseki"), "37");
  EXPECT_EQ(visit.Text("Group/Silver"), "1");
  EXPECT_EQ(visit.Text("Group/Copper"), "0");

  LinkDataInst link;
  // Seven banners for the same link: five come first, then the other two, then the group is
  // switched off.
  battle->SendBattleCallback(BattleOperation::LINK_BONUS_OCCUR, {}, {.links = std::vector(7, &link)});
  visit.Wait(.9);
  EXPECT_EQ(FindAll<BattleLinkBonusUI>().size(), 5u);
  visit.Wait(1.1);
  EXPECT_EQ(FindAll<BattleLinkBonusUI>().size(), 2u);
  visit.Wait(1.5);
  EXPECT_FALSE(hud().LinkBonusGo->Active());
}

TEST_F(Hud, TheDropsOfASortieReachTheCounters) {
  visit.Ask("debug/raid", {{"quest_id", std::to_string(kSortie)}});
  BattleVisit::Start(visit, kSortie);
  BattleVisit::StrikeDown(visit, false);
  visit.Wait(2);
  EXPECT_NE(visit.Text("Group/Kiseki"), "0");
}

TEST_F(Hud, ANewPlaceComesWithItsWaveAndABossOnlyAfterItsWarning) {
  Begin(kSortie);
  EXPECT_TRUE(visit.Sees("Air02(Clone)"));
  BattleVisit::StrikeDown(visit, false);
  visit.WaitToSee("SortieBoss");
  visit.Wait(1);
  // The warning holds the fight back: a second after it appears the battle is still idle, and its
  // sound plays once.
  EXPECT_TRUE(battle->IsIn(Flow::IDLE));
  EXPECT_EQ(std::ranges::count(Sound::NowPlaying(), "SE_Battle_Boss", &Sound::Sounding::cue), 1);
  WaitFor(Flow::BATTLE);
  EXPECT_FALSE(visit.Sees("SortieBoss"));
  EXPECT_TRUE(visit.Sees("BossHpBar"));
  // The list counts from zero, so entry 1 is the second wave.
  EXPECT_EQ(hud().CurrentWaveImage->picture, hud().WaveNumSpriteList[1]);
  EXPECT_FALSE(visit.Sees("Air02(Clone)"));
  EXPECT_TRUE(visit.Sees("Air03(Clone)"));
  EXPECT_NE(battle->BackGroundGo->GetBelow<Image>()->picture->name.find("30101"), std::string::npos);
}
}  // namespace
