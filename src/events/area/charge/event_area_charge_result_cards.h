#pragma once
// The cards on the result of a charge.
#include "events/area/charge/deck_result_info_entity.h"
class BattleRankUpUI;
class CommonCardSizeM;

namespace EventArea {
class EventAttractionView;

// A heart that fills with trust.
class EventAreaChargeResultCardStatusTrustIconView : public Component {
 public:
  FIELDS(_onImage)

  // Also shows it.
  void SetFillAmount(float value);
  void Hide();

 private:
  Ref<Image> _onImage;
};

// One card, whose experience and trust count up.
class EventAreaChargeResultCardStatusView : public Component {
 public:
  FIELDS(_commonCardSizeM, _expGaugeTransform, _nextExpValueText, _getExpValueText, _lvText, _lvupObject, _lvMaxObject,
         _nextTrustValueText, _trustRankText, _trustIconViews, _teusMaxObject, _lvUpAnimator, _trustUpAnimator)

  // Without a card it is an empty slot.
  void InitializeCard(DB::UserCard* userCard, DB::Card* card, Ref<BattleRankUpUI> rankUpUI);

  // Begins both counts.
  void SetData(DeckResultInfoEntity& deckResultInfoEntity);

 private:
  using Gain = DeckResultInfoEntity::ResultParam<int>;

  Task UpdateExp(Gain exp);
  Task UpdateTrust(Gain trust);

  // Returns the level that so much experience gives.
  int ShowExp(float exp);
  void ShowTrust(float trust, bool isBloom);

  Ref<CommonCardSizeM> _commonCardSizeM;
  Ref<Image> _expGaugeTransform;  // its parent holds all about experience
  Ref<Text> _nextExpValueText, _getExpValueText, _lvText;
  Ref<Object> _lvupObject, _lvMaxObject;
  Ref<Text> _nextTrustValueText;  // its parent holds all about trust
  Ref<Text> _trustRankText;
  std::vector<Ref<EventAreaChargeResultCardStatusTrustIconView>> _trustIconViews;  // the second for a bloomed card
  Ref<Object> _teusMaxObject;
  Ref<Animator> _lvUpAnimator, _trustUpAnimator;

  const DB::UserCard* _card = nullptr;
  const DB::Card* _master = nullptr;
  int _maxCardLv = 1;
  Ref<BattleRankUpUI> _battleRankUpUI;
};

// The five of them. It shows their new ranks of trust one after the other; a tap goes on.
class EventAreaChargeResultCardStatusController : public Component {
 public:
  FIELDS(_cardStatusViews, _battleRankUpUI)
  void SetData(Ref<EventAttractionView> attractionView, DeckResultInfoEntity deckResultInfoEntity);

 protected:
  void OnUpdate() override;

 private:
  std::vector<Ref<EventAreaChargeResultCardStatusView>> _cardStatusViews;
  Ref<BattleRankUpUI> _battleRankUpUI;
};
}  // namespace EventArea
