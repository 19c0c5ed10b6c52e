#include "app/machine.h"

REGISTER(utility::StateBase, Component)

std::string utility::StateBase::GetName() const {
  const std::string& name = GetType().name;
  return name.substr(name.rfind('.') + 1);
}
