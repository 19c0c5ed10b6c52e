// Stand-in for what a team's area opens, until the list of areas is written.
#include "park/area/map/area_list_ui.h"

REGISTER(AreaListUI, Component, Toggle)

void AreaListUI::Toggle() {}
