// Stand-in for what the room opens, until the heroes' screens are written.
#include "heroes/costume_change.h"

REGISTER(HeroProfileCostumeChangePopupUI, Component)

void HeroProfileCostumeChangePopupUI::OpenCostumeChangePopup(CostumeType, DB::Dress*, Ref<MyHeroSelect>,
                                                             Callback<void()>) {}
