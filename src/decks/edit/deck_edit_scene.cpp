#include "decks/edit/deck_edit_scene.h"

#include "app/feature_hooks.h"
#include "app/scenes.h"
#include "app/task_manager.h"
#include "assets/asset_bundle_manager.h"
#include "decks/deck_edit_overlay.h"
#include "decks/edit/deck_edit_popup_panel.h"
#include "home/shell/header_controller.h"
#include "net/api_manager.h"
#include "scenario/mini_tutorial.h"
#include "ui/pop_up_manager.h"
#include "ui/ui_common_utility.h"

REGISTER(DeckEditScene, AppFw::SceneBase)
REGISTER(DeckEditPanel, DeckEditBasePanel, OnShowDeckBtnClicked, OnSortieDeckBtnClicked, OnModifyDeckNameBtnClicked,
         OnAutoEditDeckBtnClicked)

// ---- the scene ------------------------------------------------------------------------------------------------------
Task DeckEditScene::DoAwake() {
  AssetBundleManager::SetEnebaleObjectCash();
  const Finally release([] { AssetBundleManager::SetDisableObjectCash(); });
  co_await APIManager::Get("deck/get", [] { DeckEditManager::instance().UpdateDeckData(); });
  co_await CardDataManager::GetUserCardData();
  HeaderController::instance()->ButtonEventList.clear();
  HeaderController::instance()->AddButtonEvent({this, &DeckEditScene::OnReturnBtnClicked});
  OnEditDeckBtnClicked();
  isTutorial = MiniTutorial::OpenOnce("DeckEdit", MiniTutorial::MiniTutorialType::DeckEdit);
}

void DeckEditScene::DoStart() {
  Log::Debug("1111");
  setUpHeader();
  isTutorial = false;
}

void DeckEditScene::OnEnable() { setUpHeader(); }

// The help pages stay open, and keep the back key.
void DeckEditScene::setUpHeader() {
  if (const Ref<HeaderController> header = HeaderController::instance()) {
    header->AddButtonEvent({this, &DeckEditScene::OnReturnBtnClicked}, !isTutorial);
    HeaderController::SetMainTiele("デッキ編成");
    HeaderController::SetSubTiele("編成するデッキを選んでください");
    StartTask(header->SetTitleUI(ClassName<DeckEditScene>()));
  }
  if (!PopUpManager::instance()) return;
  PopUpManager::SetCamera();
  if (!isTutorial) PopUpManager::ResetPopUp();
}

void DeckEditScene::OnEditDeckBtnClicked() {
  ShowPanel(DeckEditPanel);
  DeckEditPanel->Initialize();
}

void DeckEditScene::OnReturnBtnClicked() {
  if (DeckEditPanel->onInfoBtn) return;
  *UICommonUtility::DeckEditIndex = DeckEditPanel->CurrentDeckIndex;
  if (FeatureHooks::IsBelowDeckEdit(Scenes::Active()))
    UICommonUtility::BackToParentOfDeckEdit();
  else
    AppSceneManager::ChangeScene<HeroScene>();  // it was opened alone
}

// ---- its panel ------------------------------------------------------------------------------------------------------
void DeckEditPanel::initializeDeckInfo() {
  DeckEditBasePanel::initializeDeckInfo();
  const DeckData& deck = deckInView();
  UICommonUtility::ShowHideButton(ShowDeckGo, deck.DeckIndex == DeckEditManager::instance().ShowDeck());
  UICommonUtility::ShowHideButton(SortieDeckGo, deck.DeckIndex == DeckEditManager::instance().SortieDeck());
  AttentionGo->SetActive(deck.CardCount() != DeckData::MAX_CARD_NUM);
}

void DeckEditPanel::OnShowDeckBtnClicked() { DeckEditManager::instance().SetShowDeck(getDeckIndexByScrollRect()); }

void DeckEditPanel::OnSortieDeckBtnClicked() { DeckEditManager::instance().SetSortieDeck(getDeckIndexByScrollRect()); }

void DeckEditPanel::OnModifyDeckNameBtnClicked() {
  DeckEditPopupPanel->OpenDeckReNameGo(deckInView());
  TaskManager::StartCoroutine(openMaskGo(DeckEditPopupPanel->GetObject()));
}

void DeckEditPanel::OnAutoEditDeckBtnClicked() {
  DeckEditPopupPanel->OpenAutoEditDeckGo(deckInView());
  TaskManager::StartCoroutine(openMaskGo(DeckEditPopupPanel->GetObject()));
}
