// Markup files: where they are, what has been read from them, and what stands in for those that are missing.
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <map>
#include <set>
#include <unordered_map>
#include "engine/core/offered_scenes.h"
#include "engine/core/resources.h"
#include "engine/data.h"

namespace engine {
namespace {
std::string_view LastPart(std::string_view path) { return path.substr(path.rfind('/') + 1); }

std::string ReadWhole(const std::string& file) {
  std::ifstream in(file, std::ios::binary);
  return {std::istreambuf_iterator<char>(in), {}};
}

struct Record {
  const TypeInfo* type = nullptr;
  void* value = nullptr;
};

struct Style {
  pugi::xml_document document;
  std::unordered_map<std::string, Colour> palette;
};

struct Library {
  // Folder → path in lower case → path as on disk.
  std::map<std::string, std::unordered_map<std::string, std::string>, std::less<>> files;
  std::unordered_map<std::string, Ref<Object>> templates;  // by path in lower case
  std::vector<Ref<Object>> fromText;
  std::vector<std::string> opening;  // templates that are being read
  std::unordered_map<std::string, Record> records;
  std::optional<Style> style;
};

Library& TheLibrary() {
  static Library& library = *new Library;
  return library;
}

const std::unordered_map<std::string, std::string>& FilesOf(const char* folder) {
  auto& files = TheLibrary().files;
  if (auto known = files.find(folder); known != files.end()) return known->second;
  auto& found = files[folder];
  const std::string top = Paths::Resources() + "/" + folder + "/";
  std::error_code error;
  const auto options = std::filesystem::directory_options::follow_directory_symlink |
                       std::filesystem::directory_options::skip_permission_denied;
  for (std::filesystem::recursive_directory_iterator it(top, options, error), end; !error && it != end;
       it.increment(error)) {
    const std::string path = it->path().string();
    if (path.ends_with(".xml"))
      found.emplace(Lower(path.substr(top.size(), path.size() - top.size() - 4)),
                    path.substr(top.size(), path.size() - top.size() - 4));
  }
  return found;
}

// A name that is taken already is a mistake: one feature would restyle another.
void AppendStyles(pugi::xml_node sheet, const std::string& file) {
  const std::string text = ReadWhole(Paths::Resources() + "/" + file);
  pugi::xml_document document;
  if (auto result = document.load_buffer(text.data(), text.size()); !result && !text.empty()) {
    ++MarkupReader::errors;
    Log::Error(file + ": " + result.description());
  }
  for (auto entry : document.document_element().children()) {
    const char* name = entry.attribute("name").value();
    if (sheet.find_child_by_attribute(entry.name(), "name", name)) {
      ++MarkupReader::errors;
      Log::Error(file + ": there is a " + entry.name() + " \"" + name + "\" already");
    } else {
      sheet.append_copy(entry);
    }
  }
}

Style& TheStyle() {
  auto& style = TheLibrary().style;
  if (style) return *style;
  style.emplace();
  const pugi::xml_node sheet = style->document.append_child("styles");
  AppendStyles(sheet, "styles.xml");
  std::set<std::string> ofFeatures;
  for (auto& [key, name] : FilesOf("styles")) ofFeatures.insert(name);
  for (auto& name : ofFeatures) AppendStyles(sheet, "styles/" + name + ".xml");
  for (auto n : style->document.document_element().children("colour")) {
    Colour colour;  // may be one of those above it
    if (Colour::Parse(n.attribute("value").value(), colour))
      style->palette.emplace(n.attribute("name").value(), colour);
  }
  return *style;
}

// Writes the name of what is missing on the stand-in: into the first text on or below its object "Title".
void Entitle(Object* o, const std::string& title) {
  Ref<Object> at = o->name == "Title" ? Ref<Object>(o) : o->FindBelow("Title");
  if (!at) return;
  std::vector<Component*> components;
  Core::Collect(*at, components, TypeOf<Component>(), WithHidden, false);
  for (auto* c : components)
    if (auto* f = c->GetType().FindField("text"); f && f->value->kind == Kind::Text) {
      *reinterpret_cast<std::string*>(reinterpret_cast<char*>(c) + f->offset) = title;
      return;
    }
}

void ReportMissing(const std::string& what) {
  ++MarkupReader::errors;
  Log::Error("there is no " + what);
}
}  // namespace

std::optional<MarkupFile> ReadMarkup(const char* folder, std::string_view path) {
  const auto& files = FilesOf(folder);
  const auto it = files.find(Lower(path));
  if (it == files.end()) return {};
  const std::string name = std::string(folder) + "/" + it->second;
  return MarkupFile{name, ReadWhole(Paths::Resources() + "/" + name + ".xml")};
}

bool MarkupExists(const char* folder, std::string_view path) { return FilesOf(folder).contains(Lower(path)); }

void ForgetResources() {
  TheLibrary().files.clear();
  TheLibrary().style.reset();
}

pugi::xml_node StyleSheet() { return TheStyle().document.document_element(); }

pugi::xml_node FindStyle(const TypeInfo& type, std::string_view name) {
  for (auto* t = &type; t; t = t->base) {
    const std::string element = t->name.substr(t->name.rfind('.') + 1);
    for (auto n : TheStyle().document.document_element().children(element.c_str()))
      if (n.attribute("name").value() == name) return n;
  }
  return {};
}

bool PaletteColour(std::string_view name, Colour& colour) {
  const auto& palette = TheStyle().palette;
  const auto it = palette.find(std::string(name));
  if (it == palette.end()) return false;
  colour = it->second;
  return true;
}

// ---- templates ----------------------------------------------------------------------------------------------------
namespace Templates {
int Errors() { return MarkupReader::errors; }

bool Exists(std::string_view path) { return MarkupExists("templates", path); }

Ref<Object> Read(const char* markup, std::string name) {
  Object* o = MarkupReader(name, markup).ReadTemplate(std::string(LastPart(name)));
  auto& all = TheLibrary().fromText;
  if (o) {
    if (all.size() == all.capacity()) std::erase(all, nullptr);
    all.push_back(o);
  }
  return o;
}

static Object* ReadFile(std::string_view path) {
  auto& opening = TheLibrary().opening;
  const std::string key = Lower(path);
  if (std::find(opening.begin(), opening.end(), key) != opening.end()) {
    ReportMissing("end to template " + std::string(path) + ", which uses itself");
    return nullptr;
  }
  auto file = ReadMarkup("templates", path);
  if (!file) {
    ReportMissing("template " + std::string(path));
    return nullptr;
  }
  opening.push_back(key);
  Object* o = MarkupReader(file->name, std::move(file->text)).ReadTemplate(std::string(LastPart(file->name)));
  opening.pop_back();
  return o;
}

static Object* StandIn(std::string_view path) {
  constexpr std::string_view missing = "ui/Missing";
  Object* o = path != missing && Exists(missing) ? Core::CopyTree(Get(missing).Get()) : Core::NewObject();
  Entitle(o, std::string(path));
  o->name = LastPart(path);
  return o;
}

Ref<Object> Get(std::string_view path) {
  if (path.starts_with("Assets/")) {  // a downloaded one, by its full path
    auto asset = FindAsset(std::string(path));
    if (auto* found = dynamic_cast<TemplateAsset*>(asset.Get()); found && found->root) return found->root;
  }
  const std::string key = Lower(path);
  if (auto known = TheLibrary().templates.find(key); known != TheLibrary().templates.end() && known->second)
    return known->second;
  Object* o = ReadFile(path);
  if (!o) o = StandIn(path);
  TheLibrary().templates[key] = o;
  return o;
}

void Clear() {
  for (auto& [path, o] : std::exchange(TheLibrary().templates, {})) DestroyNow(o);
  for (auto& o : std::exchange(TheLibrary().fromText, {})) DestroyNow(o);
  ForgetResources();
}

void* Data(std::string_view path, const TypeInfo& wanted) {
  auto [it, fresh] = TheLibrary().records.try_emplace(Lower(path));
  Record& record = it->second;
  if (fresh)
    if (auto file = ReadMarkup("data", path))
      record.value = MarkupReader(file->name, std::move(file->text)).ReadRecord(record.type);
  return record.value && record.type->Is(wanted) ? record.value : nullptr;
}
}  // namespace Templates

int Core::EntitiesOfTemplates() {
  std::vector<Object*> objects;
  for (auto& [path, root] : TheLibrary().templates)
    if (root) Gather(root.Get(), objects);
  int count = 0;
  for (const Object* object : objects) count += 1 + int(object->Components().size());
  return count;
}

void Core::ForgetData() {
  for (auto& [path, r] : std::exchange(TheLibrary().records, {}))
    if (r.value) r.type->destroy(r.value);
}

// ---- scenes -------------------------------------------------------------------------------------------------------
static Lasting<std::map<std::string, std::string, std::less<>>> offeredScenes;

void Scenes::Offer(const std::string& name, std::string markup) { (*offeredScenes)[name] = std::move(markup); }

bool Scenes::Exists(std::string_view name) { return MarkupExists("scenes", name) || offeredScenes->contains(name); }

std::vector<Object*> Core::ReadScene(const std::string& name) {
  auto file = ReadMarkup("scenes", name);
  if (!file && offeredScenes->contains(name)) file = MarkupFile{name, offeredScenes->at(name)};
  const bool missing = !file;
  if (missing) {
    ReportMissing("scene " + name);
    file = ReadMarkup("scenes", "Missing");
    if (!file) return {};
  }
  const auto tops = MarkupReader(file->name, std::move(file->text)).ReadScene();
  if (missing)
    for (auto* o : tops) Entitle(o, name);
  return tops;
}
}  // namespace engine
