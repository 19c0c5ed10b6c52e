#include "shop/cells/currency_cells.h"

#include <fmt/format.h>

#include "app/texts.h"
#include "assets/resource_manager.h"
#include "cards/widgets/common_card_s.h"
#include "net/records/cards.h"
#include "net/table_manager.h"
#include "shop/cells/shop_cell_parts.h"
#include "shop/popups/pop_up_shop_buy_item.h"
#include "shop/popups/pop_up_shop_buy_item_set_diamond.h"
#include "shop/popups/pop_up_shop_trade_item.h"
#include "shop/shop_view.h"

REGISTER(ShopItemItemList, ShopBase)
REGISTER(ShopDecorationItem, ShopBase)
REGISTER(ShopTradeItem, ShopBase)

using Type = PopUpManager::PopUpType;

// ---- items ----
void ShopItemItemList::Initialize(const ShopData& data, StartPurchase, const Product*) {
  ShopBase::Initialize(data);
  const ProductType kind = ProductType(shopData.productType);
  if (kind == ProductType::SET_ITEM)
    ShopView::LoadSetPicture(shopData, itemImage);
  else
    ShopView::LoadThingPicture(shopData, itemImage);
  parts->InfoBtnGo->SetActive(kind != ProductType::KISEKI);
  parts->ShowName(shopData.ItemName);
  ShowAmount();
  SetBuyPossibleIcon(shopData.LimitValue);
  ShowSoldOut(IsSoldOut());
  RankLimit();

  if (!IsNoneMasterButLimit()) Log::Debug(fmt::format("{}の制限は{}", shopData.ShopDataID, shopData.Limit()));

  // Who cannot pay may still open the popup: it tells what is missing.
  const bool isOverfull = !IsNoneMasterButLimit() && shopData.isOverMaxCapacity(0);
  ShowButton(buyButton, !IsSoldOut() && !isOverfull, IsSoldOut(), {this, &ShopItemItemList::OnBuy});
}

void ShopItemItemList::OnBuy() {
  if (ProductType(shopData.productType) == ProductType::SET_ITEM) {
    Log::Debug(" --- セットアイテム --- ");
    PopUpManager::OpenPopUp<PopUpShopBuyItemSetDiamond>(Type::ShopBuyItemSetDiamond)->InitializeSetItemUI(shopData);
    return;
  }
  const auto bought = [] { Log::Debug(" --- 購入通信 --- "); };
  PopUpManager::OpenPopUp<PopUpShopBuyItem>(Type::ShopBuyItem)->Initialize(shopData, {anyone, bought});
}

// ---- decorations ----
void ShopDecorationItem::Initialize(const ShopData& data, StartPurchase, const Product*) {
  ShopBase::Initialize(data);
  parts->PriceTradeIconImage->SetActive(false);
  parts->ShowName(ReplaceAll(shopData.ItemName, "\n", ""));
  ShopView::LoadThingPicture(shopData, decoIamage);
  ShowStock();
}

void ShopDecorationItem::ShowStock() {
  const bool hasLimit = shopData.PrchaseLimit >= 1;
  const bool isSoldOut = IsSoldOutCheck();
  Log::Debug(fmt::format(" --------------- 現在所持しているデコアイテム --------------- = {}",
                         shopData.First().GetOwnedNum()));
  Log::Debug((isSoldOut ? " ----------- 完売  -----------  = " : " ----------- アイテムあり  -----------  = ") +
             shopData.ItemName);
  if (!hasLimit) Log::Debug(" ----------- 回数制限なし ----------- ");
  if (hasLimit) shopData.CountLimit();
  SetBuyPossibleIcon(shopData.LimitValue);
  if (!hasLimit) parts->RemainingGo->SetActive(false);
  ShowSoldOut(isSoldOut);
  RankLimit();
  ShowButton(BuyBtnGo, hasLimit && !isSoldOut && !shopData.isOverMaxCapacity(0), isSoldOut,
             {this, &ShopDecorationItem::OnBuy});
}

void ShopDecorationItem::OnBuy() {
  Log::Debug(" --- 購入ボタン --- ");
  const auto bought = [this] {
    Log::Debug(" --- デコレーション購入実行コールバック --- ");
    ShowStock();
  };
  PopUpManager::OpenPopUp<PopUpShopBuyItem>(Type::ShopBuyItem)->Initialize(shopData, {this, bought});
}

// ---- trades ----
void ShopTradeItem::Initialize(const ShopData& data, StartPurchase, const Product*) {
  ShopBase::Initialize(data);
  if (shopData.IsSet() || shopData.First().Type != ObjectType::HERO_CARD) parts->ShowName(shopData.ItemName);
  for (Ref<Object> card : cardItemImage->Children()) DestroyNow(card);
  for (const auto& thing : shopData.TargetObject.ObjectDataList)
    if (thing.Type == ObjectType::HERO_CARD) ShowCard(thing.ObjectID);
  const bool hasCard = cardItemImage->ChildCount() > 0;
  cardItemImage->SetActive(hasCard);
  ShopView::Show(tradeItemImage, !hasCard);
  if (!hasCard) ShopView::LoadThingPicture(shopData, tradeItemImage);
  ShowAmount();

  // A card that one has already can be traded all the same: for its limit break.
  const bool isFull = !hasCard && shopData.CanBuy(1) == BuyShopItemResult::OVER_MAX_CAPACITY_ERROR;
  if (!isFull && !IsNoneMasterButLimit() && !IsSoldOut()) parts->ShowRemaining(shopData.LimitValue);
  ShowSoldOut(IsSoldOut());
  RankLimit();
  ShowButton(tradeButtonObject, !IsSoldOut(), IsSoldOut(), {this, &ShopTradeItem::OnTrade});
}

void ShopTradeItem::ShowCard(std::int64_t id) {
  DB::Card* card = TableManager<DB::Card>::Get(id);
  if (!card) return;
  const Ref<Object> widget =
      Copy(ResourceManager::GetResource<Object>("Prefabs/Common/CommonCardS"), cardItemImage, Keep::Nothing);
  widget->SetActive(true);
  widget->Get<CommonCardS>()->Set(card, nullptr, nullptr, CommonCardS::SceneFilter::ShopTrade);
  widget->Get<CommonCardS>()->UnsetExButton();
  parts->ShowCardName(id);
  if (int(Utf16Length(card->name)) > NICKNAME_NUM) parts->CardNickNameText->Get<Rect>()->pos.x = CENTER_NICKNAME_POS_X;
}

void ShopTradeItem::OnTrade() {
  Log::Debug(" --- 購入ボタン --- ");
  PopUpManager::OpenPopUp<PopUpShopTradeItem>(Type::ShopTradeItem)->Initialize(shopData);
}
