// The cast: recipes, and the pictures made from them.
#include <librsvg/rsvg.h>
#include <algorithm>
#include <chrono>
#include <cmath>
#include <future>
#include <mutex>
#include <optional>
#include <set>
#include "engine/core/library.h"
#include "engine/core/scene_watch.h"
#include "engine/draw/pixels.h"
#include "engine/motion/figure_body.h"

namespace engine {
// ---- recipes --------------------------------------------------------------------------------------------------------
namespace {
struct Cast {
  std::map<std::string, Hero, std::less<>> heroes;
  std::vector<std::string> order;
  Cast();
};

Lasting<Cast> cast;

Cast::Cast() {
  WordFile file("figures/cast.txt", ReadShipped("figures/cast.txt"));
  std::map<std::string, std::map<std::string, std::string, std::less<>>, std::less<>> kits;
  for (auto& line : file.lines) {
    const bool kit = line.At(0) == "kit";
    if ((!kit && line.At(0) != "hero") || line.words.size() < 3) {
      file.Wrong(line, "a kit or a hero is expected");
      continue;
    }
    std::map<std::string, std::string, std::less<>> words;
    for (std::size_t i = kit ? 2 : 3; i < line.words.size(); ++i) {
      const std::string& word = line.words[i];
      if (auto is = word.find('='); is != word.npos)
        words[word.substr(0, is)] = word.substr(is + 1);
      else if (auto k = kits.find(word); k != kits.end())
        for (auto& [key, value] : k->second) words[key] = value;
      else
        file.Wrong(line, "no earlier kit \"" + word + "\"");
    }
    if (kit) {
      kits[line.At(1)] = std::move(words);
      continue;
    }
    auto [place, fresh] = heroes.try_emplace(line.At(1));
    if (!fresh) {
      file.Wrong(line, "a second hero \"" + line.At(1) + "\"");
      continue;
    }
    order.push_back(line.At(1));
    place->second.id = line.At(1);
    place->second.name = line.At(2);
    place->second.words = std::move(words);
  }
}

std::string Css(Colour c) {
  auto part = [](float v) { return int(std::clamp(v, 0.f, 1.f) * 255 + .5f); };
  char text[8];
  std::snprintf(text, sizeof text, "#%02x%02x%02x", part(c.r), part(c.g), part(c.b));
  return text;
}

// Fills, outlines and gradients of a hero: each colour with its shade, far side, light and dark.
std::string ColourSheet(const Hero& hero) {
  constexpr std::pair<const char*, const char*> usual[] = {
      {"skin", "#ffe2cf"}, {"hair", "#f6b73c"}, {"eye", "#3f7fd0"},  {"main", "#ee5a8a"}, {"sub", "#ffffff"},
      {"trim", "#ffd34d"}, {"legs", "#4a4f7a"}, {"shoe", "#7a4a3a"}, {"ink", "#3b2338"}};
  auto own = [&](const std::string& name, const char* otherwise) {
    Colour c(otherwise);
    if (auto w = hero.words.find("c." + name); w != hero.words.end() && !Colour::Parse(w->second, c))
      Log::Error("cast: " + hero.id + ": \"" + w->second + "\" is no colour");
    return c;
  };
  const Colour ink = own("ink", "#3b2338");
  std::string sheet;
  auto rule = [&](const std::string& name, Colour c) {
    std::string v = Css(c);
    sheet +=
        "." + name + "{fill:" + v + "}.line-" + name + "{stroke:" + v + "}.stop-" + name + "{stop-color:" + v + "}\n";
  };
  for (auto& [name, otherwise] : usual) {
    const Colour c = own(name, otherwise);
    rule(name, c);
    rule(std::string(name) + "-s", Lerp(c, {c.r * .62f, c.g * .52f, c.b * .72f}, .62f));
    rule(std::string(name) + "-f", Lerp(c, ink, .17f));
    rule(std::string(name) + "-l", Lerp(c, {1, 1, 1}, .38f));
    rule(std::string(name) + "-d", Lerp(c, ink, .72f));
  }
  return sheet;
}
}  // namespace

Hero* Hero::Find(std::string_view id) {
  auto found = cast->heroes.find(id);
  if (found == cast->heroes.end()) return nullptr;
  Hero& hero = found->second;
  if (!hero.rig) {
    auto word = hero.words.find("rig");
    hero.rig = Rig::Find(word == hero.words.end() ? "chibi" : word->second);
    if (!hero.rig) return nullptr;
    for (auto& bone : hero.rig->bones) hero.build.push_back({{1, 1}, bone.joint});
    for (auto& joint : hero.rig->joints)
      if (auto w = hero.words.find(joint.word); w != hero.words.end() && w->second == joint.style)
        hero.build[std::size_t(joint.bone)].joint = joint.at;
    for (auto& [key, value] : hero.words)
      if (key.starts_with("b.")) {
        const int bone = hero.rig->FindBone(key.substr(2));
        auto comma = value.find(',');
        Vec2 size;
        if (bone < 0 || !ReadNumber(value.substr(0, comma), size.x) ||
            !ReadNumber(comma == value.npos ? value : value.substr(comma + 1), size.y))
          Log::Error("cast: " + hero.id + ": " + key + "=" + value);
        else
          hero.build[std::size_t(bone)].size = size;
      }
  }
  return &hero;
}

std::vector<std::string> Hero::All() { return cast->order; }

// ---- pictures ----
namespace {
// The groups of the drawing that the clips can show of this hero.
std::set<std::string> ShownGroups(const Hero& hero) {
  const Rig& rig = *hero.rig;
  std::set<std::string> groups;
  for (auto& slot : rig.slots) {
    auto style = hero.words.find(slot.style);
    for (int look : slot.shows)
      if (auto g = rig.GroupOf(slot, style == hero.words.end() ? "" : style->second, rig.looks[std::size_t(look)]);
          !g.empty())
        groups.insert(std::move(g));
  }
  return groups;
}

// The drawing with those groups and what they use, and no others: a tenth of the time to parse.
std::string DrawingText(const Hero& hero, std::set<std::string> groups) {
  const Rig& rig = *hero.rig;
  std::vector<std::string> open(groups.begin(), groups.end());
  while (!open.empty()) {
    std::string g = std::move(open.back());
    open.pop_back();
    for (auto& n : rig.groups.find(g)->second.needs)
      if (groups.insert(n).second) open.push_back(n);
  }
  std::string text = rig.head;
  auto end = text.find("</style>");
  text.insert(end == text.npos ? text.size() : end, ColourSheet(hero));
  // By name: no group is drawn over another one.
  for (auto& [name, group] : rig.groups)
    if (groups.contains(name)) text += group.text;
  return text + "\n</svg>";
}

// Where the groups of a rig's drawing have ink: the same for all heroes who wear them, whatever their colours. For all
// threads, and what is known never waits for a drawing that is in use.
class Inks {
 public:
  std::optional<RsvgRectangle> Find(const std::string& layer) const {
    const std::lock_guard lock(mutex_);
    const auto known = inks_.find(layer);
    return known == inks_.end() ? std::nullopt : std::optional(known->second);
  }

  void Add(const std::string& layer, const RsvgRectangle& ink) {
    const std::lock_guard lock(mutex_);
    inks_.emplace(layer, ink);
  }

 private:
  mutable std::mutex mutex_;
  std::map<std::string, RsvgRectangle> inks_;  // of the groups that were asked for
};

Lasting<std::map<const Rig*, std::shared_ptr<Inks>>> inksOfRigs;  // a rig lives as long as this table

std::shared_ptr<Inks> InksOf(const Rig& rig) {
  std::shared_ptr<Inks>& inks = (*inksOfRigs)[&rig];
  if (!inks) inks = std::make_shared<Inks>();
  return inks;
}

// A parsed drawing, which one thread at a time may use.
class Parsed {
 public:
  Parsed(RsvgHandle* svg, Vec2 size, std::shared_ptr<Inks> inks)
      : svg_(svg), view_{0, 0, double(size.x), double(size.y)}, inks_(std::move(inks)) {}

  Parsed(const Parsed&) = delete;

  ~Parsed() { g_object_unref(svg_); }

  // Where a group has ink; without a size when it has none.
  RsvgRectangle Ink(const std::string& layer) {
    if (const auto known = inks_->Find(layer)) return *known;
    RsvgRectangle ink{}, box{};
    {
      const std::lock_guard lock(mutex_);
      // A group that this hero never shows is not in its drawing, but in those of others.
      if (!rsvg_handle_get_geometry_for_layer(svg_, layer.c_str(), &view_, &ink, &box, nullptr)) return {};
    }
    inks_->Add(layer, ink);
    return ink;
  }

  // That area of one group.
  Pixels Draw(const std::string& layer, Vec2 at, Vec2 size, float scale) {
    const Vec2i pixelSize{std::max(1, int(std::ceil(size.x * scale))), std::max(1, int(std::ceil(size.y * scale)))};
    Pixels pixels{pixelSize, std::vector<std::uint8_t>(std::size_t(pixelSize.x) * std::size_t(pixelSize.y) * 4)};
    cairo_surface_t* surface = cairo_image_surface_create_for_data(pixels.rgba.data(), CAIRO_FORMAT_ARGB32, pixelSize.x,
                                                                   pixelSize.y, pixelSize.x * 4);
    cairo_t* cairo = cairo_create(surface);
    cairo_scale(cairo, pixelSize.x / double(size.x), pixelSize.y / double(size.y));
    cairo_translate(cairo, -double(at.x), -double(at.y));
    {
      const std::lock_guard lock(mutex_);
      rsvg_handle_render_layer(svg_, cairo, layer.c_str(), &view_, nullptr);
    }
    cairo_destroy(cairo);
    cairo_surface_flush(surface);
    cairo_surface_destroy(surface);
    // Cairo keeps blue first.
    for (std::size_t i = 0; i < pixels.rgba.size(); i += 4) std::swap(pixels.rgba[i], pixels.rgba[i + 2]);
    return pixels;
  }

 private:
  std::mutex mutex_;
  RsvgHandle* svg_;
  const RsvgRectangle view_;
  const std::shared_ptr<Inks> inks_;
};
}  // namespace

// Parsed it takes almost a megabyte, so it is closed when others have been shown since, and opened again when needed.
struct Hero::Drawing {
  explicit Drawing(const Hero& of) : hero(of) {}

  Drawing(const Drawing&) = delete;

  ~Drawing() { Close(); }

  // Begins to read it on another thread, unless it is there. measured: all that it shows is measured there too.
  void Order(bool measured) {
    if (svg_ || damaged_ || Ordered()) return;
    [[maybe_unused]] static const bool drawable = OpenLibraries({"rsvg-2"});
    std::set<std::string> groups = ShownGroups(hero);
    std::string text = DrawingText(hero, groups);
    if (!measured) groups.clear();
    reading_ =
        std::async(std::launch::async, &Read, std::move(text), hero.rig->size, InksOf(*hero.rig), std::move(groups));
  }

  // Until Open.
  bool Ordered() const { return reading_.valid(); }

  bool Ready() const { return !Ordered() || reading_.wait_for(std::chrono::seconds(0)) == std::future_status::ready; }

  // Waits for it. Null: it is damaged.
  const std::shared_ptr<Parsed>& Open() {
    used = Clock::frame;
    Order(false);
    if (!Ordered()) return svg_;
    auto [svg, wrong] = reading_.get();
    svg_ = std::move(svg);
    damaged_ = !svg_;
    if (svg_)
      Opened().push_back(this);
    else
      Log::Error("figure " + hero.id + ": " + wrong);
    return svg_;
  }

  const Hero& hero;
  std::uint64_t used = 0;  // in which frame

 private:
  static std::vector<Drawing*>& Opened() {
    static auto* all = new std::vector<Drawing*>;
    return *all;
  }

  void Close() {
    if (!svg_) return;
    svg_.reset();
    std::erase(Opened(), this);
  }

  static void CloseOldOnesInNewScene() {
    constexpr std::size_t kept = 8;  // a deck and some guests
    static SceneWatch scene;
    if (!scene.Changed()) return;
    std::ranges::sort(Opened(), std::greater(), &Drawing::used);
    while (Opened().size() > kept) Opened().back()->Close();
  }

  static const Loop::Hook closer;
  // The drawing, or what is wrong with it.
  using Result = std::pair<std::shared_ptr<Parsed>, std::string>;

  static Result Read(const std::string& text, Vec2 size, std::shared_ptr<Inks> inks,
                     const std::set<std::string>& measured) {
    GError* error = nullptr;
    if (auto* svg = rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(text.data()), text.size(), &error)) {
      auto drawing = std::make_shared<Parsed>(svg, size, std::move(inks));
      for (const std::string& group : measured) drawing->Ink("#" + group);
      return {std::move(drawing), ""};
    }
    std::string wrong = error ? error->message : "its drawing is damaged";
    g_clear_error(&error);
    return {nullptr, std::move(wrong)};
  }

  std::future<Result> reading_;
  std::shared_ptr<Parsed> svg_;
  bool damaged_ = false;
};

const Loop::Hook Hero::Drawing::closer(Phase::Layout, &CloseOldOnesInNewScene);

const Hero::Part* Hero::Make(const std::string& group, bool half) {
  if (auto made = parts_[half].find(group); made != parts_[half].end())
    return made->second.picture ? &made->second : nullptr;
  Part& part = parts_[half][group];
  part.name = group;
  const std::shared_ptr<Parsed> svg = drawing_->Open();
  if (!svg) return nullptr;
  const std::string layer = "#" + group;
  const RsvgRectangle ink = svg->Ink(layer);
  if (ink.width <= 0 || ink.height <= 0) return nullptr;  // an empty group hides what it falls back to
  const double left = std::floor(ink.x) - 2, top = std::floor(ink.y) - 2;
  part.at = {float(left), float(top)};
  part.size = {float(std::ceil(ink.x + ink.width + 2 - left)), float(std::ceil(ink.y + ink.height + 2 - top))};

  class Source final : public PixelSource {
   public:
    Source(std::shared_ptr<Drawing> drawing, std::string layer, const Part& part, float share)
        : drawing_(std::move(drawing)), layer_(std::move(layer)), at_(part.at), size_(part.size), share_(share) {}

    PixelWork Plan(float scale) override {
      return [svg = drawing_->Open(), layer = layer_, at = at_, size = size_, scale = scale * share_] {
        return svg ? svg->Draw(layer, at, size, scale) : Pixels();
      };
    }

   private:
    std::shared_ptr<Drawing> drawing_;
    std::string layer_;
    Vec2 at_, size_;  // in the drawing
    float share_;
  };

  // A picture's size says how many pixels it gets: half of them for figures that are always small.
  const float share = half ? .5f : 1.f;
  part.picture = MakePicture("figure:" + id + "/" + group + (half ? "/half" : ""), part.size * share, {.5f, .5f},
                             std::make_unique<Source>(drawing_, layer, part, share));
  return &part;
}

bool Hero::Order() {
  if (!drawing_) drawing_ = std::make_shared<Drawing>(*this);
  drawing_->Order(true);
  return drawing_->Ordered();
}

bool Hero::Ready() const { return drawing_ && drawing_->Ready(); }

const Hero::Part* Hero::Show(int slot, int look, bool half) {
  const std::size_t at = std::size_t(slot) * rig->looks.size() + std::size_t(look);
  auto& known = known_[half];
  auto& shown = shown_[half];
  if (known.empty()) {
    known.assign(rig->slots.size() * rig->looks.size(), false);
    shown.assign(known.size(), nullptr);
  }
  if (at >= known.size()) return nullptr;
  if (!drawing_) drawing_ = std::make_shared<Drawing>(*this);
  drawing_->Open();  // now, as the figure appears, and not at its first blink
  if (!known[at]) {
    known[at] = true;
    auto& s = rig->slots[std::size_t(slot)];
    auto style = words.find(s.style);
    if (std::string group = rig->GroupOf(s, style == words.end() ? "" : style->second, rig->looks[std::size_t(look)]);
        !group.empty())
      shown[at] = Make(group, half);
  }
  return shown[at];
}
}  // namespace engine
