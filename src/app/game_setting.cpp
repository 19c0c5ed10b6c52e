#include "app/game_setting.h"

REGISTER(GameSetting::SettingValues, void)
