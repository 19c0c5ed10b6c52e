#pragma once
#include "app/engine.h"

// The popups in which players change what their profile says. They take texts in; who opened them sends the text to the
// server. Popup UserNameEdit.
class PopUpUserNameEdit : public Component {
 public:
  FIELDS(editText, okBtnGo, okOffBtnGo)

  // Gets the text before the popup's OK action runs.
  using Setter = Callback<void(const std::string&)>;

  MEMBER_ENUM(Name, User, HeroineLast, HeroineFirst)
  void OpenUpUserNamePopUpWindow(Setter setter, Name name = Name::User);
  bool IsCanPushOkBtn() const;

  // After every change of the text.
  void InputCheckName();

  void OnOkBtnClick();

 protected:
  static constexpr int NAME_LENGTH_MIN = 1;

  virtual int NAME_LENGTH_MAX() const { return 10; }

 private:
  void SetBlackOut(bool);
  Ref<InputField> editText;
  Ref<Object> okBtnGo, okOffBtnGo;  // one of them is shown
  Setter action;
};

// Popup HeroineLastNameEdit.
class PopUpHeroineLastNameEdit : public PopUpUserNameEdit {
 public:
  FIELDS()

  void OpenHeroineLastNameEdiPopUpWindow(Setter setter) { OpenUpUserNamePopUpWindow(setter, Name::HeroineLast); }

 protected:
  int NAME_LENGTH_MAX() const override { return 5; }
};

// Popup HeroineNameEdit.
class PopUpHeroineNameEdit : public PopUpUserNameEdit {
 public:
  FIELDS()

  void OpenHeroineNameEditPopUpWindow(Setter setter) { OpenUpUserNamePopUpWindow(setter, Name::HeroineFirst); }

 protected:
  int NAME_LENGTH_MAX() const override { return 5; }
};

// Popup CommentEdit.
class PopUpCommentEdit : public Component {
 public:
  FIELDS(commentText)
  static constexpr int LENGTH_MAX = 60;
  void OpenCommentEditPopUpWindow(Callback<void(const std::string&)> setter);

 private:
  void callback_InputFieldChanged(const std::string&);
  Ref<InputField> commentText;
  Callback<void(const std::string&)> action;
};

// A window with one field, for any text; whoever places it shows it with Open.
class PopUpEdit : public Component {
 public:
  FIELDS(editText)

  void Open(std::string text, Callback<void(const std::string&)> ok);

  // Hands the text over and hides the window; so does the OK button.
  void Close();

  void OkBtnClicked() { Close(); }

  // Only hides it.
  void CloseBtnClicked();

 private:
  Ref<InputField> editText;  // none: the first one below
  Callback<void(const std::string&)> okEditAction;
  std::string defText;
};
