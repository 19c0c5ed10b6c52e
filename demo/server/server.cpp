/*
 * Answers the game's requests: it runs handlers, hands out master data, files and web pages, and
 * on a test server also obeys commands that move the clock or make requests fail. A post first
 * goes to control(), then through faulty() to master data, a handler or a file; a get goes through
 * faulty() to a page or a file. run() gives a handler one transaction, which is committed as a
 * whole or rolled back. The world, the store, the sessions and the kept texts are shared, and
 * lock_ guards them while a request is run. It is taken inside the answer, so a caller must not
 * hold it already.
 */
#include "server/server.h"
#include <unistd.h>
#include <algorithm>
#include <chrono>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <sstream>
#include <thread>

namespace demo {
namespace fs = std::filesystem;

namespace {
// A missing field and an empty one look the same here. Where the difference matters, callers ask
// form.contains first.
std::string value(const Call::Form& form, const char* name) {
  auto field = form.find(name);
  return field == form.end() ? "" : field->second;
}

int number(const Call::Form& form, const char* name) { return std::atoi(value(form, name).c_str()); }

// What the editors have sent: a file for each row of serial_data, named by its id, beside the state file.
fs::path motionsFolder(const Options& options) { return options.state + ".motions"; }

void readMotions(const Options& options, Master& master) {
  // A folder that is not there only sets the error code, and the loop then has nothing to go
  // through.
  std::error_code none;
  for (auto& file : fs::directory_iterator(motionsFolder(options), none)) {
    // Passes over a ".new" file that keepMotions did not get to rename.
    if (file.path().has_extension()) continue;
    std::string data;
    // Reads up to the first white space, so the data of a row has to be one word.
    std::ifstream(file.path()) >> data;
    master.table("serial_data").put({file.path().filename().string(), data});
  }
}

// False: the file is as it was.
bool keepMotions(const Options& options, int unit, const std::string& data) {
  if (!fs::is_regular_file(options.state)) return true;  // this server keeps nothing
  const fs::path file = motionsFolder(options) / std::to_string(unit), fresh = file.string() + ".new";
  std::error_code failed;
  // Its error is not looked at: without the folder the write below fails, and that is reported.
  fs::create_directories(file.parent_path(), failed);
  // Flushed before the stream is tested, so a full disk is noticed while the old file is still in
  // place. The stream is closed again before the renaming.
  if (!(std::ofstream(fresh) << data << std::flush)) return false;
  fs::rename(fresh, file, failed);
  return !failed;
}
}  // namespace

// Brings addresses into the one form that is compared elsewhere: "//a//b/" becomes "a/b/". A slash
// at the end stays, as "adv_script/" needs it.
std::string plainPath(std::string_view address) {
  std::string out;
  for (char c : address)
    if (c != '?' && (c != '/' || (!out.empty() && out.back() != '/'))) out += c;
  return out;
}

// In whole hours. Tests begin at the same time of day whenever they are run, and far from the change of the day.
static std::int64_t secondsToTestHour(std::int64_t now) {
  constexpr std::int64_t kHour = 3600, kTestHour = 11;  // universal time: eight in the evening in Japan
  // Only ever forward: at 14 hours it is (11 - 14 + 24) % 24 = 21 hours, at 9 it is 2, at 11 none.
  // Minutes and seconds stay as they are.
  return (kTestHour - now / kHour % 24 + 24) % 24 * kHour;
}

Server::Server(const Options& options) : options_(options), world_(options.demo), store_(options.state, options.test) {
  // Seed 0 means none was given, and the generator stays as it was made.
  if (options.seed) world_.random.seed(std::uint64_t(options.seed));
  if (options.test) world_.clockShift = secondsToTestHour(world_.now());
  readMotions(options, world_.master);
  splitBonusTimes(world_);
  makePeople(world_, store_);
  world_.tutorial = options.tutorial;
  world_.headStart = options.headStart;
}

// Who asks? The login makes an account or checks a password; everything else names its player. The server is for one
// person on one machine and listens on loopback alone.
std::int64_t Server::player(const std::string& path, const Call::Form& form, std::string& secret) {
  auto id = value(form, "user_id");
  if (path == "user/login" && (id.empty() || id == "0")) {
    // Holds only while no other row is made in between, which the lock and the transaction in
    // run() see to.
    secret = store_.newPassword(store_.lastId + 1);  // the id of the row that is made next, the player's own
    return store_.lastId + 1;
  }
  // Player 0 is nobody: run() then begins no day.
  if (path.starts_with("migration/execute")) return 0;
  auto player = std::atoll(id.c_str());
  bool known = store_.hasAccount(player);
  if (path == "user/login" && form.contains("passwd")) {
    // Set before the password is checked, but a wrong one throws below, so run() never makes a
    // session from it.
    secret = value(form, "passwd");
    known = store_.passwordFits(player, secret);
  }
  if (!known) throw Refuse{401, "unknown player or wrong password"};
  return player;
}

// A day begins with its first request. The login sees to it itself, and an open mission page still hands out what it
// offers of the day before.
static bool beginsDay(const std::string& path) {
  return path != "user/login" && path != "mission/receive" && !path.starts_with("debug/");
}

Server::Reply Server::run(const std::string& path, const Handler& handler, const Call::Form& form) {
  std::lock_guard guard(lock_);
  if (!path.starts_with("debug/")) {
    // Taken out whatever is asked now, so a kept reply serves once and only the very next request.
    // If a scout was done but its reply withheld, asking again brings the same cards and costs
    // nothing more.
    const auto last = std::exchange(undelivered_, std::nullopt);
    if (last && last->path == path && last->form == form) return last->reply;
  }
  // Kept outside the try block, since a refusal has to put it back by hand after the rollback.
  // Otherwise the next new player would get a later id.
  auto lastId = store_.lastId;
  auto refuse = [&](int rc, const std::string& why) {
    store_.rollBack();
    store_.lastId = lastId;
    std::cerr << path << ": " << rc << ", " << why << "\n";
    return Reply{.body = Json{{"rc", rc}, {"why", why}}.dump()};
  };
  try {
    // Takes SQLite's write lock at once, so a database that is busy is noticed here and not after
    // half the work. Being inside the try, that too becomes a reply.
    store_.run("BEGIN IMMEDIATE");
    std::string secret;
    auto me = player(path, form, secret);
    Call call(world_, store_, form, me);
    call.secret = secret;
    // Part of the same transaction: if the handler refuses, the new day is undone as well, and the
    // next request begins it again.
    if (beginsDay(path) && me) {
      // First, so that what was waiting under a clock that ran ahead is put right before the day
      // brings anything new.
      call.followClock();
      call.newDay();
    }
    handler(call);
    Reply reply{.body = call.commit()};
    store_.run("COMMIT");
    // Only a login sets a secret. The session is made after COMMIT, so a login that failed leaves
    // none behind.
    if (!secret.empty()) {
      auto session = randomText();
      sessions_[session] = me;
      reply.headers.emplace("Set-Cookie", "sid=" + session + "; path=/");
    }
    return reply;
  } catch (const Refuse& r) {
    return refuse(r.rc, r.why);
  } catch (const std::exception& e) {
    return refuse(500, e.what());
  }
}

std::string Server::masterData(const Call::Form& form) {
  std::lock_guard guard(lock_);
  std::vector<std::string> names;
  if (form.contains("table_list_csv")) {
    std::stringstream list(value(form, "table_list_csv"));
    for (std::string name; std::getline(list, name, ',');) names.push_back(name);
  } else
    for (auto& [name, table] : world_.master.tables()) names.push_back(name);
  std::string all = "{";
  for (auto& name : names) {
    auto table = world_.master.tables().find(name);
    // Names without a table are left out without an error.
    if (table == world_.master.tables().end()) continue;
    // Written once and then kept. Whoever changes a table has to erase its text, as battle/update
    // does, or the old one goes on being sent.
    auto& text = tableTexts_[name];
    if (text.empty()) text = table->second.wire();
    // The length tells whether a comma is needed. The position in names would not do, as the first
    // of them may have been left out.
    all += (all.size() > 1 ? ",\"" : "\"") + name + "\":" + text;
  }
  // DB is not an object but a string that holds JSON, hence the second quoting.
  return R"({"rc":200,"DB":)" + jsonText(all + "}") + "}";
}

std::string Server::hashes() {
  std::string whole;
  Json list = Json::list();
  for (auto& [name, table] : world_.master.tables()) {
    // The hash over all is made from those of the tables in their order, so it has to be gone
    // through in the same order each time.
    whole += table.hash();
    list.add({{"name", name}, {"hash", table.hash()}});
  }
  return Json{{"whole", std::to_string(std::hash<std::string>()(whole))}, {"list", list}}.dump();
}

// False means that the path is no command here, and post() goes on with it. A command that was
// refused still returns true, with its rc in the reply.
bool Server::control(const std::string& path, const Call::Form& form, Reply& reply) {
  if (!options_.test && !(options_.developer && path == "battle/update")) return false;
  reply = {.body = R"({"rc":200})"};
  std::lock_guard guard(lock_);
  if (path == "demo/clock")
    world_.clockShift += std::atoll(value(form, "add").c_str());
  else if (path == "demo/fail") {
    // A missing field counts as 0. For times that becomes 1, because faulty() takes 0 to mean that
    // there is no fault.
    Fault f{.status = number(form, "status"),
            .times = std::max(1, number(form, "times")),
            .wait = number(form, "wait"),
            .late = number(form, "late") != 0,
            .reply = "",
            .header = value(form, "header")};
    if (form.contains("rc"))
      f.reply =
          Json{{"rc", number(form, "rc")}, {"detail", value(form, "detail")}, {"sub_detail", value(form, "sub_detail")}}
              .dump();
    // Replaces the reply made from rc if both were sent.
    if (form.contains("api")) f.reply = Json{{"API", value(form, "api")}}.dump();
    faults_[plainPath(value(form, "path"))] = f;
  } else if (path == "demo/mark") {
    store_.mark();
    // The generator is kept along with the data, so that the same draws come out again after a
    // rewind.
    markedRandom_ = world_.random;
  } else if (path == "demo/rewind") {
    store_.rewind();
    // The reply belongs to a state that is gone; kept, it would answer a request that has to be
    // done anew.
    undelivered_.reset();
    world_.random = markedRandom_;
  } else if (path == "demo/routes") {
    Json routes = Json::list();
    for (auto& [route, handler] : requests()) routes.add(route);
    reply.body = routes.dump();
  } else if (path == "battle/update") {
    const int unit = number(form, "unit_id");
    // The file comes before the table in memory: if it cannot be written, both stay as they were.
    if (unit <= 0 || !keepMotions(options_, unit, value(form, "data"))) {
      reply.body = R"({"rc":400})";
      return true;
    }
    world_.master.table("serial_data").put({std::to_string(unit), value(form, "data")});
    tableTexts_.erase("serial_data");
  } else
    return false;
  return true;
}

// The developer menu's item grant.
static On grant("debug/recieve", [](Call& c) {
  // Goes through the same give() as prizes do, so what is too much of an item lands in the present
  // box here too. Kinds such as Kiseki do not look at the id.
  c.give(int(c.num("type", 1, 99)), c.num("id", 0, INT64_MAX, 0), c.num("amount", 1, 1'000'000));
});

// What the header should show.
static On counters("debug/counters", [](Call& c) {
  std::int64_t diamonds = 0;
  for (auto& purse : c.rows("user_diamond")) diamonds += purse.num("amount");
  c.api = {{"diamonds", diamonds}, {"kiseki", c.row("user").num("kiseki")}, {"battle_points", c.battlePoints()}};
});

// All that the player has.
static On allRows("debug/rows", [](Call& c) { c.sendAll(); });

// The answer, or what a test wants in its place.
template <class Answer>
Server::Reply Server::faulty(const std::string& path, const Call::Form& form, Answer answer) {
  Fault f{.times = 0};
  {
    // Held for this block only: the wait below must not hold up other requests, and the answer
    // takes the lock itself.
    std::lock_guard guard(lock_);
    if (auto at = faults_.find(path); at != faults_.end()) {
      // A copy, as the entry may be erased on the next line. With times 2 it serves two requests
      // and is then gone.
      f = at->second;
      if (--at->second.times <= 0) faults_.erase(at);
    }
  }
  if (!f.times) return answer();
  std::this_thread::sleep_for(std::chrono::milliseconds(f.wait));
  Reply reply;
  // A late fault lets the request take effect and only hides its reply. One that is not late keeps
  // the request from being run at all, unless it just adds a wait or a header.
  if (f.late || (!f.status && f.reply.empty())) reply = answer();
  if (f.late && (f.status || !f.reply.empty())) {
    std::lock_guard guard(lock_);
    undelivered_ = {path, form, reply};
  }
  if (f.status) reply = {.status = f.status};
  // A reply without a status goes out as 200, which is how a refusal by rc looks to the game.
  if (!f.reply.empty()) reply = {.status = f.status ? f.status : 200, .body = f.reply};
  if (auto colon = f.header.find(':'); colon != std::string::npos)
    reply.headers.emplace(f.header.substr(0, colon), f.header.substr(f.header.find_first_not_of(' ', colon + 1)));
  return reply;
}

Server::Reply Server::post(const std::string& path, const Call::Form& form) {
  Reply reply;
  // Before faulty(), so that no fault can keep a test from setting the clock or rewinding.
  if (control(path, form, reply)) return reply;
  return faulty(path, form, [&]() -> Reply {
    if (path == "db/master_data") return {.body = masterData(form)};
    const auto request = requests().find(path);
    const bool allowed = options_.test || options_.developer || !path.starts_with("debug/");
    // A debug request that is not allowed is treated like an unknown address and ends in "no such
    // file".
    return request != requests().end() && allowed ? run(path, request->second, form) : file(path);
  });
}

Server::Reply Server::get(const std::string& path, const Call::Form& query, const std::string& session) {
  return faulty(path, query,
                [&] { return path.starts_with("webview/") ? page(path.substr(8), query, session) : file(path); });
}

Server::Reply Server::page(const std::string& name, const Call::Form& query, const std::string& session) {
  std::ifstream in;
  // A name with "/" in it is not opened, and the stream that stays closed gives the 404 below.
  if (name.find('/') == name.npos) in.open(options_.demo + "/pages/" + name + ".html");
  if (!in.is_open()) return {.status = 404, .body = "no such file", .type = "text/plain"};
  std::stringstream all;
  all << in.rdbuf();
  Reply reply{.body = all.str(), .type = "text/html; charset=utf-8"};
  std::lock_guard guard(lock_);
  // Takes a whole cookie header as well as the bare value: both "sid=abc; a=b" and "abc" give
  // "abc". Without a ";" the length becomes huge, and substr stops at the end.
  auto from = session.find("sid=");
  auto player =
      sessions_.find(from == session.npos ? session : session.substr(from + 4, session.find(';', from) - from - 4));
  // Without a known session the page is filled for player 0. There is no commit() here, so a page
  // is no place to change the player's rows.
  Call call(world_, store_, query, player == sessions_.end() ? 0 : player->second);
  try {
    fillPage(reply.body, name, call);
  } catch (const Refuse& r) {
    return {.status = 400, .body = r.why, .type = "text/plain"};
  }
  return reply;
}

// Where the packer has put what the game asks for at that address, below its folder; empty: nowhere.
static fs::path packed(const std::string& address) {
  struct Place {
    std::string_view below, folder;
  };

  static constexpr Place kPlaces[] = {{"adv_script/crypt/", "adv_script"},
                                      {"as/atlas_assets/", "atlas"},
                                      {"as/video/", "video"},
                                      {"raw/video/", "video"}};

  // Without any "/" rfind gives npos, and npos + 1 is 0: the name is then the whole address.
  const std::string name = address.substr(address.rfind('/') + 1);
  if (name.starts_with('.')) return {};
  if (address == "raw/main_assets_hash" || name == "main_assets.json") return name;  // the list: under every version
  for (auto& [below, folder] : kPlaces)
    if (address.starts_with(below)) return fs::path(folder) / name;
  // A version, then the bundle, whose name may have "/" in it.
  for (std::string_view below : {"as/main_assets/Android/", "as/main_assets/"})
    if (address.starts_with(below)) {
      // "as/main_assets/Android/12/ui/icon" loses its beginning and the version 12, and "ui/icon"
      // becomes "bundles/ui+icon". The longer beginning is tried first, or "Android" would pass
      // for the version.
      std::string bundle = address.substr(address.find('/', below.size()) + 1);
      std::ranges::replace(bundle, '/', '+');
      return bundle.starts_with('.') ? fs::path() : fs::path("bundles") / bundle;
    }
  return {};
}

// Plain files, and what the packer made: the list of bundles, bundles, scripts, movies.
Server::Reply Server::file(const std::string& path) {
  if (path == "raw/version_host.json") return {.body = R"({"version":"","applying":0})"};
  if (path == "raw/table_hash.json") return {.body = hashes()};
  if (path == "adv_script/") return {.body = scripts(), .type = "text/plain"};
  const fs::path from = fs::path(options_.world) / packed(path);
  // Shared, because a Reply is copied when faulty() keeps it, and a stream cannot be. The contents
  // are not read into memory here.
  auto in = std::make_shared<std::ifstream>(from, std::ios::binary);
  // Opening a folder may succeed, so the stream alone does not tell. An address that packed() does
  // not know leads to the world folder itself and is caught here.
  if (!*in || !fs::is_regular_file(from)) return {.status = 404, .body = "no such file", .type = "text/plain"};
  return {.type = "application/octet-stream", .file = std::move(in)};
}

void Server::end() {
  // Waits for the request that is being run and is never unlocked, so no other can begin before
  // the process ends.
  lock_.lock();
  try {
    store_.run("PRAGMA wal_checkpoint(TRUNCATE)");
  } catch (const std::exception& e) {  // the next start finds it in the journal
    std::cerr << "funfair-server: " << e.what() << "\n";
  }
  // Runs no destructors, so threads that still wait for the lock do not find the server half taken
  // down.
  _exit(0);
}

std::string Server::scriptKey() const {
  std::string key;
  std::getline(std::ifstream(options_.demo + "/script_key"), key);
  return key;
}

// The names of the scenario scripts, for the developers' menu.
std::string Server::scripts() {
  std::string out;
  std::vector<std::string> names;
  for (auto& entry : fs::directory_iterator(fs::path(options_.demo) / "assets/adv_script"))
    if (entry.path().extension() == ".txt") names.push_back(entry.path().filename());
  // The folder is listed in no particular order.
  std::ranges::sort(names);
  for (auto& name : names) out += name + "\n";
  return out;
}
}  // namespace demo
