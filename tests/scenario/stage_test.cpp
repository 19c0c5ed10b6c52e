// Actors, typed text, title cards and shakes, each by itself.
#include "app/game_const.h"
#include "app/game_setting.h"
#include "scenario/actor.h"
#include "scenario/player/adv_text.h"
#include "scenario/stage/adv_actor.h"
#include "scenario/stage/adv_atom_player.h"
#include "scenario/stage/adv_effect.h"
#include "scenario/stage/shake.h"
#include "scenario/stage/title_anim.h"
#include "support/folder_test.h"
#include "support/frames.h"

using namespace AdvEngine;

namespace {
class Stage : public FolderTest {
 protected:
  // One who has a suit only, in two poses.
  Ref<Actor> MakeActor() {
    // The actor finds its parts by these names: 20201 is costume 202 in pose 01. There is no pose
    // but 01 and 02 and no second costume, so a test can ask for what is missing.
    Ref<Actor> actor = Copy(Templates::Read(R"(<object><Rect/><Actor/>
      <object name="Clothing"><object name="20201"><Rect size="600, 900"/></object><object name="20202"/></object>
      <object name="Face">
        <object name="Usually"><object name="202"><object name="On"><object name="Eyes"/><object name="Mouth"/></object></object></object>
        <object name="Lol"><object name="202"/></object>
      </object>
      <object name="EmotionIcon01"><object name="Joy"/></object>
      <object name="EmotionIcon02"><object name="Tears"/></object>
    </object>)",
                                            "Hero"))
                           ->Get<Actor>();
    // The info is empty, so the costume has to be read from the parts that are there.
    actor->StartTask(actor->SetInfo({}, false));
    return actor;
  }

  static bool Shows(Ref<Actor> actor, const char* path) { return actor->Child(path)->ActiveInTree(); }

  static Vec2 Place(Ref<Actor> actor) { return Vec2(actor->GetObject().LocalPosition()); }

  int reports = 0;
  const Callback<void()> report{anyone, [this] { ++reports; }};
};

TEST_F(Stage, AnActorWearsWhatItHasAndKeepsItWhenAskedForMore) {
  Ref<Actor> actor = MakeActor();
  EXPECT_EQ(actor->actorInfo.CostumeID, "202");
  EXPECT_FALSE(Shows(actor, "Face/Usually/Mouth"));
  actor->ChangePose("02");
  actor->ChangePose("09");
  actor->ChangeCostume("../Face");
  EXPECT_TRUE(Shows(actor, "Clothing/20202"));
  EXPECT_FALSE(Shows(actor, "Clothing/20201"));
  EXPECT_TRUE(Shows(actor, "Face/Usually/202"));

  // Effect 1 is Joy and 5 is Tears in the other group of icons; the later one has to clear the
  // earlier across the groups.
  actor->ChangeEffect("1");
  actor->ChangeEffect("5");
  EXPECT_FALSE(Shows(actor, "EmotionIcon01/Joy"));
  EXPECT_TRUE(Shows(actor, "EmotionIcon02/Tears"));
  actor->ChangeOpenMouth(true);
  EXPECT_FALSE(Shows(actor, "Face/Usually/Mouth")) << "it has no voice";
  actor->ChangeFace("NONE", "On");
  EXPECT_FALSE(Shows(actor, "Face/Usually"));
}

TEST_F(Stage, AnActorBlinksUntilAScriptSaysOff) {
  Ref<Actor> actor = MakeActor();
  const auto closedFrames = [&] {
    int closed = 0;
    // Eyes is the drawing of shut eyes, so this counts the frames spent blinking. They must be
    // some, but less than a tenth of all.
    for (int i = 0; i < 6000; ++i, StepFrames(1)) closed += Shows(actor, "Face/Usually/202/On/Eyes");
    return closed;
  };
  const int closed = closedFrames();
  EXPECT_TRUE(closed > 0 && closed < 600) << closed;
  actor->ChangeFace("01", "Off");
  // Putting the same costume on again must not start the blinking anew.
  actor->ChangeCostume("202");
  EXPECT_EQ(closedFrames(), 0);
}

TEST_F(Stage, EveryMotionReportsOnce) {
  Ref<Actor> actor = MakeActor();
  actor->DoFade(Actor::FadeType::In, report);
  actor->DoFade(Actor::FadeType::View, report);
  actor->DoJump(0, report);
  actor->DoMove("2.5", "2.5", "Low", Ease::linear, report);
  // None of the four has any way to go, so all have reported before a single frame has passed.
  EXPECT_EQ(reports, 4);
  EXPECT_EQ(actor->Opacity(), 1);
  EXPECT_EQ(Place(actor), Vec2(259, 0));

  actor->DoFade(Actor::FadeType::Out, report);
  actor->DoMove("OutLeft", "3_C", "no time", Ease::easeOutQuad, report);
  // The start is taken at once: 600, the width of the actor, beyond the left edge, which lies half
  // a screen from the middle.
  EXPECT_EQ(Place(actor).x, -600 - Screen::Size().x / 2);
  actor->DoJump(2, report);
  StepFrames(2);
  // This replaces the running jump, which still has to report: fade, move and two jumps bring the
  // 4 reports to 8.
  actor->DoJump(1, report);
  StepFrames(60);
  EXPECT_EQ(reports, 8);
  EXPECT_EQ(actor->Opacity(), 0);
  EXPECT_EQ(Place(actor), Vec2(368, 0));

  actor->ShakeMove(1, .5f, Ease::linear, report);
  // At 60 frames a second the two rounds take 180: 170 are too few, 200 enough.
  StepFrames(170);
  EXPECT_EQ(reports, 8) << "two rounds of 1.5 s";
  StepFrames(30);
  EXPECT_EQ(reports, 9);
  EXPECT_EQ(Place(actor).x, 368);
}

TEST_F(Stage, AFallingActorStopsTremblingWhenItIsOutOfSight) {
  Ref<Actor> actor = MakeActor();
  actor->DoMove("Low", Actor::DEFAULT_DROP_POINT, "None");
  actor->DoShake("Low", 1);
  // The trembling lasts as long as the fall: it is there after 50 frames and gone after 65, with
  // the actor at its drop point.
  StepFrames(50);
  EXPECT_TRUE(actor->dropShake);
  StepFrames(15);
  EXPECT_FALSE(actor->dropShake);
  EXPECT_EQ(Place(actor), Vec2(0, Actor::DEFAULT_DROP_POINT));
}

TEST_F(Stage, TextHaltsAtEveryStopButTheLastAtAnySpeed) {
  for (float wait : {.086f, 0.f}) {
    GameSetting::instance().GameSettingValues.SetTextWaitSpeed(wait);
    Ref<Object> object = Copy(Templates::Read(R"(<object><Rect/><Text/><AdvText tra="." textNum="1"/></object>)", "T"));
    Ref<AdvText> text = object->Get<AdvText>();
    // Stops count letters only, but `visible` counts the line break too, so stop 5 halts at 6 and
    // the whole text makes 16. Stop 12 is the last and must not halt it, though three letters
    // follow.
    text->SetText("12345<br><color=#fff>1234567890</color>", {5, 12});
    text->Play();
    StepFrames(1);
    // Without a wait the whole stretch up to the stop appears in the first frame, otherwise a
    // single letter.
    EXPECT_EQ(object->Get<Text>()->visible, wait == 0 ? 6 : 1);
    StepFrames(120);
    EXPECT_TRUE(text->IsStop);
    EXPECT_EQ(object->Get<Text>()->visible, 6);
    text->IsStop = false;
    // Tapping in every frame does not hold it back.
    for (int i = 0; i < 120 && !text->IsPause(); ++i, StepFrames(1)) EXPECT_FALSE(text->Skip());
    EXPECT_GE(object->Get<Text>()->visible, 16);
    // Skip tells whether nothing is left to type: false in the frames above, true now.
    EXPECT_TRUE(text->Skip());
  }
}

TEST_F(Stage, TitleCardsShowTheirWords) {
  Ref<TitleAnim> card = Copy(Templates::Get("Adv/NormalTitle"))->Get<TitleAnim>();
  card->NormalShow({"1", "2", "3", "Start"});
  EXPECT_EQ(card->Get<Text>("Words/Main")->text, "3話　Start");
  EXPECT_EQ(card->Get<Text>("Words/Chapter/Text")->text, "2章");
  card->NormalShow({"3", "Start", "5"});
  // The card is shown again without a Hide between, so the label of team 5 has to give way.
  card->NormalShow({"3", "Start", "9"});
  EXPECT_TRUE(card->Child("Words/Team/Cmn_Slc_LabelBase2_01")->ActiveInTree());
  EXPECT_FALSE(card->Child("Words/Team/Cmn_Slc_LabelBase5_01")->ActiveInTree());
  card->Hide(TitleAnim::AnimType::Normal, report);
  StepFrames(5);
  EXPECT_TRUE(card->Enable) << "it is on its way out";
  // Hide is called in every frame while the card leaves, and still only one report may come.
  for (int i = 0; i < 40; ++i, StepFrames(1)) card->Hide(TitleAnim::AnimType::Normal, report);
  EXPECT_EQ(reports, 1);
  EXPECT_FALSE(card->Enable);

  card = Copy(Templates::Get("Adv/SpecialTitle"))->Get<TitleAnim>();
  Ref<Text> title = card->Get<Text>("Words/Heading/Main");
  card->SpecialShow({"E", "None", std::string(500, 'W'), "FF0000", ""});
  // 500 wide letters shrink the title to 24. The short title after it stands at 64, so the size is
  // not carried over from one show to the next.
  EXPECT_EQ(title->size, 24);
  card->SpecialShow({"A", "Hero", "1部", "2章", "3話", "abab", "FF0000", "b"});
  EXPECT_EQ(title->size, 64);
  EXPECT_EQ(title->text, "a<color=#FF0000>b</color>a<color=#FF0000>b</color>");
  EXPECT_EQ(card->Get<Text>("Words/Part")->text, "1部 2章");
}

TEST_F(Stage, AShakeDiesDownAndLeavesAllInPlace) {
  Ref<Object> target = Object::Create("Target"), still = Object::Create("Still");
  Ref<Shake> shake = Object::Create("Shake")->Add<Shake>();
  shake->Initialize(target, 0, 0, 0, still, 3);
  shake->ShakeWH(20, 20);
  EXPECT_EQ(still->LocalPosition(), (Vec3{-16, -16, 0}));
  StepFrames(95);
  // The Ref turns false once Shake has removed itself, which happens between frames 95 and 115.
  EXPECT_TRUE(shake);
  StepFrames(20);
  EXPECT_FALSE(shake);
  EXPECT_EQ(target->LocalPosition(), Vec3());
}

TEST_F(Stage, AnEffectWaitsForItsDelayPlaysOnceAndGoes) {
  Ref<Object> sparks = Templates::Read(R"(<object><ParticleSystem effect="confetti"/></object>)", "Sparks");
  Ref<AdvEffect> effect = Copy(sparks)->Add<AdvEffect>(), dormant = Copy(sparks)->Add<AdvEffect>();
  dormant->seName = "0";
  effect->SetStartNum(2);
  effect->SetPosition("-3_1.5");
  EXPECT_EQ(effect->GetObject().LocalPosition(), (Vec3{-3, 1.5f, 0}));
  // A delay of 2 s is 120 frames: there are no particles at 110 and some at 130, and by 190 the
  // effect has removed itself. The dormant copy was given no start and stays empty.
  StepFrames(110);
  EXPECT_TRUE(effect->Get<ParticleSystem>()->Particles().empty());
  StepFrames(20);
  EXPECT_FALSE(effect->Get<ParticleSystem>()->Particles().empty());
  StepFrames(60);
  EXPECT_FALSE(effect);
  EXPECT_TRUE(dormant->Get<ParticleSystem>()->Particles().empty());
}

TEST_F(Stage, ASoundObjectFollowsItsVolumeAndFadesAway) {
  AudioManager::PlayOnRom("Sound_OnROM", "SE_00CMN_0001_TapSE");
  Ref<AdvAtomPlayer> sound = Object::Create("Sound")->Add<AdvAtomPlayer>();
  sound->Initialize(AdvAtomPlayer::KIND::BGM, "Sound_OnROM", "BGM_Title", true);
  *Common::Global::m_BGMVolume = .7f;
  StepFrames(5);
  EXPECT_EQ(sound->m_volume, .7f);
  sound->Stop(true);
  StepFrames(2);
  // With `true` the sound fades out first: it is still there after 2 frames and gone after 12.
  EXPECT_TRUE(sound);
  StepFrames(10);
  EXPECT_FALSE(sound);
}

TEST_F(Stage, ALayeredDrawingBecomesAnActorThatBlinks) {
  AdvActor actor;
  // Parts are named after their files, without the prefix, the underscores and "base":
  // chr_mien1_eye.png becomes mien1eye, chr_mien2_base.png mien2. The last file becomes the first
  // child.
  actor.m_gameObject =
      Psd2PngAdv::CreateActor({{"chr_mien1_eye.png"}, {"chr_mien1_base.png"}, {"chr_mien2_base.png"}}, "", "chr");
  for (Ref<Object> part : actor.m_gameObject->Children())
    actor.m_actorPartsList.emplace_back().SetParts(part, part->name);
  EXPECT_EQ(actor.m_gameObject->Child(0)->name, "mien2");
  actor.Initialize();
  actor.ChangeMien(1);
  EXPECT_FALSE(actor.GetPartsGameObject("mien2")->Active());
  int closed = 0;
  // No frames are stepped here: the calls of DoUpdate alone drive the blinking.
  for (int i = 0; i < 600; ++i, actor.DoUpdate()) closed += actor.GetPartsGameObject("mien1eye")->Active();
  EXPECT_TRUE(closed >= 5 && closed <= 9) << closed;
}
}  // namespace
