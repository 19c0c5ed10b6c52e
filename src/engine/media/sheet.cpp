#include "engine/media/sheet.h"
#include <fcntl.h>
#include <unistd.h>
#include <algorithm>
#include <cmath>
#include <cstdlib>
#include "engine/data.h"

namespace engine::Sound {
namespace {
std::vector<std::string> Words(std::string_view line) {
  std::vector<std::string> words;
  for (std::size_t at = 0; (at = line.find_first_not_of(" \t\r", at)) != line.npos;) {
    std::size_t end = std::min(line.find_first_of(" \t\r", at), line.size());
    if (line[at] == '#') break;
    words.emplace_back(line.substr(at, end - at));
    at = end;
  }
  return words;
}

float Number(const std::string& text, float low, float high) {
  const float n = std::strtof(text.c_str(), nullptr);
  return std::isfinite(n) ? std::clamp(n, low, high) : low;
}

int CategoryNumber(std::string_view word) { return word == "BGM" ? 0 : word == "SE" ? 1 : word == "VO" ? 2 : -1; }

Cue ReadCue(const std::vector<std::string>& words) {
  Cue cue;
  cue.name = words[1];
  for (std::size_t i = 2; i < words.size(); ++i) {
    if (const int category = CategoryNumber(words[i]); category >= 0)
      cue.category = Category(category);
    else if (words[i] == "loop")
      cue.loop = true;
    else if (words[i] == "volume" && i + 1 < words.size())
      cue.volume = Number(words[++i], 0, 4);
  }
  return cue;
}

Wave ReadWave(const std::vector<std::string>& words, std::int64_t fileSize) {
  Wave wave;
  const std::int64_t at = std::strtoll(words[1].c_str(), nullptr, 10),
                     size = std::strtoll(words[2].c_str(), nullptr, 10);
  if (at >= 0 && size > 0 && at < fileSize && size <= fileSize - at) {
    wave.at = at;
    wave.size = size;
  }
  if (words.size() > 3) wave.control = words[3];
  for (std::size_t i = 4; i < words.size(); ++i)
    if (auto colon = words[i].find(':'); colon != std::string::npos)
      wave.curve.push_back({Number(words[i], -1e6f, 1e6f), Number(words[i].substr(colon + 1), 0, 4)});
  std::stable_sort(wave.curve.begin(), wave.curve.end(), [](Vec2 a, Vec2 b) { return a.x < b.x; });
  return wave;
}

bool ReadAction(const std::vector<std::string>& words, Action& action) {
  if (words.size() > 3 && words[words.size() - 2] == "over") action.over = Number(words.back(), 0, 60);
  if (words[0] == "control" && words.size() > 2) {
    action.kind = Action::Kind::Control;
    action.control = words[1];
    action.value = Number(words[2], -1e6f, 1e6f);
    return true;
  }
  action.category = CategoryNumber(words[1]);
  if (action.category < 0 && words[1] != "ALL") return false;
  if (words[0] == "stop") return true;
  action.kind = Action::Kind::Level;
  if (words[0] != "level" || words.size() < 3) return false;
  action.value = Number(words[2], 0, 4);
  return true;
}
}  // namespace

float Wave::Loudness(float value) const {
  if (curve.empty()) return 1;
  if (value <= curve.front().x) return curve.front().y;
  for (std::size_t i = 1; i < curve.size(); ++i) {
    const Vec2 a = curve[i - 1], b = curve[i];
    if (value < b.x) return a.y + (b.y - a.y) * (value - a.x) / (b.x - a.x);
  }
  return curve.back().y;
}

SheetData::~SheetData() {
  if (file >= 0) close(file);
}

Sheet LoadSheet(const std::string& cues, const std::string& waves) {
  const auto text = ReadFile(cues);
  if (!text) return {};
  Sheet sheet = new SheetData;
  sheet->name = cues.substr(cues.rfind('/') + 1);
  if (!waves.empty()) sheet->file = open(waves.c_str(), O_RDONLY | O_CLOEXEC);
  const std::int64_t fileSize = sheet->file >= 0 ? lseek(sheet->file, 0, SEEK_END) : 0;

  int damaged = 0, lost = 0;
  for (std::size_t at = 0; at < text->size();) {
    const std::size_t end = std::min(text->find('\n', at), text->size());
    const auto words = Words(std::string_view(*text).substr(at, end - at));
    at = end + 1;
    if (words.empty()) continue;
    Action action;
    if (words.size() > 1 && words[0] == "cue") {
      sheet->cues.push_back(ReadCue(words));
    } else if (words.size() > 2 && words[0] == "wave" && !sheet->cues.empty()) {
      sheet->cues.back().waves.push_back(ReadWave(words, fileSize));
      lost += !sheet->cues.back().waves.back().size;
    } else if (words.size() > 1 && !sheet->cues.empty() && ReadAction(words, action)) {
      sheet->cues.back().actions.push_back(action);
    } else {
      ++damaged;
    }
  }
  if (damaged) Log::Error("sound sheet " + cues + ": " + std::to_string(damaged) + " lines cannot be read");
  if (lost && sheet->file >= 0)
    Log::Error("sound sheet " + cues + ": " + std::to_string(lost) + " waves lie outside " + waves);
  return sheet;
}
}  // namespace engine::Sound
