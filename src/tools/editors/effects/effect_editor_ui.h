#pragma once
#include "tools/editors/effects/effect_editor.h"
#include "tools/editors/timeline/timeline_ui.h"

// The editor of effects: it plays a unit's motion on the stage with all that its keys bring about, and retimes them.
class EffectEditorUI : public Component {
 public:
  FIELDS(Editor, UseEffectDropdown, UserEffectUnitType, EditTargetDropdown, SkillBgDropdown, AnimTypeDropdown,
         SelfDropdown, SelfNumSlider, EnemyDropdown, EnemyNumSlider, TimelineUI, LoopToggle)

  // The record that the stage plays from when the unit has stored keys; else one that reaches it by saving. Null while
  // there is no user.
  BattleUnitAnimationData* currentUnitAnimData = nullptr;

  Ref<Object> skillAttackBgGo;

  // The word that names the usual background of a unit's skills.
  static std::string DefaultSkillBg(BattleUnitPathType type, const std::string& unit);

  // That of the chosen motion; null for none.
  BattleAnimClipData* getCurrentBattleAnimClipData() const;

  void OnEditTargetDropdownChanged();
  void OnUseEffectUnitTypeDropdownChanged();
  void OnUseEffectDropdownValueChanged();
  void OnAnimTypeDropdownValueChanged();
  void OnSelfDropdownValueChanged();

  void OnSelfNumSliderChanged() { OnSelfDropdownValueChanged(); }

  void OnEnemyDropdownValueChanged();

  void OnEnemyNumSliderChanged() { OnEnemyDropdownValueChanged(); }

  void OnReplayBtnClicked();

  void OnStopBtnClicked() { Editor->StopAnim(); }

  void OnTimelineSliderValueChanged();

  void OnKeySignInputFieldChanged();
  void OnKeySignPositionChanged(Ref<Object> go, float oriTime);
  void OnCopyKeySignBtnClicked();

  void OnSaveBtnClicked();
  void OnSwitchBattleUnitAnimEditorBtnClicked();

 protected:
  void OnStart() override { StartTask(Start()); }

  void OnUpdate() override;

 private:
  using EditTarget = BattleUnitAnimEditor::EditTarget;

  Task Start();

  // Lists the units, and makes the first one the user.
  void initializeUseEffectDropdown();

  Task changeUser(std::string unit);
  void onCharacterCleared(bool selfOrEnemy);
  void initializeKeySign();
  void onKeySignBtnClicked(float time);
  void changeKeyFrameTime(float time, float newTime);

  void InitializeSkillBg();
  void SetDefaultSkillBg(BattleUnitPathType type, const std::string& unit);
  Task showSkillBg(std::string word);
  void removeSkillBg();

  EditTarget editTarget() const { return EditTarget(EditTargetDropdown->value); }

  BattleUnitPathType userType() const { return BattleUnitPathType(UserEffectUnitType->value); }

  BattleAnimType motion() const;

  Ref<EffectEditor> Editor;
  Ref<DropDown> UseEffectDropdown, UserEffectUnitType, EditTargetDropdown, SkillBgDropdown, AnimTypeDropdown;
  Ref<DropDown> SelfDropdown, EnemyDropdown;
  Ref<Slider> SelfNumSlider, EnemyNumSlider;
  Ref<::TimelineUI> TimelineUI;
  Ref<Toggle> LoopToggle;
  BattleUnitAnimationData unsaved_;
  float loopStartTime = 0;  // where the developer put the slider last
  bool isInit = false;
};
