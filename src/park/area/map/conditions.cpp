#include "park/area/map/conditions.h"

REGISTER(Conditions, Component)

void Conditions::Set(ConditionType type) {
  for (int i = 0; i < titleObject->ChildCount(); ++i) titleObject->Child(i)->SetActive(i == int(type));
  detail->text = detailText.at(std::size_t(type));
}
