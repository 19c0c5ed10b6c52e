#pragma once
// The inside of a material, for the painter.
#include "engine/draw.h"
#include <optional>

namespace engine {
struct Material::Bag {
  struct Entry {
    std::string property;
    std::optional<float> number; std::optional<Colour> colour;
    Shared<Texture> texture; Shared<Picture> picture;
  };
  std::vector<Entry> entries;                                // a handful: looked through in order
  const Entry* Find(std::string_view property) const {
    for (auto& entry : entries) if (entry.property == property) return &entry;
    return nullptr;
  }
  Entry& At(std::string_view property) {
    for (auto& entry : entries) if (entry.property == property) return entry;
    return entries.emplace_back(Entry{std::string(property), {}, {}, {}, {}});
  }
};
}  // namespace engine
