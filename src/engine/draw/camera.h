#pragma once
// What is seen of the world, and from where.
#include "engine/draw/texture.h"

namespace engine {
// Draws its canvases, and the renderers on its layers, to the screen or into a target.
class Camera : public Component {
 public:
  FIELDS(perspective, size, fieldOfView, depth, layers, background, clear, target, blur, veil)

  bool perspective = false;
  float size = 3.6f;  // half the height in world units
  float fieldOfView = 60;

  float depth = 0;
  LayerMask layers;
  Colour background{0, 0, 0};
  bool clear = false;
  Shared<Target> target;  // none: the screen
  float blur = 0, veil = .3f;

  // The first enabled one whose object has the tag "MainCamera", else "UI_MainCamera".
  static Ref<Camera> Main();

  // z: distance from the camera.
  Vec3 ToScreen(Vec3 world) const;

  // z as above.
  Vec3 ToWorld(Vec3 screen) const;

  // x and z of the world where the pointer meets y = 0.
  Vec2 ToFloor(Vec2 screen) const;

  Vec2 PixelSize() const;
  float Aspect() const;
};
}  // namespace engine
