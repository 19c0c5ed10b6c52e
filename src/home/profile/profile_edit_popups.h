#pragma once
#include "app/engine.h"

// The popups in which players change what their profile says. They take texts in; who opened them sends the text to the server.
class PopUpUserNameEdit : public Component {           // popup UserNameEdit
 public:
  FIELDS(editText, okBtnGo, okOffBtnGo)
  using Setter = Callback<void(const std::string&)>;   // gets the text before the popup's OK action runs
  MEMBER_ENUM(Name, User, HeroineLast, HeroineFirst)
  void OpenUpUserNamePopUpWindow(Setter setter, Name name = Name::User);
  bool IsCanPushOkBtn() const;
  void InputCheckName();                               // after every change of the text
  void OnOkBtnClick();
 protected:
  static constexpr int NAME_LENGTH_MIN = 1;
  virtual int NAME_LENGTH_MAX() const { return 10; }
 private:
  void SetBlackOut(bool);
  Ref<InputField> editText;
  Ref<Object> okBtnGo, okOffBtnGo;                     // one of them is shown
  Setter action;
};
class PopUpHeroineLastNameEdit : public PopUpUserNameEdit {      // popup HeroineLastNameEdit
 public:
  FIELDS()
  void OpenHeroineLastNameEdiPopUpWindow(Setter setter) { OpenUpUserNamePopUpWindow(setter, Name::HeroineLast); }
 protected:
  int NAME_LENGTH_MAX() const override { return 5; }
};
class PopUpHeroineNameEdit : public PopUpUserNameEdit {          // popup HeroineNameEdit
 public:
  FIELDS()
  void OpenHeroineNameEditPopUpWindow(Setter setter) { OpenUpUserNamePopUpWindow(setter, Name::HeroineFirst); }
 protected:
  int NAME_LENGTH_MAX() const override { return 5; }
};

class PopUpCommentEdit : public Component {            // popup CommentEdit
 public:
  FIELDS(commentText)
  static constexpr int LENGTH_MAX = 60;
  void OpenCommentEditPopUpWindow(Callback<void(const std::string&)> setter);
 private:
  void callback_InputFieldChanged(const std::string&);
  Ref<InputField> commentText;
  Callback<void(const std::string&)> action;
};
