#include "engine/ui/preview.h"
#include <SDL_stdinc.h>
#include <algorithm>
#include <filesystem>
#include <fstream>
#include "engine/data.h"
#include "engine/motion.h"
#include "engine/ui/internal.h"

namespace engine::Preview {
namespace {
namespace fs = std::filesystem;

fs::path Folder(const char* name) { return fs::path(Paths::Resources()) / name; }

bool IsEngineClass(const TypeInfo& t) {
  return t.name.starts_with("engine.") || t.Is(TypeOf<Graphic>()) || t.Is(TypeOf<Renderer>()) ||
         t.Is(TypeOf<LayoutGroup>());
}

void LeaveOutTheGame(Object& o) {
  const auto components = o.Components();
  for (auto* c : components)
    if (!IsEngineClass(c->GetType())) DestroyNow(Ref<Entity>(c));
  for (auto& child : o.Children()) LeaveOutTheGame(*child);
}

// loose: those on our own canvas.
struct Shown {
  std::vector<Ref<Object>> tops, loose;
  Ref<Object> canvas;
};

Lasting<Shown> shown;

// Its top-level objects are copied below one parent, so that what they know of each other survives the copy.
void ShowScene(const std::string& name) {
  const Ref<Object> original = Templates::Read("<object/>", name);
  for (Object* top : Core::ReadScene(name)) top->SetParent(original, Keep::Local);
  LeaveOutTheGame(*original);
  shown->tops.push_back(Copy(original));
}

// A private one: others are made of the shared one.
Ref<Object> ReadTemplate(const std::string& name) {
  for (auto& file : Names("templates")) {
    if (SDL_strcasecmp(file.c_str(), name.c_str()) != 0) continue;
    std::ifstream in(Folder("templates") / (file + ".xml"), std::ios::binary);
    const std::string markup((std::istreambuf_iterator<char>(in)), {});
    return Templates::Read(markup.c_str(), fs::path(file).filename().string());
  }
  return {};
}

Ref<Object> OwnCanvas() {
  if (shown->canvas) return shown->canvas;
  auto scene = Copy(Templates::Get("ui/Scene"));
  shown->tops.push_back(scene);
  shown->canvas = scene->Child("Canvas");
  auto back = Object::Create("Back", shown->canvas);
  back->Add<Rect>()->size = {1440, 960};
  back->Add<Image>()->picture = Picture::Find("bg/menu");
  return shown->canvas;
}

void SideBySide() {
  constexpr float gap = 28;
  auto canvas = shown->canvas->Get<Rect>();
  auto scaler = shown->canvas->Get<CanvasScaler>();
  std::vector<std::vector<Ref<Rect>>> rows(1);
  auto tall = [](auto& row) {
    float h = 0;
    for (auto& r : row) h = std::max(h, r->Size().y);
    return h;
  };
  float height;
  // Smaller until all of them fit.
  for (;; scaler->reference = scaler->reference * 1.1f) {
    rows.assign(1, {});
    float width = 0;
    for (auto& o : shown->loose)
      if (auto r = o->Get<Rect>()) {
        const float w = r->Size().x;
        if (!rows.back().empty() && width + gap + w > canvas->Size().x - 80) {
          rows.emplace_back();
          width = 0;
        }
        width += (rows.back().empty() ? 0 : gap) + w;
        rows.back().push_back(r);
      }
    height = -gap;
    for (auto& row : rows) height += gap + tall(row);
    if (height < canvas->Size().y - 60 || scaler->reference.x > 12000) break;
  }
  if (auto back = shown->canvas->Get<Rect>("Back")) back->size = canvas->Size();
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

std::vector<std::string> Names(const char* folder) {
  std::vector<std::string> names;
  if (fs::exists(Folder(folder)))
    for (auto& f : fs::recursive_directory_iterator(Folder(folder)))
      if (f.path().extension() == ".xml")
        names.push_back(fs::relative(f.path(), Folder(folder)).replace_extension().generic_string());
  std::sort(names.begin(), names.end());
  return names;
}

bool Show(const std::string& name) {
  if (Scenes::Exists(name)) {
    ShowScene(name);
  } else if (Templates::Exists(name)) {
    auto original = ReadTemplate(name);
    if (!original) return false;
    LeaveOutTheGame(*original);
    const bool whole = original->GetBelow<Canvas>(WithHidden) || original->GetBelow<Camera>(WithHidden);
    // Something to stand before.
    const auto back = original->GetBelow<Camera>(WithHidden) ? Ref<Object>() : OwnCanvas();
    auto copy = whole ? Copy(original) : Copy(original, back);
    copy->SetActive(true);
    (whole ? shown->tops : shown->loose).push_back(copy);
  } else
    return false;

  const Vec2i size = Screen::Size();
  if (float(size.x) / float(size.y) > 1.8f)  // wide screens show more, not larger things
    for (auto& scaler : FindAll<CanvasScaler>(WithHidden))
      if (scaler->reference.x == 1280) scaler->reference = {1440, 960};
  if (shown->loose.size() > 1) SideBySide();
  return true;
}

void Clear() {
  for (auto& top : shown->tops) DestroyNow(top);
  *shown = {};
}
}  // namespace engine::Preview
