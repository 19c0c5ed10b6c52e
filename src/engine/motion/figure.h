#pragma once
// The cast, as jointed figures.
#include "engine/draw.h"

namespace engine {
struct FigureColour { FIELDS(picture, colour) std::string picture; Colour colour; };
class Figure : public Renderer {                             // a hero, guest or enemy of the cast; its Animator sits on the same object
 public:
  FIELDS(hero, without, half, colour, replacement, colours)
  std::string hero, without;                                 // a line of the cast: "701", "701_A001"; slots to leave out: "prop_n"
  bool half = false;                                         // pictures at half size
  Colour colour;
  Shared<Material> replacement;                              // drawn instead of `material` while set
  std::vector<FigureColour> colours;                         // what SetColour has set
  Task Prepare();                                            // make its pictures ahead, a few a frame; else at the first draw
  Vec3 Bone(std::string_view name) const;                    // in the world
  void SetColour(std::string_view picture, Colour);          // every slot whose present picture has that name ("shadow")
  void Draw(Painter&) override;
  ~Figure() override;
  struct Body;                                               // its bones and pictures: motion/figure_body.h
  Body& GetBody() const;
 private:
  mutable Body* body_ = nullptr;
};
class BoneFollower : public Component {                      // moved after the animator pass
 public:
  FIELDS(of, bone, turn)
  Ref<Figure> of; std::string bone; bool turn = false;
 protected:
  void OnCreate() override;
};
}  // namespace engine
