#pragma once
#include "net/api_manager.h"
#include "net/records/replies.h"

// What the login at the title and those at later scene starts have in common.
namespace Account {
APIManager::Params LoginParams();                      // of the protocol and of this build
void Keep(const API::UserLogin&);                      // id and password for the next run
}  // namespace Account
