#include "rewards/items/item_info.h"

#include "app/team_info.h"
#include "assets/asset_bundle_manager.h"
#include "net/find_rows.h"
#include "net/records/cards.h"
#include "net/table_manager.h"
#include "rewards/reward_view.h"
#include "ui/ui_common_utility.h"

REGISTER(ItemInfoUI, Component)
REGISTER(IItemInfoList, Component)
REGISTER(ItemInfoNode, IScrollNode)

using Utility::Const::ItemType;

namespace {
// Null when no card brings that costume.
const DB::Card* CardWithDress(std::int64_t dress) {
  return FindRow<DB::Card>([&](auto& card) { return card.dress_id == dress; });
}
}  // namespace

void ItemInfoUI::Initialize(std::int64_t item, int number, ItemType type) {
  if (!rawImage) {
    rawImage = UICommonUtility::CreateRawImage(ItemImage);
    rawImage->GetObject().name = "ItemGo";
  }
  HoldNumText->text = RewardView::Times(number);
  const auto thing = Utility::ItemManager::GetItem(type, item);
  if (!thing) return;
  // Decorations, cards and costumes have no picture among those of the items.
  if (type == ItemType::DECO || type == ItemType::CARD || type == ItemType::DRESS)
    AssetBundleManager::GetItemTexture(type, thing->BundleID, Utility::Const::Size::S, rawImage);
  else
    AssetBundleManager::GetItemSTexture(thing->BundleID, rawImage);
}

void ItemInfoNode::UpdateItem(int index) {
  const auto& list = GetObject().GetAbove<IItemInfoList>()->GetItemDataList();
  Set(list.at(index), index + 1 != int(list.size()));
}

void ItemInfoNode::Set(const Utility::BaseItemData& costume, bool isLine) {
  AssetBundleManager::GetItemTexture(costume.Type, costume.BundleID, Utility::Const::Size::S, itemIcon);
  costumeNameText->text = costume.Name;
  const DB::Card* card = CardWithDress(costume.PK);
  nickNameText->text = card ? card->name : "";
  nickNameText->SetEnabled(card != nullptr);
  heroNameText->text = card ? TeamInfo::GetHeroName(card->unit_id) : "";
  heroNameText->SetEnabled(!heroNameText->text.empty());
  if (lineObj) lineObj->SetActive(isLine);
}
