#pragma once
#include "app/scene_base.h"
#include "decks/screen/deck_edit_base_panel.h"
class DeckEditPopupPanel;

// The decks with all that changes them.
class DeckEditPanel : public DeckEditBasePanel {
 public:
  FIELDS(DeckEditPopupPanel, ShowDeckGo, SortieDeckGo, AttentionGo)

  // Each makes the deck in view the one that shows, or sorties, open with.
  void OnShowDeckBtnClicked();
  void OnSortieDeckBtnClicked();

  void OnModifyDeckNameBtnClicked();
  void OnAutoEditDeckBtnClicked();

 protected:
  void initializeDeckInfo() override;

 private:
  Ref<::DeckEditPopupPanel> DeckEditPopupPanel;
  Ref<Object> ShowDeckGo, SortieDeckGo;  // "On" while the deck has that mark
  Ref<Object> AttentionGo;               // the deck has an empty slot
};

// The deck editor. It is added over another scene by UICommonUtility::SetDeckEditData, and kept when it is left.
class DeckEditScene : public AppFw::SceneBase {
 public:
  FIELDS(DeckEditPanel)
  Ref<::DeckEditPanel> DeckEditPanel;

  Task DoAwake() override;
  void DoStart() override;

  // Shows the decks, beginning with UICommonUtility::DeckEditIndex.
  void OnEditDeckBtnClicked();

  // Back to the scene below, which is told the deck in view.
  void OnReturnBtnClicked();

 protected:
  void OnEnable() override;

 private:
  void setUpHeader();

  bool isTutorial = false;  // the help of the first visit has just been opened
};
