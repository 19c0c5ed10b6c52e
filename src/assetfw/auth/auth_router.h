#pragma once
#include "assetfw/http_connection.h"

namespace Brisklet {
// A token from an authentication service: fetched at the first start, renewed when a reply says that it has expired.
// Nothing in the game waits for it. The service is the setting `auth_url`; without one there is nothing to ask.
class AuthRouter {
 public:
  // The hooks of the authentication as the game leaves them.
  static void SetDefaults(Hooks& hooks);

  explicit AuthRouter(bool isFirstBoot);

  // A reply has refused the token: a new one is fetched, unless one is on its way.
  void Expired();

  // After a failure or a logout. False: there is nothing to try.
  bool RetryAuthentication();

  void Logout(Callback<void()> succeeded, Callback<void(std::string)> failed);

  bool IsLogon() const { return authState == AuthState::Logon; }

  bool IsBootAuthFailed() const { return authState == AuthState::BootFailed; }

  bool IsTokenRefreshFailed() const { return authState == AuthState::RefreshFailed; }

  AuthState authState = AuthState::None;

 private:
  // What differs between the first token and the next ones.
  struct Round;

  static const Round boot, refresh;

  void FirstBoot() { Begin(boot); }

  void RefreshToken() { Begin(refresh); }

  void Begin(const Round& round);

  // Asks, and again after 2, 4 and 8 seconds.
  Task Run(const Round* round);

  TaskOf<HttpReply> Ask(const Round* round);

  // Hands the token to the hook that keeps it.
  Task Accept(const Round* round, Pairs responseHeader, std::string token);

  void Fail(const Round& round, int code, std::string reason);

  int bootRetryCount = 0, tokenRefreshRetryCount = 0;
};
}  // namespace Brisklet
