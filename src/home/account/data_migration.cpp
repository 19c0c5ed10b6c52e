#include "home/account/data_migration.h"

#include "app/account.h"
#include "app/app_scene_manager.h"
#include "app/time_info.h"
#include "net/api_manager.h"
#include "net/error_manager.h"
#include "net/own_rows.h"
#include "net/records/player.h"
#include "net/records/replies.h"
#include "net/table_manager.h"
#include "ui/pop_up_manager.h"
#include "ui/ui_common_utility.h"

REGISTER(DataMigrationSettings, AppFw::PanelBase, OnPlatformBtnClick, OnCodeSettingBtnClick, OnCodeConfirmBtnClick)
REGISTER(DataMigrationSettingsPopup, Component, InputCheck, OnPassShowHideBtnClick, OnCodeCopyBtnClick, OnOkBtnClick)
REGISTER(DataMigrationShowCodePopup, Component, OnPassShowHideBtnClick, OnCodeCopyBtnClick)
REGISTER(InCooperationPopup, Component, OnCooperationBtn)
REGISTER(ResetCooperationPopup, Component, OnResetBtn)
REGISTER(DataMigrationInputPopup, Component, InputCheckCode, InputCheckPasswd, OnPassShowHideBtnClick, OnOkBtnClick)
REGISTER(DataMigrationMenuPopup, Component, OnDataMigrationBtnClick, OnPlatformBtnClick)

using PopUpType = PopUpManager::PopUpType;
using GameConst::ErrorCode;

static constexpr int MIGRATION_CODE_LENGTH = 10, PASSWORD_LENGTH_MIN = 4, PASSWORD_LENGTH_MAX = 20;

static constexpr int kByCode = 0, kByGameService = 2;  // DB::UserMigration::sns_type

// The player's row for transfers of that kind.
static const DB::UserMigration* Migration(int snsType) {
  return OwnRow<DB::UserMigration>([&](auto& row) { return row.sns_type == snsType; });
}

static std::string Code() { return Migration(kByCode) ? Migration(kByCode)->code : ""; }

static std::string Password() { return Migration(kByCode) ? Migration(kByCode)->password : ""; }

// Codes and passwords take ASCII letters and digits only.
static char32_t Validator(char32_t c) {
  return (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') ? c : 0;
}

static void Prepare(Ref<InputField> field, int limit, bool masked) {
  field->text.clear();
  field->limit = limit;
  field->masked = masked;
  field->accept = {anyone, Validator};
  field->Refresh();
}

static bool IsPassword(const std::string& text) {
  return int(text.size()) >= PASSWORD_LENGTH_MIN && int(text.size()) <= PASSWORD_LENGTH_MAX;
}

// The eye beside a password: "On" offers to show it.
static void ShowPassword(Ref<InputField> field, Ref<Object> eye, bool shown) {
  field->masked = !shown;
  field->Refresh();
  UICommonUtility::ShowHideButton(eye, !shown);
}

static void SignIn(Callback<void()> done) {
  Games::SignIn({anyone, [done](bool ok) {
    if (ok)
      done();
    else
      ErrorManager::Occur(ErrorCode::SNS_LOGIN_ERROR);
  }});
}

// ---- the page in the menu -------------------------------------------------------------------------------------------
Task DataMigrationSettings::DoAwake() { co_await NextFrame(); }

Task DataMigrationSettings::OnBusiness() {
  isPlatformLinked = false;
  bool failed = false;
  for (const char* path : {"migration/get_google", "migration/get"}) {
    Answer<> done;
    Answer<> lost;
    co_await APIManager::Get(path, done, lost);
    failed = lost.Given() && !done.Given();  // a refusal has had a popup of its own
    if (failed) break;
  }
  const DB::UserMigration* link = Migration(kByGameService);
  isPlatformLinked = link && link->code != Utility::Const::NON_MIGRATION_CODE;
  if (failed) ErrorManager::Occur(ErrorCode::ASSET_DOWNLOAD_ERROR);
  Initialize();
}

bool DataMigrationSettings::IsCodeIssued() const { return !Password().empty(); }

void DataMigrationSettings::Initialize() {
  InitPlatformBtn();
  InitCodeSettingBtn();
  InitCodeConfirmBtn();
}

void DataMigrationSettings::InitPlatformBtn() { platformCooperatedIcon->SetActive(isPlatformLinked); }

void DataMigrationSettings::InitCodeSettingBtn() { codeIssuedIcon->SetActive(IsCodeIssued()); }

void DataMigrationSettings::InitCodeConfirmBtn() { UICommonUtility::ShowHideButton(codeConfirm, IsCodeIssued()); }

void DataMigrationSettings::CallbackMigrationSetting() {
  InitCodeSettingBtn();
  InitCodeConfirmBtn();
}

void DataMigrationSettings::OnCodeSettingBtnClick() {
  if (Password().empty()) return OpenDataMigrationSettingPopup(false);
  // Once a day.
  if (!TimeInfo::IsChangeDate(Migration(kByCode)->updated_at))
    return ErrorManager::Occur(ErrorCode::MIGRATION_CHANGE_ERROR);
  PopUpManager::OpenPopUp(PopUpType::DataMigrationConfirm, {}, {this, [this] { OpenDataMigrationSettingPopup(true); }});
}

void DataMigrationSettings::OpenDataMigrationSettingPopup(bool inPlaceOfQuestion) {
  using Popup = DataMigrationSettingsPopup;
  Ref<Popup> popup = inPlaceOfQuestion ? PopUpManager::SwitchPopUp<Popup>(PopUpType::DataMigrationSetting)
                                       : PopUpManager::OpenPopUp<Popup>(PopUpType::DataMigrationSetting);
  popup->Initialize({this, &DataMigrationSettings::CallbackMigrationSetting});
}

void DataMigrationSettings::OnCodeConfirmBtnClick() {
  if (!Password().empty())
    PopUpManager::OpenPopUp<DataMigrationShowCodePopup>(PopUpType::DataMigrationShowCode)
        ->Initialize(Code(), Password());
}

void DataMigrationSettings::OnPlatformBtnClick() {
  auto set = [this](bool linked) {
    return Callback<void()>{this, [this, linked] {
      isPlatformLinked = linked;
      InitPlatformBtn();
    }};
  };
  if (isPlatformLinked)
    PopUpManager::OpenPopUp<ResetCooperationPopup>(PopUpType::ResetCooperation)->Initialize(set(false));
  else
    PopUpManager::OpenPopUp<InCooperationPopup>(PopUpType::InCooperation)->Initialize(set(true));
}

// ---- a new password -------------------------------------------------------------------------------------------------
void DataMigrationSettingsPopup::Initialize(Callback<void()> changed) {
  settingCallback = changed;
  migrationCode->text = Code();
  Prepare(passInput, PASSWORD_LENGTH_MAX, true);
  ShowPassword(passInput, passShowBtn, false);
  InputCheck();
}

void DataMigrationSettingsPopup::InputCheck() { UICommonUtility::ShowHideButton(okBtn, IsPassword(passInput->text)); }

void DataMigrationSettingsPopup::OnPassShowHideBtnClick() { ShowPassword(passInput, passShowBtn, passInput->masked); }

void DataMigrationSettingsPopup::OnCodeCopyBtnClick() { Phone::Copy(migrationCode->text); }

void DataMigrationSettingsPopup::OnOkBtnClick() {
  if (IsPassword(passInput->text)) StartTask(RequestUpdate());
}

Task DataMigrationSettingsPopup::RequestUpdate() {
  const auto stored = [this] {
    settingCallback();
    PopUpManager::SwitchPopUp<DataMigrationShowCodePopup>(PopUpType::DataMigrationShowCode)
        ->Initialize(Code(), Password());
  };
  return APIManager::Get("migration/update", {this, stored}, {}, {{"passwd", passInput->text}});
}

void DataMigrationShowCodePopup::Initialize(std::string code, std::string pass) {
  codeText->text = std::move(code);
  pass_ = std::move(pass);
  ChangePasswordDisplayFormat(true);
}

void DataMigrationShowCodePopup::ChangePasswordDisplayFormat(bool isHide) {
  passText->text = isHide ? std::string(pass_.size(), '*') : pass_;
  UICommonUtility::ShowHideButton(passShowBtn, isHide);
}

void DataMigrationShowCodePopup::OnPassShowHideBtnClick() {
  ChangePasswordDisplayFormat(!UICommonUtility::IsButtonOn(passShowBtn));
}

void DataMigrationShowCodePopup::OnCodeCopyBtnClick() { Phone::Copy(codeText->text); }

// ---- the game service's account -------------------------------------------------------------------------------------
static void ShowPlayer(Ref<Text> id, Ref<Text> name) {
  const auto* profile = OwnProfile();
  id->text = APIManager::userId();
  name->text = profile ? profile->user_name : "";
}

// The id is public, the proof is not.
static APIManager::Params Signature(const std::string& id) { return {{"code", id}, {"proof", Games::Proof()}}; }

void InCooperationPopup::Initialize(Callback<void()> linked) {
  cooperationCallback = linked;
  ShowPlayer(idText, nameText);
}

void InCooperationPopup::OnCooperationBtn() {
  SignIn({this, [this] { StartTask(RequestUpdateSns(Games::PlayerId(), "migration/update_google")); }});
}

Task InCooperationPopup::RequestUpdateSns(std::string id, std::string apiName) {
  const auto linked = [this] {
    cooperationCallback();
    PopUpManager::CloseAllPopUp();
  };
  return APIManager::Get(apiName, {this, linked}, {}, Signature(id));
}

void ResetCooperationPopup::Initialize(Callback<void()> unlinked) {
  resetCallback = unlinked;
  ShowPlayer(idText, nameText);
}

void ResetCooperationPopup::OnResetBtn() { StartTask(RequestResetSns("migration/reset_google")); }

Task ResetCooperationPopup::RequestResetSns(std::string apiName) {
  const auto unlinked = [this] {
    resetCallback();
    PopUpManager::CloseAllPopUp();
  };
  return APIManager::Get(apiName, {this, unlinked});
}

// ---- taking an account over, at the title ---------------------------------------------------------------------------
static void TakeOver(const std::optional<API::UserMigration>& account, ErrorCode otherwise) {
  if (!account) return ErrorManager::Occur(otherwise);
  Account::Keep(account->user_id, account->passwd);
  const Callback<void()> beginAnew{anyone, [] {  // however the popup is left: nothing of the old account may stay
    DBManager::Clear();
    AppSceneManager::ReloadScene();
  }};
  PopUpManager::OpenPopUp(PopUpType::DataMigrationComplete, beginAnew, beginAnew);
}

static Callback<void(std::optional<API::UserMigration>)> TakeOverOr(ErrorCode otherwise) {
  return {anyone, [otherwise](std::optional<API::UserMigration> account) { TakeOver(account, otherwise); }};
}

void DataMigrationMenuPopup::OnDataMigrationBtnClick() {
  PopUpManager::OpenPopUp<DataMigrationInputPopup>(PopUpType::DataMigrationInput)->Initialize();
}

static Task RequestExecuteSns(std::string id, std::string apiName) {
  return APIManager::Get<API::UserMigration>(apiName, TakeOverOr(ErrorCode::MIGRATION_ERROR), {}, Signature(id));
}

void DataMigrationMenuPopup::OnPlatformBtnClick() {
  SignIn({this, [this] { StartTask(RequestExecuteSns(Games::PlayerId(), "migration/execute_google")); }});
}

void DataMigrationInputPopup::Initialize() {
  Prepare(codeInput, MIGRATION_CODE_LENGTH, false);
  Prepare(passInput, PASSWORD_LENGTH_MAX, true);
  ShowPassword(passInput, passShowBtn, false);
  SetBlackOut(true);
}

bool DataMigrationInputPopup::IsCanPushOkBtn() const {
  return int(codeInput->text.size()) == MIGRATION_CODE_LENGTH && IsPassword(passInput->text);
}

void DataMigrationInputPopup::SetBlackOut(bool dimmed) { UICommonUtility::ShowHideButton(okBtn, !dimmed); }

void DataMigrationInputPopup::InputCheckCode() { SetBlackOut(!IsCanPushOkBtn()); }

void DataMigrationInputPopup::InputCheckPasswd() { SetBlackOut(!IsCanPushOkBtn()); }

void DataMigrationInputPopup::OnPassShowHideBtnClick() { ShowPassword(passInput, passShowBtn, passInput->masked); }

void DataMigrationInputPopup::OnOkBtnClick() {
  if (!IsCanPushOkBtn()) return ErrorManager::Occur(ErrorCode::MIGRATION_FAILED_ERROR);
  StartTask(RequestUpdate());
}

Task DataMigrationInputPopup::RequestUpdate() {
  return APIManager::Get<API::UserMigration>("migration/execute", TakeOverOr(ErrorCode::MIGRATION_FAILED_ERROR), {},
                                             {{"code", codeInput->text}, {"passwd", passInput->text}});
}
