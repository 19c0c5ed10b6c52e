#pragma once
// The graphics card: textures, and surfaces that keep what was drawn on them so that the next frame draws only what has
// changed.
#include <deque>
#include "engine/draw/batch.h"

namespace engine {
// One call of Batch::Quad or Batch::Triangles, with all that decides its look boiled down to one number.
struct DrawItem {
  static constexpr long large = 40000;  // pixels: from here on a faster way to draw it is worth a draw call of its own

  std::uint32_t state, firstVertex, vertices, firstIndex, indices;  // no indices: a quad
  std::uint64_t look;
  Recti bounds;  // pixels it may touch
  Recti hides;   // pixels of which nothing below it is seen

  // soft: fades at its edges; covers: it hides a large area, and needs no blending; exact: pixel for pixel as in the
  // texture.
  bool effects, soft, covers, exact;
};

// Everything that is drawn on one surface in one frame.
struct Recording {
  std::vector<Vertex> vertices;        // `at` is x, y, w of the surface: -w to w
  std::vector<std::uint16_t> indices;  // counted from the item's first vertex
  std::vector<BatchState> states;
  std::vector<std::uint64_t> stateLooks;
  std::vector<DrawItem> items;
  std::deque<MaskShape> masks;  // that the states point to

  void Clear() {
    masks.clear();
    vertices.clear();
    indices.clear();
    states.clear();
    stateLooks.clear();
    items.clear();
  }
};

// Within a pixel; the same things at other places or in other colours; other things.
enum class Movement { little, some, other };

Movement Compare(const Recording& before, const Recording& now, Vec2i size);

// The screen or a target. It remembers what it shows, and draws only what differs.
class Surface {
 public:
  Surface() = default;
  Surface(const Surface&) = delete;
  ~Surface();

  // Draws what differs from the last time; none: on the window; false: nothing did.
  bool Show(const Recording&, Texture* on, Vec2i size, bool clearToBlack);

  // Draw everything the next time.
  void Forget() { known_ = false; }

  // Into a quarter of the size; this surface is the workbench.
  void Blur(Texture& from, Texture& to, float veil);

  // All of it, on the window.
  static void Present(Texture& from, Vec2i window);

  // First row at the bottom.
  void Read(Texture& from, std::vector<std::uint8_t>& rgba);

  int draws = 0;    // draw calls of the last Show
  long pixels = 0;  // area drawn by it
 private:
  struct Trace {
    std::uint64_t look;
    Recti bounds;
  };

  std::vector<Recti> Changes(const Recording&, Vec2i size);
  void Paint(const Recording&, Recti damage, bool clearToBlack);
  void Attach(Texture&);
  std::vector<Trace> last_;
  bool known_ = false;
  std::uint32_t frame_ = 0, attached_ = 0;  // framebuffer, serial of its texture
  Texture half_, quarter_;
};

struct Gpu {
  // Makes the window and its context when there is none yet; false: there is no way to draw.
  static bool Ready();

  // Without making it.
  static bool Exists();

  // There is no graphics card: each pixel costs the processor.
  static bool Software();

  static void Upload(Texture&, Vec2i size, const std::uint8_t* premultiplied, bool opaque, bool repeats = false);
  static void UploadPart(Texture&, Recti part, const std::uint8_t* premultiplied);

  // Pixels undefined until something is drawn or uploaded.
  static void MakeBlank(Texture&, Vec2i size, bool fromBottom);

  // Sends waiting pixels first; 0: it has none.
  static std::uint32_t Handle(Texture&);

  static std::uint64_t Look(const Texture* t) { return t ? std::uint64_t(t->serial_) << 32 | t->version_ : 0; }

  // Its pixels have changed.
  static void Touch(Texture& t) { ++t.version_; }

  static void SetOpaque(Texture& t) { t.opaque_ = true; }

  static bool Opaque(const Texture& t) { return t.opaque_; }

  static bool FromBottom(const Texture& t) { return t.fromBottom_; }
};
}  // namespace engine
