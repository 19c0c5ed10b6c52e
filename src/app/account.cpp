#include "app/account.h"
#include "app/game_const.h"
#include "net/db_manager.h"
#include "net/error_manager.h"
#include "net/error_pop_up_manager.h"
#include "net/models.h"
#include "net/table_manager.h"

namespace Account {
APIManager::Params LoginParams() {
  return {{"api_ver", GameConst::Game::API_VERSION}, {"apk_ver", GameConst::Game::GetVersionCode()}};
}

TaskOf<std::optional<API::UserLogin>> LogIn() {
  APIManager::Params params = LoginParams();
  if (!APIManager::userId().empty())
    params.insert(params.begin(), {{"user_id", APIManager::userId()}, {"passwd", APIManager::passwd()}});
  // As at the start of the program. A reply that was lost may have named rows to remove, and no later one does again.
  DBManager::Clear();
  Answer<std::optional<API::UserLogin>> answer;
  co_await APIManager::Get<API::UserLogin>("user/login", answer, {}, params);
  if (!answer.Given()) co_return std::nullopt;
  const auto login = co_await answer;
  if (!login) Logic::Network::NetowrkErrorOccurred(GameConst::Game::NETWORK_ERROR);
  if (!login || !Logic::Network::CheckVersion(login->version_code)) co_return std::nullopt;
  co_return login;
}

void Keep(const API::UserLogin& reply) {
  Prefs().Set("user_id", std::to_string(reply.user_id));
  auto* user = TableManager<DB::Model::User>::Get(reply.user_id);
  // A row without it must not cost the player the account.
  if (user && !user->passwd.empty()) Prefs().SetSecret("passwd", user->passwd);
  Prefs().Save();
  APIManager::ResetUserId();
  APIManager::ResetPassword();
}

void Forget() {
  Prefs().Remove("user_id");
  Prefs().Remove("passwd");
  Prefs().Save();
  APIManager::ResetUserId();
  APIManager::ResetPassword();
  DBManager::Clear();
}

void TellIfLost() {
  constexpr const char* told = "LOSS_TOLD";
  if (!APIManager::userId().empty() || Prefs().Has(told) || !ReadFile(Paths::Data() + "/preferences.damaged")) return;
  Prefs().Set(told, 1);
  Prefs().Save();
  ErrorPopUpManager::OpenPopUp(ErrorPopUpManager::PopUpType::Warning, "保存データのエラー",
                               "保存データを読みこめませんでした。\nこのまま進むと、はじめからになります。\n"
                               "続きはタイトルの「引き継ぎ」へ。");
}
}  // namespace Account
