// The icons of a unit's raised and lowered values.
#include <algorithm>

#include "app/common_utility.h"
#include "battle/sim/units/battle_unit.h"
#include "ui/ui_common_utility.h"

namespace UICommonUtility {
namespace {
Ref<Object> MakeBuffIcon(const std::vector<BuffIconPrefab>& icons, Ref<Object> place, BuffType type, bool up) {
  auto icon = std::find_if(icons.begin(), icons.end(), [&](auto& i) { return i.Type == type && i.IsOn == up; });
  return icon == icons.end() ? Ref<Object>() : Copy(icon->Prefab, place, Keep::Nothing);
}
}  // namespace

void ShowBuffIcon(const std::vector<BuffIconPrefab>& icons, Ref<Object> place, BuffType type, bool up) {
  if (std::none_of(icons.begin(), icons.end(), [&](auto& i) { return i.Type == type && i.IsOn == up; })) return;
  CommonUtility::DestroyAllChilds(place);
  MakeBuffIcon(icons, place, type, up);
}

void ShowBuffIcon(const std::vector<BuffIconPrefab>& icons, Ref<Object> place, Ref<BattleUnit> unit, float gap) {
  if (!unit) return;
  CommonUtility::DestroyAllChilds(place);
  Ref<Rect> last;  // the row grows to the left
  for (auto [type, up] : {std::pair{BuffType::ATK, true},
                          {BuffType::DEF, true},
                          {BuffType::ATK, false},
                          {BuffType::DEF, false},
                          {BuffType::HP_REGENE, true}}) {
    Ref<Object> icon = unit->ContainBuff(type, up) ? MakeBuffIcon(icons, place, type, up) : Ref<Object>();
    if (!icon) continue;
    Ref<Rect> rect = icon->Get<Rect>();
    icon->SetLocalPosition(
        {last ? last->GetObject().LocalPosition().x - last->Size().x / 2 - rect->Size().x / 2 - gap : 0, 0, 0});
    icon->SetActive(true);
    last = rect;
  }
}

}  // namespace UICommonUtility
