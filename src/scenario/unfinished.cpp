// Stand-ins for what other screens call, until the tutorial is written.
#include "scenario/tutorial_manager.h"

REGISTER(TutorialAdv, Component)

void TutorialAdv::FerrisWheelTutorialAdvInit() { Destroy(GetObject().Parent()); }

void TutorialAdv::NextEvent(bool) {}
