#include "park/area/map/conditions.h"

#include "ui/showing.h"

REGISTER(Conditions, Component)

void Conditions::Set(ConditionType type) {
  ShowOnlyChild(titleObject, int(type));
  detail->text = detailText.at(std::size_t(type));
}
