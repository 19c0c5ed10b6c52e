#pragma once
#include "app/panel_base.h"

class HeroCardPanel;
class HeroPanel;
class HeroRoadPanel;
class HeroRoadStatusPopupUI;

// The hero tab: the way to decks, growth and profiles. It can also show the hero road's two views itself.
class HeroScene : public AppFw::SceneBase {
 public:
  MEMBER_ENUM(Status, TOP, CARD_SELECT, HERO_ROAD)
  FIELDS(HeroPanel, HeroRoadPanel, HeroCardPanel, roadStatus)
  Task DoAwake() override;
  void DoStart() override;

  // The five ways.
  void OnHeroTopPanel();

  // The choice of a card for the road.
  void OnHeroRoadBtnClicked();

  // The road of that card.
  void OnHeroRoadCardClicked(std::int64_t userCard);

  // One view back; from the first one, home.
  void OnReturnBtnClicked();

  Status status = Status::TOP;

 protected:
  void OnDestroy() override;

 private:
  void SetTitles(const std::string& layout, const std::string& title, const std::string& hint);
  void ReleaseObjectCache();

  Ref<::HeroPanel> HeroPanel;
  Ref<::HeroRoadPanel> HeroRoadPanel;
  Ref<::HeroCardPanel> HeroCardPanel;
  Ref<HeroRoadStatusPopupUI> roadStatus;
  bool holdsObjectCache_ = false;
};

// The buttons of its first view.
class HeroPanel : public AppFw::PanelBase {
 public:
  FIELDS(HeroScene)
  Task DoAwake() override;
  Task OnBusiness() override;
  void OnEditDeckBtnClicked();
  void OnLevelUpBtnClicked();
  void OnLimitBreakBtnClicked();
  void OnHeroRoadBtnClicked();
  void OnHeroProfileBtnClicked();
  void onHeroRoadCardClicked(std::int64_t userCard);

 private:
  Ref<::HeroScene> HeroScene;
};

// A heading of the hero screens.
class HeroEditHeaderPanel : public Component {
 public:
  FIELDS()
  Ref<Text> MainText;  // of the child of that name

 protected:
  void OnCreate() override;
};
