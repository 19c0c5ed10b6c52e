#include "events/area/levels/event_area_lv_popups.h"

#include <fmt/format.h>
#include <algorithm>

#include "app/texts.h"
#include "assets/asset_bundle_manager.h"
#include "events/area/attractions/event_attraction_view.h"
#include "events/area/event_area_rules.h"
#include "events/area/levels/event_area_lv_list.h"
#include "net/records/events.h"
#include "ui/resources_ui_sprite_utility.h"

REGISTER(EventArea::EventAreaLvListPopup, EventArea::AttractionHeadedPopup, OnChangeButton)
REGISTER(EventArea::EventAreaLvOpenConfirmationPopup, Component, OnOkButton)

namespace EventArea {
namespace {
using Utility::Const::ItemType;

constexpr int kLayoutFrames = 10;
constexpr const char* kShortColour = "@red";

bool IsItem(const LevelOpenItemRecord& cost) { return ItemType(cost.type) == ItemType::ITEM; }

bool IsCovered(const LevelOpenItemRecord& cost) { return IsItem(cost) && HeldAmount(cost.item_id) >= cost.amount; }
}  // namespace

// ---- the list -------------------------------------------------------------------------------------------------------
void EventAreaLvListPopup::Show(Ref<EventAttractionView> view, Callback<void()> updateSetLvCallback) {
  auto showHead = [this, view] {
    ShowHead(*view, ResourcesUiSpriteUtility::LoadEventAreaLevListPopupBase(view->GetAttaractionIndex()));
  };
  showHead();
  lvListScrollView->levelOpened = {this, showHead};
  lvListScrollView->Initialize(view, updateSetLvCallback);
  StartTask(ResetScroll());
}

Task EventAreaLvListPopup::ResetScroll() {
  for (int frame = 0; frame < kLayoutFrames; ++frame) {
    co_await NextFrame();
    lvListScrollView->ResetScroll();
  }
}

void EventAreaLvListPopup::OnChangeButton() { lvListScrollView->OnChangeButton(); }

// ---- the question ---------------------------------------------------------------------------------------------------
void EventAreaLvOpenConfirmationPopup::Show(int lv, Ref<EventAttractionView> view,
                                            const std::vector<LevelOpenItemRecord>& costs, Callback<void()> opened) {
  updatelvOpenCallback = opened;
  const std::string colour = UiColorUtility::GetEventAreaAttractionNameColorCode(view->GetAttaractionIndex());
  const std::string name = fmt::format("<color={}>{}</color>", colour, view->GetEventAtraction()->name);
  std::string message = ReplaceAll(detailString, "#ATTRACTION_NAME#", name);
  message = ReplaceAll(message, "#ATTRACTION_LV#", fmt::format("Lv.{}", lv));
  detailText->text = ReplaceAll(message, "\\n", "\n");

  for (std::size_t i = 0; i < itemRawImages.size(); ++i) {
    itemRawImages[i]->GetObject().Parent()->SetActive(i < costs.size());
    if (i < costs.size()) SetData(costs[i], int(i));
  }
  const bool covered = std::ranges::all_of(costs, IsCovered);
  okOnButton->SetActive(covered);
  okOffButton->SetActive(!covered);
  okButton->interactable = covered;
}

bool EventAreaLvOpenConfirmationPopup::SetData(const LevelOpenItemRecord& cost, int index) {
  const Ref<Image> icon = itemRawImages.at(std::size_t(index));
  const Ref<Text> number = itemNumTexts.at(std::size_t(index));
  icon->colour = "#fff";
  AssetBundleManager::GetItemTextureForID(ItemType(cost.type), cost.item_id, Utility::Const::Size::S, icon);
  number->text =
      IsItem(cost) ? fmt::format("{}/{}", HeldAmount(cost.item_id), cost.amount) : fmt::format("×{}", cost.amount);
  number->colour = IsCovered(cost) ? textDefaultColor : Colour(kShortColour);
  return IsCovered(cost);
}

bool EventAreaLvOpenConfirmationPopup::IsCanLvOpen(const std::vector<LevelOpenItemRecord>& costs) {
  for (std::size_t i = 0; i < costs.size() && i < itemRawImages.size(); ++i)
    if (IsItem(costs[i]) && !IsCovered(costs[i])) itemRawImages[i]->colour = kShortColour;
  return std::ranges::all_of(costs, IsCovered);
}

// Its level closes it, for the button is named "OkBtn".
void EventAreaLvOpenConfirmationPopup::OnOkButton() { std::exchange(updatelvOpenCallback, {})(); }
}  // namespace EventArea
