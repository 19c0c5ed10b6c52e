#pragma once
#include <map>

#include "app/singleton.h"
#include "park/room/map/my_room_map_data.h"
#include "park/room/my_room_fsm.h"
#include "park/stage/my_room_utility.h"
class EditPanel;
class MyRoomEditMoveState;
class MyRoomScene;
class RoomPanel;

// Switches the room between being lived in and being edited. It also keeps a map of the room and the pieces that
// MyRoomEditMoveState has put on it; the editor that players use places its pieces without it.
class MyRoomMapController : public SingletonMonoBehavior<MyRoomMapController> {
 public:
  MEMBER_ENUM(MyRoomOperation, EDITING_DECORATION, FINISH_EDIT_DECORATION)
  FIELDS(GridGo, WallGridGo, AreaScene, AreaPanel, EditPanel)
  using Listener = Callback<void(MyRoomOperation)>;

  static constexpr int MY_AREA_MAP_ROW_SIZE = 13, MY_AREA_MAP_COL_SIZE = 50;
  static constexpr int MY_AREA_WALL_ROW_SIZE = 7, MY_AREA_WALL_COL_SIZE = 50;
  static constexpr float FLOOR_ANGLE = 142, FLOOR_WIDTH = .72f, FLOOR_HEIGHT = .4f, WALL_HEIGHT = .72f;

  // A piece on the map.
  struct PlaceDecorationInfo {
    Ref<Object> DecorationGo;
    MapIndex Pos;
    const DecorationData* Data = nullptr;
    std::int64_t UserDecorationID = 0;
  };

  MyRoomMapData MapData, WallMapData;
  Shared<Mesh> DecorationFloorMesh;  // one cell of the floor
  Shared<Material> DecorationFloorMaterial;
  Ref<Object> DecorationParentGo;
  Ref<Object> GridGo, WallGridGo;  // the map's own grids, not the stage's; may be absent
  Ref<::MyRoomFSM> MyRoomFSM;
  Ref<::MyRoomEditFSM> MyRoomEditFSM;

  // The first time ever it also opens the editor's help.
  void ChangeToEditMode();

  void ChangeToAreaMode();
  void RegisterMyRoomCallback(Listener);
  void UnRegisterMyRoomCallback(Listener);
  void SendMyRoomCallback(MyRoomOperation);

  // The footprints of the pieces that the map has stored.
  void ShowHideAllDeocrationGoFloor(bool shown);

  // That of the floor or of the wall, and the stage's with it.
  void ShowGrid(bool floor);

  void HideGrids();

  // ---- the map ----
  // Its cells are those of the stage's grids, and go on beyond them.
  static MapIndex IndexAt(Vec3 world);

  static Vec3 PlaceOf(MapIndex);

  // The form in which a place is saved.
  static int TriangleIndexOf(MapIndex, bool floor);

  void CreateMap(int rows, int columns, int wallRows, int wallColumns);

  // The block lies on the map and holds nothing.
  bool CanPlaceDecoration(MapIndex, int rows, int columns, bool floor) const;

  void WriteObjectStatus(MapIndex, int rows, int columns, bool contain, bool floor);

  // ---- its pieces ----
  // True for one that is not stored.
  bool IsNewOrPlacedDecorationGo(Ref<Object>) const;

  // For one that is not stored: MapIndex::InvalidValue, and null.
  MapIndex GetDecorationGoPosition(Ref<Object>) const;

  const PlaceDecorationInfo* GetPlaceDecorationInfo(Ref<Object>) const;

  Ref<MyRoomEditMoveState> MoveState() const;

  // Lets the finger move it.
  void EditDecorationPosition(Ref<Object>, std::int64_t owned, const DecorationData&);

  // Both tell the server.
  void AddOrMoveDecoration(Ref<Object>, std::int64_t owned, const DecorationData&, MapIndex);

  void RemoveDecoration(Ref<Object>);

 protected:
  void Init() override;
  void OnDestroy() override;

 private:
  Task DelayChangeToAreaMode();

  Ref<MyRoomScene> AreaScene;
  Ref<RoomPanel> AreaPanel;
  Ref<::EditPanel> EditPanel;
  Ref<Object> MyRoomFSMGo, MyRoomEditFSMGo;  // carry the states
  Event<void(MyRoomOperation)> myRoomCallback;
  std::map<std::uint64_t, PlaceDecorationInfo> decorationPositionDict;  // by the id of the object
};
