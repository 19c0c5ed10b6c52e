#include "park/room/editor/edit_panel.h"

#include <fmt/format.h>

#include "app/task_manager.h"
#include "home/shell/header_controller.h"
#include "net/api_manager.h"
#include "park/room/deco_decoration_manager.h"
#include "park/room/editor/decoration_popups.h"
#include "park/room/map/my_room_edit_move_state.h"
#include "park/room/map/ware_house_ui.h"
#include "park/room/my_hero_select.h"
#include "park/room/my_room_map_controller.h"
#include "park/room/my_room_scene.h"
#include "park/room/my_room_scene_state_manager.h"
#include "scenario/mini_tutorial.h"
#include "ui/pop_up_manager.h"

REGISTER(EditPanel, AppFw::PanelBase, OnAllStockBtnClicked, OnBuyAndPutBtnClicked, OnMyHeloSelectBtnClicked,
         OnChangeToMyRoomBtnClicked, OnDecorationInfoBtnClicked, OnBackToWareHouseBtnClicked)

using EditFlags = MyRoomSceneStateManager;
using PopUpType = PopUpManager::PopUpType;

namespace {
// None unless it holds a piece.
Ref<MyRoomEditMoveState> BusyMoveState() {
  if (!EditFlags::InEditDecoMode()) return {};
  Ref<MyRoomEditMoveState> state = MyRoomMapController::instance()->MoveState();
  return state->UsingData && state->UsingMoveGo ? state : Ref<MyRoomEditMoveState>();
}
}  // namespace

Task EditPanel::DoAwake() { co_return; }

Task EditPanel::OnBusiness() {
  ShowStep();
  co_return;
}

void EditPanel::DoStart() {
  infoBtn->clicked.Set(
      [] { HeaderController::instance()->OnInfoBtn(int(MiniTutorial::MiniTutorialType::MyRoomEdit)); });
}

void EditPanel::ShowStep(bool buys) {
  SetMode(EditFlags::InMoveDecoMode()   ? (buys ? EditMode::PURCHASE : EditMode::INSTALLATION)
          : EditFlags::InEditDecoMode() ? EditMode::DECOSELECT
                                        : EditMode::TOP);
}

EditPanel::EditMode EditPanel::Mode() {
  Ref<Object> views = GetObject().Child(1);
  for (EditMode mode : AllOf<EditMode>())
    if (mode != EditMode::MAX && views->Child(int(mode))->Active()) return mode;
  return EditMode::MAX;
}

void EditPanel::SetMode(EditMode mode) {
  Log::Debug(fmt::format("##### EditPanel SetMode() {} -------> {}", ToText(Mode()), ToText(mode)));
  Ref<Object> views = GetObject().Child(1);
  for (int view = 0; view < int(EditMode::MAX); ++view) views->Child(view)->SetActive(view == int(mode));
}

void EditPanel::SetInfoTarget(Ref<Deco::DecorationData> record) {
  Get<Text>("Right/DecoSelect/Chosen/Text")->text = Deco::DecorationData::NameOf(*record->decotation, "");
  Get<Button>("Right/DecoSelect/Group/InfoBtn")->clicked.Set({record, [record] { DecorationInfoUI::Open(record); }});
}

void EditPanel::OnAllStockBtnClicked() {
  PopUpManager::OpenPopUp(PopUpType::AllStock, {}, {this, &EditPanel::AllStock});
}

void EditPanel::AllStock() {
  if (!APIManager::IsRequesting()) TaskManager::StartCoroutine(Deco::DecorationManager::BackInStockAll());
}

void EditPanel::OnBuyAndPutBtnClicked() { Deco::DecorationManager::Installation(); }

void EditPanel::OnMyHeloSelectBtnClicked() {
  myHeroSelect = PopUpManager::OpenPopUp<MyHeroSelect>(PopUpType::MyHeroSelect, {this, &EditPanel::CancelMyHeloSelect});
  myHeroSelect->InitData();
}

void EditPanel::CancelMyHeloSelect() {
  Log::Debug("CancelMyHeloSelect()");
  if (myRoomScene) myRoomScene->StartTask(myRoomScene->ReloadHeroes());
}

void EditPanel::OnChangeToMyRoomBtnClicked() { MyRoomMapController::instance()->ChangeToAreaMode(); }

void EditPanel::OnDecorationInfoBtnClicked() {
  Ref<MyRoomEditMoveState> state = BusyMoveState();
  if (state && WareHousePanel) WareHousePanel->ShowDecorationInfo(*state->UsingData, false);
}

void EditPanel::OnBackToWareHouseBtnClicked() {
  if (Ref<MyRoomEditMoveState> state = BusyMoveState())
    MyRoomMapController::instance()->RemoveDecoration(state->UsingMoveGo->Parent());
}
