// Stand-ins for what the stage and the room ask of placed pieces and their editor, until these are written.
#include "battle/screens/resume_battle_ui.h"
#include "home/shell/header_controller.h"
#include "park/room/deco_decoration.h"
#include "park/room/edit_panel.h"
#include "park/room/my_hero_select.h"
#include "park/room/my_room_map_controller.h"
#include "park/room/my_room_scene_state_manager.h"
#include "park/stage/spine_manager.h"
#include "ui/pop_up_manager.h"

REGISTER(Deco::Decoration, Component)
REGISTER(Deco::DecorationManager, Component)
REGISTER(EditPanel, AppFw::PanelBase, OnMyHeloSelectBtnClicked)
REGISTER(DecorationPanel, AppFw::PanelBase)

namespace Deco {
bool Decoration::CheckGridArea(int) { return true; }

bool Decoration::CheckGridAreaUnderUnit(int triangleIndex) { return triangleIndex != gridInfo.triangleIndex; }

void Decoration::DirectMove(Vec2) {}

void Decoration::SelectedDecoration() {}

void Decoration::Cancel() {}

void DecorationManager::Create(std::int64_t) { Object::Create("Manager")->Add<DecorationManager>(); }

void DecorationManager::UpdateDecoList() {}

void DecorationManager::PutMyRoomDeco() {}

void DecorationManager::UpdateData() {}

void DecorationManager::EditTop() {
  MyRoomSceneStateManager::SetEditDecoTopFlag();
  HeaderController::HideHeader();
  HeaderController::HideFooter();
  Common::SpineManager::StopSequencer();
}

void DecorationManager::DecoSelect() {}

void DecorationManager::StartSequencer() {}

void DecorationManager::StopSequencer() {}
}  // namespace Deco

Task EditPanel::DoAwake() { co_return; }

Task EditPanel::OnBusiness() { co_return; }

void EditPanel::SetMode(EditMode) {}

void EditPanel::OnMyHeloSelectBtnClicked() {
  PopUpManager::OpenPopUp<MyHeroSelect>(PopUpManager::PopUpType::MyHeroSelect)->InitData();
}

Task DecorationPanel::DoAwake() { co_return; }

Task DecorationPanel::OnBusiness() { co_return; }

void DecorationPanel::OnClickStockRoomBtn(int) {}

void DecorationPanel::ShowResumeBattleUI() { Child("ResumeBattle")->GetOrAdd<ResumeBattleUI>()->Show(); }

void MyRoomMapController::ShowHideAllDeocrationGoFloor(bool) {}
