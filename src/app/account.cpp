#include "app/account.h"
#include "app/common_utility.h"
#include "app/game_const.h"
#include "net/db_manager.h"
#include "net/error_manager.h"
#include "net/error_pop_up_manager.h"
#include "net/models.h"
#include "net/table_manager.h"

namespace Account {
namespace {
// All that this device remembers of a player. What is missing here are settings, what the phone and the servers have to
// know, and the date of birth: it belongs to whoever pays, and no transfer may lift the monthly cap of a minor.
constexpr const char* kPreferences[] = {
    "user_id",
    "passwd",
    // the park
    "CurrentRank",
    "PreParkRank",
    "FerrisWheelStatus",
    "gondra_unit_id",
    "AREA_ID",
    "WorkTimer_201",
    "WorkTimer_301",
    "WorkTimer_401",
    "WorkTimer_501",
    "WorkTimer_601",
    "WorkTimer_701",
    // help that was shown
    "MiniTutorialAreaEventScene",
    "MiniTutorialBattleEventScene",
    "MiniTutorialDeckEdit",
    "MiniTutorialFerrisWheel",
    "MiniTutorialHeroRode",
    "MiniTutorialLimmitBreak",
    "MiniTutorialMission",
    "MiniTutorialMyRoomEdit",
    "MiniTutorialParkScene",
    "MiniTutorialStoryScene",
    // stories of events that have played by themselves
    "EventAreaInitialTransition",
    "EventAreaEpisodeTransition",
    "EventBattleInitialTransition",
    "EventBattleEpisodeTransition",
    // offers that were seen
    "CURRENT_SPECIAL_SHOPID_LIST",
    "DAILY_NEW_ITEM",
    "WEEKLY_NEW_ITEM",
    "MONTHLY_NEW_ITEM",
    "EVENT_NEW_ITEM",
    Common::Global::SPECIAL_SHOP_NEWITEM_ALL_WATCHED,
};
constexpr const char* kLikes = "UserLikeList";  // ids; under each of them stands the time of the like
constexpr const char* kSaves[] = {"BattleSave", "LinkBonusSave", "SpecialAttack"};

void ForgetPlayer() {
  for (const std::string& liked : SplitText(Prefs().Text(kLikes), ',')) Prefs().Remove(liked);
  Prefs().Remove(kLikes);
  for (const char* preference : kPreferences) Prefs().Remove(preference);
  for (const char* save : kSaves) CommonUtility::Delete(save);
}
}  // namespace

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
  auto* user = TableManager<DB::Model::User>::Get(reply.user_id);
  Keep(reply.user_id, user ? user->passwd : "");
}

void Keep(std::int64_t userId, const std::string& password) {
  const std::string id = std::to_string(userId);
  if (Prefs().Text("user_id") != id) ForgetPlayer();
  Prefs().Set("user_id", id);
  // A row without it must not cost the player the account.
  if (!password.empty()) Prefs().SetSecret("passwd", password);
  Prefs().Save();
  APIManager::ResetUserId();
  APIManager::ResetPassword();
}

void Forget() {
  ForgetPlayer();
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
