#include "tools/visit.h"

#include <filesystem>

#include "net/api_manager.h"

namespace {
std::vector<std::string> ServerOptions(Begin begin) {
  std::vector<std::string> options{"--test", "--seed", "1"};
  if (begin != Begin::Tutorial) options.push_back("--no-tutorial");
  if (begin == Begin::Rich) options.push_back("--rich");
  if (begin == Begin::Advanced) options.push_back("--advanced");
  return options;
}

// Who wants to see a screen's help removes its key again.
void MarkHelpAsSeen() {
  for (const std::string screen : {"MyRoomEdit", "Mission", "HeroRode", "LimmitBreak", "DeckEdit", "ParkScene",
                                   "StoryScene", "BattleEventScene", "AreaEventScene"})
    Prefs().Set("MiniTutorial" + screen, 1);
  Prefs().Save();
}
}  // namespace

VisitGround::VisitGround(Begin begin) : ground_(std::filesystem::temp_directory_path() / ("funfair-" + NewId())) {
  ownServer_.emplace(ground_ + "/server.db", ServerOptions(begin));
  if (ownServer_->Url().empty()) throw Player::Stuck("the local server does not start");
}

VisitGround::~VisitGround() {
  ownServer_.reset();
  RemoveFile(ground_);
}

Visit::Visit(Begin begin) : VisitGround(begin), Player(ownServer_->Url(), ground_) {
  Random::Seed(1);
  if (begin == Begin::Splash || begin == Begin::Tutorial) return;
  EnterRoom();
  MarkHelpAsSeen();  // a new account begins with a device that has seen nothing
}

std::string Visit::Post(const std::string& path, Pairs form) {
  form.emplace_back("user_id", APIManager::userId());
  Transfer transfer = Http::Send({.url = ownServer_->Url() + "/" + path, .form = std::move(form)});
  Http::Settle();
  return transfer.Body();
}

void Visit::Ask(const std::string& path, const Pairs& form) {
  APIManager::Params params;
  for (auto& [name, value] : form) params.push_back({name, value});
  Await(path, APIManager::Get(path, {}, {}, params));
}

void Visit::Await(const std::string& path, Task request) {
  askedByHand_ = path;
  const TaskHandle sent = APIManager::Instance().StartTask(std::move(request));
  WaitFor("the reply to " + path, {anyone, [&] { return !sent.Running(); }});
  askedByHand_.clear();
}

void Visit::PassTime(std::int64_t seconds) { Post("demo/clock", {{"add", std::to_string(seconds)}}); }
