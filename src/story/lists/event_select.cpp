#include "story/lists/event_select.h"

#include <algorithm>

#include "app/common_utility.h"
#include "app/time_info.h"
#include "assets/asset_bundle_manager.h"
#include "net/table_manager.h"
#include "story/lists/episode_select.h"
#include "story/lists/list_parts.h"
#include "story/popups/use_memory_pass.h"
#include "story/story_animation_event.h"
#include "story/story_scene.h"

REGISTER(UIEventStory, Component)
REGISTER(EventSelect, Component)
REGISTER(EventNode, Component)

namespace {
bool HasBegun(const EventStory& story) {
  const auto* event = TableManager<DB::Event>::Get(story.EventID);
  return TimeInfo::NowData() >= (event ? event->open_start_date : story.openStartDate);
}

// 0 for an event without a story.
std::int64_t OriginOf(std::int64_t event) {
  for (const auto& top : TableManager<DB::StoryEventTop>::GetData())
    if (top.event_id == event) return top.origin_id;
  return 0;
}
}  // namespace

void UIEventStory::Initialize() {
  GetEventStoryData();
  SetMemoryPass();
  episodeSelect->GetObject().SetActive(false);
  eventSelect->GetObject().SetActive(true);
  eventSelect->Initialize();
  eventSelect->Header->SetActive(false);
}

void UIEventStory::GetEventStoryData() {
  data = storyScene->CreateMasterEventStoryData();
  eventSelect->EventData = data;
  eventSelect->isUpdate = true;
}

void UIEventStory::SetMemoryPass() { memoryPassNum->text = std::to_string(UseMemoryPass::Held()); }

void UIEventStory::BeforeEpisodePage() {
  GetEventStoryData();
  SetMemoryPass();

  const auto& stories = data.EventDataList;
  const auto origin = std::uint32_t(OriginOf(SceneInfoManager::GetSceneInfo<AdvInfo>().EventID));
  if (auto found = std::ranges::find(stories, origin, &EventStory::OriginID); found != stories.end())
    *EventSelect::beforeNum = int(found - stories.begin());
  if (*EventSelect::beforeNum >= std::ssize(stories)) return;

  eventSelect->GetObject().SetActive(false);
  episodeSelect->Initialize(stories[*EventSelect::beforeNum]);
  episodeSelect->GetObject().SetActive(true);
  episodeSelect->sideMenu->SetActive(false);
  eventSelect->Header->SetActive(true);
}

void UIEventStory::SetStorySceneButton() { storyScene->SetbackButtonEvent(); }

void EventSelect::Initialize() {
  CommonUtility::DestroyAllChilds(content);
  const auto& stories = EventData.EventDataList;
  for (int i = 0; i < std::ssize(stories); ++i)
    if (HasBegun(stories[i])) Copy(eventNode->GetObject(), content)->Get<EventNode>()->Show(stories[i], i);
  content->Get<Rect>()->pos = {};
}

void EventSelect::OnEnable() {
  if (std::exchange(isUpdate, false)) Initialize();
}

void EventSelect::OnUpdate() {
  constexpr std::size_t kInView = 3;
  StoryList::ShowArrows(*scrollRect, EventData.EventDataList.size() > kInView, arrowBtnLeft, arrowBtnRight);
}

void EventNode::Show(const EventStory& data, int NodeNum) {
  story_ = data;
  place_ = NodeNum;
  AssetBundleManager::GetStoryEventThumbnail("StoryEvent" + data.storyImageId, thumbnail);
  title->text = data.eventTitle;
  badgeCount = StoryList::CountNew(data.SectionList);
  StoryList::ShowBadge(badge, badgeCount);
  Get<Button>()->clicked.Set({this, &EventNode::OnClick});
  GetObject().SetActive(true);
}

void EventNode::OnClick() {
  if (StoryAnimationEvent::IsAnyLeaving()) return;
  *EventSelect::beforeNum = place_;
  episodeSelect->Initialize(story_);
  Ref<StoryAnimationEvent> list = GetObject().GetAbove<StoryAnimationEvent>();
  list->Get<Animator>()->SetBool("EventSelectOut", true);
  list->node = this;
  StoryList::SendOff(sideAnim);
}

void EventNode::OutAnimationEvent() {
  eventSelect->GetObject().SetActive(false);
  episodeSelect->GetObject().SetActive(true);
  sideAnim->GetObject().Parent()->SetActive(false);
  eventSelect->Header->SetActive(true);
}
