#include "tools/bad_line.h"

#include "net/error_pop_up_manager.h"
#include "tools/finger.h"

namespace BadLine {
namespace {
const std::string kBundles = "as//main_assets/Android/1.0.0/";

// The button of the failure popup whose words begin so.
void Answer(Player& player, const std::string& words) {
  WaitForFailure(player);
  for (const std::string button : {"OkBtn", "CancelBtn"}) {
    const std::string name = "ErrorPopup(Clone)/Window/Buttons/" + button;
    if (!player.Sees(name) || !player.Text(name).starts_with(words)) continue;
    player.WaitFor("a way to tap " + name, {anyone, [&] { return player.CanTap(name); }});
    return finger::Tap(player.See(name));
  }
  throw Player::Stuck("no button of the failure says " + words);
}
}  // namespace

void Arrange(Visit& visit, const std::string& path, Mishap mishap) {
  Pairs form{{"path", path}};
  if (mishap == Mishap::Emptied)
    form.emplace_back("rc", "200");
  else if (mishap == Mishap::Refused || mishap == Mishap::FalselyRefused)
    form.emplace_back("rc", std::to_string(kRefusal));
  else
    form.emplace_back("status", "500");
  if (mishap != Mishap::Refused && mishap != Mishap::Lost) form.emplace_back("late", "1");
  visit.Post("demo/fail", form);
}

void WithholdBundle(Visit& visit, const std::string& bundle) {
  visit.Post("demo/fail", {{"path", kBundles + bundle}, {"status", "500"}, {"times", "1000"}});
}

void ReturnBundle(Visit& visit, const std::string& bundle) { visit.Post("demo/fail", {{"path", kBundles + bundle}}); }

void WaitForFailure(Player& player) {
  player.WaitFor("the failure", [] { return ErrorPopUpManager::IsOpenPopup(); });
}

void TryAgain(Player& player) { Answer(player, "リトライ"); }

void GiveUp(Player& player) {
  Answer(player, "タイトル");
  player.Wait(1);  // a title that is there already makes way for a new one
  player.WaitForScene("TitleScene");
}

std::string RowsOnServer(Visit& visit) { return visit.Post("debug/rows"); }
}  // namespace BadLine
