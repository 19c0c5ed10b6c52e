// Animators: which state shows when, what its clip moves, and the events on its way.
#include <algorithm>
#include <cmath>
#include <set>
#include "engine/motion/figure_body.h"

namespace engine {
REGISTER(Animator, Component)

namespace {
// What a track moves, looked up once a Play.
struct TrackTarget {
  Ref<Object> object;
  Ref<Component> component;
  const Field* field = nullptr;
  int word = -1;  // the picture that it shows already
};

struct Moved {
  Ref<Object> object;
  Motion motion;
  bool used = false;
};

struct Switch {
  Ref<Object> object;
  bool on;
};

// An event on its way.
struct Shout {
  float after;  // seconds since the last pass
  bool begins;  // at the start of its clip
  Ref<Animator> animator;
  const ClipEvent* event = nullptr;
  Callback<void()> call;
};

struct OwnEvent {
  std::string clip;
  float time;
  Callback<void()> call;
};

// The same text, readable for the rest of the run.
std::string_view Kept(std::string_view name) {
  static Lasting<std::set<std::string, std::less<>>> names;
  auto found = names->find(name);
  return found != names->end() ? *found : *names->emplace(name).first;
}

Lasting<std::vector<Ref<Animator>>> animators;  // all that have been active, in order of creation
}  // namespace

struct Animator::Playback {
  struct Layer {
    int state = -1;
    std::string_view name;  // as given to Play
    bool unknown = false;   // no state has that name: the picture rests
    const ClipData* clip = nullptr;
    double time = 0;  // lengths of the clip
    bool shown = true, bound = false;
    std::vector<TrackTarget> targets;  // one for each track of the clip

    float Seconds() const { return float(clip->loop ? time - std::floor(time) : std::min(time, 1.)) * clip->length; }
  };

  // What `source` was made from: the animator's fields, or the controller of the figure on its object.
  Shared<Controller> controller;
  std::string states;
  Shared<ControllerData> source;
  Ref<Figure> figure;  // whose bones the clips move; none: objects
  std::vector<Layer> layers;
  std::vector<std::pair<std::string, bool>> bools;
  std::vector<OwnEvent> events;
  std::vector<std::string> muted;  // clips whose authored events are cleared
  std::vector<Moved> moved;
  FigurePose before;  // the picture that a change of state blends from
  float mixLeft = 0;
  bool asleep = true;

  Layer& At(int i) {
    if (i >= int(layers.size())) layers.resize(std::size_t(i) + 1);
    return layers[std::size_t(i)];
  }

  void Enter(int layer, int state, std::string_view name, double time) {
    Layer& l = At(layer);
    l.state = state;
    l.name = name;
    l.unknown = false;
    l.clip = source->layers[std::size_t(layer)].states[std::size_t(state)].clip;
    l.time = time;
    l.shown = l.bound = false;
  }

  void Restart() {
    layers.clear();
    mixLeft = 0;
    if (!source) return;
    for (std::size_t i = 0; i < source->layers.size(); ++i) {
      auto& l = source->layers[i];
      if (l.states.empty())
        At(int(i));
      else
        Enter(int(i), l.start, Kept(l.states[std::size_t(l.start)].name), 0);
    }
  }

  int Successor(int layer) const {  // the state that follows by itself, or -1
    const Layer& l = layers[std::size_t(layer)];
    if (l.state < 0 || l.unknown) return -1;
    auto& next = source->layers[std::size_t(layer)].states[std::size_t(l.state)].next;
    return next.empty() ? -1 : source->Find(next, layer);
  }
};

Animator::~Animator() { delete playback_; }

Animator::Playback& Animator::Now() const {
  if (!playback_) playback_ = new Playback;
  Playback& p = *playback_;
  const bool active = GetObject().ActiveInTree();
  Shared<ControllerData> source = p.source;
  Shared<Controller> base = controller;
  if (!base)
    if (Ref<Figure> figure = Get<Figure>(); figure && figure->GetBody().hero)
      base = figure->GetBody().hero->rig->controller.Get();
  if (base != p.controller || states != p.states) {
    p.controller = base;
    p.states = states;
    source =
        states.empty() ? Shared<ControllerData>(static_cast<ControllerData*>(base.Get())) : WithStates(base, states);
  }
  if (source != p.source) {
    p.source = source;
    p.figure = source && source->ofFigure ? Get<Figure>() : Ref<Figure>();
    if (active)
      p.Restart();
    else
      p.layers.clear();
  }
  if (!active)
    p.asleep = true;
  else if (p.asleep) {
    p.asleep = false;
    p.Restart();
  }
  return p;
}

void Animator::OnCreate() { animators->push_back(*this); }

void Animator::OnEnable() { Now(); }

void Animator::OnDisable() {
  if (!GetObject().ActiveInTree() && playback_) playback_->asleep = true;
}

// ---- what game code asks for ----------------------------------------------------------------------------------------
void Animator::Play(std::string_view state, int layer, float time) {
  Playback& p = Now();
  if (layer < 0)
    for (layer = 0; p.source && layer + 1 < int(p.source->layers.size()) && p.source->Find(state, layer) < 0;) ++layer;
  const int found = p.source ? p.source->Find(state, layer) : -1;
  Playback::Layer& l = p.At(layer);
  if (found < 0) {
    static Lasting<std::set<std::string>> said;
    if (p.source && said->insert(p.source->name + "/" + std::string(state)).second)
      Log::Error("controller " + p.source->name + " has no state \"" + std::string(state) +
                 "\": " + GetObject().Path());
    l.name = Kept(state);
    l.unknown = true;
    l.time = 1;
    l.shown = true;
    return;
  }
  if (p.asleep) {  // nobody sees it: done
    p.Enter(layer, found, Kept(state), 1);
    l.shown = true;
    return;
  }
  const bool change = l.state != found || l.unknown;
  if (time == keep) {
    if (!change) {
      l.name = Kept(state);
      return;
    }
    time = 0;
  }
  if (!std::isfinite(time)) time = 0;
  if (change && l.shown && l.state >= 0 && time < 1 && p.figure && p.source->mix > 0) {
    p.before = p.figure->GetBody().pose;
    p.mixLeft = p.source->mix;
  }
  p.Enter(layer, found, Kept(state), double(time));
}

void Animator::Trigger(std::string_view state) {
  Playback& p = Now();
  for (std::size_t i = 0; p.source && i < p.source->layers.size(); ++i)
    if (p.source->Find(state, int(i)) >= 0) return Play(state, int(i), 0);
}

void Animator::SetBool(std::string_view name, bool value) {
  Playback& p = Now();
  for (auto& [n, v] : p.bools)
    if (n == name) {
      v = value;
      return;
    }
  p.bools.emplace_back(name, value);
}

bool Animator::GetBool(std::string_view name) const {
  for (auto& [n, v] : Now().bools)
    if (n == name) return v;
  return false;
}

StateInfo Animator::State(int layer) const {
  Playback& p = Now();
  if (layer < 0 || layer >= int(p.layers.size())) return {"", 1, 0};
  auto& l = p.layers[std::size_t(layer)];
  return {l.name, float(p.asleep ? std::max(l.time, 1.) : l.time), l.clip && !l.unknown ? l.clip->length : 1 / 60.f};
}

bool Animator::Pending(int layer) const {
  Playback& p = Now();
  return !p.asleep && layer >= 0 && layer < int(p.layers.size()) && !p.layers[std::size_t(layer)].shown;
}

bool Animator::Finished(int layer) const {
  Playback& p = Now();
  if (!p.source || p.asleep || layer < 0 || layer >= int(p.layers.size())) return true;
  auto& l = p.layers[std::size_t(layer)];
  return l.state < 0 || l.unknown || (l.shown && l.time >= 1 && p.Successor(layer) < 0);
}

bool Animator::HasState(std::string_view state, int layer) const {
  Playback& p = Now();
  return p.source && p.source->Find(state, layer) >= 0;
}

int Animator::Layer(std::string_view name) const {
  Playback& p = Now();
  return p.source ? p.source->FindLayer(name) : name == "Base Layer" ? 0 : -1;
}

std::vector<const Clip*> Animator::Clips() const {
  std::vector<const Clip*> clips;
  Playback& p = Now();
  if (p.source)
    for (auto& l : p.source->layers)
      for (auto& s : l.states)
        if (s.clip && std::find(clips.begin(), clips.end(), s.clip) == clips.end()) clips.push_back(s.clip);
  return clips;
}

const Clip* Animator::FindClip(std::string_view part, bool anyCase) const {
  auto same = [anyCase](char a, char b) {
    auto low = [](char c) { return c >= 'A' && c <= 'Z' ? char(c | 32) : c; };
    return anyCase ? low(a) == low(b) : a == b;
  };
  for (auto* c : Clips())
    if (std::search(c->name.begin(), c->name.end(), part.begin(), part.end(), same) != c->name.end() || part.empty())
      return c;
  return nullptr;
}

const Clip* Animator::Playing(int layer) const {
  Playback& p = Now();
  if (layer < 0 || layer >= int(p.layers.size()) || p.layers[std::size_t(layer)].unknown) return nullptr;
  return p.layers[std::size_t(layer)].clip;
}

void Animator::AddEvent(std::string_view clip, float seconds, Callback<void()> call) {
  Now().events.push_back({std::string(clip), seconds, std::move(call)});
}

void Animator::ClearEvents(std::string_view clip) {
  Playback& p = Now();
  std::erase_if(p.events, [&](auto& e) { return e.clip == clip; });
  if (std::find(p.muted.begin(), p.muted.end(), clip) == p.muted.end()) p.muted.emplace_back(clip);
}

// ---- the pass over all animators ------------------------------------------------------------------------------------
struct AnimatorPass {
  using Playback = Animator::Playback;
  using Layer = Playback::Layer;
  std::vector<Switch> switches;
  std::vector<Shout> shouts;

  // Events between two times of a layer, measured in lengths of its clip. `first`: one at exactly `from` counts too.
  void Collect(Animator& a, Playback& p, const Layer& l, double from, double to, bool first, float speed) {
    if (!l.clip) return;
    const ClipData& clip = *l.clip;
    auto at = [&](float seconds, auto&& add) {
      const double place = double((seconds < 0 ? clip.length : seconds) / clip.length);
      for (double round = clip.loop ? std::max(0., std::floor(from - place)) : 0; round + place <= to; ++round) {
        const double time = round + place;
        if (time > from || (first && time == from))
          add(float(time - from) * clip.length / std::max(speed, 1e-6f), place == 0);
        if (!clip.loop) break;
      }
    };
    if (!clip.events.empty() && std::find(p.muted.begin(), p.muted.end(), clip.name) == p.muted.end())
      for (auto& e : clip.events)
        at(e.time, [&](float after, bool begins) { shouts.push_back({after, begins, a, &e, {}}); });
    for (auto& e : p.events)
      if (e.clip == clip.name)
        at(e.time, [&](float after, bool begins) { shouts.push_back({after, begins, a, nullptr, e.call}); });
  }

  void Advance(Animator& a, Playback& p, int layer, float seconds) {
    Layer& l = p.layers[std::size_t(layer)];
    if (l.state < 0) return;
    if (!l.shown) {  // the first picture is exactly the time asked for
      l.shown = true;
      Collect(a, p, l, l.time, l.time, true, 1);
      return;
    }
    if (l.unknown || seconds <= 0) return;
    const float length = l.clip ? l.clip->length : 1 / 60.f;
    const double time = l.time + double(seconds / length);
    const int next = l.time >= 1 ? p.Successor(layer) : -1;
    if (next < 0) {
      Collect(a, p, l, l.time, time, false, a.speed);
      l.time = time;
      return;
    }
    const float rest = float(time - 1) * length;  // it begins with the time left over
    p.Enter(layer, next, Kept(p.source->layers[std::size_t(layer)].states[std::size_t(next)].name), 0);
    l.shown = true;
    l.time = l.clip ? double(rest / l.clip->length) : 1;
    Collect(a, p, l, 0, l.time, true, a.speed);
  }

  static Motion& MotionOf(Playback& p, const Ref<Object>& object) {
    for (auto m = p.moved.rbegin(); m != p.moved.rend(); ++m)
      if (m->object == object) {
        m->used = true;
        return m->motion;
      }
    p.moved.push_back({object, {}, true});
    return p.moved.back().motion;
  }

  static void Bind(Animator& a, Layer& l) {
    l.bound = true;
    l.targets.assign(l.clip->tracks.size(), {});
    for (std::size_t i = 0; i < l.targets.size(); ++i) {
      auto& track = l.clip->tracks[i];
      TrackTarget& t = l.targets[i];
      t.object = track.target == "." ? Ref<Object>(a.GetObject()) : a.Child(track.target);
      if (!t.object) continue;
      if (track.property == Property::Fill) t.component = t.object->Get<Image>();
      if (track.property == Property::Sprite) {
        t.component = t.object->Get<Image>();
        if (!t.component) t.component = t.object->Get<engine::Sprite>();
      }
      if (track.property != Property::Field) continue;
      for (auto* c : t.object->Components())
        if (c->GetType().name == track.component || c->GetType().name.ends_with("." + track.component)) {
          t.component = *c;
          break;
        }
      if (t.component) t.field = t.component->GetType().FindField(track.field);
      if (t.field && t.field->value->kind != Kind::Float && t.field->value->kind != Kind::Int &&
          t.field->value->kind != Kind::Bool)
        t.field = nullptr;
    }
  }

  static void SetNumber(Component& c, const Field& field, float v) {
    void* at = reinterpret_cast<char*>(&c) + field.offset;
    const ValueType& type = *field.value;
    if (type.kind == Kind::Bool)
      *static_cast<bool*>(at) = v > .5f;
    else if (type.kind == Kind::Float && type.size == sizeof(float))
      *static_cast<float*>(at) = v;
    else if (type.kind == Kind::Float)
      *static_cast<double*>(at) = double(v);
    // little-endian.
    else {
      auto whole = std::int64_t(std::floor(v + .5f));
      __builtin_memcpy(at, &whole, type.size);
    }
  }

  // Shows the present moment of every layer: on the figure, or as shares that ShareOut puts together.
  void Show(Animator& a, Playback& p) {
    if (p.figure) {
      auto& body = p.figure->GetBody();
      if (!body.hero || p.controller.Get() != body.hero->rig->controller.Get()) return;
      body.pose.Rest(*body.hero->rig);
      for (auto& l : p.layers)
        if (l.state >= 0 && l.clip) body.pose.Apply(*l.clip, l.Seconds());
      if (p.mixLeft > 0) body.pose.BlendFrom(p.before, 1 - p.mixLeft / p.source->mix);
      return;
    }
    for (auto& m : p.moved) {
      m.motion = {};
      m.used = false;
    }
    for (auto& l : p.layers) {
      if (l.state < 0 || !l.clip) continue;
      if (!l.bound) Bind(a, l);
      const float seconds = l.Seconds();
      for (std::size_t i = 0; i < l.targets.size(); ++i) {
        TrackTarget& t = l.targets[i];
        const Track& track = l.clip->tracks[i];
        if (!t.object) continue;
        switch (track.property) {
          case Property::X: MotionOf(p, t.object).offset.x += track.At(seconds); break;
          case Property::Y: MotionOf(p, t.object).offset.y += track.At(seconds); break;
          case Property::Turn: MotionOf(p, t.object).rotation += track.At(seconds); break;
          case Property::Scale: {
            Motion& m = MotionOf(p, t.object);
            m.scale = m.scale * track.At(seconds);
            break;
          }
          case Property::ScaleX: MotionOf(p, t.object).scale.x *= track.At(seconds); break;
          case Property::ScaleY: MotionOf(p, t.object).scale.y *= track.At(seconds); break;
          case Property::Opacity: MotionOf(p, t.object).opacity *= std::max(0.f, track.At(seconds)); break;
          case Property::Tint: {
            Motion& m = MotionOf(p, t.object);
            m.tint = m.tint * track.ColourAt(seconds);
            break;
          }
          case Property::Active: switches.push_back({t.object, track.At(seconds) > .5f}); break;
          case Property::Fill:
            if (t.component) static_cast<Image&>(*t.component).fill = track.At(seconds);
            break;
          case Property::Field:
            if (t.component && t.field) SetNumber(*t.component, *t.field, track.At(seconds));
            break;
          case Property::Sprite: {
            const int word = int(track.At(seconds));
            if (!t.component || word == t.word) break;
            t.word = word;
            auto picture = Picture::Find(track.words[std::size_t(word)]);
            if (t.component->GetType().Is(TypeOf<Image>()))
              static_cast<Image&>(*t.component).picture = picture;
            else
              static_cast<engine::Sprite&>(*t.component).picture = picture;
            break;
          }
          case Property::Show: break;  // of figures
        }
      }
    }
  }

  // An object may be moved by several animators, its own and its parents': their shares add up, also those of disabled
  // ones.
  static void ShareOut() {
    for (auto& a : *animators)
      if (a && a->playback_)
        for (auto& m : a->playback_->moved)
          if (m.object) {
            Motion& to = m.object->motion;
            Vec2 push = to.push;
            to = {};
            to.push = push;
          }
    for (auto& a : *animators)
      if (a && a->playback_) {
        for (auto& m : a->playback_->moved)
          if (m.used && m.object) {
            Motion& to = m.object->motion;
            to.offset += m.motion.offset;
            to.rotation += m.motion.rotation;
            to.scale = {to.scale.x * m.motion.scale.x, to.scale.y * m.motion.scale.y};
            to.opacity *= m.motion.opacity;
            to.tint = to.tint * m.motion.tint;
          }
        std::erase_if(a->playback_->moved, [](const Moved& m) { return !m.used || !m.object; });
      }
  }

  void Settle() {
    for (auto& s : switches)
      if (s.object && s.object->Active() != s.on) s.object->SetActive(s.on);
    switches.clear();
  }

  void Step(Animator& a) {
    Playback& p = a.Now();
    if (!a.Running() || !p.source) return;
    const float delta = a.unscaled ? std::min(Clock::unscaledDelta, Clock::maxDelta) : Clock::delta;
    for (auto& r : p.source->rules)
      for (auto& [name, value] : p.bools)
        if (name == r.parameter && value == r.wanted && a.State(r.layer).name != r.state) a.Play(r.state, r.layer, 0);
    const auto before = long(shouts.size());
    for (std::size_t i = 0; i < p.layers.size(); ++i) Advance(a, p, int(i), delta * a.speed);
    // A round ends before the next one begins.
    std::stable_sort(shouts.begin() + before, shouts.end(), [](const Shout& a, const Shout& b) {
      return a.after < b.after || (a.after == b.after && !a.begins && b.begins);
    });
    p.mixLeft -= delta;
    Show(a, p);
  }

  static void Run() {
    std::erase_if(*animators, [](auto& a) { return !a; });
    AnimatorPass pass;
    for (auto& a : *animators) pass.Step(*a);
    ShareOut();
    // Only now may game code run: it can play, destroy and switch anything.
    pass.Settle();
    for (auto& s : pass.shouts)
      if (s.animator) try {
          if (s.event) {
            Argument argument = ToArgument(s.event->argument);
            argument.given = !argument.text.empty();
            float n;
            if (ReadNumber(argument.text, n)) argument.number = double(n);
            s.animator->GetObject().Call(s.event->method, argument);
          } else
            s.call();
        } catch (...) {
          ReportException("an event of a clip");
        }
  }

  // An animator that was played or woken after this frame's pass is drawn at its start, and stays pending.
  static void Preview() {
    AnimatorPass pass;
    bool any = false;
    for (auto& a : *animators) {
      if (!a || !a->Running()) continue;
      Playback& p = a->Now();
      if (!p.source || std::all_of(p.layers.begin(), p.layers.end(), [](const Layer& l) { return l.shown; })) continue;
      pass.Show(*a, p);
      any = true;
    }
    if (!any) return;
    ShareOut();
    pass.Settle();
  }
};

static const Loop::Hook animatorPass(Phase::Animate, &AnimatorPass::Run, 0);
static const Loop::Hook animatorPreview(Phase::Layout, &AnimatorPass::Preview, -100);
}  // namespace engine
