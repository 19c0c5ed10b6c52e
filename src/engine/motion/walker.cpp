// Walkers: they follow their paths, go round each other and never walk into an obstacle.
#include <algorithm>
#include <cmath>
#include "engine/motion/floor_grid.h"

namespace engine {
REGISTER(Walker, Component)

static Lasting<std::vector<Ref<Walker>>> walkers;

void Walker::OnCreate() { walkers->push_back(*this); }

void Walker::SetPath(Path path) {
  path_ = std::move(path);
  next_ = 0;
}

void Walker::ClearPath() { SetPath({}); }

Vec2 Walker::Velocity() const { return Running() ? velocity_ : Vec2(); }

float Walker::Remaining() const {
  if (next_ >= path_.size()) return 0;
  const Vec3 at = GetObject().Position();
  float way = Distance(Vec2(at.x, at.z), path_[next_]);
  for (std::size_t i = next_; i + 1 < path_.size(); ++i) way += Distance(path_[i], path_[i + 1]);
  return way;
}

// All walkers during one frame.
class Crowd {
 public:
  static void Run() {
    std::erase_if(*walkers, [](auto& w) { return !w; });
    if (walkers->empty() || Clock::delta <= 0) return;
    Crowd().Step(Clock::delta);
  }

 private:
  struct Member {
    Walker& w;
    Vec2 at;
    bool moved = false;

    bool Busy() const { return !w.stopped && w.next_ < w.path_.size(); }
  };

  WalkGrid& grid = TheGrid();
  std::vector<Member> all;  // the enabled ones: nobody minds the others

  void Step(float seconds) {
    for (auto& w : *walkers) {
      if (!w->Running()) {
        w->velocity_ = {};
        continue;
      }
      const Vec3 at = w->GetObject().Position();
      all.push_back({*w, {at.x, at.z}});
    }
    for (auto& m : all) ChooseSpeed(m, seconds);
    for (auto& m : all) {
      LookAgain(m, seconds);
      Move(m, m.w.velocity_ * seconds);
    }
    KeepApart(seconds);
    for (auto& m : all)
      if (m.moved) {
        const Vec3 at = m.w.GetObject().Position();
        m.w.GetObject().SetPosition({m.at.x, at.y, m.at.y});
      }
  }

  void ChooseSpeed(Member& m, float seconds) {
    Walker& w = m.w;
    Vec2 wish;
    if (m.Busy()) {
      while (w.next_ + 1 < w.path_.size() && Distance(w.path_[w.next_], m.at) < .12f) ++w.next_;
      const Vec2 way = w.path_[w.next_] - m.at;
      const float length = Length(way);
      if (w.Remaining() > w.stoppingDistance && length > 1e-5f)
        wish = way * (w.speed * std::min(1.f, length / (w.speed * seconds)) / length);
      // Hemmed in for two thirds of a second, it walks through the others for one second. Without that, threes in a
      // narrow place block each other for good.
      w.through_ -= seconds;
      if (w.through_ < -2 / 3.f) {
        w.through_ = Distance(m.at, w.mark_) < .25f * w.speed ? 1 : 0;
        w.mark_ = m.at;
      }
    }
    if (Length(wish) > .01f && w.through_ <= 0) wish = Steer(m, wish);
    const Vec2 change = wish - w.velocity_;
    const float size = Length(change), most = w.acceleration * seconds;
    w.velocity_ = size <= most ? wish : w.velocity_ + change * (most / size);
  }

  // The speed nearest to the wish that meets nobody soon.
  Vec2 Steer(const Member& m, Vec2 wish) {
    constexpr float sight = 1.6f;  // units, and seconds
    const Walker& w = m.w;
    std::vector<const Member*> others;
    // The rest gives way.
    for (auto& o : all)
      if (&o.w != &w && Distance(o.at, m.at) < sight && !(o.Busy() && o.w.priority > w.priority)) others.push_back(&o);
    if (others.empty()) return wish;
    const float speed = Length(wish), ahead = std::atan2(wish.y, wish.x);
    auto& free = grid.Free(w.radius);
    Vec2 best = wish;
    float least = 1e9f;
    for (float part : {1.f, .5f, 0.f})
      for (float turn : {0.f, .45f, -.45f, .9f, -.9f, 1.4f, -1.4f, 2.f, -2.f}) {
        const Vec2 v = Vec2(std::cos(ahead + turn), std::sin(ahead + turn)) * (speed * part);
        float cost = std::abs(turn) * .5f + (1 - part) * .9f;
        if (part > 0 && !grid.FreeAt(free, m.at + v * .3f)) cost += 4;
        for (auto* o : others) {
          const Vec2 away = o->at - m.at, towards = v - o->w.velocity_;
          const float reach = w.radius + o->w.radius, distance = Length(away);
          const float closing = towards.x * away.x + towards.y * away.y,
                      pace = towards.x * towards.x + towards.y * towards.y;
          if (distance < reach) {
            if (closing > 0) cost += 3 * (reach - distance) / reach + 1;
            continue;
          }
          if (closing <= 0 || pace < 1e-6f) continue;
          const float soon = closing / pace;
          if (soon < sight && Length(away - towards * soon) < reach) cost += sight - soon;
        }
        if (cost < least) {
          least = cost;
          best = v;
        }
        if (part == 0) break;
      }
    return best;
  }

  // Three times a second: pushed off its way, it looks for a new one.
  void LookAgain(Member& m, float seconds) {
    Walker& w = m.w;
    if (!m.Busy() || (w.looked_ += seconds) < 1 / 3.f) return;
    w.looked_ = 0;
    if (grid.Straight(grid.Free(w.radius * .8f), m.at, w.path_[w.next_])) return;
    Path path;
    if (grid.Find(m.at, w.path_.back(), w.radius, path) != PathStatus::invalid) w.SetPath(std::move(path));
  }

  void Move(Member& m, Vec2 by) {
    if (by == Vec2()) return;
    for (Vec2 step : {by, Vec2(by.x, 0), Vec2(0, by.y)})  // along the wall when the straight way is blocked
      if (grid.MayGo(m.at, m.at + step)) {
        m.at += step;
        m.moved = true;
        return;
      }
  }

  void KeepApart(float seconds) {
    for (std::size_t i = 0; i < all.size(); ++i)
      for (std::size_t j = i + 1; j < all.size(); ++j) {
        Member &a = all[i], &b = all[j];
        Vec2 way = b.at - a.at;
        float distance = Length(way);
        const float apart = (a.w.radius + b.w.radius) * .9f;
        if (distance >= apart || (!a.Busy() && !b.Busy()) || a.w.through_ > 0 || b.w.through_ > 0) continue;
        Member& gives = !a.Busy() ? b : !b.Busy() ? a : a.w.priority > b.w.priority ? a : b;
        if (distance < 1e-4f) {
          way = {1, 0};
          distance = 1;
        }
        Move(gives, way * ((&gives == &a ? -1 : 1) * std::min(apart - distance, .8f * seconds) / distance));
      }
  }
};

static const Loop::Hook walk(Phase::Animate, &Crowd::Run, -10);  // before the animator pass
}  // namespace engine
