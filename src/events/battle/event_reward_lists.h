#pragma once
// What a battle event pays: the ladder of point rewards, and the brackets of its ranking. They only show; the server
// hands the rewards out by itself.
#include <map>
#include "app/engine.h"
#include "battle/stage/stage_type.h"
#include "net/item_manager.h"
#include "net/records/names.h"
class ListItemContent;
class TemplateQueue;

namespace EventReward {
// A reward of any kind, stories too. One that master data do not know has no name and no picture.
Utility::BaseItemData Of(int type, std::int64_t id, int amount);

// Of these slots ("Events/Battle/RewardItem") the one for its kind shows it; the others are hidden.
void ShowIn(const std::vector<Ref<Object>>& slots, const Utility::BaseItemData& reward);
}  // namespace EventReward

// One step of the ladder, stamped when the player has reached it.
class EventPointRewardUI : public Component {
 public:
  FIELDS(getStampGo, pointText, rewardItemGo, rewardItemNameText, blackGoFrmGo, blackGoStampGo)
  void Initialize(const DB::EventBattlePointReward& row);

 private:
  Ref<Object> getStampGo, blackGoFrmGo, blackGoStampGo;
  Ref<Text> pointText, rewardItemNameText;
  Ref<Object> rewardItemGo;
};

// The page with the ladder.
class EventPointRewardListUI : public Component {
 public:
  FIELDS(scrollView)
  void Initialize(std::int64_t event);

 private:
  void OnVisibleListItem(Ref<ListItemContent> cell, Callback<void()> done);

  Ref<ScrollView> scrollView;
  std::vector<DB::EventBattlePointReward*> list;
};

// One reward of a bracket.
class EventRankingRewardItemUI : public Component {
 public:
  FIELDS(rewardItemGo, costumeNameGo, itemNameGo, cardNameGo)
  void Initialize(int type, int itemID, int num);

 private:
  Ref<Object> rewardItemGo, costumeNameGo, cardNameGo;
  Ref<Object> itemNameGo;  // a text for short names, then one for long names
};

// A bracket of ranks with its rewards and its border: the points of the last player in it.
class EventRankingRewardUI : public Component {
 public:
  using Borders = std::map<int, int>;  // rank → points
  FIELDS(rankText, borderText, aggregatingText, listTemplate, listRoot)

  // rewards: those of one bracket, at least one.
  void Initialize(EventBattleFlow flow, const std::vector<DB::EventRankingReward*>& rewards, const Borders& borders);

 private:
  Ref<Text> rankText, borderText;
  Ref<Object> aggregatingText, listTemplate, listRoot;
};

// The page with the brackets.
class EventRankingRewardListUI : public Component {
 public:
  FIELDS(scrollView)

  // Fetches the borders, and ends when the page is built; without a reply it stays empty.
  Task Initialize(std::int64_t event, EventBattleFlow phase);

 protected:
  void OnDestroy() override;

 private:
  Task getEventBattleBorderList();

  // Builds the brackets.
  void onGetRankSuccessful();

  Ref<ScrollView> scrollView;
  Ref<TemplateQueue> rankingRewardQueue;
  std::int64_t eventID = 0;
  EventBattleFlow flow = EventBattleFlow::OPENING;
  EventRankingRewardUI::Borders borderData;
};
