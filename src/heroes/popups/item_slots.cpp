#include "heroes/popups/item_slots.h"

#include <fmt/format.h>

#include "assets/asset_bundle_manager.h"
#include "cards/widgets/card_parts.h"
#include "net/item_manager.h"

using Utility::Const::ItemType;

std::vector<ItemSlot> ShowItemSlots(const std::vector<Ref<Object>>& layouts,
                                    const std::vector<HeroRoadData::ItemCost>& items) {
  for (const Ref<Object>& layout : layouts) CardParts::HideChildren(layout);
  std::vector<ItemSlot> slots;
  for (const HeroRoadData::ItemCost& item : items) {
    Ref<Object> layout = layouts.at(std::min(items.size(), layouts.size()) - 1);
    const int place = int(slots.size());
    if (place == layout->ChildCount()) Copy(layout->Child(0), layout)->name = fmt::format("Item{:02}", place + 1);
    Ref<Object> cell = layout->Child(place);
    cell->SetActive(true);

    const ItemSlot slot{.cost = item,
                        .owned = Utility::ItemManager::GetNum(ItemType::ITEM, item.ItemID),
                        .icon = cell->Get<Image>("Icon"),
                        .count = cell->Get<Text>("Num")};
    slot.count->text = fmt::format("{}/{}", slot.owned, item.Num);
    AssetBundleManager::GetItemTextureForID(ItemType::ITEM, item.ItemID, Utility::Const::Size::S, slot.icon);
    slots.push_back(slot);
  }
  return slots;
}
