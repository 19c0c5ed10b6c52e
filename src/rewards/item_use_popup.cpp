#include "rewards/item_use_popup.h"

#include <fmt/format.h>

#include "app/unity_android.h"
#include "assets/asset_bundle_manager.h"
#include "assets/audio_manager.h"
#include "net/client_api.h"
#include "net/find_rows.h"
#include "net/own_rows.h"
#include "net/records/items.h"
#include "net/records/park.h"
#include "net/records/player.h"
#include "park/area/common_area_scene.h"
#include "rewards/items/park_tickets.h"
#include "rewards/reward_view.h"
#include "ui/change_text.h"
#include "ui/pop_up_manager.h"

REGISTER(PopUp::ItemUsePopup, Component, OnClickUse, OnClickClose)
REGISTER(ConfirmationBoost, Component, ClickOkBtn, ClickCloseBtn)
REGISTER(ItemUseResultPopup, Component)

using PopUpType = PopUpManager::PopUpType;

namespace {
constexpr int kCostNum = 1;
constexpr int kWorkRunning = 1;  // DB::UserWork::status

bool HasImportantGuest(int area) {
  return OwnRow<DB::UserWork>([area](auto& own) {
    const auto* work = TableManager<DB::Work>::Get(own.work_id);
    return own.status == kWorkRunning && work && work->area_id == area && work->kind == ParkTickets::kImportantWork;
  });
}

// What a boost of the area's main attraction gives at its present level; null when that is unknown.
const DB::AttractionBoostItemTable* BoostOf(int area) {
  const auto* own = OwnRow<DB::UserAttraction>([area](auto& row) {
    const auto* attraction = TableManager<DB::Attraction>::Get(row.attraction_id);
    return attraction && attraction->area_id == area;
  });
  if (!own) return nullptr;
  return FindRow<DB::AttractionBoostItemTable>(
      [&](auto& boost) { return boost.area_id == area && boost.level_range_min == own->level; });
}

void RefreshItemList() {
  if (auto list = PopUpManager::GetPopUpParent(0)->GetBelow<ItemListPopUp>()) list->ResetItemList();
}
}  // namespace

namespace PopUp {
void ItemUsePopup::Show(const DB::UserItem& item, UseItemType mode, const std::string& text) {
  Fill(item, mode, kCostNum);
  normalButton->SetActive(mode == UseItemType::Ticket);
  detail->text = mode == UseItemType::Ticket ? TicketQuestion() : mode == UseItemType::BoostTicket ? text : "";
}

void ItemUsePopup::ShowBoostTicket(const DB::UserItem& item, Ref<CommonAreaScene> area,
                                   const AttractionInfo& attraction) {
  scene = area;
  attractionId = attraction.AttractionId;
  Fill(item, UseItemType::BoostTicket, area->AttractionInfo().GetNeedDiaForBoost());
  normalButton->SetActive(true);
  detail->text = fmt::format("チケットを消費して\nアトラクション<color={}>{}</color>を\nブーストしますか？",
                             TeamInfo::GetColorCode(attraction.TeamType), attraction.GetName());
}

void ItemUsePopup::Fill(const DB::UserItem& item, UseItemType mode, int cost) {
  GetObject().SetActive(true);
  isConnect = false;
  type = mode;
  itemId = item.item_id;
  const auto* master = TableManager<DB::Item>::Get(itemId);
  useItemBase = Utility::UseItemPurse::ItemData(master ? *master : DB::Item());

  itemName->text = master ? master->name : "";
  costValue->text = std::to_string(cost);
  holdValue->text = ChangeText(item.amount, item.amount - cost);
  AssetBundleManager::GetItemTextureForID(Utility::Const::ItemType::ITEM, itemId, Utility::Const::Size::S, coutIcon);
  titleObjects[0]->SetActive(mode == UseItemType::Item || mode == UseItemType::Ticket ||
                             mode == UseItemType::EventItem);
  titleObjects[1]->SetActive(mode == UseItemType::BoostTicket);
  UnityAndroid::StackEscapeCallback({this, &ItemUsePopup::OnClickClose});
}

std::string ItemUsePopup::TicketQuestion() const {
  if (ParkTickets::BringsRequests(itemName->text)) return "以下のアイテムを使用して\nおねがいの発生数を増やしますか？";
  const bool noon = Utility::ClientAPI::GetTimeStatus() == Utility::Const::TimeStatus::NOON;
  return fmt::format("下記アイテムを使用して\n遊園地の時間帯を<color=#00a0e9>{}</color>に変更しますか？",
                     noon ? "夜" : "昼");
}

// Closing takes the entry away by itself; being replaced by the result does not.
void ItemUsePopup::OnDisable() { UnityAndroid::ReleaseEscapeCallback({this, &ItemUsePopup::OnClickClose}); }

void ItemUsePopup::OnClickClose() { GetObject().GetAbove<PopUpBase>()->ClosePopUp(); }

void ItemUsePopup::OnClickUse() {
  if (isConnect) return;
  if (type == UseItemType::Ticket)
    StartTask(UseTicket());
  else if (type == UseItemType::BoostTicket && CheckAreaBoost())
    ConfirmBoost();
  else if (type == UseItemType::BoostTicket)
    StartTask(Boost());
}

Task ItemUsePopup::UseTicket() {
  isConnect = true;
  Answer<> used;
  co_await APIManager::Get("item/use", used, {}, {{"item_id", itemId}, {"amount", kCostNum}});
  isConnect = false;
  if (used.Given()) APIComplete();
}

void ItemUsePopup::APIComplete() {
  GetObject().SetActive(false);
  const bool withList = useItemBase->GetResultType() == UseItemBase::ResultType::CUSTOM01;
  const PopUpType result = withList ? PopUpType::ItemUseResult02 : PopUpType::ItemUseResult01;
  PopUpManager::OpenPopUp<ItemUseResultPopup>(result, {anyone, [] { RefreshItemList(); }})->Show(*useItemBase);
}

bool ItemUsePopup::CheckAreaBoost() const {
  if (!HasImportantGuest(scene->AreaPk())) return false;
  const auto* boost = BoostOf(scene->AreaPk());
  const AreaInfo& area = scene->AreaInfo();
  return boost && area.IsNextLevelOpen() && boost->area_exp >= area.GetNextAreaExp();
}

void ItemUsePopup::ConfirmBoost() {
  const Callback<void()> closeAll{anyone, [] { PopUpManager::CloseAllPopUp(); }};
  auto question = PopUpManager::OpenPopUp<ConfirmationBoost>(PopUpType::ConfirmationBoost, closeAll);
  question->Initialize({this, &ItemUsePopup::OnBoostConfirmed}, closeAll);
}

void ItemUsePopup::OnBoostConfirmed() {
  if (!isConnect) StartTask(Boost());
}

Task ItemUsePopup::Boost() {
  isConnect = true;
  PlayBoostVoice();
  Answer<> started;
  co_await APIManager::Get("attraction/boost_start", started, {}, {{"attraction_id", attractionId}});
  isConnect = started.Given();
  if (!started.Given()) co_return;
  scene->StartTask(scene->UpdateAttractionInfo());  // on the area, which outlives this popup
  PopUpManager::CloseAllPopUp();
}

void ItemUsePopup::PlayBoostVoice() {
  const auto units = scene->GetAreaUnitList();
  if (units.empty()) return;
  const std::string hero = units[Random::LookInt(0, int(units.size()))].SpineID.substr(0, 3);
  AudioManager::Play("VO_Hero_" + hero, "VO_HERO_012", false);
}
}  // namespace PopUp

void ConfirmationBoost::Initialize(Callback<void()> ok, Callback<void()> close) {
  okAct = ok;
  closeAct = close;
  PopUpManager::SetOutBtnAction({this, &ConfirmationBoost::ClickCloseBtn});
}

void ConfirmationBoost::ClickOkBtn() { okAct(); }

void ConfirmationBoost::ClickCloseBtn() { closeAct(); }

void ItemUseResultPopup::Show(const UseItemBase& item) {
  GetObject().SetActive(true);
  detail->text = item.GetResultText(0);
  if (item.GetResultType() == UseItemBase::ResultType::CUSTOM01) detailList->text = item.GetResultText(1);
}
