#include "park/room/editor/decoration_stock_list_node.h"

#include <fmt/format.h>
#include <algorithm>

#include "app/unity_android.h"
#include "assets/asset_bundle_manager.h"
#include "net/client_api.h"
#include "net/own_rows.h"
#include "net/records/items.h"
#include "net/records/park.h"
#include "park/room/deco_decoration_manager.h"
#include "park/room/decoration_manager.h"
#include "park/room/editor/decoration_popups.h"
#include "shop/shop_buy_item_popup_ui.h"

REGISTER(DecorationStockListNode, Component)

// Shows a tag with these words, or hides it when there are none.
static void ShowTag(Ref<Object> tag, const std::string& words) {
  tag->SetActive(!words.empty());
  tag->GetBelow<Text>(WithHidden)->text = words;
}

// "遊園地RANK [D] 以上" while the park's rank is too low for that offer, else nothing.
static std::string MissingRank(const DB::Shop& shop) {
  if (Utility::ClientAPI::GetParkRank() >= shop.park_rank) return "";
  return fmt::format("遊園地RANK [{}] 以上", ShopData::GetRnkText(shop.park_rank));
}

// True, and the player is told why, when the server would not sell it yet.
static bool RefuseForRank(const DB::Shop& shop) {
  const std::string rank = MissingRank(shop);
  if (!rank.empty()) UnityAndroid::ShowToast(rank + "で購入できます");
  return !rank.empty();
}

void DecorationStockListNode::Initialize(Ref<StockRoom> room, StockRoom::Records group) {
  decorationPanel = room;
  dataList = std::move(group);
  nameText->text = dataList[0]->Name();
  StartTask(LoadImage());
  num = int(std::ranges::count_if(dataList, [](auto& record) { return record->IsStock(); }));
  infoBtn->clicked.Set({this, &DecorationStockListNode::OnInfoBtnClicked});
  if (type == StockRoom::Type::STOCK) {
    numText->text = std::to_string(num);
    numText->GetObject().Parent()->SetActive(num > 0);
    showHideInstallationGo(num > 0);
    InstallationBtn->clicked.Set({this, &DecorationStockListNode::OnPlaceBtnClicked});
  } else {
    ShowOffer(*dataList[0]->shop);
    buyStockBtn->clicked.Set({this, &DecorationStockListNode::OnBuyBtnClicked});
    buyPutBtn->clicked.Set({this, &DecorationStockListNode::OnPlaceBuyBtnClicked});
  }
}

Task DecorationStockListNode::LoadImage() {
  const std::string folder = "Assets/AssetBundle/Images/Decos/";
  image->GetObject().SetActive(false);
  image->picture = co_await AssetBundleManager::LoadPicture(folder + "M/DecoM" + dataList[0]->PrefabName() + ".png");
  if (!image->picture) image->picture = co_await AssetBundleManager::LoadPicture(folder + "L/DecoL11001Floor.png");
  image->GetObject().SetActive(bool(image->picture));
}

void DecorationStockListNode::showHideInstallationGo(bool usable) {
  InstallationBtn->Child("InstallationBtnOn")->SetActive(usable);
  InstallationBtn->Child("InstallationBtnOff")->SetActive(!usable);
  InstallationBtn->interactable = usable;
}

// ---- the shop's cell ------------------------------------------------------------------------------------------------
void DecorationStockListNode::ShowOffer(const DB::Shop& shop) {
  ShowTag(limit, shop.closed_at ? shop.closed_at.Format("yyyy/MM/dd HH:mm") + "まで" : "");
  if (const std::string rank = MissingRank(shop); !rank.empty()) ShowTag(limit, rank);
  ShowLimits(shop);
  const PurchaseType currency = PurchaseType(shop.purchase_type);
  const bool inDiamonds = currency == PurchaseType::DIAMOND || currency == PurchaseType::COMPENSATION_DIAMOND;
  if (inDiamonds || currency == PurchaseType::KISEKI) {
    diamondIcon->SetActive(inDiamonds);
    kisekiIcon->SetActive(!inDiamonds);
  }
  priceText->text = std::to_string(shop.price);
  rainbowFrame->SetActive(shop.frame_set_flg != 0);
  ShowMark(shop);
}

void DecorationStockListNode::ShowLimits(const DB::Shop& shop) {
  const DecorationManager& pieces = DecorationManager::instance();
  const bool holdsTooMany = pieces.GetOwnedItemNum(shop.product_id) > pieces.GetMaxCapacity(shop.product_id);
  const bool isCounted = !holdsTooMany && shop.prchase_limit >= 1;
  const auto* history = OwnRow<DB::UserShopHistory>([&shop](const auto& row) { return row.shop_id == shop.id; });
  const int left = std::max(0, shop.prchase_limit - (history ? history->count : 0));
  warning->SetActive(holdsTooMany);
  ShowTag(remaining, isCounted ? fmt::format("あと{}回", left) : "");
  soldOut->SetActive(isCounted && left == 0);
}

void DecorationStockListNode::ShowMark(const DB::Shop& shop) {
  const iconType mark = iconType(shop.o_icon_type);
  sale->SetActive(mark == iconType::SALE);
  pickup->SetActive(mark == iconType::PICK_UP);
  if (const int saved = DiscountDiamondNum(shop))
    ShowTag(badgeBallon, fmt::format("ダイヤ{}個お得!", saved));
  else
    ShowTag(badgeBallon, mark == iconType::VALUABLE ? "超お得なセット！" : "");
}

int DecorationStockListNode::DiscountDiamondNum(const DB::Shop& shop) {
  constexpr int saved[] = {10, 50, 100, 150, 200, 300};
  const int deal = shop.o_icon_type - int(iconType::DIAMONDBESTDEAL);
  return deal >= 0 && deal < std::ssize(saved) ? saved[deal] : 0;
}

// ---- buttons --------------------------------------------------------------------------------------------------------
void DecorationStockListNode::OnPlaceBtnClicked() {
  const auto stocked = std::ranges::find_if(dataList, [](auto& record) { return record->IsStock(); });
  if (stocked != dataList.end()) decorationPanel->Place(*stocked);
}

void DecorationStockListNode::OnBuyBtnClicked() {
  if (RefuseForRank(*dataList[0]->shop)) return;
  // What has been bought is no longer on offer.
  ShopBuyItemPopupUI::OpenFor(dataList[0], {decorationPanel, &StockRoom::BackBtn});
}

void DecorationStockListNode::OnPlaceBuyBtnClicked() {
  const auto unowned = std::ranges::find_if(dataList, [](auto& record) { return !record->IsHad(); });
  if (unowned == dataList.end() || RefuseForRank(*(*unowned)->shop)) return;
  const auto place = [room = decorationPanel, record = *unowned] { room->Place(record); };
  if ((*unowned)->isThema())
    ShopBuyItemPopupUI::OpenFor(*unowned, {decorationPanel, place});
  else
    place();
}

void DecorationStockListNode::OnInfoBtnClicked() { DecorationInfoUI::Open(dataList[0]); }
