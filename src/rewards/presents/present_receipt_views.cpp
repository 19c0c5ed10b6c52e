#include "rewards/presents/present_receipt_views.h"

#include "app/common_utility.h"
#include "assets/asset_bundle_manager.h"
#include "net/records/player.h"
#include "rewards/presents/present_box.h"
#include "rewards/reward_view.h"
#include "ui/pop_up_manager.h"

REGISTER(PresentReceiptView, Component, OnCloseBtnClicked)
REGISTER(ReceiveManyPresentsUI, PresentReceiptView)
REGISTER(ReceiveOnePresentUI, PresentReceiptView)

namespace {
Utility::BaseItemData ThingOf(const DB::UserPresentBox& present) {
  const auto type = Utility::Const::ItemType(present.present_type);
  return Utility::ItemManager::GetItem(type, present.present_id, present.present_amount)
      .value_or(Utility::BaseItemData());
}
}  // namespace

void PresentReceiptView::OnCloseBtnClicked() {
  Ref<PopUpBase> level = GetObject().GetAbove<PopUpBase>();
  level->ReleaseBackKey();
  PopUpManager::SubPopCount();
  GetObject().SetActive(false);
  level->OpenToResources(PresentBox::kTemplate, {}, {})->Get<PresentBox>()->Set();
}

void ReceiveManyPresentsUI::SetData(const std::vector<DB::UserPresentBox*>& presents) {
  PresentTextRootGo->GetAbove<ScrollView>()->SetPosition({0, 1});
  CommonUtility::DestroyAllChilds(PresentTextRootGo);
  GetObject().SetActive(true);
  for (auto* present : presents)
    Copy(PresentTextGo, PresentTextRootGo)->Get<Text>()->text = RewardView::NameAndNum(ThingOf(*present));
}

void ReceiveOnePresentUI::SetData(const DB::UserPresentBox& present) {
  const auto thing = ThingOf(present);
  const bool received = PresentBox::BoxType(present.status) == PresentBox::BoxType::History;
  GetObject().SetActive(true);
  PresentText->text = RewardView::NameAndNum(thing);
  AssetBundleManager::GetItemSTexture(thing.BundleID, ItemImage);
  DetailGo->SetActive(received);
  ErrorGo->SetActive(!received);
}
