#include "scenario/adv_info.h"

REGISTER(AdvInfo, ResettableScriptableObject)

void AdvInfo::Init() { *this = {}; }
