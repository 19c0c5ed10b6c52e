#pragma once
#include "app/engine.h"
class DecorationPanel;
class LoginBonusManager;
class NoticePopup;

// What opens by itself in the room, in this order and one at a time: the login cards of the day, the notices with the
// gifts that follow them, and the question about a battle that was broken off.
class RoomWelcome : public Component {
 public:
  FIELDS(loginBonusManager, noticePopup, decorationPanel)

  // Begins with the login bonuses that the server has just granted. Without one the notices stay closed, too.
  void ShowLoginBonus(const std::vector<std::int32_t>& loginBonusTableIds);

  // The stage takes no touches meanwhile.
  bool IsLoginBonusActive() const { return isLoginBonusActive; }

  // The last login card has been closed: the notices follow.
  void EndLoginBonus();

  // Once the room can be used: asks about the battle as soon as nothing else is open.
  void OfferSavedBattle();

 private:
  Task CheckSavedBattle();
  bool IsRoomFree() const;

  Ref<LoginBonusManager> loginBonusManager;
  Ref<NoticePopup> noticePopup;
  Ref<DecorationPanel> decorationPanel;
  bool isLoginBonusActive = false;
};
