#pragma once
// A player who stands in the shop.
#include <gtest/gtest.h>

#include "home/shell/header_controller.h"
#include "shop/age/birth_date.h"
#include "shop/screen/shop_panel.h"
#include "tools/visit.h"

class InShop : public Visit {
 public:
  explicit InShop(Begin begin = Begin::New) : Visit(begin) {
    Config::Set("store", "buy");
    BirthDate{1990, 4, 7}.Store();
    Enter();
  }

  ~InShop() { Config::Set("store", "buy"); }

  // At the diamonds.
  void Enter() {
    HeaderController::instance()->OnclickShop("Diamond");
    WaitForScene("MenuTopScene");
    Expect("Product1001");
    Wait(.5);
  }

  void Expect(const std::string& name) {
    WaitFor(name, {anyone, [&] { return Sees(name); }});
  }

  void Tab(ShopType type) {
    Find<ShopPanel>()->onSideMenuBtnClicked(type);
    Wait(.1);
  }

  // Taps its button, wherever it stands in the list.
  void Choose(int product) {
    const std::string cell = "Product" + std::to_string(product);
    See(cell)->SetIndex(0);
    Wait(.1);
    Tap(cell + "/BuyBtn");
    Wait(.3);
  }

  // Presses a button without letting any time pass.
  void Press(const std::string& button) { See(button)->Get<Button>()->clicked(); }

  static ShopData& Listed(int product) { return *ShopDataManager::instance().GetShopData(product); }
};
