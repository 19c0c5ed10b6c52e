#pragma once
// An early area, "Stage01": one drawing whose layers were exported as pictures, and what builds objects of them.
// A layer's picture is `objData` + "/" + its file name without the ending, which is also the name of its object.
#include <span>

#include "scenario/stage/adv_actor.h"

namespace AreaLayers {
using Layers = std::span<const Common::psd2png>;

// 0 the background, 1 the foreground, 2 the parts that stand on it.
Layers GetAreaLayer(int index);
}  // namespace AreaLayers

namespace Common::Psd2Png {
// Flat images for a canvas; the first layer lies on top.
Ref<Object> Create(AreaLayers::Layers layers, const std::string& objName, const std::string& objData);
}  // namespace Common::Psd2Png

namespace Psd2PngArea {
// Sprites as deep as their names say ("Back_<depth>_01"), enlarged so that the main camera sees them at their own size.
Ref<Object> CreateBack3DSprite(AreaLayers::Layers layers, const std::string& objName, const std::string& objData,
                               float scal, const std::string& layer);

// Images that can be dragged over cells, as many rows deep as their names say ("Parts_01_2x<rows>"); all at the origin.
Ref<Object> Create2DSpriteParts(AreaLayers::Layers layers, const std::string& objName, const std::string& objData);
}  // namespace Psd2PngArea

// Builds the background below its own object.
class CreateAreaBack : public Component {
 public:
  FIELDS()

 protected:
  void OnCreate() override;
};

// Builds the foreground and the parts below its own object.
class CreateAreaFront : public Component {
 public:
  FIELDS()

 protected:
  void OnCreate() override;
};
