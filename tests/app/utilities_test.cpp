/*
 * Runs small helpers of the app through their public calls: saves, settings, state machines,
 * pools, encrypted texts, curves and text functions. Objects, pools and tasks live on a shared
 * game loop that moves when a test calls Loop::Step, so a delayed effect is checked by stepping a
 * known number of frames. Tests with the fixture point Paths at a temporary folder first and reset
 * the loop and remove the folder afterwards, so nothing saved there reaches the next test. The
 * tests of plain text functions at the end need neither folder nor loop.
 */
#include <gtest/gtest.h>
#include <unistd.h>
#include "app/common_objects.h"
#include "app/common_utility.h"
#include "app/completion_counter.h"
#include "app/crypt_util.h"
#include "app/curve.h"
#include "app/extensions.h"
#include "app/game_setting.h"
#include "app/machine.h"
#include "app/player_prefs_util.h"
#include "app/pool_manager.h"
#include "app/scene_state_manager.h"
#include "app/team_info.h"
#include "app/template_queue.h"
#include "app/texts.h"
#include "assets/resource_loading_ui.h"
#include "battle/sim/special/timeline_data.h"
#include "ui/fade.h"
#include "ui/tween_gen.h"

namespace {
struct Utilities : testing::Test {
  // The process number keeps two test runs on one machine out of each other's files.
  const std::string folder = testing::TempDir() + "/funfair-utilities-" + std::to_string(getpid());

  Utilities() { Paths::Use(folder); }

  // GoogleTest builds and destroys a fixture for each test, also when an ASSERT has ended the body
  // early, so the cleaning belongs here and not at the end of a test.
  ~Utilities() override {
    Loop::Reset();
    RemoveFile(folder);
  }
};

struct Saved {
  FIELDS(cards)
  std::vector<int> cards;
};

// Differs from Saved in its class and field, so that one slot can be read as the wrong class.
struct OtherSave {
  FIELDS(name)
  std::string name;
};

class Lamp : public utility::Machine<Lamp> {
 public:
  // The states append to this, so a test compares one text to check both what was called and in
  // which order.
  std::string log;
};

// Writes one mark per call: the object's name with + on entering, the name with - on leaving, u
// for an update. A ! before the + would show that the state was already enabled when Enter ran, so
// "a+u" also says that it was not.
class LampState : public utility::State<Lamp> {
 public:
  FIELDS()

  void Enter() override { machine->log += GetObject().name + (Enabled() ? "!" : "") + "+"; }

  void Exit() override { machine->log += GetObject().name + "-"; }

 protected:
  void OnUpdate() override { machine->log += "u"; }
};
}  // namespace
REGISTER(Saved, void)
REGISTER(OtherSave, void)
REGISTER(LampState, utility::StateBase)

TEST_F(Utilities, ASaveOfAnotherClassIsGoneAfterReading) {
  ASSERT_TRUE(CommonUtility::SaveData("Battle", Saved{{1, 2, 3}}));
  EXPECT_EQ(CommonUtility::LoadData<Saved>("Battle")->cards.size(), 3u);
  ASSERT_TRUE(CommonUtility::SaveData("Battle", Saved{{7}}));  // a shorter one over a longer one
  EXPECT_EQ(CommonUtility::LoadData<Saved>("Battle")->cards, std::vector<int>{7});
  // The failed read is what removes the save: the next line asks for the right class and gets
  // nothing either.
  EXPECT_FALSE(CommonUtility::LoadData<OtherSave>("Battle"));
  EXPECT_FALSE(CommonUtility::LoadData<Saved>("Battle"));
}

TEST_F(Utilities, SettingsKeepWhatTheStoredTextDoesNotName) {
  // Names two of the seven settings that are written below; the others must keep their defaults,
  // such as the wait speed of 0.086.
  Prefs().Set("GameSetting", R"({"bgmVolume":3,"pushNotification":0})");
  auto& values = GameSetting::instance().GameSettingValues;
  EXPECT_EQ(values.BGMVolume(), 3);  // as it was stored
  EXPECT_EQ(values.pushNotification, GameSetting::PushNotificationFlag::OFF);
  EXPECT_FLOAT_EQ(values.TextWaitSpeed(), .086f);
  // Reading passes a stored 3 through, but the setter limits it: the same 3 is written below as 1,
  // and a text speed of 0 as 0.01.
  values.SetBGMVolume(3);
  values.SetTextSpeed(0);
  GameSetting::instance().Save();
  EXPECT_EQ(
      Prefs().Text("GameSetting"),
      R"({"bgmVolume":1,"seVolume":0.5,"voiceVolume":0.5,"performance":2,"textSpeed":0.01,"textWaitSpeed":0.086,"pushNotification":0})");
}

TEST_F(Utilities, ModeFlags) {
  // Starting from state 1, putting up 4 gives 5. CheckFlagOr(6) holds because 6 and 5 share the
  // bit 4, and CheckFlagAll(4) fails because it wants the state to be exactly 4, as it is once 1
  // has been put down.
  SceneStateManager::PutUpStateFlag(4);
  EXPECT_TRUE(SceneStateManager::CheckFlag(5) && SceneStateManager::CheckFlagOr(6) &&
              !SceneStateManager::CheckFlagAll(4));
  SceneStateManager::PutDownStateFlag(1);
  EXPECT_TRUE(SceneStateManager::CheckFlagAll(4) && !SceneStateManager::InDefaultMode());
  SceneStateManager::SetStateFlag(31);
  // A negative argument works as a bit pattern: the bits that -15 leaves unset are those of 14, so
  // 31 keeps 14.
  SceneStateManager::PutDownStateFlag(-15);
  EXPECT_EQ(SceneStateManager::State(), 14);
  SceneStateManager::Reset();
  EXPECT_EQ(SceneStateManager::State(), 1);
}

TEST_F(Utilities, OnlyTheCurrentStateIsUpdated) {
  Ref<Lamp> lamp = new Lamp;
  lamp->Initialize(Object::Create("a"));
  Ref<LampState> on = lamp->AddState<LampState>();
  Ref<LampState> off = lamp->AddState<LampState>();
  // There is no previous state yet, so this must do nothing; the empty log also shows that adding
  // a state does not enter it.
  lamp->SwitchToPreviousState();
  Loop::Step(1 / 60.);
  EXPECT_EQ(lamp->log, "");
  lamp->SwitchState(on);
  Loop::Step(1 / 60.);
  EXPECT_EQ(std::exchange(lamp->log, ""), "a+u");
  lamp->SwitchState(off);
  // Switching to the current state is no empty step: it leaves and enters again. Hence two pairs
  // in the log, and the previous state is then the same state.
  lamp->SwitchState(off);
  EXPECT_EQ(std::exchange(lamp->log, ""), "a-a+a-a+");
  EXPECT_EQ(lamp->GetPreviousState(), off);
  lamp->RemoveData();
  Loop::Step(1 / 60.);
  lamp->SwitchState(on);
  EXPECT_EQ(lamp->log, "u");  // its last frame; a state that has gone is not entered
}

TEST_F(Utilities, TheOldestParkedCopyComesFirst) {
  Ref<Object> row = Object::Create("Row");
  int made = 0;
  // The callback runs once for each copy made. Two are made in advance, and the third DequeueGo
  // below must still deliver a new active one.
  Ref<TemplateQueue> queue = new TemplateQueue(row, 2, {anyone, [&made](Ref<Object>) { ++made; }});
  EXPECT_EQ(made, 2);
  Ref<Object> first = queue->DequeueGo(), second = queue->DequeueGo(), third = queue->DequeueGo();
  EXPECT_TRUE(third && third->Active() && third != first && third != second);
  queue->EnqueueGo(second);
  queue->EnqueueGo(first);
  EXPECT_FALSE(second->Active());
  // The destroyed copy was parked first, so the queue has to step over it to reach the next living
  // one.
  DestroyNow(second);
  EXPECT_EQ(queue->DequeueGo(), first);
}

TEST_F(Utilities, ATemplateKeepsItsOwnPoolThroughSceneChanges) {
  Ref<Object> hit = Object::Create("Hit"), heal = Object::Create("Heal");
  Ref<Object> battle = Object::Create("Battle");
  Ref<utility::PoolManager> pools = battle->Add<utility::PoolManager>();
  Ref<Object> one = pools->Spawn(hit, {1, 2, 3}, {}, 2);
  EXPECT_EQ(one->Position(), (Vec3{1, 2, 3}));
  // Due after half a second: still active at .25. The check that it is gone comes at .75, so it
  // does not depend on what happens in the frame that lands exactly on .5.
  pools->UnSpawn(.5f, one);
  Loop::Step(.25);
  EXPECT_TRUE(one->Active());
  Loop::Step(.25);
  Loop::Step(.25);
  EXPECT_FALSE(one->Active());
  DestroyNow(battle);  // the next battle has pools of its own
  pools = Object::Create("Battle")->Add<utility::PoolManager>();
  // A pool for another template exists now, so hasPool(hit) cannot be false merely because the
  // manager is empty.
  pools->Spawn(heal, {});
  EXPECT_FALSE(pools->hasPool(hit));
  EXPECT_EQ(pools->Spawn(hit, {})->name, "Hit(Clone)");
  Ref<Object> loose = Object::Create("Loose");
  // No pool made this object, so there is nowhere to park it and it is destroyed instead; its Ref
  // then tests false.
  pools->UnSpawn(loose);
  Loop::Step(.1);
  EXPECT_FALSE(loose);
}

TEST_F(Utilities, WhatIsCountedMustEndBeforeTheActionRuns) {
  int done = 0;
  auto counter = Utility::CompletionCounter::Create({anyone, [&done] { ++done; }});
  counter->Increment();
  counter->Increment();
  // Two were counted and one has ended, so frames may pass without the action. The last Decrement
  // runs it at once, without a frame.
  counter->Decrement();
  for (int i = 0; i < 3; ++i) Loop::Step(1 / 60.);
  EXPECT_EQ(done, 0);
  counter->Decrement();
  EXPECT_EQ(done, 1);
  // With nothing counted the action waits for the loop, which leaves the caller time to call
  // Increment after Create.
  Utility::CompletionCounter::Create({anyone, [&done] { ++done; }});
  EXPECT_EQ(done, 1);
  for (int i = 0; i < 2; ++i) Loop::Step(1 / 60.);
  EXPECT_EQ(done, 2);
}

TEST_F(Utilities, TextsAreReadWithTheirKeyOnly) {
  Config::Set("script_key", "0123456789abcdef");
  std::string text = "こんにちは、きらめき支配人！";
  EXPECT_EQ(CryptUtil::Decrypt(*CryptUtil::Encrypt(text)), text);
  EXPECT_EQ(CryptUtil::Encrypt("")->size(), 24u);
  // A key of the wrong length and a text that is not Base64 both give an empty optional, so
  // callers check the result instead of catching something.
  EXPECT_EQ(CryptUtil::Decrypt(*CryptUtil::Encrypt(text), "short"), std::nullopt);
  EXPECT_EQ(CryptUtil::Decrypt("no Base64!"), std::nullopt);
}

TEST_F(Utilities, Teams) {
  using namespace TeamInfo;
  EXPECT_EQ(GetTeamName(TeamType::PELMORA | TeamType::ZOR, false), "Pelmora&Zor");
  EXPECT_EQ(GetTeamName(TeamType(127), true), "All");
  EXPECT_EQ(GetTeamName(TeamType::NONE, true), "");
  // GetTeamId and GetTeamType do not undo each other: the combined flags 3 give id 1, while
  // GetTeamType(1) is NONE.
  EXPECT_EQ(GetTeamId(TeamType(3)), 1);
  EXPECT_EQ(GetTeamType(8), TeamType::DISTRESS);
  EXPECT_EQ(GetTeamType(1), TeamType::NONE);
  EXPECT_EQ(GetTeamIdByGroupId(1203), 3);
}

TEST_F(Utilities, Numbers) {
  using namespace CommonUtility;
  // The result takes the sign of the divisor: 5 is -2 times -3 with -1 left over. A divisor of
  // zero hands the value back.
  EXPECT_EQ(Mod(-1, 5), 4);
  EXPECT_EQ(Mod(5, -3), -1);
  EXPECT_EQ(Mod(7, 0), 7);
  // Dates before 1970 end at 0 instead of wrapping round. The next value is above 2147483647, so
  // it would not survive a signed 32-bit step.
  EXPECT_EQ(DateTimeToUint(DateTime::Of(1969, 12, 31)), 0u);
  EXPECT_EQ(DateTimeToUint(UintToDateTime(4000000000)), 4000000000);
  // A full turn stays a full turn in both directions and does not become 0: minus three turns come
  // out as minus one.
  EXPECT_FLOAT_EQ(ClampWithin2PI(6.2831855f), 6.2831855f);
  EXPECT_NEAR(ClampWithin2PI(-18.849556f), -6.283185f, 1e-5);
  // The brackets go with the word, but a text that is just the bare word stays as it is.
  EXPECT_EQ(RemoveString("ab(Clone)", "Clone"), "ab");
  EXPECT_EQ(RemoveString("Clone", "Clone"), "Clone");
  // At one half the weights are .25, .5 and .25, so x is .5 * 1 + .25 * 4 = 1.5 and y is .5 * 2 =
  // 1.
  EXPECT_EQ(utility::Curve::Bezier2(Vec2{0, 0}, {1, 2}, {4, 0}, .5f), (Vec2{1.5f, 1}));
  EXPECT_EQ(utility::Curve::Bezier3(Vec3{0, 0, 1}, {9, 9, 9}, {8, 8, 8}, {4, 0, 2}, 1), (Vec3{4, 0, 2}));
}

TEST_F(Utilities, ARecordComesBackFromItsXmlFileAndADamagedFileGoes) {
  const std::string file = folder + "/saved.xml";
  ASSERT_TRUE(CommonUtility::Save(file, Saved{{3, 1, 4}}));
  EXPECT_EQ(CommonUtility::Load<Saved>(file)->cards, (std::vector{3, 1, 4}));
  // The markup is well formed but "three" is no number, so the failure comes from the field.
  // Loading then removes the file, as ReadFile shows.
  WriteFile(file, "<Saved><cards>three</cards></Saved>");
  EXPECT_FALSE(CommonUtility::Load<Saved>(file));
  EXPECT_FALSE(ReadFile(file));
}

TEST_F(Utilities, ADictionaryComesBackFromThePreferences) {
  const std::map<std::string, int> visits{{"park", 2}, {"room", 9}};
  PlayerPrefsUtil::SaveDict("visits", visits);
  EXPECT_EQ((PlayerPrefsUtil::LoadDict<std::string, int>("visits")), visits);
  EXPECT_TRUE((PlayerPrefsUtil::LoadDict<std::string, int>("none")).empty());
}

TEST_F(Utilities, QueuedCopiesComeFiftyAFrameAndACancelledOneNever) {
  auto pools = Object::Create("Pools")->Add<utility::PoolManager>();
  const Ref<Object> spark = Object::Create("Spark");
  const auto queue = std::make_shared<utility::PoolManager::Queue::element_type>();
  std::vector<std::uint32_t> served;
  int cleared = 0;
  for (std::uint32_t key = 0; key < 61; ++key)
    pools->SpawnQueue(queue, {key,
                              spark,
                              {},
                              {},
                              {anyone, [&](Ref<Object> copy) { cleared += !copy; }},
                              {anyone, [&](std::uint32_t done) { served.push_back(done); }},
                              {}});
  // Key 0 is withdrawn before a frame has run. It takes no place among the fifty: 60 remain,
  // served as 50 and 10, beginning with key 1.
  pools->UnSpawnQueue(queue, 0, {});
  EXPECT_EQ(cleared, 61) << "whoever asks holds no older copy meanwhile";
  Loop::Step(1 / 60.0);
  EXPECT_EQ(served.size(), 50u);
  Loop::Step(1 / 60.0);
  EXPECT_EQ(served.size(), 60u);
  EXPECT_EQ(served.front(), 1u);
}

TEST_F(Utilities, AFadeGoesInStepsAndMayEndItsObject) {
  const Ref<Object> object = Object::Create("Picture");
  const auto image = object->Add<Image>();
  const auto fade = object->Add<Fade>();
  fade->Initialize(object, Fade::FADE_TYPE::IMAGE_BLACK, true, .25f);
  fade->FadeIn();
  // No frame has passed yet, so FadeIn itself has already set the colour.
  EXPECT_EQ(image->colour.g, .25f);
  for (int frame = 0; frame < 10; ++frame) Loop::Step(1 / 60.0);
  EXPECT_FALSE(object);
}

TEST_F(Utilities, TheTeamPagesGoRoundInBothDirections) {
  const auto pages = Copy(Templates::Get("Prefabs/UI/System/ResourceLoading"))->Get<ResourceLoadingUI>();
  pages->OnLeftArrowBtnClicked();
  // Going left from the first page leads to the last one. ActiveInTree also needs the parents to
  // be on, so a page lit under a hidden Description would not pass.
  EXPECT_TRUE(pages->AfterSwitchingGo->Child("Description/TeamFrm/Marrowin")->ActiveInTree());
  pages->OnRightArrowBtnClicked();
  EXPECT_FALSE(pages->AfterSwitchingGo->Child("Description")->Active());
}

TEST_F(Utilities, ACopyOfATemplateStandsWhereItIsToldTo) {
  using CommonUtility::LoadPrefab;
  EXPECT_FALSE(LoadPrefab("No/Such"));
  const Ref<Object> original = Object::Create("Cart"), parent = Object::Create("Rail");
  original->SetLocal({{1, 2, 3}, {}, {2, 2, 2}});
  original->Add<Fade>();
  // Placing by position keeps the template's scale of 2; the form with a parent below puts the
  // copy at the parent's origin with scale 1.
  const Ref<Object> placed = LoadPrefab(original, Vec3{7, 8, 9}, Quat{});
  EXPECT_EQ(placed->Position(), (Vec3{7, 8, 9}));
  EXPECT_EQ(placed->Local().scale, (Vec3{2, 2, 2}));

  const Ref<Object> below = LoadPrefab<Fade>(original, false, parent)->GetObject();
  EXPECT_EQ(below->Parent(), parent);
  EXPECT_EQ(below->Position(), Vec3{});
  EXPECT_EQ(below->Local().scale, (Vec3{1, 1, 1}));
  EXPECT_FALSE(below->Active());
}

// The coroutine keeps its own copy of the parent's Ref, but the vector is reached through a
// pointer and must outlive the task.
static Task LoadLate(Ref<Object> parent, std::vector<Ref<Object>>* loaded) {
  loaded->push_back(co_await CommonUtility::LoadPrefabAsync_("ui/Tag", parent));
  loaded->push_back(co_await CommonUtility::LoadPrefabAsync_("ui/Tag", false));
  loaded->push_back(co_await CommonUtility::LoadAssetAsync_<Object>("No/Such"));
}

TEST_F(Utilities, ALateCopyIsNotMadeForAParentThatHasGone) {
  const Ref<Object> parent = Object::Create("Parent");
  std::vector<Ref<Object>> loaded;
  Object::Create("Host")->Add<Fade>()->StartTask(LoadLate(parent, &loaded));
  // The first load is still under way here. Its entry must be empty, and the three entries show
  // that the task went on after it.
  DestroyNow(parent);
  for (int frame = 0; frame < 5; ++frame) Loop::Step(1 / 60.0);
  ASSERT_EQ(loaded.size(), 3u);
  EXPECT_FALSE(loaded[0]);
  EXPECT_FALSE(loaded[1]->Active());
  EXPECT_FALSE(loaded[2]);
}

TEST_F(Utilities, AChildIsFoundBeforeADeeperObjectOfItsName) {
  const Ref<Object> root = Object::Create("Root");
  // Made first and one level deeper, so a search that goes down before it looks at the direct
  // children would find this one.
  Object::Create("Lamp", Object::Create("Stall", root));
  const Ref<Object> child = Object::Create("Lamp", root);
  Ref<Object> found;
  EXPECT_TRUE(ExTransform::TryFindRecursive(root, "Lamp", found));
  EXPECT_EQ(found, child);
  ExTransform::RemoveChildren(root);
  EXPECT_FALSE(ExTransform::TryFindRecursive(root, "Lamp", found));
}

TEST_F(Utilities, AMemberWithoutALabelIsDescribedByItsName) {
  EXPECT_EQ(CommonUtility::GetDescription(TeamType::ZOR), "ZOR");
  const auto labelled = AllOf<SpecialAttackKeyType>()[1];
  EXPECT_EQ(CommonUtility::GetDescription(labelled), Label(labelled));
}

TEST_F(Utilities, CurvesRunBetweenAnyTwoValues) {
  EXPECT_FLOAT_EQ(TweenGen::easeInQuad(10, 30, .5f), 15);
  // At 0 the curve gives 2 to the power of -10, not the start value itself.
  EXPECT_FLOAT_EQ(TweenGen::easeInExpo(0, 1, 0), 1 / 1024.f);
  EXPECT_FLOAT_EQ(TweenGen(Ease::easeOutCubic).ReverseEasing(.5f), .125f);
  // Takes the short way over the full circle: 350 to 370 at one half is 360, and it is not brought
  // back to 0.
  EXPECT_FLOAT_EQ(TweenGen::clerp(350, 10, .5f), 360);
  EXPECT_NEAR(TweenGen::punch(2, .075f), 2 * std::exp2(-.75f), 1e-4);
}

TEST(Texts, ReplacingDoesNotSearchWhatItHasPutIn) {
  EXPECT_EQ(ReplaceAll("a-b-", "-", "--"), "a--b--");
  EXPECT_EQ(ReplaceAll("ab", "", "x"), "ab");
  EXPECT_EQ(Joined({"", "a", ""}, ","), ",a,");
  EXPECT_EQ(Trimmed(" \t a b\r\n"), "a b");
  EXPECT_EQ(Trimmed("  "), "");
}

TEST(Texts, ANumberIsTheWholeTextAndFitsItsType) {
  EXPECT_EQ(ToNumber<int>("-12"), -12);
  EXPECT_EQ(ToNumber<float>("1.5"), 1.5f);
  // A leading space, a trailing letter, a fraction and a number too large for int are refused, not
  // cut down to what would fit.
  for (const char* text : {"", "12a", " 12", "1.5", "99999999999"}) EXPECT_FALSE(ToNumber<int>(text)) << text;
  for (const char* text : {"inf", "nan", "1e99"}) EXPECT_FALSE(ToNumber<float>(text)) << text;
}
