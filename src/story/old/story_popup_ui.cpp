#include "story/old/story_popup_ui.h"

#include <algorithm>

#include "app/app_scene_manager.h"
#include "app/scenes.h"
#include "story/popups/play_pop_up.h"

REGISTER(StoryPopupUI, Component, OnPlayBtnClicked, OnCancelPlayBtnClicked, OnPlayCloseBtnClicked,
         OnConditionCloseBtnClicked, OnStoryFinCloseBtnClicked, OnReadOpenStoryBtnClicked)

void StoryPopupUI::OpenPlayGo() { Open(PlayGo); }

void StoryPopupUI::SetConditionText(const std::string& text) {
  Open(ConditionGo);
  ConditionText->text = text;
  Ref<Rect> rect = ConditionText->Get<Rect>();
  rect->size.y = ConditionText->Preferred(rect->Size().x).y;
  ConditionGo->GetBelow<ScrollView>()->SetPosition({0, 1});
}

void StoryPopupUI::SetStoryFin(const std::string& text, Shared<Picture> sprite, Callback<void()> answered) {
  Open(StoryFinGo);
  StoryFinItemInfoText->text = text;
  StoryFinItemImage->picture = sprite;
  callback = answered;
}

void StoryPopupUI::SetStoryOpenText(const std::string& text, Callback<void()> answered) {
  Open(StoryOpenGo);
  StoryTitleText->text = text;
  callback = answered;
}

void StoryPopupUI::Open(Ref<Object> section) {
  GetObject().SetActive(true);
  StopTasks();
  section->SetActive(true);
  for (Ref<Animator> blur : ShownBlurs()) {
    blur->SetEnabled(true);
    blur->Play("In", 0, 0);
  }
  Get<Animator>()->Play("In", 0, 0);
}

std::vector<Ref<Animator>> StoryPopupUI::ShownBlurs() const {
  std::vector<Ref<Animator>> shown = BlurAnimatorList;
  std::erase_if(shown, [](Ref<Animator> blur) { return !blur || !blur->GetObject().ActiveInTree(); });
  return shown;
}

void StoryPopupUI::OnCloseBtnClicked(Ref<Object> go) {
  go->SetActive(false);
  StartTask(BlurOut());
}

Task StoryPopupUI::BlurOut() {
  for (Ref<Animator> blur : ShownBlurs()) blur->Play("Out", 0, 0);
  co_await NextFrame();
  const auto clearing = [](Ref<Animator> blur) { return blur->State().name == "Out" && blur->State().time < 1; };
  while (std::ranges::any_of(ShownBlurs(), clearing)) co_await NextFrame();
  GetObject().SetActive(false);
}

void StoryPopupUI::OnPlayBtnClicked() {
  if (!episode) return;
  PlayPopUp::HandOver(*episode);
  AppSceneManager::ChangeScene<AdvScene>();
}

void StoryPopupUI::OnCancelPlayBtnClicked() { OnCloseBtnClicked(PlayGo); }

void StoryPopupUI::OnPlayCloseBtnClicked() { OnCloseBtnClicked(PlayGo); }

void StoryPopupUI::OnConditionCloseBtnClicked() { OnCloseBtnClicked(ConditionGo); }

void StoryPopupUI::OnStoryFinCloseBtnClicked() {
  OnCloseBtnClicked(StoryFinGo);
  const Callback<void()> answered = callback;  // it may open the next section, which brings another
  answered();
}

void StoryPopupUI::OnReadOpenStoryBtnClicked() {
  OnCloseBtnClicked(StoryOpenGo);
  callback();
  OnPlayBtnClicked();
}
