#include "events/area/attractions/event_area_attraction_info_popup.h"

#include <fmt/format.h>

#include "events/area/attractions/event_attraction_view.h"
#include "events/area/reward_item_info.h"
#include "net/records/events.h"
#include "net/records/player.h"
#include "ui/resources_ui_sprite_utility.h"

REGISTER(EventArea::EventAreaAttractionInfoPopup, Component)
REGISTER(EventArea::AttractionHeadedPopup, Component)

namespace EventArea {
void EventAreaAttractionInfoPopup::Show(Ref<EventAttractionView> view, Shared<Picture> baseSprite, Colour textColor) {
  _eventAttractionView = view;
  _attractionImage->picture = view->GetAttractionTexture();
  _nameText->text = view->GetEventAtraction()->name;
  _descriptionText->text = view->GetEventAtraction()->detail;
  _lvText->text = fmt::format("Lv.{}", view->GetUserEventAtraction()->level);
  _baseImage->picture = baseSprite;
  for (const auto& text : {_nameText, _descriptionText, _lvText}) text->colour = textColor;

  const auto rewards = RewardItemInfo::Group(view->GetEventAttractionLevelRewardItems());
  for (std::size_t i = 0; i < rewardItemImages.size(); ++i) {
    rewardItemImages[i]->GetObject().Parent()->SetActive(i < rewards.size());
    if (i < rewards.size()) rewards[i].ShowIcon(rewardItemImages[i]);
  }
  view->ShowFeverOn(_feverTime);
}

void EventAreaAttractionInfoPopup::OnUpdate() {
  if (_eventAttractionView) _eventAttractionView->ShowFeverOn(_feverTime);
}

void AttractionHeadedPopup::ShowHead(const EventAttractionView& view, Shared<Picture> nameBase) {
  attractionNameBaseImage->picture = nameBase;
  attractionRawImage->picture = view.GetAttractionTexture();
  lineImage->colour = UiColorUtility::GetEventAreaAttractionLineColor(view.GetAttaractionIndex());
  attractionNameText->colour = UiColorUtility::GetEventAreaAttractionNameColor(view.GetAttaractionIndex());
  attractionNameText->text =
      fmt::format("{}　Lv.{}", view.GetEventAtraction()->name, view.GetUserEventAtraction()->level);
}
}  // namespace EventArea
