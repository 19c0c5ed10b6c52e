#include "engine/draw/pixels.h"
#include "engine/draw/scene_drawer.h"
#include "engine/draw/style.h"
#include "engine/draw/text_layout.h"

REGISTER(engine::Renderer, engine::Component)
REGISTER(engine::Sprite, engine::Renderer)
REGISTER(engine::MeshRenderer, engine::Renderer)
REGISTER(engine::SortingGroup, engine::Renderer)

namespace engine {
namespace { Vec2i screenSize{1280, 720}; }
void Texture::Set(Vec2i s, const void*) { size = s; }
Shared<Texture> Texture::Find(std::string_view n) { return Shared<Texture>(Target::Find(n)); }
Target::Target(Vec2i s) { size = s; }
Shared<Target> Target::Find(std::string_view n) { auto* t = new Target({16, 16}); t->name = n; return t; }
void Picture::Prepare() {}
Shared<Picture> Picture::Find(std::string_view path) { auto* p = new Picture; p->name = path; p->size = {96, 96}; return p; }
Shared<Picture> Picture::From(Shared<Texture> t, Vec2 pivot) { auto* p = new Picture; p->size = t->size; p->pivot = pivot; return p; }
Shared<Picture> Picture::Decode(std::string_view) { return {}; }
Shared<Material> Material::Find(std::string_view n) { auto* m = new Material; m->name = n; return m; }
namespace Screen {
bool Open(Vec2i size, bool) { screenSize = size; return true; }
Vec2i Size() { return screenSize; }
void Resize(Vec2i size) { screenSize = size; }
bool Save(const std::string&) { return false; }
void OnEvent(const SDL_Event&) {}
SDL_Window* Window() { return nullptr; }
Vec2 FromWindow(Vec2 p) { return {p.x, float(screenSize.y) - p.y}; }
bool Focused() { return true; }
}  // namespace Screen
Material& Renderer::OwnMaterial() { if (!material) material = new Material; return *material; }
void Sprite::Draw(Painter&) {}
void MeshRenderer::Draw(Painter&) {}
void SortingGroup::Draw(Painter&) {}

void Batch::Begin(const Matrix4&, Target*) {}
void Batch::Quad(const BatchState&, const Vertex (&)[4]) {}
void Batch::Triangles(const BatchState&, std::span<const Vertex>, std::span<const std::uint16_t>) {}
void Batch::End() {}
void Painter::Enter(const Object&) {}
void Painter::SetWorld(const Pose& p) { world = p; }
void Painter::Draw(const Picture&, Vec2, const Material*, Colour) {}
void Painter::Draw(const Picture&, Box, const Material*, Colour) {}
void Painter::DrawPart(const Picture&, Box, Vec2, const Material*, Colour) {}
void Painter::DrawTiled(const Picture&, Box, const Material*, Colour) {}
void Painter::Draw(const Picture&, const Vec2 (&)[4], const Material*, Colour, float) {}
void Painter::Draw(const Mesh&, const Picture*, const Material*, Colour) {}
void Painter::Draw(Texture&, Box, const Material*, Colour) {}
void Painter::Fill(Box, Colour, const Material*) {}
bool Painter::Clip(Box) { return true; }
bool Painter::Mask(const Picture&, Box, bool) { return true; }
void DrawFree(Object&, Painter&) {}
std::vector<SceneEntry> DrawingOrder() { return {}; }
std::vector<Ref<Camera>> CamerasInOrder() { return {}; }
Shared<Picture> MakePicture(std::string name, Vec2 size, Vec2 pivot, std::unique_ptr<PixelSource>) { auto* p = new Picture; p->name = name; p->size = size; p->pivot = pivot; return p; }
float PictureScale() { return 1; }
Pixels DrawSvg(const std::string&, Vec2i, const std::string&) { return {}; }
TextLayout LayOut(const TextRequest& r) { TextLayout t; t.characters = int(r.text.size()); t.lines = 1; t.size = {float(t.characters) * r.size / 2, r.size * 1.4f}; t.lineHeight = t.size.y; return t; }
void Draw(Painter&, const TextLayout&, Box, const TextPaint&, const Material*) {}
namespace Style {
const Font& FontOf(std::string_view) { static Font f; return f; }
const Frame* FrameOf(std::string_view) { return nullptr; }
const TextLook* TextOf(std::string_view) { return nullptr; }
std::string Colours(std::string_view t) { return std::string(t); }
}  // namespace Style
}  // namespace engine
