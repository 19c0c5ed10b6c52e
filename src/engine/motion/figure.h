#pragma once
// The cast, as jointed figures.
#include "engine/draw.h"

namespace engine {
struct FigureColour {
  FIELDS(picture, colour)
  std::string picture;
  Colour colour;
};

// A hero, guest or enemy of the cast; its Animator sits on the same object.
class Figure : public Renderer {
 public:
  FIELDS(hero, without, half, colour, replacement, colours)
  std::string hero, without;  // a line of the cast: "701", "701_A001"; slots to leave out: "prop_n"
  bool half = false;          // pictures at half size
  Colour colour;
  Shared<Material> replacement;       // drawn instead of `material` while set
  std::vector<FigureColour> colours;  // what SetColour has set

  // Has its pictures made ahead, which takes a frame; else they are made at the first draw.
  Task Prepare();

  // In the world.
  Vec3 Bone(std::string_view name) const;

  // Every slot whose present picture has that name ("shadow").
  void SetColour(std::string_view picture, Colour);

  void Draw(Painter&) override;
  ~Figure() override;

  // Its bones and pictures: motion/figure_body.h.
  struct Body;

  Body& GetBody() const;

 private:
  mutable Body* body_ = nullptr;
};

// Moved after the animator pass.
class BoneFollower : public Component {
 public:
  FIELDS(of, bone, turn)
  Ref<Figure> of;
  std::string bone;
  bool turn = false;

 protected:
  void OnCreate() override;
};
}  // namespace engine
