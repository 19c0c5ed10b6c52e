// Row, Column, Grid and Fitter: they place what lies below them, once a frame after all late updates.
#include "engine/ui/internal.h"

namespace engine {
REGISTER(LayoutGroup, Component)
REGISTER(Row, LayoutGroup)
REGISTER(Column, LayoutGroup)
REGISTER(Grid, LayoutGroup)
REGISTER(Fitter, Component)
void Rect::LayoutNow() {}
}  // namespace engine
