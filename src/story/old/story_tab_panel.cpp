#include "story/old/story_tab_panel.h"

#include "story/old/story_popup_ui.h"

REGISTER(StoryTabPanel, AppFw::PanelBase)

Task StoryTabPanel::DoAwake() { co_await NextFrame(); }

Task StoryTabPanel::OnBusiness() { co_await NextFrame(); }

void StoryTabPanel::OnEnable() {
  PanelBase::OnEnable();
  StoryController::instance()->RegisterStoryCallback({this, &StoryTabPanel::onGetStoryMessage});
  if (Ref<Animator> own = Get<Animator>()) own->SetEnabled(false);
}

void StoryTabPanel::OnDisable() {
  if (Ref<StoryController> controller = StoryController::instance())
    controller->UnRegisterStoryCallback({this, &StoryTabPanel::onGetStoryMessage});
}

Task StoryTabPanel::PlayOut(Ref<Animator> page) {
  if (!page) co_return;
  page->Play("Out", 0, 0);
  co_await Until([page] { return page->State().name != "Out" || page->State().time >= 1; });
}

void StoryTabPanel::PlayIn(Ref<Animator> page) {
  if (page) page->Play("In", 0, 0);
}

void StoryTabPanel::ShowPicture(Ref<Image> image, const std::string& path, bool isOpen) {
  image->picture = Picture::Find(path);
  image->colour = StoryController::GetOpenImageColor(isOpen);
}

Ref<Object> StoryTabPanel::AddCopy(Ref<Object> pattern, Ref<Object> parent) {
  Ref<Object> copy = Copy(pattern, parent, Keep::Nothing);
  copy->SetActive(true);
  return copy;
}

void StoryTabPanel::ShowArrows(const ScrollView& pages, Ref<Object> left, Ref<Object> right) {
  constexpr float kAtTheEnd = .0001f;
  left->SetActive(pages.Position().x > kAtTheEnd);
  right->SetActive(pages.Position().x < 1 - kAtTheEnd);
}
