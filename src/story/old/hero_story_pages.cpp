#include "story/old/hero_story_pages.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "app/common_utility.h"
#include "story/old/hero_story_panel.h"
#include "story/old/story_manager.h"
#include "story/old/story_popup_ui.h"
#include "ui/showing.h"

REGISTER(HeroSelectUI, Component, OnHeroSelectScrollViewValueChanged)
REGISTER(HeroSelectPatternUI, Component)
REGISTER(HeroStoryEpisodeSelectUI, Component)
REGISTER(HeroStoryEpisodeUI, Component)

namespace {
void ShowHero(Ref<Object> picture, const HeroStoryInst& hero) {
  StoryTabPanel::ShowPicture(picture->Get<Image>(), HeroStoryPanel::GetHeroSpritePath(hero.HeroStoryData.HeroID),
                             hero.IsOpen());
}

void OpenEpisodes(HeroStoryInst* hero) { StoryController::instance()->SwitchToHeroStoryEpisodeSelectState(hero); }
}  // namespace

void HeroSelectUI::Initialize(HeroStoriesInst* stories, HeroStoryInst* heroStoryInst) {
  inst = stories;
  CommonUtility::DestroyAllChilds(HeroSelectRootGo);
  teams_.clear();

  int focus = 0;
  for (int i = 0; i < TeamInfo::GetTotalTeamNum(); ++i) {
    const auto heroes = StoryManager::GetTeamHerosID(TeamType(1 << i));
    if (heroes.empty()) continue;
    if (heroStoryInst && std::ranges::count(heroes, heroStoryInst->HeroStoryData.HeroID)) focus = int(teams_.size());
    teams_.push_back(TeamType(1 << i));
    Ref<Object> pattern = HeroSelectPatternList.at(std::min(heroes.size(), HeroSelectPatternList.size()) - 1);
    Ref<Object> page = StoryTabPanel::AddCopy(pattern, HeroSelectRootGo);
    page->Get<Rect>()->size = {880, 441};
    page->Add<HeroSelectPatternUI>()->Initialize(stories, heroes);
  }

  heroStoryPanel = GetObject().GetAbove<HeroStoryPanel>();
  if (teams_.empty()) return;
  heroStoryPanel->SetTeamName(teams_[focus]);
  StartTask(ShowPage(focus));
}

Task HeroSelectUI::ShowPage(int page) {
  co_await NextFrame();  // the pages get their places with the next layout
  HeroScrollRect->SetPosition({PositionOf(page), 1});
  HeroScrollRect->Stop();
}

int HeroSelectUI::PageInView() const {
  const int last = int(teams_.size()) - 1;
  return std::clamp(int(std::lrint(HeroScrollRect->Position().x * float(last))), 0, last);
}

float HeroSelectUI::PositionOf(int page) const {
  return teams_.size() > 1 ? float(page) / float(teams_.size() - 1) : 0;
}

void HeroSelectUI::OnHeroSelectScrollViewValueChanged() {
  if (teams_.empty()) return;
  isScrolling = true;
  StoryTabPanel::ShowArrows(*HeroScrollRect, LeftArrow, RightArrow);
  heroStoryPanel->SetTeamName(teams_[PageInView()]);
}

void HeroSelectUI::OnUpdate() {
  constexpr float kSeconds = .3f;
  if (!isScrolling || !Pointer::Released()) return;
  isScrolling = false;
  StopTasks("Glide");
  const auto move = [this](float x) {
    HeroScrollRect->SetPosition({x, 1});
    HeroScrollRect->Stop();
  };
  StartTask(Tween(HeroScrollRect->Position().x, PositionOf(PageInView()), kSeconds, Ease::linear, {this, move}),
            "Glide");
}

void HeroSelectPatternUI::Initialize(HeroStoriesInst* inst, const std::vector<std::int64_t>& heroIdList) {
  for (int k = 0; k < GetObject().ChildCount(); ++k) {
    Ref<Object> slot = GetObject().Child(k);
    HeroStoryInst* hero = k < std::ssize(heroIdList) ? inst->GetHeroStoryInstByHeroID(heroIdList[k]) : nullptr;
    slot->SetActive(hero);
    if (!hero) continue;
    for (Ref<Object> child : slot->Children()) {
      if (NameHas(child, "Hero")) ShowHero(child, *hero);
      if (NameHas(child, "Icon")) child->SetActive(hero->IsAllReand(true));
      if (NameHas(child, "Name")) child->Get<Text>()->text = TeamInfo::GetHeroNickName(heroIdList[k]);
    }
    slot->Get<Button>()->clicked.Add({this, [hero] { OpenEpisodes(hero); }});
  }
}

void HeroStoryEpisodeSelectUI::Initialize(::HeroStoryInst* inst) {
  HeroStoryInst = inst;
  CommonUtility::DestroyAllChilds(EpisodeRootGo);
  for (HeroStorySectionDataInst& section : inst->SectionList)
    StoryTabPanel::AddCopy(EpisodeTemplateGo, EpisodeRootGo)->Get<HeroStoryEpisodeUI>()->Initialize(&section);

  const TeamType team = StoryManager::GetTeamType(inst->HeroStoryData.HeroID);
  GetObject().GetAbove<HeroStoryPanel>()->SetTeamName(team);
  for (Ref<Object> child : HeroBtnGo->Children()) {
    if (NameHas(child, "Cmn"))
      ShowHero(child, *inst);
    else
      child->SetActive(NameHas(child, StoryManager::GetTeamName(team, true)));
  }
}

void HeroStoryEpisodeUI::Initialize(HeroStorySectionDataInst* inst) {
  heroStorySectionDataInst = inst;
  TitleText->text = inst->HeroStorySectionData.Title;
  EpisodeNumText->text = fmt::format("第{}話", inst->Section + 1);
  NewImageGo->SetActive(!inst->isRead);
  LockImageGo->SetActive(inst->IsLocked());
  BaseImage->colour = StoryController::GetOpenImageColor(!inst->IsLocked());
  Get<Button>()->clicked.Set({this, &HeroStoryEpisodeUI::OnClick});
}

void HeroStoryEpisodeUI::OnClick() {
  HeroStorySectionDataInst& section = *heroStorySectionDataInst;
  if (!section.IsLocked()) {
    section.isRead = true;
    return OpenEpisodes(&section.HeroStoryInst);
  }
  GetObject().GetAbove<HeroStoryPanel>()->StoryPopupUI->SetConditionText(fmt::format(
      "{}話は、\n{}の合計信頼度を\n{}以上にすることで開放されます", section.Section + 1,
      StoryManager::GetHeroName(section.HeroStoryInst.HeroStoryData.HeroID), section.HeroStorySectionData.Trust));
}
