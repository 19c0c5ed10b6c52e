// Scene loads happen at the end of a frame, when no game code is on the stack.
#include "engine/core/scene.h"
#include <memory>
#include "engine/core/internal.h"

namespace engine {
namespace {
struct Request {
  std::string name;

  enum { Single, Additive, Unload } what;

  std::shared_ptr<bool> served = std::make_shared<bool>(false);
};

std::vector<Request>& Requests() {
  static auto& requests = *new std::vector<Request>;
  return requests;
}

Task WaitFor(std::shared_ptr<bool> served) {
  co_await Until([served] { return *served; });
}

TaskHandle Ask(Request request) {
  Requests().push_back(request);
  return Core::Start(WaitFor(request.served), (request.what == Request::Unload ? "unload " : "load ") + request.name,
                     nullptr);
}
}  // namespace

std::vector<Ref<Object>> Scene::Roots() const { return {roots_.begin(), roots_.end()}; }

namespace Scenes {
Event<void(const std::string&, LoadMode)> loaded;
Event<void(const std::string&)> unloaded;

TaskHandle Load(std::string name, LoadMode mode) {
  return Ask({std::move(name), mode == LoadMode::Single ? Request::Single : Request::Additive});
}

TaskHandle Unload(std::string name) { return Ask({std::move(name), Request::Unload}); }

Scene* Get(std::string_view name) {
  for (auto* s : TheWorld().scenes)
    if (s->name == name) return s;
  return nullptr;
}

bool IsLoaded(std::string_view name) { return Get(name); }

std::vector<Ref<Object>> AllRoots() {
  std::vector<Ref<Object>> all;
  for (auto* s : TheWorld().scenes) all.insert(all.end(), Core::Tops(*s).begin(), Core::Tops(*s).end());
  const auto& persistent = Core::Tops(TheWorld().persistent);
  all.insert(all.end(), persistent.begin(), persistent.end());
  return all;
}

const std::string& Active() {
  static const std::string none;
  const Scene* active = TheWorld().active;
  return active ? active->name : none;
}
}  // namespace Scenes

// Objects that are made before the first scene live in one without a name.
Scene* Core::ActiveScene() {
  World& world = TheWorld();
  if (world.active) return world.active;
  if (world.scenes.empty()) world.scenes.push_back(new Scene);
  return world.scenes.back();
}

void Core::Close(Scene* scene) {
  // Callbacks may make new objects.
  for (int turn = 0; turn < 10 && !scene->roots_.empty(); ++turn) DestroyObjects(scene->roots_);
  for (auto* o : std::exchange(scene->roots_, {})) {  // without end: these are put to sleep
    o->scene_ = nullptr;
    Refresh(o);
  }
  World& world = TheWorld();
  std::erase(world.scenes, scene);
  if (world.active == scene) world.active = nullptr;
  const std::string name = scene->name;
  delete scene;
  if (!name.empty()) Scenes::unloaded(name);
}

static void Open(const std::string& name, LoadMode mode) {
  World& world = TheWorld();
  const std::vector<Object*> tops = Core::ReadScene(name);  // before anything is lost
  if (mode == LoadMode::Single) {
    while (!world.scenes.empty()) Core::Close(world.scenes.back());
    Core::Purge();
  }
  auto* scene = new Scene;
  scene->name = name;
  world.scenes.push_back(scene);
  if (mode == LoadMode::Single || !world.active) world.active = scene;
  Core::Settle(tops, scene);
  Scenes::loaded(name, mode);
}

void Core::Settle(const std::vector<Object*>& tops, Scene* scene) {
  scene->roots_ = tops;
  for (auto* o : tops) o->scene_ = scene;
  ShowAll(tops);
}

void Core::ServeScenes() {
  for (auto& r : std::exchange(Requests(), {})) {
    if (r.what != Request::Unload) {
      if (!Scenes::IsLoaded(r.name)) Open(r.name, r.what == Request::Single ? LoadMode::Single : LoadMode::Additive);
    } else if (Scene* scene = Scenes::Get(r.name))
      Close(scene);
    *r.served = true;
  }
}

void Core::DropRequests() { Requests().clear(); }
}  // namespace engine
