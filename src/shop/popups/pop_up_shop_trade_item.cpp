#include "shop/popups/pop_up_shop_trade_item.h"

#include "app/team_info.h"
#include "cards/card_data_manager.h"
#include "cards/widgets/common_card_s.h"
#include "net/records/cards.h"
#include "net/records/player.h"
#include "net/table_manager.h"
#include "shop/shop_data_manager.h"
#include "shop/shop_view.h"
#include "ui/change_text.h"

REGISTER(PopUpShopTradeItem, ShopOrderPopup)

void PopUpShopTradeItem::Initialize(const ShopData& product, Callback<void()> action) {
  Begin(product, action);
  detail->SetActive(!product.EndTime);
  limitDetail->SetActive(bool(product.EndTime));
  if (product.EndTime)
    limitDetail->GetBelow<Text>(WithHidden)->text = "交換期限 " + product.EndTime.Format("yyyy/MM/dd HH:mm") + "まで";

  for (auto& view : {cardItem, cardLimitBreakItem, cardConversion, itemConversion, itemPurchaseNum})
    view->SetActive(false);
  for (const auto& thing : product.TargetObject.ObjectDataList) {
    if (thing.Type == ObjectType::HERO_CARD) ShowCard(thing.ObjectID);
    if (thing.Type == ObjectType::ITEM) ShowItem();
  }

  for (auto& icon : numConsumImage) icon->SetActive(product.ItemCost == PurchaseType::KISEKI);
  for (auto& icon : numConsumBlueImage) icon->SetActive(product.ItemCost == PurchaseType::VELKWIN_BLUE);
  for (auto& icon : numConsumWhiteImage) icon->SetActive(product.ItemCost == PurchaseType::VELKWIN_WHITE);
  UpdatePurchaseNum();
}

void PopUpShopTradeItem::ShowCard(std::int64_t id) {
  DB::Card* card = TableManager<DB::Card>::Get(id);
  if (!card) return;
  const DB::UserCard* owned = CardDataManager::instance().GetUserCardByCardID(id);
  const int limitBreaks = owned ? owned->over_limit_count : 0;

  // The result is told about the catalogue's product, not about this copy. What it calls gained is gained after paying.
  if (ShopData* product = ShopDataManager::instance().GetShopData(shopData.ShopDataID)) {
    product->beforeCardLimitBreak = limitBreaks;
    product->beforeVelkwinWhite = BalanceOf(PurchaseType::VELKWIN_WHITE);
    if (product->ItemCost == PurchaseType::VELKWIN_WHITE) product->beforeVelkwinWhite -= int(product->ItemCostNum);
  }

  const Ref<Object> view = !owned ? cardItem : limitBreaks < kLastLimitBreak ? cardLimitBreakItem : cardConversion;
  view->SetActive(true);
  view->Get<Text>("NickNameText")->text = card->name;
  view->Get<Text>("HeroNameText")->text = TeamInfo::GetHeroName(card->unit_id);
  const Ref<CommonCardS> widget = view->GetBelow<CommonCardS>(WithHidden);
  widget->Set(card);
  if (view == cardItem) widget->SetCostumeIcon(*card);
  if (view == cardLimitBreakItem) widget->SetLimitBreakIcon(owned);
  if (view == cardConversion) widget->SetConversionIcon(true);
}

void PopUpShopTradeItem::ShowItem() {
  itemConversion->SetActive(true);
  itemPurchaseNum->SetActive(true);
  itemConversion->Get<Text>("Text")->text = shopData.ItemName;
  itemConversion->Get<Text>("HoldNumText")->text = ShopView::OwnedText(shopData);
  itemConversion->Get<Text>("AmountText")->text = ShopView::Amount(shopData);
  ShopView::LoadThingPicture(shopData, itemConversion->Get<Image>("Cmn_SampleItemS"));
}

void PopUpShopTradeItem::ShowCost() {
  const std::int64_t total = std::int64_t(shopData.ItemCostNum) * quantity.Count();
  const int held = BalanceOf(shopData.ItemCost);
  const bool costsWings =
      shopData.ItemCost == PurchaseType::VELKWIN_BLUE || shopData.ItemCost == PurchaseType::VELKWIN_WHITE;

  // One may always have another copy of a card: only its price can stand in the way.
  BuyShopItemResult result =
      held < total ? BuyShopItemResult::ITEM_COST_NOT_ENOUGH_ERROR : BuyShopItemResult::SUCCESSFUL;
  if (itemConversion->Active()) result = shopData.CanStillBuy(quantity.Count());
  const bool isItemCanBuy = costsWings && result == BuyShopItemResult::SUCCESSFUL;

  numConsum->text = std::to_string(total);
  ShopView::ShowCount(numHoldConsumR, isItemCanBuy ? ChangeText(held, held - total) : std::to_string(held),
                      !isItemCanBuy);
  warningText->text = ShopView::Obstacle(shopData, result);
  ShopView::SetButton(tradeButton, isItemCanBuy, {this, &PopUpShopTradeItem::OnCkickTraderequestApi});
}
