#include "mishaps.h"

#include <fmt/format.h>
#include <cstdio>
#include <filesystem>
#include <map>
#include <set>

#include "app/app_scene_manager.h"
#include "app/scenes.h"
#include "engine/core/log_watch.h"
#include "net/api_manager.h"
#include "net/api_watch.h"
#include "net/error_pop_up_manager.h"
#include "scenario/tutorial/tutorial_manager.h"
#include "tools/bad_line.h"
#include "tools/first_days.h"
#include "tools/newcomer.h"
#include "tools/onlooker.h"
#include "ui/pop_up_manager.h"
#include "ui/touch_effect.h"

namespace {
using BadLine::Mishap;
namespace fs = std::filesystem;

constexpr double kReadingTime = 3;  // seconds for which the player looks at a failure

// A route, and the scene that sends it: several screens may send the same, each with code of its own.
struct Request {
  std::string path, scene;

  auto operator<=>(const Request&) const = default;
};

// Hears the requests of screens, each before it leaves. One at a time.
class Wiretap {
 public:
  Wiretap(Walk& walk, std::function<void(const Request&)> hear) : walk_(walk), hear_(std::move(hear)) {
    current = this;
  }

  Wiretap(const Wiretap&) = delete;

  ~Wiretap() { current = nullptr; }

  static void OnSent(const std::string& address) {
    if (!current || address == current->walk_.AskedByHand()) return;
    Request request{address.substr(0, address.find('?')), Scenes::Active()};
    if (request.path == "user/login" && request.scene != "TitleScene") request.scene = "SceneBase";  // all share it
    current->hear_(request);
  }

 private:
  static inline Wiretap* current = nullptr;
  Walk& walk_;
  std::function<void(const Request&)> hear_;
};

bool isPlayingMishaps = false;    // other walks are not listened to
std::vector<std::string> errors;  // of the present play
std::uint64_t framesPlayed = 0;

void NoteLine(const std::string& line, bool isError) {
  if (isError) errors.push_back(line);
}

void NoteRefusal(int code) {
  if (code != BadLine::kRefusal) Log::Error(fmt::format("the server itself has refused a request, with {}", code));
}

// Listeners end with each restart of the game, so they are set anew in its first frame.
void OnFrame() {
  if (!isPlayingMishaps) return;
  ++framesPlayed;
  static Lasting<bool> listening;
  if (std::exchange(*listening, true)) return;
  ApiWatch::sent.Add({anyone, &Wiretap::OnSent});
  ApiWatch::refused.Add({anyone, &NoteRefusal});
  Log::written.Add({anyone, &NoteLine});
}

const Loop::Hook onFrame(Phase::Input, &OnFrame);

void Tell(const std::string& line) {
  std::puts(line.c_str());
  std::fflush(stdout);
}

// Whether the line tells of a mishap of that route. The routes of draws end with a "?".
bool TellsOfMishap(const std::string& line, const std::string& route) {
  return line.find(route + ": status 500") != line.npos || line.find(route + "?: status 500") != line.npos;
}

// Begins the chapter without pictures and hands it to `play`. False, with a line and a picture: it has got stuck, or
// the game has logged an error other than the victim's mishap.
bool Try(const Chapter& chapter, const std::string& prefix, const std::string& victim,
         std::function<void(Walk&)> play) {
  Walk walk(chapter.begin, prefix);
  walk.insteadOfPicture = [] {};
  errors.clear();
  std::string trouble;
  try {
    play(walk);
  } catch (const std::exception& stuck) {
    trouble = stuck.what();
  }
  std::erase_if(errors,
                [&](auto& line) { return chapter.Expects(line) || (!victim.empty() && TellsOfMishap(line, victim)); });
  if (trouble.empty() && errors.empty()) return true;
  walk.insteadOfPicture = {};
  walk.whileWaiting = {};
  walk.Save("TROUBLE");
  Tell(prefix + ": " + (trouble.empty() ? errors.front() : trouble));
  return false;
}

// ---- trying again ---------------------------------------------------------------------------------------------------

// Of each request: the chapter that sends it after the fewest frames.
struct Way {
  const Chapter* chapter;
  std::uint64_t frames;
};

using Ways = std::map<Request, Way>;

// A player who tries each request of a chapter until it is through.
class Insister {
 public:
  Insister(const Chapter& chapter, Walk& walk, Ways& ways) : chapter_(chapter), walk_(walk), ways_(ways) {}

  void Play() {
    const Wiretap wiretap(walk_, [this](const Request& request) { OnSent(request); });
    walk_.whileWaiting = [this] {
      if (refused_.empty() || isInsisting_ || !ErrorPopUpManager::IsOpenPopup()) return;
      isInsisting_ = true;
      Insist(std::exchange(refused_, {}));
      isInsisting_ = false;
    };
    chapter_.play(walk_);
    walk_.Wait(.2);  // for the last reply
    walk_.whileWaiting = {};
  }

 private:
  void OnSent(const Request& request) {
    if (std::exchange(expectsRetry_, false)) return;
    if (ErrorPopUpManager::IsOpenPopup()) Log::Error(request.path + " went out behind the popup of a failure");
    const Way way{&chapter_, framesPlayed - firstFrame_};
    if (Way& known = ways_.try_emplace(request, way).first->second; way.frames < known.frames) known = way;
    refused_ = request.path;
    BadLine::Arrange(walk_, refused_, Mishap::Refused);
  }

  // The second and the third try are refused too, but only after the server has taken them.
  void Insist(const std::string& path) {
    const std::uint64_t before = framesPlayed;
    walk_.Wait(kReadingTime);
    const std::string once = RowsAfterFalseRefusal(path);
    if (RowsAfterFalseRefusal(path) != once) throw Player::Stuck(path + " was carried out twice");
    TryAgain();
    firstFrame_ += framesPlayed - before;
  }

  std::string RowsAfterFalseRefusal(const std::string& path) {
    BadLine::Arrange(walk_, path, Mishap::FalselyRefused);
    TryAgain();
    BadLine::WaitForFailure(walk_);
    return BadLine::RowsOnServer(walk_);
  }

  void TryAgain() {
    expectsRetry_ = true;
    BadLine::TryAgain(walk_);
  }

  const Chapter& chapter_;
  Walk& walk_;
  Ways& ways_;
  std::uint64_t firstFrame_ = framesPlayed;
  std::string refused_;  // the route whose popup is due
  bool isInsisting_ = false, expectsRetry_ = false;
};

// ---- giving up ------------------------------------------------------------------------------------------------------

// The account and the device's files as they are in the room. The running program is no part of it.
class Bookmark {
 public:
  explicit Bookmark(Walk& walk) : walk_(walk) {
    walk_.Post("demo/mark");
    fs::copy(Paths::Data(), files_, fs::copy_options::recursive);
  }

  // By way of the title.
  void Return() const {
    AppSceneManager::ChangeScene<TitleScene>(true);
    walk_.WaitForScene("TitleScene");
    walk_.Post("demo/rewind");
    RemoveFile(Paths::Data());
    fs::copy(files_, Paths::Data(), fs::copy_options::recursive);
    Prefs() = preferences_;
    APIManager::ResetUserId();
    APIManager::ResetPassword();
    Random::Seed(1);
    walk_.EnterRoom();
  }

 private:
  Walk& walk_;
  Preferences preferences_ = Prefs();
  std::string files_ = Paths::Data() + "-marked";
};

// Ends a chapter early.
struct Interruption {};

// Plays up to that request, which goes wrong, and leaves by the popup.
void Suffer(const Chapter& chapter, Walk& walk, const Request& victim, Mishap mishap) {
  int sent = 0;
  const Wiretap wiretap(walk, [&](const Request& request) {
    if (request == victim && ++sent == 1) BadLine::Arrange(walk, victim.path, mishap);
    if (sent > 1 && ErrorPopUpManager::IsOpenPopup()) Log::Error("a request went out behind the popup of a failure");
  });
  walk.whileWaiting = [&] {
    if (sent > 0 && ErrorPopUpManager::IsOpenPopup()) throw Interruption();
  };
  try {
    chapter.play(walk);
  } catch (const Interruption&) {}
  walk.whileWaiting = {};
  if (sent == 0) throw Player::Stuck("the chapter has ended without the request");
  walk.Wait(kReadingTime);
  BadLine::GiveUp(walk);
}

void Expect(bool holds, const std::string& otherwise) {
  if (!holds) throw Player::Stuck("back in the room, " + otherwise);
}

void ExpectAFreePlayer(Walk& walk) {
  if (walk.Sees("ResumeBattle")) walk.Tap("ResumeBattle/Window/GiveUpBtn");
  walk.Wait(1);
  Expect(Scenes::Active() == "MyRoomScene", "the game went on to " + Scenes::Active());
  Expect(!ErrorPopUpManager::IsOpenPopup() && PopUpManager::GetOpenPopUpCount() == 0, "a popup is open");
  Expect(Onlooker::Disorder().empty(), Onlooker::Disorder());
  Expect(!APIManager::IsRequesting(), "a request does not end");
  Expect(Find<TouchEffect>()->PlayTouchEffect, "taps do not sparkle");
  Expect(Clock::scale == 1, "time does not run as usual");
  Expect(walk.CanTap("Group/Menu") && walk.CanTap("EditBtn"), "taps reach no button");
  const std::string difference = FirstDays::CompareCounters(walk);
  Expect(difference.empty(), difference);
  walk.Back();
  Expect(PopUpManager::GetOpenPopUpCount() == 1, "the back key does not offer the title");
  walk.Wait(.5);
  walk.Back();
  Expect(PopUpManager::GetOpenPopUpCount() == 0, "the back key does not close its question");
}

// From the title. Within the tutorial it is enough that the step can be finished.
void GoOn(const Chapter& chapter, Walk& walk) {
  if (chapter.begin == Begin::Tutorial) {
    Newcomer newcomer(walk);
    newcomer.LogIn();
    const int step = TutorialManager::StoredSeqNo();
    if (step < TutorialManager::kHeroChoice) return newcomer.PlayUntilStep(step + 1);
    newcomer.PlayToRoom();
    walk.ClearRoom();
  } else {
    walk.EnterRoom();
  }
  ExpectAFreePlayer(walk);
}

// All in one run of the program: whatever a mishap leaves behind there lies in the way to the next one.
void SufferAll(const Chapter& chapter, Walk& walk, const Request& victim, std::span<const Mishap> mishaps) {
  std::optional<Bookmark> beginning;
  if (mishaps.size() > 1) beginning.emplace(walk);
  for (std::size_t i = 0; i < mishaps.size(); ++i) {
    try {
      if (i > 0) beginning->Return();
      Suffer(chapter, walk, victim, mishaps[i]);
      GoOn(chapter, walk);
    } catch (const Player::Stuck& stuck) {
      throw Player::Stuck(fmt::format("mishap {}: {}", i + 1, stuck.what()));
    }
  }
}

bool GiveUpOn(const Request& victim, const Chapter& chapter, const std::string& folder) {
  // The game cannot tell the last from the first, so nothing need follow it.
  static constexpr Mishap kMishaps[] = {Mishap::ReplyLost, Mishap::Refused, Mishap::Lost};
  std::string name = victim.path;
  std::ranges::replace(name, '/', '-');
  const std::string prefix = fmt::format("{}/{}-{}-{}", folder, chapter.name, name, victim.scene);
  const auto suffer = [&](std::span<const Mishap> mishaps) {
    return Try(chapter, prefix, victim.path, [&](Walk& walk) { SufferAll(chapter, walk, victim, mishaps); });
  };
  const bool beginsInRoom = chapter.begin != Begin::Splash && chapter.begin != Begin::Tutorial;
  if (beginsInRoom) return suffer(kMishaps);
  return std::ranges::all_of(kMishaps, [&](const Mishap& mishap) { return suffer({&mishap, 1}); });
}

void NameUntried(const Ways& ways) {
  std::set<std::string> tried;
  for (const auto& [request, way] : ways) tried.insert(request.path);
  const Json::Value routes = Json::Parse(Visit(Begin::Splash).Post("demo/routes")).value();
  for (const Json::Value& route : routes.Items())
    if (!tried.contains(route.Text()) && !route.Text().starts_with("debug/"))
      fmt::print("not tried: {}\n", route.Text());
}
}  // namespace

bool PlayMishaps(const std::vector<const Chapter*>& chapters, const std::string& folder) {
  isPlayingMishaps = true;
  bool good = true;
  Ways ways;
  for (const Chapter* chapter : chapters) {
    const auto insist = [&](Walk& walk) { Insister(*chapter, walk, ways).Play(); };
    good = Try(*chapter, folder + "/" + chapter->name, "", insist) && good;
    Tell("insisted in " + chapter->name);
  }
  for (const auto& [request, way] : ways) {
    good = GiveUpOn(request, *way.chapter, folder) && good;
    Tell(fmt::format("gave up {} of {} in {}", request.path, request.scene, way.chapter->name));
  }
  if (chapters == Chapter::All()) NameUntried(ways);
  return good;
}
