#include "pack/picture.h"
#include <librsvg/rsvg.h>
#include <png.h>
#include <algorithm>
#include <filesystem>
#include <mutex>
#include "engine/data.h"

namespace pack {
namespace fs = std::filesystem;

std::string Fill(const std::string& text, const Table::Row& row) {
  if (!row) return text;
  std::string out;
  for (std::size_t at = 0; at < text.size();) {
    auto open = text.find('{', at), close = open == text.npos ? text.npos : text.find('}', open);
    out.append(text, at, open - at);
    if (close == text.npos) {
      if (open != text.npos) out.append(text, open);
      break;
    }
    auto name = text.substr(open + 1, close - open - 1), form = std::string();
    if (auto colon = name.find(':'); colon != name.npos) {
      form = name.substr(colon + 1);
      name.resize(colon);
    }
    if (!row.has(name)) {
      out += '{';
      at = open + 1;
      continue;
    }
    std::string value(row.text(name));
    if (form == "_")
      std::ranges::replace(value, '/', '_');
    else if (form == "/")
      value.resize(std::min(value.find('/'), value.size()));
    else if (!form.empty())
      value.insert(0, std::size_t(std::max(0, std::stoi(form) - int(value.size()))), '0');
    out += value;
    at = close + 1;
  }
  return out;
}

const std::string& Contents(const std::string& file) {
  static std::map<std::string, std::string> kept;
  static std::mutex lock;
  std::lock_guard guard(lock);
  auto [at, fresh] = kept.try_emplace(file);
  if (fresh) at->second = engine::ReadFile(file).value_or("");
  return at->second;
}

// "Lantern.svg#m": an element of another drawing, or all of it. Without a file: an element of this one.
struct Link {
  std::string file, element;
};

static std::vector<Link> Links(const std::string& file, const std::string& text) {
  std::vector<Link> out;
  for (std::size_t at = 0; (at = text.find("href=\"", at)) != text.npos;) {
    at += 6;
    auto link = text.substr(at, text.find('"', at) - at);
    if (link.find(':') != link.npos) continue;  // a picture that is written out
    auto mark = std::min(link.find('#'), link.size());
    auto name = link.substr(0, mark);
    out.push_back({name.empty() ? "" : (fs::path(file).parent_path() / name).lexically_normal().string(),
                   link.substr(std::min(mark + 1, link.size()))});
  }
  return out;
}

// The drawings that this one shows.
static std::vector<std::string> Pieces(const std::string& file, const std::string& text) {
  std::vector<std::string> out;
  for (auto& link : Links(file, text))
    if (!link.file.empty()) out.push_back(std::move(link.file));
  return out;
}

static const std::string& FileSum(const std::string& file) {
  static std::map<std::string, std::string> kept;
  if (auto at = kept.find(file); at != kept.end()) return at->second;
  kept[file];  // a piece that shows itself ends here
  std::string all = Contents(file);
  for (auto& piece : Pieces(file, Contents(file))) all += FileSum(piece);
  return kept[file] = engine::Sha256(all);
}

std::string PictureSum(const std::string& file, const Table::Row& row) {
  if (!row) return FileSum(file);
  auto text = Fill(Contents(file), row), all = text;
  for (auto& piece : Pieces(file, text)) all += FileSum(piece);
  return engine::Sha256(all);
}

std::string MissingPiece(const std::string& file, const Table::Row& row) {
  for (auto& piece : Pieces(file, Fill(Contents(file), row)))
    if (Contents(piece).empty()) return piece;
  return "";
}

std::string MissingElement(const std::string& file, const Table::Row& row) {
  const auto text = Fill(Contents(file), row);
  for (auto& [piece, element] : Links(file, text))
    if (!element.empty() && (piece.empty() ? text : Contents(piece)).find("id=\"" + element + '"') == std::string::npos)
      return piece + "#" + element;
  return "";
}

std::string NestedPiece(const std::string& file, const Table::Row& row) {
  for (auto& piece : Pieces(file, Fill(Contents(file), row)))
    if (!Pieces(piece, Contents(piece)).empty() && Contents(piece).find("<image") != std::string::npos) return piece;
  return "";
}

static std::string Png(cairo_surface_t* surface, int width, int height) {
  auto pixels = cairo_image_surface_get_data(surface);
  int stride = cairo_image_surface_get_stride(surface);
  std::string out;
  png_structp png = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, nullptr, nullptr);
  png_infop info = png_create_info_struct(png);
  png_set_write_fn(png, &out, [](png_structp p, png_bytep bytes, png_size_t size) {
    static_cast<std::string*>(png_get_io_ptr(p))->append(reinterpret_cast<char*>(bytes), size);
  }, nullptr);
  png_set_IHDR(png, info, png_uint_32(width), png_uint_32(height), 8, PNG_COLOR_TYPE_RGBA, PNG_INTERLACE_NONE,
               PNG_COMPRESSION_TYPE_DEFAULT, PNG_FILTER_TYPE_DEFAULT);
  png_set_compression_level(png, 4);
  png_set_filter(png, 0, PNG_FILTER_SUB | PNG_FILTER_UP);
  png_write_info(png, info);
  std::vector<png_byte> line(std::size_t(width) * 4);
  for (int y = 0; y < height; ++y) {
    auto from = reinterpret_cast<const std::uint32_t*>(pixels + y * stride);
    // Colours are stored multiplied by their opacity, files hold them plain.
    for (int x = 0; x < width; ++x) {
      std::uint32_t p = from[x], a = p >> 24, half = a / 2;
      auto plain = [&](std::uint32_t c) { return png_byte(a ? std::min(255u, (c * 255 + half) / a) : 0); };
      auto to = &line[std::size_t(x) * 4];
      to[0] = plain(p >> 16 & 255);
      to[1] = plain(p >> 8 & 255);
      to[2] = plain(p & 255);
      to[3] = png_byte(a);
    }
    png_write_row(png, line.data());
  }
  png_write_end(png, nullptr);
  png_destroy_write_struct(&png, &info);
  return out;
}

std::string DrawPicture(const std::string& file, const Table::Row& row) {
  auto text = Fill(Contents(file), row);
  auto fail = [&](const std::string& why) { return std::runtime_error(file + ": " + why); };
  GFile* base = g_file_new_for_path(file.c_str());
  GInputStream* in = g_memory_input_stream_new_from_data(text.data(), gssize(text.size()), nullptr);
  GError* error = nullptr;
  RsvgHandle* drawing = rsvg_handle_new_from_stream_sync(in, base, RSVG_HANDLE_FLAG_UNLIMITED, nullptr, &error);
  g_object_unref(in);
  g_object_unref(base);
  if (!drawing) {
    std::string why = error->message;
    g_error_free(error);
    throw fail(why);
  }
  double width = 0, height = 0;
  rsvg_handle_get_intrinsic_size_in_pixels(drawing, &width, &height);
  int w = int(width + .5), h = int(height + .5);
  if (w < 1 || h < 1 || w > 8192 || h > 8192) {
    g_object_unref(drawing);
    throw fail("has no size");
  }
  cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, w, h);
  cairo_t* to = cairo_create(surface);
  RsvgRectangle all{0, 0, double(w), double(h)};
  bool good = rsvg_handle_render_document(drawing, to, &all, &error);
  cairo_surface_flush(surface);
  std::string out = good ? Png(surface, w, h) : "", why = good ? "" : error->message;
  cairo_destroy(to);
  cairo_surface_destroy(surface);
  g_object_unref(drawing);
  if (!good) {
    g_error_free(error);
    throw fail(why);
  }
  return out;
}
}  // namespace pack
