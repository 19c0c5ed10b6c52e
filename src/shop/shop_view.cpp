#include "shop/shop_view.h"

#include <fmt/format.h>

#include "app/texts.h"
#include "assets/asset_bundle_manager.h"
#include "assets/resource_manager.h"
#include "shop/popups/shop_pop_up_list_item.h"
#include "ui/showing.h"
#include "ui/ui_common_utility.h"

namespace ShopView {
void Show(Ref<Component> part, bool on) {
  if (part) part->GetObject().SetActive(on);
}

void ShowText(Ref<Text> text, std::string words) {
  text->text = std::move(words);
  Show(text, true);
}

void ShowCount(Ref<Text> text, std::string words, bool isShort) {
  ShowText(text, std::move(words));
  Colour::Parse(isShort ? "#FA2539" : "#0D274C", text->colour);
}

void SetButton(Ref<Object> button, bool on, Callback<void()> tapped) {
  UICommonUtility::ShowHideButton(button, on);
  button->Get<Button>()->clicked.Clear();
  if (on) button->Get<Button>()->clicked.Add(tapped);
}

static std::string NameOf(PurchaseType currency) {
  switch (currency) {
    case PurchaseType::DIAMOND: return "ダイヤ";
    case PurchaseType::COMPENSATION_DIAMOND: return "有償ダイヤ";
    case PurchaseType::KISEKI: return "キセキ";
    default: return "羽";
  }
}

std::string Obstacle(const ShopData& product, BuyShopItemResult result) {
  switch (result) {
    case BuyShopItemResult::SUCCESSFUL: return "";
    case BuyShopItemResult::ITEM_COST_NOT_ENOUGH_ERROR: return NameOf(product.ItemCost) + "が足りません";
    case BuyShopItemResult::OVER_MAX_CAPACITY_ERROR: return "これ以上は持てません";
    default: return "購入制限に達しています";
  }
}

std::string OwnedText(int owned) { return fmt::format("所持数 {}", owned); }

std::string OwnedText(const ShopData& product) {
  return OwnedText(product.IsSet() ? 0 : product.First().GetOwnedNum());
}

std::string Change(std::int64_t before, std::int64_t after) { return fmt::format("{} → {}", before, after); }

std::string DeadlineText(const ShopData& product) {
  return "購入期限　" + product.EndTime.Format("yyyy/MM/dd HH:mm:ss") + "まで";
}

std::string ContentsLine(const ObjectInfo::ObjectData& thing, int buyNum) {
  return fmt::format("・{}×{}", thing.GetItemName(), thing.Num * buyNum);
}

std::string Amount(const ShopData& product) {
  return product.IsSet() || product.First().Num < 2 ? "" : fmt::format("×{}", product.First().Num);
}

std::string OneLine(const std::string& name) { return Trimmed(ReplaceAll(name, "\n", "")); }

void LoadSetPicture(const ShopData& product, Ref<Image> image) {
  ShowWhenLoaded(image, "Assets/AssetBundle/Images/Shop/ShopImage" + product.ItemImageID + ".png");
}

void LoadThingPicture(const ShopData& product, Ref<Image> image) {
  using Utility::Const::ItemType;
  using Utility::Const::Size;
  image->SetEnabled(false);
  if (product.TargetObject.ObjectDataList.empty()) return;
  const auto& thing = product.TargetObject.ObjectDataList.back();
  if (thing.Type == ObjectType::KISEKI) AssetBundleManager::GetItemTexture(ItemType::KISEKI, "", Size::S, image);
  if (thing.Type == ObjectType::ITEM)
    AssetBundleManager::GetItemTextureForID(ItemType::ITEM, thing.ObjectID, Size::S, image);
  if (thing.Type == ObjectType::DECORATION)
    AssetBundleManager::GetItemTexture(ItemType::DECO, std::to_string(thing.ObjectID), Size::M, image);
}

void Clear(Ref<ScrollView> list) {
  for (Ref<Object> row : list->content->GetObject().Children()) DestroyNow(row);
}

void ScrollToTop(Ref<ScrollView> list) {
  list->content->LayoutNow();
  list->Stop();
  list->SetPosition({0, 1});
}

void ListContents(Ref<ScrollView> list, const ShopData& product, const std::vector<Ref<Object>>& heads,
                  Ref<Object> row) {
  Clear(list);
  const Ref<Object> content = list->content->GetObject();
  for (Ref<Object> head : heads) Copy(head, content, Keep::Nothing)->SetActive(true);
  const int things = row ? int(product.TargetObject.ObjectDataList.size()) : 0;
  for (int index = 0; index < things; ++index) {
    const Ref<Object> line = Copy(row, content, Keep::Nothing);
    line->SetActive(true);
    line->Get<ShopPopUpListItem>()->SetListItem(product, index);
  }
  ScrollToTop(list);
}

void ListContents(Ref<ScrollView> list, const ShopData& product, const std::vector<Ref<Object>>& heads) {
  ListContents(list, product, heads, ResourceManager::GetResource<Object>("prefabs/Shop/ShopPopUpListItem"));
}
}  // namespace ShopView
