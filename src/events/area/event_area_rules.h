#pragma once
// What several screens of the event area ask.
#include "app/engine.h"
#include "net/records/names.h"

namespace EventArea {
inline constexpr int kAttractionCount = 3;

// index: 0 to 2.
constexpr std::int64_t AttractionId(std::int64_t event, int index) { return event * 100 + index + 1; }

constexpr std::int64_t LevelId(std::int64_t attraction, int level) { return attraction * 100 + level; }

// What a charge at that level may give.
std::vector<const DB::EventAttractionLevelRewardItem*> RewardsOfLevel(std::int64_t attraction, int level);

// The player's row; null before the first visit.
const DB::UserEventArea* OwnArea(std::int64_t event);

// All event items that the player has ever got there.
int CollectedItems(std::int64_t event);

// How many of an item the player has now.
int HeldAmount(std::int64_t item);

// The slots of a charge deck that have a row, in their order.
std::vector<const DB::UserEventAttractionDeckDetail*> DeckRows(int deckNo);

// "05:03": what is left until then, without its hours.
std::string FeverTimeLeft(DateTime end);

// Says that everything is over, and leads to the room.
void LeaveClosedEvent();

// For what can only be done while the event runs. True: it has ended, and a sentence leads the player out.
bool LeaveIfEnded(std::int64_t event);

// What gathered event items have earned.
using ItemRewards = std::vector<const DB::EventAttractionItemReward*>;

// Those that a reply lists, "12,15": stories last, for their popups lead away.
ItemRewards RewardsIn(const std::string& rewardIds);

// Announces them one after the other, each as soon as no popup is open.
Task AnnounceRewards(std::int64_t event, ItemRewards rewards);
}  // namespace EventArea
