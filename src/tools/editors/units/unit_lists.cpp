#include "tools/editors/units/unit_lists.h"

#include <algorithm>

#include "app/texts.h"
#include "assetfw/brisklet.h"
#include "battle/sim/battle_resources.h"
#include "tools/editors/controls.h"

namespace UnitLists {
std::vector<std::string> AssetNames(const std::string& beginning) {
  std::vector<std::string> names;
  for (const AssetBundleList& list : Brisklet::AssetBundle_AssetBundleLists()) {
    for (const AssetBundleInfo& bundle : list.assetBundles) {
      for (const std::string& path : bundle.assetNames) {
        if (!path.starts_with(beginning)) continue;
        const std::string rest = path.substr(beginning.size());
        const std::string name = rest.substr(0, rest.find_first_of("./"));
        if (std::ranges::count(names, name) == 0) names.push_back(name);
      }
    }
  }
  return names;
}

std::vector<std::string> Units(EditTarget target, BattleUnitPathType type) {
  if (target == EditTarget::MYROOM) {
    std::vector<std::string> folders = AssetNames("Assets/AssetBundle/Spines/Units/MyRoom/");
    // Costumes have folders there too, "201_A002"; they move like their hero.
    std::erase_if(folders, [](const std::string& name) { return !ToNumber<int>(name); });
    return folders;
  }
  const BattleUnitPath& all = BattleUtility::BattleUnitPath();
  const auto& entries = type == BattleUnitPathType::HERO    ? all.ResourcePathList
                        : type == BattleUnitPathType::ENEMY ? all.EnemyResourcePathList
                                                            : all.BossResourcePathList;
  std::vector<std::string> units;
  for (const auto& entry : entries) units.push_back(entry.UnitID);
  return units;
}

void SelectUnit(DropDown& list, const std::string& unit) {
  const auto found = std::ranges::find(list.options, NumbersIn(unit), &NumbersIn);
  if (found != list.options.end()) EditorControls::Select(list, *found);
}

std::vector<BattleAnimType> Motions(EditTarget target) {
  std::vector<BattleAnimType> motions = AllOf<BattleAnimType>();
  std::erase_if(motions, [target](BattleAnimType motion) {
    return motion == BattleAnimType::MyRoom_Start || motion == BattleAnimType::NONE || TargetOf(motion) != target;
  });
  return motions;
}

std::vector<std::string> MotionNames(EditTarget target) {
  std::vector<std::string> names;
  for (BattleAnimType motion : Motions(target)) names.emplace_back(ToText(motion));
  return names;
}

BattleAnimType SelectedMotion(const DropDown& list) {
  BattleAnimType motion = BattleAnimType::NONE;
  return FromText(list.Selected(), motion) ? motion : BattleAnimType::NONE;
}

EditTarget TargetOf(BattleAnimType motion) {
  return motion > BattleAnimType::WIN ? EditTarget::MYROOM : EditTarget::BATTLE;
}
}  // namespace UnitLists
