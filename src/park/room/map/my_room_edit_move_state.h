#pragma once
#include "park/room/my_room_fsm.h"
class DecorationData;

// A piece follows the finger over the room's map, and is stored where the edit ends. A piece is an object with a child
// "Quad", its footprint, and a child whose own child carries the box that takes the touches.
class MyRoomEditMoveState : public utility::State<MyRoomEditFSM> {
 public:
  FIELDS()

  // The piece to edit; set before the switch.
  Ref<Object> MoveGo;
  const DecorationData* Data = nullptr;
  std::int64_t UserDeocrationID = 0;

  // The one that is being edited: what moves of it, and its footprint.
  Ref<Object> UsingMoveGo, UsingFloorGo;
  const DecorationData* UsingData = nullptr;

  void Enter() override;
  void Exit() override;

 protected:
  void OnUpdate() override;

 private:
  Ref<Object> Piece() const { return UsingMoveGo->Parent(); }

  bool CanStand() const;
  void Undo();
  void OnPress();
  void FollowPointer();
  void RememberOffset();
  void Light(bool on);

  std::int64_t usingUserDecorationID = 0;
  bool isNewDeco = false;      // the map has not stored it
  bool isEdited = false;       // the present press moves it
  bool roadOrWall = true;      // true: a floor piece
  Vec2 tapDecoraitonGoOffset;  // from the piece to the finger, on the screen
};
