#include "events/area/event_area_menu_controller.h"

#include "app/unity_android.h"
#include "assets/audio_manager.h"
#include "events/area/attractions/event_attraction_menu_view.h"
#include "events/exchange/event_ex_change_menu_view.h"

REGISTER(EventArea::EventAreaMenuController, Component, Hide)

namespace EventArea {
void EventAreaMenuController::Initialize() {
  _isHideAnimating = false;
  _eventAttractionMenuView->Initialize();
  _maskButton->clicked.Set({this, &EventAreaMenuController::Hide});
  SetActive(false);
}

void EventAreaMenuController::ShowAttractionMenu(Ref<EventAttractionView> view) {
  _isHideAnimating = false;
  _eventExChangeMenuView->SetActive(false);
  Open();
  _eventAttractionMenuView->Show(view);
}

void EventAreaMenuController::ShowExchangeMenu(const DB::EventExchangeCharacter& character) {
  if (_isHideAnimating) return;
  _eventAttractionMenuView->SetActive(false);
  Open();
  _eventExChangeMenuView->Show(character);
}

void EventAreaMenuController::Open() {
  SetActive(true);
  tapOutside_.WindowOpens();
  const Callback<void()> hide{this, &EventAreaMenuController::Hide};
  UnityAndroid::ReleaseEscapeCallback(hide);  // another menu may have been open
  UnityAndroid::StackEscapeCallback(hide);
  AudioManager::Play("SE_Common", "SE_AreaWindowIn");
}

void EventAreaMenuController::Hide() {
  if (std::exchange(_isHideAnimating, true)) return;
  UnityAndroid::ReleaseEscapeCallback({this, &EventAreaMenuController::Hide});
  _isCheckWait = true;
  _eventAttractionMenuView->Hide();
  _eventExChangeMenuView->Hide();
  AudioManager::Play("SE_Common", "SE_AreaWindowOut");
}

void EventAreaMenuController::SetActive(bool isActive) {
  _maskButton->GetObject().SetActive(isActive);
  _menuobject->SetActive(isActive);
}

// The menu that was not shown reads as ended at once, so both are waited for.
void EventAreaMenuController::OnUpdate() {
  const bool atRest = _eventAttractionMenuView->IsEndAnimation() && _eventExChangeMenuView->IsEndAnimation();
  _maskButton->interactable = atRest && tapOutside_.Counts();
  if (!_isHideAnimating || std::exchange(_isCheckWait, false) || !atRest) return;
  _isHideAnimating = false;
  _eventAttractionMenuView->SetActive(false);
  _eventExChangeMenuView->SetActive(false);
  SetActive(false);
}
}  // namespace EventArea
