#include "decks/deck_edit_overlay.h"

#include <algorithm>

#include "app/app_scene_manager.h"
#include "app/feature_hooks.h"
#include "decks/edit/deck_edit_scene.h"
#include "home/shell/header_controller.h"
#include "ui/pop_up_manager.h"

namespace {
// What lies below the deck editor while it is open.
struct DeckEditor {
  std::string parentScene;
  Callback<void()> back;
};

Lasting<DeckEditor> editor;

// Header and popups stay; of the scene's "UI" the first two children do (its cameras), the rest and everything else
// sleeps.
void WakeParentScene(bool awake) {
  Scene* scene = Scenes::Get(editor->parentScene);
  if (!scene) return;
  for (auto& root : scene->Roots()) {
    if (root->name == "Header" || root->name == "PopUpManager(Clone)") continue;
    if (root->name != "UI") {
      root->SetActive(awake);
      continue;
    }
    for (int i = 2; i < root->ChildCount(); ++i) root->Child(i)->SetActive(awake);
  }
}

// The scene that is awake is the current one, and its cameras draw header and popups.
void TakeCameras() {
  AppFw::SceneBase::currentScene = Find<AppFw::SceneBase>();
  HeaderController::SetCamera();
  if (PopUpManager::instance()) PopUpManager::SetCamera();
}
}  // namespace

void UICommonUtility::SetDeckEditData(std::string scene, Callback<void()> back, int deckIndex) {
  *DeckEditIndex = deckIndex;
  editor->parentScene = scene;
  editor->back = back;
  WakeParentScene(false);
  Scene* loaded = Scenes::Get("DeckEditScene");
  if (!loaded) {
    AppSceneManager::AddScene<DeckEditScene>();
    return;
  }
  for (auto& root : loaded->Roots()) {
    root->SetActive(true);
    if (Ref<DeckEditScene> controller = root->Get<DeckEditScene>()) controller->OnEditDeckBtnClicked();
  }
  TakeCameras();
}

void UICommonUtility::BackToParentOfDeckEdit() {
  if (Scene* loaded = Scenes::Get("DeckEditScene"))
    for (auto& root : loaded->Roots()) root->SetActive(false);
  WakeParentScene(true);
  TakeCameras();
  std::exchange(editor->back, {})();
}

bool FeatureHooks::IsBelowDeckEdit(const std::string& scene) {
  Scene* loaded = Scenes::Get("DeckEditScene");
  return loaded && scene == editor->parentScene &&
         std::ranges::any_of(loaded->Roots(), [](auto& root) { return root->Active(); });
}

void FeatureHooks::CloseDeckEdit() { UICommonUtility::BackToParentOfDeckEdit(); }
