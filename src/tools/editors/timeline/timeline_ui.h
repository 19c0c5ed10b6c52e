#pragma once
#include "tools/editors/timeline/key_frames.h"
#include "tools/editors/timeline/timeline_editor_utility.h"

// A sign has been dropped: the sign, and the time that it stood for before.
using KeySingEndDragEvent = Event<void(Ref<Object> sign, float oriTime)>;

// The bar of every editor (template "Tools/Editors/Timeline"): a slider over the length, the time as a number, a sign
// for each key frame, and the legend of their colours.
class TimelineUI : public Component {
 public:
  MEMBER_ENUM(PlayTimeSetting, FROM_ZERO, FROM_TIMELINE)
  FIELDS(TimelineSlider, TimeEndText, TimeCurrentInputField, KeySignTemplate, KeySignRoot, KeySignInputField,
         PlayTimeSettingDropdown, KeySignInfoTemplate, KeySignInfoRoot)
  Ref<Slider> TimelineSlider;
  Ref<InputField> TimeCurrentInputField, KeySignInputField;
  Ref<Object> KeySignRoot;
  float CurrentSelectedKeySignTime = -1;  // of the sign that was clicked last
  PlayTimeSetting PlaySetting = PlayTimeSetting::FROM_ZERO;

  // The developer has chosen a time, or Seek has.
  Event<void()> sought;

  KeySingEndDragEvent OnEndDragEvent;

  void InitializeSlider(float minValue, float maxValue);

  float Time() const { return TimelineSlider->value; }

  float Length() const { return sliderLength; }

  // Follows what plays: nobody hears of it.
  void ShowTime(float time);

  // As if the developer had moved the slider there.
  void Seek(float time);

  // Says which colour a type of key has, and shows the legend.
  void initializeKeySignInfo(const TimelineEditorUtility::Vocabulary& kinds);

  // In place of the present signs, one for each frame, in the colour of most of its keys.
  template <class Frame>
  void ShowFrames(const std::vector<Frame>& frames, Callback<void(float)> signBtnClicked) {
    RemoveAllKeySign();
    for (const Frame& frame : frames) AddKeySign(frame.Time, colourOf(KeyFrames::MainType(frame)), signBtnClicked);
  }

  void AddKeySign(float time, Colour keySignColor, Callback<void(float)> signBtnClicked);
  void RemoveAllKeySign();

  // The sign at that time is the one to be moved or copied next.
  void ChooseKeySign(float time);

  // The time that a sign's place stands for.
  float GetSliderTime(Ref<Object> keySignGo) const;

  void OnTimeCurrentValueChanged();
  void OnTimelineSliderValueChanged();

  void OnPreviousKeyBtnClicked() { stepToSign(-1); }

  void OnNextKeyBtnClicked() { stepToSign(1); }

  // Between the game's speeds 1 and 2.
  void OnTimeScaleBtnClicked();

  void OnPlayTimeSettingDropdownChanged();

 private:
  void onKeySignBtnClicked(float time, Callback<void(float)> callback);
  void stepToSign(float direction);
  void markSelectedSign();
  Colour colourOf(int keyType) const;

  Ref<Text> TimeEndText;
  Ref<Object> KeySignTemplate, KeySignInfoTemplate, KeySignInfoRoot;
  Ref<DropDown> PlayTimeSettingDropdown;
  std::vector<Colour> colours_;  // by type of key
  float sliderLength = 0;
  float shownTime_ = 0;  // what code has set: the slider reports that too, a moment later
};

// Lets a sign be dragged along the bar.
class KeySignDragObject : public Component {
 public:
  FIELDS()
  Ref<::TimelineUI> TimelineUI;
  float time = 0;  // of its frame: a place on the bar is too coarse to find the frame by

 protected:
  void OnCreate() override;

 private:
  void OnDrag(const PointerEvent& pointer);
  void OnEndDrag(const PointerEvent&);
};
