#pragma once
#include "app/engine.h"

// On the stage's camera: a finger on the empty stage drags the view sideways.
class MyRoomCameraController : public Component {
 public:
  MEMBER_ENUM(MyRoomCameraStatus, IDLE, MOVE)
  FIELDS(frontEdge)

  MyRoomCameraStatus Status() const { return status_; }

 protected:
  void OnUpdate() override;

 private:
  void manuMoveCamera();

  float frontEdge = -4.8f;  // the z at which the background ends: a tall screen shows more of the back instead
  MyRoomCameraStatus status_ = MyRoomCameraStatus::IDLE;
  bool isPress = false;
  float currentX = 0, mousePosition = 0;  // of the camera and of the finger when the drag began
};
