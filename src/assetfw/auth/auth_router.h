#pragma once
#include "assetfw/facade.h"

namespace Brisklet {
// A token from an authentication service: fetched at the first start, renewed when a reply says that it has expired.
// Nothing in the game waits for it. The service is the setting `auth_url`; without one there is nothing to ask.
class AuthRouter {
 public:
  // The hooks of the authentication as the game leaves them.
  static void SetDefaults(Hooks& hooks);

  explicit AuthRouter(bool isFirstBoot);
  void Expired();
  bool RetryAuthentication();
  void Logout(Callback<void()> succeeded, Callback<void(std::string)> failed);
  AuthState authState = AuthState::None;

 private:
  // What differs between the first token and the next ones.
  struct Round;

  static const Round boot, refresh;
  Task Run(const Round* round);
  int bootRetryCount = 0, tokenRefreshRetryCount = 0;
};
}  // namespace Brisklet
