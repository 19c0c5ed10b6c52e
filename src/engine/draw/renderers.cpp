// What stands in the world: sprites, meshes and groups of them; and textures that cameras draw into.
#include <cstdlib>
#include <unordered_map>
#include "engine/draw/gpu.h"

REGISTER(engine::Renderer, engine::Component)
REGISTER(engine::Sprite, engine::Renderer)
REGISTER(engine::MeshRenderer, engine::Renderer)
REGISTER(engine::SortingGroup, engine::Renderer)

namespace engine {
Material& Renderer::OwnMaterial() {
  if (!own_ || material != own_) {
    own_ = new Material(material);
    material = own_;
  }
  return *own_;
}

void Sprite::Draw(Painter& painter) {
  if (picture) painter.Draw(*picture, picture->size * .01f, material.Get(), colour);
}

void MeshRenderer::Draw(Painter& painter) {
  if (mesh) painter.Draw(*mesh, picture.Get(), material.Get(), colour);
}

void SortingGroup::Draw(Painter&) {}

namespace {
std::unordered_map<std::string, Target*>& Targets() {
  static auto* all = new std::unordered_map<std::string, Target*>;
  return *all;
}
}  // namespace

Target::Target(Vec2i s) {
  size = s;
  fromBottom_ = true;
}

Target::~Target() {
  if (auto it = Targets().find(name); it != Targets().end() && it->second == this) Targets().erase(it);
}

// "Photo 640x360".
Shared<Target> Target::Find(std::string_view text) {
  std::string key(text);
  if (auto it = Targets().find(key); it != Targets().end()) return it->second;
  const std::size_t cross = key.rfind('x'), space = key.rfind(' ', cross);
  const int width = std::atoi(key.c_str() + (space == key.npos ? 0 : space + 1)),
            height = cross == key.npos ? 0 : std::atoi(key.c_str() + cross + 1);
  if (width <= 0 || height <= 0 || width > 4096 || height > 4096) return {};
  Shared<Target> target = new Target({width, height});
  target->name = key;
  Targets()[key] = target.Get();
  return target;
}

Shared<Texture> Texture::Find(std::string_view name) { return Target::Find(name); }
}  // namespace engine
