// Error popups: over everything, and inside a screen.
#include <gtest/gtest.h>
#include "app/app_scene_manager.h"
#include "app/scene_base.h"
#include "app/unity_android.h"
#include "net/error_manager.h"
#include "net/error_pop_up_manager.h"
#include "net/error_popup_panel.h"
#include "tools/finger.h"

using PopUp = ErrorPopUpManager;

class PopupTest : public testing::Test {
 protected:
  ~PopupTest() override { Loop::Reset(); }

  // Looks the popup up anew each time, so it needs one to be there; a test that expects none asks
  // IsOpenPopup() instead.
  static Ref<Object> Part(const char* name) { return FindObject("ErrorPopup(Clone)")->FindBelow(name); }

  static std::string Label(const char* button) { return Part(button)->Get<Text>("Text")->text; }

  // Calls the button's action directly, without a touch, so it says nothing about whether a finger
  // could reach the button.
  static void Press(const char* button) { Part(button)->Get<Button>()->clicked(); }
};

TEST_F(PopupTest, TheLastOpeningIsWhatThePlayerSees) {
  std::string pressed;
  PopUp::OpenPopUp(PopUp::PopUpType::Error, "A", "a", PopUp::Button{"OK1", {anyone, [&] { pressed += "1"; }}},
                   PopUp::Button{"No1", {anyone, [&] { pressed += "x"; }}});
  EXPECT_TRUE(Part("CancelBtn")->Active());
  // Opened over the first popup without closing it. The action notes "open" if the popup is still
  // up when it runs and "2" if it is already gone.
  PopUp::OpenPopUp(PopUp::PopUpType::Error, "B", "b",
                   PopUp::Button{"タイトルへ", {anyone, [&] { pressed += PopUp::IsOpenPopup() ? "open" : "2"; }}});
  EXPECT_FALSE(Part("CancelBtn")->Active());
  EXPECT_EQ(Part("OkBtn")->Child(0)->Get<Image>()->picture->name, "box:btn.white");  // the way to the title
  Press("OkBtn");
  EXPECT_EQ(pressed, "2");  // closed first, and nothing of the opening before
  // No button is given here, so the popup must fall back to its own label and look instead of
  // keeping those of the error.
  PopUp::OpenPopUp(PopUp::PopUpType::Message, "C", "c");
  EXPECT_EQ(Label("OkBtn"), "O K");
  EXPECT_EQ(Part("Sticker")->Get<Image>()->picture->name, "icons/info");  // no trace of the errors before
  EXPECT_EQ(Part("OkBtn")->Child(0)->Get<Image>()->picture->name, "box:btn.sun");
  Press("OkBtn");
  EXPECT_FALSE(PopUp::IsOpenPopup());
}

TEST_F(PopupTest, APopupForTheTitleWaitsForTheNextScene) {
  PopUp::ReturnTitleAndOpenPopUp(PopUp::PopUpType::Error, "A", "a");
  // A frame alone must not bring the popup up; it is held back until the scene changes.
  Loop::Step(1 / 60.0);
  EXPECT_FALSE(PopUp::IsOpenPopup());
  // The scene need not exist: the change itself releases the popup within the ten frames below.
  AppSceneManager::ChangeScene("NoSuchScene", true);
  for (int i = 0; i < 10; ++i) Loop::Step(1 / 60.0);
  EXPECT_TRUE(PopUp::IsOpenPopup());
}

TEST_F(PopupTest, TheBackKeyLeavesTheErrorBeforeWhatLiesBelow) {
  std::string pressed;
  PopUp::OpenPopUp(PopUp::PopUpType::Error, "A", "a", PopUp::Button{"Retry", {anyone, [&] { pressed += "retry "; }}},
                   PopUp::Button{"Title", {anyone, [&] { pressed += "title "; }}});
  UnityAndroid::ResetCallbackAll();  // as each scene change does; the popup stays
  // Registered after the popup opened, so the newest entry for the back key lies below it. The key
  // must still go to the popup and take its second button.
  UnityAndroid::VolatilityEscapeCallback({anyone, [&] { pressed += "below "; }});
  finger::Key(SDLK_ESCAPE);
  EXPECT_EQ(pressed, "title ");
  EXPECT_FALSE(PopUp::IsOpenPopup());
}

TEST_F(PopupTest, ThePanelOfAScreenShowsTheButtonsItWasAskedFor) {
  auto panel = Copy(Templates::Get("Common/ErrorPopupPanel"))->Get<ErrorPopupPanel>();
  std::string pressed;
  using Type = ErrorPopupPanel::ErrorBtnType;
  panel->Initialize("a", "b", ErrorPopupPanel::PopupBaseType::TYPE_1,
                    {{Type::CLOSE_BTN_2, {}}, {Type::RETRY_BTN, {anyone, [&] { pressed += "retry"; }}}});
  // Sixty steps of 1/60 make one second, time enough for the panel to open; the same wait follows
  // the press so that it can close.
  for (int i = 0; i < 60; ++i) Loop::Step(1 / 60.0);
  std::string shown;
  for (auto& button : panel->GetObject().AllBelow<Button>()) shown += button->GetObject().name + " ";
  // Just the two buttons asked for may be found, although the panel knows more kinds.
  EXPECT_EQ(shown, "CloseBtn2 RetryBtn ");
  panel->GetObject().FindBelow("RetryBtn")->Get<Button>()->clicked();
  for (int i = 0; i < 60; ++i) Loop::Step(1 / 60.0);
  EXPECT_EQ(pressed, "retry");
  EXPECT_FALSE(panel->GetObject().Active());
}
