#include "app/pool_manager.h"

REGISTER(utility::PoolManager, Component)
