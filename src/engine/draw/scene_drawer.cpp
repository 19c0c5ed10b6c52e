// One frame: which camera draws what, in which order, and the blur between them.
#include "engine/draw/scene_drawer.h"
#include <algorithm>
#include <tuple>
#include <unordered_map>
#include "engine/draw/frame.h"
#include "engine/draw/pictures.h"

namespace engine {
namespace {
enum Role : std::uint8_t { nothing, isCamera = 1, isCanvas = 2, isRenderer = 4, isGroup = 8, isRect = 16 };

std::uint8_t RoleOf(const Component& c) {
  static std::unordered_map<const TypeInfo*, std::uint8_t> known;
  auto [it, fresh] = known.try_emplace(&c.GetType(), std::uint8_t(nothing));
  if (fresh) {
    const TypeInfo& type = c.GetType();
    it->second = type.Is(TypeOf<Camera>())         ? isCamera
                 : type.Is(TypeOf<Canvas>())       ? isCanvas
                 : type.Is(TypeOf<SortingGroup>()) ? isGroup
                 : type.Is(TypeOf<Renderer>())     ? isRenderer
                 : type.Is(TypeOf<Rect>())         ? isRect
                                                   : nothing;
  }
  return it->second;
}

// What a walk down the tree hands on: Object::World without climbing up again.
struct Above {
  Pose world;
  float opacity = 1;
  Colour tint;

  void Enter(const Object& o) {
    const Motion& m = o.motion;
    world = world * WithMotion(o.Local(), m);
    opacity *= m.opacity;
    tint = tint * m.tint;
  }
};

// One thing to sort: a renderer, a canvas, a group of them, or a tree of rectangles.
struct Entry {
  Renderer* renderer = nullptr;
  Canvas* canvas = nullptr;
  Object* tree = nullptr;
  std::vector<Entry> below;  // of a SortingGroup
  Above above;               // of a tree: its parent's; else that of its own object
  SortingLayer layer = SortingLayer::Default;
  int order = 0;
  float distance = 0;
};

struct Found {
  std::vector<Entry> entries;
  std::vector<Camera*> cameras;
};

// Canvases that leave the order of the one above them.
void FindOwnOrder(Object& object, std::vector<Entry>& entries) {
  for (int i = 0; i < object.ChildCount(); ++i) {
    Object& child = *object.Child(i);
    if (!child.Active()) continue;
    for (Component* c : child.Components())
      if (c->Enabled() && RoleOf(*c) == isCanvas && static_cast<Canvas*>(c)->ownOrder) {
        Entry& e = entries.emplace_back();
        e.canvas = static_cast<Canvas*>(c);
        e.layer = e.canvas->sortingLayer;
        e.order = e.canvas->order;
      }
    FindOwnOrder(child, entries);
  }
}

// Below a canvas (inside) rectangles are drawn by the tree; elsewhere only canvases draw them.
void Walk(Object& object, Above above, std::vector<Entry>& entries, std::vector<Camera*>* cameras, bool inside) {
  if (!object.Active()) return;
  std::uint8_t roles = 0;
  for (Component* c : object.Components())
    if (c->Enabled()) roles |= RoleOf(*c);
  if (inside && roles & isRect) {
    Entry& e = entries.emplace_back();
    e.tree = &object;
    e.above = above;
    return;
  }
  above.Enter(object);
  std::vector<Entry>* into = &entries;
  if (roles & ~isRect)
    for (Component* c : object.Components()) {
      const std::uint8_t role = c->Enabled() ? RoleOf(*c) : std::uint8_t(nothing);
      if (role == isCamera && cameras) cameras->push_back(static_cast<Camera*>(c));
      if (role != isRenderer && role != isGroup && role != isCanvas) continue;
      Entry& e = into->emplace_back();
      e.above = above;
      if (role == isCanvas) {
        e.canvas = static_cast<Canvas*>(c);
        e.layer = e.canvas->sortingLayer;
        e.order = e.canvas->order;
      } else {
        e.renderer = static_cast<Renderer*>(c);
        e.layer = e.renderer->sortingLayer;
        e.order = e.renderer->order;
      }
      if (role == isGroup) into = &e.below;  // the rest of the object and all below it belong to the group
    }
  // Its tree is its own business.
  if (roles & isCanvas) {
    FindOwnOrder(object, *into);
    return;
  }
  for (int i = 0; i < object.ChildCount(); ++i)
    if (auto child = object.Child(i)) Walk(*child, above, *into, cameras, inside);
}

Found Gather(const std::vector<Ref<Object>>& tops) {
  Found world;
  for (auto& top : tops)
    if (top) Walk(*top, {}, world.entries, &world.cameras, false);
  std::stable_sort(world.cameras.begin(), world.cameras.end(),
                   [](Camera* a, Camera* b) { return a->depth < b->depth; });
  return world;
}

// The camera of a canvas is that of the topmost one around it.
Camera* CameraOf(const Canvas& canvas) {
  Ref<Camera> camera = canvas.camera;
  for (auto above = canvas.GetObject().Parent(); above; above = above->Parent())
    if (auto outer = above->Get<Canvas>()) camera = outer->camera;
  return camera.Get();
}

void Sort(std::vector<Entry*>& entries) {
  std::stable_sort(entries.begin(), entries.end(), [](const Entry* a, const Entry* b) {
    return std::tuple(int(a->layer), a->order, -a->distance) < std::tuple(int(b->layer), b->order, -b->distance);
  });
}

// What one camera sees of a list, back to front.
std::vector<Entry*> Seen(std::vector<Entry>& entries, const Camera* camera) {
  std::vector<Entry*> seen;
  Pose eye;
  if (camera) eye = camera->GetObject().World();
  const Vec3 ahead = eye.rotation({0, 0, 1});
  for (Entry& e : entries) {
    if (e.canvas && (!camera || CameraOf(*e.canvas) != camera)) continue;
    if (e.renderer && camera && e.below.empty() && !camera->layers.Has(e.renderer->GetObject().layer)) continue;
    if (camera) {
      const Vec3 to = (e.canvas ? e.canvas->GetObject().Position() : e.above.world.position) - eye.position;
      e.distance = to.x * ahead.x + to.y * ahead.y + to.z * ahead.z;
    }
    seen.push_back(&e);
  }
  Sort(seen);
  return seen;
}

// Canvases without a camera, in tree order.
void Overlays(std::vector<Entry>& entries, std::vector<Entry*>& into) {
  for (Entry& e : entries) {
    if (e.canvas && !CameraOf(*e.canvas)) into.push_back(&e);
    Overlays(e.below, into);
  }
}

std::vector<Entry*> Overlays(Found& found) {
  std::vector<Entry*> out;
  Overlays(found.entries, out);
  Sort(out);
  return out;
}

void DrawEntries(const std::vector<Entry*>& entries, const Painter& base, const Camera* camera) {
  for (Entry* e : entries) try {  // what fails is missing; the rest of the picture is not
      Painter painter = base;
      if (e->canvas) {
        if (drawCanvas) drawCanvas(*e->canvas, painter);
        continue;
      }
      painter.opacity *= e->above.opacity;
      painter.tint = painter.tint * e->above.tint;
      painter.SetWorld(e->above.world);
      if (e->tree) {
        if (drawTree) drawTree(*e->tree, painter);
        continue;
      }
      if (painter.opacity > .001f) e->renderer->Draw(painter);
      if (!e->below.empty()) DrawEntries(Seen(e->below, camera), base, camera);
    } catch (...) {
      ReportException("drawing");
    }
}

// ---- the frame ----
// What lies behind a blur.
struct Stage {
  Recording recording;
  Surface surface, bench;
  Texture sharp, soft;
  int age = 0;
  std::uint32_t camera = 0;
  float veil = -1;
};

struct Film {
  // shown: what the picture holds.
  Recording recording, shown;
  int skipped = 0, drawn = 0;
  Surface surface, window;
  const Surface* last = &surface;
  Texture picture;
  std::vector<std::unique_ptr<Stage>> stages;

  struct Shot {
    Recording recording;
    Surface surface;
  };

  std::unordered_map<std::uint32_t, std::unique_ptr<Shot>> targets;  // by the target's id for the graphics card
  Texture plain;                                                     // one opaque pixel
};

Film& TheFilm() {
  static auto* film = new Film;
  return *film;
}

constexpr int mostSkipped = 15;      // slow movements are shown at least every quarter of a second
constexpr int framesBehindBlur = 6;  // the picture behind a full blur is renewed this seldom

void Resized(Surface& surface, Texture& texture, Vec2i size) {
  if (texture.size == size) return;
  Gpu::MakeBlank(texture, size, true);
  Gpu::SetOpaque(texture);
  surface.Forget();
}

// Over the whole picture.
void Whole(Batch& batch, const View& view, Texture& texture, Colour colour) {
  Painter painter(batch, view);
  painter.Draw(texture, {{0, 0}, view.size}, nullptr, colour);
}

void DrawCamera(const Camera& camera, Found& world, Recording& into, Batch& batch) {
  const View view = ViewOf(camera);
  if (camera.clear) {
    const View flat = FlatView(view.size);
    batch.Begin(flat, into);
    Whole(batch, flat, TheFilm().plain, camera.background);
  }
  batch.Begin(view, into);
  DrawEntries(Seen(world.entries, &camera), Painter(batch, view), &camera);
  batch.End();
}

void DrawTargets(Film& film, Found& world, Batch& batch) {
  std::unordered_map<std::uint32_t, std::unique_ptr<Film::Shot>> shots;
  for (Camera* camera : world.cameras)
    if (camera->target) {  // several may draw into one
      Target& target = *camera->target;
      const auto id = std::uint32_t(Gpu::Look(&target) >> 32);
      if (shots.contains(id)) continue;
      auto& shot = shots[id] = std::move(film.targets[id]);
      if (!shot) shot = std::make_unique<Film::Shot>();
      if (!Gpu::Handle(target)) Gpu::MakeBlank(target, target.size, true);
      shot->recording.Clear();
      for (Camera* other : world.cameras)
        if (other->target == camera->target) DrawCamera(*other, world, shot->recording, batch);
      shot->surface.Show(shot->recording, &target, target.size, false);
    }
  std::swap(film.targets, shots);
}

// A full blur hides how its background moves: for some frames the last one does. Gives the first camera that has to be
// drawn.
std::size_t BehindBlur(Film& film, const std::vector<Camera*>& cameras, Vec2i size, std::size_t& stages) {
  std::size_t first = 0, blurs = 0;
  for (std::size_t i = 0; i < cameras.size() && blurs < film.stages.size(); ++i) {
    const Camera& camera = *cameras[i];
    if (camera.blur <= 0) continue;
    Stage& stage = *film.stages[blurs++];
    const bool same = stage.camera == camera.Id() && stage.veil == camera.veil && stage.sharp.size == size;
    if (camera.blur >= 1 && same && ++stage.age < framesBehindBlur) {
      first = i + 1;
      stages = blurs;
    }
  }
  return first;
}

void ShowStage(Film& film, Stage& stage, float blur, Batch& batch) {
  const View flat = FlatView(stage.sharp.size);
  batch.Begin(flat, film.recording);
  if (blur < 1) Whole(batch, flat, stage.sharp, {});
  Whole(batch, flat, stage.soft, Colour(1, 1, 1, std::min(1.f, blur)));
  batch.End();
}

// Draws the cameras' targets and what lies behind blurs, and records the rest. exact: see FrameWish.
void Record(Film& film, Found& world, Vec2i size, bool exact) {
  Batch batch;
  DrawTargets(film, world, batch);

  std::vector<Camera*> cameras;
  for (Camera* camera : world.cameras)
    if (!camera->target) cameras.push_back(camera);
  film.recording.Clear();
  std::size_t stages = 0, next = exact ? 0 : BehindBlur(film, cameras, size, stages);
  if (stages) ShowStage(film, *film.stages[stages - 1], 1, batch);
  for (; next < cameras.size(); ++next) {
    const Camera& camera = *cameras[next];
    DrawCamera(camera, world, film.recording, batch);
    if (camera.blur <= 0) continue;
    // All that was drawn so far becomes the background of what follows.
    while (film.stages.size() <= stages) film.stages.push_back(std::make_unique<Stage>());
    Stage& stage = *film.stages[stages++];
    std::swap(stage.recording, film.recording);
    film.recording.Clear();
    Resized(stage.surface, stage.sharp, size);
    const bool changed = stage.surface.Show(stage.recording, &stage.sharp, size, true);
    if (changed || stage.veil != camera.veil) {
      stage.bench.Blur(stage.sharp, stage.soft, camera.veil);
      Gpu::SetOpaque(stage.soft);
    }
    stage.age = 0;
    stage.camera = camera.Id();
    stage.veil = camera.veil;
    ShowStage(film, stage, camera.blur, batch);
  }
  const View flat = FlatView(size);  // canvases without a camera lie over everything
  batch.Begin(flat, film.recording);
  DrawEntries(Overlays(world), Painter(batch, flat), nullptr);
  batch.End();
}
}  // namespace

View FlatView(Vec2i size) {
  View view{{}, size};
  float* m = view.matrix.m;
  m[0] = 2.f / float(std::max(1, size.x));
  m[5] = 2.f / float(std::max(1, size.y));
  m[12] = m[13] = -1;
  m[15] = 1;
  return view;
}

bool DrawFrame(const FrameWish& wish) {
  Film& film = TheFilm();
  const Vec2i size = Screen::Size();
  if (size.x <= 0 || size.y <= 0 || !Gpu::Ready()) return false;
  Pictures::BeginFrame();

  struct Recorded {
    Recorded() { Pictures::recording = true; }

    ~Recorded() { Pictures::recording = false; }
  } recorded;

  if (!film.plain.size.x) {
    const std::uint8_t white[4] = {255, 255, 255, 255};
    Gpu::Upload(film.plain, {1, 1}, white, true);
  }
  Found world = Gather(wish.tops ? *wish.tops : Scenes::AllRoots());
  // A first pass finds all pictures that have no pixels yet, so that they are made side by side.
  Pictures::BeginOrders();
  Record(film, world, size, wish.exact);
  if (Pictures::EndOrders()) Record(film, world, size, true);

  if (!wish.window) Resized(film.surface, film.picture, size);
  Surface& surface = wish.window ? film.window : film.surface;
  if (wish.anew) surface.Forget();
  if (wish.patient && Gpu::Software()) {
    const Movement movement = Compare(film.shown, film.recording, size);
    const int wait = movement == Movement::little ? mostSkipped : movement == Movement::some ? wish.idle : 0;
    if (film.skipped < wait) {
      ++film.skipped;
      return false;
    }
  }
  film.skipped = 0;
  const bool changed = surface.Show(film.recording, wish.window ? nullptr : &film.picture, size, true);
  std::swap(film.shown, film.recording);
  film.drawn += changed;
  film.last = &surface;
  return changed;
}

FrameCost LastFrame() {
  const Film& film = TheFilm();
  FrameCost cost{film.last->draws, int(film.shown.items.size()), film.drawn, film.last->pixels, 0};
  for (auto& item : film.shown.items) cost.layers += long(item.bounds.width) * item.bounds.height;
  return cost;
}

Texture& FramePicture() { return TheFilm().picture; }

Surface& FrameSurface() { return TheFilm().surface; }

// ---- for others ----
void DrawFree(Object& top, Painter& parent) {
  std::vector<Entry> entries;
  Above above{parent.world, parent.opacity, parent.tint};
  Walk(top, above, entries, nullptr, true);
  std::vector<Entry*> sorted;
  for (Entry& e : entries)
    if (!e.canvas) sorted.push_back(&e);
  Sort(sorted);
  Painter base = parent;
  // The entries carry them.
  base.opacity = 1;
  base.tint = {};
  DrawEntries(sorted, base, nullptr);
}

std::vector<Ref<Camera>> CamerasInOrder() {
  std::vector<Ref<Camera>> out;
  for (Camera* camera : Gather(Scenes::AllRoots()).cameras)
    if (!camera->target) out.emplace_back(camera);
  return out;
}

std::vector<SceneEntry> DrawingOrder() {
  Found world = Gather(Scenes::AllRoots());
  std::vector<SceneEntry> out;

  struct Flat {
    static void Add(std::vector<SceneEntry>& out, const std::vector<Entry*>& entries, Camera* camera) {
      for (Entry* e : entries) {
        if (e->canvas || e->renderer) out.push_back({camera, e->canvas, e->renderer});
        if (!e->below.empty()) Add(out, Seen(e->below, camera), camera);
      }
    }
  };

  for (Camera* camera : world.cameras)
    if (!camera->target) Flat::Add(out, Seen(world.entries, camera), camera);
  Flat::Add(out, Overlays(world), nullptr);
  return out;
}
}  // namespace engine
