#include "app/program.h"

#include "app/engine.h"
#include "assetfw/brisklet.h"

void Program::Begin(const std::string& server) {
  if (!server.empty())
    for (const char* address : {"server", "assets", "staging"}) Config::Set(address, server);
  Brisklet::EntryPoint();
  Scenes::Load("SplashScene");
}
