#pragma once
// What can be read, as the story screens see it: the main story, the heroes' stories and those of events.
#include "app/team_info.h"
#include "net/records/events.h"

namespace StoryData {
ENUM(Type, MAIN_STORY = 1, SIDE_STORY)

// Of the inherited fields the story scene fills `id` alone; the others are read through `data`.
struct Episode : DB::StoryMain {
  FIELDS(Title, Lv, Diamond, isNew, isLock)
  std::string Title = "タイトル";
  std::int16_t Lv = 0;  // of the teams' areas, to open it
  std::int32_t Diamond = 1;
  const DB::StoryMain* data = nullptr;  // none in a built-in story
  bool isNew = false, isLock = false;

  // The master row; an episode of a built-in story is its own.
  const DB::StoryMain& MasterRow() const { return data ? *data : *this; }
};

// One storyline of a chapter, shared by all the teams that it names.
struct Team {
  FIELDS(TeamType, StoryType, isPickup, teamID, imageID, iconID, badgeNum, episodeList)
  ::TeamType TeamType = ::TeamType::NONE;  // only in a built-in story
  Type StoryType = Type::MAIN_STORY;
  bool isPickup = false;
  std::string teamID;  // "2,3"
  std::string imageID, iconID;
  std::int32_t badgeNum = 0;  // new episodes
  std::vector<Episode> episodeList;
};

// A chapter; the first one of a part has the number 0.
struct Chapter {
  FIELDS(Title, Summary, imageID, isNew, isLock, PartID, chapterID, badgeNum, open_at, close_at, teamList)
  std::string Title, Summary, imageID;
  bool isNew = false, isLock = false;
  std::int32_t PartID = 0, chapterID = 0;
  std::int32_t badgeNum = 0;   // new episodes
  DateTime open_at, close_at;  // while it is listed
  std::vector<Team> teamList;
};

// A part; the first one has the number 1.
struct Part {
  FIELDS(Title, partID, isLock, chapterList)
  std::string Title = "タイトル";
  std::int32_t partID = 0;
  bool isLock = false;  // all its chapters are
  std::vector<Chapter> chapterList;
};

// The whole main story.
struct Story {
  FIELDS(partList)
  std::vector<Part> partList;
};
}  // namespace StoryData

// An episode of a hero.
struct HeroStorySectionData : DB::StoryHero {
  FIELDS(Title, Diamond, Trust, isLock, isNew)
  std::string Title = "タイトル";
  std::int32_t Diamond = 1;
  std::int32_t Trust = 0;  // the rank that opens it
  bool isLock = false, isNew = false;
};

// The episodes of one hero.
struct HeroStoryData {
  FIELDS(HeroID, isNew, SectionList)
  std::uint32_t HeroID = 0;
  bool isNew = false;
  std::vector<HeroStorySectionData> SectionList;
};

// All heroes that have episodes.
struct HeroStoryDatas {
  FIELDS(HeroDataList)
  std::vector<HeroStoryData> HeroDataList;
};

// An episode of an event.
struct EventStorySectionData : DB::StoryEvent {
  // The values of `episode_type`.
  static constexpr int ORDINARY = 1, PROLOGUE = 2, EPILOGUE = 3;

  FIELDS(Title, isLock, isNew, openPoint)
  std::string Title = "タイトル";
  bool isLock = false, isNew = false;
  std::int64_t openPoint = 0;  // the event's points or items that open it
};

// The episodes of one event. An event that is held again keeps the story of its first time, its origin.
struct EventStory {
  FIELDS(OriginID, EventID, isNew, eventTitle, eventType, storyImageId, openStartDate, closeStartDate, SectionList)
  std::uint32_t OriginID = 0;
  std::int64_t EventID = 0;  // its latest time
  bool isNew = false;
  std::string eventTitle;
  std::int32_t eventType = 0;  // EventKind
  std::string storyImageId;
  DateTime openStartDate, closeStartDate;  // of the origin
  std::vector<EventStorySectionData> SectionList;
};

// All events that have episodes, the latest first.
struct EventStoryData {
  FIELDS(EventDataList)
  std::vector<EventStory> EventDataList;
};
