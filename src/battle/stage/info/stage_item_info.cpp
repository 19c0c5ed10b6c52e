#include "battle/stage/info/stage_item_info.h"
#include <fmt/format.h>
#include "assets/asset_bundle_manager.h"
#include "battle/stage/info/stage_select_popup_panel.h"
#include "net/item_manager.h"
#include "net/records/quests.h"
#include "net/table_manager.h"

REGISTER(StageItemInfo, Component, OnItemBtnClicked)
REGISTER(StageItemInfoUI, Component, OnCloseBtnClicked)

namespace {
// Puts the prize's icon into the image. A prize that names nothing known is an empty thing.
Utility::BaseItemData ShowThing(const DB::QuestPrize* prize, Ref<Image> icon) {
  const auto thing =
      prize ? Utility::ItemManager::GetItem(Utility::Const::ItemType(prize->type), prize->prize_id) : std::nullopt;
  icon->GetObject().SetActive(thing.has_value());
  if (thing) AssetBundleManager::GetItemTexture(thing->Type, thing->BundleID, Utility::Const::Size::S, icon);
  return thing.value_or(Utility::BaseItemData{});
}
}  // namespace

void StageItemInfo::Initialize(const DB::QuestPrize& questPrize) {
  questPrizeID = questPrize.id;
  ShowThing(&questPrize, ItemImage);
}

void StageItemInfo::OnItemBtnClicked() {
  GetObject().GetAbove<StageSelectPopupPanel>()->OpenStageItemInfoPopup(questPrizeID);
}

void StageItemInfoUI::Initialize(std::int64_t questPrizeID) {
  const Utility::BaseItemData thing = ShowThing(TableManager<DB::QuestPrize>::Get(questPrizeID), ItemImage);
  HoldNumText->text = fmt::format("所持数 {}", thing.Num);
  ItemName->text = thing.Name;
  ItemInfo->text = thing.Detail;
}

void StageItemInfoUI::OnCloseBtnClicked() { GetObject().SetActive(false); }
