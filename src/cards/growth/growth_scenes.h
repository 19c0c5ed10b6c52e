#pragma once
// The two screens on which cards grow: each is a list of the player's cards, and a popup for the one that is tapped.
#include "app/panel_base.h"
#include "cards/widgets/common_card_s.h"

// A list of the player's cards that follows the sort bar. Its template is Prefabs/Cards/CardList.
class CardGrowthPanel : public AppFw::PanelBase {
 public:
  FIELDS(sortKeyText, empty)
  Task DoAwake() override;

  // Fills the list, or with `change` shows it anew. The sort key decides the cards' label.
  void SetList(bool change, const std::string& key);

 protected:
  // Fetches the cards when there are none, and shows them; with `change` where the list was scrolled to.
  Task BuildList(bool change = false);

  // What stands in the log before the name of the cards' label.
  virtual const char* LogPrefix() const { return ""; }

  virtual CommonCardBase::SceneFilter ListScene() const = 0;
  virtual void OnCardClicked(DB::UserCard&, DB::Card&, Ref<CommonCardS>, CommonCardBase::AccessoriesFilter) = 0;

 private:
  void OnSorted();

  Ref<Text> sortKeyText;  // on the sort bar
  Ref<Object> empty;      // no card passes the filter
};

// The list of cards from which one is chosen for a level-up.
class CardLevelUpScene : public AppFw::SceneBase {
 public:
  FIELDS()
  Task DoAwake() override;
};

// A tap on a card below its cap opens the level-up.
class CardLevelUpPanel : public CardGrowthPanel {
 public:
  FIELDS(sceneFilterLv)
  Task OnBusiness() override;

 protected:
  CommonCardBase::SceneFilter ListScene() const override { return sceneFilterLv; }

  void OnCardClicked(DB::UserCard&, DB::Card&, Ref<CommonCardS>, CommonCardBase::AccessoriesFilter) override;

 private:
  CommonCardBase::SceneFilter sceneFilterLv = CommonCardBase::SceneFilter::LevelUp;
};

// The list of cards from which one is chosen for a limit break.
class LimitBreakScene : public AppFw::SceneBase {
 public:
  FIELDS()
  Task DoAwake() override;
};

// A tap on a card with limit breaks left opens the limit break. It explains itself at the first visit.
class LimitBreakPanel : public CardGrowthPanel {
 public:
  FIELDS(sceneFilterLimmitBreak, infoBtn)
  Task OnBusiness() override;

 protected:
  CommonCardBase::SceneFilter ListScene() const override { return sceneFilterLimmitBreak; }

  void OnCardClicked(DB::UserCard&, DB::Card&, Ref<CommonCardS>, CommonCardBase::AccessoriesFilter) override;

 private:
  CommonCardBase::SceneFilter sceneFilterLimmitBreak = CommonCardBase::SceneFilter::LimmitBreak;
  Ref<Button> infoBtn;
};
