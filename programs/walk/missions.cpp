// Missions: one is cleared, its reward is taken; all tabs, and those of events once the beginner's are done.
#include "net/own_rows.h"
#include "net/records/items.h"
#include "net/records/player.h"
#include "rewards/mission_info.h"
#include "walk.h"

namespace {
// Only on this device: playing them all would take a whole chapter.
void SkipBeginnerMissions() {
  for (auto* own : OwnRows<DB::UserMission>())
    if (MissionInfo::Type(TableManager<DB::Mission>::Get(own->mission_id)->mission_type) == MissionInfo::Type::BEGINNER)
      own->status = int(MissionInfo::Status::RECEIVED);
}

void Play(Walk& walk) {
  const Pairs attraction{{"attraction_id", std::to_string(OwnRows<DB::UserAttraction>().at(0)->attraction_id)}};
  walk.Ask("attraction/boost_start", attraction);
  walk.Ask("attraction/boost_end", attraction);
  walk.Wait(1);
  walk.Save("Notice");
  walk.Wait(5);

  Prefs().Remove("MiniTutorialMission");
  walk.Tap("MissionBtn");
  walk.Arrive("MissionScene");
  walk.Back();
  walk.Wait(1);
  walk.Save("Daily");
  for (const std::string tab : {"Weekly", "Normal", "Event"}) walk.Open("Side/" + tab, tab);
  walk.Look("ReceiveBtn", "Reward");
  walk.Drag({.6f, .3f}, {.6f, .9f});
  walk.Wait(1);
  walk.Save("Received");

  SkipBeginnerMissions();
  walk.Tap("Side/Daily");
  walk.Open("Side/Event", "Events");
  walk.Back();
  walk.WaitForScene("MyRoomScene");
}

const Chapter missions("missions", Begin::Rich, Play);
}  // namespace
