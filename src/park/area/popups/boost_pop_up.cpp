#include "park/area/popups/boost_pop_up.h"

#include <fmt/format.h>
#include <algorithm>

#include "app/task_manager.h"
#include "assets/asset_bundle_manager.h"
#include "net/item_manager.h"
#include "net/own_rows.h"
#include "park/area/area_look.h"
#include "park/area/common_area_scene.h"
#include "park/area/popups/boost_result_popup.h"
#include "rewards/item_use_popup.h"
#include "ui/pop_up_manager.h"
#include "ui/ui_common_utility.h"

REGISTER(Common::BoostPopUp, Common::DiamondPopup)

namespace Common {
namespace ItemManager = Utility::ItemManager;
using PopUpType = PopUpManager::PopUpType;
using Utility::Const::ItemType;

static constexpr float kSecondsPerDiamond = 20;

void BoostPopUp::Offer(Ref<CommonAreaScene> area) {
  const AttractionInfo& model = area->AttractionInfo();
  if (model.GetState() == MainAttractionState::Boost)
    PopUpManager::ReplacePopUp<BoostPopUp>(PopUpType::ReduceBoost)->Show(area);
  if (model.GetState() != MainAttractionState::Default) return;
  if (const auto* tickets = OwnRow<DB::UserItem>([](auto& row) { return row.item_id == ItemManager::TicketID; }))
    PopUpManager::ReplacePopUp<PopUp::ItemUsePopup>(PopUpType::ItemUse)->ShowBoostTicket(*tickets, area, model);
}

int BoostPopUp::CostOf(TimeSpan remaining) {
  return int(std::max(0.f, float(remaining.TotalSeconds())) / kSecondsPerDiamond) + 1;
}

void BoostPopUp::Show(Ref<CommonAreaScene> area, Ref<CommonAreaActEffect>) {
  scene = area;
  isClose = false;
  isTutorial = false;
  Ask(false);
  boostButton->clicked.Set({this, &BoostPopUp::OnClickBoostButton});
  OnUpdate();
}

void BoostPopUp::Ask(bool withTicket) {
  boostButton = Child("OkBtn")->GetBelow<Button>(WithHidden);  // anew: the tutorial replaces it
  boostButton->clicked.Clear();

  const AttractionInfo& model = scene->AttractionInfo();
  const std::string name = AreaLook::Coloured(TeamInfo::GetColorCode(model.TeamType), model.GetName());
  detail->text = fmt::format("ダイヤを消費して\nアトラクション{}の\nブーストを短縮しますか？", name);
  boostDetail->text = fmt::format("チケットを消費して\nアトラクション{}を\nブーストしますか？", name);
  detail->GetObject().SetActive(!withTicket);
  boostDetail->GetObject().SetActive(withTicket);
  titleText->text = withTicket ? "ブースト確認" : "時間短縮確認";
  boostAttention->SetActive(!withTicket);
  remaingTime->GetObject().Parent()->SetActive(!withTicket);

  const ItemType type = withTicket ? ItemType::ITEM : ItemType::DIA;
  const int id = withTicket ? ItemManager::TicketID : ItemManager::DiamondID;
  itemText->text = ItemManager::GetItem(type, id).value_or(Utility::BaseItemData()).Name;
  AssetBundleManager::GetItemTextureForID(type, id, Utility::Const::Size::S, itemImg);
}

void BoostPopUp::ShowTime(TimeSpan remaining) {
  remaingTime->text = UICommonUtility::GetRemainingTimeString(remaining);
}

void BoostPopUp::OnUpdate() {
  if (!scene || isTutorial) return;
  const TimeSpan remaining = std::max(TimeSpan{}, scene->AttractionInfo().GetBoostRemainingTime());
  const bool over = remaining == TimeSpan{};
  ShowTime(remaining);
  boostButton->GetObject().SetActive(ShowPrice(CostOf(remaining)) && !over);
  if (over && !std::exchange(isClose, true)) PopUpManager::CloseAllPopUp();
}

void BoostPopUp::OnClickBoostButton() { TaskManager::StartCoroutine(Shorten()); }

Task BoostPopUp::Shorten() {
  boostButton->clicked.Clear();
  isClose = true;
  scene->AreaInfo().SavePreData();
  Answer<std::optional<API::BoostResult>> reply;
  co_await APIManager::Get<API::BoostResult>("attraction/boost_end", reply, {},
                                             {{"attraction_id", scene->AttractionInfo().AttractionId}});
  if (reply.Given()) {
    BoostResultPopup::Present(co_await reply, scene);
    co_return;
  }
  isClose = false;
  boostButton->clicked.Set({this, &BoostPopUp::OnClickBoostButton});
}

void BoostPopUp::TutorialShow(Ref<CommonAreaScene>, Ref<CommonAreaActEffect>, int state) {
  scene = CommonAreaScene::Shown();
  isTutorial = true;
  Ask(state == kWithTicket);
  boostButton->GetObject().SetActive(true);
  ShowTime(TimeSpan::OfSeconds(60));
  // The lessons cost nothing: the guide has brought the ticket, and pays the diamonds.
  if (state == kWithTicket)
    ShowPrice(1, ItemManager::GetNum(ItemType::ITEM, ItemManager::TicketID) + 1);
  else
    ShowPrice(0);
}

void BoostPopUp::TutorialOnClickBoostButton(int state) {
  if (state == kWithTicket) PopUpManager::ClosePopUp(0);
  if (state != kWithDiamonds) return;
  PopUpManager::ReplacePopUp<BoostResultPopup>(PopUpType::BoostResult)->TutorialShow(scene, scene->effect);
  PopUpManager::RemoveOutSideButton();
}
}  // namespace Common
