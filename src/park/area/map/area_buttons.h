#pragma once
#include "app/engine.h"

// What the park map and the area list share: six buttons named "Area201" to "Area701", each with a level and a mark.
namespace AreaButtons {
// The place of an area in such a row, 0 to 5; 0 for any other id.
int SlotOf(std::int64_t areaId);

// Whether that is the name of an area's button.
bool IsArea(std::string_view buttonName);

// Tells CommonAreaScene to show the area of that button.
void Choose(std::string_view buttonName);

// "Lv.3" in the text of each slot.
void ShowLevels(const std::vector<Ref<Text>>& texts);

enum class Requests { Running, All };

// Switches on the mark of every area in which a guest has a request; none goes off.
void MarkRequests(const std::vector<Ref<Object>>& marks, Requests which);
}  // namespace AreaButtons
