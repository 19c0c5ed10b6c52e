#pragma once
#include "battle/sim/special/timeline_executor.h"
#include "tools/editors/scout/scout_effect_data.h"

// Plays the timelines of draws.
class ScoutEffectManager : public TimelineExecutor<ScoutEffectManager> {
 public:
  FIELDS()

  // Makes each built-in template that the keys name once, and lets it go again.
  Task PreLoad(Timeline timeline) override;

  // A key still waits for its template: a pause would hold the picture without it.
  bool IsLoading() const { return loading_ > 0; }

 protected:
  void Init() override;
  Task spawnEvent(TimelineUtility::KeyData key, Ref<Entity> context, KeyCall callback, Callback<void()> isFin,
                  float elapsedTime, int version) override;

  // These timelines leave the camera alone.
  void cameraReset() override {}

 private:
  Task makePrefab(ScoutEffectKeyData::PrefabInfo info, float elapsedTime, int version);

  // All keys but those that make something. False: its texts cannot be read.
  bool perform(const TimelineUtility::KeyData& key);

  static void onLoadPrefabFin(Ref<Object> go, int sortingOrder);

  int loading_ = 0;
};
