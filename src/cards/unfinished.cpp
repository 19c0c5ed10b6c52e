// Stand-in for the details of a card that one may not have, until they are written.
#include "cards/card_details_popup.h"

REGISTER(PopUpScoutCardDetails, Component)

void PopUpScoutCardDetails::Initialize(std::int64_t) {}
