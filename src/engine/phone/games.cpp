#include <algorithm>

#include "engine/data.h"
#include "engine/phone.h"
#include "engine/phone/later.h"

// The game service's stand-in. Its account belongs to the phone: a public id, a secret proof of it, and achievements.
namespace engine {
struct GameAccount {
  FIELDS(id, proof, achievements)
  std::string id, proof;
  std::vector<Achievement> achievements;
};
REGISTER(GameAccount, void)
REGISTER(Achievement, void)

namespace Games {
namespace {
Lasting<bool> signedIn;

std::string File() { return PhoneFile("games.json"); }

GameAccount Account() { return Json::Read<GameAccount>(ReadFile(File()).value_or("")).value_or(GameAccount{}); }
}  // namespace

void SignIn(Callback<void(bool)> done) {
  bool ok = Config::Text("sign_in", "yes") == "yes";
  if (ok && Account().id.empty()) {
    GameAccount fresh;
    fresh.id = "g" + NewId().substr(0, 16);
    fresh.proof = NewId();
    ok = WriteFile(File(), Json::Write(fresh), FileAccess::Private);
  }
  Later({anyone, [ok, done] {
    *signedIn = ok;
    done(ok);
  }});
}

bool SignedIn() { return *signedIn; }

std::string PlayerId() { return SignedIn() ? Account().id : ""; }

std::string Proof() { return SignedIn() ? Account().proof : ""; }

void LoadAchievements(Callback<void(const std::vector<Achievement>&)> done) {
  Later({anyone, [done] { done(SignedIn() ? Account().achievements : std::vector<Achievement>()); }});
}

void Report(std::string id, int percent, Callback<void(bool)> done) {
  bool ok = SignedIn();
  if (ok) {
    GameAccount account = Account();
    auto known =
        std::find_if(account.achievements.begin(), account.achievements.end(), [&](auto& a) { return a.id == id; });
    if (known == account.achievements.end()) known = account.achievements.insert(known, Achievement{id, id, 0});
    known->percent = std::max(known->percent, percent);
    ok = WriteFile(File(), Json::Write(account), FileAccess::Private);
  }
  Later({anyone, [ok, done] { done(ok); }});
}

void ShowAchievements() {
  const auto all = Account().achievements;
  Phone::Toast("実績 " +
               std::to_string(std::count_if(all.begin(), all.end(), [](auto& a) { return a.percent >= 100; })) + "個");
}
}  // namespace Games
}  // namespace engine
