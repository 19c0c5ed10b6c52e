#pragma once
#include "tools/editors/timeline/key_panel.h"
#include "tools/editors/timeline/timeline_ui.h"

// An editor of named timelines: it lists, makes, renames and saves them, and edits their frames and keys. Where they
// are kept and how they are shown is up to the editor that derives from TimelineDataUI<TEnum>.
class TimelineDataUIBase : public Component {
 public:
  FIELDS(EffectNameDropdown, NameInputField, LengthInputField, Keys, TimelineUI, NewEffectDialogGo,
         NewEffectNameInputField)
  using Key = TimelineUtility::KeyData;

  // The working copy; none before the editor has started.
  std::optional<TimelineUtility::TimelineData> currentEffectData;

  void OnNewBtnClicked();
  void OnNewEffectCreateBtnClicked();
  void OnNewEffectCancelBtnClicked();
  void OnSaveBtnClicked();
  void OnEffectNameDropdownChanged();
  void OnNameInputFieldValueChanged();
  void OnLengthInputFieldValueChanged();
  void OnTimeDropdownChanged();
  void OnAddKeyBtnClicked();
  void OnRemoveKeyBtnClicked();
  void OnKeySignInputFieldChanged();
  void OnCopyKeySignBtnClicked();
  void OnKeySignPositionChanged(Ref<Object> sign, float oriTime);

 protected:
  void OnStart() override { StartTask(Start()); }

  // Waits for the battle's tables, and opens the first timeline.
  virtual Task Start();

  virtual TimelineEditorUtility::Vocabulary keyKinds() const = 0;
  virtual std::vector<std::string> getEffectNames() const = 0;

  // Shows the timeline at the bar's time.
  virtual void OnTimelineSliderChanged() {}

  // Moves all keys of the frame at that time.
  virtual void changeKeyFrameTime(float time, float newTime) = 0;

  virtual void onSave() = 0;

  // Makes currentEffectData a copy of the chosen timeline, or a new one.
  virtual void createOrGetEffectData() = 0;

  virtual void onReNameEffectName(const std::string& oldName, const std::string& newName) = 0;
  virtual void onModifyLength(float length) = 0;

  // These two return the place of the frame to choose afterwards.
  virtual int onRemoveKey(float time, int index) = 0;
  virtual int onAddKey(float time, const Key& key) = 0;

  virtual void onModifyKey(float time, int index, const Key& key) = 0;
  virtual void onCreateNewEffect(const std::string& effectName) = 0;
  virtual void initializeKeyDataValueDropdown(Ref<DropDown> dropdown, int type, int valueIndex) = 0;

  Ref<DropDown> EffectNameDropdown;
  Ref<KeyPanel> Keys;
  Ref<::TimelineUI> TimelineUI;

 private:
  // Opens the timeline of that name, else the first.
  void initializeNameDropdown(const std::string& selected = {});

  // Shows the frames anew, with the keys of the one at that place.
  void initializeTimeDropdown(int selected = 0);

  void initializeKeySign();
  void onKeyDataChanged(int index, Key key);
  void onKeySignBtnClicked(float time);
  void moveFrame(float time, float newTime);

  Ref<InputField> NameInputField, LengthInputField, NewEffectNameInputField;
  Ref<Object> NewEffectDialogGo;
};

// TEnum: the types of its keys.
template <class TEnum>
class TimelineDataUI : public TimelineDataUIBase {
 protected:
  TimelineEditorUtility::Vocabulary keyKinds() const override { return TimelineEditorUtility::VocabularyOf<TEnum>(); }
};
