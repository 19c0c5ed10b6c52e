#include "app/machine.h"

REGISTER(utility::StateBase, Component)
