#include "net/error_pop_up_manager.h"
#include <algorithm>
#include "app/app_scene_manager.h"
#include "app/scenes.h"
#include "assets/loading_manager.h"

// The popup itself; the maintenance one has a second message and only an OK button.
class ErrorPopUp : public Component {
 public:
  FIELDS(title, message, subMessage, okBtnText, closeBtnText, okBtn, closeBtn, BG, worningBG, errorBG, BtnWhite,
         BtnOrange)
  Ref<Text> title, message, subMessage, okBtnText, closeBtnText;
  Ref<Button> okBtn, closeBtn;
  Ref<Image> BG;
  Shared<Picture> worningBG, errorBG, BtnWhite, BtnOrange;
  std::string ownLabel;   // of the OK button, for openings that name none
  Shared<Picture> ownBG;  // for messages

  bool Showing() { return GetObject().Active(); }

  // Never past a request that waits for an answer.
  void Leave() { (closeBtn && closeBtn->GetObject().Active() ? closeBtn : okBtn)->clicked(); }

 protected:
  void OnCreate() override {
    ownLabel = okBtnText->text;
    if (BG) ownBG = BG->picture;
  }
};
REGISTER(ErrorPopUp, Component)

namespace {
constexpr Colour OrangeLabel{1, 78 / 255.f, 0, 1}, BlueLabel{18 / 255.f, 39 / 255.f, 99 / 255.f, 1};
constexpr float kMessageRoom = 600;
Ref<ErrorPopUp> general, maintenance;  // made once, then hidden and shown, also across scenes

void Make(Ref<ErrorPopUp>& popup, const char* path) {
  if (popup) return;
  popup = Copy(Templates::Get(path), ErrorPopUpManager::Instance().GetObject())->Get<ErrorPopUp>();
  popup->GetObject().SetActive(false);
}

void SetAction(Ref<Button> button, Callback<void()> action) {
  button->clicked.Set({button, [action] {
    ErrorPopUpManager::ClosePopUp();
    action();
  }});
}
}  // namespace

void ErrorPopUpManager::OpenPopUp(PopUpType type, std::string title, std::string message, std::optional<Button> ok,
                                  std::optional<Button> close) {
  Make(general, "Prefabs/Popup/ErrorPopup");
  ErrorPopUp& popup = *general;
  popup.BG->picture = type == PopUpType::Warning ? popup.worningBG
                      : type == PopUpType::Error ? popup.errorBG
                                                 : popup.ownBG;

  popup.okBtnText->text = ok ? ok->title : popup.ownLabel;
  SetAction(popup.okBtn, ok ? ok->callBack : nullptr);
  popup.closeBtn->GetObject().SetActive(close.has_value());
  if (close) {
    popup.closeBtnText->text = close->title;
    SetAction(popup.closeBtn, close->callBack);
  }
  bool leave = !close && popup.okBtnText->text == "タイトルへ";
  popup.okBtnText->colour = leave ? BlueLabel : OrangeLabel;
  popup.okBtn->GetObject().Child(0)->Get<Image>()->picture = leave ? popup.BtnWhite : popup.BtnOrange;

  popup.title->text = std::move(title);
  popup.message->text = std::move(message);
  // The icon stands right beside the words.
  popup.message->Get<Rect>()->size.x = std::min(kMessageRoom, popup.message->Preferred().x + 1);
  popup.GetObject().SetActive(true);
}

void ErrorPopUpManager::ReturnTitleAndOpenPopUp(PopUpType type, std::string title, std::string message,
                                                std::optional<Button> ok, std::optional<Button> close) {
  if (Scenes::Active() == "TitleScene")
    return OpenPopUp(type, std::move(title), std::move(message), std::move(ok), std::move(close));
  AppSceneManager::SetOnceCallBack({anyone, [=] { OpenPopUp(type, title, message, ok, close); }});
}

void ErrorPopUpManager::OpenMaintenancePopUp(std::string message, std::string subMessage) {
  Make(maintenance, "Prefabs/Popup/MaintenanceErrorPopup");
  maintenance->okBtn->clicked.Set({maintenance, [] {
    AppSceneManager::ChangeScene<TitleScene>(true);
    CloseMaintenancePopUp();
  }});
  maintenance->message->text = std::move(message);
  maintenance->subMessage->text = std::move(subMessage);
  maintenance->GetObject().SetActive(true);
  LoadingManager::Hide();
}

void ErrorPopUpManager::ClosePopUp() {
  if (general) general->GetObject().SetActive(false);
}

void ErrorPopUpManager::CloseMaintenancePopUp() {
  if (maintenance) maintenance->GetObject().SetActive(false);
}

bool ErrorPopUpManager::GoBack() {
  for (auto& popup : {maintenance, general})
    if (popup && popup->Showing()) return popup->Leave(), true;
  return false;
}

bool ErrorPopUpManager::IsOpenPopup() {
  return (general && general->Showing()) || (maintenance && maintenance->Showing());
}
