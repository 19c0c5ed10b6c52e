#include "tools/scout_visit.h"

#include "scout/top/gacha_btn_ui.h"
#include "scout/top/scout_banner_ui.h"
#include "ui/pop_up_manager.h"

namespace {
// Taps exactly that one of several objects with one name.
void TapObject(Player& player, Object& object) {
  const std::string name = std::exchange(object.name, "Wanted");
  player.Tap("Wanted");
  object.name = name;
}
}  // namespace

void ScoutVisit::Enter() {
  player_.Tap("Group/Scout");
  player_.WaitForScene("ScoutTopScene");
  player_.WaitFor("a scout", [] { return bool(Find<GachaBtnUI>()); });
  player_.Wait(1.2);
}

void ScoutVisit::Choose(std::uint32_t scoutId) {
  player_.WaitFor("a scout", [] { return bool(Find<GachaBtnUI>()); });
  for (Ref<ScoutBannerUI> banner : FindAll<ScoutBannerUI>()) {
    if (banner->ScoutData->ScoutID != scoutId) continue;
    Object& object = banner->GetObject();
    const bool isFarDown = object.Index() > 2;
    object.GetAbove<ScrollView>()->SetPosition({0, isFarDown ? 0.f : 1.f});
    TapObject(player_, object);
    player_.Wait(1.2);
    return;
  }
  throw Player::Stuck("no banner of scout " + std::to_string(scoutId));
}

void ScoutVisit::TapOption(int index) {
  TapObject(player_, FindAll<GachaBtnUI>().at(index)->GetObject());
  player_.Wait(.6);
}

void ScoutVisit::Confirm() {
  player_.Tap("ScoutBtn");
  player_.WaitFor("the show", {anyone, [this] { return player_.CanTap("SkipBtn"); }});
}

void ScoutVisit::WaitForCards() { player_.WaitToSee("Bg01/Logo"); }

void ScoutVisit::SkipToResult() {
  player_.Tap("SkipBtn");
  CloseReceipts();
}

void ScoutVisit::DrawFirstOffer() {
  Enter();
  TapOption(0);
  Confirm();
  SkipToResult();
  player_.Wait(1);
  player_.Tap(player_.Sees("OkOnlyBtn") ? "OkOnlyBtn" : "OkBtn");
  player_.WaitForScene("ScoutTopScene");
}

void ScoutVisit::CloseReceipts() {
  player_.Wait(.1);
  for (int second = 0; second < 30; ++second) {
    if (PopUpManager::GetOpenPopUpCount() > 0)
      player_.Tap("CloseBtn");
    else if (!player_.Sees("Panel/Screen"))
      return;
    player_.Wait(1);
  }
  throw Player::Stuck("the receipts of a draw do not end");
}
