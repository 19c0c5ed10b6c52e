#pragma once
#include "app/engine.h"

// What the editors do to their controls. None of it fires a control's event: those are the developer's doing alone, and
// an editor that wants the same to follow calls its handler itself.
namespace EditorControls {
// New options, the first one chosen.
void Fill(DropDown& list, std::vector<std::string> options);

// The nearest place that the list has.
void Select(DropDown& list, int place);

// False: it has no such option, and stays as it is.
bool Select(DropDown& list, const std::string& option);

void Write(InputField& field, std::string text);

// With seven digits at most.
std::string NumberText(float number);

// None: the text is no such number.
std::optional<float> NumberIn(const std::string& text);

// Value 0 of a sound key is one of all sheets, value 1 a cue of the chosen one.
std::vector<std::string> SoundChoices(int valueIndex, const std::string& sheet);
}  // namespace EditorControls
