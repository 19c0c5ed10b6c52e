#include "app/program.h"

#include "app/engine.h"
#include "app/unity_android.h"
#include "assetfw/brisklet.h"

void Program::Begin(const std::string& server) {
  if (!server.empty())
    for (const char* address : {"server", "assets", "staging"}) Config::Set(address, server);
  Brisklet::EntryPoint();
  UnityAndroid::EnableEscape();  // from the first frame on: the splash may show an error
  Scenes::Load("SplashScene");
}
