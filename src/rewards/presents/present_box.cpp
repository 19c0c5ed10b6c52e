#include "rewards/presents/present_box.h"

#include <fmt/format.h>

#include "app/task_manager.h"
#include "net/own_rows.h"
#include "net/records/player.h"
#include "park/room/room_panel.h"
#include "rewards/presents/present_box_sort_filter.h"
#include "rewards/receive_prize_util.h"
#include "rewards/reward_view.h"
#include "ui/infinite_scroll.h"
#include "ui/pop_up_manager.h"
#include "ui/ui_common_utility.h"

REGISTER(PresentBox, Component, ChangeTab, ReceiveAllPresent)

namespace {
constexpr float DELAY_SECOND = .2f;  // until the rows follow the window
}

void PresentBox::Open() { TaskManager::StartCoroutine(OnClickPresentBox()); }

Task PresentBox::OnClickPresentBox() {
  Answer<> fetched;
  co_await APIManager::Get("present_box/get", fetched);
  if (!fetched.Given() || Find<PresentBox>()) co_return;  // a second tap finds it open
  Ref<PopUpBase> level = PopUpManager::instance()->popUpBase[PopUpManager::CurentIndex()];
  Ref<PresentBox> box = level->OpenToResources(kTemplate, {}, {})->Get<PresentBox>();
  box->ChangeTab(int(BoxType::Receive));
  RewardView::ShowListAfter(DELAY_SECOND, box->baseItemController);
}

void PresentBox::ChangeTab(int tab) {
  boxType = BoxType(tab);
  Set();
}

void PresentBox::Set() {
  const bool waiting = boxType == BoxType::Receive;
  UICommonUtility::ShowHideButton(receiveTabButton, waiting);
  receiveTabList->SetActive(waiting);
  UICommonUtility::ShowHideButton(historyTabButton, !waiting);
  historyTabList->SetActive(!waiting);

  sortFilter->Initialized({this, &PresentBox::Set});
  sortRefineOnText->SetActive(!sortFilter->IsDefaultSortKey());
  presentBox = sortFilter->GetData();
  std::erase_if(presentBox, [this](auto* present) { return BoxType(present->status) != boxType; });

  const bool nothing = !OwnRow<DB::UserPresentBox>([this](auto& row) { return BoxType(row.status) == boxType; });
  noPresent->SetActive(nothing);
  noHistory->SetActive(nothing);
  noMatch->SetActive(presentBox.empty() && !nothing);
  allReceiveOnButton->SetActive(!presentBox.empty());
  allReceiveOffButton->SetActive(presentBox.empty());
  listNumText->text = fmt::format("{}/{}", presentBox.size(), Utility::ItemManager::MAX_RECEIVE_DATA);
  RewardView::FillList(baseItemController, int(presentBox.size()));
}

void PresentBox::ReceivePresent(const DB::UserPresentBox& present) {
  StartTask(Receive("present_box/recieve", {{"id", present.id}}));
}

void PresentBox::ReceiveAllPresent() {
  if (!presentBox.empty()) StartTask(Receive("present_box/recieve_all", {{"type_csv", sortFilter->GetSortType()}}));
}

Task PresentBox::Receive(std::string path, APIManager::Params params) {
  if (receiving_) co_return;
  receiving_ = true;
  Finally done([this] { receiving_ = false; });
  if (!co_await ReceivePrizeUtil::Request(ReceivesResultSinglePopup::Type::PRESENT_BOX, path, params)) co_return;
  Set();
  UpdateBadge();
}

void PresentBox::UpdateBadge() {
  if (Ref<RoomPanel> room = Find<RoomPanel>(WithHidden)) room->InitializeUI();
}
