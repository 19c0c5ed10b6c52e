#include "app/account.h"
#include "app/game_const.h"
#include "net/models.h"
#include "net/table_manager.h"

namespace Account {
APIManager::Params LoginParams() {
  return {{"api_ver", GameConst::Game::API_VERSION}, {"apk_ver", GameConst::Game::GetVersionCode()}};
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
}  // namespace Account
