#include "scout/popups/scout_confirmations.h"

#include <fmt/format.h>

#include "assets/asset_bundle_manager.h"
#include "home/shell/header_controller.h"
#include "net/records/items.h"
#include "net/table_manager.h"
#include "ui/change_text.h"

REGISTER(CoinGachaPopupUI, ScoutPage, OnScoutBtnClicked)
REGISTER(ScoutCheckPopupUI, CoinGachaPopupUI)
REGISTER(ScoutCheckErrorPopupUI, CoinGachaPopupUI, OnShopBtnClicked)
REGISTER(ScoutCheckTicketUseUI, ScoutCheckPopupUI)

using ConsumeType = ScoutData::ConsumeType;
using Utility::Const::ItemType;
using Utility::Const::NOT_COLOR;
using Utility::Const::USE_COLOR;

namespace {
std::string Question(const GachaInfo& option, const std::string& currency) {
  if (option.ConsumeType == ConsumeType::TICKET) return "以下のアイテムを使って\nスカウトを行いますか？";
  return fmt::format("<color={}>{}×{}</color>を使って\n{}を{}回行いますか？", USE_COLOR, currency, option.ItemNum,
                     option.ConsumeType == ConsumeType::COIN ? "ガチャ" : "スカウト", option.CardNum);
}

std::string BonusNotice(const ScoutData& scout, const GachaInfo& option) {
  const DB::Item* bonus = TableManager<DB::Item>::Get(option.BonusID);
  const DateTime expiry = bonus ? bonus->expire_day : scout.EndTime;
  std::string notice =
      fmt::format("※このスカウトでは、<color={}>ヴェルクィンの羽(青)×{}</color>が\n　おまけとして獲得できます",
                  USE_COLOR, option.BonusNum);
  if (expiry)
    notice += fmt::format(
        "\n※このスカウトで獲得できる<color={}>ヴェルクィンの羽(青)</color>の\n　有効期限は<color={}>{}</color>までです",
        USE_COLOR, NOT_COLOR, expiry.Format("yyyy/MM/dd HH:mm"));
  return notice;
}

ItemType KindOfPrice(ConsumeType type) {
  switch (type) {
    case ConsumeType::DIAMOND:
    case ConsumeType::DIAMOND_FREE: return ItemType::DIA;
    case ConsumeType::COIN:
    case ConsumeType::TICKET: return ItemType::ITEM;
    default: return ItemType::NONE;
  }
}
}  // namespace

void CoinGachaPopupUI::Initialize(Shared<ScoutData> scout, Shared<GachaInfo> option) {
  Remember(scout, option);
  ItemNameText->text = getItemName(*option);
  DetailText->text = Question(*option, ItemNameText->text);
  AssetBundleManager::GetItemTextureForID(KindOfPrice(option->ConsumeType), option->FirstItemID(),
                                          Utility::Const::Size::S, ItemImage);
  CostNumText->text = std::to_string(option->ItemNum);
  const int held = option->Held();
  HoldNumText->text = option->CanGacha() ? ChangeText(held, held - option->ItemNum) : std::to_string(held);
}

std::string CoinGachaPopupUI::getItemName(const GachaInfo& option) const {
  if (option.ConsumeType == ConsumeType::DIAMOND) return "有償ダイヤ";
  if (option.ConsumeType == ConsumeType::DIAMOND_FREE) return "ダイヤ";
  const DB::Item* item = TableManager<DB::Item>::Get(option.FirstItemID());
  return item ? item->name : "";
}

std::string CoinGachaPopupUI::getItemImagePath() const {
  return scoutData && scoutData->IsCoin() ? "Images/Items/S/ItemS00012" : "Images/Items/S/ItemS00001";
}

void CoinGachaPopupUI::OnScoutBtnClicked() { Draw(); }

void CoinGachaPopupUI::OnCancelBtnClicked() {
  ReleaseBackKey();
  Close();
}

void ScoutCheckPopupUI::Initialize(Shared<ScoutData> scout, Shared<GachaInfo> option) {
  CoinGachaPopupUI::Initialize(scout, option);
  WarningText->text = BonusNotice(*scout, *option);
}

void ScoutCheckErrorPopupUI::Initialize(Shared<ScoutData> scout, Shared<GachaInfo> option) {
  CoinGachaPopupUI::Initialize(scout, option);
  WarningText->text = BonusNotice(*scout, *option);
}

void ScoutCheckErrorPopupUI::OnShopBtnClicked() {
  if (!CanCancelBtn) return;
  Scenes::loaded.Add({HeaderController::instance(), &HeaderController::ShopPage});
  GoToShop(MenuInfo::Shop::Diamond);
  OnCancelBtnClicked();
}
