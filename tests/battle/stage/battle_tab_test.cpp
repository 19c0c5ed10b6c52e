// The battle tab as a player uses it: lists, bosses, skipping and battle points, against the local server.
#include <gtest/gtest.h>
#include "app/app_scene_manager.h"
#include "app/scenes.h"
#include "battle/sim/special_attack_data_manager.h"
#include "battle/stage/info/stage_info_bodies.h"
#include "battle/stage/info/stage_select_popup_panel.h"
#include "battle/stage/list/battle_stage_select_ui_base.h"
#include "battle/stage/list/show_cells.h"
#include "battle/stage/popup_bp_recovery.h"
#include "battle/stage/prepare_battle_scene.h"
#include "battle/stage/stage_data_manager.h"
#include "engine/core/log_watch.h"
#include "events/battle/event_info.h"
#include "net/item_manager.h"
#include "net/local_rows.h"
#include "net/models.h"
#include "net/records/events.h"
#include "net/table_manager.h"
#include "scenario/adv_info.h"
#include "tools/reader.h"
#include "tools/visit.h"
#include "ui/pop_up_manager.h"

using Status = PrepareBattleScene::Status;
using Utility::Const::ItemType;

namespace {
constexpr int TeaParty = 3001, Muffin = 5001, EasyBoss = 441001, SpecialBoss = 441004;
constexpr int NormalShow = 119002, TutorialShow = 121001, Sortie = 222001;

class BattleTab : public testing::Test {
 protected:
  // The count is taken after the visit has begun, as errorsBefore is declared below player, so
  // errors while entering the game are not included. The check itself runs while the visit is
  // still open.
  ~BattleTab() override { EXPECT_EQ(Log::ErrorCount(), errorsBefore); }

  // As a result screen sends the player here.
  void Arrive(StageType type = StageType::NONE, std::int64_t quest = 0, std::int64_t event = 0) {
    *PrepareBattleScene::ToStageType = type;
    *PrepareBattleScene::ToQuestID = quest;
    *PrepareBattleScene::ToEventID = event;
    AppSceneManager::ChangeScene<PrepareBattleScene>();
    // If the tab is already open, the old scene would answer to the same name at once. The short
    // wait gives the change time to begin before the scene is looked for.
    player.Wait(.5);
    player.WaitForScene("PrepareBattleScene");
    player.Wait(1);
  }

  // Makes the server hold a raid for this quest. A list that is already open does not learn of it
  // by itself.
  void Summon(int quest) { player.Post("debug/raid", {{"quest_id", std::to_string(quest)}}); }

  // For taps that open or close something within the scene; the pause covers the movement of the
  // windows. Taps that leave the scene use player.Tap and WaitForScene instead.
  void Do(const std::string& button) {
    player.Tap(button);
    player.Wait(.6);
  }

  void Back() {
    player.Back();
    player.Wait(.6);
  }

  // Positive: to the right.
  void Swipe(float by) {
    // Positions are shares of the screen: .05 moves the finger by a twentieth of its width.
    player.Drag({.5f, .65f}, {.5f + by, .65f});
    player.Wait(.6);
  }

  void OpenSkip(int quest) {
    Scene()->OnToSelectDeckBtnClicked(quest, 0);
    player.Wait(1.2);
    // The panel may still be hidden when it is needed, so it is looked for among hidden objects as
    // well.
    Find<StageSelectPopupPanel>(WithHidden)->OpenSkipConfirmationPopup(*Stages().GetQuest(quest), 0, 0);
    player.Wait(.5);
  }

  void TapThroughResult() {
    // After a repeated skip the frame of the last result may still be open with its button. The
    // wait for a frame without the button makes sure that the new result has begun.
    player.WaitFor("the result", {anyone, [this] { return player.Sees("Frm") && !player.Sees("Frm/OkBtn"); }});
    // Taps at the left edge hurry the counting along, and a window that offers LaterBtn is put off
    // on the way. After 100 taps, about 20 seconds, the loop gives up instead of hanging.
    for (int taps = 0; taps < 100 && !player.CanTap("Frm/OkBtn"); ++taps) {
      if (player.CanTap("LaterBtn")) player.Tap("LaterBtn");
      player.Tap(Vec2{.02f, .5f});
      player.Wait(.2);
    }
  }

  static Ref<PrepareBattleScene> Scene() { return Find<PrepareBattleScene>(); }

  static Ref<BattleStageSelectUIBase> List() { return Find<BattleStageSelectUIBase>(); }

  static StageDataManager& Stages() { return StageDataManager::instance(); }

  static int Held(int item) { return Utility::ItemManager::GetNum(ItemType::ITEM, item); }

  Visit player{Begin::Advanced};
  const int errorsBefore = Log::ErrorCount();
};
}  // namespace

TEST_F(BattleTab, TheRowOfShowsTurnsRoundAndTheWayBackKeepsTheChoice) {
  Arrive();
  Do("HeroShow/Btn");
  const int last = List()->StageScrollRect->content->GetObject().ChildCount() - 1;
  EXPECT_EQ(List()->CurrentStageIndex(), 0);
  // The row is a ring: one step left of the first show is the last one.
  Do("LeftBtn");
  EXPECT_EQ(List()->CurrentStageIndex(), last);
  // To the left means onwards, so from the last show the swipe arrives at the first.
  Swipe(-.05f);
  EXPECT_EQ(List()->CurrentStageIndex(), 0);
  Swipe(.05f);
  EXPECT_EQ(List()->CurrentStageIndex(), last);
  // From the last show, last + 3 steps are one whole turn and two more, which ends at index 1.
  // With four shows, last is 3 and six steps lead 0, 1, 2, 3, 0, 1.
  for (int i = 0; i < last + 3; ++i) Do("RightBtn");
  Do("NormalBtn");  // a tap after a whole turn is no drag
  EXPECT_EQ(List()->CurrentStageIndex(), 1);

  player.Tap(Vec2{.6f, .37f});  // the button of the cell in the middle
  player.Wait(1.5);
  ASSERT_EQ(Scene()->status, Status::DECK_SELECT);
  // The way back from the deck must not build the list at its beginning: the show at index 1 and
  // the chosen difficulty are still there.
  Back();
  EXPECT_EQ(List()->CurrentStageIndex(), 1);
  EXPECT_TRUE(player.Sees("NormalBtn/On"));
  Back();
  EXPECT_TRUE(player.Sees("Doors"));
}

TEST_F(BattleTab, TheTutorialFindsItsStageAsTheFourthChild) {
  Arrive(StageType::HERO_SHOW, TutorialShow);
  // The scene has used up the hand-over, so a later visit does not jump to the same quest again.
  EXPECT_EQ(*PrepareBattleScene::ToQuestID, 0);
  const Ref<Object> cells = List()->StageScrollRect->content->GetObject();
  EXPECT_EQ(cells->Child(3)->Get<StageInfoUI>()->QuestID(), TutorialShow);
  // GetBelow yields one button, and it has to be this one: a button placed ahead of it in the cell
  // would be found in its place.
  EXPECT_EQ(cells->Child(3)->GetBelow<Button>()->GetObject().name, "ConfirmationBtn");
  EXPECT_TRUE(cells->Child(3)->GetBelow<Button>()->interactable);
  cells->Child(2)->Get<HeroShowStageInfoUI>()->TutorialOnConfirmationBtnClicked();
  EXPECT_EQ(Scene()->status, Status::DECK_SELECT);
}

TEST_F(BattleTab, AHandOverThatLeadsNowhereShowsTheBattleTop) {
  // No sortie has been summoned, and event 9999 does not exist. Both must fall back to the doors
  // without logging an error, which the fixture checks.
  Arrive(StageType::SORTIE);
  EXPECT_TRUE(player.Sees("Doors"));
  Arrive(StageType::NONE, 0, 9999);
  EXPECT_TRUE(player.Sees("Doors"));
}

TEST_F(BattleTab, TwoSortiesCanBeDraggedAfterOneAndNeverLeaveTheScreen) {
  Summon(Sortie);
  Arrive(StageType::SORTIE);
  EXPECT_FALSE(player.Sees("RightBtn"));
  // The second raid reaches the client with battle/get, and leaving and opening the list again
  // builds its cells anew. Dragging has to work now although the first list had a single cell.
  Summon(223001);
  player.Ask("battle/get");
  Back();
  Do("Sortie/Btn");
  // Unlike the shows, sorties do not form a ring: a swipe right at the first stays at 0, and a
  // second swipe left at the last stays at 1.
  for (const auto [by, index] : {std::pair{.1f, 0}, {-.1f, 1}, {-.1f, 1}, {.1f, 0}}) {
    Swipe(by);
    EXPECT_EQ(List()->CurrentStageIndex(), index);
  }
  Do("LeftBtn");
  // The button must not push the list beyond its first cell either.
  EXPECT_NEAR(List()->StageScrollRect->Position().x, 1, .01);
}

TEST_F(BattleTab, ASortieWhoseTimeHasRunOutLeadsBackToTheTop) {
  Summon(Sortie);
  Arrive(StageType::SORTIE);
  // Changed in the client's row while the list is open, so the cell still offers a sortie that has
  // already ended.
  Stages().GetRaid(Sortie)->closed_at = DateTime::Of(2001, 1, 1);
  Do("ConfirmationBtn");
  // Closes nothing but the message, and the cell can be tapped again. Confirming a second time
  // brings the message back, and its own button then leads to the top.
  Back();  // the message alone
  EXPECT_TRUE(player.CanTap("ConfirmationBtn"));
  Do("ConfirmationBtn");
  Do("CloseBtn2");
  EXPECT_TRUE(player.Sees("Doors"));
}

TEST_F(BattleTab, AnEventBeginsWithItsOpeningOnce) {
  Arrive();
  player.Tap("Event/Btn");
  player.WaitForScene("AdvScene");
  Reader(player).ReadUntilSeen("EventBattleUIPanel");
  // The story hands its report over after the scene is back. Waiting for StoryID 0 makes sure that
  // it has been taken, so the second arrival is not mistaken for the first.
  player.WaitFor("the story's report", [] { return SceneInfoManager::GetSceneInfo<AdvInfo>().StoryID == 0; });
  EXPECT_EQ(Scene()->status, Status::EVENT_TOP);
  Arrive(StageType::NONE, 0, TeaParty);
  // Coming again leads straight to the event, without the story scene in between.
  EXPECT_EQ(Scene()->status, Status::EVENT_TOP);
}

TEST_F(BattleTab, SeveralEventsAreListedUntilATapOutside) {
  DB::Event second = *TableManager<DB::Event>::Get(TeaParty);
  second.id = 3002;
  // Added before the scene is opened, so that the tab finds two events and shows a list instead of
  // going directly to one.
  LocalRows::Add(second);
  Arrive();
  Do("Event/Btn");
  EXPECT_EQ(FindAll<EventInfo>().size(), 2u);
  player.Tap(Vec2{.273f, .4f});  // on the list, beside its banners
  player.Wait(.6);
  EXPECT_TRUE(player.Sees("EventPopup"));
  // Outside the list, which closes it and leaves the player at the battle top.
  player.Tap(Vec2{.1f, .5f});
  player.Wait(.6);
  EXPECT_FALSE(player.Sees("EventPopup"));
  EXPECT_EQ(Scene()->status, Status::BATTLE_TOP);

  Do("Event/Btn");
  player.Tap("Banner(Clone)");
  player.WaitForScene("AdvScene");
}

TEST_F(BattleTab, EveryBodyOfTheInformationTellsTrapAndChallenges) {
  Arrive();
  const auto& joint = *Stages().GetQuest(118003);
  const Ref<StageSelectPopupPanel> popups = Find<StageSelectPopupPanel>(WithHidden);
  popups->OpenStageInfoPopup(joint);
  player.Wait(.5);
  EXPECT_TRUE(player.Sees("StageTitle/Joint") && player.Sees("Team/None") && player.Sees("Difficulty/Hard"));
  EXPECT_EQ(player.Text("Trap/TitleText"), "ドリズルのにわか雨");
  // The prize opens a window above the information. The first way back closes that one alone, the
  // second the information itself.
  Do("Prize(Clone)");
  Back();
  EXPECT_TRUE(player.CanTap("ShowInfo/CloseBtn"));
  Back();
  EXPECT_TRUE(player.CanTap("HeroShow/Btn"));

  // Builds an information window that has every optional part at once. The attributes name the
  // parts by their paths inside the window, so they have to fit the template.
  const Ref<Object> own = Copy(Templates::Read(R"(
    <use template="Battle/Stage/InfoWindow" name="Own">
      <StageInfoAllUI TeamIconGo="Team/Icons" NoTeamGo="Team/None" PropertyGo="Element/Icons" NoPropertyGo="Element/None"
          FavorablePropertyText="Element/Name" TrapGo="Trap" ItemTemplate="Patterns/Prize" NoItemTextGo="Prizes/None"
          ItemRoot="Prizes/Strip/ItemRoot" DifficultyIconGo="Difficulty" ChallengeClearGo="Ribbon"
          DistressTrapText="Title" DistressTrapInfoText="Trap/Text">
        <ChallengeItemList Info="Task/Text" CheckGo="Task/On" UnCheckGo="Task/Off"/>
      </StageInfoAllUI>
      <use template="Battle/Stage/Challenge" name="Task"/>
    </use>)",
                                               "Own"),
                               player.See("Popups"));
  // The same window is filled twice, first with a quest that has a trap and an open challenge,
  // then with one that has no trap and a cleared challenge. The second call must also hide what
  // the first has shown.
  own->Get<StageInfoBaseUI>()->Initialize(joint);
  EXPECT_EQ(player.Text("Own(Clone)/Task/Text"), "超必殺技を使ってクリア");
  EXPECT_EQ(player.Text("Own(Clone)/Title"), "ドリズルのにわか雨");
  EXPECT_FALSE(player.Sees("Own(Clone)/Task/On"));
  own->Get<StageInfoBaseUI>()->Initialize(*Stages().GetQuest(119001));
  EXPECT_TRUE(player.Sees("Own(Clone)/Task/On") && player.Sees("Own(Clone)/Ribbon"));
  EXPECT_FALSE(player.Sees("Own(Clone)/Title"));
}

TEST_F(BattleTab, ABossIsCalledForOneTicketHoweverOftenTheRequestArrives) {
  // A special boss stands beside the ordinary one, so its information can be opened before a boss
  // is called.
  Summon(SpecialBoss);
  Arrive(StageType::EVENT_BOSS, 0, TeaParty);
  const int tickets = Held(Muffin);
  Do("Special(Clone)/ConfirmationBtn");
  EXPECT_EQ(player.Text("Window/Points/Num"), "1500");
  Back();
  Do("AppearanceBtn");
  player.Tap("ItemUsePanel/OkBtn");
  // The answer of the server brings the raid. Before it the number of tickets would still be the
  // old one.
  player.WaitFor("the boss", [] { return Stages().GetRaid(EasyBoss) != nullptr; });
  // Sends the same request once more, as after a lost answer. The raid already exists, so no
  // second ticket may be taken.
  player.Ask("event_battle/encount_raid", {{"event_id", "3001"}, {"quest_id", "441001"}});
  EXPECT_EQ(Held(Muffin), tickets - 1);
  EXPECT_EQ(player.Text("Tickets/Num"), std::to_string(tickets - 1));
}

TEST_F(BattleTab, AFailedRequestKeepsNoStandingOfAnotherEvent) {
  Arrive();
  const auto fetch = [this](int event) {
    const TaskHandle task = Scene()->StartTask(Stages().GetEventBattleData(event));
    player.Wait(1);
    // A task that still runs after a second is held by a message, which has to be closed before
    // the request can end.
    if (task.Running()) Back();
    player.WaitFor("the request's end", {anyone, [task] { return !task.Running(); }});
  };
  // Gives the first event points, so there is a standing that could be carried over by mistake.
  player.Ask("debug/event_point", {{"event_id", "3001"}, {"point", "60"}});
  fetch(TeaParty);
  EXPECT_GT(Stages().GetEventPoint(TeaParty), 0);
  // The next request for an event is refused, so nothing is known about event 3002. Its points
  // have to read 0 and not those of the event fetched before.
  player.Post("demo/fail", {{"path", "event_battle/get"}, {"rc", "60100"}});
  fetch(3002);
  EXPECT_EQ(Stages().GetEventPoint(3002), 0);
}

TEST_F(BattleTab, ASkipIsPaidOnceAndCanBeRepeatedFromItsResult) {
  Arrive();
  const int bp = Stages().GetBp();
  const int gauge = SpecialAttackDataManager::instance().SpecialAttackValue();
  OpenSkip(NormalShow);
  player.Tap("Skip/OkBtn");
  player.Wait(1);
  player.Back();  // not while it counts
  TapThroughResult();
  // The way back pressed during the counting neither pays again nor breaks the skip off: the price
  // is 8 points.
  EXPECT_EQ(Stages().GetBp(), bp - 8);
  EXPECT_EQ(player.Text("Exp/GetNumText"), "MAX");
  EXPECT_GT(SpecialAttackDataManager::instance().SpecialAttackValue(), gauge);

  // In the result this button starts the same skip again, for another 8 points, with no
  // confirmation in between.
  player.Tap("Frm/OkBtn");
  TapThroughResult();
  EXPECT_EQ(Stages().GetBp(), bp - 16);
  // Closes the result and the confirmation behind it together and leaves the deck in sight. One
  // more step back leads to the list.
  Back();
  EXPECT_FALSE(player.Sees("Frm"));
  EXPECT_TRUE(player.Sees("Group/Battle"));
  Back();
  EXPECT_EQ(Scene()->status, Status::STAGE_SELECT);
}

TEST_F(BattleTab, TooFewBattlePointsLeadToTheRecoveryAndBackToTheSkip) {
  Arrive();
  OpenSkip(NormalShow);
  const int bp = Stages().GetBp();
  const int doughnuts = Held(Utility::ItemManager::BpRecovery);
  // Six points short. An item gives 5, so one would not be enough and PlusBtn has to raise the
  // number to two, which ends at bp + 10.
  Stages().QuestCost = bp + 6;
  Do("Skip/OkBtn");
  // Cancelling the recovery leads back to the confirmation, where the same button can be tapped
  // again.
  Do("BpRecovery(Clone)/CancelBtn");
  Do("Skip/OkBtn");
  Do("PlusBtn");
  Do("BpRecovery(Clone)/OkBtn");
  Do("BpRecoveryResult(Clone)/CloseBtn");
  EXPECT_EQ(Held(Utility::ItemManager::BpRecovery), doughnuts - 2);
  EXPECT_EQ(PopUpManager::GetOpenPopUpCount(), 0);
  // Compares the beginning of the label, as more text may follow the number.
  EXPECT_TRUE(player.Text("Skip/Bp/Num").starts_with(std::to_string(bp + 10)));
  Back();
  EXPECT_FALSE(player.Sees("Skip"));
  Back();
  EXPECT_EQ(Scene()->status, Status::STAGE_SELECT);
}

TEST_F(BattleTab, TheResultOfASkipShowsBattlePointsThatCameBackMeanwhile) {
  Arrive();
  OpenSkip(NormalShow);
  player.Tap("Skip/OkBtn");
  TapThroughResult();
  const int bp = Stages().GetBp();
  // One point short, so the single item chosen at the start is enough, and 4 points are left over
  // the price.
  Stages().QuestCost = bp + 1;
  for (const char* button : {"Frm/OkBtn", "BpRecovery(Clone)/OkBtn", "BpRecoveryResult(Clone)/CloseBtn"}) Do(button);
  Do("Skip/CancelBtn");
  // The skip was cancelled after the recovery, so the old result is in sight again and has to show
  // the 5 points gained meanwhile.
  EXPECT_TRUE(player.Text("Group/Bp/NumText").starts_with(std::to_string(bp + 5)));
  Back();
  EXPECT_TRUE(player.Sees("Group/Battle"));
}

TEST_F(BattleTab, ARefusedSkipEndsAtTheTitle) {
  Arrive();
  OpenSkip(119004);
  player.Tap("Skip/OkBtn");
  player.Wait(1);
  // Closes the messages one by one, but stops as soon as the scene is gone, since another step
  // back would already reach the title.
  for (int keys = 0; keys < 2 && Scene(); ++keys) Back();
  player.WaitForScene("TitleScene");
}

TEST_F(BattleTab, NearTheLimitNoMoreItemsCanBeChosen) {
  const int bp = Stages().GetBp();
  player.Ask("debug/recieve", {{"type", "3"}, {"id", "1202"}, {"amount", "200"}});
  // Each item is worth 5 points, so the difference to 985 has to be a multiple of 5; the ASSERT
  // below stops the test if it is not. From 100 points, for example, 177 items would be used.
  player.Ask("item/use", {{"item_id", "1202"}, {"amount", std::to_string((985 - bp) / 5)}});
  ASSERT_EQ(Stages().GetBp(), 985);
  PopupBpRecovery::Open(PopupBpRecovery::BpRecoverTyoe::USE, 1);
  EXPECT_FALSE(player.Sees("Overflow"));
  // Two items lead to 995 and a third would lead to 1000, so the number cannot be raised further
  // and the hint appears.
  Do("PlusBtn");
  EXPECT_TRUE(player.Sees("Overflow"));
  EXPECT_FALSE(player.Sees("PlusBtn/On"));
  Do("BpRecovery(Clone)/OkBtn");
  Back();
  EXPECT_EQ(Stages().GetBp(), 995);
  PopupBpRecovery::Open(PopupBpRecovery::BpRecoverTyoe::USE, 1);
  // At 995 even a single item would go beyond the limit, so nothing can be confirmed.
  EXPECT_FALSE(player.Sees("OkBtn/On"));
}

TEST_F(BattleTab, TheRecoveryAlsoWorksInAPanelOfTheScene) {
  Arrive();
  const Ref<Object> frame = player.See("Popups")->Child("Item/ItemPopup");
  const Ref<Object> content = Copy(Templates::Get("Prefabs/Popup/BpRecovery"), frame);
  const Ref<PopupBpRecovery> plain = content->Get<PopupBpRecovery>();
  // Puts the variant for a panel beside the plain popup on the same object. It has no references
  // of its own yet, so the plain one's fields are copied before Initialize uses them.
  const Ref<StageBpRecoverPopupUI> recovery = content->Add<StageBpRecoverPopupUI>();
  CopyFields(TypeOf<PopupBpRecovery>(), recovery.Get(), plain.Get());
  bool finished = false;
  recovery->Initialize(PopupBpRecovery::BpRecoverTyoe::BP_RECOVER, 99, {recovery, [&] { finished = true; }});
  player.Wait(.5);
  EXPECT_EQ(content->Get<Text>("Preparation/NecessaryBp/Text")->text, "99");
  recovery->OnCancelBtnClicked();
  player.Wait(.5);
  // Cancelling counts as an end too: the callback is run, and both the content and the frame
  // around it are hidden.
  EXPECT_TRUE(finished);
  EXPECT_FALSE(frame->Active() || content->Active());
}
