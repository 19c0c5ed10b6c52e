#pragma once
#include "app/panel_base.h"

// Moving an account to another device: by a code with a password, or by the phone's game service.
// The page of the menu, on the old device.
class DataMigrationSettings : public AppFw::PanelBase {
 public:
  FIELDS(platformCooperatedIcon, codeIssuedIcon, codeConfirm)
  Task DoAwake() override;
  Task OnBusiness() override;
  void OnPlatformBtnClick();
  void OnCodeSettingBtnClick();
  void OnCodeConfirmBtnClick();

  // Whether the player has set a password for the code.
  bool IsCodeIssued() const;

  bool IsPlatformLinked() const { return isPlatformLinked; }

  // There is no way to link one.
  bool IsTwitterLinked() const { return false; }

 private:
  void Initialize();
  void InitPlatformBtn();
  void InitCodeSettingBtn();
  void InitCodeConfirmBtn();
  void CallbackMigrationSetting();
  void OpenDataMigrationSettingPopup(bool inPlaceOfQuestion);
  Ref<Object> platformCooperatedIcon, codeIssuedIcon, codeConfirm;  // codeConfirm works once there is a password
  bool isPlatformLinked = false;
};

// Popup DataMigrationSetting: the player's new password.
class DataMigrationSettingsPopup : public Component {
 public:
  FIELDS(migrationCode, passInput, passShowBtn, okBtn)

  // Runs when the server has stored it.
  void Initialize(Callback<void()> changed);

  void InputCheck();
  void OnPassShowHideBtnClick();
  void OnCodeCopyBtnClick();
  void OnOkBtnClick();

 private:
  Task RequestUpdate();

  Ref<Text> migrationCode;
  Ref<InputField> passInput;
  Ref<Object> passShowBtn, okBtn;
  Callback<void()> settingCallback;
};

// Popup DataMigrationShowCode.
class DataMigrationShowCodePopup : public Component {
 public:
  FIELDS(codeText, passText, passShowBtn)
  void Initialize(std::string code, std::string pass);
  void OnPassShowHideBtnClick();
  void OnCodeCopyBtnClick();

 private:
  void ChangePasswordDisplayFormat(bool isHide);
  Ref<Text> codeText, passText;
  Ref<Object> passShowBtn;
  std::string pass_;
};

// Popup InCooperation: links the game service's account.
class InCooperationPopup : public Component {
 public:
  FIELDS(idText, nameText)
  void Initialize(Callback<void()> linked);
  void OnCooperationBtn();

 private:
  Task RequestUpdateSns(std::string id, std::string apiName);

  Ref<Text> idText, nameText;
  Callback<void()> cooperationCallback;
};

// Popup ResetCooperation: and gives it up.
class ResetCooperationPopup : public Component {
 public:
  FIELDS(idText, nameText)
  void Initialize(Callback<void()> unlinked);
  void OnResetBtn();

 private:
  Task RequestResetSns(std::string apiName);

  Ref<Text> idText, nameText;
  Callback<void()> resetCallback;
};

// Popup DataMigrationInput: code and password, on the new device.
class DataMigrationInputPopup : public Component {
 public:
  FIELDS(codeInput, passInput, passShowBtn, okBtn)
  void Initialize();
  void InputCheckCode();
  void InputCheckPasswd();
  void OnPassShowHideBtnClick();
  void OnOkBtnClick();
  bool IsCanPushOkBtn() const;

 private:
  // Dims the button.
  void SetBlackOut(bool dimmed);

  Task RequestUpdate();

  Ref<InputField> codeInput, passInput;
  Ref<Object> passShowBtn, okBtn;  // the button can always be pressed: it says what is wrong
};

// Popup DataMigrationMenu: two ways to take an account over.
class DataMigrationMenuPopup : public Component {
 public:
  FIELDS()

  void Initialize() {}

  void OnDataMigrationBtnClick();
  void OnPlatformBtnClick();
};
