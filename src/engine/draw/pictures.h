#pragma once
// Where a picture's pixels are. For the source files of engine/draw only.
#include <unordered_set>
#include "engine/draw/gpu.h"
#include "engine/draw/pixel_order.h"

namespace engine {
// Part of a texture.
struct Spot {
  Texture* texture = nullptr;  // null: nothing to see
  float left = 0, top = 0, right = 1, bottom = 1;
  Vec2 from{}, to{1, 1};  // the part of the picture that it holds, from the bottom left: clear margins are left out
  bool opaque = false;    // known to be: plain colour, or the middle one of nine pieces

  Box In(Box whole) const {
    return {whole.at + Vec2{whole.size.x * from.x, whole.size.y * from.y},
            {whole.size.x * (to.x - from.x), whole.size.y * (to.y - from.y)}};
  }
};

// The pixels of so many screens, of 1280 × 720 at the least: the measure for all that is kept.
long Screenfuls(int count);

// Small pictures and glyphs share large pages.
namespace Atlas {
// Whether a picture is small enough. Its place is never given back, while a texture of its own is.
bool Suits(Vec2i size);

Spot Add(Vec2i size, const std::uint8_t* premultiplied);

// One white pixel, for plain colours.
Spot White();

// Grows when all pages are dropped; spots of older ones are void.
std::uint32_t Generation();

void Drop();

long PixelsHeld();

// Frees dropped pages; drops all when there are too many.
void BeginFrame(bool newScene);
}  // namespace Atlas

struct Picture::Source {
  // One of the ways in which a picture is held.
  struct Form {
    int level;    // 0: for the screen's scale; -1: half of that …
    bool alone;   // in a texture of its own, which repeats
    float scale;  // pixels for one unit

    bool operator==(const Form&) const = default;
  };

  struct Made {
    Form form;
    std::uint32_t generation;
    Spot spot;
    Shared<Texture> own;
    std::uint64_t asked = 0;  // in which frame it was last asked for

    long OwnPixels() const { return own ? long(own->size.x) * own->size.y : 0; }
  };

  // Pixels that are on their way.
  struct Ordered {
    Form form;
    std::shared_ptr<PixelOrder> order;
  };

  std::unique_ptr<PixelSource> maker;
  Shared<Texture> shown;   // a picture of a texture: no pixels of its own
  std::string key;         // under which others find it
  std::string frame;       // of a "box:" picture: its name in the style sheet
  Border outside;          // a box's shadow lies outside of its rectangle
  bool prepared = false;   // the present scene has said that it will need it
  bool bitmap = false;     // never made larger than it is
  std::vector<Made> made;  // one for each size in use: half, quarter …
  std::vector<Ordered> ordered;
};

struct Pictures {
  using Source = Picture::Source;

  static const Picture::Source& Of(const Picture& p) { return *p.source_; }

  static Picture::Source& Edit(Picture& p) { return *p.source_; }

  // scale: pixels on the screen for one unit of the picture's size; alone: in a texture of its own, which repeats
  static Spot Find(const Picture&, float scale, bool alone = false);

  // Picture::Prepare for another scale than the screen's.
  static void Prepare(const Picture&, float scale);

  // Until EndOrders, Find does not wait for pixels: it orders them and gives nothing. So all that a screen lacks is
  // made at the same time.
  static void BeginOrders();

  // Whether pixels were lacking since. Find waits for them from now on.
  static bool EndOrders();

  // Pictures take what was ordered for them and is ready.
  static void Deliver();

  // A box drawn for one size: nothing is stretched, and it has no shadow.
  static Shared<Picture> Exact(const Picture& box, Vec2 size);

  // Those with textures of their own. Templates hold their pictures for good, and a background has 5 MB of pixels.
  static std::unordered_set<Picture::Source*>& Large();

  // Of the atlas and of all textures of their own.
  static long PixelsHeld();

  // Lets go of pixels that are not worth keeping; they are made again when they are next seen.
  static void BeginFrame();

  static inline std::uint64_t frame = 1;  // counts the frames that are drawn
  static inline bool recording = false;   // a frame is being made
  static inline bool ordering = false;    // between BeginOrders and EndOrders
  static void Describe(Picture&, std::string svgOrBytes, std::string folder);

 private:
  // Textures of their own, save prepared ones: all that nobody has asked for since that frame.
  static void FreeAskedBefore(std::uint64_t limit);

  // Once in each new scene, before its first pictures are prepared or drawn: they must not go with the old ones.
  static void TidyAfterScene();

  // Of those that are not on the screen only the latest stay.
  static void FreeIdle();
};

// "btn.pink"; none when the style sheet has no such box.
Shared<Picture> MakeFrame(std::string_view name);

std::unique_ptr<PixelSource> ExactFrame(const std::string& name, Vec2 size);

// 0, 0: neither PNG nor WebP, or cut off.
Vec2i BitmapSize(std::string_view bytes);
}  // namespace engine
