#pragma once
#include "tools/editors/timeline/timeline_data_ui.h"

// The editor of the draws' timelines: it plays, pauses and seeks them on the scene's ScoutEffectManager.
class ScoutEffectUI : public TimelineDataUI<ScoutEffectKeyType> {
 public:
  FIELDS()
  bool isPlaying = false;  // begun and not ended: also while it is paused

  // From the start, or on from a pause.
  void OnPlayBtnClicked();

  void OnStopBtnClicked();

 protected:
  Task Start() override;
  void OnUpdate() override;

  std::vector<std::string> getEffectNames() const override;
  void OnTimelineSliderChanged() override;
  void changeKeyFrameTime(float time, float newTime) override;
  void onSave() override;
  void createOrGetEffectData() override;
  void onReNameEffectName(const std::string& oldName, const std::string& newName) override;
  void onModifyLength(float length) override;
  int onRemoveKey(float time, int index) override;
  int onAddKey(float time, const Key& key) override;
  void onModifyKey(float time, int index, const Key& key) override;
  void onCreateNewEffect(const std::string& effectName) override;
  void initializeKeyDataValueDropdown(Ref<DropDown> dropdown, int type, int valueIndex) override;

 private:
  Task seek(float time);

  void onFin() { isPlaying = false; }

  bool updateByTime = false;  // the bar follows the player
};
