#include "scout/result/scout_result_popup_panel.h"

#include <fmt/format.h>

#include "assets/asset_bundle_manager.h"
#include "net/records/cards.h"
#include "net/table_manager.h"
#include "scout/result/scout_result_panel.h"
#include "scout/scout_act_info.h"

REGISTER(ScoutResultPopupPanel, PopupUIBase, OpenBonus, OpenCostumeSingle, OpenCostumeMulti)
REGISTER(ScoutResultBonusUI, Component, OnClickClose)
REGISTER(ScoutResultDressNode, IScrollNode)
REGISTER(ScoutResultDressUI, Component, OnClickClose)

using Utility::Const::ItemType;

namespace {
const std::vector<std::int64_t>& Costumes() { return Find<ScoutResultPanel>(WithHidden)->GetCardData(); }

void CloseView(Object& view) {
  view.SetActive(false);
  view.GetAbove<ScoutResultPopupPanel>()->OnCloseBtnClicked();
}
}  // namespace

void ScoutResultPopupPanel::OpenBonus() {
  isOpen = true;
  Bonus->Get<ScoutResultBonusUI>()->Show();
  Show();
}

void ScoutResultPopupPanel::OpenCostumeSingle() { OpenCostumes(CostumeSingle); }

void ScoutResultPopupPanel::OpenCostumeMulti() { OpenCostumes(CostumeMulti); }

void ScoutResultPopupPanel::OpenCostumes(Ref<Object> view) {
  isOpen = true;
  Show();
  view->Get<ScoutResultDressUI>()->Show();
}

void ScoutResultPopupPanel::OnCloseBtnClicked() {
  isOpen = false;
  PlayOut();  // for the blur
  GetObject().SetActive(false);
}

void ScoutResultBonusUI::Show() {
  const ScoutActInfo& draw = ScoutActInfo::Current();
  const GachaInfo& option = *draw.GachaInfo;
  const auto bonus = Utility::ItemManager::GetItem(ItemType(option.BonusType), option.BonusID);
  detail->text = fmt::format("{} X{}", bonus ? bonus->Name : "", option.BonusNum);
  remainingTime->text = fmt::format("有効期限は<color={}>{}</color>まで", Utility::Const::NOT_COLOR,
                                    draw.ScoutData->EndTime.Format("yyyy/MM/dd HH:mm:ss"));
  AssetBundleManager::GetItemTextureForID(ItemType::ITEM, option.BonusID, Utility::Const::Size::S, itemIcon);
  GetObject().SetActive(true);
}

void ScoutResultBonusUI::OnClickClose() { CloseView(GetObject()); }

void ScoutResultDressNode::UpdateItem(int index) {
  const DB::Dress* dress = TableManager<DB::Dress>::Get(Costumes().at(index));
  const DB::Unit* hero = dress ? TableManager<DB::Unit>::Get(dress->hero_id) : nullptr;
  if (!hero) return;
  name->text = fmt::format("{} {}", hero->name_l, hero->name_f);
  dressName->text = dress->name;
  for (const Scout::Prize& prize : ScoutActInfo::Current().Result)
    if (const DB::Card* card = Scout::CardOf(prize); card && card->dress_id == dress->id)
      nickName->text = card->name.starts_with("【") ? card->name : fmt::format("【{}】", card->name);
  AssetBundleManager::GetDressSTexture(dress->image_id, itemIcon);
}

void ScoutResultDressUI::Show() {
  GetObject().SetActive(true);
  if (single && Costumes().size() == 1) {
    single->UpdateItem(0);
  } else if (scrollController) {
    scrollController->SetMaxCount(int(Costumes().size()));
    scrollController->SetScrollSize();
  }
}

void ScoutResultDressUI::OnClickClose() { CloseView(GetObject()); }
