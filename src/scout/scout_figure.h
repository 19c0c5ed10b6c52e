#pragma once
#include "app/engine.h"

// A place on a scout screen where one hero shows off a costume.
namespace ScoutFigure {
// Empties the place; `arrived` gets the figure, unless the place has been asked for another one meanwhile.
void Show(Ref<Object> place, std::int64_t dress, Callback<void(Ref<Object>)> arrived);

// Also discards the one that is on its way.
void Clear(Ref<Object> place);
}  // namespace ScoutFigure
