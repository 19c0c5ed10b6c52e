#include "story/old/main_story_pages.h"

#include <fmt/format.h>

#include <algorithm>

#include "app/common_utility.h"
#include "story/old/main_story_panel.h"
#include "story/old/story_manager.h"
#include "story/old/story_popup_ui.h"
#include "ui/modal.h"
#include "ui/showing.h"

REGISTER(TeamSelectUI, Component)
REGISTER(TeamPattern, void)
REGISTER(TeamPatternUI, Component)
REGISTER(EpisodeSelectUI, Component)
REGISTER(TeamEpisodeUI, Component, OnEpisodeBtnClicked)

namespace {
using OpenResult = StorySectionInst::SectionOpenResult;
}  // namespace

void TeamSelectUI::Initialize(Ref<Object> layout, StoryChapterInst* inst, const std::vector<int>& teamStatusList) {
  chapterInst = inst;
  for (Ref<Object> piece : layout->Children()) {
    if (NameHas(piece, "Scroll") || NameHas(piece, "Arrow")) continue;
    Ref<TeamPatternUI> pattern = piece->Get<TeamPatternUI>();
    if (pattern && !pattern->IsEqualsTeamPattern(teamStatusList)) continue;

    Ref<Object> copy = Copy(piece, GetObject());
    copy->SetActive(true);
    if (pattern)
      copy->Get<TeamPatternUI>()->Initialize(inst);
    else if (NameHas(copy, "Summary"))
      copy->GetBelow<Text>(WithHidden)->text = inst->StoryChapterData.Summary;
    else if (NameHas(copy, "Part"))
      MainStoryChapterUI::ShowPicture(copy->Get<Image>(), *inst);
  }
}

bool TeamPatternUI::IsEqualsTeamPattern(const std::vector<int>& list) const {
  return std::ranges::equal(list, TeamPatternList, {}, {}, [](const TeamPattern& each) { return int(each.Go.size()); });
}

void TeamPatternUI::Initialize(StoryChapterInst* inst) {
  std::vector<std::size_t> taken(TeamPatternList.size());
  for (StoryTeamChapterInst& storyline : inst->TeamChapterList) {
    const int kind = StoryManager::GetTeamNum(storyline.ChapterData.TeamType) - 1;
    if (kind >= 0) Fill(TeamPatternList.at(kind).Go.at(taken.at(kind)++), &storyline);
  }
}

void TeamPatternUI::Fill(Ref<Object> slot, StoryTeamChapterInst* storyline) {
  const std::string picture = TeamSelectSpriteScriptObject::Of(storyline->ChapterData.TeamType).Path;
  for (Ref<Object> child : slot->Children()) {
    if (NameHas(child, "SampleStory")) StoryTabPanel::ShowPicture(child->Get<Image>(), picture, storyline->IsOpen());
    if (NameHas(child, "Pickup")) child->SetActive(!storyline->IsAllRead(true));
  }
  slot->GetOrAdd<Modal>();
  Ref<MainStoryPanel> panel = GetObject().GetAbove<MainStoryPanel>();
  slot->GetOrAdd<Button>()->clicked.Set({panel, [panel, storyline] { panel->OnSelectTeam(storyline); }});
}

void EpisodeSelectUI::Initialize(StoryTeamChapterInst* inst) {
  const StoryData::Team& team = inst->ChapterData;
  MainStoryFont->SetActive(team.StoryType == StoryData::Type::MAIN_STORY);
  SideStoryFont->SetActive(team.StoryType == StoryData::Type::SIDE_STORY);
  CommonUtility::DestroyAllChilds(SectionRootGo);
  for (StorySectionInst& section : inst->SectionList)
    StoryTabPanel::AddCopy(SectionTemplate, SectionRootGo)->Get<TeamEpisodeUI>()->Initialize(&section);
  TeamLogoImage->picture = Picture::Find(TeamSelectSpriteScriptObject::Of(team.TeamType).LogoPath);
}

void TeamEpisodeUI::Initialize(StorySectionInst* inst) {
  sectionInst = inst;
  result = inst->IsOpen();
  TitleBaseImage->colour = StoryController::GetOpenImageColor(result == OpenResult::SUCCESS);
  EpisodeNumText->text = fmt::format("第{}話", inst->Section + 1);
  TitleText->text = inst->StorySectionData.Title;
  LockGo->SetActive(result != OpenResult::SUCCESS);
  NewGo->SetActive(!inst->IsRead());
}

void TeamEpisodeUI::OnEpisodeBtnClicked() {
  if (result != OpenResult::SUCCESS)
    return GetObject().GetAbove<MainStoryPanel>()->StoryPopupUI->SetConditionText(Condition());
  StoryPopupUI->episode = &sectionInst->StorySectionData;
  StoryPopupUI->OpenPlayGo();
}

std::string TeamEpisodeUI::Condition() const {
  const StoryTeamChapterInst& storyline = sectionInst->StoryTeamChapterInst;
  const int number = sectionInst->Section + 1;
  if (result == OpenResult::AREA_LEVEL_FAILURE)
    return fmt::format("{0}の{1}話は、{0}の担当エリアレベルが{2}に達することで閲覧できるようになります。",
                       StoryManager::GetTeamName(storyline.ChapterData.TeamType, true), number,
                       sectionInst->StorySectionData.Lv);

  const StoryTeamChapterInst* earlier = sectionInst->IsFirstSection() ? storyline.GetPreviousTeamChapter() : nullptr;
  return fmt::format("この{}章{}話は、直前の{}章{}話まで開放することで閲覧できるようになります。",
                     storyline.StoryChapterInst.Chapter + 1, number,
                     (earlier ? *earlier : storyline).StoryChapterInst.Chapter + 1,
                     earlier ? earlier->GetSectionNum() : number - 1);
}
