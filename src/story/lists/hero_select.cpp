#include "story/lists/hero_select.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "assets/asset_bundle_manager.h"
#include "assets/my_room_audio.h"
#include "story/lists/episode_select.h"
#include "story/story_animation_event.h"
#include "story/story_scene.h"

REGISTER(HeroSelect, PagedList, OnRightArrowBtn, OnLeftArrowBtn)
REGISTER(HeroNode, Component)

namespace {
constexpr float kPageStep = 1275;
constexpr Vec2 kPageSize{875, 445};

// Of the content, while that team is in view.
float PlaceOf(int team) { return float(team - HeroSelect::FirstTeam) * -kPageStep; }
}  // namespace

void HeroSelect::OnCreate() {
  initContentFlg = false;
  if (!*readFlg) *teamCount = FirstTeam;
}

void HeroSelect::Initialize() {
  if (heronodes.empty()) heronodes = content->GetObject().AllBelow<HeroNode>(WithHidden);
  for (int i = 0; i < std::ssize(heronodes); ++i) {
    const bool hasHero = i < std::ssize(data.HeroDataList);
    heronodes[i]->GetObject().SetActive(hasHero);
    if (!hasHero) continue;
    const HeroStoryData& story = data.HeroDataList[i];
    heronodes[i]->episodeSelect = episodeSelect;
    heronodes[i]->Show(story.HeroID, story.isNew, story, i);
  }
}

void HeroSelect::OnUpdate() {
  if (!std::exchange(initContentFlg, true)) PlaceContent();
  arrowBtnRight->GetObject().SetActive(*teamCount < LastTeam);
  arrowBtnLeft->GetObject().SetActive(*teamCount > FirstTeam);
  FollowSwipe(kPageStep, kPageStep / 8);
}

void HeroSelect::PlaceContent() {
  *readFlg = false;
  for (Ref<Object> page : content->GetObject().Children()) page->Get<Rect>()->size = kPageSize;
  content->LayoutNow();  // or the scroll view would pull the pages back into a content without width
  PlacePages(PlaceOf(*teamCount));
  teamScrollRect->SetEnabled(true);
  ShowTeamName();
}

void HeroSelect::OnRightArrowBtn() { MovePage(-kPageStep); }

void HeroSelect::OnLeftArrowBtn() { MovePage(kPageStep); }

float HeroSelect::Limit(float x) const { return std::clamp(x, PlaceOf(LastTeam), PlaceOf(FirstTeam)); }

void HeroSelect::OnRest() {
  *teamCount = FirstTeam + int(std::lrint(std::abs(content->pos.x) / kPageStep));
  ShowTeamName();
}

void HeroSelect::ShowTeamName() {
  const std::string shown = fmt::format("Team{}", *teamCount);
  for (Ref<Object> name : teamNameGroup->Children()) name->SetActive(name->name == shown);
}

void HeroSelect::BeforeEpisodePage() {
  ShowTeamName();
  if (*beforeNum >= std::ssize(data.HeroDataList)) return;
  episodeSelect->Initialize(data.HeroDataList[*beforeNum]);
  episodeSelect->GetObject().SetActive(true);
}

void HeroSelect::SetStorySceneButton() { storyScene->SetbackButtonEvent(); }

void HeroNode::Show(std::uint32_t id, bool, const HeroStoryData& data, int Nodenum) {
  story_ = data;
  place_ = Nodenum;
  AssetBundleManager::GetStoryHeroThumbnail(fmt::format("StoryHero{}", id), thumbnail);
  badgeCount = StoryList::CountNew(data.SectionList);
  StoryList::ShowBadge(badge, badgeCount);
  Get<Button>()->clicked.Set({this, &HeroNode::OnClick});
  Get<SoundPlayer>()->SetButtonSE();
}

void HeroNode::OnClick() {
  if (StoryAnimationEvent::IsAnyLeaving()) return;
  *HeroSelect::beforeNum = place_;
  episodeSelect->Initialize(story_);
  Ref<StoryAnimationEvent> list = GetObject().GetAbove<StoryAnimationEvent>();
  list->Get<Animator>()->SetBool("HeroSelectOut", true);
  list->node = this;
}

void HeroNode::OutAnimationEvent() { episodeSelect->GetObject().SetActive(true); }
