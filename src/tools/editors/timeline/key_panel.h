#pragma once
#include <map>

#include "tools/editors/timeline/key_frames.h"
#include "tools/editors/timeline/timeline_editor_utility.h"

// Where keys are written (template "Tools/Editors/Keys"): the list of the frames' times, a row for each key of the
// chosen frame, and the form for a new key. It changes no data; its editor does.
class KeyPanel : public Component {
 public:
  MEMBER_ENUM(keyFrameUIType, TEXT, DROPDOWN)
  using Key = TimelineUtility::KeyData;
  FIELDS(TimeDropdown, KeyDataTemplate, KeyDataContentRoot, KeyTypeDropdown, KeyValueInputField, KeyValueInputField2,
         KeyValueDropdown1, KeyValueDropdown2)
  Ref<DropDown> TimeDropdown, KeyValueDropdown1, KeyValueDropdown2;

  // A row has been edited.
  Event<void(int index, Key key)> keyChanged;

  // Asked for the options of a value that is chosen, not typed.
  Callback<void(Ref<DropDown> dropdown, int type, int valueIndex)> fillValueDropdown;

  // Both values of these types are chosen from lists.
  void initializeKeyFrameUITypeDict(const std::vector<int>& dropdownEnumList);

  void initializeKeyTypeDropdown(TimelineEditorUtility::Vocabulary kinds);

  // Lists their times, chooses the frame at that place or the nearest to it, and shows its keys.
  template <class Frame>
  void ShowFrames(const std::vector<Frame>& frames, int selected) {
    std::vector<float> times;
    for (const Frame& frame : frames) times.push_back(frame.Time);
    showTimes(std::move(times), selected);
    if (frames.empty()) return;
    for (const auto& key : KeyFrames::KeysOf(frames[std::size_t(TimeDropdown->value)]))
      addKeyDataToScrollView({int(key.Type), key.Value1, key.Value2});
  }

  // None without frames.
  std::optional<float> SelectedTime() const;

  // The places of the rows that are ticked, the last one first.
  std::vector<int> TickedRows() const;

  // What the form says.
  Key NewKey() const;

  // Gives the form fields or lists, as the chosen type asks.
  void OnAddKeyDropdownChanged();

  // The second list hangs on the first.
  void OnKeyValueDropdown1Changed();

 private:
  void showTimes(std::vector<float> times, int selected);
  void addKeyDataToScrollView(const Key& key);
  void onKeyDataChanged(Ref<Object> keyGo);
  void showLabels(int type, InputField& first, InputField& second) const;
  bool isChosenFromLists() const;

  Ref<Object> KeyDataTemplate, KeyDataContentRoot;
  Ref<DropDown> KeyTypeDropdown;
  Ref<InputField> KeyValueInputField, KeyValueInputField2;
  std::map<int, keyFrameUIType> keyFrameUITypeDict;  // by type of key; TEXT for those that it lacks
  TimelineEditorUtility::Vocabulary kinds_;
  std::vector<float> times_;
};
