#include "rewards/results/costume_receipts.h"

#include "app/common_utility.h"
#include "app/team_info.h"
#include "assets/asset_bundle_manager.h"
#include "net/records/cards.h"
#include "net/table_manager.h"
#include "rewards/reward_view.h"
#include "ui/popup_ui_base.h"

REGISTER(ReceiveCostumeMultiplePopup, IItemInfoList)
REGISTER(ReceiveCostumeUI, Component)
REGISTER(ReceiveCostumeMultipleUI, Component, OnCloseBtnClicked)

void ReceiveCostumeMultiplePopup::Set(std::vector<Utility::BaseItemData> costumes, bool isDiscardMode) {
  itemList = std::move(costumes);
  titleStatusNormal->SetActive(!isDiscardMode);
  titleStatusCancel->SetActive(isDiscardMode);
  detailText->text = isDiscardMode ? "以下の衣装は重複したため破棄されました" : "以下の衣装を受け取りました";
  detailText->colour = isDiscardMode ? Colour{1, 0, 0} : Colour{14 / 255.f, 40 / 255.f, 77 / 255.f};
  RewardView::FillList(layout, int(itemList.size()));
  RewardView::ShowListAfter(.25f, layout);
}

void ReceiveCostumeUI::Initialize(std::int64_t dressId) {
  const auto* dress = TableManager<DB::Dress>::Get(dressId);
  GetObject().SetActive(dress != nullptr);
  if (!dress) return Log::Error("no dress " + std::to_string(dressId));
  costumeText->text = dress->name + RewardView::Times(1);
  heroNameText->text = TeamInfo::GetHeroName(dress->hero_id);
  nickNameText->text = TeamInfo::GetHeroNickName(dress->hero_id);
  AssetBundleManager::GetDressSTexture(dress->image_id, costumeRawImage);
}

void ReceiveCostumeMultipleUI::Initialize(const std::vector<std::int64_t>& dressIdList) {
  GetObject().GetAbove<PopupUIBase>()->Show();
  GetObject().SetActive(true);
  Ref<Object> rows = ScrollRect_->content->GetObject();
  CommonUtility::DestroyAllChilds(rows);
  for (std::int64_t id : dressIdList) Copy(TemplateGo, rows, Keep::Nothing)->Get<ReceiveCostumeUI>()->Initialize(id);
}

void ReceiveCostumeMultipleUI::OnCloseBtnClicked() {
  GetObject().GetAbove<PopupUIBase>()->OnCloseBtnClicked();
  GetObject().SetActive(false);
}
