#include "shop/cells/shop_cell_parts.h"

#include <fmt/format.h>

#include "app/team_info.h"
#include "net/records/cards.h"
#include "net/table_manager.h"
#include "shop/shop_view.h"

REGISTER(ShopCellParts, Component)

void ShopCellParts::ShowName(const std::string& name) {
  constexpr int kLine = 10;
  HideNames();
  const int length = int(Utf16Length(name));
  if (length <= kLine) return ShopView::ShowText(ItemName10Text, name);
  ShopView::ShowText(ItemName20Text,
                     fmt::format("{}\n{}", PartUtf16(name, 0, kLine), PartUtf16(name, kLine, length - kLine)));
}

// "一本のろうそく" of "【1st Anniv.】一本のろうそく": a cell is too narrow for both.
static std::string WithoutOccasion(const std::string& title) {
  constexpr std::string_view kEnd = "】";
  const auto end = title.find(kEnd);
  return title.starts_with("【") && end != std::string::npos ? title.substr(end + kEnd.size()) : title;
}

void ShopCellParts::ShowCardName(std::int64_t card) {
  const DB::Card* master = TableManager<DB::Card>::Get(card);
  if (!master) return;
  ShopView::ShowText(CardNameText, TeamInfo::GetHeroName(master->unit_id));
  ShopView::ShowText(CardNickNameText, WithoutOccasion(master->name));
}

void ShopCellParts::HideNames() {
  for (auto& text : {ItemName10Text, ItemName20Text, CardNameText, CardNickNameText}) ShopView::Show(text, false);
}

void ShopCellParts::ShowEnd(DateTime end) {
  TimeLimitGo->SetActive(bool(end));
  if (end) TimeLimitGo->GetBelow<Text>(WithHidden)->text = end.Format("yyyy/MM/dd HH:mm") + "まで";
}

void ShopCellParts::ShowRemaining(int purchases) {
  RemainingGo->SetActive(true);
  RemainingGo->GetBelow<Text>(WithHidden)->text = fmt::format("あと{}回", std::max(0, purchases));
}

void ShopCellParts::ShowCurrency(PurchaseType currency) {
  const std::pair<PurchaseType, Ref<Object>> signs[] = {
      {PurchaseType::REAL_MONEY, PriceYenTextGo},
      {PurchaseType::DIAMOND, PriceDiamondIconImage},
      {PurchaseType::KISEKI, PriceKisekiIconImage},
      {PurchaseType::VELKWIN_BLUE, PriceBlueWingIconImage},
      {PurchaseType::VELKWIN_WHITE, PriceWhiteWingIconImage},
      {PurchaseType::COMPENSATION_DIAMOND, PriceCompenstionDiamondIconImage}};
  bool hasSign = false;
  for (auto& [kind, sign] : signs) {
    sign->SetActive(kind == currency);
    hasSign = hasSign || kind == currency;
  }
  PriceTradeIconImage->SetActive(!hasSign);
}

void ShopCellParts::ShowPrice(std::uint32_t price, bool isReduced) {
  priceNumText->text = std::to_string(price);
  Colour::Parse(isReduced ? "#E3794B" : "#0D274C", priceNumText->colour);
  priceNumText->Get<Rect>()->size.x = priceNumText->Preferred().x + 2;  // sign and number are centred together
}

void ShopCellParts::HideBadges() {
  SaleIconGo->SetActive(false);
  AccessoriesIconGo->SetActive(false);
  for (Ref<Object> badge : AccessoriesIconGo->Children()) badge->SetActive(false);
}

void ShopCellParts::ShowSale() {
  HideBadges();
  SaleIconGo->SetActive(true);
}

void ShopCellParts::ShowPickup() {
  HideBadges();
  AccessoriesIconGo->SetActive(true);
  AccessoriesIconGo->Child("Cmn_PickupIcon01")->SetActive(true);
}

void ShopCellParts::SetProductTypeAccessoriesText(const std::string& words) {
  HideBadges();
  AccessoriesIconGo->SetActive(true);
  const Ref<Object> balloon = AccessoriesIconGo->Child("BadgeBalloon");
  balloon->SetActive(true);
  const Ref<Text> text = balloon->FindBelow("Text")->Get<Text>();
  text->text = words;
  const float width = text->Preferred().x;
  balloon->Get<Rect>()->size.x = width + 10;
  text->Get<Rect>()->pos.x = -width / 2;
}
