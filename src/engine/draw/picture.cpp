// Pictures: found by name, described without pixels, drawn when they are first seen.
#include <SDL_image.h>
#include <algorithm>
#include <cmath>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <unordered_map>
#include "engine/core/internal.h"
#include "engine/core/library.h"
#include "engine/core/scene_watch.h"
#include "engine/data.h"
#include "engine/draw/pictures.h"
#include "engine/draw/style.h"

namespace engine {
namespace {
// Those that somebody holds.
std::unordered_map<std::string, Picture*>& Held() {
  static auto* all = new std::unordered_map<std::string, Picture*>;
  return *all;
}

std::string ImageFolder() { return Paths::Resources() + "/images"; }

// "icons/gem" → its file.
const std::unordered_map<std::string, std::string>& Files() {
  static const auto all = [] {
    std::unordered_map<std::string, std::string> files;
    std::error_code wrong;
    const std::string root = ImageFolder();
    for (auto it = std::filesystem::recursive_directory_iterator(root, wrong);
         !wrong && it != std::filesystem::recursive_directory_iterator(); it.increment(wrong)) {
      const std::string path = it->path().string(), end = Lower(it->path().extension().string());
      if (end != ".svg" && end != ".png" && end != ".webp") continue;
      auto& entry = files[Lower(path.substr(root.size() + 1, path.size() - root.size() - 1 - end.size()))];
      if (entry.empty() || end == ".svg") entry = path;
    }
    return files;
  }();
  return all;
}

// Textures that were replaced while a frame is being recorded, which may still show them.
std::vector<Shared<Texture>>& Retired() {
  static auto* all = new std::vector<Shared<Texture>>;
  return *all;
}

// A drawing, made into pixels at whatever size is asked for.
class SvgSource : public PixelSource {
 public:
  SvgSource(std::string svg, std::string folder, Vec2 size)
      : svg_(std::move(svg)), folder_(std::move(folder)), size_(size) {}

  PixelWork Plan(float scale) override {
    return PlanSvg(
        Style::Colours(svg_),
        {std::max(1, int(std::ceil(size_.x * scale - .01f))), std::max(1, int(std::ceil(size_.y * scale - .01f)))},
        folder_);
  }

 private:
  std::string svg_, folder_;
  Vec2 size_;
};

// Each new pixel is the mean of those that it covers.
Pixels Smaller(const Pixels& from, Vec2i size) {
  Pixels out{size, std::vector<std::uint8_t>(std::size_t(size.x) * std::size_t(size.y) * 4)};
  std::uint8_t* to = out.rgba.data();
  for (int y = 0; y < size.y; ++y) {
    const int top = int(long(y) * from.size.y / size.y),
              bottom = std::max(top + 1, int(long(y + 1) * from.size.y / size.y));
    for (int x = 0; x < size.x; ++x, to += 4) {
      const int left = int(long(x) * from.size.x / size.x),
                right = std::max(left + 1, int(long(x + 1) * from.size.x / size.x));
      unsigned sum[4] = {}, count = unsigned((bottom - top) * (right - left));
      for (int v = top; v < bottom; ++v)
        for (int u = left; u < right; ++u)
          for (int i = 0; i < 4; ++i)
            sum[i] += from.rgba[(std::size_t(v) * std::size_t(from.size.x) + std::size_t(u)) * 4 + std::size_t(i)];
      for (int i = 0; i < 4; ++i) to[i] = std::uint8_t((sum[i] + count / 2) / count);
    }
  }
  return out;
}

// Cuts clear margins off, save one pixel, which softens the edge of what is drawn between pixels. Half of many pictures
// is air.
void Trim(Pixels& pixels, Vec2& from, Vec2& to) {
  const int width = pixels.size.x, height = pixels.size.y;
  auto seen = [&](int x, int y) {
    return pixels.rgba[(std::size_t(y) * std::size_t(width) + std::size_t(x)) * 4 + 3] != 0;
  };
  auto row = [&](int y) {
    for (int x = 0; x < width; ++x)
      if (seen(x, y)) return true;
    return false;
  };
  int top = 0, bottom = height, left = 0, right = width;
  while (top < bottom && !row(top)) ++top;
  while (bottom > top && !row(bottom - 1)) --bottom;
  auto column = [&](int x) {
    for (int y = top; y < bottom; ++y)
      if (seen(x, y)) return true;
    return false;
  };
  while (left < right && !column(left)) ++left;
  while (right > left && !column(right - 1)) --right;
  top = std::max(0, top - 1);
  left = std::max(0, left - 1);
  bottom = std::min(height, bottom + 1);
  right = std::min(width, right + 1);
  if (right - left == width && bottom - top == height) return;
  const std::size_t bytes = std::size_t(right - left) * 4;
  for (int y = top; y < bottom; ++y)
    std::memmove(&pixels.rgba[std::size_t(y - top) * bytes],
                 &pixels.rgba[(std::size_t(y) * std::size_t(width) + std::size_t(left)) * 4], bytes);
  pixels.size = {right - left, bottom - top};
  pixels.rgba.resize(bytes * std::size_t(bottom - top));
  from = {float(left) / float(width), 1 - float(bottom) / float(height)};
  to = {float(right) / float(width), 1 - float(top) / float(height)};
}

Pixels DecodeBitmap(const std::string& bytes) {
  SDL_Surface* image = IMG_Load_RW(SDL_RWFromConstMem(bytes.data(), int(bytes.size())), 1);
  if (!image) return {.size = {}, .rgba = {}, .damage = SDL_GetError()};
  Pixels out{{image->w, image->h}, std::vector<std::uint8_t>(std::size_t(image->w) * std::size_t(image->h) * 4)};
  SDL_Surface* target =
      SDL_CreateRGBSurfaceWithFormatFrom(out.rgba.data(), image->w, image->h, 32, image->w * 4, SDL_PIXELFORMAT_RGBA32);
  SDL_SetSurfaceBlendMode(image, SDL_BLENDMODE_NONE);
  SDL_BlitSurface(image, nullptr, target, nullptr);
  SDL_FreeSurface(target);
  SDL_FreeSurface(image);
  for (std::size_t i = 0; i < out.rgba.size(); i += 4)
    if (const unsigned a = out.rgba[i + 3]; a < 255)
      for (std::size_t k = i; k < i + 3; ++k) out.rgba[k] = std::uint8_t(out.rgba[k] * a / 255);
  return out;
}

// Its decoders get ready at their first use, which must not be on two threads at once.
bool OpenImageLibrary() { return OpenLibraries({"SDL2_image"}) && IMG_Init(IMG_INIT_PNG | IMG_INIT_WEBP); }

// A PNG or WebP file, decoded when its pixels are needed.
class BitmapSource : public PixelSource {
 public:
  explicit BitmapSource(std::string bytes) : bytes_(std::make_shared<const std::string>(std::move(bytes))) {}

  PixelWork Plan(float scale) override {
    [[maybe_unused]] static const bool open = OpenImageLibrary();
    return [bytes = bytes_, scale] {
      Pixels pixels = DecodeBitmap(*bytes);
      const Vec2i wanted{int(std::ceil(float(pixels.size.x) * scale - .01f)),
                         int(std::ceil(float(pixels.size.y) * scale - .01f))};
      if (wanted.x > 0 && wanted.y > 0 && wanted.x < pixels.size.x) return Smaller(pixels, wanted);
      return pixels;
    };
  }

 private:
  std::shared_ptr<const std::string> bytes_;
};

// ---- orders ----
bool lacking = false;  // something was ordered since BeginOrders

// Those that have pixels on their way, in the order of asking.
std::vector<const Picture*>& Expecting() {
  static auto* all = new std::vector<const Picture*>;
  return *all;
}

using Source = Pictures::Source;
using Form = Source::Form;

void Order(const Picture& picture, Source& source, Form form) {
  if (std::ranges::count(source.ordered, form, &Source::Ordered::form)) return;
  if (source.ordered.empty()) Expecting().push_back(&picture);
  source.ordered.push_back({form, PixelOrder::Give(source.maker->Plan(form.scale))});
}

// Waits for what was ordered, or makes them on the spot.
Pixels Fetch(const Picture& picture, Source& source, Form form) {
  const auto ordered = std::ranges::find(source.ordered, form, &Source::Ordered::form);
  if (ordered == source.ordered.end()) return source.maker->Plan(form.scale)();
  Pixels pixels = ordered->order->Take();
  source.ordered.erase(ordered);
  if (source.ordered.empty()) std::erase(Expecting(), &picture);
  return pixels;
}

// Of a picture in nine pieces, with the pixels beside it that stretching takes in.
bool HasOpaqueMiddle(const Picture& picture, const Pixels& pixels) {
  const Border &in = picture.border, &out = Pictures::Of(picture).outside;
  const Vec2 scale{float(pixels.size.x) / (picture.size.x + out.left + out.right),
                   float(pixels.size.y) / (picture.size.y + out.top + out.bottom)};
  const auto margin = [](float edge) { return std::max(0, int(edge) - 1); };
  const int left = margin((out.left + in.left) * scale.x);
  const int right = pixels.size.x - margin((out.right + in.right) * scale.x);
  const int top = margin((out.top + in.top) * scale.y);
  const int bottom = pixels.size.y - margin((out.bottom + in.bottom) * scale.y);
  for (int y = top; y < bottom; ++y)
    for (int x = left; x < right; ++x)
      if (pixels.rgba[std::size_t(y * pixels.size.x + x) * 4 + 3] != 255) return false;
  return left < right && top < bottom;
}

// Puts its pixels into the atlas or a texture, in place of those for an earlier scale of the screen.
Spot Make(const Picture& picture, Source& source, Form form) {
  std::erase_if(source.made, [form](const Source::Made& old) {
    if (old.form.level != form.level || old.form.alone != form.alone) return false;
    if (old.own) Retired().push_back(old.own);
    return true;
  });
  Pixels pixels = Fetch(picture, source, form);
  Source::Made made{form, Atlas::Generation(), {}, {}, Pictures::frame};
  if (pixels.size.x <= 0 || pixels.size.y <= 0) {
    Log::Error("the picture \"" + picture.name + "\" cannot be drawn: " + pixels.damage);
    return source.made.emplace_back(made).spot;
  }

  Vec2 from, to{1, 1};
  const Border& b = picture.border;
  const bool inPieces = b.left + b.right + b.top + b.bottom > 0;
  if (!form.alone && !inPieces) Trim(pixels, from, to);
  if (form.alone || !Atlas::Suits(pixels.size)) {
    bool opaque = true;
    for (std::size_t i = 3; i < pixels.rgba.size() && opaque; i += 4) opaque = pixels.rgba[i] == 255;
    made.own = new Texture;
    Pictures::Large().insert(&source);
    Gpu::Upload(*made.own, pixels.size, pixels.rgba.data(), opaque, form.alone);
    made.spot = {made.own.Get(), 0, 0, 1, 1};
  } else {
    made.spot = Atlas::Add(pixels.size, pixels.rgba.data());
  }
  made.spot.from = from;
  made.spot.to = to;
  made.spot.opaque = inPieces && HasOpaqueMiddle(picture, pixels);
  return source.made.emplace_back(made).spot;
}

const Loop::Hook deliver(Phase::Draw, &Pictures::Deliver, -1);

// The value of an attribute in the root element of a drawing.
std::string RootAttribute(const std::string& svg, const char* name) {
  const std::size_t start = svg.find("<svg"), end = svg.find('>', start);
  if (start == svg.npos || end == svg.npos) return {};
  const std::string root = svg.substr(start, end - start);
  for (char quote : {'"', '\''})
    if (std::size_t at = root.find(std::string(" ") + name + "=" + quote); at != root.npos) {
      at += std::strlen(name) + 3;
      return root.substr(at, root.find(quote, at) - at);
    }
  return {};
}

std::vector<float> Numbers(const std::string& text) {
  std::vector<float> numbers;
  for (const char* at = text.c_str(); *at;) {
    char* end;
    const float value = std::strtof(at, &end);
    if (end == at)
      ++at;
    else {
      numbers.push_back(value);
      at = end;
    }
  }
  return numbers;
}

// Pixels a side: a few packed bytes may hold any number of them.
constexpr int kLargestPicture = 4096;

std::uint32_t Big(const char* p) {
  std::uint32_t v = 0;
  for (int i = 0; i < 4; ++i) v = v << 8 | std::uint8_t(p[i]);
  return v;
}

unsigned Small(const char* p, int bytes) {
  unsigned v = 0;
  for (int i = bytes - 1; i >= 0; --i) v = v << 8 | std::uint8_t(p[i]);
  return v;
}

// Up to its end mark, with no chunk missing.
bool WholePng(std::string_view b) {
  std::size_t at = 8;
  while (at + 12 <= b.size()) {
    const std::size_t length = Big(b.data() + at);
    if (length > b.size() - at - 12) return false;
    if (b.substr(at + 4, 4) == "IEND") return true;
    at += length + 12;
  }
  return false;
}
}  // namespace

Vec2i BitmapSize(std::string_view b) {
  constexpr unsigned most = kLargestPicture;
  unsigned x = 0, y = 0;
  if (b.size() > 33 && b.substr(0, 8) == std::string_view("\x89PNG\r\n\x1a\n") && WholePng(b)) {
    x = Big(b.data() + 16);
    y = Big(b.data() + 20);
  } else if (b.size() > 30 && b.substr(0, 4) == "RIFF" && b.substr(8, 4) == "WEBP" &&
             std::size_t(Small(b.data() + 4, 4)) + 8 <= b.size()) {
    const auto kind = b.substr(12, 4);
    if (kind == "VP8 ") {
      x = Small(b.data() + 26, 2) & 0x3fff;
      y = Small(b.data() + 28, 2) & 0x3fff;
    }
    if (kind == "VP8L") {
      const unsigned bits = Small(b.data() + 21, 4);
      x = (bits & 0x3fff) + 1;
      y = (bits >> 14 & 0x3fff) + 1;
    }
    if (kind == "VP8X") {
      x = Small(b.data() + 24, 3) + 1;
      y = Small(b.data() + 27, 3) + 1;
    }
  }
  return x > 0 && y > 0 && x <= most && y <= most ? Vec2i{int(x), int(y)} : Vec2i{};
}

Picture::Picture() : source_(new Source) {}

Picture::~Picture() {
  if (!source_->key.empty()) Held().erase(source_->key);
  Pictures::Large().erase(source_);
  if (!source_->ordered.empty()) std::erase(Expecting(), this);
  // The frame still shows it.
  if (Pictures::recording)
    for (auto& made : source_->made)
      if (made.own) Retired().push_back(made.own);
  delete source_;
}

void Picture::Prepare() { Pictures::Prepare(*this, PictureScale()); }

void Pictures::Prepare(const Picture& picture, float scale) {
  if (!Gpu::Exists()) return;
  TidyAfterScene();
  BeginOrders();
  Find(picture, scale);
  EndOrders();
  picture.source_->prepared = true;
}

Shared<Picture> Picture::Find(std::string_view path) {
  if (path.starts_with("Assets/")) {  // a downloaded one, by its full path
    auto asset = FindAsset(std::string(path));
    auto* found = dynamic_cast<PictureAsset*>(asset.Get());
    return found ? found->picture : Shared<Picture>();
  }
  const std::string key = Lower(path);
  if (auto it = Held().find(key); it != Held().end()) return it->second;
  Shared<Picture> picture;
  if (key.starts_with("box:")) {
    picture = MakeFrame(path.substr(4));
  } else if (auto file = Files().find(key); file != Files().end()) {
    std::ifstream in(file->second, std::ios::binary);
    std::string bytes((std::istreambuf_iterator<char>(in)), {});
    picture = new Picture;
    picture->name = path;
    Pictures::Describe(*picture, std::move(bytes), std::filesystem::path(file->second).parent_path().string());
    if (!picture->source_->maker) Log::Error(file->second + ": neither a drawing nor a whole picture");
  }
  if (picture) {
    Held()[key] = picture.Get();
    picture->source_->key = key;
  }
  return picture;
}

Shared<Picture> Picture::Decode(std::string_view bytes) {
  Shared<Picture> picture = new Picture;
  Pictures::Describe(*picture, std::string(bytes), ImageFolder());
  return picture->source_->maker ? picture : nullptr;
}

Shared<Picture> Picture::From(Shared<Texture> texture, Vec2 pivot) {
  if (!texture) return {};
  Shared<Picture> picture = new Picture;
  picture->size = texture->size;
  picture->pivot = pivot;
  picture->source_->shown = texture;
  return picture;
}

Shared<Picture> MakePicture(std::string name, Vec2 size, Vec2 pivot, std::unique_ptr<PixelSource> maker) {
  Shared<Picture> picture = new Picture;
  picture->name = std::move(name);
  picture->size = size;
  picture->pivot = pivot;
  Pictures::Edit(*picture).maker = std::move(maker);
  return picture;
}

void Pictures::Describe(Picture& p, std::string bytes, std::string folder) {
  if (Vec2i size = BitmapSize(bytes); size.x > 0) {
    p.size = size;
    p.source_->bitmap = true;
    p.source_->maker = std::make_unique<BitmapSource>(std::move(bytes));
    return;
  }
  if (bytes.find("<svg") == bytes.npos) return;
  const auto width = Numbers(RootAttribute(bytes, "width")), height = Numbers(RootAttribute(bytes, "height")),
             view = Numbers(RootAttribute(bytes, "viewBox"));
  if (!width.empty() && !height.empty())
    p.size = {width[0], height[0]};
  else if (view.size() == 4)
    p.size = {view[2], view[3]};
  else
    p.size = {100, 100};
  if (!(p.size.x > 0 && p.size.y > 0 && p.size.x <= kLargestPicture && p.size.y <= kLargestPicture)) {
    p.size = {};
    return;
  }
  if (const auto cut = Numbers(RootAttribute(bytes, "data-slice")); !cut.empty())
    p.border = {cut[0], cut[1 % cut.size()], cut[2 % cut.size()], cut[3 % cut.size()]};
  const auto detail = Numbers(RootAttribute(bytes, "data-detail"));
  const Vec2 drawnSize = p.size * (detail.empty() ? 1 : std::clamp(detail[0], .1f, 1.f));
  p.source_->maker = std::make_unique<SvgSource>(std::move(bytes), std::move(folder), drawnSize);
}

float PictureScale() {
  // The usual canvas is 1280 units wide, on wide screens 1440.
  const Vec2i size = Screen::Size();
  return float(std::max(1, size.x)) / (size.x * 5 > size.y * 9 ? 1440.f : 1280.f);
}

Spot Pictures::Find(const Picture& p, float scale, bool alone) {
  Picture::Source& source = *p.source_;
  if (source.shown)
    return {source.shown.Get(), 0, Gpu::FromBottom(*source.shown) ? 1.f : 0.f, 1,
            Gpu::FromBottom(*source.shown) ? 0.f : 1.f};
  if (!source.maker) return {};
  // Made for the screen's scale; half, quarter … for places where it is shown much smaller, since skipped pixels would
  // flicker, and double where it is shown large.
  const float usual = PictureScale(), part = scale / usual;
  int level = part > 1.45f && !source.bitmap ? 1 : 0;
  for (float limit = .55f; part < limit && level > -4; limit /= 2) --level;
  if (alone) level = std::min(level, 0);
  float size = usual * std::ldexp(1.f, level);
  if (source.bitmap) size = std::min(size, 1.f);
  const Form form{level, alone, size};
  for (auto& made : source.made) {
    if (made.form != form || (!made.own && made.generation != Atlas::Generation())) continue;
    made.asked = frame;
    return made.spot;
  }
  if (!ordering) return Make(p, source, form);
  lacking = true;
  Order(p, source, form);
  return {};
}

void Pictures::BeginOrders() {
  ordering = true;
  lacking = false;
}

bool Pictures::EndOrders() {
  ordering = false;
  return lacking;
}

void Pictures::Deliver() {
  const auto isReady = [](const Picture* picture) { return Of(*picture).ordered.front().order->Ready(); };
  if (Expecting().empty()) return;
  const long before = PixelsHeld();
  // Uploads take time too: a screenful a frame.
  while (!Expecting().empty() && isReady(Expecting().front()) && PixelsHeld() - before < Screenfuls(1)) {
    const Picture& picture = *Expecting().front();
    Make(picture, *picture.source_, Of(picture).ordered.front().form);
  }
}

namespace {
Lasting<std::unordered_map<std::string, Shared<Picture>>> exact;
}

Shared<Picture> Pictures::Exact(const Picture& box, Vec2 size) {
  if (box.source_->frame.empty()) return {};
  size = {std::round(size.x), std::round(size.y)};
  auto& picture = (*exact)[box.source_->frame + "@" + PrintNumbers(&size.x, 2)];
  if (!picture) picture = MakePicture(box.name, size, {.5f, .5f}, ExactFrame(box.source_->frame, size));
  return picture;
}

std::unordered_set<Picture::Source*>& Pictures::Large() {
  static auto* all = new std::unordered_set<Picture::Source*>;
  return *all;
}

// ---- letting go ----
long Screenfuls(int count) { return count * std::max(1280l * 720, long(Screen::Size().x) * Screen::Size().y); }

long Pictures::PixelsHeld() {
  long sum = Atlas::PixelsHeld();
  for (const Picture::Source* source : Large())
    for (auto& made : source->made) sum += made.OwnPixels();
  return sum;
}

void Pictures::FreeAskedBefore(std::uint64_t limit) {
  for (Picture::Source* source : Large())
    if (!source->prepared) std::erase_if(source->made, [limit](auto& made) { return made.own && made.asked < limit; });
}

void Pictures::FreeIdle() {
  constexpr int screensKept = 6, screensAlwaysKept = 2;
  constexpr int idleAfter = 12;                      // frames: what lies behind a blur is not asked for in each one
  std::vector<std::pair<std::uint64_t, long>> idle;  // since when, pixels
  long room = Screenfuls(screensKept);               // less what the scene has prepared
  for (const Picture::Source* source : Large())
    for (auto& made : source->made)
      if (source->prepared)
        room -= made.OwnPixels();
      else if (made.own && made.asked + idleAfter < frame)
        idle.emplace_back(made.asked, made.OwnPixels());
  std::ranges::sort(idle, std::greater());
  room = std::max(room, Screenfuls(screensAlwaysKept));
  for (auto [asked, pixels] : idle) {
    room -= pixels;
    if (room < 0) return FreeAskedBefore(asked + 1);
  }
}

void Pictures::TidyAfterScene() {
  static SceneWatch scene;
  static std::uint64_t sceneBegan = 0;
  if (!scene.Changed()) return;
  for (Picture::Source* source : Large()) source->prepared = false;
  if (sceneBegan == frame + 1) return;  // after a scene that was never drawn there is nothing more to tidy up
  FreeAskedBefore(std::exchange(sceneBegan, frame + 1));
  Atlas::BeginFrame(true);
}

void Pictures::BeginFrame() {
  TidyAfterScene();
  ++frame;
  Retired().clear();
  FreeIdle();
  Atlas::BeginFrame(false);
  if (exact->size() > 300) exact->clear();  // a mask whose size is animated leaves one for each step
}
}  // namespace engine
