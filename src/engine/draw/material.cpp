// A material: a name and a bag of numbers, colours and textures, some of which the painter looks for.
#include <algorithm>
#include <optional>
#include "engine/draw/look.h"

namespace engine {
struct Material::Bag {
  struct Entry {
    std::string property;
    std::optional<float> number;
    std::optional<Colour> colour;
    Shared<Texture> texture;
    Shared<Picture> picture;
  };

  std::vector<Entry> entries;  // a handful: looked through in order

  const Entry* Find(std::string_view property) const {
    for (auto& entry : entries)
      if (entry.property == property) return &entry;
    return nullptr;
  }

  Entry& At(std::string_view property) {
    for (auto& entry : entries)
      if (entry.property == property) return entry;
    return entries.emplace_back(Entry{std::string(property), {}, {}, {}, {}});
  }

  Look On(Colour colour, bool text) const {
    Look look{colour};
    auto number = [this](std::string_view name, float otherwise = 0) {
      auto* entry = Find(name);
      return entry && entry->number ? *entry->number : otherwise;
    };
    auto colourOf = [this](std::string_view name) {
      auto* entry = Find(name);
      return entry && entry->colour ? &*entry->colour : nullptr;
    };
    const bool grey = !text && number("_Bypass") > 0;
    look.grey = grey ? 1 : 0;
    if (auto* own = colourOf("_Color")) {
      // Where there is a grey-out, this colour is the veil over it and does nothing while it is off.
      // The darkest veil is that of dusk: what lies below it can still be made out.
      const Colour veil(std::max(own->r, .46f), std::max(own->g, .4f), std::max(own->b, .62f));
      if (!Find("_Bypass"))
        look.colour = look.colour * *own;
      else if (grey)
        look.colour = look.colour * Lerp(Colour(), veil, own->a);
    }
    if (auto* own = colourOf("_SpineColor")) look.colour = look.colour * *own;
    if (const float dark = std::clamp(number("_Amount"), 0.f, 1.f))
      look.colour = look.colour * Lerp(Colour(), Colour(.56f, .48f, .88f), dark);
    if (auto* entry = Find("_ColorWeight"); entry && entry->number)
      look.colour =
          look.colour * Lerp(Colour(1, .3f, .3f), Colour(.35f, 1, .45f), std::clamp(*entry->number, 0.f, 1.f));
    look.sepia = std::clamp(number("_Blend"), 0.f, 1.f);
    look.light = number("_EnableAddColor") > 0 ? .35f : 0;
    look.angle = number("_Angle");
    look.seen = number("_MaskValue") <= 1;
    if (auto* entry = Find("_MaskTex"); entry && (entry->texture || entry->picture)) {
      look.ruleTexture = entry->texture.Get();
      look.rulePicture = entry->picture.Get();
      look.range = number("_Range", 1);
    }
    return look;
  }
};

struct MaterialReader {
  static const Material::Bag& Of(const Material& m) { return *m.bag_; }
};

Look LookOf(const Material* material, Colour colour, bool text) {
  return material && !MaterialReader::Of(*material).entries.empty() ? MaterialReader::Of(*material).On(colour, text)
                                                                    : Look{colour};
}

Vertex Look::Point(float glow) const {
  auto byte = [](float v) { return std::uint8_t(std::clamp(v, 0.f, 1.f) * 255 + .5f); };
  return {{},         {},          {byte(colour.r), byte(colour.g), byte(colour.b), byte(colour.a)},
          byte(grey), byte(sepia), byte(glow),
          byte(light)};
}

Material::Material() : bag_(new Bag) {}

Material::Material(const Material& other) : Counted(other), name(other.name), bag_(new Bag(*other.bag_)) {}

Material::Material(const Shared<Material>& from) : Material() {
  if (from) {
    name = from->name;
    *bag_ = *from->bag_;
  }
}

Material::~Material() { delete bag_; }

void Material::Set(std::string_view property, float value) { bag_->At(property).number = value; }

void Material::Set(std::string_view property, Colour value) { bag_->At(property).colour = value; }

void Material::Set(std::string_view property, Shared<Texture> value) {
  auto& entry = bag_->At(property);
  entry.texture = value;
  entry.picture = nullptr;
}

void Material::Set(std::string_view property, Shared<Picture> value) {
  auto& entry = bag_->At(property);
  entry.picture = value;
  entry.texture = nullptr;
}

float Material::Number(std::string_view property, float otherwise) const {
  auto* entry = bag_->Find(property);
  return entry && entry->number ? *entry->number : otherwise;
}

Colour Material::GetColour(std::string_view property) const {
  auto* entry = bag_->Find(property);
  return entry && entry->colour ? *entry->colour : Colour();
}
}  // namespace engine
