// What no screen of the park leads to any more: the early area, the map's own list of tickets, the level's cheer,
// the development files.
#include <gtest/gtest.h>

#include "app/app_scene_manager.h"
#include "engine/core/log_watch.h"
#include "park/area/dev_json_manager.h"
#include "park/area/old/area_lv_up_ui.h"
#include "park/area/old/area_map_item.h"
#include "support/folder_test.h"
#include "tools/finger.h"
#include "tools/visit.h"

namespace {
// Brings up parts of the park that have no way in from the screens. The early area is opened by
// its scene name, while the list and the cheer are built from templates and laid over the room by
// Put. Both start inactive, so a test first calls the method that a button would have called and
// then watches what becomes visible. The tests of the development files further down need no room
// and work on files alone.
class OldPark : public testing::Test {
 protected:
  // On the room's canvas, over everything there.
  Ref<Object> Put(Ref<Object> original) {
    return Copy(original, visit.See("UsuallyCanvas")->Parent()->Child("Overlay"));
  }

  Visit visit;
};

TEST_F(OldPark, TheEarlyAreaBuildsItselfFromItsLayers) {
  // Set before the scene is opened, which is a developers' scene.
  Config::Set("developer", "1");
  AppSceneManager::ChangeScene("AreaScene");
  visit.WaitForScene("AreaScene");

  Ref<Object> back = FindObject("Area01_Back");
  ASSERT_EQ(back->ChildCount(), 7);
  EXPECT_EQ(back->Local().scale.x, 1);
  Ref<Object> sky = back->Child(6);
  EXPECT_EQ(sky->name, "Stage01_Back_1000_07");
  EXPECT_EQ(sky->Get<Sprite>()->order, -1000);
  EXPECT_EQ(sky->LocalPosition().z, 1000);
  EXPECT_NEAR(sky->Local().scale.x, 150, .01);  // ten times its depth behind what the camera sees from 20000
  // A layer whose picture was not found would merely be invisible, so each is checked and named if
  // it fails.
  for (const Ref<Sprite>& sprite : back->AllBelow<Sprite>()) EXPECT_TRUE(sprite->picture) << sprite->GetObject().name;

  Ref<Object> top = FindObject("Aria01_Front")->Child(3);
  EXPECT_EQ(top->name, "Stage01_Front_01");
  EXPECT_EQ(top->LocalPosition().x, -75);
  EXPECT_EQ(top->Get<Rect>()->size.x, 2360);

  Ref<Object> parts = FindObject("Aria01_Front_Parts");
  Ref<Object> hall = parts->Child("Stage01_Parts_09_6x2");
  // The pivot lies 78 of 380 above the lower edge, about .205 of the height.
  EXPECT_FLOAT_EQ(hall->Get<Rect>()->at.pivot.y, 2 * 39 / 380.f);
  EXPECT_EQ(hall->LocalPosition().x, 0);
  // The grip is a point in the hall's own units, turned into screen units for the finger.
  const Vec2 grip(hall->Get<Rect>()->ToScreen({500, 100}));
  finger::Press(grip);
  // The finger covers 60 on the screen in three steps, and the hall ends at 92 in the units of its
  // parent, so the two must not be compared directly.
  for (float way : {20.f, 40.f, 60.f}) finger::Move(grip + Vec2{way, 0});
  finger::Release(grip + Vec2{60, 0});
  EXPECT_EQ(hall->LocalPosition().x, 92);
}

TEST_F(OldPark, TheMapsOwnListShowsItsRowsAndClosesItsPanel) {
  Ref<Object> object = Put(Templates::Read(R"(
    <object name="Tickets" active="false"><Rect at="fill"/><Animator controller="ui"/>
      <AreaMap.AreaMapPopupPanel ItemListObj="Page"/>
      <object name="Page" active="false"><Rect size="400, 200"/><AreaMap.ItemListPopup/><ScrollView content="Content"/>
        <object name="Content"><Rect at="0, 1, 1, 1, 0, 1"/>
          <InfiniteScroll itemPrototype="../Row" instantateItemCount="7"/>
          <AreaMapItemControllerInfinite maxCount="5" index="4"/>
        </object>
        <object name="Row" active="false"><Rect at="top-left" size="400, 100"/><AreaMapItem/></object>
      </object>
    </object>)",
                                           "Tickets"));
  Ref<AreaMap::AreaMapPopupPanel> panel = object->Get<AreaMap::AreaMapPopupPanel>();
  Ref<Object> page = object->Child("Page");
  panel->ItemListShow();
  visit.Wait(1);
  // Five rows of 100 make 500, in a page that is 200 high. Index 4 is the last row, and with it
  // the list stands at position 0.
  EXPECT_EQ(page->Get<Rect>("Content")->size.y, 500);
  EXPECT_NEAR(page->Get<ScrollView>()->Position().y, 0, .001);
  // Seven rows are asked for but only five entries exist, so no row may carry an index outside 0
  // to 4.
  for (const Ref<AreaMapItem>& row : page->AllBelow<AreaMapItem>()) EXPECT_TRUE(row->index >= 0 && row->index < 5);

  // Counted from here, so that errors logged earlier do not matter.
  const int errors = Log::ErrorCount();
  page->GetBelow<AreaMapItem>()->OnClickUseButton();
  EXPECT_EQ(Log::ErrorCount(), errors + 1);
  // Using a ticket closes the page but leaves the panel around it; OnClickClose puts the panel
  // away as well.
  EXPECT_FALSE(page->Active());
  EXPECT_TRUE(object->Active());

  page->Get<AreaMap::ItemListPopup>()->OnClickClose();
  visit.Wait(1);
  EXPECT_FALSE(object->Active());
}

TEST_F(OldPark, TheCheerNeedsAnAreaThatCanRiseAndTakesATapAfterItsPrompt) {
  Ref<Object> object = Put(Templates::Read(R"(
    <use template="Park/Map/AreaLvUp" name="Cheer" active="false"><AreaLvUpUI TeamType="ZOR"/></use>)",
                                           "Cheer"));
  Ref<AreaLvUpUI> cheer = object->Get<AreaLvUpUI>();
  cheer->OnLvUpBtnClicked();  // no model
  // A reference to the entry in the dictionary, not a copy: the list enlarged below has to reach
  // the model that the cheer reads.
  AreaInfo& area = AreaInfoManager::instance().AreaInfoDict[TeamType::ZOR] = AreaInfo(TeamType::ZOR, 301);
  cheer->OnLvUpBtnClicked();  // no level ahead
  EXPECT_FALSE(object->Active());

  // Five entries put levels ahead of the area, and only now may the cheer appear.
  area.AreaData.AreaLvUpBonusList.resize(5);
  cheer->OnLvUpBtnClicked();
  visit.Wait(1);
  EXPECT_EQ(object->Get<Image>("Backdrop")->picture, Picture::Find("Images/Park/AreaLvUpBg/AreaLvUpBgZor"));
  // This tap comes before the prompt and must not close the cheer. The next one, with the prompt
  // showing, does.
  visit.Tap(Vec2{.5f, .5f});
  visit.Wait(2);
  EXPECT_TRUE(object->Child("Prompt")->ActiveInTree());
  visit.Tap(Vec2{.5f, .5f});
  visit.Wait(.5);
  EXPECT_FALSE(object->Active());
}

using DevelopmentFiles = FolderTest;
using Common::Dev_JsonManager;

TEST_F(DevelopmentFiles, ShipReadableAndGiveWayToWhatWasSaved) {
  EXPECT_FALSE(Dev_JsonManager::LoadTimeAttractionItemList().value().tableList.empty());
  EXPECT_FALSE(Dev_JsonManager::LoadNeedLevelUpTable().value().tableList.empty());

  UserData user = Dev_JsonManager::LoadUserData().value();
  // Added to whatever the shipped file holds, so the saved value is sure to differ from it.
  user.Gold += 7;
  Dev_JsonManager::SaveJson(user);
  EXPECT_EQ(Dev_JsonManager::LoadUserData().value().Gold, user.Gold);

  TimeAttractionInfo stall = Dev_JsonManager::LoadTimeAttraction().value();
  stall.Level = 3;
  Dev_JsonManager::SaveJson(stall);
  EXPECT_EQ(Dev_JsonManager::LoadTimeAttraction().value().Level, 3);
  Dev_JsonManager::InitJson();
  EXPECT_EQ(Dev_JsonManager::LoadTimeAttraction().value().Level, 1);
}
}  // namespace
