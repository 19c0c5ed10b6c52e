#include "story/old/main_story_panel.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "app/common_utility.h"
#include "story/old/main_story_pages.h"
#include "story/old/story_manager.h"
#include "story/old/story_popup_ui.h"

REGISTER(MainStoryPanel, StoryTabPanel, OnPartSelectScrollBarValueChanged, OnTeamSelectScrollBarValueChanged)
REGISTER(MainStoryChapterUI, Component)

void MainStoryPanel::onGetStoryMessage(StoryController::StoryOperation operation, StoryController::Payload o) {
  using enum StoryController::StoryOperation;
  switch (operation) {
    case MAIN_STORY_SELECT_CHAPTER: StartTask(initializeStoryPartUI(std::get<int>(o))); break;
    case MAIN_STORY_SELECT_TEAM:
      if (auto* chapter = std::get<StoryChapterInst*>(o))
        StartTask(initializeStoryTeamUI(&chapter->StoryPartInst, chapter->Chapter));
      break;
    case MAIN_STORY_SELECT_EPISODE:
      if (auto* storyline = std::get<StoryTeamChapterInst*>(o)) StartTask(initializeStoryEpisodeUI(storyline));
      break;
    case MAIN_STORY_SECTION_READ: ShowReward(std::get<StorySectionInst*>(o)); break;
    default: break;
  }
}

Ref<Animator> MainStoryPanel::getAnimator(storySelectType type) {
  const Ref<Object> pages[] = {{}, PartSelectGo, TeamSelectGo, EpisodeSelectGo};
  Ref<Object> page = pages[int(type)];
  return page ? page->GetBelow<Animator>(WithHidden) : Ref<Animator>();
}

Task MainStoryPanel::switchPanel(storySelectType type) {
  if (storyType == type) co_return;
  co_await PlayOut(getAnimator(std::exchange(storyType, type)));

  // Another page may have been asked for meanwhile.
  PartSelectGo->SetActive(storyType == storySelectType::PART_MENU);
  TeamSelectGo->SetActive(storyType == storySelectType::TEAM_MENU);
  EpisodeSelectGo->SetActive(storyType == storySelectType::EPISODE_MENU);
  SideGo->SetActive(storyType == storySelectType::PART_MENU);
  PlayIn(getAnimator(storyType));
}

Task MainStoryPanel::initializeStoryPartUI(int part) {
  co_await switchPanel(storySelectType::PART_MENU);
  PartText->text = std::to_string(part + 1);
  ChapterTextGo->SetActive(false);
  CommonUtility::DestroyAllChilds(PartBtnRootGo);

  currentPart = StoryManager::instance().GetStoryPart(part);
  if (!currentPart) co_return;
  for (StoryChapterInst& each : currentPart->ChapterList) {
    Ref<Object> button = AddCopy(PartBtnTemplate, PartBtnRootGo);
    button->Get<MainStoryChapterUI>()->Initialize(&each);
    button->Get<Button>()->clicked.Add({this, [this, chapter = &each] { onSelectChapter(chapter); }});
  }
  co_await NextFrame();
}

Task MainStoryPanel::initializeStoryTeamUI(StoryPartInst* inst, int chapter) {
  co_await switchPanel(storySelectType::TEAM_MENU);
  ShowChapterLabel(chapter);
  CommonUtility::DestroyAllChilds(TeamBtnRootGo);
  for (StoryChapterInst& each : inst->ChapterList) AddTeamPage(each);

  co_await NextFrame();  // the pages get their places with the next layout
  const int last = inst->GetChapterNum() - 1;
  TeamSelectScrollRect->SetPosition({last > 0 ? float(chapter) / float(last) : 0, 1});
}

void MainStoryPanel::AddTeamPage(StoryChapterInst& chapter) {
  teamStatusList.assign(StoryManager::GetTotalTeamNum() - 1, 0);
  for (const StoryTeamChapterInst& storyline : chapter.TeamChapterList)
    if (const int teams = StoryManager::GetTeamNum(storyline.ChapterData.TeamType)) ++teamStatusList.at(teams - 1);

  Ref<Object> layout = TeamSelectGo->Child("Group");
  Ref<Object> page = Object::Create("TeamGo", TeamBtnRootGo);
  page->Add<Rect>()->size = layout->Get<Rect>()->Size();
  page->SetLocal(layout->Local());
  page->Add<TeamSelectUI>()->Initialize(layout, &chapter, teamStatusList);
}

Task MainStoryPanel::initializeStoryEpisodeUI(StoryTeamChapterInst* inst) {
  co_await switchPanel(storySelectType::EPISODE_MENU);
  ShowChapterLabel(inst->StoryChapterInst.Chapter);
  EpisodeSelectGo->Get<EpisodeSelectUI>()->Initialize(inst);
}

void MainStoryPanel::ShowChapterLabel(int place) {
  ChapterTextGo->SetActive(true);
  ChapterTextGo->GetBelow<Text>(WithHidden)->text = fmt::format("第{}章", place + 1);
}

void MainStoryPanel::onSelectChapter(StoryChapterInst* inst) {
  if (inst->IsOpen()) return StoryController::instance()->SwitchToMainStoryTeamSelectState(inst);
  StoryPopupUI->SetConditionText(
      fmt::format("{}章は、{}章のいずれかのチームのストーリーを全て開放することで閲覧できるようになります。",
                  inst->Chapter + 1, inst->Chapter));
}

void MainStoryPanel::OnSelectTeam(StoryTeamChapterInst* inst) {
  std::vector<TeamConditionInfo> unread;
  if (inst->IsOpen(&unread)) return StoryController::instance()->SwitchToMainStorySectionSelectState(inst);

  const TeamType teams = inst->ChapterData.TeamType;
  const std::string name = StoryManager::GetTeamName(teams, true);
  const int place = inst->StoryChapterInst.Chapter;
  if (StoryManager::GetTeamNum(teams) == TeamInfo::GetTotalTeamNum())
    return StoryPopupUI->SetConditionText(
        fmt::format("{}の{}章は、全てのチームの{}章の全ストーリー開放することで閲覧できるようになります。", name,
                    place + 1, place));

  std::string text = fmt::format("{}の{}章は、以下の章をすべて開放することでるようになります\n", name, place + 1);
  std::ranges::reverse(unread);
  for (const TeamConditionInfo& each : unread)
    text += fmt::format("・{}の{}章\n", StoryManager::GetTeamName(each.StoryTeam, true), each.Chapter + 1);
  StoryPopupUI->SetConditionText(text);
}

void MainStoryPanel::OnPartSelectScrollBarValueChanged() { ShowArrows(*PartScrollRect, PartLeftArrow, PartRightArrow); }

void MainStoryPanel::OnTeamSelectScrollBarValueChanged() {
  ShowArrows(*TeamSelectScrollRect, TeamLeftArrow, TeamRightArrow);
  if (!currentPart) return;
  const int chapters = currentPart->GetChapterNum();
  const int inView = int(std::floor(TeamSelectScrollRect->Position().x * float(chapters)));
  ShowChapterLabel(std::max(0, std::min(inView, chapters - 1)));
}

void MainStoryPanel::ShowReward(StorySectionInst* section) {
  StoryPopupUI->SetStoryFin(fmt::format("ダイヤX{}", section->StorySectionData.Diamond),
                            Picture::Find("Images/Items/S/ItemS00001"),
                            {this, [this, section] { onStoryFinBtnClicked(section); }});
}

void MainStoryPanel::onStoryFinBtnClicked(StorySectionInst* storySectionInst) {
  StorySectionInst* opened = storySectionInst->GetNewOpenSection();
  if (!opened) return;
  const int chapter = opened->StoryTeamChapterInst.StoryChapterInst.Chapter;
  StoryPopupUI->episode = &opened->StorySectionData;
  StoryPopupUI->SetStoryOpenText(fmt::format("第{}章\n{}", chapter + 1, opened->StorySectionData.Title),
                                 {this, [this, opened] { onReadOpenStoryBtnClicked(opened); }});
}

void MainStoryChapterUI::Initialize(StoryChapterInst* inst) {
  storyChapterInst = inst;
  ShowPicture(ChapterImage, *inst);
  LockGo->SetActive(!inst->IsOpen());
  NewGo->SetActive(inst->IsOpen() && !inst->IsAllRead(true));
}

void MainStoryChapterUI::ShowPicture(Ref<Image> image, const StoryChapterInst& chapter) {
  const std::string path = fmt::format("{}StoryPart{:02}", StoryManager::STORY_PART_IMAGE_PATH, chapter.Chapter + 1);
  StoryTabPanel::ShowPicture(image, path, chapter.IsOpen());
}
