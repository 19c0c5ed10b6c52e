#include "engine/motion/controllers.h"
#include <algorithm>
#include <map>
#include "engine/data.h"

namespace engine {
int ControllerData::Find(std::string_view state, int layer) const {
  if (layer < 0 || layer >= int(layers.size())) return -1;
  auto& states = layers[std::size_t(layer)].states;
  for (std::size_t i = 0; i < states.size(); ++i)
    if (states[i].name == state) return int(i);
  for (std::size_t i = 0; i < states.size(); ++i)
    if (states[i].clip && states[i].clip->name == state) return int(i);
  return -1;
}

int ControllerData::FindLayer(std::string_view name) const {
  for (std::size_t i = 0; i < layers.size(); ++i)
    if (layers[i].name == name) return int(i);
  return name == "Base Layer" && !layers.empty() ? 0 : -1;
}

bool ControllerData::AddState(int layer, std::string_view word, const ClipSet& clips) {
  State state;
  if (auto next = word.find('>'); next != word.npos) {
    state.next = word.substr(next + 1);
    word = word.substr(0, next);
  }
  auto colon = word.find(':');
  state.name = word.substr(0, colon);
  const std::string_view clip = colon == word.npos ? word : word.substr(colon + 1);
  state.clip = ownClips ? ownClips->Find(clip) : nullptr;
  if (!state.clip) state.clip = clips.Find(clip);
  const bool known = state.clip;
  while (int(layers.size()) <= layer) layers.push_back({layers.empty() ? "Base Layer" : "", {}, 0});
  auto& states = layers[std::size_t(layer)].states;
  for (auto& s : states)
    if (s.name == state.name) {
      s = std::move(state);
      return known;
    }
  states.push_back(std::move(state));
  return known;
}

namespace {
using Controllers = std::map<std::string, Shared<ControllerData>, std::less<>>;

// All controllers of the file go into the library; with `first` only that one is kept, for the caller.
void ReadControllers(const WordFile& file, const ClipSet& clips, Controllers& into,
                     Shared<ControllerData>* first = nullptr, std::shared_ptr<ClipSet> own = {}) {
  Shared<ControllerData> now;
  int layer = 0;
  for (auto& line : file.lines) {
    const std::string& word = line.At(0);
    if (word == "controller") {
      now = new ControllerData;
      layer = 0;
      now->name = line.At(1);
      now->ownClips = own;
      if (line.At(2) == "like") {
        if (auto model = into.find(line.At(3)); model != into.end()) {
          now->layers = model->second->layers;
          now->rules = model->second->rules;
          now->mix = model->second->mix;
        } else
          file.Wrong(line, "no earlier controller \"" + line.At(3) + "\"");
      }
      if (first) {
        if (!*first) *first = now;
      } else if (!into.emplace(now->name, now).second)
        file.Wrong(line, "a second controller \"" + now->name + "\"");
    } else if (!now)
      file.Wrong(line, "no controller yet");
    else if (word == "states") {
      for (std::size_t i = 1; i < line.words.size(); ++i)
        if (!now->AddState(layer, line.words[i], clips)) file.Wrong(line, "no clip for " + line.words[i]);
    } else if (word == "layer") {
      layer = now->FindLayer(line.At(1));
      if (layer < 0) {
        layer = int(now->layers.size());
        now->layers.push_back({line.At(1), {}, 0});
      }
    } else if (word == "start") {
      int state = now->Find(line.At(1), layer);
      if (state < 0)
        file.Wrong(line, "no state \"" + line.At(1) + "\"");
      else
        now->layers[std::size_t(layer)].start = state;
    } else if (word == "when" || word == "unless")
      now->rules.push_back({layer, line.At(1), word == "when", line.At(2)});
    else if (word == "mix")
      now->mix = line.Number(1);
    else
      file.Wrong(line, "\"" + word + "\" means nothing here");
  }
}

struct Library {
  ClipSet clips;
  Controllers controllers;
  // By WithStates.
  std::map<std::pair<std::uintptr_t, std::string>, std::pair<Shared<Controller>, Shared<ControllerData>>> changed;

  Library() {
    auto read = [](const std::string& file) { return WordFile(file, ReadShipped("animations/" + file)); };
    clips.Read(read("ui.clips"));  // first, so that all others may build on it
    for (auto& file : ListShipped("animations", ".clips"))
      if (file != "ui.clips") clips.Read(read(file));
    ReadControllers(read("ui.controllers"), clips, controllers);
    for (auto& file : ListShipped("animations", ".controllers"))
      if (file != "ui.controllers") ReadControllers(read(file), clips, controllers);
  }
};

Lasting<Library> library;
}  // namespace

Shared<ControllerData> ReadController(std::string_view text, const std::string& name) {
  WordFile file(name, text), clips(name, "");
  auto end = std::find_if(file.lines.begin(), file.lines.end(), [](auto& line) { return line.At(0) == "controller"; });
  clips.lines.assign(file.lines.begin(), end);
  file.lines.erase(file.lines.begin(), end);
  std::shared_ptr<ClipSet> own;
  if (!clips.lines.empty()) {
    own = std::make_shared<ClipSet>();
    own->Read(clips);
  }
  Shared<ControllerData> first;
  ReadControllers(file, library->clips, library->controllers, &first, own);
  return first;
}

Shared<Controller> Controller::Find(std::string_view name) {
  auto& all = library->controllers;
  auto found = all.find(name);
  if (found != all.end()) return found->second;
  if (!name.ends_with(".controller")) return {};
  auto asset = FindAsset(std::string(name));  // a downloaded one, by its full path
  auto* controller = dynamic_cast<ControllerAsset*>(asset.Get());
  return controller ? controller->controller : Shared<Controller>();
}

static const bool readsControllers = [] {
  SetAssetReader(".controller", [](const std::string& path, std::string bytes) -> Asset* {
    auto controller = ReadController(bytes, path);
    if (!controller) return nullptr;
    auto* asset = new ControllerAsset;
    asset->controller = controller;
    return asset;
  });
  return true;
}();

Shared<ControllerData> WithStates(const Shared<Controller>& base, const std::string& states) {
  auto& [kept, made] = library->changed[{reinterpret_cast<std::uintptr_t>(base.Get()), states}];
  if (made) return made;
  kept = base;  // so that its address is not used again
  made = new ControllerData;
  if (base) {
    auto& b = static_cast<const ControllerData&>(*base);
    made->name = b.name;
    made->layers = b.layers;
    made->rules = b.rules;
    made->mix = b.mix;
    made->ofFigure = b.ofFigure;
    made->ownClips = b.ownClips;
  }
  WordFile file("states of an animator", states);
  for (auto& line : file.lines)
    for (auto& word : line.words)
      if (!made->AddState(0, word, library->clips)) file.Wrong(line, "no clip for " + word);
  return made;
}
}  // namespace engine
