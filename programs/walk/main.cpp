// walk FOLDER CHAPTER… [1280x720] [--mishaps | --fingers SEEDS [--at PICTURES]]
// Plays these chapters, or "all", and saves their pictures in the folder. It fails when a chapter gets stuck or the
// game logs an error. After "all" it names the scenes and popups that no chapter reached. For the two options see
// mishaps.h and fingers.h.
#include <fmt/format.h>
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <set>

#include "engine/core/log_watch.h"
#include "fingers.h"
#include "mishaps.h"
#include "ui/pop_up_manager.h"
#include "ui/pop_up_watch.h"
#include "walk.h"

namespace {
// Names of the scenes and paths of the popups that were shown.
std::set<std::string> reached;

const Chapter* playing = nullptr;
int expectedErrors = 0;

void NoteLine(const std::string& line, bool isError) {
  if (isError && playing && playing->Expects(line)) ++expectedErrors;
}

void NoteScene(const std::string& name, LoadMode) { reached.insert(name); }

void NotePopUp(const std::string& path) { reached.insert(path); }

// Listeners end with each restart of the game, so they are set anew in its first frame.
void Watch() {
  static Lasting<bool> watching;
  if (std::exchange(*watching, true)) return;
  reached.insert(Scenes::Active());
  Scenes::loaded.Add({anyone, &NoteScene});
  PopUpWatch::opened.Add({anyone, &NotePopUp});
  Log::written.Add({anyone, &NoteLine});
}

const Loop::Hook watch(Phase::Input, &Watch);

void NameUnreached() {
  for (auto& file : ListFiles(Paths::Resources() + "/scenes")) {
    const std::string scene = std::filesystem::path(file).stem();
    if (!reached.contains(scene) && scene != "Missing") fmt::print("not reached: scene {}\n", scene);
  }
  for (auto type : AllOf<PopUpManager::PopUpType>())
    if (!reached.contains(PopUpManager::TemplatePath(type))) fmt::print("not reached: popup {}\n", ToText(type));
}

bool Play(const Chapter& chapter, const std::string& folder) {
  playing = &chapter;
  expectedErrors = 0;
  const int errorsBefore = Log::ErrorCount();
  const std::string prefix = folder + "/" + chapter.name;
  std::optional<Walk> walk;
  try {
    walk.emplace(chapter.begin, prefix);
    chapter.play(*walk);
  } catch (const std::exception& stuck) {
    if (walk) walk->Save("STUCK");
    fmt::print("{}: {}\n", chapter.name, stuck.what());
    return false;
  }
  const int errors = Log::ErrorCount() - errorsBefore - expectedErrors;
  if (errors > 0) fmt::print("{}: the game logged {} errors\n", chapter.name, errors);
  return errors == 0;
}

int Usage() {
  std::fputs("walk FOLDER CHAPTER... [1280x720] [--mishaps | --fingers SEEDS [--at PICTURES]]\nChapters: all", stderr);
  for (const Chapter* chapter : Chapter::All()) fmt::print(stderr, " {}", chapter->name);
  std::fputs("\n", stderr);
  return 2;
}
}  // namespace

int main(int count, char** words) {
  auto& all = Chapter::All();
  std::ranges::sort(all, {}, &Chapter::name);

  Vec2i size{1280, 720};
  std::vector<const Chapter*> chosen;
  bool mishaps = false;
  std::optional<Numbers> seeds;
  Numbers pictures;
  for (int i = 2; i < count; ++i) {
    const std::string word = words[i];
    const auto named = std::ranges::find(all, word, &Chapter::name);
    if (word == "all") {
      chosen = all;
    } else if (word == "--mishaps") {
      mishaps = true;
    } else if (word == "--fingers" && i + 1 < count) {
      seeds = Numbers::Read(words[++i]);
    } else if (word == "--at" && i + 1 < count) {
      pictures = Numbers::Read(words[++i]);
    } else if (named != all.end()) {
      chosen.push_back(*named);
    } else if (std::sscanf(word.c_str(), "%dx%d", &size.x, &size.y) != 2) {
      return Usage();
    }
  }
  if (chosen.empty()) return Usage();

  const std::string folder = words[1];
  std::error_code failed;
  std::filesystem::create_directories(folder, failed);
  if (failed) {
    fmt::print(stderr, "walk: there is no folder {}\n", folder);
    return 1;
  }
  setenv("SDL_AUDIODRIVER", "dummy", 0);
  if (!Screen::Open(size, true)) return 1;

  if (mishaps) return PlayMishaps(chosen, folder) ? 0 : 1;
  if (seeds) return PlayFingers(chosen, folder, *seeds, pictures) ? 0 : 1;

  bool good = true;
  for (const Chapter* chapter : chosen) good = Play(*chapter, folder) && good;
  if (chosen == all) NameUnreached();
  return good ? 0 : 1;
}
