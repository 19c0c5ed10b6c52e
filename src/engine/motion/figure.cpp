// Figures: heroes, guests and enemies that move.
#include <algorithm>
#include <cmath>
#include <numbers>
#include <set>
#include "engine/draw/batch.h"
#include "engine/draw/pictures.h"
#include "engine/motion/figure_body.h"

namespace engine {
REGISTER(FigureColour, void)
REGISTER(Figure, Renderer)
REGISTER(BoneFollower, Component)

Figure::~Figure() { delete body_; }

Figure::Body& Figure::GetBody() const {
  if (!body_) body_ = new Body;
  if (body_->id != hero || !body_->hero) {
    const bool asked = body_->id == hero && !hero.empty();  // and there is none
    body_->id = hero;
    if (asked || hero.empty()) return *body_;
    body_->hero = Hero::Find(hero);
    if (!body_->hero) {  // another costume, or somebody else, is better than nobody
      static Lasting<std::set<std::string>> said;
      if (said->insert(hero).second) Log::Error("the cast has no \"" + hero + "\"");
      const std::string who = hero.substr(0, hero.find_first_of("_/"));
      auto all = Hero::All();
      for (auto& id : all)
        if (id.starts_with(who) && !body_->hero) body_->hero = Hero::Find(id);
      if (!body_->hero && !all.empty()) body_->hero = Hero::Find(all.front());
    }
    if (body_->hero) body_->pose.Rest(*body_->hero->rig);
  }
  return *body_;
}

namespace {
// From the drawing to the units of the figure's object: y up, 0 at the point on the ground.
Vec2 ToObject(const Rig& rig, Vec2 v) { return {(v.x - rig.ground.x) / rig.unit, (rig.ground.y - v.y) / rig.unit}; }

// "prop_n, cape".
bool Lists(std::string_view names, std::string_view name) {
  for (std::size_t at = 0; (at = names.find(name, at)) != names.npos; at += name.size()) {
    auto ends = [&](std::size_t i) { return i >= names.size() || names[i] == ' ' || names[i] == ','; };
    if ((at == 0 || ends(at - 1)) && ends(at + name.size())) return true;
  }
  return false;
}
}  // namespace

void Figure::Draw(Painter& painter) {
  Body& body = GetBody();
  if (!body.hero) return;
  Hero& h = *body.hero;
  const auto turns = body.pose.Solve(*h.rig, h.build);
  const Material* look = replacement ? replacement.Get() : material.Get();
  for (std::size_t i = 0; i < h.rig->slots.size(); ++i) {
    auto& slot = h.rig->slots[i];
    auto& shown = body.pose.slots[i];
    if (shown.opacity <= 0 || (!without.empty() && Lists(without, slot.name))) continue;
    const Turn& turn = turns[std::size_t(slot.bone)];
    if (std::abs(turn.a * turn.d - turn.b * turn.c) < 1e-6f) continue;  // scaled to nothing
    const Hero::Part* part = h.Show(int(i), shown.look, half);
    if (!part) continue;
    Colour tint = colour * shown.tint;
    tint.a *= std::min(shown.opacity, 1.f);
    for (auto& c : colours)
      if (c.picture == part->name) tint = tint * c.colour;
    if (tint.a <= 0) continue;
    const Vec2 a = part->at, b = a + part->size;
    auto corner = [&](float x, float y) { return ToObject(*h.rig, turn({x, y})); };
    painter.Draw(*part->picture, {corner(a.x, b.y), corner(a.x, a.y), corner(b.x, a.y), corner(b.x, b.y)}, look, tint);
  }
}

Task Figure::Prepare() {
  Hero* hero = GetBody().hero;
  if (!hero) co_return;
  if (hero->Order()) {
    constexpr int kStepped = 5;  // frames: so that every run is the same, whatever the machine
    for (int frame = 0; Loop::Stepped() ? frame < kStepped : !hero->Ready(); ++frame) co_await NextFrame();
  }
  const float scale = PictureScale() / 2;  // as figures usually stand; a close-up needs only a few parts
  for (int slot = 0; slot < std::ssize(hero->rig->slots); ++slot) {
    const auto& place = hero->rig->slots[std::size_t(slot)];
    if (Lists(without, place.name)) continue;
    for (const int look : place.shows)
      if (const Hero::Part* part = hero->Show(slot, look, half)) Pictures::Prepare(*part->picture, scale);
  }
  co_await NextFrame();  // one figure a frame
}

Vec3 Figure::Bone(std::string_view name) const {
  const Body& body = GetBody();
  const int bone = body.hero ? body.hero->rig->FindBone(name) : -1;
  if (bone < 0) return GetObject().Position();
  const Rig& rig = *body.hero->rig;
  const Turn turn = body.pose.Solve(rig, body.hero->build)[std::size_t(bone)];
  return (GetObject().World() * Pose{ToObject(rig, turn(body.hero->build[std::size_t(bone)].joint)), {}, {1, 1, 1}})
      .position;
}

void Figure::SetColour(std::string_view picture, Colour c) {
  for (auto& known : colours)
    if (known.picture == picture) {
      known.colour = c;
      return;
    }
  colours.push_back({std::string(picture), c});
}

// ---- followers ------------------------------------------------------------------------------------------------------
static Lasting<std::vector<Ref<BoneFollower>>> followers;

void BoneFollower::OnCreate() { followers->push_back(*this); }

static void MoveFollowers() {
  std::erase_if(*followers, [](auto& f) { return !f; });
  for (auto& f : *followers) {
    if (!f->Running() || !f->of) continue;
    const Figure::Body& body = f->of->GetBody();
    const int bone = body.hero ? body.hero->rig->FindBone(f->bone) : -1;
    if (bone < 0) continue;
    Object& object = f->GetObject();
    object.SetPosition(f->of->Bone(f->bone));
    if (!f->turn) continue;
    const Turn turn = body.pose.Solve(*body.hero->rig, body.hero->build)[std::size_t(bone)];
    const float degrees = -std::atan2(turn.b, turn.a) * 180 / std::numbers::pi_v<float>;
    Pose world = object.World();
    world.rotation = f->of->GetObject().World().rotation * Quat::Degrees({0, 0, degrees});
    object.SetWorld(world);
  }
}

static const Loop::Hook moveFollowers(Phase::Animate, &MoveFollowers, 10);  // after the animator pass
}  // namespace engine
