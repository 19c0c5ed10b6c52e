#include "tools/editors/scout/scout_effect_ui.h"

#include "tools/editors/controls.h"
#include "tools/editors/scout/scout_effect_editor.h"
#include "tools/editors/scout/scout_effect_manager.h"

namespace Editor = ScoutEffectEditor;

REGISTER(ScoutEffectUI, TimelineDataUIBase, OnPlayBtnClicked, OnStopBtnClicked)

Task ScoutEffectUI::Start() {
  Keys->initializeKeyFrameUITypeDict({int(ScoutEffectKeyType::SOUND)});
  co_await TimelineDataUIBase::Start();
}

// ---- playing ----

void ScoutEffectUI::OnPlayBtnClicked() {
  if (!currentEffectData) return;
  updateByTime = true;
  if (std::exchange(isPlaying, true))
    ScoutEffectManager::instance()->ResumeAllCorutines();
  else
    ScoutEffectManager::instance()->Spawn(*currentEffectData, {this, &ScoutEffectUI::onFin});
}

void ScoutEffectUI::OnStopBtnClicked() {
  if (isPlaying) ScoutEffectManager::instance()->StopAllCorutines();
}

void ScoutEffectUI::OnUpdate() {
  if (isPlaying && updateByTime) TimelineUI->ShowTime(ScoutEffectManager::instance()->GetCurrentTime());
}

void ScoutEffectUI::OnTimelineSliderChanged() {
  if (!isPlaying) return;
  updateByTime = false;
  StopTasks("seek");  // the pause at its end would hold up the new one
  StartTask(seek(TimelineUI->Time()), "seek");
}

Task ScoutEffectUI::seek(float time) {
  const Ref<ScoutEffectManager> player = ScoutEffectManager::instance();
  co_await player->SpawnAtTime(*currentEffectData, {this, &ScoutEffectUI::onFin}, {}, time);
  isPlaying = true;  // the play before may have ended meanwhile
  if (updateByTime) co_return;
  Clock::scale = 0;
  co_await NextFrame();
  co_await Until([player] { return !player->IsLoading(); });
  if (!updateByTime) player->StopAllCorutines();
}

// ---- the store ----

std::vector<std::string> ScoutEffectUI::getEffectNames() const {
  std::vector<std::string> names;
  for (const ScoutEffectData& timeline : BattleUtility::ScoutEffectScriptObject().DataList)
    names.push_back(timeline.Name);
  return names;
}

void ScoutEffectUI::createOrGetEffectData() {
  currentEffectData.emplace().Name = "New";
  if (const ScoutEffectData* stored = Editor::GetScoutEffectData(EffectNameDropdown->Selected()))
    Editor::CloneEffectData(*stored, *currentEffectData);
}

void ScoutEffectUI::onCreateNewEffect(const std::string& effectName) { Editor::CreateNewEffect(effectName); }

void ScoutEffectUI::onReNameEffectName(const std::string& oldName, const std::string& newName) {
  Editor::EffectReName(oldName, newName);
}

void ScoutEffectUI::onModifyLength(float length) { Editor::ModifyLength(*currentEffectData, length); }

void ScoutEffectUI::onSave() {
  Phone::Toast(Editor::Save(*currentEffectData) ? "ScoutEffectData.xml に保存しました" : "保存できませんでした");
}

// ---- keys ----

void ScoutEffectUI::changeKeyFrameTime(float time, float newTime) {
  if (KeyFrames::SameTime(time, newTime)) return;
  KeyFrames::CopyFrame(currentEffectData->KeyFrameList, time, newTime);
  Editor::RemoveKeyFrame(*currentEffectData, time);
}

int ScoutEffectUI::onRemoveKey(float time, int index) { return Editor::RemoveKey(*currentEffectData, time, index); }

int ScoutEffectUI::onAddKey(float time, const Key& key) { return Editor::AddKey(*currentEffectData, time, key); }

void ScoutEffectUI::onModifyKey(float time, int index, const Key& key) {
  Editor::ModifyKey(*currentEffectData, time, index, key);
}

void ScoutEffectUI::initializeKeyDataValueDropdown(Ref<DropDown> dropdown, int type, int valueIndex) {
  if (ScoutEffectKeyType(type) != ScoutEffectKeyType::SOUND) return;
  EditorControls::Fill(*dropdown, EditorControls::SoundChoices(valueIndex, Keys->KeyValueDropdown1->Selected()));
}
