#pragma once
// Where the things are that the guide points at: all that the tutorial knows of other screens' markup.
// Each call returns none, or throws as a reference that is none does, when its screen is not there.
#include "app/engine.h"

class BattleUIPanel;
class DeckSelectPanel;

namespace TutorialPlaces {
// ---- the first area ----
Ref<Object> Guest();  // the figure
Ref<Object> GuestTouch();

// Their pictures. The parent of each stands at its foot, and moves when it is pressed.
Ref<Object> MainAttraction();
Ref<Object> FirstStall();
Ref<Object> SecondStall();

Ref<Object> BoostTimer();
Ref<Object> MenuBoostBtn();

// ---- its popups ----
Ref<Object> RequestCloseBtn();
Ref<Object> ReportBtn();
Ref<Object> ReportCloseBtn();
Ref<Object> StockCloseBtn();
Ref<Object> BoostBtn();
Ref<Object> BoostResultCloseBtn();

// ---- before a battle ----
Ref<ScrollView> StageList();
Ref<Object> StageCell();  // of the tutorial's show
Ref<Object> StageBtn();
Ref<DeckSelectPanel> DeckChoice();
Ref<Object> StartBtn();

// ---- in it ----
Ref<BattleUIPanel> Hud();
Ref<Object> HeroCell();  // of the first hero
Ref<Object> SkillBtn();
Ref<Object> SortieBtn();
Ref<Object> SpecialAttackBtn();

// ---- the map ----
Ref<Object> FerrisWheel();
}  // namespace TutorialPlaces
