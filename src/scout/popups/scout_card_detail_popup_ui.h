#pragma once
#include "net/records/names.h"
#include "scout/popups/scout_page.h"
#include "ui/infinite_scroll.h"

// The featured cards of a scout, with what they can become.
class ScoutCardDetailPopupUI : public ScoutPage {
 public:
  FIELDS(scrollController)

  // Without an option it has no button to draw.
  virtual void Initialize(Shared<ScoutData>, Shared<GachaInfo>);

  // To the rates.
  void OnClickProvisionPercentage();
  virtual void OnScoutBtnClicked();

  const std::vector<DB::GachaTable*>& GachaList() const { return gachaTableList; }

 private:
  Ref<BaseScrollControllerInfinite> scrollController;
  std::vector<DB::GachaTable*> gachaTableList;
};

// One of them: its picture, plain or bloomed, or its hero in the costume; its highest values; its skill.
class ScoutCardDetailListNode : public IScrollNode {
 public:
  MEMBER_ENUM(ViewType, CARD, SPINE)
  FIELDS(spineParent, cardImage, cardButton, bloomButton, dressButton, nameText, name2Text, voiceName, hpValue,
         atkValue, defValue, criticalValue, avoidanceValue, skillName, skillDetail, teamBase01, teamBase02, teamBase03,
         Card, AttrIcon, NameBase, HeroName, RarityIcon, Convoy, Line)

  void UpdateItem(int index) override;
  void OnClickCardButton();
  void OnClickDressButton();
  void OnClickBloomButton();

 protected:
  void OnUpdate() override;

 private:
  void ShowValues();
  void ShowHero(const DB::Unit&);
  void updataData();
  void ShowCostume();

  Ref<Object> spineParent;
  Ref<Image> cardImage;
  Ref<Object> cardButton, bloomButton, dressButton;
  Ref<Text> nameText, name2Text, voiceName;
  Ref<Text> hpValue, atkValue, defValue, criticalValue, avoidanceValue;
  Ref<Text> skillName, skillDetail;
  Ref<Object> teamBase01, teamBase02, teamBase03;  // a child for each team
  Ref<Object> Card;
  Ref<Object> AttrIcon, NameBase, HeroName, RarityIcon, Convoy;  // a child for each value
  Ref<Object> Line;                                              // between two rows
  DB::Card* card_ = nullptr;
  bool isBloom = false;  // stays when the row shows another card
  ViewType viewType = ViewType::CARD;
};
