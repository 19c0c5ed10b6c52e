#pragma once
// Records as markup, in the form of resources/data and of the .asset files.
#include "engine/core.h"

namespace engine {
// References to objects and lists of calls have no form outside a template, and are left out.
std::string WriteRecordMarkup(const TypeInfo& type, const void* record);

// False: the text is damaged or holds another class. file: for messages.
bool ReadRecordMarkup(const TypeInfo& type, void* record, const std::string& file, std::string text);
}  // namespace engine
