#include "net/error_popup_panel.h"
#include "app/task_manager.h"
#include "app/texts.h"
#include "app/unity_android.h"

REGISTER(ErrorPopupPanel, PopupUIBase, Close)

// "CLOSE_BTN_2" and "CloseBtn2" are the same button.
static std::string Plain(std::string_view name) { return LowerCase(ReplaceAll(name, "_", "")); }

void ErrorPopupPanel::Initialize(std::string message, std::string title, PopupBaseType frame,
                                 std::vector<ErrorPopupData> buttons) {
  closing_.Stop();
  int opening = ++openings_;
  Ref<Object> content = Child("PopupCanvas/Popup/CommonError");
  content->Child("Cmn_Slc_PopupBase01")->SetActive(frame == PopupBaseType::TYPE_1);
  content->Child("Cmn_Slc_PopupBase02")->SetActive(frame == PopupBaseType::TYPE_2);
  content->Get<Text>("Title/Text")->text = std::move(title);
  content->Get<Text>("Text")->text = std::move(message);

  for (auto& button : content->AllBelow<Button>(WithHidden)) {
    const ErrorPopupData* wanted = nullptr;
    for (auto& entry : buttons)
      if (!wanted && Plain(ToText(entry.Type)) == Plain(button->GetObject().name)) wanted = &entry;
    button->GetObject().SetActive(wanted);
    if (!wanted) continue;
    button->clicked.Set({this, [this, opening, action = wanted->Callback] {
      action();
      if (opening == openings_) Close();  // unless the action has opened it anew
    }});
  }

  if (GetObject().Active())
    TaskManager::StartCoroutine(HookOnShow());
  else
    Show();
  UnityAndroid::VolatilityEscapeCallback({this, &ErrorPopupPanel::Close});
}

void ErrorPopupPanel::Close() {
  UnityAndroid::ReleaseVolatilityEscapeCallback();
  closing_ = TaskManager::StartCoroutine(HookOnHide());
}
