// The shop's second set of popups, which no screen opens.
#include "shop/popup_panel/shop_popup_panel.h"

#include "shop/shop_data_manager.h"
#include "ui/pop_up_manager.h"
#include "walk.h"

namespace {
void Play(Walk& walk) {
  const Ref<Object> canvas = PopUpManager::instance()->popUpCanvas[0]->GetObject();
  const auto panel = Copy(Templates::Get("Prefabs/Shop/Panel/ShopPopupPanel"), canvas)->Get<ShopPopupPanel>();
  const auto product = [](int id) { return *ShopDataManager::instance().GetShopData(id); };
  const auto save = [&](const char* name) {
    walk.Wait(.8);
    walk.Save(name);
  };
  panel->OpenAgeVerificationPopupUI();
  save("Age");
  panel->OpenShopHistoryPopup();
  save("History");
  panel->OpenDetailDecorationPopup(product(3007));
  save("Decoration");
  panel->OpenDetailItemSetPopup(product(2010));
  save("Set");
  panel->OpenBuyDiamondPopup(product(1001));
  save("Diamonds");
  panel->OpenBuyItemPopup(product(2003));
  save("Item");
  panel->OpenBuyItemResultPopup(product(2003), 2);
  save("Result");
  panel->OpenBuyItemSetResultPopup(product(2010), 2);
  save("SetResult");
  panel->OpenBuyCancelPopup(product(1001), 1);
  save("Cancel");
}

const Chapter popups("shop-panel", Begin::Rich, Play);
}  // namespace
