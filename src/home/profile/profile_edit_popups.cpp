#include "home/profile/profile_edit_popups.h"

#include "net/own_rows.h"
#include "net/records/player.h"

REGISTER(PopUpUserNameEdit, Component, InputCheckName, OnOkBtnClick)
REGISTER(PopUpHeroineLastNameEdit, PopUpUserNameEdit)
REGISTER(PopUpHeroineNameEdit, PopUpUserNameEdit)
REGISTER(PopUpCommentEdit, Component)
REGISTER(PopUpEdit, Component, OkBtnClicked, CloseBtnClicked)

static void Show(Ref<InputField> field, std::string text) {
  field->text = std::move(text);
  field->Refresh();
}

void PopUpUserNameEdit::OpenUpUserNamePopUpWindow(Setter setter, Name name) {
  action = setter;
  if (auto* profile = OwnProfile())
    Show(editText, name == Name::User          ? profile->user_name
                   : name == Name::HeroineLast ? profile->last_name
                                               : profile->first_name);
  SetBlackOut(!IsCanPushOkBtn());
}

bool PopUpUserNameEdit::IsCanPushOkBtn() const {
  const int length = Utf16Length(editText->text);
  return length >= NAME_LENGTH_MIN && length <= NAME_LENGTH_MAX();
}

void PopUpUserNameEdit::SetBlackOut(bool off) {
  okOffBtnGo->SetActive(off);
  okBtnGo->SetActive(!off);
}

void PopUpUserNameEdit::InputCheckName() { SetBlackOut(!IsCanPushOkBtn()); }

void PopUpUserNameEdit::OnOkBtnClick() {
  if (IsCanPushOkBtn()) action(editText->text);
}

void PopUpCommentEdit::OpenCommentEditPopUpWindow(Callback<void(const std::string&)> setter) {
  action = setter;
  if (auto* profile = OwnProfile()) Show(commentText, profile->comment);
  for (auto* event : {&commentText->changed, &commentText->ended})
    event->Set({this, &PopUpCommentEdit::callback_InputFieldChanged});
}

void PopUpCommentEdit::callback_InputFieldChanged(const std::string& typed) {
  std::string line = typed;
  std::erase(line, '\n');
  if (Utf16Length(typed) > LENGTH_MAX) return;
  if (line != commentText->text) Show(commentText, line);
  action(line);
}

void PopUpEdit::Open(std::string text, Callback<void(const std::string&)> ok) {
  defText = std::move(text);
  okEditAction = std::move(ok);
  if (!editText) editText = GetObject().GetBelow<InputField>(WithHidden);
  if (Ref<Object> okObject = Child("OkBtn")) {
    auto& clicked = okObject->GetBelow<Button>(WithHidden)->clicked;
    clicked.Remove({this, &PopUpEdit::Close});  // once, however often it opens
    clicked.Add({this, &PopUpEdit::Close});
  }
  GetObject().SetActive(true);
  if (editText) Show(editText, defText);
}

void PopUpEdit::Close() {
  okEditAction(editText ? editText->text : defText);
  CloseBtnClicked();
}

void PopUpEdit::CloseBtnClicked() { GetObject().SetActive(false); }
