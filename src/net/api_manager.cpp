#include "net/api_manager.h"
#include <fmt/format.h>
#include "app/app_scene_manager.h"
#include "app/feature_hooks.h"
#include "app/game_const.h"
#include "app/scene_cover.h"
#include "app/texts.h"
#include "assets/loading_manager.h"
#include "net/api_watch.h"
#include "net/db_manager.h"
#include "net/error_manager.h"
#include "net/error_pop_up_manager.h"
#include "net/network_config.h"

REGISTER(APIManager::MissionResult, void)

namespace {
constexpr double Patience = 60;  // seconds of real time: a paused battle does not stop them
constexpr const char* MasterData = "db/master_data";

Lasting<std::string> knownUserId, knownPasswd, cookie;
Lasting<bool> busy;    // the one place for a request, until its reply is there or the player has given it up
Lasting<bool> again;   // the player wants the failed request sent once more
Lasting<int> running;  // requests that show the overlay

struct Slot {
  Slot() { *busy = true; }

  Slot(const Slot&) = delete;

  ~Slot() { *busy = false; }
};

struct Overlay {
  Overlay() {
    ++*running;
    LoadingManager::Show(LoadingManager::LoadingType::LIGHTWEIGHT_LOADING);
  }

  Overlay(const Overlay&) = delete;

  ~Overlay() {
    if (--*running <= 0 && !SceneCover::IsNeeded()) LoadingManager::HideLightWeight();
  }
};

// Web pages know the player by it.
void KeepCookie(const Pairs& headers) {
  for (auto& [name, value] : headers) {
    if (LowerCase(name) != "set-cookie") continue;
    cookie->clear();
    for (std::size_t at = 0; at <= value.size();) {
      auto end = std::min(value.find("; ", at), value.size());
      std::string part = value.substr(at, end - at);
      if (!part.starts_with("path=")) *cookie += (cookie->empty() ? "" : "; ") + part;
      at = end + 2;
    }
  }
}

// Texts in a reply may hold bare line breaks, which JSON forbids; the field then holds backslash and "n".
std::string WithoutLineBreaks(const std::string& json) {
  std::string out;
  bool text = false;
  for (std::size_t i = 0; i < json.size(); ++i) {
    char c = json[i];
    if (text && c == '\n') {
      out += "\\\\n";
      continue;
    }
    if (c == '"') text = !text;
    out += c;
    if (text && c == '\\' && i + 1 < json.size()) out += json[++i];
  }
  return out;
}

// The envelope of a reply, without members when it brought nothing. None: it failed, and a popup says so.
std::optional<Json::Value> Envelope(const std::string& text, bool refused) {
  if (text.empty() && !refused) return Json::Value();
  auto reply = Json::Parse(text);
  int code = reply && !reply->At("rc").Null() ? int(std::strtol(reply->At("rc").Text().c_str(), nullptr, 10)) : 200;
  if (!reply || !reply->At("error").Null() || (refused && code == 200)) {  // damaged, or a failure without a word
    Logic::Network::NetowrkErrorOccurred(GameConst::Game::FATAL);
    return {};
  }
  if (code == 200) return reply;
  ApiWatch::refused(code);
  bool explained = !reply->At("detail").Null() && !reply->At("sub_detail").Null();
  ErrorManager::Occur(code, explained ? reply->At("detail").Text() : "",
                      explained ? reply->At("sub_detail").Text() : "");
  return {};
}

TaskOf<std::optional<Json::Value>> Send(std::string path, Callback<void()> failed, APIManager::Params params) {
  HttpRequest request{
      .url = Network::NetworkConfig::GetURL() + "/" + path, .post = true, .headers = {{"pf", "1"}, {"cmp", "1"}}};
  for (auto& [name, value] : params) request.form.emplace_back(name, value.text);
  if (!APIManager::userId().empty()) request.form.emplace_back("user_id", APIManager::userId());

  ApiWatch::sent(path);
  Transfer transfer = Http::Send(std::move(request));
  for (double start = Clock::realTime; !transfer.Done();) {
    co_await NextFrame();
    if (Clock::realTime - start < Patience) continue;
    Log::Error(path + "＠Client_TimeOut");
    Logic::Network::NetowrkErrorOccurred(GameConst::Game::TIMEOUT);
    co_return std::nullopt;
  }
  // Never its text: it may hold a password.
  Log::Debug(path + ": " + std::to_string(transfer.Status()) + ", " + std::to_string(transfer.Body().size()) +
             " bytes");

  if (transfer.Good()) {
    KeepCookie(transfer.Headers());
    auto text = Gunzip(transfer.Body());
    if (text) co_return Envelope(*text, false);
    Logic::Network::NetowrkErrorOccurred(GameConst::Game::FATAL);
    co_return std::nullopt;
  }
  Log::Error(path + ": " + (transfer.Status() ? "status " + std::to_string(transfer.Status()) : transfer.Error()));
  failed();
  if (Logic::Network::NetowrkErrorOccurred(transfer.Status())) co_return std::nullopt;
  co_return Envelope(transfer.Body(), true);
}

// The way of one request. It belongs to the client, not to the screen that asked: when that is gone, only its callbacks
// fall silent. counted: the loading screen's counter includes it.
Task Road(std::string path, Callback<void(const std::string*)> done, Callback<void()> failed, APIManager::Params params,
          bool counted) {
  co_await Until([] { return !*busy; });
  std::optional<Slot> slot(std::in_place);
  Overlay overlay;
  if (counted) {
    LoadingManager::AddProgressMaxCount();
    LoadingManager::AddProgressCurrentCount();
  }

  std::optional<Json::Value> reply;
  while (!(reply = co_await Send(path, failed, params))) {
    *again = false;
    co_await Until([] { return *again || !ErrorPopUpManager::IsOpenPopup(); });
    if (*again) continue;
    // Given up. If the popup leads to the title, whoever waits for the reply does not go on in a screen that is about
    // to end.
    slot.reset();
    co_await Until([] { return *AppSceneManager::state == AppSceneManager::UPDATE_STATE::IDLE; });
    co_return;
  }
  slot.reset();

  if (const auto& rows = reply->At("DB"); !rows.Null())
    co_await DBManager::SetList(rows.Text(), counted && path == MasterData);
  if (const auto& keys = reply->At("DL"); !keys.Null()) co_await DBManager::DelList(keys.Text(), false);
  if (const auto& missions = reply->At("MSN"); !missions.Null()) {
    *APIManager::missionResult =
        Json::Read<APIManager::MissionResult>(WithoutLineBreaks(missions.Text())).value_or(APIManager::MissionResult());
    FeatureHooks::ReportClearedMissions(APIManager::missionResult->cleared);
  }
  std::string result = WithoutLineBreaks(reply->At("API").Text());
  done(reply->At("API").Null() ? nullptr : &result);
}
}  // namespace

APIManager::Value::Value(float number) : text(fmt::format("{}", number)) {}

APIManager::Value::Value(double number) : text(fmt::format("{}", number)) {}

Task APIManager::Get(std::string path, Callback<void()> done, Callback<void()> failed, Params params) {
  co_await Instance().StartTask(Road(std::move(path), {anyone, [done](const std::string*) { done(); }},
                                     std::move(failed), std::move(params), /*counted=*/true));
}

Task APIManager::Request(std::string path, Callback<void(const std::string*)> done, Callback<void()> failed,
                         Params params) {
  co_await Instance().StartTask(
      Road(std::move(path), std::move(done), std::move(failed), std::move(params), /*counted=*/false));
}

bool APIManager::IsRequesting() { return *running > 0; }

void APIManager::Retry() { *again = true; }

std::string APIManager::userId() {
  if (knownUserId->empty()) *knownUserId = Prefs().Text("user_id");
  return *knownUserId;
}

std::int64_t APIManager::UserId() { return std::strtoll(userId().c_str(), nullptr, 10); }

std::string APIManager::passwd() {
  if (knownPasswd->empty()) *knownPasswd = Prefs().Secret("passwd");
  return *knownPasswd;
}

void APIManager::ResetUserId() { knownUserId->clear(); }

void APIManager::ResetPassword() { knownPasswd->clear(); }

std::string APIManager::GetHsHeader() { return *cookie; }
