#pragma once
#include "tools/editors/units/battle_unit_anim_editor.h"

// What the editors offer of units and their motions.
namespace UnitLists {
using EditTarget = BattleUnitAnimEditor::EditTarget;

// The files and folders that the asset server has after this beginning of a path, without endings, each once.
std::vector<std::string> AssetNames(const std::string& beginning);

// Those of the battle's list of figures, or all who walk in rooms.
std::vector<std::string> Units(EditTarget target, BattleUnitPathType type);

// Chooses that unit, however its number is written: "13" is "013". Nothing when it is not listed.
void SelectUnit(DropDown& list, const std::string& unit);

std::vector<BattleAnimType> Motions(EditTarget target);
std::vector<std::string> MotionNames(EditTarget target);

// The one that is chosen in a list of such names; NONE in an empty list.
BattleAnimType SelectedMotion(const DropDown& list);

EditTarget TargetOf(BattleAnimType motion);
}  // namespace UnitLists
