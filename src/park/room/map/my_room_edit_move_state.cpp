#include "park/room/map/my_room_edit_move_state.h"

#include <algorithm>

#include "park/room/deco_decoration_manager.h"
#include "park/room/decoration_manager.h"
#include "park/room/my_room_map_controller.h"
#include "park/room/my_room_scene_state_manager.h"
#include "park/stage/spine_manager.h"

REGISTER(MyRoomEditMoveState, utility::StateBase)

using Common::SpineManager;

namespace {
constexpr int kOverEverything = 1000000;

Ref<MyRoomMapController> Map() { return MyRoomMapController::instance(); }

// The pieces below the pointer, top first.
std::vector<Ref<Object>> PressedPieces() {
  return MyRoomUtility::GetSelectedObjects(Layer::Decoration, [](Ref<Object> box) { return box->Parent(); });
}
}  // namespace

void MyRoomEditMoveState::Enter() {
  if (!MoveGo || !Data) return;
  Deco::DecorationManager::DecoSelect();
  MyRoomSceneStateManager::SetEditDecoFlag();
  UsingMoveGo = MoveGo->GetBelow<FloorBox>()->GetObject().Parent();
  UsingFloorGo = MoveGo->Child("Quad");
  UsingData = Data;
  usingUserDecorationID = UserDeocrationID;
  isEdited = false;
  isNewDeco = Map()->IsNewOrPlacedDecorationGo(MoveGo);
  roadOrWall = Data->CanPlaceFloor;

  UsingFloorGo->GetBelow<Renderer>(WithHidden)->order = 0;
  MyRoomUtility::SetDecorationFloorColor(UsingFloorGo, CanStand());
  tapDecoraitonGoOffset = {};
  if (!isNewDeco) RememberOffset();
  for (auto& renderer : UsingMoveGo->AllBelow<Renderer>(WithHidden)) renderer->order = kOverEverything;
  Map()->ShowGrid(roadOrWall);
  Light(true);
  Map()->SendMyRoomCallback(MyRoomMapController::MyRoomOperation::EDITING_DECORATION);
}

void MyRoomEditMoveState::Exit() {
  isEdited = false;
  Map()->HideGrids();
  MyRoomSceneStateManager::UnsetEditDecoFlag();
  Deco::DecorationManager::EditTop();
  if (!UsingMoveGo) return;
  MyRoomUtility::SetDecorationFloorColor(UsingFloorGo, true);
  Light(false);
  if (CanStand()) {
    UsingMoveGo->SetPosition(UsingFloorGo->Position());
    Map()->AddOrMoveDecoration(Piece(), usingUserDecorationID, *UsingData,
                               MyRoomMapController::IndexAt(UsingFloorGo->Position()));
  } else {
    Undo();
  }
  UsingMoveGo = {};
}

void MyRoomEditMoveState::OnUpdate() {
  if (!UsingMoveGo) {
    machine->SwitchState(MyRoomEditStateEnum::IDLE);
  } else if (MyRoomUtility::IsMousePressed()) {
    OnPress();
  } else {
    isEdited = false;
    if (!CanStand()) Undo();
  }
}

void MyRoomEditMoveState::OnPress() {
  const std::vector<Ref<Object>> pressed = PressedPieces();
  if (isEdited) return FollowPointer();
  if (pressed.empty()) return machine->SwitchState(MyRoomEditStateEnum::IDLE);

  RememberOffset();
  Ref<Object> target = std::ranges::min(pressed, {}, [](Ref<Object> piece) { return piece->Position().z; });
  if (isNewDeco && std::ranges::count(pressed, UsingMoveGo)) target = UsingMoveGo;
  if (target == UsingMoveGo)
    FollowPointer();
  else if (const auto* stored = Map()->GetPlaceDecorationInfo(target->Parent()))
    Map()->EditDecorationPosition(stored->DecorationGo, stored->UserDecorationID, *stored->Data);
  isEdited = true;
}

void MyRoomEditMoveState::RememberOffset() {
  tapDecoraitonGoOffset =
      Pointer::Position() - Vec2(SpineManager::instance()->Camera->ToScreen(UsingMoveGo->Position()));
}

void MyRoomEditMoveState::FollowPointer() {
  const Common::GridInfo cell = SpineManager::GetGridPosision(Pointer::Position() - tapDecoraitonGoOffset, {}, {});
  if (!cell.onGrid) return;
  UsingFloorGo->SetPosition(cell.posi);
  UsingMoveGo->SetPosition(cell.posi);
  MyRoomUtility::SetDecorationFloorColor(UsingFloorGo, CanStand());
}

// The map is wider than the stage's grids, whose cells are what is saved: the piece must fit both.
bool MyRoomEditMoveState::CanStand() const {
  const MapIndex index = MyRoomMapController::IndexAt(UsingFloorGo->Position());
  const int rows = UsingData->DecorationHeight, columns = UsingData->DecorationWidth;
  Ref<GridCreater> grid = SpineManager::GetGridCreater(roadOrWall);
  return (index.Row < MyRoomMapController::MY_AREA_MAP_ROW_SIZE) == roadOrWall &&
         Map()->CanPlaceDecoration(index, rows, columns, roadOrWall) && index.Column < grid->grid_x &&
         grid->Holds(MyRoomMapController::TriangleIndexOf(index, roadOrWall), columns, rows);
}

void MyRoomEditMoveState::Undo() {
  if (isNewDeco) return DestroyNow(Piece());
  const Vec3 stored = MyRoomMapController::PlaceOf(Map()->GetDecorationGoPosition(Piece()));
  UsingMoveGo->SetPosition(stored);
  UsingFloorGo->SetPosition(stored);
  MyRoomUtility::SetDecorationFloorColor(UsingFloorGo, true);
}

void MyRoomEditMoveState::Light(bool on) {
  UsingMoveGo->GetBelow<Renderer>(WithHidden)->OwnMaterial().Set("_EnableAddColor", on ? 1.f : 0.f);
}
