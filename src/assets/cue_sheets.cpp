// The catalogue of all sounds, resources/sound/catalogue.txt: a line a sheet, its name and then its cues in order.
#include <map>

#include "assets/audio_manager.h"

namespace {
struct Catalogue {
  struct Sheet {
    std::string name;
    std::vector<std::string> cues;
  };

  std::vector<Sheet> sheets;
  std::map<std::string, int, std::less<>> numbers;

  Catalogue() {
    const auto file = Paths::Resources() + "/sound/catalogue.txt";
    const auto text = ReadFile(file);
    if (!text) Log::Error("cannot read " + file);
    std::string_view rest = text ? std::string_view(*text) : std::string_view();
    while (!rest.empty()) {
      std::string_view line = rest.substr(0, rest.find('\n'));
      rest.remove_prefix(std::min(rest.size(), line.size() + 1));
      Sheet sheet;
      for (std::size_t end; !line.empty(); line.remove_prefix(std::min(line.size(), end + 1))) {
        end = std::min(line.find(' '), line.size());
        if (sheet.name.empty())
          sheet.name = line.substr(0, end);
        else
          sheet.cues.emplace_back(line.substr(0, end));
      }
      numbers.emplace(sheet.name, int(sheets.size()));
      sheets.push_back(std::move(sheet));
    }
  }
};

Lasting<Catalogue> catalogue;
}  // namespace

namespace CueSheets {
int SheetNumber(std::string_view sheet) {
  auto found = catalogue->numbers.find(sheet);
  return found == catalogue->numbers.end() ? -1 : found->second;
}

const std::string& SheetName(int sheet) {
  static const std::string none;
  return sheet >= 0 && std::size_t(sheet) < catalogue->sheets.size() ? catalogue->sheets[std::size_t(sheet)].name
                                                                     : none;
}

const std::vector<std::string>& Cues(std::string_view sheet) {
  static const std::vector<std::string> none;
  const int number = SheetNumber(sheet);
  return number < 0 ? none : catalogue->sheets[std::size_t(number)].cues;
}
}  // namespace CueSheets
