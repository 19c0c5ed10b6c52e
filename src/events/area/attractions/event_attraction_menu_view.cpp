#include "events/area/attractions/event_attraction_menu_view.h"

#include <fmt/format.h>
#include <algorithm>

#include "events/area/attractions/event_area_attraction_info_popup.h"
#include "events/area/attractions/event_attraction_view.h"
#include "events/area/charge/event_area_charge_select_controller.h"
#include "events/area/levels/event_area_lv_popups.h"
#include "net/records/events.h"
#include "net/records/player.h"
#include "ui/pop_up_manager.h"

REGISTER(EventArea::EventAttractionMenuView, Component)

namespace EventArea {
using PopUpType = PopUpManager::PopUpType;

static constexpr float kFadeSeconds = .12f;

void EventAttractionMenuView::Initialize() {
  infoButton->clicked.Set({this, &EventAttractionMenuView::OnInfoButton});
  chargeButton->clicked.Set({this, &EventAttractionMenuView::OnChargButton});
  lvSettingButton->clicked.Set({this, &EventAttractionMenuView::OnLvSettingButton});
  SetActive(false);
}

void EventAttractionMenuView::Show(Ref<EventAttractionView> view) {
  eventAttractionView = view;
  const auto index = std::size_t(view->GetAttaractionIndex());
  titleLabeImage->picture = labelBaseSprites[index];
  titleText->colour = textColors[index];
  lvText->colour = textColors[index];
  titleText->text = view->GetEventAtraction()->name;
  UpDateLv();
  view->ShowFeverOn(FeverTime);
  GetObject().GetOrAdd<Group>()->interactive = true;
  SetActive(true);
  animator->Play("In", 0, 0);
}

void EventAttractionMenuView::Hide() {
  if (eventAttractionView) eventAttractionView->SelectCancel();
  GetObject().GetOrAdd<Group>()->interactive = false;
  animator->Play("Out", 0, 0);
}

bool EventAttractionMenuView::IsEndAnimation() const { return animator->State().time >= 1; }

void EventAttractionMenuView::SetActive(bool isActive) { GetObject().SetActive(isActive); }

void EventAttractionMenuView::OnUpdate() {
  // The panel of a charge takes the menu's place.
  const bool covered = chargeSelectController->GetObject().Active();
  const float step = Clock::unscaledDelta / kFadeSeconds;
  float& opacity = Get<Group>()->opacity;
  opacity = std::clamp(opacity + (covered ? -step : step), 0.f, 1.f);
  if (eventAttractionView) eventAttractionView->ShowFeverOn(FeverTime);
}

void EventAttractionMenuView::UpDateLv() {
  if (eventAttractionView) lvText->text = fmt::format("Lv.{}", eventAttractionView->GetUserEventAtraction()->level);
}

void EventAttractionMenuView::UpdateSetLvCallback() { UpDateLv(); }

void EventAttractionMenuView::OnInfoButton() {
  const auto index = std::size_t(eventAttractionView->GetAttaractionIndex());
  PopUpManager::OpenPopUp<EventAreaAttractionInfoPopup>(PopUpType::EventAreaAttractionInfo)
      ->Show(eventAttractionView, infoBaseSprites[index], textColors[index]);
}

void EventAttractionMenuView::OnChargButton() {
  chargeSelectController->Initialize(eventAttractionView);
  chargeSelectController->Show();
}

void EventAttractionMenuView::OnLvSettingButton() {
  PopUpManager::OpenPopUp<EventAreaLvListPopup>(PopUpType::EventAreaLvList)
      ->Show(eventAttractionView, {this, &EventAttractionMenuView::UpdateSetLvCallback});
}
}  // namespace EventArea
