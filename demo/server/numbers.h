#pragma once
// What the numbers in rows mean, where more than one area needs to know.
#include <cstdint>

namespace demo {
// What a player can own, as all prize columns name it.
enum Kind {
  Diamonds = 1,
  Kiseki = 2,
  Item = 3,
  Decoration = 4,
  Card = 5,
  Service = 6,
  Set = 7,
  Costume = 8,
  BattlePoints = 9,
  EventStory = 10,
  CostumeToo = 98,
  PaidDiamonds = 99
};

enum KnownItem { BoostTicket = 1201, BattlePointItem = 1202, MemoryPass = 1304, WhiteItem = 4202, BlueItem = 4203 };

// "type" of user_diamond.
enum Purse { FreePurse = 1, PaidPurse = 2 };

// "mission_type"; the third kind belongs to an event.
enum MissionType { DailyMission = 1, EventMission = 3, BeginnerMission = 4, WeeklyMission = 5 };

enum MissionStatus { Running = 1, Fulfilled = 2, Received = 3 };

enum PresentStatus { Waiting = 1, Taken = 2 };

// Of a hero, as `my_hero_setting`.
enum HeroSetting { StaysAway = 1, LivesInRoom = 2 };

enum DecorationStatus { Stored = 1, Placed = 2 };

// "m_category" of a decoration: these two cover the whole room, and one of each is always there.
enum Theme { FloorTheme = 31, WallTheme = 32 };

constexpr bool isTheme(std::int64_t category) { return category == FloorTheme || category == WallTheme; }

// Also of voices.
enum StoryStatus { Unread = 1, WasRead = 2 };

enum EpisodeType { Prologue = 2, Epilogue = 3 };

enum QuestType { Show = 1, Sortie = 2, EventShow = 3, EventBoss = 4 };

// An event's boss of this difficulty is its special boss.
constexpr int SpecialDifficulty = 4;

// "status" of user_special_raid.
enum BossStatus { BossAway = 0, BossHere = 1 };

enum ChallengeType { SingleChallenge = 1, AllChallenges = 2 };

enum WorkKind { Ordinary = 1, Important = 2, Invited = 3 };

enum EventKind { BattleEvent = 1, ParkEvent = 2 };

// "seq_no" of a player who has the tutorial behind him.
constexpr std::int64_t TutorialDone = 9999;

constexpr std::int64_t DaySeconds = 86400;
}  // namespace demo
