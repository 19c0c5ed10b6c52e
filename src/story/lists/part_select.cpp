#include "story/lists/part_select.h"

#include <algorithm>

#include "app/common_utility.h"
#include "app/time_info.h"
#include "assets/asset_bundle_manager.h"
#include "story/lists/list_parts.h"
#include "story/lists/main_story.h"
#include "story/lists/team_select.h"
#include "story/popups/condition_popup_ui.h"
#include "story/story_animation_event.h"
#include "story/story_scene.h"

REGISTER(PartSelect, Component)
REGISTER(PartNode, Component)

void PartSelect::Initialize() {
  if (storyChapterDataList.empty()) storyChapterDataList = storyScene->mainStory->part.chapterList;
  CommonUtility::DestroyAllChilds(content);

  const DateTime now = TimeInfo::NowData();
  for (int i = 0; i < std::ssize(storyChapterDataList); ++i) {
    const StoryData::Chapter& chapter = storyChapterDataList[i];
    if (now < chapter.open_at || now >= chapter.close_at) continue;
    Ref<PartNode> node = Copy(partNode->GetObject(), content)->Get<PartNode>();
    node->teamSelect = teamSelect;
    node->partSelect = this;
    node->Show(chapter, storyChapterDataList, i);
  }
  content->Get<Rect>()->pos = {};
  teamScrollRect->Stop();
}

void PartSelect::OnUpdate() {
  constexpr std::size_t kInView = 2;
  StoryList::ShowArrows(*teamScrollRect, storyChapterDataList.size() > kInView, arrowBtnLeft, arrowBtnRight);
}

void PartSelect::SetPartAnimation(bool flg) { partSelectGroup->SetBool("PartOut", flg); }

void PartSelect::backBtnClick() { storyScene->SetbackButtonEvent(); }

void PartNode::Show(const StoryData::Chapter& chapter, const std::vector<StoryData::Chapter>& allChapterDatas,
                    int NodeNum) {
  storyChapterData = chapter;
  ChapterNodeNum = NodeNum;
  partLock_ = std::ranges::all_of(allChapterDatas, &StoryData::Chapter::isLock);

  title->text = StoryList::ChapterName(chapter.chapterID);
  if (chapter.isLock) Darken();
  AssetBundleManager::GetMainStoryChapterThumbnail(chapter.imageID, thumbnail);
  lockIcon->SetActive(chapter.isLock);
  StoryList::ShowBadge(badge, chapter.isLock ? 0 : chapter.badgeNum);
  Get<Button>()->clicked.Set({this, &PartNode::OnClick});
  GetObject().SetActive(true);
}

// The same picture over it in black, so that the shade has the picture's outline.
void PartNode::Darken() {
  Ref<Image> shade = Copy(thumbnail->GetObject(), thumbnail->GetObject())->Get<Image>();
  shade->colour = {0, 0, 0, .7f};
  AssetBundleManager::GetMainStoryChapterThumbnail(storyChapterData.imageID, shade);
}

void PartNode::OnClick() {
  if (StoryAnimationEvent::IsAnyLeaving()) return;
  if (storyChapterData.isLock) return ConditionPopupUI::OpenForStory()->StoryShow(storyChapterData, partLock_);

  teamSelect->chapter = storyChapterData;
  teamSelect->Initialize(storyChapterData.teamList, partSelect->storyChapterDataList, storyChapterData.chapterID);
  partSelect->SetPartAnimation(true);
  partSelect->partSelectGroup->Get<StoryAnimationEvent>()->node = this;
  StoryList::SendOff(sideAnim);
}

void PartNode::OutAnimationEvent() {
  teamSelect->GetObject().SetActive(true);
  sideAnim->GetObject().Parent()->SetActive(false);
  departmentGroup->Child("ReturnBtn")->SetActive(false);
  departmentGroup->Child("NextBtn")->SetActive(false);
  teamSelect->SetTeamAnimation(false);
}
