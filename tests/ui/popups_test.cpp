// Popups come, stack, take each other's place and go.
#include <gtest/gtest.h>

#include <set>

#include "app/scene_base.h"
#include "app/unity_android.h"
#include "tools/finger.h"
#include "ui/pop_up_manager.h"
#include "ui/ui_motion.h"

using Type = PopUpManager::PopUpType;

namespace {
// The default is one second, enough for a popup to come or go entirely. Tests that look into the
// middle of a motion pass fewer frames.
void Play(int frames = 60) {
  while (frames--) Loop::Step(1 / 60.0);
}

struct Popups : testing::Test {
  // The manager is created after the scene has been copied, and a second passes so that each test
  // starts at rest.
  Popups() {
    Copy(Templates::Get("ui/Scene"));
    PopUpManager::Create();
    *AppFw::SceneBase::isInitializeScene = true;
    Play();
  }

  ~Popups() override { Loop::Reset(); }

  // Gives a callback that adds its word to said, so the text shows which actions ran, how often
  // and in what order. It points to the fixture and must not outlive it.
  Callback<void()> Say(std::string word) {
    return {anyone, [this, word] { said += word; }};
  }

  // Looks among hidden objects too, since a closed popup's content is still asked for. The name is
  // that of the content, not of the type: CacheClear shows CacheClearCompletion.
  Ref<Object> Content(const char* name) { return FindObject(std::string(name) + "(Clone)", WithHidden); }

  std::string said;
};
}  // namespace

TEST_F(Popups, TwoLevelsAndTheThirdTakesThePlaceOfTheSecond) {
  PopUpManager::OpenPopUp(Type::CacheClearCheck, Say("a"));
  PopUpManager::OpenPopUp(Type::CacheClear, Say("b"));
  Play();
  EXPECT_EQ(PopUpManager::GetOpenPopUpCount(), 2);
  // Only two levels exist, so the count stays at 2. The action of the popup pushed out, b, is
  // never run, neither now nor later.
  PopUpManager::OpenPopUp(Type::BackTitle, Say("c"));
  Play();
  EXPECT_EQ(PopUpManager::GetOpenPopUpCount(), 2);
  EXPECT_FALSE(Content("CacheClearCompletion")->ActiveInTree());
  finger::Key(SDLK_ESCAPE);
  Play();
  EXPECT_EQ(said, "c");
  EXPECT_FALSE(Content("BackTitle")->ActiveInTree());
  finger::Key(SDLK_ESCAPE);  // not the hidden second one: the one that the player sees
  Play();
  EXPECT_EQ(said, "ca");
  EXPECT_FALSE(PopUpManager::isExistOpenPopup());
}

TEST_F(Popups, ASwitchKeepsTheLevelAndDropsTheOldCloseAction) {
  PopUpManager::OpenPopUp(Type::CacheClearCheck, Say("old"));
  Play();
  PopUpManager::SwitchPopUp(Type::BackTitle, Say("new"));
  Play();
  EXPECT_EQ(PopUpManager::GetOpenPopUpCount(), 1);
  // The action passed here runs in place of the popup's own: said ends as "done", without "new",
  // and "old" went with the switch.
  PopUpManager::ClosePopUp(0, Say("done"));
  EXPECT_TRUE(PopUpManager::isExistOpenPopup()) << "until its way out has ended";
  Play();
  EXPECT_EQ(said, "done");
  EXPECT_FALSE(PopUpManager::isExistOpenPopup());
}

TEST_F(Popups, ASecondTapOnALeavingPopupChangesNothing) {
  PopUpManager::OpenPopUp(Type::CacheClearCheck);
  PopUpManager::OpenPopUp(Type::BackTitle, Say("b"));
  Play();
  // The second tap comes two frames after the first, while the popup is still on its way out. It
  // must neither run b again nor close the popup below.
  for (int taps = 0; taps < 2; ++taps) {
    finger::Tap(Content("BackTitle")->Child("CloseBtn"));
    Play(2);
  }
  Play();
  EXPECT_EQ(said, "b");
  EXPECT_EQ(PopUpManager::GetOpenPopUpCount(), 1);
  finger::Key(SDLK_ESCAPE);  // the lower one has kept its way out
  Play();
  EXPECT_FALSE(PopUpManager::isExistOpenPopup());
}

TEST_F(Popups, ThePopupThatFollowsACloseAtOnceIsSeen) {
  // The close action opens the next popup while the first is just being closed; that closing must
  // not take the new one with it.
  PopUpManager::OpenPopUp(Type::CacheClearCheck, {anyone, [] { PopUpManager::OpenPopUp(Type::BackTitle); }});
  Play();
  finger::Tap(Content("CacheClearConfirmation")->Child("CloseBtn"));
  Play();
  EXPECT_TRUE(Content("BackTitle")->ActiveInTree()) << "opened by the close action";
  // Closing and opening without a frame between them: the old one's action still runs, and the new
  // content is the one on show.
  PopUpManager::ClosePopUp(0, Say("done"));
  PopUpManager::OpenPopUp(Type::CacheClear);
  Play();
  EXPECT_EQ(said, "done");
  EXPECT_TRUE(Content("CacheClearCompletion")->ActiveInTree());
  EXPECT_FALSE(Content("BackTitle")->ActiveInTree());
  PopUpManager::CloseAllPopUp();
  Play();
  PopUpManager::OpenPopUp(Type::BackTitle);
  // No frame has run since the opening, so there is nothing on screen yet to lead out.
  PopUpManager::ClosePopUp();  // before it was seen
  Play();
  EXPECT_FALSE(PopUpManager::isExistOpenPopup());
}

TEST_F(Popups, APanelThatIsClosedBeforeItWasSeenStaysClosed) {
  const Ref<Object> markup = Templates::Read(
      R"(<object name="Frame" active="false"><Rect/><Animator controller="ui"/><PopupUIBase/></object>)", "Frame");
  // Closes the panel after 0 to 9 frames of its opening, to meet it at different points of the
  // motion. Two rounds on the same panel show whether the first left something behind, and the
  // third opening must still reach full opacity.
  for (int frames = 0; frames < 10; ++frames) {
    const Ref<PopupUIBase> popup = Copy(markup)->Get<PopupUIBase>();
    for (const char* opening : {"first", "second"}) {
      popup->Show();
      Play(frames);
      popup->OnCloseBtnClicked();
      Play();
      ASSERT_FALSE(popup->GetObject().Active()) << opening << " opening, " << frames;
      for (auto& camera : FindAll<Camera>()) ASSERT_EQ(camera->blur, 0) << opening << " opening, " << frames;
    }
    popup->Show();
    Play();
    ASSERT_EQ(popup->canvasGroup->opacity, 1);
    popup->OnCloseBtnClicked();
    Play();
  }
}

TEST_F(Popups, ASceneThatFallsAsleepAsAPopupLeavesWakesUpClear) {
  PopUpManager::OpenPopUp(Type::BackTitle);
  Play();
  PopUpManager::ClosePopUp();
  // One frame only, so that the cameras are switched off while the popup is still leaving and its
  // blur has not ended.
  Play(1);
  const Ref<Object> cameras = FindTagged("UI_CameraBase");
  for (const bool awake : {false, true}) {
    cameras->SetActive(awake);
    // The first second passes asleep, the next awake; the blur has to be gone after waking, though
    // its motion was cut off.
    Play();
  }
  for (auto& camera : FindAll<Camera>()) EXPECT_EQ(camera->blur, 0);
}

TEST_F(Popups, ADialogThatOpensBeforeItsScreenHasStartedKeepsTheBackKey) {
  UnityAndroid::StackEscapeCallback(Say("page before"));
  PopUpManager::OpenPopUp(Type::BackTitle);
  // The screen reports its callback only after the dialog has opened. It must slip in beneath the
  // dialog's, so the first press closes the dialog silently, and it replaces "page before", so the
  // second says "screen" alone.
  UnityAndroid::SetScreenCallback(Say("screen"));
  Play();
  finger::Key(SDLK_ESCAPE);
  Play();
  EXPECT_FALSE(PopUpManager::isExistOpenPopup());
  EXPECT_EQ(said, "");
  finger::Key(SDLK_ESCAPE);
  Play(2);
  EXPECT_EQ(said, "screen");
}

TEST_F(Popups, APopupWithoutAWayOutLeavesTheBackKeyToTheScreen) {
  UnityAndroid::StackEscapeCallback(Say("screen"));
  PopUpManager::OpenPopUp(Type::CacheExecution);
  Play();
  // This popup put nothing of its own on the back key. If closing it took an entry away all the
  // same, the screen's would be lost and the press below would go unheard.
  PopUpManager::ClosePopUp();
  Play();
  finger::Key(SDLK_ESCAPE);
  Play(2);
  EXPECT_EQ(said, "screen");
}

TEST_F(Popups, OkRunsItsActionOrClosesAndIsWiredOnce) {
  // The same content, shown again.
  for (int i = 0; i < 2; ++i) {
    PopUpManager::OpenPopUp(Type::CacheClearCheck, Say("closed"), Say("ok"));
    Play();
    finger::Tap(Content("CacheClearConfirmation")->Child("OkBtn"));
    Play();
    EXPECT_TRUE(PopUpManager::isExistOpenPopup());
    // An OK with an action leaves the popup open, so it is closed from here; closed this way it
    // does not say "closed".
    PopUpManager::ClosePopUp();
    Play();
  }
  EXPECT_EQ(said, "okok");
  PopUpManager::OpenPopUp(Type::CacheClearCheck, Say("closed"));
  Play();
  finger::Tap(Content("CacheClearConfirmation")->Child("OkBtn"));
  Play();
  EXPECT_EQ(said, "okok") << "an OK without an action closes, and says nothing";
  EXPECT_FALSE(PopUpManager::isExistOpenPopup());
}

TEST_F(Popups, ATapOutsideClosesOnlyWhatNeedsNoAnswer) {
  const Vec2 corner{20, 20};
  PopUpManager::OpenPopUp(Type::CacheClearCheck);
  // Applies to the popup that is open now; the next one can be closed from outside again.
  PopUpManager::RemoveOutSideButton();
  Play();
  finger::Tap(corner);
  Play();
  EXPECT_TRUE(PopUpManager::isExistOpenPopup());
  PopUpManager::ClosePopUp();
  Play();
  PopUpManager::OpenPopUp(Type::CacheClearCheck, Say("closed"));
  // A third of a second after the opening a tap outside is still ignored; a second later the same
  // tap closes.
  Play(20);
  finger::Tap(corner);  // the second of a double tap whose first has opened it
  Play();
  EXPECT_EQ(said, "");
  finger::Tap(corner);
  Play();
  EXPECT_EQ(said, "closed");
}

TEST_F(Popups, APopupOverAPanelOfTheSceneLeavesItsBlur) {
  const Ref<Object> markup = Templates::Read(
      R"(<object name="Frame" active="false"><Rect/><Animator controller="ui"/><PopupUIBase/></object>)", "Frame");
  const Ref<PopupUIBase> panel = Copy(markup)->Get<PopupUIBase>();
  const Ref<Camera> screen = FindTagged("UI_MainCamera")->Get<Camera>();
  panel->Show();
  Play();
  PopUpManager::OpenPopUp(Type::BackTitle);
  Play();
  // The panel beneath is still open and needs the blur too, so it stays at 1 until the panel
  // itself closes.
  PopUpManager::ClosePopUp();
  Play();
  EXPECT_EQ(screen->blur, 1);
  panel->OnCloseBtnClicked();
  Play();
  EXPECT_EQ(screen->blur, 0);
}

TEST_F(Popups, EveryTypeOpensAndHasAWayOut) {
  std::set<std::string> paths;
  // Relies on the types being numbered without gaps and on AllStock being the last.
  for (int i = 0; i <= int(Type::AllStock); ++i) {
    const std::string path = PopUpManager::TemplatePath(Type(i));
    paths.insert(path);
    EXPECT_TRUE(Templates::Exists(path)) << path;
    PopUpManager::OpenPopUp(Type(i));
    Play(30);
    EXPECT_TRUE(PopUpManager::isExistOpenPopup()) << path;
    PopUpManager::CloseAllPopUp();
    Play(40);
    EXPECT_FALSE(PopUpManager::isExistOpenPopup()) << path;
  }
  // The set counts different templates: two types that share one add only a single path.
  EXPECT_EQ(paths.size(), 125u);
}

TEST_F(Popups, AFadeTakesOverWhereAnotherRuns) {
  Ref<Object> veil = Object::Create("Veil");
  Ref<Group> group = veil->Add<Group>();
  veil->SetActive(false);
  UIMotion::FadeIn(group, Say("in"));
  // The object is switched on at once, before a frame has run, since the veil was inactive.
  EXPECT_TRUE(veil->Active());
  Play(10);
  // Takes over ten frames into the fade in, whose "in" is then never said. The second call finds a
  // fade out already running and is dropped together with its action.
  UIMotion::FadeOut(group, Say("out"));
  UIMotion::FadeOut(group, Say("never"));
  Play();
  EXPECT_EQ(said, "out");
  EXPECT_FALSE(veil->Active());
  UIMotion::FadeIn(group, Say("in"));
  // 26 frames are about 0.43 seconds, by which time the fade in has to be complete and its action
  // run.
  Play(26);
  EXPECT_EQ(group->opacity, 1);
  EXPECT_EQ(said, "outin");
}
