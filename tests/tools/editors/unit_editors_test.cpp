/*
 * Works the two unit editors, BattleUnitAnimEditor and EffectEditor, and follows an edited motion
 * to where it must show: the stored record, the other editor, a real battle or the stage. Both
 * editors show the keys of the same stored motions, so a change counts only once Save has run.
 * Most steps go through the controls; where a test needs keys of its own it writes them into the
 * stored record before the motion is chosen.
 */
#include "battle/sim/battle_manager.h"
#include "battle/sim/battle_resources.h"
#include "editor_test.h"
#include "tools/battle_visit.h"
#include "tools/editors/effects/effect_editor_ui.h"
#include "tools/editors/units/battle_unit_anim_editor_ui.h"

namespace {
class UnitEditors : public AtEditor {
 protected:
  // Gives a pointer into the stored data, not a copy: a test may change the motion through it. It
  // is null while the unit has no record of that motion, so look it up again after a save.
  static BattleAnimClipData* Stored(std::uint32_t unit, BattleAnimType motion) {
    return BattleUnitAnimEditor::FindClip(&BattleUtility::GetBattleUnitAnimData(unit), motion);
  }

  void ChooseUnit(const std::string& list, const std::string& option) {
    Choose(list, option);
    visit.Wait(1);
  }

  void Save() {
    visit.Tap("SaveBtn");
    // The question appears only for some saves, so it is answered if it is there.
    if (visit.CanTap("YesBtn")) visit.Tap("YesBtn");
    visit.Wait(1);
  }

  static Ref<EffectEditor> stage() { return Find<EffectEditor>(); }

  // The unit must have its figure on the stage already; nothing here checks for a missing one.
  static BattleAnimType Playing(const EffectEditorEffectGo& unit) {
    return unit.Go->Get<MotionPreview>()->player->GetPlayingAnimType();
  }
};
}  // namespace

TEST_F(UnitEditors, AKeyThatIsMovedAndSavedPlaysSoInTheNextBattle) {
  Open("BattleUnitAnimEditor");
  Choose("Side/Motion", "ATTACK");
  EditorVisit::DragSign(visit, "Signs/Sign1", .8f);
  Save();

  Restart();
  BattleVisit::Enter(visit, 119001);
  // Bound by reference, so the loop below sees the list as it is once the battle has begun.
  const auto& heroes = BattleManager::instance()->WaveBattle->HeroBattleUnitList;
  BattleVisit::WaitFor(visit, BattleFSM::BattleState::BATTLE);
  float hitAt = 0;
  for (Ref<BattleUnit> hero : heroes) {
    if (hero->BattleUnitData.HeroID != 201) continue;
    const auto hear = [hero, &hitAt](const BattleUnitAnimation::KeyValue& key) {
      // Other motions may have hits too; only one during ATTACK tells the time looked for.
      if (key.Type == BattleAnimKeyType::HIT && hero->GetPlayingAnimType() == BattleAnimType::ATTACK)
        hitAt = hero->GetCurrentAnimTime();
    };
    hero->RegisterAnimKeyEventCallback({hero, hear});
  }
  visit.WaitFor("a blow of the hero", {anyone, [&hitAt] { return hitAt > 0; }});
  // The sign was dragged to a share of the motion, not to a time: 0.8 of 0.66 seconds is about
  // 0.53, give or take some frames.
  EXPECT_NEAR(hitAt, .8f * .66f, .04f);

  Open("BattleUnitAnimEditor");
  EXPECT_EQ(visit.Text("Side/Motion"), "ATTACK");
}

TEST_F(UnitEditors, ANewKeyIsTheOneThatATypedTimeMoves) {
  Open("BattleUnitAnimEditor");
  Choose("Side/Motion", "ATTACK");
  // Selects an old key first, so that the test would notice if the typed time moved that one
  // instead of the new key.
  visit.See("Signs/Sign1")->Get<Button>()->clicked();
  const Texts before = FrameTimes();
  bar()->Seek(.5f);
  visit.Tap("AddBtn");
  bar()->KeySignInputField->text = "0.6";
  Find<BattleUnitAnimEditorUI>()->OnKeySignInputFieldChanged();
  Texts expected = before;
  // The place is found by comparing texts, which agrees with the order of times as long as they
  // have one digit before the point.
  expected.insert(std::ranges::upper_bound(expected, "0.6"), "0.6");
  EXPECT_EQ(FrameTimes(), expected);
}

TEST_F(UnitEditors, ARoomUnitGetsItsRecordBySavingAndKeepsTheNextMotionAsAPlace) {
  Open("BattleUnitAnimEditor");
  ChooseUnit("Kind/Target", "MYROOM");
  // Three choices without a wait between them: the figures of the first two must not stay behind,
  // so one figure is expected.
  for (const char* unit : {"202", "203", "301"}) {
    const Ref<DropDown> list = visit.See("Side/Unit")->Get<DropDown>();
    // The unit has to be in the list, or the index would lie one past its end.
    list->Choose(int(std::ranges::find(list->options, unit) - list->options.begin()));
  }
  visit.Wait(2);
  EXPECT_EQ(FindAll<Figure>().size(), 1u);
  Choose("Side/Motion", "JOY");
  Choose("After/Next", "CHAIR");
  Enter("After/Loops", "-3");
  Choose("Side/Clip", "wave");
  // Choosing alone writes nothing; the record comes into being with the save.
  EXPECT_FALSE(Stored(50301, BattleAnimType::JOY));
  Save();
  const BattleAnimClipData* joy = Stored(50301, BattleAnimType::JOY);
  ASSERT_TRUE(joy);
  // CHAIR is kept as the number 1, and the -3 loops have become 0.
  EXPECT_EQ(std::tuple(int(joy->NextAnimType), joy->LoopNum, joy->ClipName), std::tuple(1, 0, "wave"));
  EXPECT_EQ(joy->ClipLength, Find<MotionPreview>()->animator->FindClip("wave")->length);
}

TEST_F(UnitEditors, KeysAreCopiedOnlyToAMotionThatIsStored) {
  Open("BattleUnitAnimEditor");
  Choose("Side/Motion", "SKILL_RECOVER");
  const Texts source = FrameTimes();
  visit.Tap("Side/CopyBtn");
  // The room unit has no record of the motion, so the copy is refused with one error and the
  // editor stays at BATTLE.
  Choose("ToTarget", "MYROOM");
  visit.Tap("YesBtn");
  errorsExpected = 1;
  EXPECT_EQ(visit.Text("Kind/Target"), "BATTLE");

  visit.Tap("Side/CopyBtn");
  Choose("ToTarget", "BATTLE");
  Choose("ToType", "ENEMY");
  Choose("ToUnit", "18");
  Choose("ToMotion", "ATTACK");
  visit.Tap("YesBtn");
  visit.Wait(1);
  // After a copy the editor shows its target. The unit chosen as 18 is listed as 018 and stored
  // under 10018.
  EXPECT_EQ(visit.Text("Side/Unit") + visit.Text("Side/Motion"), "018ATTACK");
  EXPECT_EQ(FrameTimes(), source);
  EXPECT_EQ(Stored(10018, BattleAnimType::ATTACK)->AnimKeyList.size(), source.size());
}

TEST_F(UnitEditors, AnEffectThatIsRetimedAndSavedComesBackAndOneThatIsNotSavedDoesNot) {
  Open("EffectEditor");
  Choose("Side/Motion", "SKILL_RECOVER");
  visit.Tap("Signs/Sign1");
  Enter("SignTime", "0.45");
  Save();
  visit.Tap("Signs/Sign0");
  // This change comes after the save and must be lost: the first time below is 0.05, not 1. The
  // saved 0.45 stands last because a moved frame goes to the end.
  Enter("SignTime", "1");

  visit.Tap("SwitchBtn");
  visit.WaitForScene("BattleUnitAnimEditor");
  EditorVisit::WaitForTimeline(visit);
  EXPECT_EQ(visit.Text("Side/Motion"), "SKILL_RECOVER");
  EXPECT_EQ(FrameTimes(), (Texts{"0.05", "0.6", "0.45"}));
}

TEST_F(UnitEditors, NoSideOfTheStageIsEverEmpty) {
  Open("EffectEditor");
  // Asked for 0 and then 10 members, the sides end up with 1 and 5.
  stage()->ChangeMember(true, "202", 0);
  stage()->ChangeMember(false, "202", 10);
  visit.Wait(1);
  EXPECT_EQ(stage()->SelfEffectGoList.size(), 1u);
  EXPECT_EQ(stage()->EnemyEffectGoList.size(), 5u);
  ChooseUnit("Side/UnitType", "BOSS");
  EXPECT_EQ(stage()->SelfEffectGoList.size(), 1u);
  EXPECT_EQ(stage()->EnemyEffectGoList.front().HeroID, "010");
  EXPECT_EQ(FindObject("Unit Root")->ChildCount(), 7);
}

TEST_F(UnitEditors, TheStagePlaysOutTheKeysThatAreScrubbedPastOnce) {
  Open("EffectEditor");
  using enum BattleAnimKeyType;
  // Must be written before ATTACK is chosen below, so that the stage plays these keys.
  Stored(201, BattleAnimType::ATTACK)->AnimKeyList = {
      {.33f,
       {{START_TO_ATTACK, "Ef_Hit_201;20;1", ""}, {MAKE_TARGET_MOVE, "1;0;1", ""}, {CHARACTER_CAMERA, "Rig", "wait"}}}};
  const Ref<Object> rig = Copy(stage()->EnemyEffectGoList.front().Go, stage()->UseEffectGo.Go);
  DestroyNow(rig->Get<MotionPreview>());
  // The camera key finds its rig by this name.
  rig->name = "Rig";
  const EffectEditorEffectGo target = stage()->EnemyEffectGoList.front();
  const Vec3 home = target.Go->Position();
  const Vec3 cameraHome = Camera::Main()->GetObject().Position();
  visit.See("Side/Motion")->Get<DropDown>()->Choose(int(BattleAnimType::ATTACK));
  // Just past the keys at 0.33, so that the seek itself has to set them off.
  bar()->Seek(.34f);

  visit.Wait(.5);
  // The target has moved and the camera hangs on the rig, but the shot is still on its way, so
  // there is no DAMAGE yet.
  EXPECT_EQ(Playing(target), BattleAnimType::IDLE);
  EXPECT_GT(target.Go->Position().x, home.x + .5f);
  EXPECT_EQ(Camera::Main()->GetObject().Parent(), rig);
  visit.WaitFor("the shot's arrival", {anyone, [target] { return Playing(target) == BattleAnimType::DAMAGE; }}, 1);
  // Long enough for everything to return home; keys set off again meanwhile would leave the target
  // or the camera elsewhere.
  visit.Wait(3);
  EXPECT_EQ(Playing(target), BattleAnimType::IDLE);
  EXPECT_LT(Distance(target.Go->Position(), home), .001f);
  EXPECT_LT(Distance(Camera::Main()->GetObject().Position(), cameraHome), .001f);
}

TEST_F(UnitEditors, ASkillLoopsBeforeItsBackgroundFromWhereTheSliderWasPut) {
  Open("EffectEditor");
  Choose("Side/Motion", "SKILL_ATTACK");
  Choose("SkillBg", "ZOR");
  Choose("PlayFrom", "選んだ時刻から");
  Enter("Controls/Time", "0.9");
  visit.Tap("Repeat/Loop");
  visit.Tap("PlayBtn");
  // Ten looks 0.13 seconds apart cover 1.3 seconds. From 0.9 to 1.45 is only 0.55, so the motion
  // starts over in between, and it must do so at 0.9 and not at 0.
  for (int look = 0; look < 10; ++look) {
    visit.Wait(.13);
    EXPECT_GE(bar()->Time(), .89f);
    EXPECT_LE(stage()->GetCurrentAnimTime(), 1.45f);
  }
  const Ref<EffectEditorUI> screen = Find<EffectEditorUI>();
  ASSERT_TRUE(screen->skillAttackBgGo);
  EXPECT_TRUE(screen->skillAttackBgGo->name.starts_with("Ef_BG_Skillattack_ZOR"));
  Choose("Side/Motion", "IDLE");
  visit.Tap("PlayBtn");
  EXPECT_FALSE(screen->skillAttackBgGo);
}
