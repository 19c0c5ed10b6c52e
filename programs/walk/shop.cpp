// The shop: its tabs, what its products are, and every way to pay.
#include "walk.h"

namespace {
void Enter(Walk& walk) {
  walk.Tap("Group/Menu");
  walk.WaitForScene("MenuTopScene");
  walk.Open("Buttons/ShopBtn", "Diamonds");
}

// The name serves for both button and picture: "Trade" taps Side/TradeBtn and saves Trade, so it
// must match the button's name.
void Tab(Walk& walk, const std::string& tab) {
  walk.Tap("Side/" + tab + "Btn");
  walk.Wait(1);
  walk.Save(tab);
}

void ScrollDown(Walk& walk) {
  walk.Drag({.6f, .3f}, {.6f, .7f});
  // Lets the list come to rest, so that a following tap meets the button it aims at.
  walk.Wait(2);
}

// Saves the confirmation and the result.
void Buy(Walk& walk, const std::string& product, const std::string& popup) {
  // Product "1001" with "ShopBuyDiamond" saves ShopBuyDiamond1001, then taps
  // ShopBuyDiamond(Clone)/BuyBtn for Result1001. `popup` must therefore name the window which that
  // product opens.
  walk.Open("Product" + product + "/BuyBtn", popup + product);
  walk.Look(popup + "(Clone)/BuyBtn", "Result" + product);
}

void RealMoney(Walk& walk) {
  Enter(walk);
  walk.Look("Product1002/InfoBtn", "PackDetails");
  // The first purchase asks for the age. Once that is entered, Buy taps the same product again and
  // gets the confirmation.
  walk.Open("Product1001/BuyBtn", "Age");
  walk.Tap("EnterBtn");
  Buy(walk, "1001", "ShopBuyDiamond");
  Config::Set("store", "cancel");
  walk.Tap("Product1002/BuyBtn");
  walk.Look("ShopBuyDiamond(Clone)/BuyBtn", "Cancelled");
  // Set back at once, or the purchases below would be cancelled too.
  Config::Set("store", "buy");
  Tab(walk, "Special");
  Buy(walk, "5001", "ShopBuyItem");
  walk.Wait(.5);
  walk.Save("SoldOut");
  walk.Tap("Row/MonthlyBtn");
  walk.Look("Product5022/InfoBtn", "ServiceDetails");
  Buy(walk, "5022", "ShopBuyDailyService");
  walk.Wait(.5);
  walk.Save("Monthly");
  walk.Open("Row/EventBtn", "Event");
  Buy(walk, "5032", "ShopBuyItemSet");
}

void Goods(Walk& walk) {
  Enter(walk);
  walk.Tap("Side/ItemBtn");
  // Follows the tap without a wait, to catch the change of tabs; Tab would wait it out.
  walk.Strip("TabChange", 6);
  walk.Save("Items");
  walk.Look("Product2003/InfoBtn", "ItemDetails");
  Buy(walk, "2002", "ShopBuyItem");
  Tab(walk, "Decoration");
  walk.Look("Product3005/InfoBtn", "DecorationDetails");
  Buy(walk, "3005", "ShopBuyItem");
  walk.Open("Large/InteriorBtn", "Interior");
  Tab(walk, "Trade");
  Buy(walk, "4003", "ShopTradeItem");
  walk.Look("Product4001/BuyBtn", "FewWings");
  ScrollDown(walk);
  walk.Save("TradeEnd");
  Buy(walk, "4009", "ShopTradeItem");
}

void Poor(Walk& walk) {
  Enter(walk);
  Tab(walk, "Decoration");
  walk.Tap("Side/ItemBtn");
  walk.Wait(1);
  for (const auto& [product, name] : {std::pair{"Product2010", "Set"}, {"Product2019", "PaidOnly"}}) {
    const Ref<Object> cell = walk.See(product);
    // Moves the cell to the front of its list, so that its button is in reach without scrolling.
    // Each of the two products takes that place in turn.
    cell->SetIndex(0);
    walk.Look(std::string(product) + "/BuyBtn", name);
  }
  walk.Look("TermsBtn", "Terms");
  walk.Look("NotationBtn", "Notation");
}

const Chapter money("shop-money", Begin::Rich, RealMoney);
const Chapter goods("shop-goods", Begin::Advanced, Goods);
const Chapter poor("shop-new", Begin::New, Poor);
}  // namespace
