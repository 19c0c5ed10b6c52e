// The texts of DB::QuestTalk look like JSON but are none: keys repeat, and words hold neither "," nor ":".
//   condition_json  {"quest":121001,"dress":2012001,"dress":2022001}
//   talk_json       [{"t":2,"i":2012001,"w":"…"},{"t":1,"i":…}]
#include "battle/sim/talk/quest_talk_manager.h"

#include <algorithm>

#include "app/texts.h"
#include "battle/sim/battle_manager.h"
#include "net/records/quests.h"
#include "net/table_manager.h"

namespace {
constexpr float kSecondsOfALine = 2;

// The keys and values of one record, in order.
Pairs ReadPairs(std::string text) {
  std::erase_if(text, [](char c) { return std::string_view("{}[]\\\"").find(c) != std::string_view::npos; });
  Pairs pairs;
  for (const std::string& part : SplitText(text, ',')) {
    const std::vector<std::string> sides = SplitText(Trimmed(part), ':');
    if (sides.size() > 1) pairs.emplace_back(sides[0], sides[1]);
  }
  return pairs;
}

QuestTalkCondition ReadCondition(const std::string& text) {
  QuestTalkCondition condition;
  for (const auto& [key, value] : ReadPairs(text)) {
    if (key == "quest") condition.quest = FirstNumberIn(value);
    if (key == "dress") condition.dress.push_back(FirstNumberIn(value));
  }
  return condition;
}

QuestTalkList ReadLines(const std::string& text) {
  QuestTalkList lines;
  for (std::size_t open = text.find('{'); open != text.npos;) {
    const std::size_t close = text.find('}', open);
    if (close == text.npos) break;
    QuestTalkInfo& line = lines.TalkList.emplace_back();
    for (const auto& [key, value] : ReadPairs(text.substr(open, close - open))) {
      if (key == "t") line.t = std::uint8_t(FirstNumberIn(value));
      if (key == "i") line.i = FirstNumberIn(value);
      if (key == "w") line.w = value;
    }
    open = text.find('{', close);
  }
  return lines;
}

// Per cent; 0 for a priority without a row.
int RateOf(int priority) {
  for (const DB::QuestTalkRate& row : TableManager<DB::QuestTalkRate>::GetData()) {
    if (row.priority == priority) return row.rate;
  }
  return 0;
}

Ref<BattleUnit> Wearer(std::int64_t costume, const QuestTalkManager::Units& units) {
  for (Ref<BattleUnit> unit : units) {
    if (unit->BattleUnitData.ClothID == costume) return unit;
  }
  return {};
}

Ref<BattleUnit> Holder(std::int64_t card, const QuestTalkManager::Units& units) {
  for (Ref<BattleUnit> unit : units) {
    if (unit->BattleUnitData.CardID == card) return unit;
  }
  return {};
}
}  // namespace

void QuestTalkManager::Init() {
  for (const DB::QuestTalk& row : TableManager<DB::QuestTalk>::GetData())
    QuestTalkDict[row.id] = {row.id, ReadCondition(row.condition_json), row.priority, ReadLines(row.talk_json)};
}

void QuestTalkManager::createQuestTalkData(std::int64_t id, int priority, const std::vector<std::string>& words) {
  QuestTalkData& talk = QuestTalkDict[id] = {id, {}, priority, {}};
  for (const std::string& line : words) talk.TalkList.TalkList.push_back({0, 0, line});
}

std::vector<const QuestTalkData*> QuestTalkManager::GetQuestTalkData(std::int64_t questID, const Units& heroes) const {
  std::multimap<int, const QuestTalkData*, std::greater<>> byPriority;
  for (const auto& [id, talk] : QuestTalkDict) {
    if (CanPlayTalk(talk.Condition, questID, heroes)) byPriority.emplace(talk.Priority, &talk);
  }
  std::vector<const QuestTalkData*> talks;
  for (const auto& [priority, talk] : byPriority) talks.push_back(talk);
  return talks;
}

bool QuestTalkManager::CanPlayTalk(const QuestTalkCondition& condition, std::int64_t questID, const Units& heroes) {
  if (condition.dress.empty() || (condition.quest >= 1 && condition.quest != questID)) return false;
  return std::all_of(condition.dress.begin(), condition.dress.end(),
                     [&heroes](std::int64_t costume) { return bool(Wearer(costume, heroes)); });
}

const QuestTalkData* QuestTalkManager::SelectQuestTalk(const std::vector<const QuestTalkData*>& talks) const {
  if (talks.empty()) return nullptr;
  const float drawn = Random::Float(0, 1);
  float sum = 0;
  for (const QuestTalkData* talk : talks) {
    sum += float(RateOf(talk->Priority)) * .01f;
    if (sum / float(talks.size()) > drawn) return talk;
  }
  return nullptr;
}

Ref<BattleUnit> QuestTalkManager::getTarget(const QuestTalkInfo& line, const Units& heroes, const Units& enemies) {
  if (line.t == QuestTalkInfo::BY_COSTUME) return Wearer(line.i, heroes);
  if (line.t != QuestTalkInfo::BY_CARD) return {};
  const Ref<BattleUnit> hero = Holder(line.i, heroes);
  return hero ? hero : Holder(line.i, enemies);
}

Task QuestTalkManager::PlayTalk(const QuestTalkData* talk, Units heroes, Units enemies) {
  const Ref<BattleManager> director = BattleManager::instance();
  for (const QuestTalkInfo& line : talk->TalkList.TalkList) {
    const Ref<BattleUnit> speaker = getTarget(line, heroes, enemies);
    if (!speaker) continue;
    director->SendBattleCallback(BattleOperation::QUEST_TALK, speaker, {.text = line.w});
    for (float shown = 0; shown < kSecondsOfALine && !Pointer::Pressed(); shown += Clock::delta) co_await NextFrame();
    co_await NextFrame();
  }
  director->SendBattleCallback(BattleOperation::QUEST_TALK_END);
}
