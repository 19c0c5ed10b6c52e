#include "tools/editors/controls.h"

#include <fmt/format.h>
#include <algorithm>
#include <cmath>

#include "assets/audio_manager.h"

namespace EditorControls {
void Fill(DropDown& list, std::vector<std::string> options) {
  list.options = std::move(options);
  Select(list, 0);
}

void Select(DropDown& list, int place) {
  list.value = place;
  list.Refresh();
}

bool Select(DropDown& list, const std::string& option) {
  const auto found = std::ranges::find(list.options, option);
  if (found == list.options.end()) return false;
  Select(list, int(found - list.options.begin()));
  return true;
}

void Write(InputField& field, std::string text) {
  field.text = std::move(text);
  field.Refresh();
}

std::string NumberText(float number) { return fmt::format("{:.7g}", number); }

std::optional<float> NumberIn(const std::string& text) {
  float number = 0;
  if (!ParseNumbers(text, &number, 1) || !std::isfinite(number)) return {};
  return number;
}

std::vector<std::string> SoundChoices(int valueIndex, const std::string& sheet) {
  if (valueIndex > 0) return CueSheets::Cues(sheet);
  std::vector<std::string> sheets;
  for (int number = 0; !CueSheets::SheetName(number).empty(); ++number) sheets.push_back(CueSheets::SheetName(number));
  return sheets;
}
}  // namespace EditorControls
