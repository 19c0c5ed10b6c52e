#pragma once
#include <map>

#include "app/engine.h"

class BattleUnit;

// When a talk is held.
struct QuestTalkCondition {
  std::int64_t quest = 0;           // 0: in any
  std::vector<std::int64_t> dress;  // costumes that heroes must wear, all of them; without any it is never held
};

// One line of a talk.
struct QuestTalkInfo {
  static constexpr std::uint8_t BY_CARD = 1, BY_COSTUME = 2;
  std::uint8_t t = 0;  // how `i` names the speaker
  std::int64_t i = 0;
  std::string w;  // the words
};

struct QuestTalkList {
  std::vector<QuestTalkInfo> TalkList;
};

struct QuestTalkData {
  std::int64_t ID = 0;
  QuestTalkCondition Condition;
  int Priority = 0;
  QuestTalkList TalkList;
};

// What heroes say to each other before the first wave. The lines go out as the battle's news.
class QuestTalkManager : public Entity {
 public:
  using Units = std::vector<Ref<BattleUnit>>;

  // Reads all talks of the master data.
  void Init();

  // Those that these heroes could hold in this quest, the highest priority first.
  std::vector<const QuestTalkData*> GetQuestTalkData(std::int64_t questID, const Units& heroes) const;

  static bool CanPlayTalk(const QuestTalkCondition& condition, std::int64_t questID, const Units& heroes);

  // Draws one: each by the rate of its priority, divided by their number. Null: they say nothing.
  const QuestTalkData* SelectQuestTalk(const std::vector<const QuestTalkData*>& talks) const;

  // Each line stays for two seconds, or until a tap. Lines of somebody who is not there are left out.
  Task PlayTalk(const QuestTalkData* talk, Units heroes, Units enemies);

  // The speaker of a line, or none.
  static Ref<BattleUnit> getTarget(const QuestTalkInfo& line, const Units& heroes, const Units& enemies);

  // Adds a talk of bare words, without speakers or condition.
  void createQuestTalkData(std::int64_t id, int priority, const std::vector<std::string>& words);

  std::map<std::int64_t, QuestTalkData> QuestTalkDict;
};
