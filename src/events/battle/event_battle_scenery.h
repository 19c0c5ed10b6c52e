#pragma once
#include "app/engine.h"
#include "net/records/names.h"

// What makes the top of each battle event a festival of its own: its name, the posters of its stages, and the heroes of
// its bonus cards in the costumes of these cards.
class EventBattleScenery : public Component {
 public:
  FIELDS(title, showPoster, bossPoster, places)
  void Show(const DB::Event& event);

 private:
  void ShowCast();

  Ref<Text> title;
  Ref<Image> showPoster, bossPoster;
  std::vector<Ref<Object>> places;  // one hero stands on each
  std::int64_t eventID = 0;
};
