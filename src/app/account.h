#pragma once
#include "net/api_manager.h"
#include "net/records/replies.h"

// What the login at the title and those at later scene starts have in common.
namespace Account {
// Of the protocol and of this build.
APIManager::Params LoginParams();

// The login of a title, with the stored account or for a new one; the players' tables begin anew with it.
// None: it has failed, and a popup tells why.
TaskOf<std::optional<API::UserLogin>> LogIn();

// Id and password for the next run. When another player had this device before, it forgets that one first.
void Keep(const API::UserLogin&);
void Keep(std::int64_t userId, const std::string& password);

// The next login makes a new account, for which this device is a new one. Only its settings stay.
void Forget();

// Tells the player, once, that the stored account could not be read.
void TellIfLost();
}  // namespace Account
