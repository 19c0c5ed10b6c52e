// The picture and the details of a thing of any kind.
#include "assets/asset_bundle_manager.h"
#include "cards/details/pop_up_scout_card_details.h"
#include "cards/widgets/common_card_s.h"
#include "net/item_manager.h"
#include "net/records/cards.h"
#include "net/records/items.h"
#include "net/records/park.h"
#include "net/table_manager.h"
#include "shop/shop_popups.h"
#include "ui/pop_up_manager.h"
#include "ui/showing.h"
#include "ui/ui_common_utility.h"

using Utility::Const::ItemType;

namespace UICommonUtility {
namespace {
// The image that a slot shows things in: its own, or the one made above it.
Ref<Image> PictureOf(Ref<Object> slot) {
  Ref<Image> own = slot->Get<Image>();
  if (!own) return {};
  if (slot->ChildCount() == 0) return CreateRawImage(own);
  for (auto& child : slot->Children())
    if (Ref<Image> image = child->GetBelow<Image>(WithHidden)) return image;
  return {};
}
}  // namespace

void ChangeImage(Ref<Object> icon, const Utility::BaseItemData& item) {
  Ref<Image> image = PictureOf(icon);
  if (NameHas(icon, "Costume")) {
    icon->SetActive(item.Type == ItemType::DRESS);
    if (icon->Active()) AssetBundleManager::GetDressSTexture(item.BundleID, image);
  } else if (NameHas(icon, "Card")) {
    icon->SetActive(item.Type == ItemType::CARD);
    if (!icon->Active()) return;
    if (Ref<CommonCardS> card = icon->Get<CommonCardS>()) card->Set(TableManager<DB::Card>::Get(item.PK));
    icon->SetLocalScale({.6f, .6f, 1});
  } else if (NameHas(icon, "Item")) {
    icon->SetActive(item.Type == ItemType::DIA || item.Type == ItemType::KISEKI || item.Type == ItemType::ITEM);
    if (icon->Active()) AssetBundleManager::GetItemSTexture(item.BundleID, image);
  } else if (NameHas(icon, "Deco")) {
    icon->SetActive(item.Type == ItemType::DECO);
    if (icon->Active()) AssetBundleManager::GetDecoImage(item.BundleID, "S", image);
  }
}

void ChangeStoryImage(Ref<Object> icon) {
  Ref<Image> image = PictureOf(icon);
  icon->SetActive(NameHas(icon, "Item"));
  if (icon->Active()) AssetBundleManager::GetItemSTexture(std::int64_t(Utility::ItemManager::STORY_BUNDLEID), image);
}

void OpenInfoPopup(ItemType type, std::int64_t id) {
  using Type = PopUpManager::PopUpType;
  if (type == ItemType::ITEM) {
    if (auto* item = TableManager<DB::Item>::Get(id))
      PopUpManager::OpenPopUp<PopUpShopDetailItem>(Type::ShopDetailItem)->Initialize(*item);
  } else if (type == ItemType::DECO) {
    if (auto* decoration = TableManager<DB::Decoration>::Get(id))
      PopUpManager::OpenPopUp<PopUpShopDetailsDecoration>(Type::ShopDetailDecoration)->Initialize(*decoration);
  } else if (type == ItemType::CARD) {
    PopUpManager::OpenPopUp<PopUpScoutCardDetails>(Type::ScoutCardDetails)->Initialize(id);
  } else if (type == ItemType::DRESS) {
    if (auto* dress = TableManager<DB::Dress>::Get(id))
      PopUpManager::OpenPopUp<PopUpShopDetailItem>(Type::ShopDetailItem)->Initialize(*dress);
  }
}
}  // namespace UICommonUtility
