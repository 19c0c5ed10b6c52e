#include "events/battle/event_reward_lists.h"
#include <fmt/format.h>
#include <algorithm>
#include "app/template_queue.h"
#include "battle/stage/stage_data_manager.h"
#include "net/api_manager.h"
#include "net/records/events.h"
#include "net/records/replies.h"
#include "net/table_manager.h"
#include "rewards/reward_view.h"
#include "ui/recycle_grid_layout_group.h"
#include "ui/ui_common_utility.h"

REGISTER(EventPointRewardUI, Component)
REGISTER(EventPointRewardListUI, Component)
REGISTER(EventRankingRewardItemUI, Component)
REGISTER(EventRankingRewardUI, Component)
REGISTER(EventRankingRewardListUI, Component)

using Utility::BaseItemData;
using Utility::Const::ItemType;

namespace {
constexpr int LongestShortName = 13;
constexpr int BracketsInStock = 5;

// Cards and costumes tell their number only when there are several.
std::string TimesIfSeveral(int num) { return num >= 2 ? RewardView::Times(num) : ""; }

std::string LadderName(const BaseItemData& reward) {
  switch (reward.Type) {
    case ItemType::STORY: return reward.Name;
    case ItemType::CARD: return RewardView::WithHero(reward.Name, reward.PK) + TimesIfSeveral(reward.Num);
    case ItemType::DRESS: return reward.Name + TimesIfSeveral(reward.Num);
    default: return RewardView::NameAndNum(reward);
  }
}

// The points at that rank, or else at the last one that is listed.
int BorderAt(int rank, const EventRankingRewardUI::Borders& borders) {
  if (const auto found = borders.find(rank); found != borders.end()) return found->second;
  return borders.empty() ? 1 : borders.rbegin()->second;
}

// In the order of their first rows.
std::vector<std::vector<DB::EventRankingReward*>> BracketsOf(std::int64_t event) {
  std::vector<std::vector<DB::EventRankingReward*>> brackets;
  for (auto& row : TableManager<DB::EventRankingReward>::GetData()) {
    if (row.event_id != event) continue;
    const auto bracket = std::ranges::find_if(brackets, [&row](auto& rows) {
      return rows[0]->rank_range_min == row.rank_range_min && rows[0]->rank_range_max == row.rank_range_max;
    });
    if (bracket == brackets.end())
      brackets.push_back({&row});
    else
      bracket->push_back(&row);
  }
  return brackets;
}
}  // namespace

BaseItemData EventReward::Of(int type, std::int64_t id, int amount) {
  if (ItemType(type) != ItemType::STORY)
    return Utility::ItemManager::GetItem(ItemType(type), id, amount).value_or(BaseItemData{});
  BaseItemData reward;
  reward.Type = ItemType::STORY;
  if (const auto* story = TableManager<DB::StoryEvent>::Get(id)) reward.Name = story->title;
  return reward;
}

void EventReward::ShowIn(const std::vector<Ref<Object>>& slots, const BaseItemData& reward) {
  for (Ref<Object> slot : slots) {
    if (reward.Type == ItemType::STORY)
      UICommonUtility::ChangeStoryImage(slot);
    else
      UICommonUtility::ChangeImage(slot, reward);
  }
}

// ---- point rewards --------------------------------------------------------------------------------------------------
void EventPointRewardUI::Initialize(const DB::EventBattlePointReward& row) {
  const bool reached = StageDataManager::instance().GetEventPoint(row.event_id) >= row.total_point;
  for (Ref<Object> mark : {getStampGo, blackGoFrmGo, blackGoStampGo}) mark->SetActive(reached);
  pointText->text = fmt::format("{}pt", row.total_point);

  const BaseItemData reward = EventReward::Of(row.reward_type, row.reward_id, row.reward_amount);
  EventReward::ShowIn(rewardItemGo->Children(), reward);
  rewardItemNameText->text = LadderName(reward);
}

void EventPointRewardListUI::Initialize(std::int64_t event) {
  list = TableManager<DB::EventBattlePointReward>::GetList();
  std::erase_if(list, [event](auto* row) { return row->event_id != event; });
  const Ref<RecycleGridLayoutGroup> grid = scrollView->content->Get<RecycleGridLayoutGroup>();
  grid->onVisibleListItem = {this, &EventPointRewardListUI::OnVisibleListItem};
  grid->SetListItemCount(int(list.size()));
  grid->UpdateListAll();
  scrollView->SetPosition({0, 1});
}

void EventPointRewardListUI::OnVisibleListItem(Ref<ListItemContent> cell, Callback<void()> done) {
  cell->Get<EventPointRewardUI>()->Initialize(*list[std::size_t(cell->index())]);
  done();
}

// ---- ranking rewards ------------------------------------------------------------------------------------------------
void EventRankingRewardItemUI::Initialize(int type, int itemID, int num) {
  const BaseItemData reward = EventReward::Of(type, itemID, num);
  EventReward::ShowIn(rewardItemGo->Children(), reward);
  itemNameGo->SetActive(type < int(ItemType::CARD));
  cardNameGo->SetActive(ItemType(type) == ItemType::CARD);
  costumeNameGo->SetActive(ItemType(type) == ItemType::DRESS);

  if (itemNameGo->Active()) {
    const std::string name = RewardView::NameAndNum(reward);
    const bool isLong = Utf16Length(name) > LongestShortName;
    itemNameGo->Child(0)->SetActive(!isLong);
    itemNameGo->Child(1)->SetActive(isLong);
    itemNameGo->Child(isLong ? 1 : 0)->Get<Text>()->text = name;
  } else if (cardNameGo->Active()) {
    cardNameGo->Get<Text>("NickNameText")->text = reward.Name;
    cardNameGo->Get<Text>("HeroNameText")->text = RewardView::HeroNameOfCard(itemID) + TimesIfSeveral(num);
  } else if (costumeNameGo->Active()) {
    costumeNameGo->Get<Text>("CostumeText")->text = reward.Name + TimesIfSeveral(num);
  }
}

void EventRankingRewardUI::Initialize(EventBattleFlow flow, const std::vector<DB::EventRankingReward*>& rewards,
                                      const Borders& borders) {
  const int first = rewards.front()->rank_range_min;
  const int last = rewards.front()->rank_range_max;
  rankText->text = first == last ? fmt::format("{}位", first) : fmt::format("{}位 ～ {}位", first, last);
  borderText->text = fmt::format("{}pt", BorderAt(last, borders));
  borderText->GetObject().SetActive(flow != EventBattleFlow::SUMMARY);
  aggregatingText->SetActive(flow == EventBattleFlow::SUMMARY);

  for (Ref<Object> old : listRoot->Children())
    if (old != listTemplate) DestroyNow(old);
  for (const DB::EventRankingReward* reward : rewards) {
    const Ref<Object> cell = Copy(listTemplate, listRoot, Keep::Nothing);
    cell->SetActive(true);
    cell->Get<EventRankingRewardItemUI>()->Initialize(reward->reward_type, reward->reward_id, reward->reward_amount);
  }
}

Task EventRankingRewardListUI::Initialize(std::int64_t event, EventBattleFlow phase) {
  eventID = event;
  flow = phase;
  if (!rankingRewardQueue) rankingRewardQueue = new TemplateQueue(Child("01"), BracketsInStock);
  UICommonUtility::EnqueueAllChilds(*rankingRewardQueue, scrollView->content->GetObject());
  co_await NextFrame();
  co_await getEventBattleBorderList();
}

void EventRankingRewardListUI::OnDestroy() { Destroy(rankingRewardQueue); }

Task EventRankingRewardListUI::getEventBattleBorderList() {
  Answer<std::optional<API::EventBattleBorder>> answer;
  co_await APIManager::Get<API::EventBattleBorder>("event_battle/get_border", answer, {}, {{"event_id", eventID}});
  if (!answer.Given()) co_return;
  const std::optional<API::EventBattleBorder> reply = co_await answer;
  const std::string pairs = reply ? reply->border_list : "";
  Log::Debug(pairs);

  borderData.clear();
  for (const std::string& pair : SplitText(pairs, ','))
    if (const auto numbers = NumbersIn(pair); numbers.size() == 2) borderData.emplace(numbers[0], numbers[1]);
  onGetRankSuccessful();
}

void EventRankingRewardListUI::onGetRankSuccessful() {
  for (const auto& bracket : BracketsOf(eventID)) {
    const Ref<Object> cell = rankingRewardQueue->DequeueGo();
    cell->SetParent(scrollView->content->GetObject(), Keep::Nothing);
    cell->Get<EventRankingRewardUI>()->Initialize(flow, bracket, borderData);
  }
  scrollView->content->pos.y = 0;
}
