#pragma once
// What a surface is drawn with.
#include "engine/draw/picture.h"

namespace engine {
// A name and a bag of numbers, colours and textures.
class Material : public Counted {
 public:
  std::string name;
  void Set(std::string_view property, float);
  void Set(std::string_view property, Colour);
  void Set(std::string_view property, Shared<Texture>);

  // "_MaskTex".
  void Set(std::string_view property, Shared<Picture>);

  float Number(std::string_view property, float otherwise = 0) const;

  // White when it is not set.
  Colour GetColour(std::string_view property) const;

  // From the style sheet.
  static Shared<Material> Find(std::string_view name);

  Material();
  Material(const Material&);

  // Shared<Material> own = new Material(figure->material); empty when that is none.
  explicit Material(const Shared<Material>& from);

  ~Material() override;

 private:
  friend struct MaterialReader;
  struct Bag;
  Bag* bag_;
};
}  // namespace engine
