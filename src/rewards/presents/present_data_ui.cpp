#include "cards/widgets/common_card_s.h"
#include "net/records/player.h"
#include "rewards/presents/present_box.h"
#include "rewards/presents/present_data_manager.h"
#include "rewards/reward_view.h"
#include "ui/infinite_scroll.h"
#include "ui/ui_common_utility.h"

// A row of the present box: what it is, who has sent it, and how long it waits or when it was taken.
class PresentDataUI : public IScrollNode {
 public:
  FIELDS(ItemImage, CommonCardSGO, DescriptText, ItemNumText, numText, RemainDayText, RemainTimeText, AcquireTimeText,
         ReceiveOnBtnGo, storageObject, receveDate, receveDatteObject, presentBoxParent)
  void UpdateItem(int index) override;

  void OnReceiveBtnClicked() { presentBoxParent->ReceivePresent(*presentData); }

 private:
  Ref<Image> ItemImage;
  Ref<CommonCardS> CommonCardSGO;
  Ref<Text> DescriptText, ItemNumText, numText;
  Ref<Text> RemainDayText, RemainTimeText, AcquireTimeText;
  Ref<Object> ReceiveOnBtnGo, storageObject;  // while it waits
  Ref<Text> receveDate;
  Ref<Object> receveDatteObject;  // afterwards
  Ref<PresentBox> presentBoxParent;
  const DB::UserPresentBox* presentData = nullptr;
};

REGISTER(PresentDataUI, IScrollNode, OnReceiveBtnClicked)

void PresentDataUI::UpdateItem(int index) {
  using Utility::Const::ItemType;
  constexpr const char* kDate = "yyyy/MM/dd H:mm";
  presentData = presentBoxParent->presentBox.at(index);
  const auto thing = Utility::ItemManager::GetItem(ItemType(presentData->present_type), presentData->present_id)
                         .value_or(Utility::BaseItemData());
  RewardView::ShowThing(thing, ItemImage, CommonCardSGO);
  DescriptText->text = presentData->detail;
  numText->text = RewardView::Times(presentData->present_amount);
  numText->GetObject().SetActive(thing.Type != ItemType::CARD);
  ItemNumText->text = RewardView::RichName(thing) + numText->text;

  const bool waiting = presentBoxParent->boxType == PresentBox::BoxType::Receive;
  ReceiveOnBtnGo->SetActive(waiting);
  storageObject->SetActive(waiting);
  receveDatteObject->SetActive(!waiting);
  receveDate->text = presentData->updated_at.Format(kDate);
  AcquireTimeText->text = "獲得日時　" + presentData->created_at.Format(kDate);
  StopTasks();  // the timer of the present that this row showed before
  const TimeSpan left = PresentDataManager::GetLeftTimeToReceive(presentData->created_at);
  UICommonUtility::SetRemainingTime(this, RemainDayText, RemainTimeText, left, {});
}
