#include "app/manager_base.h"

REGISTER(ManagerInstance, Component)
