#include "app/start/splash_scene.h"
#include "assets/rebind_atlas.h"
#include "home/shell/local_notification_manager.h"

REGISTER(SplashScene, Component)

void SplashScene::OnStart() {
  *Log::debug = false;
  After(waitSeconds, {this, [this] {
    // It goes on to the title by itself.
    RebindAtlas::Instance()->StartLoadAtlas(preloading, {this, [this] { fadeAnimator->Play("In", 0, 0); }});
  }});
  LocalNotificationManager::CreateInstance();
}
