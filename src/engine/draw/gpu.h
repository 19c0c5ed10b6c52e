#pragma once
// The graphics card: textures, and surfaces that keep what was drawn on them so that the next frame draws only what has changed.
#include "engine/draw/batch.h"
#include <deque>

namespace engine {
// One call of Batch::Quad or Batch::Triangles, with all that decides its look boiled down to one number.
struct DrawItem {
  std::uint32_t state, firstVertex, vertices, firstIndex, indices;       // no indices: a quad
  std::uint64_t look;
  Recti bounds;                                              // pixels it may touch
  bool effects, covers, exact;                               // covers: hides whatever lies below its bounds; exact: pixel for pixel as in the texture
};
struct Recording {                                           // everything that is drawn on one surface in one frame
  std::vector<Vertex> vertices;                              // `at` is x, y, w of the surface: -w to w
  std::vector<std::uint16_t> indices;                        // counted from the item's first vertex
  std::vector<BatchState> states; std::vector<std::uint64_t> stateLooks;
  std::vector<DrawItem> items;
  std::deque<MaskShape> masks;                               // that the states point to
  void Clear() { masks.clear(); vertices.clear(); indices.clear(); states.clear(); stateLooks.clear(); items.clear(); }
};

enum class Movement { little, some, other };                 // within a pixel; the same things at other places or in other colours; other things
Movement Compare(const Recording& before, const Recording& now, Vec2i size);

class Surface {
 public:
  Surface() = default;
  Surface(const Surface&) = delete;
  ~Surface();
  bool Show(const Recording&, Texture* on, Vec2i size, bool clearToBlack);       // draws what differs from the last time; none: on the window; false: nothing did
  void Forget() { known_ = false; }                          // draw everything the next time
  void Blur(Texture& from, Texture& to, float veil);         // into a quarter of the size; this surface is the workbench
  static void Present(Texture& from, Vec2i window);          // all of it, on the window
  void Read(Texture& from, std::vector<std::uint8_t>& rgba); // first row at the bottom
  int draws = 0;                                             // draw calls of the last Show
  long pixels = 0;                                           // area drawn by it
 private:
  struct Trace { std::uint64_t look; Recti bounds; };
  std::vector<Recti> Changes(const Recording&, Vec2i size);
  void Paint(const Recording&, Recti damage, bool clearToBlack);
  void Attach(Texture&);
  std::vector<Trace> last_;
  bool known_ = false;
  std::uint32_t frame_ = 0, attached_ = 0;                   // framebuffer, serial of its texture
  Texture half_, quarter_;
};

struct Gpu {
  static bool Ready();                                       // makes the window and its context when there is none yet; false: there is no way to draw
  static bool Exists();                                      // without making it
  static bool Software();                                    // there is no graphics card: each pixel costs the processor
  static void Upload(Texture&, Vec2i size, const std::uint8_t* premultiplied, bool opaque, bool repeats = false);
  static void UploadPart(Texture&, Recti part, const std::uint8_t* premultiplied);
  static void MakeBlank(Texture&, Vec2i size, bool fromBottom);         // pixels undefined until something is drawn or uploaded
  static std::uint32_t Handle(Texture&);                     // sends waiting pixels first; 0: it has none
  static std::uint64_t Look(const Texture* t) { return t ? std::uint64_t(t->serial_) << 32 | t->version_ : 0; }
  static void Touch(Texture& t) { ++t.version_; }            // its pixels have changed
  static void SetOpaque(Texture& t) { t.opaque_ = true; }
  static bool Opaque(const Texture& t) { return t.opaque_; }
  static bool FromBottom(const Texture& t) { return t.fromBottom_; }
};
}  // namespace engine
