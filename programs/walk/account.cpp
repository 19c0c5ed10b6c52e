// The title's menu, and an account that moves with a code.
#include "app/account.h"
#include "walk.h"

namespace {
// Carries an account to another device in two ways and saves pictures along the way. Both chapters
// link the account first, make the device forget it, and then come back in from the title: Play by
// a code and a password, PlayService by the platform button alone. Both land on the same
// completion popup, which EnterMovedAccount taps away. The order matters, as nothing can be linked
// or set once the device has forgotten the account.
void TitleMenu(Walk& walk) {
  walk.Open("UIRoot/MenuBtn", "TitleMenu");
  walk.Open("CacheBtn", "CacheQuestion");
  walk.Tap("OkBtn");
  walk.Strip("Clearing", 3, .3);
  // The clearing has no fixed length, so the walk waits until the button of the completion popup
  // can be tapped.
  walk.WaitFor("the end", {anyone, [&walk] { return walk.CanTap("CacheClearCompletion(Clone)/OkBtn"); }});
  walk.Wait(.5);
  walk.Save("Cleared");
  walk.Tap("OkBtn");
  walk.Restart();
  walk.WaitForScene("TitleScene");
}

void Write(Walk& walk, const std::string& field, const std::string& text) {
  walk.Tap(field);
  walk.Type(text);
}

void OpenTransfer(Walk& walk) {
  walk.Tap("Group/Menu");
  walk.WaitForScene("MenuTopScene");
  walk.Tap("Buttons/TakeOverBtn");
}

// Ends on the transfer screen, where Play goes on to set a password.
void Link(Walk& walk) {
  OpenTransfer(walk);
  walk.Tap("Platform/Btn");
  walk.Tap("InCooperation(Clone)/SendBtn");
  walk.Wait(1);
}

// At the title of a device that knows no account.
void ChangeDevice(Walk& walk) {
  Account::Forget();
  walk.Restart();
  walk.WaitForScene("TitleScene");
}

void EnterMovedAccount(Walk& walk) {
  walk.Tap("DataMigrationCompletion(Clone)/OkBtn");
  walk.Wait(2);
  walk.EnterRoom();
}

// The password can be changed once a day.
void AskToChangePassword(Walk& walk) {
  walk.Back();
  walk.Look("SettingBtn", "NotToday", "ErrorPopup(Clone)/Window/Buttons/OkBtn");
  // The day that must pass is 24 * 3600 = 86400 seconds. The restart then closes all that was
  // open, so the transfer screen has to be reached again from the room.
  walk.PassTime(24 * 3600);
  walk.Restart();
  walk.EnterRoom();
  OpenTransfer(walk);
  walk.Look("SettingBtn", "ChangePassword");
}

void Play(Walk& walk) {
  const std::string password = "hikkoshi5";
  Link(walk);
  walk.Look("Platform/Btn", "Unlink");
  walk.Tap("SettingBtn");
  Write(walk, "DataMigrationSetting(Clone)/Field", password);
  walk.Tap("SendBtn");
  walk.Wait(1);
  // Read while the popup still shows it, since the restarts below close it and the title asks for
  // the code.
  const std::string code = walk.Text("CodeConfirmation(Clone)/Code");
  // The form for a new password is only looked at and nothing is typed there, so the password set
  // above still holds at the title.
  AskToChangePassword(walk);

  ChangeDevice(walk);
  TitleMenu(walk);
  walk.Open("TakeOverBtn", "Ways");
  walk.Tap("CodeBtn");
  Write(walk, "CodeField", code);
  Write(walk, "PassField", password);
  walk.Save("Code");
  walk.Open("CodeInput(Clone)/SendBtn", "Moved");
  EnterMovedAccount(walk);
}

// By the game service in place of a code; then the link is cut.
void PlayService(Walk& walk) {
  Link(walk);
  ChangeDevice(walk);
  walk.Tap("TakeOverBtn");
  walk.Open("PlatformBtn", "Moved");
  EnterMovedAccount(walk);
  // The link came along with the account, so the button that made it in Link now offers to cut it.
  OpenTransfer(walk);
  walk.Tap("Platform/Btn");
  walk.Open("ResetCooperation(Clone)/SendBtn", "Unlinked");
}

const Chapter service("account-service", Begin::New, PlayService);
const Chapter account("account", Begin::New, Play);
}  // namespace
