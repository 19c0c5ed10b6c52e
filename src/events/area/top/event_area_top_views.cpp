#include "events/area/top/event_area_top_views.h"

#include "app/app_scene_manager.h"
#include "app/scenes.h"
#include "assets/asset_bundle_manager.h"
#include "assets/latest_load.h"
#include "events/area/event_area_rules.h"
#include "net/find_rows.h"
#include "net/records/events.h"
#include "net/records/items.h"
#include "net/table_manager.h"
#include "park/stage/my_room_unit.h"
#include "scenario/mini_tutorial.h"
#include "ui/pop_up_manager.h"
#include "ui/simple_item_view.h"

REGISTER(EventArea::EventAreaTopPoster, Component)
REGISTER(EventArea::EventAreaTopPeriodView, Component)
REGISTER(EventArea::EventAreaTopInformation, Component)
REGISTER(EventArea::EventAreaTopNextStoryView, EventArea::EventAreaTopInformation)
REGISTER(EventArea::EventAreaTopStoryCompleteView, EventArea::EventAreaTopInformation)
REGISTER(EventArea::EventAreaTopItemController, Component)
REGISTER(EventArea::EventAreaTopButtonController, EventArea::EventAreaButtons)

namespace EventArea {
namespace {
using Reward = DB::EventAttractionItemReward;

void ShowIcon(const Reward& reward, Ref<Image> image) {
  using namespace Utility::Const;
  if (ItemType(reward.reward_type) == ItemType::STORY)
    image->picture = Picture::Find("icons/story_on");
  else
    AssetBundleManager::GetItemTextureForID(ItemType(reward.reward_type), reward.reward_id, Size::S, image);
}

const Reward* NextReward(std::int64_t event, int collected) {
  return FindRow<Reward>([&](auto& reward) { return reward.event_id == event && reward.item_num > collected; });
}
}  // namespace

void EventAreaTopPoster::Initialize(std::int64_t eventId) {
  if (const auto* event = TableManager<DB::Event>::Get(eventId)) titleText->text = event->name;
  for (int index = 0; index < kAttractionCount; ++index) {
    const auto* attraction = TableManager<DB::EventAttraction>::Get(AttractionId(eventId, index));
    if (!attraction) continue;
    const Ref<Image> image = attractionImages[std::size_t(index)];
    auto show = [image](Shared<Picture> picture) {
      image->picture = picture;
      image->GetObject().SetActive(true);
    };
    AssetBundleManager::GetEventAttractionImage(attraction->id, {image, show});
    LatestLoad::Replace(
        hostPlaces[std::size_t(index)], MyRoomUnit::FigurePath(attraction->sd_character),
        [](Ref<Object> host) { host->GetBelow<Animator>()->Play("normal", 0, Random::LookFloat(0, 1)); });
  }
}

void EventAreaTopPeriodView::Initialize(EventOpenState eventOpenState, const std::string& period) {
  openPeriodObject->SetActive(eventOpenState == EventOpenState::Open);
  closePeriodObject->SetActive(eventOpenState != EventOpenState::Open);
  periodText->text = period;
}

void EventAreaTopInformation::Show() { GetObject().SetActive(true); }

void EventAreaTopInformation::Hide() { GetObject().SetActive(false); }

void EventAreaTopNextStoryView::Initialize(const Reward& eventAttractionItemReward, int totalEventItemNum) {
  itemNumText->text = std::to_string(totalEventItemNum);
  nextNumText->text = std::to_string(eventAttractionItemReward.item_num - totalEventItemNum);
  ShowIcon(eventAttractionItemReward, itemIconImage);
  Show();
}

void EventAreaTopStoryCompleteView::Initialize(std::int64_t eventId, int totalEventItemNum) {
  const Reward* last = nullptr;
  for (const auto& reward : TableManager<Reward>::GetData())
    if (reward.event_id == eventId && reward.item_num < totalEventItemNum) last = &reward;
  itemNumText->text = std::to_string(totalEventItemNum);
  itemIconImage->GetObject().SetActive(last != nullptr);
  if (last) ShowIcon(*last, itemIconImage);
  Show();
}

void EventAreaTopItemController::Initialize(std::int64_t eventId, EventOpenState eventOpenState) {
  const auto items = EventUtility::GetEventItems(eventId);
  for (std::size_t i = 0; i < itemView.size() && i < items.size(); ++i) {
    itemView[i]->GetObject().SetActive(true);
    itemView[i]->Initialize(items[i]->id, std::to_string(HeldAmount(items[i]->id)));
  }

  information->Hide();
  nextStoryView->Hide();
  storyCompleteView->Hide();
  const int total = CollectedItems(eventId);
  if (eventOpenState != EventOpenState::Open)
    information->Show();
  else if (const Reward* next = NextReward(eventId, total))
    nextStoryView->Initialize(*next, total);
  else
    storyCompleteView->Initialize(eventId, total);
}

void EventAreaTopButtonController::Initialize(std::int64_t eventId) {
  eventAreaButton->clicked.Set({this, &EventAreaTopButtonController::ChangeSceneEventArea});
  howToButton->clicked.Set({this, &EventAreaTopButtonController::PopUpMiniTutorial});
  BindButtons(eventId);
  SetMissionIcon(eventId);
}

void EventAreaTopButtonController::ChangeSceneEventArea() { AppSceneManager::ChangeScene<EventAreaScene>(); }

void EventAreaTopButtonController::PopUpMiniTutorial() {
  PopUpManager::OpenPopUp<MiniTutorial>(PopUpManager::PopUpType::MiniTutorial)
      ->Initialize(MiniTutorial::MiniTutorialType::ParkEvent);
}
}  // namespace EventArea
