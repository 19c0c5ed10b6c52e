#include "shop/popup_panel/panel_popups.h"

#include <fmt/format.h>

#include "app/task_manager.h"
#include "app/team_info.h"
#include "net/api_manager.h"
#include "net/item_manager.h"
#include "net/records/cards.h"
#include "net/records/items.h"
#include "net/table_manager.h"
#include "park/room/decoration_manager.h"
#include "shop/shop_data_manager.h"
#include "shop/shop_view.h"

REGISTER(ShopBuyDiamondPopupUI, ShopBuyPopupBase, OnBuyBtnClicked)
REGISTER(ShopCountPopupUI, ShopPopupUIBase)
REGISTER(ShopBuyResultPopupUI, ShopCountPopupUI)
REGISTER(ShopBuySetResultPopupUI, ShopCountPopupUI)
REGISTER(ShopBuyCancelPopupUI, ShopCountPopupUI)
REGISTER(ShopDetailItemPopupUI, ShopPopupUIBase)
REGISTER(ShopDetailDecorationPopupUI, ShopDetailItemPopupUI)
REGISTER(ShopDetailItemSetPopupUI, ShopPopupUIBase)

namespace {
void ListThings(Ref<ScrollView> list, Ref<Object> line, const ShopData& product, int count) {
  constexpr float kLineHeight = 31;
  ShopView::Clear(list);
  for (const auto& thing : product.TargetObject.ObjectDataList) {
    const Ref<Object> row = Copy(line, list->content->GetObject(), Keep::Nothing);
    row->Get<Rect>()->size.y = kLineHeight;
    row->GetBelow<Text>(WithHidden)->text = ShopView::ContentsLine(thing, count);
  }
  ShopView::ScrollToTop(list);
}

struct Words {
  std::string name, info;
};

// None for services, sets, and what master data lack.
std::optional<Words> Describe(const ObjectInfo::ObjectData& thing) {
  switch (thing.Type) {
    case ObjectType::DIAMOND:
    case ObjectType::COMPENSATION_DIAMOND: return Words{"ダイヤ", "ダイヤ"};
    case ObjectType::KISEKI: return Words{"キセキ", "キセキ"};
    case ObjectType::ITEM:
      if (const auto* item = TableManager<DB::Item>::Get(thing.ObjectID)) return Words{item->name, item->detail};
      return {};
    case ObjectType::DECORATION:
      if (const auto* piece = DecorationManager::instance().GetDecorationData(thing.ObjectID))
        return Words{piece->DecorationName, piece->DecorationInfo};
      return {};
    case ObjectType::HERO_CARD:
      if (const auto* card = TableManager<DB::Card>::Get(thing.ObjectID))
        return Words{TeamInfo::GetHeroName(card->unit_id), card->name};
      return {};
    default: return {};
  }
}
}  // namespace

// ---- buying diamonds ----
void ShopBuyDiamondPopupUI::Initialize(const ShopData& product) {
  ShopBuyPopupBase::Initialize(product);
  const auto held = Utility::ItemManager::GetDaiamondNums();
  InfoText->text = product.ItemInfo;
  setItemNum(CompensationNumText, held.paid, product.First().Num);
  setItemNum(NoCompensationNumText, held.free, 0);
}

std::string ShopBuyDiamondPopupUI::getDetailTextString() const {
  return fmt::format("以下の商品を￥{}で購入しますか？", shopData.ItemCostNum);
}

void ShopBuyDiamondPopupUI::OnBuyBtnClicked() {
  OnCloseBtnClicked();
  const std::int64_t shop = shopData.ShopDataID;
  TaskManager::StartCoroutine(APIManager::Get(
      "shop/purchase", {anyone, [shop] { ShopDataManager::instance().OnBuyShopItemSuccessful(shop, 1); }},
      {anyone, [shop] { ShopDataManager::instance().OnBuyShopItemFailure(shop, 0); }}, {{"shop_id", shop}}));
}

// ---- results ----
void ShopBuyResultPopupUI::Initialize(const ShopData& product, int count) {
  const auto thing = product.First();
  const int received = count * thing.Num;
  DetailText->text =
      fmt::format("{}×{}を購入しました", product.ItemName, product.Type == ShopType::DIAMOND_SHOP ? received : count);
  HoldNumText->text = "　" + ShopView::Change(thing.GetOwnedNum() - received, thing.GetOwnedNum());
}

void ShopBuySetResultPopupUI::Initialize(const ShopData& product, int count) {
  ListThings(ItemInfoScrollRect, ItemInfoTemplate, product, count);
}

void ShopBuyCancelPopupUI::Initialize(const ShopData&, int error) {
  ErrorCodeText->text = fmt::format("エラーコード：{}", error);
}

// ---- details ----
void ShopDetailItemPopupUI::Initialize(const ShopData& product) {
  ShopPopupUIBase::Initialize(product);
  ShopView::LoadThingPicture(product, ItemImage);
  HoldNumText->text = std::to_string(product.First().GetOwnedNum());
  if (const auto words = Describe(product.First())) {
    ItemNameText->text = words->name;
    ItemInfoText->text = words->info;
  }
}

void ShopDetailDecorationPopupUI::Initialize(const ShopData& product) {
  ShopDetailItemPopupUI::Initialize(product);
  const DecorationData* piece = DecorationManager::instance().GetDecorationData(product.First().ObjectID);
  if (!piece) return;
  DecoTypeText->text = piece->GetMainTypeString();
  DecoSizeText->text = piece->MainType == DecorationMainType::THEME
                           ? fmt::format("{}×1×{}", piece->DecorationWidth, piece->DecorationHeight)
                           : fmt::format("{}×{}×1", piece->DecorationWidth, piece->DecorationHeight);
}

void ShopDetailItemSetPopupUI::Initialize(const ShopData& product) {
  ShopPopupUIBase::Initialize(product);
  ShopItemNameText->text = product.ItemName;
  ShopItemInfoText->text = product.ItemInfo;
  HoldNumText->text = ShopView::OwnedText(product.First().GetOwnedNum());
  ShopView::LoadSetPicture(product, ItemImage);
  ListThings(ItemInfoScrollRect, ItemInfoTemplate, product, 1);
}
