// A material: a name and a bag of numbers, colours and textures.
#include "engine/draw/materials.h"
#include <unordered_map>

namespace engine {
Material::Material() : bag_(new Bag) {}
Material::Material(const Material& other) : Counted(other), name(other.name), bag_(new Bag(*other.bag_)) {}
Material::Material(const Shared<Material>& from) : Material() { if (from) { name = from->name; *bag_ = *from->bag_; } }
Material::~Material() { delete bag_; }

void Material::Set(std::string_view property, float value) { bag_->At(property).number = value; }
void Material::Set(std::string_view property, Colour value) { bag_->At(property).colour = value; }
void Material::Set(std::string_view property, Shared<Texture> value) { auto& entry = bag_->At(property); entry.texture = value; entry.picture = nullptr; }
void Material::Set(std::string_view property, Shared<Picture> value) { auto& entry = bag_->At(property); entry.picture = value; entry.texture = nullptr; }
float Material::Number(std::string_view property, float otherwise) const {
  auto* entry = bag_->Find(property);
  return entry && entry->number ? *entry->number : otherwise;
}
Colour Material::GetColour(std::string_view property) const {
  auto* entry = bag_->Find(property);
  return entry && entry->colour ? *entry->colour : Colour();
}
}  // namespace engine
