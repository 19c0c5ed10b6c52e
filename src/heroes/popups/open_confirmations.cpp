#include "heroes/popups/open_confirmations.h"

#include <fmt/format.h>

#include "assets/asset_bundle_manager.h"
#include "cards/card_data_manager.h"
#include "heroes/popups/item_slots.h"
#include "home/shell/header_controller.h"
#include "net/item_manager.h"
#include "ui/change_text.h"

REGISTER(PopUpDiamondUse, Component)
REGISTER(PopUpJemUse, Component)

using namespace Utility;

void PopUpDiamondUse::Set(const std::string& message, int price) {
  mesTitleText->text = TitleMessge;
  mesOnlyText->text = message;
  mesMultipleText->GetObject().SetActive(false);
  AssetBundleManager::GetItemTextureForID(Const::ItemType::DIA, ItemManager::DiamondID, Const::Size::S, diamondImage);

  const int owned = ItemManager::GetNum(Const::ItemType::DIA);
  const bool tooFew = owned < price;
  needDiamondNum->text = std::to_string(price);
  useDiamondNum->text = tooFew ? fmt::format("<color=#FA2539>{}</color>", owned) : ChangeText(owned, owned - price);

  Ref<Object> shopButton = GetObject().FindBelow("ShopBtn");
  shopButton->SetActive(tooFew);
  shopButton->GetOrAdd<Button>()->clicked.Set({this, [] { HeaderController::instance()->OnclickShop("Diamond"); }});
  GetObject().FindBelow("ShopTest")->SetActive(tooFew);
  GetObject().FindBelow("OkBtn")->SetActive(!tooFew);
}

void PopUpJemUse::Set(const DB::UserCard* userCard, const std::string& message, int openGridNum, int gridIndex) {
  if (!userCard) return Log::Error(" DBが存在しない");
  const bool bloom = openGridNum < 1;
  mesOnlyText->GetObject().SetActive(bloom);
  mesMultipleText->GetObject().SetActive(!bloom);
  (bloom ? mesOnlyText : mesMultipleText)->text = message;
  ShowItemSlots(itemJemObject, CardDataManager::instance().GetTotalItemNum(*userCard, gridIndex).ItemCostList);
}
