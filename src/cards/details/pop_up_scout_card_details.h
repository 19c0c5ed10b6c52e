#pragma once
#include "cards/widgets/common_card_ll.h"

// Popup ScoutCardDetails: a card that one may not have, as strong as it can ever be, with the costume that it brings.
class PopUpScoutCardDetails : public Component {
 public:
  // The card, or the hero in its costume over it.
  MEMBER_ENUM(ViewType, CARD, SPINE)

  FIELDS(spineParent, cardLL, cardButton, bloomButton, dressButton, nameText, name2Text, voiceName, hpValue, atkValue,
         defValue, criticalValue, avoidanceValue, skillName, skillDetail, teamBase01, teamBase02, teamBase03, Convoy)

  // A master card.
  void Initialize(std::int64_t card);

  void OnClickCardButton();
  void OnClickDressButton();

  // Between the plain and the bloomed picture.
  void OnClickBloomButton();

 protected:
  void OnUpdate() override;

 private:
  void FillValues();
  void FillHero();
  void updataData();
  void ShowCostume();

  Ref<CommonCardLL> cardLL;
  Ref<Object> spineParent;  // the costume's view; its child "Stage" holds the figure
  Ref<Object> cardButton, bloomButton, dressButton;
  Ref<Text> nameText, name2Text, voiceName, skillName, skillDetail;
  Ref<Text> hpValue, atkValue, defValue, criticalValue, avoidanceValue;
  Ref<Image> teamBase01, teamBase02, teamBase03;  // the team's shine, line and icon
  Ref<Object> Convoy;                             // an icon for each line

  DB::Card* card_ = nullptr;
  bool isBloom = false;
  ViewType viewType = ViewType::CARD;
};
