#include "park/room/myroom_info.h"

REGISTER(MyroomInfo, ResettableScriptableObject)

void MyroomInfo::Init() { *this = {}; }
