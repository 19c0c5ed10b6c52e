#pragma once
#include <variant>

#include "app/singleton.h"
#include "story/old/story_fsm.h"

class StoryScene;
class StorySectionInst;

// Runs the story tabs as panels over the built-in stories, from its first frame on. The scene as shipped has none: the
// template "Story/Old/Tabs" brings it, with its panels.
class StoryController : public SingletonMonoBehavior<StoryController> {
 public:
  MEMBER_ENUM(StoryOperation, MAIN_STORY_SELECT_CHAPTER, MAIN_STORY_SELECT_TEAM, MAIN_STORY_SELECT_EPISODE,
              MAIN_STORY_SECTION_READ, HERO_STORY_SELECT_HERO, HERO_STORY_SELECT_EPISODE)

  // What an operation is about, in their order: a part's place, a chapter, a storyline, an episode, a hero for both
  // last.
  using Payload = std::variant<int, StoryChapterInst*, StoryTeamChapterInst*, StorySectionInst*, HeroStoryInst*>;
  using Receiver = Callback<void(StoryOperation, Payload)>;

  FIELDS(StoryScene)
  Ref<::StoryScene> StoryScene;  // none: the one above it
  Ref<::StoryFSM> StoryFSM;
  Ref<::MainStoryFSM> MainStoryFSM;
  Ref<::HeroStoryFSM> HeroStoryFSM;

  void ChangeStoryStateTo(StoryStateEnum storyStateEnum);
  void SwitchToMainStoryTeamSelectState(StoryChapterInst* chapterInst);
  void SwitchToMainStorySectionSelectState(StoryTeamChapterInst* teamChapterInst);
  void SwitchToHeroStoryHeroSelectState(HeroStoryInst* heroStoryInst);
  void SwitchToHeroStoryEpisodeSelectState(HeroStoryInst* heroStoryInst);

  // One page back, and from a tab's first page home.
  void BackToPreviousState();

  // The tint of what is open or locked.
  static Colour GetOpenImageColor(bool isOpen) { return isOpen ? Colour(1, 1, 1) : Colour(.7f, .7f, .7f); }

  void RegisterStoryCallback(Receiver callback) { storyCallback.Add(callback); }

  void UnRegisterStoryCallback(Receiver callback) { storyCallback.Remove(callback); }

  void SendStoryCallback(StoryOperation operation, Payload o) { storyCallback(operation, o); }

 protected:
  void Init() override;
  void OnStart() override;
  void OnDestroy() override;

 private:
  Ref<Object> storyFsmGo, mainStoryFsmGo, heroStoryFsmGo;
  Event<void(StoryOperation, Payload)> storyCallback;
};

// The panels' own header.
class StoryHeaderUI : public Component {
 public:
  FIELDS(MainText, SubText, BackBtn)
  void SetTitle(const std::string& main, const std::string& sub);
  void OnBackBtnClicked();

 protected:
  void OnStart() override;

 private:
  Ref<Text> MainText, SubText;
  Ref<Button> BackBtn;
};

// The panels' own side menu.
class StorySideMenuUI : public Component {
 public:
  FIELDS()
  void OnMainStoryBtnClicked();
  void OnHeroStoryBtnClicked();

  void OnEventStoryBtnClicked() {}
};
