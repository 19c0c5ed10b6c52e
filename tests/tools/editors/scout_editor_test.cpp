/*
 * Works the ScoutEffectEditor scene through its own buttons and fields, then looks at the bar, the
 * stored timelines and the objects under ScoutParentGo. The fixture opens the scene anew for each
 * test, so a test starts without the selection of the one before. The last test goes past the
 * controls and hands a timeline straight to the manager.
 */
#include "editor_test.h"
#include "tools/editors/scout/scout_effect_editor.h"
#include "tools/editors/scout/scout_effect_manager.h"

namespace {
class ScoutEditor : public AtEditor {
 protected:
  ScoutEditor() { Open("ScoutEffectEditor"); }

  static Ref<Object> Made(const std::string& name) { return FindObject("ScoutParentGo")->Child(name); }
};
}  // namespace

TEST_F(ScoutEditor, ATimelineComesBackFromItsFileAsItWasSaved) {
  visit.Tap("NewBtn");
  Enter("NewName", "draft");
  visit.Tap("YesBtn");
  // Renames the draft, with signs that mean something in paths and markup; they must come back
  // unchanged.
  Enter("Side/Name", "../<mine> & \"yours\"");
  Enter("Side/Length", "2");
  Enter("Controls/Time", "0.5");
  Enter("New/Value1", "Prefabs/Scout/Rays;3");
  visit.Tap("AddBtn");
  Enter("Key0/KeyValueInputField2", "1;spin");
  Choose("NewType", "SOUND");
  Choose("Choice1", "SE_Scout");
  visit.Tap("AddBtn");
  // The target is a share of the bar: 1.01 of 2 seconds would be 2.02, and the frame is expected
  // at the end, 2. Both keys were added at 0.5, so this one sign carries them both.
  EditorVisit::DragSign(visit, "Signs/Sign0", 1.01f);
  visit.Tap("SaveBtn");

  Restart();
  const ScoutEffectData expected{
      "../<mine> & \"yours\"",
      2,
      {{2, {{0, "Prefabs/Scout/Rays;3", "1;spin"}, {2, "SE_Scout", "GAME_SE_04SCO_0001_Light"}}}}};
  const ScoutEffectData* stored = ScoutEffectEditor::GetScoutEffectData(expected.Name);
  ASSERT_TRUE(stored);
  EXPECT_EQ(Json::Write(*stored), Json::Write(expected));
  EXPECT_TRUE(ScoutEffectEditor::GetScoutEffectData("Appear"));
  EXPECT_FALSE(ScoutEffectEditor::GetScoutEffectData("draft"));
}

TEST_F(ScoutEditor, KeysAreSteppedThroughByTimeAndRemovedByTheirTicks) {
  visit.Tap("NextBtn");
  EXPECT_FLOAT_EQ(bar()->Time(), .81f);
  // A text that is no number leaves the frame alone, so the next entry still moves the one from
  // 0.81. The moved frame goes to the end of the list.
  Enter("SignTime", "soon");
  Enter("SignTime", "2");
  EXPECT_EQ(FrameTimes(), (Texts{"0.11", "1.01", "2.41", "2"}));
  visit.Tap("Signs/Sign2");
  // Stepping goes by time, not by place in the list: from 2.41 back to 2, though 2 is listed after
  // it.
  visit.Tap("PreviousBtn");
  EXPECT_EQ(visit.Text("Keys/Frames"), "2");
  visit.Tap("Key0/Tick");
  visit.Tap("Key1/Tick");
  // With both its keys gone the frame itself goes, and the selection passes to 2.41.
  visit.Tap("RemoveBtn");
  EXPECT_EQ(FrameTimes(), (Texts{"0.11", "1.01", "2.41"}));
  EXPECT_EQ(visit.Text("Keys/Frames"), "2.41");
  EXPECT_EQ(ScoutEffectEditor::GetScoutEffectData("Appear")->KeyFrameList.size(), 3u);
}

TEST_F(ScoutEditor, ASeekHoldsThePictureAndThePauseEndsWithTheScene) {
  visit.Tap("StopBtn");
  EXPECT_EQ(Clock::scale, 1);
  visit.Tap("PlayBtn");
  // A typed time halts the clock, so two seconds later the bar still reads 2.5.
  Enter("Controls/Time", "2.5");
  visit.Wait(2);
  EXPECT_EQ(Clock::scale, 0);
  EXPECT_FLOAT_EQ(bar()->Time(), 2.5f);
  ASSERT_TRUE(Made("001_B001"));
  EXPECT_EQ(Made("001_B001")->Get<Figure>()->order, 5);
  EXPECT_FALSE(Made("Burst"));

  Enter("Controls/Time", "0.5");
  visit.Wait(1);
  EXPECT_FALSE(Made("001_B001"));
  visit.Tap("PlayBtn");
  visit.Wait(.3);
  EXPECT_TRUE(Made("001_B001"));
  EXPECT_NEAR(bar()->Time(), 1.1f, .1f);

  visit.Tap("StopBtn");
  visit.Tap("Bar/MenuBtn");
  visit.WaitForScene("SystemMenuScene");
  // The clock's scale is shared by all scenes; a pause left behind would freeze the menu.
  EXPECT_EQ(Clock::scale, 1);
}

TEST_F(ScoutEditor, AnUnreadableKeyIsSkippedAndTheOthersAreHeard) {
  const ScoutEffectData timeline{"",
                                 2,
                                 {{.01f, {{0, "Prefabs/Scout/Rays", ""}, {0, "Prefabs/Scout/Rays", ""}}},
                                  {1.51f, {{2, "NoSheet", ""}, {1, "Rays", ""}, {4, "1;1;1", ""}, {3, "Mix", ""}}}}};
  const Ref<ScoutEffectManager> player = ScoutEffectManager::instance();
  std::vector<int> heard;
  player->StartTask(player->PreLoad(timeline));
  player->Spawn(timeline, {}, {}, {anyone, [&heard](int type) { heard.push_back(type); }});
  visit.Wait(2.5);
  errorsExpected = 1;
  // Keys of one frame are reported in list order, 1, 4, 3, not sorted by type. The 2 is missing
  // because its key fails, which is the one expected error.
  EXPECT_EQ(heard, (std::vector{0, 0, 1, 4, 3}));
  const auto made = FindObject("ScoutParentGo")->Children();
  // The same prefab named by two keys makes two objects, and both are switched off by now.
  ASSERT_EQ(made.size(), 2u);
  EXPECT_FALSE(made[0]->Active() || made[1]->Active());
}
