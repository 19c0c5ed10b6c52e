#pragma once
#include "cards/growth/growth_scenes.h"
#include "cards/widgets/deck_card_info_base_ui.h"

// The hero road: first the list of the player's cards, then the board of the one that was tapped.
class HeroRoadScene : public AppFw::SceneBase {
 public:
  MEMBER_ENUM(eSceneRno, Top, Road)
  FIELDS(cardList, heroRaod)
  Task DoAwake() override;

  // Which of the two is up.
  void SetRno(eSceneRno shown) { rno = shown; }

  // From the board to the list, from the list to the hero tab.
  void OnReturnBtnClick();

 private:
  eSceneRno rno = eSceneRno::Top;
  Ref<Object> cardList, heroRaod;
};

// Chooses the card whose road is shown.
class HeroCardPanel : public CardGrowthPanel {
 public:
  FIELDS(sceneFilterHeroRoad, heroRoadSceneObject, heroRoadPrefab, infoBtn)
  Task OnBusiness() override;

  // Fills the list, or with `isChange` shows it anew. The sort key decides the cards' label.
  void SetListData(bool isChange, const std::string& key);

  // Makes room for the board.
  void SetHidePartOjbectDisEnable();

 protected:
  const char* LogPrefix() const override { return " フィルター  = "; }

  CommonCardBase::SceneFilter ListScene() const override { return sceneFilterHeroRoad; }

  void OnCardClicked(DB::UserCard&, DB::Card&, Ref<CommonCardS>, CommonCardBase::AccessoriesFilter) override;

 private:
  CommonCardBase::SceneFilter sceneFilterHeroRoad = CommonCardBase::SceneFilter::HeroRoad;
  Ref<Object> heroRoadSceneObject;  // none in other scenes
  Ref<Object> heroRoadPrefab;       // the board
  Ref<Button> infoBtn;
};

// Marks a button of the hero screens.
class HeroButtonNode : public Component {
 public:
  FIELDS()
};

// A cell for lists that are given the player's cards one by one: picture, element and level.
class HeroRoadCardInfo : public CardSmallInfoUIBase {
 public:
  FIELDS(CardDetailUI)
  using CardSmallInfoUIBase::Initialize;
  void Initialize(const DB::UserCard&, Ref<Object> cardTemplate, Callback<void(std::int64_t userCard)> tapped);

 protected:
  void initializeCardInfo(const Rows<DB::Card>*, const Rows<DB::UserCard>*, const Rows<DB::Unit>*) override;
  void onPressCard() override;
  void OnPointerClick(const PointerEvent&) override;

 private:
  Ref<Object> CardDetailUI;  // copied at a long press
  Callback<void(std::int64_t)> callback;
};
