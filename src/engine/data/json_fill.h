#pragma once
// The only header with simdjson in it: for json.cpp and for the data store, which reads whole tables.
#include <simdjson.h>
#include "engine/data.h"

namespace engine::Json {
// Row: a table row of the server, where backslash, backslash, "n" is a line break.
enum class Form { Plain, Row };

// By field name; what is absent keeps its value.
void Fill(const simdjson::dom::object& from, const TypeInfo&, void* to, Form);
}  // namespace engine::Json
