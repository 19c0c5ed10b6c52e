#include "park/room/myroom_info.h"

#include "app/feature_hooks.h"

REGISTER(MyroomInfo, ResettableScriptableObject)

void FeatureHooks::EndVisit() { SceneInfoManager::GetSceneInfo<MyroomInfo>().Init(); }

void MyroomInfo::Init() { *this = {}; }
