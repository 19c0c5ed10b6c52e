// What StageDataManager knows of battle events: their quests, the player's standing, tickets and bonuses.
#include <fmt/format.h>
#include "app/task_manager.h"
#include "app/time_info.h"
#include "battle/stage/stage_data_manager.h"
#include "cards/card_data_manager.h"
#include "net/api_manager.h"
#include "net/find_rows.h"
#include "net/item_manager.h"
#include "net/models.h"
#include "net/own_rows.h"
#include "net/records/events.h"
#include "net/records/items.h"
#include "net/records/replies.h"
#include "net/table_manager.h"

REGISTER(ConsumeItemData, void)

namespace {
constexpr int BattleEvent = 1;  // DB::Event::kind
constexpr int BonusOfCard = 1;  // DB::EventSpecialEffect::it_type; the others count the cards of a hero

// The value names a bonus for each number of limit breaks: {"0":20,"1":25}.
float BonusOfCopy(const DB::EventSpecialEffect& effect, const DB::UserCard& card) {
  std::string table = effect.special_effect_value;
  std::erase_if(table, [](char c) { return c == '{' || c == '}' || c == ' ' || c == '\\'; });
  const std::string key = fmt::format("\"{}\":", card.over_limit_count);
  for (std::string piece : SplitText(table, ',')) {
    if (!piece.starts_with(key)) continue;
    piece.erase(0, key.size());
    std::erase_if(piece, [](char c) { return c < '0' || c > '9'; });
    return std::strtof(piece.c_str(), nullptr);
  }
  return 0;
}

// The value is one number in brackets: [10].
float BonusOfHero(const DB::EventSpecialEffect& effect) {
  const std::string& text = effect.special_effect_value;
  if (text.size() < 2) return 0;
  const auto value = Json::Parse(std::string_view(text).substr(1, text.size() - 2));
  return value ? float(value->Number()) : 0;
}

int CountCardsOfHero(const DB::EventSpecialEffect& effect, const std::vector<DB::UserCard*>& cards) {
  int count = 0;
  for (const auto* own : cards) {
    const DB::Card* card = CardDataManager::instance().GetCardByUserCardID(own->id);
    if (card && card->rarity >= effect.rarity_range && card->unit_id == effect.special_effect_id) ++count;
  }
  return count;
}

std::vector<DB::EventBattlePointReward*> PointRewards(std::int64_t event) {
  if (!TableManager<DB::Event>::Get(event)) return {};
  return FindRows<DB::EventBattlePointReward>([&](auto& reward) { return reward.event_id == event; });
}
}  // namespace

std::vector<DB::Event*> StageDataManager::GetEventList() const {
  const DateTime now = TimeInfo::NowData();
  std::vector<DB::Event*> events;
  for (auto& event : TableManager<DB::Event>::GetData()) {
    const bool listed = event.open_start_date < now && event.open_end_date.AddDays(EVENT_RESULT_TIME_DAY) > now;
    if (event.kind == BattleEvent && listed) events.push_back(&event);
  }
  return events;
}

DB::EventBattle* StageDataManager::GetEventBattle(std::int64_t event, std::int64_t quest) const {
  return FindRow<DB::EventBattle>([&](auto& battle) { return battle.event_id == event && battle.quest_id == quest; });
}

std::vector<DB::EventBattle*> StageDataManager::GetEventBattleList(std::int64_t event, StageType type) const {
  std::vector<DB::EventBattle*> battles;
  for (auto& battle : TableManager<DB::EventBattle>::GetData()) {
    if (battle.event_id != event) continue;
    const auto* quest = GetQuest(battle.quest_id);
    if (quest && StageType(quest->type) == type) battles.push_back(&battle);
  }
  return battles;
}

DB::Model::Quest* StageDataManager::GetEventShowQuest(std::int64_t event, StageType type, int difficulty) const {
  for (const auto* battle : GetEventBattleList(event, type)) {
    auto* quest = GetQuest(battle->quest_id);
    if (quest->difficulty == difficulty) return quest;
  }
  return nullptr;
}

std::int64_t StageDataManager::GetEventIDByQuestID(std::int64_t quest) const {
  for (auto& battle : TableManager<DB::EventBattle>::GetData())
    if (battle.quest_id == quest) return battle.event_id;
  return 0;
}

TaskOf<std::optional<StageDataManager::Standing>> StageDataManager::Fetch(std::int64_t event) {
  Answer<std::optional<API::EventUser>> reply;
  co_await TaskManager::StartCoroutine(
      APIManager::Get<API::EventUser>("event_battle/get", reply, {}, {{"event_id", event}}));
  if (!reply.Given()) co_return std::nullopt;
  const std::optional<API::EventUser> user = co_await reply;
  if (!user) co_return std::nullopt;
  eventFlow = EventBattleFlow(user->event_state);
  co_return Standing{.points = user->event_user_rank.s, .place = user->event_user_rank.r};
}

Task StageDataManager::GetEventUser(std::int64_t event, Callback<void()> done) {
  if (co_await Fetch(event)) done();
}

Task StageDataManager::GetEventBattleData(std::int64_t event) {
  if (const auto standing = co_await Fetch(event)) eventPointDict[event] = *standing;
}

EventBattleFlow StageDataManager::GetEventBattleFlow() const { return eventFlow; }

int StageDataManager::GetEventPoint(std::int64_t event) const {
  const auto found = eventPointDict.find(event);
  return found == eventPointDict.end() ? 0 : found->second.points;
}

int StageDataManager::GetEventRanking(std::int64_t event) const {
  const auto found = eventPointDict.find(event);
  return found == eventPointDict.end() ? 0 : found->second.place;
}

int StageDataManager::GetEventTicketNum(std::int64_t event) const {
  for (auto& item : TableManager<DB::Item>::GetData())
    if (item.event_id == event) return Utility::ItemManager::GetNum(Utility::Const::ItemType::ITEM, item.id);
  return 0;
}

ConsumeItemData StageDataManager::GetEventBattleConsumeItem(std::int64_t event, std::int64_t quest) const {
  const DB::EventBattle* battle = GetEventBattle(event, quest);
  if (!battle) return {};
  return Json::Read<ConsumeItemData>(battle->consume).value_or(ConsumeItemData{});
}

float StageDataManager::GetEventSpecialEffect(std::int64_t event) const {
  const auto cards = OwnRows<DB::UserCard>();
  float sum = 0;
  for (auto& effect : TableManager<DB::EventSpecialEffect>::GetData()) {
    if (effect.event_id != event) continue;
    if (effect.it_type == BonusOfCard) {
      for (const auto* card : cards) {
        if (card->card_id != effect.special_effect_id) continue;
        sum += BonusOfCopy(effect, *card);
        Log::Debug(fmt::format("EffectValue1: {}", sum));
      }
    } else if (const int count = CountCardsOfHero(effect, cards); count > 0) {
      sum += BonusOfHero(effect) * float(count);
      Log::Debug(fmt::format("EffectValue2: {}", sum));
    }
  }
  return sum;
}

DB::EventBattlePointReward* StageDataManager::GetNextEventPointReward(std::int64_t event, int points) const {
  for (auto* reward : PointRewards(event))
    if (reward->total_point > points) return reward;
  return nullptr;
}

bool StageDataManager::IsEventComplete(std::int64_t event, int points) const {
  return !PointRewards(event).empty() && !GetNextEventPointReward(event, points);
}
