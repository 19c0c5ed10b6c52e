// Drawings: SVG through librsvg, and the rounded boxes of the style sheet, which are SVG made on the spot.
#include <cairo.h>
#include <fmt/format.h>
#include <librsvg/rsvg.h>
#include <algorithm>
#include <cmath>
#include "engine/core/library.h"
#include "engine/data.h"
#include "engine/draw/pictures.h"
#include "engine/draw/style.h"

namespace engine {
namespace {
// path: where it counts as lying, for parts from other files.
Pixels DrawSvg(const std::string& svg, Vec2i size, const std::string& path) {
  Pixels out;
  if (size.x <= 0 || size.y <= 0 || size.x > 8192 || size.y > 8192) return out;
  GError* error = nullptr;
  GFile* base = g_file_new_for_path(path.c_str());
  GInputStream* stream = g_memory_input_stream_new_from_data(svg.data(), gssize(svg.size()), nullptr);
  RsvgHandle* drawing = rsvg_handle_new_from_stream_sync(stream, base, RSVG_HANDLE_FLAGS_NONE, nullptr, &error);
  // Drawn straight into the result: fresh memory costs more than the drawing of a large picture.
  Pixels canvas{size, std::vector<std::uint8_t>(std::size_t(size.x) * std::size_t(size.y) * 4)};
  cairo_surface_t* surface =
      cairo_image_surface_create_for_data(canvas.rgba.data(), CAIRO_FORMAT_ARGB32, size.x, size.y, size.x * 4);
  cairo_t* context = cairo_create(surface);
  const RsvgRectangle area{0, 0, double(size.x), double(size.y)};
  if (drawing && rsvg_handle_render_document(drawing, context, &area, &error)) {
    cairo_surface_flush(surface);
    // Blue comes first there.
    for (std::size_t i = 0; i < canvas.rgba.size(); i += 4) std::swap(canvas.rgba[i], canvas.rgba[i + 2]);
    out = std::move(canvas);
  }
  if (error) {
    out.damage = error->message;
    g_error_free(error);
  }
  cairo_destroy(context);
  cairo_surface_destroy(surface);
  if (drawing) g_object_unref(drawing);
  g_object_unref(stream);
  g_object_unref(base);
  return out;
}

// For the shadow, around the box.
struct Room {
  float left, top, right, bottom;
};

Room RoomFor(const Style::Frame& f) {
  if (f.shadowOpacity <= 0) return {0, 0, 0, 0};
  const float blur = std::ceil(f.blur * 1.5f);
  return {std::max(0.f, blur - f.shadowX), std::max(0.f, blur - f.shadowY), std::max(0.f, blur + f.shadowX),
          std::max(0.f, blur + f.shadowY)};
}

std::string Draw(const Style::Frame& f, Vec2 size, const Room& room) {
  std::string svg = fmt::format(
      "<svg xmlns='http://www.w3.org/2000/svg' width='{0}' height='{1}' viewBox='0 0 {0} {1}'><defs><linearGradient "
      "id='g' x2='0' y2='1'>"
      "<stop offset='0' stop-color='{2}'/><stop offset='1' stop-color='{3}'/></linearGradient>"
      "<filter id='b' x='-50%' y='-50%' width='200%' height='200%'><feGaussianBlur "
      "stdDeviation='{4}'/></filter></defs>",
      size.x + room.left + room.right, size.y + room.top + room.bottom, f.top, f.bottom, f.blur / 2);
  auto box = [&](float in, float below, float radius, const std::string& fill, const std::string& more = {}) {
    svg += fmt::format("<rect x='{}' y='{}' width='{}' height='{}' rx='{}' fill='{}' {}/>", room.left + in,
                       room.top + in, std::max(0.f, size.x - 2 * in), std::max(0.f, size.y - 2 * in - below),
                       std::max(0.f, radius), fill, more);
  };
  const float inner = f.radius - f.border;
  if (f.shadowOpacity > 0 && room.left + room.right + room.top + room.bottom > 0)
    box(0, 0, f.radius, f.shadowColour,
        fmt::format("transform='translate({} {})' opacity='{}' {}", f.shadowX, f.shadowY, f.shadowOpacity,
                    f.blur > 0 ? "filter='url(#b)'" : ""));
  if (f.border > 0) {  // a ring, so that a clear fill shows what lies behind
    const float half = f.border / 2;
    box(half, 0, f.radius - half, "none", fmt::format("stroke='{}' stroke-width='{}'", f.borderColour, f.border));
  }
  const float under = f.border > 0 ? f.border - .5f : 0;  // no seam between ring and fill
  if (f.lip > 0) box(under, 0, inner, f.lipColour);
  box(under, f.lip, inner, "url(#g)");
  if (f.gloss > 0) {
    const float height = (size.y - 2 * f.border - f.lip) * .46f - 4;
    svg += fmt::format("<rect x='{}' y='{}' width='{}' height='{}' rx='{}' fill='#fff' opacity='{}'/>",
                       room.left + f.border + 4, room.top + f.border + 4, std::max(0.f, size.x - 2 * f.border - 8),
                       std::max(0.f, height), std::max(0.f, std::min(inner - 4, height / 2)), f.gloss);
  }
  if (f.line > 0)
    box(f.border + f.inset, f.lip, inner - f.inset, "none",
        fmt::format("stroke='{}' stroke-width='{}'{}", f.lineColour, f.line,
                    f.dash > 0 ? fmt::format(" stroke-dasharray='{}' stroke-linecap='round'", f.dash) : ""));
  return svg + "</svg>";
}

// A box of the style sheet.
class FrameSource : public PixelSource {
 public:
  FrameSource(Style::Frame frame, Vec2 size, Room room) : frame_(std::move(frame)), size_(size), room_(room) {}

  PixelWork Plan(float scale) override {
    const Vec2 whole{size_.x + room_.left + room_.right, size_.y + room_.top + room_.bottom};
    return PlanSvg(Draw(frame_, size_, room_), {int(std::ceil(whole.x * scale)), int(std::ceil(whole.y * scale))});
  }

 private:
  Style::Frame frame_;
  Vec2 size_;
  Room room_;
};
}  // namespace

PixelWork PlanSvg(std::string svg, Vec2i size, const std::string& folder) {
  [[maybe_unused]] static const bool open = OpenLibraries({"rsvg-2"});
  std::string path = (folder.empty() ? Paths::Resources() + "/images" : folder) + "/x.svg";
  return [svg = std::move(svg), size, path = std::move(path)] { return DrawSvg(svg, size, path); };
}

Shared<Picture> MakeFrame(std::string_view name) {
  const Style::Frame* f = Style::FrameOf(name);
  if (!f) return {};
  const Vec2 size{2 * f->radius + 12, std::max(f->height, 2 * f->radius + f->lip + 8)};
  const Room room = RoomFor(*f);
  auto picture =
      MakePicture("box:" + std::string(name), size, {.5f, .5f}, std::make_unique<FrameSource>(*f, size, room));
  const float side = f->radius + 4, top = f->radius + 3;
  picture->border = {top, side, std::min(f->radius + f->lip + 3, size.y - top - 1), side};
  auto& source = Pictures::Edit(*picture);
  source.frame = name;
  source.outside = {room.top, room.right, room.bottom, room.left};
  return picture;
}

std::unique_ptr<PixelSource> ExactFrame(const std::string& name, Vec2 size) {
  const Style::Frame* f = Style::FrameOf(name);
  if (!f) return nullptr;
  return std::make_unique<FrameSource>(*f, size, Room{0, 0, 0, 0});
}
}  // namespace engine
