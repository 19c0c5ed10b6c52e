#include "tools/editors/timeline/key_panel.h"

#include <fmt/format.h>

#include "tools/editors/controls.h"

using namespace EditorControls;

REGISTER(KeyPanel, Component, OnAddKeyDropdownChanged, OnKeyValueDropdown1Changed)

namespace {
// The controls of one key.
struct KeyRow {
  explicit KeyRow(Ref<Object> row)
      : type(row->Get<DropDown>("Type")),
        first(row->Get<InputField>("KeyValueInputField")),
        second(row->Get<InputField>("KeyValueInputField2")) {}

  Ref<DropDown> type;
  Ref<InputField> first, second;
};
}  // namespace

void KeyPanel::initializeKeyFrameUITypeDict(const std::vector<int>& dropdownEnumList) {
  for (int type : dropdownEnumList) keyFrameUITypeDict[type] = keyFrameUIType::DROPDOWN;
}

void KeyPanel::initializeKeyTypeDropdown(TimelineEditorUtility::Vocabulary kinds) {
  kinds_ = std::move(kinds);
  std::vector<std::string> names;
  for (const auto& kind : kinds_) names.push_back(kind.name);
  Fill(*KeyTypeDropdown, std::move(names));
  OnAddKeyDropdownChanged();
}

void KeyPanel::showLabels(int type, InputField& first, InputField& second) const {
  const auto& labels = kinds_[std::size_t(type)].labels;
  first.hint = labels[0];
  second.hint = labels[1];
  first.Refresh();
  second.Refresh();
}

// ---- the chosen frame ----

void KeyPanel::showTimes(std::vector<float> times, int selected) {
  times_ = std::move(times);
  TimeDropdown->options.clear();
  for (float time : times_) TimeDropdown->options.push_back(NumberText(time));
  Select(*TimeDropdown, selected);
  for (Ref<Object> row : KeyDataContentRoot->Children()) DestroyNow(row);
}

std::optional<float> KeyPanel::SelectedTime() const {
  if (times_.empty()) return {};
  return times_[std::size_t(TimeDropdown->value)];
}

void KeyPanel::addKeyDataToScrollView(const Key& key) {
  const Ref<Object> keyGo = Copy(KeyDataTemplate, KeyDataContentRoot);
  keyGo->name = fmt::format("Key{}", keyGo->Index());
  const KeyRow row(keyGo);
  row.type->options = KeyTypeDropdown->options;
  Select(*row.type, key.Type);
  row.first->text = key.Value1;
  row.second->text = key.Value2;
  showLabels(row.type->value, *row.first, *row.second);

  const auto changed = [this, keyGo](const auto&) { onKeyDataChanged(keyGo); };
  row.type->changed.Add({keyGo, changed});
  row.first->ended.Add({keyGo, changed});
  row.second->ended.Add({keyGo, changed});
}

void KeyPanel::onKeyDataChanged(Ref<Object> keyGo) {
  if (!keyGo->ActiveInTree()) return;  // a field also ends its edit when its row is taken away
  const KeyRow row(keyGo);
  showLabels(row.type->value, *row.first, *row.second);
  keyChanged(keyGo->Index(), {row.type->value, row.first->text, row.second->text});
}

std::vector<int> KeyPanel::TickedRows() const {
  std::vector<int> ticked;
  for (int index = KeyDataContentRoot->ChildCount() - 1; index >= 0; --index)
    if (KeyDataContentRoot->Child(index)->Get<Toggle>("Tick")->on) ticked.push_back(index);
  return ticked;
}

// ---- the form for a new key ----

bool KeyPanel::isChosenFromLists() const {
  const auto entry = keyFrameUITypeDict.find(KeyTypeDropdown->value);
  return entry != keyFrameUITypeDict.end() && entry->second == keyFrameUIType::DROPDOWN;
}

void KeyPanel::OnAddKeyDropdownChanged() {
  const bool lists = isChosenFromLists();
  KeyValueInputField->GetObject().SetActive(!lists);
  KeyValueInputField2->GetObject().SetActive(!lists);
  KeyValueDropdown1->GetObject().SetActive(lists);
  KeyValueDropdown2->GetObject().SetActive(lists);
  showLabels(KeyTypeDropdown->value, *KeyValueInputField, *KeyValueInputField2);
  if (!lists) return;
  fillValueDropdown(KeyValueDropdown1, KeyTypeDropdown->value, 0);
  OnKeyValueDropdown1Changed();
}

void KeyPanel::OnKeyValueDropdown1Changed() { fillValueDropdown(KeyValueDropdown2, KeyTypeDropdown->value, 1); }

KeyPanel::Key KeyPanel::NewKey() const {
  if (isChosenFromLists())
    return {KeyTypeDropdown->value, KeyValueDropdown1->Selected(), KeyValueDropdown2->Selected()};
  return {KeyTypeDropdown->value, KeyValueInputField->text, KeyValueInputField2->text};
}
