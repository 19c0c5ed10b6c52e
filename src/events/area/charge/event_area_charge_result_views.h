#pragma once
// The player's rank and the rewards on the result of a charge.
#include "events/area/charge/deck_result_info_entity.h"
class BattleRankUpUI;
class SimpleItemView;

namespace EventArea {
class EventAttractionView;

// The rank points count up; a new rank and the beginning of a fever follow, each until a tap.
class EventAreaChargeResultUserView : public Component {
 public:
  FIELDS(_rankValueText, _addRankExpText, _nextRankExpText, _rankGaugeTransform, _battleRankUpUI, _feverAnim)

  void SetData(Ref<EventAttractionView> attractionView, const DeckResultInfoEntity& deckResultInfoEntity, int beforeBp,
               int beforeMaxBp, bool isFever);

 private:
  Task Play(DeckResultInfoEntity::ResultParam<int> points, bool isFever);
  Task UpdateRank(DeckResultInfoEntity::ResultParam<int> points);
  Task RankUp(int from, int to);
  Task FeverAnimation(bool isFever);
  Task FeverEnd();

  Ref<Text> _rankValueText, _addRankExpText, _nextRankExpText;
  Ref<Image> _rankGaugeTransform;
  Ref<BattleRankUpUI> _battleRankUpUI;
  Ref<Animator> _feverAnim;  // its object is the banner

  Ref<EventAttractionView> _EventAttractionView;
  int _beforeBp = 0, _beforeMaxBp = 0;
};

// What the charge gave, and what a fever has added.
class EventAreaChargeResultRewardItemView : public Component {
 public:
  FIELDS(_itemView, _BonusItemView, _noListText)

  // Rewards beyond its cells are not shown.
  void SetData(const std::string& recieve);

 private:
  std::vector<Ref<SimpleItemView>> _itemView;
  std::vector<Ref<SimpleItemView>> _BonusItemView;  // a cell for each thing that a fever has added to
  Ref<Object> _noListText;
};
}  // namespace EventArea
