#include "park/room/my_room_camera_controller.h"

#include <algorithm>

#include "app/device.h"
#include "park/room/my_room_scene_state_manager.h"
#include "park/stage/my_room_utility.h"
#include "park/stage/spine_manager.h"

REGISTER(MyRoomCameraController, Component)

// The background is 14.4 units wide and the view 12.8.
static constexpr float kPanLimit = .8f;

void MyRoomCameraController::OnUpdate() {
  Vec3 place = GetObject().LocalPosition();
  place.z = std::max(0.f, frontEdge + Get<Camera>()->size);
  if (Utility::Device::CheckDeviceAspect()) place.x = 0;  // the window may have been widened since a drag
  GetObject().SetLocalPosition(place);

  const float finger = Pointer::Position().x;
  if (finger < 0 || finger > float(Screen::Size().x)) return;
  if (!MyRoomSceneStateManager::InMovingDecoMode())
    manuMoveCamera();
  else if (!Pointer::Held())
    status_ = MyRoomCameraStatus::IDLE;
}

void MyRoomCameraController::manuMoveCamera() {
  if (Common::SpineManager::instance()->TouchState != Common::TouchState::MoveCamera ||
      !MyRoomUtility::IsMousePressed()) {
    status_ = MyRoomCameraStatus::IDLE;
    isPress = false;
    return;
  }
  Vec3 place = GetObject().LocalPosition();
  if (!std::exchange(isPress, true)) {
    currentX = place.x;
    mousePosition = Pointer::Position().x;
    return;
  }
  const float dragged = mousePosition - Pointer::Position().x;
  const float unitsPerPixel = 2 * Get<Camera>()->size / float(Screen::Size().y);
  place.x = std::clamp(currentX + dragged * unitsPerPixel, -kPanLimit, kPanLimit);
  GetObject().SetLocalPosition(place);
  if (dragged != 0) status_ = MyRoomCameraStatus::MOVE;
}
