#include "events/exchange/exchange_stock.h"
#include <algorithm>
#include "app/app_scene_manager.h"
#include "app/time_info.h"
#include "assets/asset_bundle_manager.h"
#include "assets/latest_load.h"
#include "events/area/event_area_rules.h"
#include "events/event_utility.h"
#include "net/find_rows.h"
#include "net/item_manager.h"
#include "net/records/events.h"
#include "net/records/items.h"
#include "net/records/player.h"
#include "net/table_manager.h"
#include "ui/simple_item_view.h"

using Utility::Const::ItemType;

namespace EventArea::Exchange {
Lineup ParseLineup(const DB::UserEventExchange* row) {
  Lineup lineup;
  if (!row) return lineup;
  for (const std::string& pair : SplitText(row->lineup, ','))
    if (const auto numbers = NumbersIn(pair); numbers.size() == 2) lineup.emplace(numbers[0], int(numbers[1]));
  return lineup;
}

int TradesLeft(const Lineup& lineup, std::int64_t goods) {
  const auto found = lineup.find(goods);
  return found == lineup.end() ? 0 : found->second;
}

int RoomFor(int rewardType, std::int64_t rewardId) {
  const ItemType type = ItemType(rewardType);
  if (type != ItemType::ITEM && type != ItemType::DECO) return Unlimited;
  return std::max(Utility::ItemManager::GetLimitNum(type, rewardId) - Utility::ItemManager::GetNum(type, rewardId), 0);
}

bool HasGoods(const DB::UserEventExchange& trader) {
  const Lineup lineup = ParseLineup(&trader);
  return std::ranges::any_of(GoodsOf(trader.character_id), [&lineup](auto* goods) {
    const bool collected = ItemType(goods->reward_type) == ItemType::DECO &&
                           RoomFor(goods->reward_type, goods->reward_id) < goods->reward_amount;
    return TradesLeft(lineup, goods->id) != 0 && !collected;
  });
}

std::vector<DB::EventExchangeGoodsTable*> GoodsOf(std::int64_t trader) {
  return FindRows<DB::EventExchangeGoodsTable>([&](auto& row) { return row.event_exchange_character_id == trader; });
}

std::vector<DB::EventExchangeCharacterPickup*> DrawPricesOf(std::int64_t event) {
  return FindRows<DB::EventExchangeCharacterPickup>([&](auto& row) { return row.event_id == event; });
}

std::string IconIdOf(const DB::EventExchangeCharacter& trader) { return trader.spine_id.substr(0, 3); }

void LoadIcon(const std::string& iconId, Ref<Image> image) {
  image->SetEnabled(false);
  const LatestLoad load(image);
  auto show = [image, load](Shared<Picture> icon) {
    if (!load.Arrive()) return;
    image->picture = icon;
    image->SetEnabled(bool(icon));
  };
  AssetBundleManager::GetExchangeCharaIconImage(iconId, {anyone, show});
}

void ShowHeldItems(std::int64_t event, const std::vector<Ref<SimpleItemView>>& views) {
  const auto items = EventUtility::GetEventItems(event);
  for (std::size_t i = 0; i < views.size(); ++i) {
    views[i]->SetActive(i < items.size());
    if (i < items.size()) views[i]->Initialize(items[i]->id, std::to_string(HeldAmount(items[i]->id)));
  }
}

bool LeaveIfOver(std::int64_t event) {
  if (EventUtility::IsCloseEvent(event, EventKind::Area)) {
    LeaveClosedEvent();
    return true;
  }

  const DB::UserEventArea* area = OwnArea(event);
  if (!area || TimeInfo::NowData() < area->exchange_character_end_time) return false;
  const auto* trader = TableManager<DB::EventExchangeCharacter>::Get(area->exchange_character_id);
  if (!trader || trader->type == FixedTrader) return false;
  EventUtility::OpenStayingTimeOverErrorPopup(trader->name, [] { AppSceneManager::ReloadScene(); });
  return true;
}

void StayClock::Start(Ref<Text> text, DateTime end) {
  _text = text;
  _endDate = end;
  Write();
}

bool StayClock::Tick() {
  _deltaTime += Clock::delta;
  if (!_text || _deltaTime < 1) return false;
  Write();
  return TimeInfo::NowData() >= _endDate;
}

void StayClock::Write() {
  _deltaTime = 0;
  _text->text = TimeInfo::GetDiffTimeString(TimeInfo::NowData(), _endDate, true);
}
}  // namespace EventArea::Exchange
