#pragma once
// What the exchange's menu and popups ask of the data store. A trader is a DB::EventExchangeCharacter.
#include <map>
#include "app/engine.h"
#include "net/records/names.h"
class SimpleItemView;

namespace EventArea::Exchange {
// DB::EventExchangeCharacter::type: drawn and staying for a time; staying for good; without a tab in the list.
inline constexpr int DrawnTrader = 1, FixedTrader = 2, TraderWithoutTab = 3;

inline constexpr int Unlimited = -1;  // trades left

// With so many traders sold out, nobody else is drawn.
inline constexpr int SoldOutLimit = 3;

// Goods row → trades left.
using Lineup = std::map<std::int64_t, int>;

// Reads {"1201":3,"1202":-1}; empty without a row.
Lineup ParseLineup(const DB::UserEventExchange* row);

// 0 for goods that the lineup does not name.
int TradesLeft(const Lineup& lineup, std::int64_t goods);

// How many more of these goods the player may hold; Unlimited for what has no limit.
int RoomFor(int rewardType, std::int64_t rewardId);

// Whether that trader has goods left. Furniture of which the player holds all that he may counts as sold out.
bool HasGoods(const DB::UserEventExchange& trader);

// In the order of their table.
std::vector<DB::EventExchangeGoodsTable*> GoodsOf(std::int64_t trader);

// The prices of the first, second … draw. The last one tells how many draws there are.
std::vector<DB::EventExchangeCharacterPickup*> DrawPricesOf(std::int64_t event);

// Names the trader's icon.
std::string IconIdOf(const DB::EventExchangeCharacter& trader);

// The image is hidden until that icon is there.
void LoadIcon(const std::string& iconId, Ref<Image> image);

// One view for each item of the event, with what the player holds of it.
void ShowHeldItems(std::int64_t event, const std::vector<Ref<SimpleItemView>>& views);

// For what only the present trader can do. True: the exchange has ended, or a drawn trader's time has run out, and a
// sentence leads the player on.
bool LeaveIfOver(std::int64_t event);

// The countdown to the end of a trader's stay.
class StayClock {
 public:
  void Start(Ref<Text> text, DateTime end);

  // Every frame; it writes the text once a second. True when it has done so and the stay is over.
  bool Tick();

  DateTime End() const { return _endDate; }

 private:
  void Write();

  Ref<Text> _text;
  DateTime _endDate;
  float _deltaTime = 0;
};
}  // namespace EventArea::Exchange
