#include "park/room/my_room_map_controller.h"

#include "app/task_manager.h"
#include "net/api_manager.h"
#include "park/room/deco_decoration_manager.h"
#include "park/room/decoration_manager.h"
#include "park/room/editor/edit_panel.h"
#include "park/room/map/my_room_edit_move_state.h"
#include "park/room/my_room_scene.h"
#include "park/room/my_room_scene_state_manager.h"
#include "park/room/room_panel.h"
#include "park/stage/isometric_depth_sorting.h"
#include "park/stage/my_room_utility.h"
#include "park/stage/spine_manager.h"
#include "scenario/mini_tutorial.h"
#include "ui/touch_effect.h"

REGISTER(MyRoomMapController, Component)

using Common::SpineManager;
using PieceState = Deco::DecorationData::EnumState;

void MyRoomMapController::Init() {
  CreateMap(MY_AREA_MAP_ROW_SIZE, MY_AREA_MAP_COL_SIZE, MY_AREA_WALL_ROW_SIZE, MY_AREA_WALL_COL_SIZE);
  DecorationFloorMesh = SpineManager::instance()->quad->Get<MeshRenderer>()->mesh;
  DecorationFloorMaterial = new Material;
  DecorationParentGo = Object::Create("DecorationParentGo");
  MyRoomFSMGo = Object::Create("MyRoomGo");
  MyRoomFSM = new ::MyRoomFSM;
  MyRoomFSM->Initialize(MyRoomFSMGo);
  MyRoomEditFSMGo = Object::Create("MyRoomEditFSM");
  MyRoomEditFSM = new ::MyRoomEditFSM;
  MyRoomEditFSM->Initialize(MyRoomEditFSMGo);
  StartTask(DelayChangeToAreaMode());
}

void MyRoomMapController::OnDestroy() {
  TouchEffect::SetSwitchActivation(true);
  Destroy(MyRoomFSM);
  Destroy(MyRoomEditFSM);
}

Task MyRoomMapController::DelayChangeToAreaMode() {
  co_await Seconds(1);
  // A quick player is in the editor already.
  if (!MyRoomSceneStateManager::InEditDecoTopMode()) ChangeToAreaMode();
}

void MyRoomMapController::ChangeToEditMode() {
  MyRoomEditFSMGo->SetActive(true);
  AreaScene->ShowPanel(EditPanel);
  MyRoomFSM->SwitchState(MyRoomStateEnum::EDIT);
  Deco::DecorationManager::UpdateDecoList();
  MiniTutorial::OpenOnce("MyRoomEdit", MiniTutorial::MiniTutorialType::MyRoomEdit);
}

void MyRoomMapController::ChangeToAreaMode() {
  MyRoomEditFSMGo->SetActive(false);
  if (AreaScene) AreaScene->ShowPanel(AreaPanel);
  MyRoomFSM->SwitchState(MyRoomStateEnum::AREA);
}

void MyRoomMapController::RegisterMyRoomCallback(Listener listener) { myRoomCallback.Add(listener); }

void MyRoomMapController::UnRegisterMyRoomCallback(Listener listener) { myRoomCallback.Remove(listener); }

void MyRoomMapController::SendMyRoomCallback(MyRoomOperation operation) { myRoomCallback(operation); }

void MyRoomMapController::ShowGrid(bool floor) {
  if (GridGo) GridGo->SetActive(floor);
  if (WallGridGo) WallGridGo->SetActive(!floor);
  SpineManager::SwitchFloorGrid(floor);
  SpineManager::SwitchWallGrid(!floor);
}

void MyRoomMapController::HideGrids() {
  for (auto& grid : {GridGo, WallGridGo})
    if (grid) grid->SetActive(false);
  MyRoomUtility::HideGrids();
}

// ---- the map --------------------------------------------------------------------------------------------------------
// Where the room's own coordinates begin on the stage: the first cell of the floor or of the wall is that of its grid.
static Vec3 MapOrigin(bool floor) {
  const int row = floor ? 0 : MyRoomMapController::MY_AREA_MAP_ROW_SIZE;
  return SpineManager::GetGridInfo(0, floor).posi - MyRoomUtility::TransformGridTo3D(row, 0, 0);
}

MapIndex MyRoomMapController::IndexAt(Vec3 world) {
  const MapIndex onFloor = MyRoomUtility::Transform3DToGrid(world - MapOrigin(true));
  return onFloor.Row < MY_AREA_MAP_ROW_SIZE ? onFloor : MyRoomUtility::Transform3DToGrid(world - MapOrigin(false));
}

Vec3 MyRoomMapController::PlaceOf(MapIndex index) {
  return MapOrigin(index.Row < MY_AREA_MAP_ROW_SIZE) +
         MyRoomUtility::TransformGridTo3D(index.Row, index.Column, index.Height);
}

int MyRoomMapController::TriangleIndexOf(MapIndex index, bool floor) {
  const int row = floor ? index.Row : index.Height;
  return (row * SpineManager::GetGridCreater(floor)->grid_x + index.Column) * GridCreater::kEntriesPerCell;
}

void MyRoomMapController::CreateMap(int rows, int columns, int wallRows, int wallColumns) {
  MapData = {rows, columns};
  WallMapData = {wallRows, wallColumns};
}

bool MyRoomMapController::CanPlaceDecoration(MapIndex index, int rows, int columns, bool floor) const {
  return !(floor ? MapData : WallMapData)
              .IsContainObject(floor ? index.Row : index.Height, index.Column, rows, columns);
}

void MyRoomMapController::WriteObjectStatus(MapIndex index, int rows, int columns, bool contain, bool floor) {
  (floor ? MapData : WallMapData)
      .WriteObjectStatus(floor ? index.Row : index.Height, index.Column, rows, columns, contain);
}

// ---- its pieces -----------------------------------------------------------------------------------------------------
const MyRoomMapController::PlaceDecorationInfo* MyRoomMapController::GetPlaceDecorationInfo(Ref<Object> piece) const {
  const auto found = piece ? decorationPositionDict.find(piece->Id()) : decorationPositionDict.end();
  return found != decorationPositionDict.end() ? &found->second : nullptr;
}

bool MyRoomMapController::IsNewOrPlacedDecorationGo(Ref<Object> piece) const { return !GetPlaceDecorationInfo(piece); }

MapIndex MyRoomMapController::GetDecorationGoPosition(Ref<Object> piece) const {
  const PlaceDecorationInfo* stored = GetPlaceDecorationInfo(piece);
  return stored ? stored->Pos : MapIndex::InvalidValue;
}

void MyRoomMapController::ShowHideAllDeocrationGoFloor(bool shown) {
  for (auto& [id, stored] : decorationPositionDict)
    if (stored.DecorationGo) stored.DecorationGo->Child("Quad")->SetActive(shown);
}

Ref<MyRoomEditMoveState> MyRoomMapController::MoveState() const { return MyRoomEditFSMGo->Get<MyRoomEditMoveState>(); }

void MyRoomMapController::EditDecorationPosition(Ref<Object> piece, std::int64_t owned, const DecorationData& data) {
  Ref<MyRoomEditMoveState> state = MoveState();
  state->MoveGo = piece;
  state->Data = &data;
  state->UserDeocrationID = owned;
  MyRoomEditFSM->SwitchState(MyRoomEditStateEnum::MOVE);
}

void MyRoomMapController::AddOrMoveDecoration(Ref<Object> piece, std::int64_t owned, const DecorationData& data,
                                              MapIndex index) {
  Ref<utility::IsometricDepthSorting> sorting = utility::IsometricDepthSorting::instance();
  if (IsNewOrPlacedDecorationGo(piece))
    sorting->Add(index.Row, index.Column, data.DecorationHeight, data.DecorationWidth, piece,
                 utility::IsometricSortingtRenderer::SPRITE);
  else
    sorting->UpdatePosition(index.Row, index.Column, piece);
  decorationPositionDict[piece->Id()] = {piece, index, &data, owned};
  TaskManager::StartCoroutine(APIManager::Get("decoration/update", {}, {},
                                              {{"id", owned},
                                               {"status", int(PieceState::PUTON)},
                                               {"x_coordinate", TriangleIndexOf(index, data.CanPlaceFloor)},
                                               {"y_coordinate", 0}}));
}

void MyRoomMapController::RemoveDecoration(Ref<Object> piece) {
  const PlaceDecorationInfo* stored = GetPlaceDecorationInfo(piece);
  if (!stored) return;
  const std::int64_t owned = stored->UserDecorationID;
  decorationPositionDict.erase(piece->Id());
  utility::IsometricDepthSorting::instance()->Remove(piece);
  DestroyNow(piece);
  TaskManager::StartCoroutine(
      APIManager::Get("decoration/update", {}, {}, {{"id", owned}, {"status", int(PieceState::STOCK)}}));
}
