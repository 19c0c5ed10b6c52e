// Draws scenes and templates as their markup stands, without a display and without the game behind them:
//   shot <scene or template>… out.png [1280x720]
// Only parts of the engine wake up (animators, texts, layouts); panels, popups and managers are left out, so nothing hides while it waits for data.
// Several templates are laid out side by side, largest first as given.
#include "engine/motion.h"
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <pugixml.hpp>
#include <sstream>

using namespace engine;

namespace {
bool IsEngineClass(const TypeInfo& t) {
  return t.name.starts_with("engine.") || t.Is(TypeOf<Graphic>()) || t.Is(TypeOf<Renderer>()) || t.Is(TypeOf<LayoutGroup>());
}
void LeaveOutTheGame(Object& o) {
  const auto components = o.Components();
  for (auto* c : components) if (!IsEngineClass(c->GetType())) DestroyNow(Ref<Entity>(c));
  for (auto& child : o.Children()) LeaveOutTheGame(*child);
}

std::string FileOf(const std::string& folder, std::string name) {          // any letter case
  namespace fs = std::filesystem;
  const char* own = std::getenv("RESOURCES");
  const fs::path top = fs::path(own ? own : "resources") / folder;
  auto lower = [](std::string s) { for (auto& c : s) c = char(std::tolower(static_cast<unsigned char>(c))); return s; };
  if (!fs::exists(top)) return {};
  for (auto& f : fs::recursive_directory_iterator(top))
    if (f.path().extension() == ".xml" && lower(fs::relative(f.path(), top).replace_extension().string()) == lower(name)) return f.path().string();
  return {};
}

// The top-level objects of a scene, each read like a template.
bool ShowScene(const std::string& file) {
  pugi::xml_document document;
  if (auto read = document.load_file(file.c_str()); !read) return std::fprintf(stderr, "%s: %s\n", file.c_str(), read.description()), false;
  for (auto top : document.document_element().children()) {
    if (top.type() != pugi::node_element) continue;
    std::ostringstream markup;
    top.print(markup, "", pugi::format_raw);
    const char* name = top.attribute("name").value();
    auto object = Templates::Read(markup.str().c_str(), *name ? name : "Object");
    if (!object) continue;
    LeaveOutTheGame(*object);
    Copy(object);
  }
  return true;
}

// A canvas for what has none of its own.
Ref<Object> Stage() {
  static Ref<Object> canvas;
  if (canvas) return canvas;
  auto scene = Copy(Templates::Get("ui/Scene"));
  canvas = scene->Child("Canvas");
  auto back = Object::Create("Back", canvas);
  back->Add<Rect>()->size = {1440, 960};
  back->Add<Image>()->picture = Picture::Find("bg/menu");
  return canvas;
}

void SideBySide(const std::vector<Ref<Object>>& objects, Vec2 room) {
  constexpr float gap = 28;
  std::vector<std::vector<Ref<Rect>>> rows(1);
  float width = 0, height = -gap;
  for (auto& o : objects) if (auto r = o->Get<Rect>()) {
    const float w = r->Size().x;
    if (!rows.back().empty() && width + gap + w > room.x - 80) { rows.emplace_back(); width = 0; }
    width += (rows.back().empty() ? 0 : gap) + w;
    rows.back().push_back(r);
  }
  auto tall = [](auto& row) { float h = 0; for (auto& r : row) h = std::max(h, r->Size().y); return h; };
  for (auto& row : rows) height += gap + tall(row);
  float top = height / 2;
  for (auto& row : rows) {
    float wide = -gap;
    for (auto& r : row) wide += gap + r->Size().x;
    float left = -wide / 2;
    for (auto& r : row) {
      const Vec2 size = r->Size();
      r->at = {{.5f, .5f}, {.5f, .5f}, r->at.pivot};
      r->size = size;
      r->pos = {left + r->at.pivot.x * size.x, top - tall(row) / 2 + (r->at.pivot.y - .5f) * size.y};
      left += size.x + gap;
    }
    top -= tall(row) + gap;
  }
}
}  // namespace

int main(int count, char** words) {
  std::vector<std::string> names(words + 1, words + count);
  Vec2i size{1280, 720};
  if (!names.empty() && std::sscanf(names.back().c_str(), "%dx%d", &size.x, &size.y) == 2) names.pop_back();
  if (names.size() < 2 || size.x < 16 || size.y < 16 || size.x > 8192 || size.y > 8192) {
    std::fputs("shot <scene or template>… out.png [1280x720]\n", stderr);
    return 2;
  }
  const std::string out = names.back();
  names.pop_back();

  setenv("SDL_AUDIODRIVER", "dummy", 0);
  if (!Screen::Open(size, true)) return std::fputs("shot: no screen\n", stderr), 1;
  std::vector<Ref<Object>> loose;
  for (auto& name : names) {
    if (auto file = FileOf("scenes", name); !file.empty()) { if (!ShowScene(file)) return 1; continue; }
    if (!Templates::Exists(name)) return std::fprintf(stderr, "shot: there is neither a scene nor a template %s\n", name.c_str()), 1;
    auto original = Templates::Get(name);
    LeaveOutTheGame(*original);
    const bool whole = original->GetBelow<Canvas>(WithHidden) || original->GetBelow<Camera>(WithHidden);
    auto object = whole ? Copy(original) : Copy(original, Stage());
    object->SetActive(true);
    if (!whole) loose.push_back(object);
  }
  if (float(size.x) / float(size.y) > 1.8f)                  // wide screens show more, not larger things
    for (auto& scaler : FindAll<CanvasScaler>(WithHidden)) if (scaler->reference.x == 1280) scaler->reference = {1440, 960};
  if (loose.size() > 1) SideBySide(loose, Stage()->Get<Rect>()->Size());

  for (int i = 0; i < 90; ++i) Loop::Step(1 / 60.);          // entries have ended by then
  if (!Screen::Save(out)) return std::fprintf(stderr, "shot: cannot write %s\n", out.c_str()), 1;
  if (Templates::Errors()) std::fprintf(stderr, "shot: %d mistakes in markup\n", Templates::Errors());
  std::fflush(nullptr);
  std::_Exit(0);                                             // nothing to tidy up
}
