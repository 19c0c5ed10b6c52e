#include "scenario/tutorial/tutorial_places.h"

#include "battle/screens/hud/battle_ui_panel.h"
#include "battle/screens/hud/battle_unit_info.h"
#include "battle/screens/results/battle_rank_up_ui.h"
#include "battle/screens/results/battle_win_ui.h"
#include "battle/sim/battle_manager.h"
#include "battle/stage/list/stage_select_panel.h"
#include "battle/stage/prepare_battle_scene.h"
#include "decks/deck_select_panel.h"
#include "park/area/attractions/attraction_menu.h"
#include "park/area/common_area_scene.h"
#include "park/area/popups/boost_pop_up.h"
#include "park/area/popups/boost_result_popup.h"
#include "park/area/requests/request_pop_up.h"
#include "park/area/requests/request_result_pop_up.h"
#include "rewards/results/receives_result_list_popups.h"
#include "scenario/mini_tutorial.h"

namespace TutorialPlaces {
namespace {
constexpr int kStageCell = 3;

Ref<Object> InArea(const std::string& path) { return GuestTouch()->Parent()->Child("Attraction/Team2(Clone)/" + path); }

Ref<Object> FirstButtonIn(Ref<Object> object) { return object->GetBelow<Button>()->GetObject(); }

Ref<PrepareBattleScene> BattleTab() { return AppFw::SceneBase::Current<PrepareBattleScene>(); }
}  // namespace

Ref<Object> Guest() { return FindObject("WorkCharactor"); }

Ref<Object> GuestTouch() { return CommonAreaScene::Shown()->GuestTouchObject; }

Ref<Object> MainAttraction() { return InArea("Main/MainAttraction/Cmn_SampleMainAttractionL"); }

Ref<Object> FirstStall() { return InArea("Main/TimeAttractionA/Cmn_SampleTimeAttractionAL"); }

Ref<Object> SecondStall() { return InArea("Main/TimeAttractionB/Cmn_SampleTimeAttractionBL"); }

Ref<Object> BoostTimer() { return InArea("Accessories/MainAttraction/BoostTime"); }

Ref<Object> MenuBoostBtn() { return CommonAreaScene::Shown()->menu->MainAttraction->boostButton->GetObject(); }

Ref<Object> RequestCloseBtn() { return Find<Common::RequestPopUp>()->Child("CloseBtn"); }

Ref<Object> ReportBtn() { return FirstButtonIn(Find<Common::RequestPopUp>()->Child("ReportBtn")); }

Ref<Object> ReportCloseBtn() { return Find<Common::RequestResultPopUp>()->Child("CloseBtn"); }

Ref<Object> StockCloseBtn() { return Find<ReceivesResultMultipleEventPopup>()->Child("CloseBtn"); }

Ref<Object> BoostBtn() { return Find<Common::BoostPopUp>()->boostButton->GetObject(); }

Ref<Object> BoostResultCloseBtn() { return Find<Common::BoostResultPopup>()->Child("CloseBtn02"); }

Ref<ScrollView> StageList() { return BattleTab()->StageSelectPanel->GetObject().GetBelow<ScrollView>(); }

Ref<Object> StageCell() { return StageList()->content->GetObject().Child(kStageCell); }

Ref<Object> StageBtn() { return FirstButtonIn(StageCell()); }

Ref<DeckSelectPanel> DeckChoice() { return BattleTab()->DeckSelectPanel; }

Ref<Object> StartBtn() { return DeckChoice()->HeroShowGo->Child(1)->Child("Group/ShowBattlePreparationBtn"); }

Ref<BattleUIPanel> Hud() { return Find<BattleUIPanel>(WithHidden); }

Ref<Object> HeroCell() {
  return Hud()->cellOf(BattleManager::instance()->WaveBattle->HeroBattleUnitList.at(0))->GetObject();
}

Ref<Object> SkillBtn() { return FirstButtonIn(HeroCell()); }

Ref<Object> SortieBtn() {
  return Hud()->ResultUIPanel->BattleWinUI->Get<BattleRankUpUI>()->ShowBattlePrepareBtn->GetObject();
}

Ref<Object> SpecialAttackBtn() { return Hud()->SpecialAttackLightOnGo.front(); }

Ref<Object> FerrisWheel() { return Find<MiniTutorialFerrisWheel>()->GetObject().Parent(); }
}  // namespace TutorialPlaces
