#include "events/area/event_area_rules.h"

#include <fmt/format.h>
#include <algorithm>

#include "app/app_scene_manager.h"
#include "app/const.h"
#include "app/scenes.h"
#include "app/time_info.h"
#include "decks/deck_data.h"
#include "events/event_utility.h"
#include "events/exchange/bonus_popups.h"
#include "net/item_manager.h"
#include "net/own_rows.h"
#include "net/records/events.h"
#include "net/records/player.h"
#include "ui/pop_up_manager.h"

namespace EventArea {
std::vector<const DB::EventAttractionLevelRewardItem*> RewardsOfLevel(std::int64_t attraction, int level) {
  std::vector<const DB::EventAttractionLevelRewardItem*> rows;
  for (const auto& row : TableManager<DB::EventAttractionLevelRewardItem>::GetData())
    if (row.event_attraction_level_id == LevelId(attraction, level)) rows.push_back(&row);
  return rows;
}

const DB::UserEventArea* OwnArea(std::int64_t event) {
  return OwnRow<DB::UserEventArea>([event](auto& row) { return row.event_id == event; });
}

int CollectedItems(std::int64_t event) {
  const auto* area = OwnArea(event);
  return area ? area->total_event_item_num : 0;
}

int HeldAmount(std::int64_t item) { return Utility::ItemManager::GetNum(Utility::Const::ItemType::ITEM, item); }

std::vector<const DB::UserEventAttractionDeckDetail*> DeckRows(int deckNo) {
  std::vector<const DB::UserEventAttractionDeckDetail*> rows;
  for (int slot = 1; slot <= DeckData::MAX_CARD_NUM; ++slot)
    for (const auto& row : TableManager<DB::UserEventAttractionDeckDetail>::GetData())
      if (row.no == deckNo && row.slot == slot) rows.push_back(&row);
  return rows;
}

std::string FeverTimeLeft(DateTime end) {
  const DateTime now = TimeInfo::NowData();
  const TimeSpan left = std::max(end, now) - now;
  return fmt::format("{:02}:{:02}", left.Minutes(), left.Seconds());
}

void LeaveClosedEvent() {
  EventUtility::OpenEventCloseErrorPopup([] { AppSceneManager::ChangeScene<MyRoomScene>(); });
}

bool LeaveIfEnded(std::int64_t event) {
  switch (EventUtility::GetEventOpenState(event, EventKind::Area)) {
    case EventOpenState::Close: LeaveClosedEvent(); return true;
    case EventOpenState::Reward:
      EventUtility::OpenEventEndErrorPopup([] { AppSceneManager::ChangeScene<EventAreaTopScene>(); });
      return true;
    default: return false;
  }
}

ItemRewards RewardsIn(const std::string& rewardIds) {
  using Utility::Const::ItemType;
  ItemRewards rewards;
  for (const std::int64_t id : NumbersIn(rewardIds))
    if (const auto* reward = TableManager<DB::EventAttractionItemReward>::Get(id)) rewards.push_back(reward);
  std::ranges::stable_partition(rewards, [](auto* reward) { return ItemType(reward->reward_type) != ItemType::STORY; });
  return rewards;
}

Task AnnounceRewards(std::int64_t event, ItemRewards rewards) {
  for (const DB::EventAttractionItemReward* reward : rewards) {
    co_await Until([] { return !PopUpManager::isExistOpenPopup(); });
    PopUpManager::OpenPopUp<EventAreaReceivesResultSinglePopup>(PopUpManager::PopUpType::EventAreaReceivesResultSingle)
        ->Show(event, reward->reward_type, reward->reward_id, CollectedItems(event), reward->reward_amount);
  }
}
}  // namespace EventArea
