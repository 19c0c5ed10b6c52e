#include "park/area/popups/reduce_time_attraction_popup.h"

#include <fmt/format.h>

#include "app/task_manager.h"
#include "assets/asset_bundle_manager.h"
#include "net/api_manager.h"
#include "net/item_manager.h"
#include "park/area/common_area_scene.h"
#include "rewards/results/receives_result_list_popups.h"
#include "ui/infinite_scroll.h"
#include "ui/pop_up_manager.h"

REGISTER(Common::ReduceTimeAttractionPopup, Common::DiamondPopup)
REGISTER(Common::ReceivePopup, Common::BasePopup)

namespace Common {
TaskOf<std::optional<API::StockResult>> ReceiveStock(int timeAttractionId, StockRequest type) {
  Answer<std::optional<API::StockResult>> reply;
  co_await APIManager::Get<API::StockResult>("time_attraction/recieve", reply, {},
                                             {{"time_attraction_id", timeAttractionId}, {"type", type}});
  if (!reply.Given()) co_return std::nullopt;
  co_return (co_await reply).value_or(API::StockResult());
}

void ReduceTimeAttractionPopup::Show(Ref<CommonAreaScene> area) {
  scene = area;
  detail->text =
      fmt::format("ダイヤを<color=#00a0e9>{}個</color>消費して\nストックを最大まで溜めますか？", NEED_DIAMOND);
  AssetBundleManager::GetItemSTexture(Utility::ItemManager::DiamondID, itemImg);
  const bool enough = ShowPrice(NEED_DIAMOND);
  shortOnButton->GetObject().SetActive(enough);
  shortOffButton->SetActive(!enough);
  shortOnButton->clicked.Set({this, &ReduceTimeAttractionPopup::OnClickShortButton});
  remainingCount->text = std::to_string(scene->CurrentTimeAttraction().GetStockLimitNum());
  BasePopup::Show();
}

void ReduceTimeAttractionPopup::OnClickShortButton() { TaskManager::StartCoroutine(Fill()); }

Task ReduceTimeAttractionPopup::Fill() {
  shortOnButton->clicked.Clear();
  scene->AreaInfo().SavePreData();
  const auto result = co_await ReceiveStock(scene->CurrentTimeAttraction().TimeAttractionId, StockRequest::Fill);
  if (!result) {
    shortOnButton->clicked.Set({this, &ReduceTimeAttractionPopup::OnClickShortButton});
    co_return;
  }
  Log::Debug(std::to_string(result->recieved_time_attraction_stock_item_id_arr.size()));
  scene->Refresh();
  PopUpManager::ReplacePopUp<ReceivesResultMultipleEventPopup>(PopUpManager::PopUpType::ReceivesResultMultipleEvent)
      ->OpenTimeAttraction(scene, *result);
  Hide();
}

void ReceivePopup::Show(int index, const API::StockResult& result) {
  TimeAttractionInfo& model = CommonAreaScene::Shown()->TimeAttractionInfo().at(std::size_t(index));
  descript->text = model.GetName() + "の\nストックアイテムを受け取りました";
  model.SetStockResult(result);
  BasePopup::Show();
  scrollController->SetMaxCount(int(result.recieved_time_attraction_stock_item_id_arr.size()));
  scrollController->SetScrollSize();
}
}  // namespace Common
