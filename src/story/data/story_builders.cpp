// How the story scene turns the master tables and the player's rows into its three lists. Nothing is sorted: a part,
// a chapter, a storyline or a hero stands where its first row does.
#include <fmt/format.h>

#include <algorithm>
#include <map>

#include "app/time_info.h"
#include "events/event_utility.h"
#include "net/own_rows.h"
#include "net/records/player.h"
#include "story/story_scene.h"

namespace {
// How far the player is with the stories of one kind: a story is open when the player has a row for it.
class Progress {
 public:
  template <class Row, class Id>
  explicit Progress(Id Row::* story) {
    for (const Row* row : OwnRows<Row>()) status_[row->*story] = StoryScene::USER_STORY_STATUS(row->status);
  }

  template <class Episode>
  void Mark(Episode& episode) const {
    const auto found = status_.find(episode.id);
    episode.isLock = found == status_.end();
    episode.isNew = !episode.isLock && found->second == StoryScene::USER_STORY_STATUS::NONREAD;
  }

 private:
  std::map<std::int64_t, StoryScene::USER_STORY_STATUS> status_;
};

// The entry of the list with that key; a new one goes to the end.
template <class Entry, class Key>
Entry& EntryFor(std::vector<Entry>& list, Key Entry::* field, const std::type_identity_t<Key>& key) {
  const auto found = std::ranges::find(list, key, field);
  if (found != list.end()) return *found;
  list.emplace_back().*field = key;
  return list.back();
}

// Without a summary that is open, a chapter has no time in which it is listed.
void AddCover(StoryData::Chapter& chapter, DateTime now) {
  for (const auto& cover : TableManager<DB::StoryMainSummary>::GetData()) {
    if (cover.part != chapter.PartID || cover.chapter != chapter.chapterID || cover.open_at > now) continue;
    chapter.Summary = cover.summary;
    chapter.imageID = cover.image_id;
    chapter.open_at = cover.open_at;
    chapter.close_at = cover.close_at;
    return;
  }
}

void AddPictures(StoryData::Team& team) {
  for (const auto& pictures : TableManager<DB::StoryMainTeam>::GetData()) {
    if (pictures.team_id_csv != team.teamID) continue;
    team.imageID = pictures.image_id;
    team.iconID = pictures.icon_id;
    return;
  }
  Log::Error(fmt::format("story_main_team has no row for the teams \"{}\"", team.teamID));
}

bool HasLockedEpisode(const StoryData::Chapter& chapter) {
  return std::ranges::any_of(chapter.teamList, [](const StoryData::Team& team) {
    return std::ranges::any_of(team.episodeList, &StoryData::Episode::isLock);
  });
}

// Of each run of rows with the same origin, the last one.
std::vector<const DB::StoryEventTop*> LatestTops() {
  std::vector<const DB::StoryEventTop*> tops;
  for (const auto& top : TableManager<DB::StoryEventTop>::GetData()) {
    if (!tops.empty() && tops.back()->origin_id == top.origin_id) tops.pop_back();
    tops.push_back(&top);
  }
  return tops;
}

// How much the event asks for the episode, by that table of rewards.
template <class Reward>
std::int64_t Threshold(std::int32_t Reward::* amount, const DB::StoryEvent& episode) {
  for (const Reward& reward : TableManager<Reward>::GetData())
    if (reward.event_id == episode.event_id && reward.reward_id == episode.id) return reward.*amount;
  return 0;
}

std::int64_t OpenPoint(EventKind kind, const DB::StoryEvent& episode) {
  if (kind == EventKind::Battle) return Threshold(&DB::EventBattlePointReward::total_point, episode);
  if (kind == EventKind::Area) return Threshold(&DB::EventAttractionItemReward::item_num, episode);
  return 0;
}
}  // namespace

StoryData::Part StoryScene::CreateMasterMainStoryData() {
  const DateTime now = TimeInfo::NowData();
  const Progress progress(&DB::UserStoryMain::story_main_id);

  storyList.clear();
  for (const auto& row : TableManager<DB::StoryMain>::GetData()) {
    if (row.open_at > now) continue;
    maxPartNo = std::max(maxPartNo, row.part - 1);
    auto& part = EntryFor(storyList, &StoryData::Part::partID, row.part);
    auto& chapter = EntryFor(part.chapterList, &StoryData::Chapter::chapterID, row.chapter);
    auto& team = EntryFor(chapter.teamList, &StoryData::Team::teamID, row.team_id_csv);
    auto& episode = team.episodeList.emplace_back();
    episode.id = row.id;
    episode.data = &row;
    episode.Title = row.title;
    progress.Mark(episode);
    team.StoryType = StoryData::Type(row.type);
    team.badgeNum += episode.isNew;
    chapter.badgeNum += episode.isNew;
  }

  mainNewIconFlg = false;
  bool previousHasLock = true;  // it goes on from one part to the next
  for (auto& part : storyList) {
    for (auto& chapter : part.chapterList) {
      chapter.PartID = part.partID;
      AddCover(chapter, now);
      for (auto& team : chapter.teamList) AddPictures(team);
      chapter.isLock = chapter.chapterID > 1 && previousHasLock;
      chapter.isNew = chapter.badgeNum > 0;
      mainNewIconFlg |= chapter.isNew;
      previousHasLock = HasLockedEpisode(chapter);
    }
    part.isLock = std::ranges::all_of(part.chapterList, &StoryData::Chapter::isLock);
  }
  mainStoryData.partList = storyList;

  // A banner may name any part, and a table may leave one out.
  maxPartNo = std::min(maxPartNo, std::max(0, int(storyList.size()) - 1));
  currentPartNo = std::clamp(currentPartNo, 0, maxPartNo);
  return CurrentPart();
}

HeroStoryDatas StoryScene::CreateMasterHeroStoryData() {
  const Progress progress(&DB::UserStoryHero::story_hero_id);
  heroNewIconFlg = false;

  HeroStoryDatas heroes;
  for (const auto& row : TableManager<DB::StoryHero>::GetData()) {
    auto& hero = EntryFor(heroes.HeroDataList, &HeroStoryData::HeroID, std::uint32_t(row.unit_id));
    auto& section = hero.SectionList.emplace_back();
    static_cast<DB::StoryHero&>(section) = row;
    section.Title = row.title;
    section.Trust = row.trust_rank_id;
    progress.Mark(section);
    heroNewIconFlg |= section.isNew;
  }
  return heroes;
}

EventStoryData StoryScene::CreateMasterEventStoryData() {
  const Progress progress(&DB::UserStoryEvent::story_event_id);
  const auto tops = LatestTops();
  noEventFlg =
      tops.empty() || TableManager<DB::Event>::GetData().empty() || TableManager<DB::StoryEvent>::GetData().empty();
  eventNewIconFlg = false;

  EventStoryData events;
  auto& list = events.EventDataList;
  const auto storyOf = [&list](std::int64_t origin) {
    return std::ranges::find(list, std::uint32_t(origin), &EventStory::OriginID);
  };
  for (const DB::StoryEventTop* top : tops) {
    const auto* origin = TableManager<DB::Event>::Get(top->origin_id);
    if (!origin || storyOf(top->origin_id) != list.end()) continue;
    auto& story = list.emplace_back();
    story.OriginID = std::uint32_t(top->origin_id);
    story.EventID = top->event_id;
    story.eventType = origin->kind;
    story.eventTitle = origin->name;
    story.storyImageId = origin->story_image_id;
    story.openStartDate = origin->open_start_date;
    story.closeStartDate = origin->open_end_date;
  }

  for (const auto& row : TableManager<DB::StoryEvent>::GetData()) {
    const auto story = storyOf(row.event_id);
    if (story == list.end()) continue;
    auto& section = story->SectionList.emplace_back();
    static_cast<DB::StoryEvent&>(section) = row;
    section.Title = row.title;
    section.openPoint = OpenPoint(EventKind(story->eventType), row);
    progress.Mark(section);
    eventNewIconFlg |= section.isNew;
  }
  std::ranges::reverse(list);
  return events;
}
