// The settings file has four lines: the unit, the place of the motion in its list, the unit's type, the edit target.
// The last two may be missing.
#include "tools/editors/units/battle_unit_anim_editor_ui.h"

#include <fmt/format.h>

#include "app/app_scene_manager.h"
#include "app/texts.h"
#include "battle/sim/battle_resources.h"
#include "net/network_config.h"
#include "tools/editors/controls.h"
#include "tools/editors/units/motion_preview.h"
#include "tools/editors/units/switch_editor_scene.h"
#include "tools/editors/units/unit_lists.h"

using namespace EditorControls;

REGISTER(BattleUnitAnimEditorUI, Component, OnEditTargetDropdownChanged, OnBattleUnitTypeDropdownChanged,
         OnBattleUnitPrefabDropdownChanged, OnAnimTypeDropdownChanged, OnAnimClipNameDropdownChanged,
         OnLoopNumInputFieldChanged, OnNextAnimTypeDropdownChanged, OnPlayBtnClicked, OnStopBtnClicked,
         OnAnimKeyDropdownChanged, OnAddKeyBtnClicked, OnRemoveKeyBtnClicked, OnKeySignInputFieldChanged,
         OnCopyKeySignBtnClicked, OnCheckBtnClicked, OnCheckOkBtnClicked, OnCheckCancelBtnClicked, OnSaveBtnClicked,
         OnCopyBtnClicked, OnSwitchEffectEditorBtnClicked)

namespace {
const std::string kNoClip = "Not Defined";

BattleUnitAnimEditor::Key MotionKey(const KeyPanel::Key& key) {
  return {BattleAnimKeyType(key.Type), key.Value1, key.Value2};
}
}  // namespace

// ---- starting ----

Task BattleUnitAnimEditorUI::start() {
  const auto kinds = TimelineEditorUtility::VocabularyOf<BattleAnimKeyType>();
  Keys->fillValueDropdown = {this, &BattleUnitAnimEditorUI::fillValueDropdown};
  Keys->keyChanged.Add({this, &BattleUnitAnimEditorUI::onKeyDataChanged});
  Keys->initializeKeyFrameUITypeDict({int(BattleAnimKeyType::SOUND)});
  Keys->initializeKeyTypeDropdown(kinds);
  TimelineUI->sought.Add({this, &BattleUnitAnimEditorUI::onSought});
  TimelineUI->OnEndDragEvent.Add({this, &BattleUnitAnimEditorUI::OnKeySignPositionChanged});
  TimelineUI->initializeKeySignInfo(kinds);

  co_await Until([this] { return Editor->isReady; });
  isInit = true;
  const SwitchEditorScene& handed = SwitchEditorScene::instance();
  if (!handed.IsDefaultValue())
    SetEditTarget(UnitLists::TargetOf(handed.AnimType), handed.PathType, handed.HeroID, handed.AnimType);
  else if (!openLastSaved())
    OnEditTargetDropdownChanged();
}

bool BattleUnitAnimEditorUI::openLastSaved() {
  auto text = ReadFile(BattleUnitAnimEditor::EditorSettingPath());
  if (!text) return false;
  std::erase(*text, '\r');
  std::vector<std::string> lines = SplitText(*text, '\n');
  lines.resize(4);
  const std::optional<int> motion = ToNumber<int>(lines[1]);
  const std::optional<int> type = lines[2].empty() ? 0 : ToNumber<int>(lines[2]);
  const std::optional<int> target = lines[2].empty() || lines[3].empty() ? 0 : ToNumber<int>(lines[3]);
  if (!motion || !type || !target) {
    Log::Error("unreadable " + BattleUnitAnimEditor::EditorSettingPath());
    return false;
  }
  SetEditTarget(EditTarget(*target), BattleUnitPathType(*type), lines[0], BattleAnimType::NONE);
  Select(*AnimTypeDropdown, *motion);
  OnAnimTypeDropdownChanged();
  return true;
}

// ---- the unit ----

void BattleUnitAnimEditorUI::SetEditTarget(EditTarget target, BattleUnitPathType battleUnitPathType,
                                           const std::string& unitName, BattleAnimType animType) {
  Select(*EditTargetDropdown, int(target));
  Select(*BattleUnitTypeDropdown, int(battleUnitPathType));
  Fill(*BattleUnitPrefabDropdown, UnitLists::Units(editTarget(), unitType()));
  UnitLists::SelectUnit(*BattleUnitPrefabDropdown, unitName);

  std::vector<std::string> motions = UnitLists::MotionNames(editTarget());
  Fill(*AnimTypeDropdown, motions);
  Select(*AnimTypeDropdown, ToText(animType));
  motions.emplace_back(ToText(BattleAnimType::NONE));
  Fill(*NextAnimTypeDropdown, std::move(motions));
  OnBattleUnitPrefabDropdownChanged();
}

void BattleUnitAnimEditorUI::OnEditTargetDropdownChanged() {
  if (isInit) SetEditTarget(editTarget(), unitType(), "", BattleAnimType::NONE);
}

void BattleUnitAnimEditorUI::OnBattleUnitTypeDropdownChanged() {
  if (isInit) SetEditTarget(editTarget(), unitType(), "", UnitLists::SelectedMotion(*AnimTypeDropdown));
}

void BattleUnitAnimEditorUI::OnBattleUnitPrefabDropdownChanged() {
  if (currentUnit) DestroyNow(currentUnit->GetObject());
  currentUnitAnimData = nullptr;
  ++loads_;
  showKeys();
  if (BattleUnitPrefabDropdown->options.empty()) return;
  StartTask(loadUnit(BattleUnitPrefabDropdown->Selected(), editTarget(), unitType()));
}

Task BattleUnitAnimEditorUI::loadUnit(std::string unit, EditTarget target, BattleUnitPathType type) {
  const int load = loads_;
  const bool inRoom = target == EditTarget::MYROOM;
  const Ref<Object> figure =
      co_await (inRoom ? BattleUtility::GetMyRoomUnitGo(unit) : BattleUtility::GetBattleUnitGo(unit, type));
  if (!figure) co_return;
  if (load != loads_) co_return DestroyNow(figure);
  showUnit(figure, BattleUnitAnimEditor::GetUnitAnimData(unit, target, type),
           inRoom ? "" : BattleUtility::GetBattleUnitPrefabPath(unit, type).AnimDataFileName);
}

void BattleUnitAnimEditorUI::showUnit(Ref<Object> figure, BattleUnitAnimationData& stored,
                                      const std::string& animDataFileName) {
  figure->SetPosition({});
  unsaved_ = {stored.BattleUnitID, {}};
  currentUnitAnimData = stored.BattleAnimDataList.empty() ? &unsaved_ : &stored;
  currentUnit = MotionPreview::Attach(figure, currentUnitAnimData, animDataFileName);
  BattleUnitAnimEditor::AddMissingClips(*currentUnitAnimData, UnitLists::Motions(editTarget()), currentUnit->animator);

  std::vector<std::string> clips;
  for (const Clip* clip : currentUnit->animator->Clips()) clips.push_back(clip->name);
  clips.push_back(kNoClip);
  Fill(*AnimClipNameDropdown, std::move(clips));
  OnAnimTypeDropdownChanged();
}

// ---- the motion ----

BattleAnimClipData* BattleUnitAnimEditorUI::GetCurrentClipData() const {
  return BattleUnitAnimEditor::FindClip(currentUnitAnimData, UnitLists::SelectedMotion(*AnimTypeDropdown));
}

void BattleUnitAnimEditorUI::OnAnimTypeDropdownChanged() {
  OnPlayBtnClicked();
  showKeys();
}

void BattleUnitAnimEditorUI::OnPlayBtnClicked() {
  const BattleAnimClipData* clip = GetCurrentClipData();
  if (!clip || !Select(*AnimClipNameDropdown, clip->ClipName)) Select(*AnimClipNameDropdown, kNoClip);
  TimelineUI->InitializeSlider(0, clip ? clip->ClipLength : 0);
  if (!clip) return OnStopBtnClicked();

  currentUnit->player->UpdateAnimClipDict(clip->AnimType, clip->ClipName);
  currentUnit->Play(clip->AnimType, 0);
  Write(*LoopNumInputField, std::to_string(clip->LoopNum));
  Select(*NextAnimTypeDropdown, int(clip->NextAnimType));  // NONE lies beyond the last place
}

void BattleUnitAnimEditorUI::OnStopBtnClicked() {
  if (currentUnit) currentUnit->player->ChangeAnimatorSpeed(0);
}

void BattleUnitAnimEditorUI::OnUpdate() {
  ServerHost->text = Network::NetworkConfig::GetURL();
  if (GetCurrentClipData() && currentUnit->IsRunning()) TimelineUI->ShowTime(currentUnit->player->GetCurrentAnimTime());
}

void BattleUnitAnimEditorUI::onSought() {
  const BattleAnimClipData* clip = GetCurrentClipData();
  if (clip && clip->ClipLength > 0) currentUnit->Hold(clip->AnimType, TimelineUI->Time() / clip->ClipLength, false);
}

void BattleUnitAnimEditorUI::OnAnimClipNameDropdownChanged() {
  BattleAnimClipData* clip = GetCurrentClipData();
  if (!clip) return;
  clip->ClipName = AnimClipNameDropdown->Selected();
  // The player knows the lengths of those clips only that it has a motion for.
  currentUnit->player->UpdateAnimClipDict(clip->AnimType, clip->ClipName);
  if (currentUnit->animator->FindClip(clip->ClipName))
    clip->ClipLength = currentUnit->player->GetAnimLength(clip->ClipName);
  OnAnimTypeDropdownChanged();
}

void BattleUnitAnimEditorUI::OnLoopNumInputFieldChanged() {
  const auto typed = ToNumber<int>(LoopNumInputField->text);
  if (BattleAnimClipData* clip = GetCurrentClipData(); clip && typed) clip->LoopNum = std::max(0, *typed);
}

// Rows hold the place in the list, which for a motion of the room is not its number.
void BattleUnitAnimEditorUI::OnNextAnimTypeDropdownChanged() {
  BattleAnimClipData* clip = GetCurrentClipData();
  if (!clip) return;
  const bool none = UnitLists::SelectedMotion(*NextAnimTypeDropdown) == BattleAnimType::NONE;
  clip->NextAnimType = none ? BattleAnimType::NONE : BattleAnimType(NextAnimTypeDropdown->value);
}

// ---- frames and keys ----

void BattleUnitAnimEditorUI::showKeys(int selected) {
  const BattleAnimClipData* clip = GetCurrentClipData();
  Keys->ShowFrames(clip ? clip->AnimKeyList : std::vector<BattleAnimKeyData>(), selected);
  showSigns();
}

void BattleUnitAnimEditorUI::showSigns() {
  if (const BattleAnimClipData* clip = GetCurrentClipData())
    TimelineUI->ShowFrames(clip->AnimKeyList, {this, &BattleUnitAnimEditorUI::onKeySignBtnClicked});
  else
    TimelineUI->RemoveAllKeySign();
}

void BattleUnitAnimEditorUI::OnAnimKeyDropdownChanged() {
  const BattleAnimClipData* clip = GetCurrentClipData();
  if (!clip) return;
  Keys->ShowFrames(clip->AnimKeyList, Keys->TimeDropdown->value);
  if (const auto time = Keys->SelectedTime()) TimelineUI->Seek(*time);
}

void BattleUnitAnimEditorUI::onKeySignBtnClicked(float time) {
  Select(*Keys->TimeDropdown, KeyFrames::IndexAt(GetCurrentClipData()->AnimKeyList, time));
  OnAnimKeyDropdownChanged();
}

void BattleUnitAnimEditorUI::fillValueDropdown(Ref<DropDown> dropdown, int, int valueIndex) {
  Fill(*dropdown, SoundChoices(valueIndex, Keys->KeyValueDropdown1->Selected()));
}

void BattleUnitAnimEditorUI::OnAddKeyBtnClicked() {
  BattleAnimClipData* clip = GetCurrentClipData();
  if (!clip) return;
  showKeys(BattleUnitAnimEditor::AddKeyEventValue(*clip, TimelineUI->Time(), MotionKey(Keys->NewKey())));
  TimelineUI->ChooseKeySign(TimelineUI->Time());
  onSought();
}

void BattleUnitAnimEditorUI::OnRemoveKeyBtnClicked() {
  BattleAnimClipData* clip = GetCurrentClipData();
  if (!clip) return;
  int selected = 0;
  for (int row : Keys->TickedRows()) selected = BattleUnitAnimEditor::RemoveKeyEvent(*clip, *Keys->SelectedTime(), row);
  showKeys(selected);
}

void BattleUnitAnimEditorUI::onKeyDataChanged(int index, KeyPanel::Key key) {
  BattleAnimClipData* clip = GetCurrentClipData();
  if (!clip) return;
  BattleUnitAnimEditor::ModifyKeyEventValue(*clip, *Keys->SelectedTime(), index, MotionKey(key));
  showSigns();
}

void BattleUnitAnimEditorUI::OnKeySignPositionChanged(Ref<Object> sign, float oriTime) {
  moveFrame(oriTime, TimelineUI->GetSliderTime(sign));
}

void BattleUnitAnimEditorUI::OnKeySignInputFieldChanged() {
  if (const auto typed = NumberIn(TimelineUI->KeySignInputField->text))
    moveFrame(TimelineUI->CurrentSelectedKeySignTime, *typed);
}

void BattleUnitAnimEditorUI::moveFrame(float time, float newTime) {
  BattleAnimClipData* clip = GetCurrentClipData();
  if (!clip || !KeyFrames::At(clip->AnimKeyList, time) || KeyFrames::SameTime(time, newTime)) return;
  KeyFrames::MoveFrame(clip->AnimKeyList, time, newTime);
  showKeys();
}

void BattleUnitAnimEditorUI::OnCopyKeySignBtnClicked() {
  BattleAnimClipData* clip = GetCurrentClipData();
  if (!clip) return;
  KeyFrames::CopyFrame(clip->AnimKeyList, TimelineUI->CurrentSelectedKeySignTime, TimelineUI->Time());
  showKeys();
}

// ---- saving and leaving ----

void BattleUnitAnimEditorUI::OnCheckOkBtnClicked() {
  OnSaveBtnClicked();
  CheckPanelGo->SetActive(false);
}

void BattleUnitAnimEditorUI::OnSaveBtnClicked() {
  if (!currentUnitAnimData) return;
  BattleUnitAnimEditor::Save(*currentUnitAnimData);
  const std::string file = BattleUnitAnimEditor::EditorSettingPath();
  const std::string settings = fmt::format("{}\n{}\n{}\n{}\n", BattleUnitPrefabDropdown->Selected(),
                                           AnimTypeDropdown->value, int(unitType()), int(editTarget()));
  if (!WriteFile(file, settings)) Log::Error("cannot write " + file);
}

void BattleUnitAnimEditorUI::OnCopyBtnClicked() { CopyAnimDataGo->SetActive(isInit); }

void BattleUnitAnimEditorUI::OnSwitchEffectEditorBtnClicked() {
  if (isInit)
    SwitchEditorScene::instance().SetCurrentHeroData(BattleUnitPrefabDropdown->Selected(),
                                                     UnitLists::SelectedMotion(*AnimTypeDropdown), unitType());
  AppSceneManager::ChangeScene("EffectEditor");
}
