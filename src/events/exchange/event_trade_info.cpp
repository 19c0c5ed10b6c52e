#include "events/exchange/event_trade_info.h"
#include <fmt/format.h>
#include "app/team_info.h"
#include "assets/asset_bundle_manager.h"
#include "cards/widgets/common_card_s.h"
#include "net/item_manager.h"
#include "net/records/cards.h"
#include "net/records/items.h"
#include "net/records/park.h"
#include "net/records/player.h"

REGISTER(EventArea::EventTradeInfoItem, Component)
REGISTER(EventArea::EventTradeInfoDecoration, Component)
REGISTER(EventArea::EventTradeInfoCard, Component)

using Utility::Const::ItemType;
using Utility::Const::Size;

namespace EventArea {
namespace {
std::string NameAndAmount(const std::string& name, int amount) {
  return amount > 0 ? fmt::format("{} × {}", name, amount) : name;
}

std::string HeldText(int held) { return fmt::format("所持数 {}", held); }
}  // namespace

void EventTradeInfoItem::SetData(const DB::Item& item, const DB::UserItem* held, int onceAmount) {
  ItemName = item.name;
  HoldAmount = held ? held->amount : 0;
  if (item.id == Utility::ItemManager::VelkwinWhiteID)  // it comes in several rows
    HoldAmount = Utility::ItemManager::GetNum(ItemType::ITEM, item.id);
  Show(int(ItemType::ITEM), item.id, onceAmount);
}

void EventTradeInfoItem::SetData(int type, std::int64_t id, int onceAmount) {
  const auto thing = Utility::ItemManager::GetItem(ItemType(type), id).value_or(Utility::BaseItemData{});
  ItemName = thing.Name;
  HoldAmount = thing.Num;
  Show(type, id, onceAmount);
}

void EventTradeInfoItem::Show(int type, std::int64_t id, int onceAmount) {
  SetActive(true);
  AssetBundleManager::GetItemTextureForID(ItemType(type), id, Size::S, _itemRawImage);
  _itemNameText->text = NameAndAmount(ItemName, onceAmount);
  _holdNumText->text = HeldText(HoldAmount);
}

void EventTradeInfoItem::SetActive(bool active) { GetObject().SetActive(active); }

void EventTradeInfoDecoration::SetData(const DB::Decoration& decoration, int onceAmount) {
  SetActive(true);
  HoldAmount = Utility::ItemManager::GetNum(ItemType::DECO, decoration.id);
  AssetBundleManager::GetItemTextureForID(ItemType::DECO, decoration.id, Size::M, _decoRawImage);
  _decoNameText->text = NameAndAmount(decoration.name, onceAmount);
  _holdNumText->text = HeldText(HoldAmount);
}

void EventTradeInfoDecoration::SetActive(bool active) { GetObject().SetActive(active); }

void EventTradeInfoCard::SetData(DB::Card& card, int onceAmount) {
  SetActive(true);
  HoldAmount = onceAmount;
  _commonCardS->Set(&card);
  _commonCardS->SetNotPossession(false);
  _nickNameText->text = card.name;
  _heroNameText->text = TeamInfo::GetHeroName(card.unit_id);
}

void EventTradeInfoCard::SetCostumeIcon(const DB::Card& card) { _commonCardS->SetCostumeIcon(card); }

void EventTradeInfoCard::SetLimitBreakIcon(const DB::UserCard* owned) { _commonCardS->SetLimitBreakIcon(owned); }

void EventTradeInfoCard::SetConversionIcon(bool on) { _commonCardS->SetConversionIcon(on); }

void EventTradeInfoCard::SetActive(bool active) { GetObject().SetActive(active); }
}  // namespace EventArea
