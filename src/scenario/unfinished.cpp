// Stand-ins for what other screens call, until the tutorial is written.
#include "scenario/tutorial_manager.h"

REGISTER(TutorialAdv, Component)

void TutorialAdv::FerrisWheelTutorialAdvInit() { Destroy(GetObject().Parent()); }

void TutorialAdv::NextEvent(bool) {}

REGISTER(TutorialHeroSelect, Component)

void TutorialHeroSelect::OnSelectBtn(std::int64_t) {}

void TutorialHeroSelect::OnCancelBtn() {}

void TutorialManager::PopUpCardDetail(std::int64_t) {}
