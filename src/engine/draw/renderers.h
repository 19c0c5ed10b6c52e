#pragma once
// What cameras draw outside of canvases.
#include "engine/draw/material.h"
#include "engine/draw/mesh.h"

namespace engine {
class Painter;                                               // what a renderer draws with: draw/batch.h

ENUM(SortingLayer, UIBack, Default, Effect)                  // back to front
class Renderer : public Component {                          // sprites, meshes, figures, particles
 public:
  FIELDS(sortingLayer, order, material)
  SortingLayer sortingLayer = SortingLayer::Default; int order = 0;
  Shared<Material> material;
  Material& OwnMaterial();                                   // its private copy, made at the first call, also when it had none
  virtual void Draw(Painter&) = 0;
 private:
  Shared<Material> own_;
};
class Sprite : public Renderer {                             // a picture in the world, 100 pixels a unit
 public:
  FIELDS(picture, colour)
  Shared<Picture> picture; Colour colour;
  void Draw(Painter&) override;
};
class MeshRenderer : public Renderer {
 public:
  FIELDS(mesh, picture, colour)
  Shared<Mesh> mesh; Shared<Picture> picture; Colour colour;     // the picture repeats outside uv 0 to 1
  void Draw(Painter&) override;
};
class SortingGroup : public Renderer {                       // everything below counts as one renderer with this layer and order
 public:
  FIELDS()
  void Draw(Painter&) override;
};
}  // namespace engine
