#include "app/scene_info_manager.h"

REGISTER(ResettableScriptableObject, void)
