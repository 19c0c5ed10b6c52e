#include "net/error_manager.h"

#include <filesystem>

#include "app/account.h"
#include "app/app_scene_manager.h"
#include "app/game_const.h"
#include "app/scenes.h"
#include "net/api_manager.h"
#include "net/error_pop_up_manager.h"

using GameConst::ErrorCode;
using PopUp = ErrorPopUpManager;
constexpr auto Error = PopUp::PopUpType::Error;

namespace GameConst {
struct ErrorStr {
  ErrorCode code;
  const char *title, *message;
  bool returnTitleScene = false;
};

namespace ErrorData {
constexpr ErrorStr message[] = {
    {ErrorCode::COMMON, "共通エラー", "ワタシガキョーツーエラーデス。"},
    {ErrorCode::ASSET_DOWNLOAD_ERROR, "ダウンロードエラー", "ダウンロードに失敗しました\nタイトルに戻ります", true},
    {ErrorCode::SNS_LOGIN_ERROR, "ログインエラー", "ログインに失敗しました"},
    {ErrorCode::MIGRATION_ERROR, "引き継ぎエラー", "引き継ぎに失敗しました"},
    {ErrorCode::MIGRATION_CHANGE_ERROR, "エラー",
     "引継ぎコードの変更回数が\n上限に達しました\n引継ぎコードの変更は\n一日に一度のみ可能です"},
    {ErrorCode::MIGRATION_FAILED_ERROR, "エラー",
     "引き継ぎコード、またはパスワードが正しくありません\nご確認の上、もう一度入力してください"},
};
}  // namespace ErrorData
}  // namespace GameConst

namespace {
PopUp::Button ToTitle(const char* label) {
  return {label, [] { AppSceneManager::ChangeScene<TitleScene>(true); }};
}

PopUp::Button Retry() {
  return {"リトライする", [] { APIManager::Retry(); }};
}

void ShowAtTitle(const char* title, const char* message, const char* label) {
  if (Scenes::Active() != "TitleScene") AppSceneManager::ChangeScene<TitleScene>(true);
  PopUp::ReturnTitleAndOpenPopUp(Error, title, message, ToTitle(label));
}

// The server of this device keeps the park beside the preferences, and cannot answer without room for it.
bool IsDeviceFull() {
  constexpr std::uintmax_t kLeast = 1 << 20;
  std::error_code unknown;
  const auto space = std::filesystem::space(Paths::Data(), unknown);
  return !unknown && space.available < kLeast;
}

constexpr const char* kDeviceFull = "端末の空き容量がありません。\n空きを作ってから、もう一度お試しください。";

const char* DescribeNetworkError(int status) {
  if (IsDeviceFull()) return kDeviceFull;
  return status == GameConst::Game::NETWORK_ERROR ? "通信エラーが発生しました。\n通信状態を確認してください。"
                                                  : "通信エラーが発生しました。\nタイトルに戻ります。";
}

constexpr int kUnknownAccount = 401, kNoLongerPossible = 409, kNoLongerOffered = 410, kServerFailed = 500;

Lasting<std::vector<ErrorManager::LateRefusal*>> expectingRefusal;

void BeginAnew() {
  Account::Forget();
  AppSceneManager::ReloadScene();
}

void AskToBeginAnew() {
  PopUp::OpenPopUp(PopUp::PopUpType::Warning, "はじめから遊ぶ",
                   "この端末のアカウント情報を消して、\n新しいパークではじめます。\nよろしいですか？",
                   PopUp::Button{"はじめる", {anyone, &BeginAnew}}, PopUp::Button{"やめる", {}});
}

// The stored id or password is of no use: the player takes an account over, or begins a new one.
void ShowUnknownAccount() {
  constexpr const char* title = "ログインエラー";
  if (Scenes::Active() != "TitleScene")
    return PopUp::OpenPopUp(Error, title, "アカウントを確認できませんでした。\nタイトルに戻ります。",
                            ToTitle("タイトルへ"));
  PopUp::OpenPopUp(Error, title,
                   "この端末のアカウントを確認できません。\n引き継ぎコードをお持ちの方は、\nタイトルの「引き継ぎ」へ。",
                   PopUp::Button{"はじめから", {anyone, &AskToBeginAnew}}, PopUp::Button{"閉じる", {}});
}
}  // namespace

void ErrorManager::Occur(ErrorCode code) {
  for (auto& row : GameConst::ErrorData::message) {
    if (row.code != code) continue;
    const char* message = code == ErrorCode::ASSET_DOWNLOAD_ERROR && IsDeviceFull() ? kDeviceFull : row.message;
    return row.returnTitleScene ? ShowAtTitle(row.title, message, "O K") : PopUp::OpenPopUp(Error, row.title, message);
  }
  Log::Error("no message for error " + std::to_string(int(code)));
}

void ErrorManager::Occur(int code, const std::string& detail, const std::string& subDetail) {
  if (code == kUnknownAccount) return ShowUnknownAccount();
  if (LateRefusal::Take(code)) return;
  switch (ErrorCode(code)) {
    case ErrorCode::BAN_USER:
      return ShowAtTitle("通信エラー",
                         "不正行為を確認した為、\nアカウントが凍結されています。\n"
                         "万が一、不正行為に心当たりがない場合は\nお問い合わせください。",
                         "タイトルに戻る");
    case ErrorCode::IN_MAINTENANCE: return PopUp::OpenMaintenancePopUp(detail, subDetail);
    case ErrorCode::MIGRATION_ERROR:
      return PopUp::OpenPopUp(Error, "引き継ぎエラー", "引き継ぎに失敗しました。", Retry(),
                              PopUp::Button{"閉じる", {}});
    case ErrorCode::EVENT_INVITE_ERROR:
      return PopUp::OpenPopUp(Error, "イベント期間エラー", "イベント期間外です。", ToTitle("タイトルに戻る"));
    default:
      return PopUp::OpenPopUp(Error, "通信エラー",
                              code == kServerFailed && IsDeviceFull()
                                  ? kDeviceFull
                                  : "予期せぬエラーが発生いたしました。\ncode :" + std::to_string(code),
                              Retry(), ToTitle("タイトルに戻る"));
  }
}

ErrorManager::LateRefusal::LateRefusal() { expectingRefusal->push_back(this); }

ErrorManager::LateRefusal::~LateRefusal() { std::erase(*expectingRefusal, this); }

bool ErrorManager::LateRefusal::Take(int code) {
  if (expectingRefusal->empty() || (code != kNoLongerPossible && code != kNoLongerOffered)) return false;
  expectingRefusal->back()->code_ = code;
  return true;
}

bool Logic::Network::CheckVersion(int code) {
  using namespace GameConst::Game;
  switch (code) {
    case VERSION_OK:
    case VERSION_WARN: return true;
    case VERSION_FATAL:
      PopUp::ReturnTitleAndOpenPopUp(
          Error, "エラー", "新しいバージョンがあります\nバージョンを最新にしてから\nもう一度お試しください",
          PopUp::Button{"ストアへ", [] { Phone::OpenLink("market://details?id=" + Phone::PackageId()); }});
      return false;
    case VERSION_MAINTENANCE:
      PopUp::ReturnTitleAndOpenPopUp(Error, "メンテンナンス中", "ただいまメンテナンス中。もうちょっと待ってくれ頼む。");
      return false;
    default:  // no verdict at all: nobody is left without a way on
      NetowrkErrorOccurred(FATAL);
      return false;
  }
}

bool Logic::Network::NetowrkErrorOccurred(int status) {
  using namespace GameConst::Game;
  Log::Debug("response error code : " + std::to_string(status));
  if (status != NETWORK_ERROR && status != FATAL && status != TIMEOUT) return false;
  PopUp::OpenPopUp(Error, "通信エラー", DescribeNetworkError(status), ToTitle("タイトルへ"));
  return true;
}
