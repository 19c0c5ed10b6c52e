#include "scenario/tutorial_manager.h"

#include "app/app_scene_manager.h"
#include "app/feature_hooks.h"
#include "app/scenes.h"
#include "net/api_manager.h"
#include "net/models.h"
#include "net/table_manager.h"

REGISTER(TutorialManager, Component)

// The first steps are not written yet: whoever stands before them goes straight to the room.
void TutorialManager::CheckSeqNo() { AppSceneManager::ChangeScene<MyRoomScene>(); }

void TutorialManager::UpdateSeqNo(Callback<void()> done) {
  APIManager::Instance().StartTask(APIManager::Get("tutorial/update", done, {this, &TutorialManager::ErrorEvent}));
}

void TutorialManager::ErrorEvent() { Destroy(GetObject()); }

bool FeatureHooks::IsTutorialRunning() { return bool(TutorialManager::instance()); }
