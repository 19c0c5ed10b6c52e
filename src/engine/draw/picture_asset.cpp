// Pictures out of bundles.
#include "engine/data.h"
#include "engine/draw.h"

namespace engine {
static Asset* ReadPicture(const std::string& path, std::string bytes) {
  auto picture = Picture::Decode(bytes);
  if (!picture) return nullptr;
  picture->name = path;
  auto* asset = new PictureAsset;
  asset->picture = picture;
  return asset;
}

static const bool readsPictures = [] {
  for (const char* ending : {".png", ".svg", ".webp"}) SetAssetReader(ending, ReadPicture);
  return true;
}();
}  // namespace engine
