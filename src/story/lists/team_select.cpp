#include "story/lists/team_select.h"

#include <algorithm>
#include <cmath>

#include "assets/asset_bundle_manager.h"
#include "home/shell/header_controller.h"
#include "story/lists/episode_select.h"
#include "story/lists/main_story.h"
#include "story/lists/part_select.h"
#include "story/story_animation_event.h"
#include "story/story_scene.h"

REGISTER(TeamSelect, PagedList, OnRightArrow, OnLefttArrow)
REGISTER(TeamNode, Component)

namespace {
// The layout with a place for each of so many storylines; else a grid, whose one node stands for all.
const char* LayoutFor(std::size_t storylines) {
  switch (storylines) {
    case 1: return "Group/TeamPattern05";
    case 2: return "Group/TeamPattern04";
    case 3: return "Group/TeamPattern03";
    case 4: return "Group/TeamPattern02";
    case 6: return "Group/TeamPattern01";
    default:
      Log::Debug("===========teamList.Count=============");
      Log::Debug(std::to_string(storylines));
      return "Group/TeamGrid";
  }
}
}  // namespace

void TeamSelect::Initialize(const std::vector<StoryData::Team>&, const std::vector<StoryData::Chapter>& allChapterDatas,
                            int chapterId) {
  storyChapterDataList = allChapterDatas;
  *selectChapter = chapterId;
  isZero = false;
}

void TeamSelect::OnEnable() {
  HeaderController::SetSubTiele(StoryScene::ChooseTeam);
  if (storyChapterDataList.empty()) {
    storyChapterDataList = storyScene->mainStory->part.chapterList;
    isZero = false;
  }

  scrollCount = 0;
  for (const StoryData::Chapter& each : storyChapterDataList) {
    if (each.isLock) continue;
    isZero |= each.chapterID == 0;
    ++scrollCount;
    AddPage(each);
  }
  storyScene->SetBackAction({this, &TeamSelect::OnBack});

  const bool turns = scrollCount > 1;
  teamScrollRect->SetEnabled(turns);
  if (turns) {
    teamScrollRect->movement = ScrollView::Movement::free;
    LetPagesWrap(true);
  }
  arrowBtnLeft->GetObject().SetActive(turns);
  arrowBtnRight->GetObject().SetActive(turns);
  viewObj = scrollCount > 0 ? content->GetObject().Child(FirstPage()) : Ref<Object>();
  setViewFlg = false;
}

void TeamSelect::AddPage(const StoryData::Chapter& shown) {
  Ref<Object> page = Copy(chapterobj, content->GetObject());
  page->SetActive(true);
  TeamPattern = CopyInto(page, LayoutFor(shown.teamList.size()));
  Ref<Object> cover = CopyInto(page, "Group/PartBtn");
  thumbnail = cover->Get<Image>("Window/Picture");
  summary = CopyInto(page, "Group/Summary")->GetBelow<Text>(WithHidden);

  AddTeams(shown);
  if (!shown.imageID.empty()) AssetBundleManager::GetMainStoryChapterThumbnail(shown.imageID, thumbnail);
  cover->GetBelow<Text>(WithHidden)->text = StoryList::ChapterName(shown.chapterID);
  summary->text = shown.Summary;
}

Ref<Object> TeamSelect::CopyInto(Ref<Object> page, const std::string& pattern) {
  Ref<Object> copy = Copy(Child(pattern), page);
  copy->SetActive(true);
  return copy;
}

void TeamSelect::AddTeams(const StoryData::Chapter& shown) {
  const int places = TeamPattern->ChildCount();
  for (int i = 0; i < std::ssize(shown.teamList); ++i) {
    teamNode = TeamPattern->Child(std::min(i, places - 1))->Get<TeamNode>();
    Ref<TeamNode> node = Copy(teamNode->GetObject(), TeamPattern)->Get<TeamNode>();
    node->episodeSelect = episodeSelect;
    node->teamSelect = this;
    node->Show(shown.teamList[i], i, shown.chapterID);
  }
}

// A locked chapter has no page, and may lie between open ones.
int TeamSelect::FirstPage() const {
  const auto lockedBefore = std::ranges::count_if(storyChapterDataList, [](const StoryData::Chapter& each) {
    return each.isLock && each.chapterID <= *selectChapter;
  });
  const int page = *selectChapter - (isZero ? 0 : 1) - int(lockedBefore);
  return std::clamp(page, 0, std::max(0, scrollCount - 1));
}

void TeamSelect::LetPagesWrap(bool wrap) {
  content->Get<Row>()->SetEnabled(!wrap);
  content->Get<Fitter>()->SetEnabled(!wrap);
}

void TeamSelect::OnUpdate() { FollowSwipe(move, move / 4); }

// Each page stands at that one of its places, a whole round apart, which is nearest to the view.
void TeamSelect::OnLateUpdate() {
  if (!std::exchange(setViewFlg, true)) {
    const float way = viewObj ? move * float(viewObj->Index()) : 0;
    content->size += Vec2{way, 2};
    PlacePages(-way);
  }
  if (scrollCount < 2) return;
  const float round = move * float(scrollCount);
  for (int i = 0; i < scrollCount; ++i) {
    const float first = move * float(i);
    const float rounds = std::round((-content->pos.x - first) / round);
    content->GetObject().Child(i)->Get<Rect>()->pos = {first + rounds * round, 0};
  }
}

void TeamSelect::OnRightArrow() { MovePage(-move); }

void TeamSelect::OnLefttArrow() { MovePage(move); }

void TeamSelect::OnMove(float by) {
  content->size.x -= by;
  arrowBtnLeft->interactable = false;
  arrowBtnRight->interactable = false;
}

void TeamSelect::OnRest() {
  arrowBtnLeft->interactable = true;
  arrowBtnRight->interactable = true;
}

void TeamSelect::SetTeamAnimation(bool flg) { teamSelectGroup->SetBool("TeamOut", flg); }

void TeamSelect::OnBack() {
  if (StoryAnimationEvent::IsAnyLeaving()) return;
  SetTeamAnimation(true);
  partSelect->Initialize();
  HeaderController::SetSubTiele(StoryScene::ChooseChapter);
}

void TeamSelect::OutAnimationEvent() {
  partSelect->GetObject().SetActive(true);
  partSelect->SetPartAnimation(false);
  partSelect->backBtnClick();
  sideMenu->SetActive(true);
  storyScene->setReturnNextBtn();
}

void TeamSelect::InitScroll() {
  for (Ref<Object> page : content->GetObject().Children()) DestroyNow(page);
  scrollCount = 0;
  content->size = {600, 300};
  PlacePages(0);
  LetPagesWrap(false);
}

void TeamNode::Show(const StoryData::Team& data, int NodeNum, int chapterId) {
  team_ = data;
  chapter_ = chapterId;
  teamNodeNum = NodeNum;
  if (!data.imageID.empty()) AssetBundleManager::GetMainStoryTeamImageThumbnail(data.imageID, thumbnail);
  pickupIcon->SetActive(data.isPickup);
  StoryList::ShowBadge(badge, data.badgeNum);
  Get<Button>()->clicked.Set({this, &TeamNode::OnClick});
  GetObject().SetActive(true);
}

void TeamNode::OnClick() {
  if (StoryAnimationEvent::IsAnyLeaving()) return;
  *TeamSelect::beforenum = teamNodeNum;
  *TeamSelect::selectChapter = chapter_;
  episodeSelect->Initialize(team_);
  teamSelect->teamSelectGroup->Get<StoryAnimationEvent>()->node = this;
  teamSelect->SetTeamAnimation(true);
}

void TeamNode::OutAnimationEvent() {
  episodeSelect->SetEpisodeAnimation(false);
  episodeSelect->GetObject().SetActive(true);
}

void TeamNode::BeforeEpisode(const StoryData::Team& team) {
  episodeSelect->Initialize(team);
  teamSelect->GetObject().SetActive(false);
  OutAnimationEvent();
}
