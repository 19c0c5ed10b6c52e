#pragma once
// What a surface is drawn with.
#include "engine/draw/picture.h"

namespace engine {
class Material : public Counted {                            // a name and a bag of numbers, colours and textures
 public:
  std::string name;
  void Set(std::string_view property, float);
  void Set(std::string_view property, Colour);
  void Set(std::string_view property, Shared<Texture>);
  void Set(std::string_view property, Shared<Picture>);      // "_MaskTex"
  float Number(std::string_view property, float otherwise = 0) const;
  Colour GetColour(std::string_view property) const;         // white when it is not set
  static Shared<Material> Find(std::string_view name);       // from the style sheet
  Material();
  Material(const Material&);
  explicit Material(const Shared<Material>& from);           // Shared<Material> own = new Material(figure->material); empty when that is none
  ~Material() override;
 private:
  friend struct MaterialReader;
  struct Bag; Bag* bag_;
};
}  // namespace engine
