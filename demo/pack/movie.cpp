#include "pack/movie.h"
#include <unistd.h>
#include <filesystem>
#include <sstream>
#include "engine/data.h"
#include "pack/picture.h"
#include "pack/shell.h"

namespace pack {
using namespace engine;
namespace fs = std::filesystem;

static std::string Caption(const std::string& text) {
  return R"(<svg xmlns="http://www.w3.org/2000/svg" width="1280" height="720"><g font-family="'M PLUS 1'" font-weight="800" font-size="52" text-anchor="middle">)"
         R"(<text x="640" y="100" stroke="#3a2152" stroke-width="14" stroke-linejoin="round" fill="#3a2152">)" +
         text + R"(</text><text x="640" y="100" fill="#fff6d8">)" + text + "</text></g></svg>";
}

std::string Movie(const std::string& demo, const std::string& cache) {
  constexpr int Seconds = 8;  // a card; one fades into the next within the last of them
  std::vector<std::pair<std::string, std::string>> cards;
  std::istringstream lines(Contents(demo + "/movie.txt"));
  std::string sum = "4";  // another number makes the movie anew, also of the same cards
  for (std::string line; std::getline(lines, line);) {
    auto bar = line.find('|');
    if (line[0] == '#' || bar == line.npos) continue;
    auto still = demo + "/assets/Images/Adv/Still/" + line.substr(0, bar) + ".svg";
    cards.emplace_back(still, line.substr(bar + 1));
    sum += PictureSum(still, {}) + line;
  }
  const auto kept = cache + "/movies/" + Hex(Sha256(sum)).substr(0, 40) + ".mp4";
  if (cards.empty() || fs::exists(kept)) return kept;

  const auto work = kept + "." + std::to_string(getpid());
  std::string inputs, filters, last;
  for (std::size_t i = 0; i < cards.size(); ++i) {
    auto n = std::to_string(i), picture = work + "/" + n + ".png", text = work + "/" + n + "t.png",
         svg = work + "/" + n + ".svg";
    WriteFile(picture, DrawPicture(cards[i].first, {}), FileAccess::Shared, false);
    WriteFile(svg, Caption(cards[i].second), FileAccess::Shared, false);
    WriteFile(text, DrawPicture(svg, {}), FileAccess::Shared, false);
    for (auto& file : {picture, text}) inputs += " -framerate 30 -i " + Quoted(file);
    const auto still = std::to_string(2 * i), caption = std::to_string(2 * i + 1);
    // One picture, decoded once.
    const std::string stand = "loop=" + std::to_string(Seconds * 30) + ":1,trim=duration=" + std::to_string(Seconds);
    // The still is larger than the picture and drifts below it, every second one the other way.
    const std::string drift = i % 2 ? "x='160-20*t':y='150-12*t'" : "x='20*t':y='60+10*t'";
    filters += "[" + still + "]scale=1440:960,format=yuva420p," + stand + ",crop=1280:720:" + drift + "[s" + n + "];[" +
               caption + "]format=yuva420p," + stand + ",fade=in:st=0.9:d=0.7:alpha=1,fade=out:st=6.6:d=0.5:alpha=1[t" +
               n + "];[s" + n + "][t" + n + "]overlay[c" + n + "];";
    if (i)
      filters += "[" + last + "][c" + n + "]xfade=transition=" + (i % 2 ? "circleopen" : "fade") +
                 ":duration=1:offset=" + std::to_string(int(i) * (Seconds - 1)) + "[m" + n + "];";
    last = (i ? "m" : "c") + n;
  }
  const auto command =
      "ffmpeg -v error -y" + inputs + " -filter_complex \"" + filters + "[" + last +
      "]format=yuv420p[v]\" -map '[v]' -c:v libx264 -preset veryfast -crf 24 -g 60 -movflags +faststart " +
      Quoted(work + "/movie.mp4");
  if (std::system(command.c_str())) throw std::runtime_error("ffmpeg failed");
  fs::rename(work + "/movie.mp4", kept);
  RemoveFile(work);
  return kept;
}
}  // namespace pack
