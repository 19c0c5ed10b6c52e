#pragma once
#include "app/time_info.h"
#include "net/own_rows.h"
#include "net/records/cards.h"
#include "net/records/events.h"
#include "net/records/player.h"

// A voice, an episode or a hero story is the player's when the server has made a row for it.
namespace Unlocks {
// The `status` of such a row.
enum class Status { New = 1, Known };

// That row; null while it is locked.
inline DB::UserVoice* Of(const DB::Voice& voice) {
  return OwnRow<DB::UserVoice>([&](auto& row) { return row.voice_id == voice.id; });
}

inline DB::UserStoryEpisode* Of(const DB::StoryEpisode& episode) {
  return OwnRow<DB::UserStoryEpisode>([&](auto& row) { return row.story_episode_id == episode.id; });
}

inline DB::UserStoryHero* Of(const DB::StoryHero& story) {
  return OwnRow<DB::UserStoryHero>([&](auto& row) { return row.story_hero_id == story.id; });
}

// Unlocked, and not yet heard or read.
template <class Row>
bool IsNew(const Row* row) {
  return row && Status(row->status) == Status::New;
}

// A voice or an episode is listed from its `open_at` until before its `close_at`.
template <class Master>
bool IsOnOffer(const Master& entry) {
  const DateTime now = TimeInfo::NowData();
  return entry.open_at <= now && now < entry.close_at;
}
}  // namespace Unlocks
