#include "scenario/tutorial/tutorial_skip.h"

#include "scenario/tutorial/tutorial_adv.h"
#include "scenario/tutorial/tutorial_manager.h"
#include "ui/pop_up_manager.h"

REGISTER(TutorialSkip, Component, OkBtn, CancelBtn)

void TutorialSkip::SetTutorialManager(Ref<TutorialManager> manager) {
  PopUpManager::SetOutBtnAction({this, &TutorialSkip::CancelBtn});
  tutorialManager = manager;
  detailText->text =
      IsInPark() ? "遊園地のチュートリアルを\nスキップしますか？" : "バトルのチュートリアルを\nスキップしますか？";
}

bool TutorialSkip::IsInPark() const { return tutorialManager->seq_no < TutorialManager::kBattleLessons; }

void TutorialSkip::OkBtn() {
  const auto skip = [this] {
    GiveCameraBack();
    tutorialManager->SkipTutorial(IsInPark() ? TutorialManager::kBattleLessons : TutorialManager::kHeroChoice);
  };
  Close({this, skip});
}

void TutorialSkip::CancelBtn() {
  Close({});
  GiveCameraBack();
}

// It may lie over a popup of the lesson.
void TutorialSkip::Close(Callback<void()> closed) {
  const int level = GetObject().Parent() == PopUpManager::GetPopUpParent(1) ? 1 : 0;
  PopUpManager::ClosePopUp(level, closed);
}

void TutorialSkip::GiveCameraBack() { tutorialManager->TAdv->Get<TutorialAdv>()->DeleteCanvasCamera(GetObject()); }
