#pragma once
// What cameras draw outside of canvases.
#include "engine/draw/material.h"
#include "engine/draw/mesh.h"

namespace engine {
// What a renderer draws with: draw/batch.h.
class Painter;

// Back to front.
ENUM(SortingLayer, UIBack, Default, Effect)

// Sprites, meshes, figures, particles.
class Renderer : public Component {
 public:
  FIELDS(sortingLayer, order, material)
  SortingLayer sortingLayer = SortingLayer::Default;
  int order = 0;
  Shared<Material> material;

  // Its private copy, made at the first call, also when it had none.
  Material& OwnMaterial();

  virtual void Draw(Painter&) = 0;

 private:
  Shared<Material> own_;
};

// A picture in the world, 100 pixels a unit.
class Sprite : public Renderer {
 public:
  FIELDS(picture, colour)
  Shared<Picture> picture;
  Colour colour;
  void Draw(Painter&) override;
};

// Triangles in the world, with a picture that repeats.
class MeshRenderer : public Renderer {
 public:
  FIELDS(mesh, picture, colour)

  // The picture repeats outside uv 0 to 1.
  Shared<Mesh> mesh;
  Shared<Picture> picture;
  Colour colour;

  void Draw(Painter&) override;
};

// Everything below counts as one renderer with this layer and order.
class SortingGroup : public Renderer {
 public:
  FIELDS()
  void Draw(Painter&) override;
};
}  // namespace engine
