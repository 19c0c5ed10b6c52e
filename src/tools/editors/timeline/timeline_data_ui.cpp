#include "tools/editors/timeline/timeline_data_ui.h"

#include "battle/sim/battle_resources.h"
#include "tools/editors/controls.h"

using namespace EditorControls;

REGISTER(TimelineDataUIBase, Component, OnNewBtnClicked, OnNewEffectCreateBtnClicked, OnNewEffectCancelBtnClicked,
         OnSaveBtnClicked, OnEffectNameDropdownChanged, OnNameInputFieldValueChanged, OnLengthInputFieldValueChanged,
         OnTimeDropdownChanged, OnAddKeyBtnClicked, OnRemoveKeyBtnClicked, OnKeySignInputFieldChanged,
         OnCopyKeySignBtnClicked)

Task TimelineDataUIBase::Start() {
  Keys->fillValueDropdown = {this, &TimelineDataUIBase::initializeKeyDataValueDropdown};
  Keys->keyChanged.Add({this, &TimelineDataUIBase::onKeyDataChanged});
  Keys->initializeKeyTypeDropdown(keyKinds());
  TimelineUI->sought.Add({this, &TimelineDataUIBase::OnTimelineSliderChanged});
  TimelineUI->OnEndDragEvent.Add({this, &TimelineDataUIBase::OnKeySignPositionChanged});
  TimelineUI->initializeKeySignInfo(keyKinds());
  co_await Until(&BattleUtility::IsInit);
  initializeNameDropdown();
}

// ---- timelines ----

void TimelineDataUIBase::initializeNameDropdown(const std::string& selected) {
  Fill(*EffectNameDropdown, getEffectNames());
  Select(*EffectNameDropdown, selected);
  OnEffectNameDropdownChanged();
}

void TimelineDataUIBase::OnEffectNameDropdownChanged() {
  createOrGetEffectData();
  Write(*NameInputField, currentEffectData->Name);
  Write(*LengthInputField, NumberText(currentEffectData->Length));
  TimelineUI->InitializeSlider(0, currentEffectData->Length);
  initializeTimeDropdown();
  TimelineUI->Seek(0);  // the one before may still be playing
}

void TimelineDataUIBase::OnNewBtnClicked() { NewEffectDialogGo->SetActive(true); }

void TimelineDataUIBase::OnNewEffectCancelBtnClicked() { NewEffectDialogGo->SetActive(false); }

void TimelineDataUIBase::OnNewEffectCreateBtnClicked() {
  const std::string name = NewEffectNameInputField->text;
  NewEffectDialogGo->SetActive(false);
  onCreateNewEffect(name);
  initializeNameDropdown(name);
}

void TimelineDataUIBase::OnNameInputFieldValueChanged() {
  const std::string name = NameInputField->text;
  if (!currentEffectData || name == currentEffectData->Name) return;
  onReNameEffectName(currentEffectData->Name, name);
  initializeNameDropdown(name);
}

void TimelineDataUIBase::OnLengthInputFieldValueChanged() {
  const auto length = NumberIn(LengthInputField->text);
  if (!currentEffectData || !length) return;
  onModifyLength(*length);
  TimelineUI->InitializeSlider(0, currentEffectData->Length);
  initializeKeySign();
}

void TimelineDataUIBase::OnSaveBtnClicked() {
  if (currentEffectData) onSave();
}

// ---- frames ----

void TimelineDataUIBase::initializeTimeDropdown(int selected) {
  Keys->ShowFrames(currentEffectData->KeyFrameList, selected);
  initializeKeySign();
}

void TimelineDataUIBase::initializeKeySign() {
  TimelineUI->ShowFrames(currentEffectData->KeyFrameList, {this, &TimelineDataUIBase::onKeySignBtnClicked});
}

void TimelineDataUIBase::OnTimeDropdownChanged() {
  if (!currentEffectData) return;
  Keys->ShowFrames(currentEffectData->KeyFrameList, Keys->TimeDropdown->value);
  if (const auto time = Keys->SelectedTime()) TimelineUI->Seek(*time);
}

void TimelineDataUIBase::onKeySignBtnClicked(float time) {
  const int frame = KeyFrames::IndexAt(currentEffectData->KeyFrameList, time);
  if (frame < 0) return;
  Select(*Keys->TimeDropdown, frame);
  OnTimeDropdownChanged();
}

void TimelineDataUIBase::OnKeySignPositionChanged(Ref<Object> sign, float oriTime) {
  moveFrame(oriTime, TimelineUI->GetSliderTime(sign));
}

void TimelineDataUIBase::OnKeySignInputFieldChanged() {
  if (const auto typed = NumberIn(TimelineUI->KeySignInputField->text))
    moveFrame(TimelineUI->CurrentSelectedKeySignTime, *typed);
}

void TimelineDataUIBase::moveFrame(float time, float newTime) {
  if (!currentEffectData || !KeyFrames::At(currentEffectData->KeyFrameList, time)) return;
  changeKeyFrameTime(time, newTime);
  initializeTimeDropdown();
}

void TimelineDataUIBase::OnCopyKeySignBtnClicked() {
  if (!currentEffectData) return;
  const auto* frame = KeyFrames::At(currentEffectData->KeyFrameList, TimelineUI->CurrentSelectedKeySignTime);
  if (!frame) return;
  const std::vector<Key> keys = frame->KeyList;  // adding moves the frames
  for (const Key& key : keys) onAddKey(TimelineUI->Time(), key);
  initializeTimeDropdown();
}

// ---- keys ----

void TimelineDataUIBase::OnAddKeyBtnClicked() {
  const auto time = NumberIn(TimelineUI->TimeCurrentInputField->text);
  if (!currentEffectData || !time) return;
  initializeTimeDropdown(onAddKey(*time, Keys->NewKey()));
  TimelineUI->Seek(*time);
  TimelineUI->ChooseKeySign(*time);
}

void TimelineDataUIBase::OnRemoveKeyBtnClicked() {
  const auto time = Keys->SelectedTime();
  if (!time) return;
  int selected = 0;
  for (int row : Keys->TickedRows()) selected = onRemoveKey(*time, row);
  initializeTimeDropdown(selected);
}

void TimelineDataUIBase::onKeyDataChanged(int index, Key key) {
  onModifyKey(*Keys->SelectedTime(), index, key);
  initializeKeySign();
}
