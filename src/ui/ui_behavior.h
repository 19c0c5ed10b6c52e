#pragma once
#include "app/engine.h"

// Notes the layout that an element had in its design, and a designer's corrections of it.
class UIBehavior : public Component {
 public:
  // Of the rectangle's edges from their anchors.
  struct Offset {
    FIELDS(left, right, top, bottom)
    float left = 0, right = 0, top = 0, bottom = 0;
  };

  FIELDS(_psdId, adjustOffset, adjustAncherPostion, adjustAncherMin, adjustAncherMax, adjustPivot, adjustRotation,
         baseOffset, basePosition, baseAncherMin, baseAncherMax, basePivot, baseRotation, fontMaterial, exists)
  int _psdId = 0;  // its layer in the design
  Offset adjustOffset;
  Vec2 adjustAncherPostion, adjustAncherMin, adjustAncherMax, adjustPivot;
  Vec3 adjustRotation;
  Offset baseOffset;
  Vec2 basePosition;
  Vec2 baseAncherMin{.5f, .5f}, baseAncherMax{.5f, .5f}, basePivot{.5f, .5f};
  Vec3 baseRotation;
  Shared<Material> fontMaterial;
  bool exists = false;

  int PsdId() const { return _psdId; }

  void SetPsdId(int id) { _psdId = id; }

  // Takes the layout of that rectangle, unturned.
  void SetBasePosition(const Rect& rect);

  // Clockwise, in degrees.
  void SetBaseRotation(float rotation) { baseRotation = {0, 0, -rotation}; }

  Vec2 GetBasePosition() const { return basePosition; }
};
