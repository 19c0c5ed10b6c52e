#pragma once
#include "app/engine.h"
#include "net/records/names.h"
#include "ui/tap_outside.h"

namespace EventArea {
class EventAttractionMenuView;
class EventAttractionView;
class EventExChangeMenuView;

// Shows the menu of an attraction or that of the trader, over a mask that closes it.
class EventAreaMenuController : public Component {
 public:
  FIELDS(_menuobject, _eventAttractionMenuView, _eventExChangeMenuView, _maskButton)

  void Initialize();
  void ShowAttractionMenu(Ref<EventAttractionView> view);

  // Not while a menu is leaving.
  void ShowExchangeMenu(const DB::EventExchangeCharacter& character);

  // Lets the menu leave; so does the back key.
  void Hide();

  // The mask and the place of the menus.
  void SetActive(bool isActive);

 protected:
  void OnUpdate() override;

 private:
  void Open();

  Ref<Object> _menuobject;
  Ref<EventAttractionMenuView> _eventAttractionMenuView;
  Ref<EventExChangeMenuView> _eventExChangeMenuView;
  Ref<Button> _maskButton;
  bool _isHideAnimating = false;
  bool _isCheckWait = false;  // the first frame of leaving
  TapOutside tapOutside_;
};
}  // namespace EventArea
