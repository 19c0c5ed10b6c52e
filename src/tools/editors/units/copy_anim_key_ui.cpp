#include "tools/editors/controls.h"
#include "tools/editors/units/battle_unit_anim_editor_ui.h"
#include "tools/editors/units/unit_lists.h"

using UnitLists::EditTarget;

// A dialog of the editor of motions: it gives all keys of the shown motion to a motion of any unit, and goes there.
class CopyAnimKeyUI : public Component {
 public:
  FIELDS(BattleUnitAnimEditorUI, BattleUnitTypeDropdown, SceneTypeDropdown, HeroIdDropdown, AnimTypeDropdown)

  void OnSceneTypeDropdownChanged() {
    EditorControls::Fill(*HeroIdDropdown, units());
    EditorControls::Fill(*AnimTypeDropdown, UnitLists::MotionNames(editTarget()));
  }

  void OnBattleUnitTypeDropdownChanged() {
    if (editTarget() == EditTarget::BATTLE) OnSceneTypeDropdownChanged();
  }

  void OnCopyBtnClicked() {
    GetObject().SetActive(false);
    const BattleAnimClipData* source = BattleUnitAnimEditorUI->GetCurrentClipData();
    if (!source) return Phone::Toast("コピー元がありません");

    const std::string unit = HeroIdDropdown->Selected();
    const BattleAnimType motion = UnitLists::SelectedMotion(*AnimTypeDropdown);
    BattleUnitAnimationData& record = BattleUnitAnimEditor::GetUnitAnimData(unit, editTarget(), unitType());
    BattleAnimClipData* target = BattleUnitAnimEditor::FindClip(&record, motion);
    if (!target) {
      Log::Error("コピー先存在しない");
      return Phone::Toast("コピー先存在しない");
    }
    target->AnimKeyList = source->AnimKeyList;
    BattleUnitAnimEditorUI->SetEditTarget(editTarget(), unitType(), unit, motion);
  }

  void OnCancelBtnClicked() { GetObject().SetActive(false); }

 protected:
  void OnEnable() override { OnSceneTypeDropdownChanged(); }

 private:
  EditTarget editTarget() const { return EditTarget(SceneTypeDropdown->value); }

  BattleUnitPathType unitType() const { return BattleUnitPathType(BattleUnitTypeDropdown->value); }

  std::vector<std::string> units() const {
    if (editTarget() == EditTarget::MYROOM) return UnitLists::Units(editTarget(), unitType());
    constexpr const char* kFolders[] = {"Units/", "Enemies/", "Bosses/"};
    return UnitLists::AssetNames(std::string("Assets/AssetBundle/ScriptableObject/BattleUnitPathData/") +
                                 kFolders[int(unitType())]);
  }

  Ref<::BattleUnitAnimEditorUI> BattleUnitAnimEditorUI;
  Ref<DropDown> BattleUnitTypeDropdown, SceneTypeDropdown, HeroIdDropdown, AnimTypeDropdown;
};
REGISTER(CopyAnimKeyUI, Component, OnSceneTypeDropdownChanged, OnBattleUnitTypeDropdownChanged, OnCopyBtnClicked,
         OnCancelBtnClicked)
