#pragma once
#include "app/panel_base.h"
#include "battle/stage/stage_type.h"
#include "events/battle/event_list_page_ui.h"
class EventBattleScenery;

// The first page of a battle event: the player's standing, the next reward, and the ways to its stages, lists, missions
// and stories. What it offers follows the phase that the server reports at each showing.
class EventBattleTopPanel : public AppFw::PanelBase {
 public:
  FIELDS(eventBattleBgImage, scenery, eventPeriodDayText, rankingBtnGo, rankingNumText, rankingUnitGo,
         aggregatingTextGo, eventBattleShowGo, eventBattleSortieGo, eventPointNumText, eventPointCompleteGo,
         nextBonusNumText, nextBonusItemNameText, nextBonusPrizeImageList, bonusPointNumText, eventEndGo,
         eventTicketImage, eventTicketNumText, MissionBadgeGo, StoryBadgeGo)

  // Before it is shown.
  void Initialize(std::int64_t event);

  Task DoAwake() override;
  Task OnBusiness() override;
  void DoStart() override;

  // Counts on its button the stories that wait to be read.
  void initializeStoryEventUI();

  void OnStoryBtnClicked();
  void OnMissionBtnClicked();
  void OnBonusListBtnClicked();
  void OnRankingBtnClicked();
  void OnEventBattleShowBtnClicked();
  void OnEventBattleSortieBtnClicked();
  void OnHowToPlayBtnClicked();

 private:
  // After the battles have ended, once an event. True: the scene is changing.
  bool PlayEpilogue();

  void initializePhaseUI();
  void initializeCommonUI();
  void initializeOpeningUI();
  void initializeNotOpenUI();
  void initializeSummaryUI();
  void initializeResultDeclareUI();

  // False: the note that ranks are being counted takes the place of the rank.
  void initializeRanking(bool showHide);

  void initializeNextReward();
  void initializeMissionUI();

  // Event missions stay shut while a beginner's mission is open. True: they are.
  bool CheckBeginnerMission();

  // True for the first press since the page was built or a popup was closed.
  bool TakePress();
  void AllowPress();

  void OpenListPage(EventListPageUI::EventPage page);
  void OpenStages(StageType type);

  Ref<Image> eventBattleBgImage;
  Ref<EventBattleScenery> scenery;
  Ref<Text> eventPeriodDayText, rankingNumText;
  Ref<Object> rankingBtnGo, rankingUnitGo, aggregatingTextGo;
  Ref<Object> eventBattleShowGo, eventBattleSortieGo, eventEndGo;
  Ref<Text> eventPointNumText;
  Ref<Object> eventPointCompleteGo;
  Ref<Text> nextBonusNumText, nextBonusItemNameText;  // the parent of the first is the whole group
  std::vector<Ref<Object>> nextBonusPrizeImageList;
  Ref<Text> bonusPointNumText;  // its group lies two levels above
  Ref<Image> eventTicketImage;
  Ref<Text> eventTicketNumText;
  Ref<Object> MissionBadgeGo, StoryBadgeGo;

  std::int64_t eventID = 0;
  EventBattleFlow flow = EventBattleFlow::EVENT_DATE_STATUS_INVALID;
  bool isBeginner = false;
  bool isBtnClick = false;
};
