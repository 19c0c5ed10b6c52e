#include "shop/popups/result_popups.h"

#include <fmt/format.h>

#include "assets/audio_manager.h"
#include "cards/widgets/common_card_s.h"
#include "home/shell/header_controller.h"
#include "net/records/cards.h"
#include "net/table_manager.h"
#include "rewards/reward_view.h"
#include "shop/shop_view.h"
#include "ui/change_text.h"

REGISTER(PopUpShopBuyResult, Component)
REGISTER(PopUpShopBuySetItemResult, Component)

namespace {
using Utility::Const::ItemType;

void PlayJoy() { AudioManager::Play("SE_Common", "SE_AreaItemGet"); }

std::string Holdings(int before, int after) { return "　" + ChangeText(before, after); }
}  // namespace

void PopUpShopBuyResult::Initialize(const ShopData& product, int buyNum) {
  HeaderController::SetUserInfoUI();
  const auto thing = product.First();
  const bool isDiamonds = product.Type == ShopType::DIAMOND_SHOP;
  const int count = isDiamonds ? 1 : buyNum * thing.Num;
  ShopView::Show(isDiamonds ? detailItemText : detailDiaText, false);
  ShopView::ShowText(isDiamonds ? detailDiaText : detailItemText,
                     fmt::format("<color=#00a0e9>{}×{}</color>を購入しました", product.ItemName, count));
  ShopView::ShowText(holdNumText, Holdings(thing.GetOwnedNum() - buyNum * thing.Num, thing.GetOwnedNum()));
  if (isDiamonds || ProductType(product.productType) == ProductType::SET_ITEM)
    ShopView::LoadSetPicture(product, picture);
  else
    ShopView::LoadThingPicture(product, picture);
  PlayJoy();
}

void PopUpShopBuyResult::TradeInitialize(const ShopData& product, int buyNum) {
  ResetTrade();
  const auto& things = product.TargetObject.ObjectDataList;
  if (things.empty()) return;
  if (things.front().Type != ObjectType::ITEM)
    return ShowTradedCard(things.back().ObjectID, product.beforeCardLimitBreak, product.beforeVelkwinWhite);
  const int owned = things.front().GetOwnedNum();
  const int received = buyNum * things.front().Num;
  ShowTradedThing(product.ItemName, received, owned - received, owned);
  ShopView::Show(picture, true);
  ShopView::LoadThingPicture(product, picture);
}

void PopUpShopBuyResult::TradeInitialize(const Trade& trade) {
  ResetTrade();
  switch (const ItemType kind = ItemType(trade.type)) {
    case ItemType::CARD: return ShowTradedCard(trade.id, trade.cardLimitBreakCount, trade.beforeVelkwinNum);
    case ItemType::DIA:
    case ItemType::KISEKI:
    case ItemType::ITEM:
    case ItemType::DECO:
    case ItemType::DRESS:
      if (const auto thing = Utility::ItemManager::GetItem(kind, trade.id))
        RewardView::ShowThing(*thing, picture, card);
      return ShowTradedThing(trade.itemName, trade.tradeNum, trade.beginHoldAmount, trade.holdAmount);
    default: return;
  }
}

void PopUpShopBuyResult::ResetTrade() {
  holdNumRoot->SetActive(true);
  holdNumText->text = "";
  wingIconObject->SetActive(false);
  itemHoldText->SetActive(false);
  for (Ref<Object> sentence : cardTradeRoot->Children()) sentence->SetActive(false);
  ShopView::Show(picture, false);
  ShopView::Show(card, false);
  PlayJoy();
}

void PopUpShopBuyResult::ShowTradedThing(const std::string& name, int count, int before, int after) {
  itemHoldText->SetActive(true);
  ShopView::ShowText(cardTradeRoot->Get<Text>("ItemDetailText"),
                     fmt::format("<color=#00a0e9>{}×{}</color>を\n交換しました", name, count));
  holdNumText->text = Holdings(before, after);
}

void PopUpShopBuyResult::ShowTradedCard(std::int64_t id, int limitBreaksBefore, int wingsBefore) {
  DB::Card* master = TableManager<DB::Card>::Get(id);
  if (!master) return Log::Error(fmt::format("no card {}", id));
  ShopView::Show(card, true);
  card->Set(master);
  if (limitBreaksBefore < master->limit_count) {
    holdNumRoot->SetActive(false);
    ShopView::ShowText(
        cardTradeRoot->Get<Text>("CardDetailText"),
        fmt::format("<color=#00a0e9>{}</color>を\n交換しました", RewardView::WithHero(master->name, id)));
    return;
  }
  wingIconObject->SetActive(true);
  cardTradeRoot->Child("ConversionDetailText")->SetActive(true);
  holdNumText->text = ChangeText(wingsBefore, BalanceOf(PurchaseType::VELKWIN_WHITE));
}

void PopUpShopBuyResult::OpenErrorWindowInitialize() {
  ShopView::Show(detailItemText, false);
  ShopView::Show(holdNumText, false);
  ShopView::ShowText(detailDiaText, " エラーウインドウ 購入をキャンセルしました（仮)");
}

void PopUpShopBuySetItemResult::Initialize(const ShopData& product, int) {
  ShopView::LoadSetPicture(product, picture);
  ShopView::ListContents(scrollRoot, product, {}, listItemObj);
  PlayJoy();
}
