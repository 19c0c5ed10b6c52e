#pragma once
#include "app/scene_base.h"
#include "scenario/adv_info.h"
#include "story/data/story_data.h"

class HeroSelect;
class MainStory;
class StorySideMenu;
class UIEventStory;

// The story tab of the footer: main story, heroes' stories, stories of events. Every scenario that it starts comes back
// here, is reported as read, and finds its list open again. What it opens with stands in AdvInfo.
class StoryScene : public AppFw::SceneBase {
 public:
  // Of the player's row for a story.
  MEMBER_ENUM(USER_STORY_STATUS, NONREAD = 1, READ)

  // Whose side menu.
  MEMBER_ENUM(STORY_TYPE, NONE, MAIN, HERO, EVENT)
  FIELDS(heroSelect, mainStory, eventStory, returnBtn, nextBtn, partNumText, mainSideMenu, heroSideMenu, eventSideMenu,
         mainStoryGroup, heroStoryGroup, eventStoryGroup, mainSideGroup, heroSideGroup, eventSideGroup, sideMenu,
         infoBtn)

  // What the header says over each list.
  static constexpr const char* ChooseChapter = "読み進める章を選んでください";
  static constexpr const char* ChooseTeam = "チームを選んでください";
  static constexpr const char* ChooseHero = "ヒーローを選んでください";
  static constexpr const char* ChooseEvent = "イベントを選んでください";
  static constexpr const char* ChooseEpisode = "開始するストーリーを選んでください";

  Ref<MainStory> mainStory;
  Ref<HeroSelect> heroSelect;
  Ref<UIEventStory> eventStory;

  std::vector<StoryData::Part> storyList;
  StoryData::Story mainStoryData;
  StoryData::Part mainStoryPart;         // the one that is shown
  int currentPartNo = 0, maxPartNo = 0;  // places in storyList

  // Some episode of that kind has not been read yet.
  bool mainNewIconFlg = false, heroNewIconFlg = false, eventNewIconFlg = false;
  bool noEventFlg = false;

  Task DoAwake() override;

  // The three lists anew, from the data store; each sets its flags. The first returns the part at currentPartNo.
  StoryData::Part CreateMasterMainStoryData();
  HeroStoryDatas CreateMasterHeroStoryData();
  EventStoryData CreateMasterEventStoryData();

  // "Main", "Hero" or "Event". That tab comes when the present one has left.
  void OnClickMainSideBtn(std::string Next);

  // The main tab; true: anew, also when it is shown already.
  void showChapter(bool flg);
  void showHeroStory();
  void showEventStory();

  // True: the tab leaves.
  void SetMainStoryAnimation(bool flg);
  void SetHeroStorytAnimation(bool flg);
  void SetEventStoryAnimation(bool flg);

  // One part back or on, when the chapters of this one have left.
  void prevChapter();
  void nextChapter();

  // Carries out what the last of these two has asked for.
  void ChangePart();

  // Shows the buttons to the parts that there are before and after this one.
  void setReturnNextBtn();

  void SetSideMenuNewIcon(STORY_TYPE type);

  // The back button and the back key lead home.
  void SetbackButtonEvent();

  // What they do in a list further in. A popup that is open keeps the key until it closes.
  void SetBackAction(Callback<void()> back);

  // Runs the action once no loading screen is up.
  Task CheckLoading(Callback<void()> action);

 private:
  StoryData::Part CurrentPart() const;
  Task ReportReading(AdvInfo::ScenarioType type, std::int64_t story);
  void ReopenList();
  void MarkTab(const std::string& tab);
  void TurnPart(int by);
  void ShowPart(int place);
  void ShowBadges(Ref<Object> menu);
  void ShowEventGate(Ref<Object> menu);
  Task TakeBackKey(Callback<void()> back);
  void OnInfoBtn();

  Ref<Object> returnBtn, nextBtn;
  Ref<Text> partNumText;
  Ref<Object> mainSideMenu, heroSideMenu, eventSideMenu;  // the tabs may share one
  Ref<Animator> mainStoryGroup, heroStoryGroup, eventStoryGroup;
  Ref<Animator> mainSideGroup, heroSideGroup, eventSideGroup;
  Ref<StorySideMenu> sideMenu;
  Ref<Button> infoBtn;
  Callback<void()> partBtnAction;
};

// The three tabs at the left: the chosen one is lit and takes no taps.
class StorySideMenu : public Component {
 public:
  FIELDS(mainBtn, mainOn, mainOff, heroBtn, heroOn, heroOff, eventBtn, eventOn, eventOff)

  // "Main", "Hero" or "Event"; any other text changes nothing.
  void ChangeSideBtn(const std::string& Next);

 private:
  Ref<Button> mainBtn, heroBtn, eventBtn;
  Ref<Object> mainOn, mainOff, heroOn, heroOff, eventOn, eventOff;
};
