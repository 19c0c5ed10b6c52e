#pragma once
#include "tools/editors/timeline/key_panel.h"
#include "tools/editors/timeline/timeline_ui.h"
#include "tools/editors/units/battle_unit_anim_editor.h"

class MotionPreview;

// The editor of motions: it plays each motion of a unit on the bar, and writes the keys that battles fire in it.
class BattleUnitAnimEditorUI : public Component {
 public:
  using EditTarget = BattleUnitAnimEditor::EditTarget;
  FIELDS(Editor, EditTargetDropdown, BattleUnitTypeDropdown, BattleUnitPrefabDropdown, AnimTypeDropdown,
         AnimClipNameDropdown, LoopNumInputField, NextAnimTypeDropdown, Keys, TimelineUI, CopyAnimDataGo, CheckPanelGo,
         ServerHost)

  // The battle's own record when the unit has stored keys, so that changes count at once; else one that reaches it by
  // saving. Null while no unit is shown.
  BattleUnitAnimationData* currentUnitAnimData = nullptr;

  // That of the chosen motion; null for none.
  BattleAnimClipData* GetCurrentClipData() const;

  // Shows that unit in that motion. What is not listed gives way to the first of its list.
  void SetEditTarget(EditTarget editTarget, BattleUnitPathType battleUnitPathType, const std::string& unitName,
                     BattleAnimType animType);

  void OnEditTargetDropdownChanged();
  void OnBattleUnitTypeDropdownChanged();
  void OnBattleUnitPrefabDropdownChanged();
  void OnAnimTypeDropdownChanged();
  void OnAnimClipNameDropdownChanged();
  void OnLoopNumInputFieldChanged();
  void OnNextAnimTypeDropdownChanged();

  void OnPlayBtnClicked();
  void OnStopBtnClicked();

  void OnAnimKeyDropdownChanged();
  void OnAddKeyBtnClicked();
  void OnRemoveKeyBtnClicked();
  void OnKeySignInputFieldChanged();
  void OnCopyKeySignBtnClicked();
  void OnKeySignPositionChanged(Ref<Object> sign, float oriTime);

  // Saving changes everybody's game: the scene asks first.
  void OnCheckBtnClicked() { CheckPanelGo->SetActive(true); }

  void OnCheckOkBtnClicked();

  void OnCheckCancelBtnClicked() { CheckPanelGo->SetActive(false); }

  void OnSaveBtnClicked();
  void OnCopyBtnClicked();
  void OnSwitchEffectEditorBtnClicked();

 protected:
  void OnStart() override { StartTask(start()); }

  void OnUpdate() override;

 private:
  Task start();

  // False: there is no such file, or it cannot be read.
  bool openLastSaved();

  Task loadUnit(std::string unit, EditTarget target, BattleUnitPathType type);
  void showUnit(Ref<Object> figure, BattleUnitAnimationData& stored, const std::string& animDataFileName);

  // Shows the frames anew, with the keys of the one at that place.
  void showKeys(int selected = 0);

  void showSigns();
  void onSought();
  void onKeySignBtnClicked(float time);
  void onKeyDataChanged(int index, KeyPanel::Key key);
  void fillValueDropdown(Ref<DropDown> dropdown, int type, int valueIndex);
  void moveFrame(float time, float newTime);

  EditTarget editTarget() const { return EditTarget(EditTargetDropdown->value); }

  BattleUnitPathType unitType() const { return BattleUnitPathType(BattleUnitTypeDropdown->value); }

  Ref<BattleUnitAnimEditor> Editor;
  Ref<DropDown> EditTargetDropdown, BattleUnitTypeDropdown, BattleUnitPrefabDropdown;
  Ref<DropDown> AnimTypeDropdown, AnimClipNameDropdown, NextAnimTypeDropdown;
  Ref<InputField> LoopNumInputField;
  Ref<KeyPanel> Keys;
  Ref<::TimelineUI> TimelineUI;
  Ref<Object> CopyAnimDataGo, CheckPanelGo;
  Ref<Text> ServerHost;

  Ref<MotionPreview> currentUnit;
  BattleUnitAnimationData unsaved_;
  int loads_ = 0;  // counts them: only the unit that was asked for last stays
  bool isInit = false;
};
