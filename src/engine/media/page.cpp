#include "engine/media/page.h"
#include <gumbo.h>
#include <litehtml/litehtml.h>
#include <pango/pangocairo.h>
#include <algorithm>
#include <cmath>
#include <cstring>
#include <map>
#include <unordered_map>
#include "engine/core/library.h"
#include "engine/data.h"
#include "engine/draw/pictures.h"

namespace engine {
namespace lh = litehtml;

namespace {
// The package brings no style sheet of its own. What pages look like stands in resources/page.css.
constexpr const char* kPlainStyle = R"(
html,body,div,p,h1,h2,h3,h4,ul,ol,dl,dt,dd,section,article,header,footer,nav,address,blockquote,pre,hr,form,main,figure{display:block}
head,style,script,title,meta,link,template{display:none}
body{margin:8px} p{margin:0.8em 0} h1{font-size:1.6em;margin:0.6em 0;font-weight:bold} h2{font-size:1.35em;margin:0.7em 0;font-weight:bold}
h3{font-size:1.15em;margin:0.8em 0;font-weight:bold} ul,ol{margin:0.8em 0;padding-left:2em} ul{list-style-type:disc} ol{list-style-type:decimal}
li{display:list-item} dd{margin-left:2em} dt,b,strong,th{font-weight:bold} i,em{font-style:italic} u{text-decoration:underline}
small{font-size:0.85em} a{color:#0060c0;text-decoration:underline;cursor:pointer} hr{border-top:1px solid #999;margin:0.8em 0}
pre,code{font-family:monospace} pre{white-space:pre} center{text-align:center;display:block}
table{display:table;border-collapse:separate;border-spacing:2px} tr{display:table-row} td,th{display:table-cell;padding:2px;vertical-align:inherit}
thead{display:table-header-group} tbody{display:table-row-group} tfoot{display:table-footer-group} caption{display:table-caption;text-align:center}
th{text-align:center} img{display:inline-block} br{display:inline-block}
)";

PangoLanguage* Japanese() { return pango_language_from_string("ja"); }

struct Font {
  PangoFontDescription* description = pango_font_description_new();
  unsigned decoration = 0;
  int ascent = 0, descent = 0;
  std::unordered_map<std::string, int> widths;  // layout asks for the same words again and again

  ~Font() { pango_font_description_free(description); }
};

void Use(cairo_t* c, lh::web_color k) {
  cairo_set_source_rgba(c, k.red / 255., k.green / 255., k.blue / 255., k.alpha / 255.);
}

void Outline(cairo_t* c, const lh::position& p, const lh::border_radiuses& r) {
  const double left = p.x, top = p.y, right = p.x + p.width, bottom = p.y + p.height;
  cairo_new_sub_path(c);
  cairo_arc(c, right - r.top_right_x, top + r.top_right_x, r.top_right_x, -M_PI / 2, 0);
  cairo_arc(c, right - r.bottom_right_x, bottom - r.bottom_right_x, r.bottom_right_x, 0, M_PI / 2);
  cairo_arc(c, left + r.bottom_left_x, bottom - r.bottom_left_x, r.bottom_left_x, M_PI / 2, M_PI);
  cairo_arc(c, left + r.top_left_x, top + r.top_left_x, r.top_left_x, M_PI, 1.5 * M_PI);
  cairo_close_path(c);
}

// ---- what can be laid out: each element costs as much as what lies above it, and a table four times what it holds
constexpr int kMostTags = 5000, kDeepest = 64;
constexpr double kMostWork = 1e6;     // elements: about a second
constexpr int kMostPixels = 1 << 24;  // of all pictures of a page

bool IsDeeper(const GumboNode& node, int levels) {
  if (node.type != GUMBO_NODE_ELEMENT) return false;
  if (levels == 0) return true;
  const GumboVector& children = node.v.element.children;
  for (unsigned i = 0; i < children.length; ++i)
    if (IsDeeper(*static_cast<const GumboNode*>(children.data[i]), levels - 1)) return true;
  return false;
}

bool IsFlat(const std::string& html) {
  if (std::ranges::count(html, '<') > 2 * kMostTags) return false;
  GumboOutput* read = gumbo_parse_with_options(&kGumboDefaultOptions, html.data(), html.size());
  const bool deep = IsDeeper(*read->root, kDeepest);
  gumbo_destroy_output(&kGumboDefaultOptions, read);
  return !deep;
}

double WorkFor(const lh::element& element) {
  double work = 1;
  for (int i = 0; i < int(element.get_children_count()); ++i) work += WorkFor(*element.get_child(i));
  const lh::style_display display = element.get_display();
  return display == lh::display_table || display == lh::display_inline_table ? 4 * work : work;
}

// None when it is damaged.
cairo_surface_t* ReadPng(const std::string& bytes) {
  std::string_view rest = bytes;
  auto* surface = cairo_image_surface_create_from_png_stream([](void* from, unsigned char* to, unsigned count) {
    auto& rest = *static_cast<std::string_view*>(from);
    if (rest.size() < count) return CAIRO_STATUS_READ_ERROR;
    std::memcpy(to, rest.data(), count);
    rest.remove_prefix(count);
    return CAIRO_STATUS_SUCCESS;
  }, &rest);
  if (cairo_surface_status(surface) == CAIRO_STATUS_SUCCESS) return surface;
  cairo_surface_destroy(surface);
  return nullptr;
}
}  // namespace

std::string JoinUrl(const std::string& base, const std::string& reference) {
  if (reference.find(':') < reference.find_first_of("/?#")) return reference;
  const auto scheme = base.find("://");
  const auto path = std::min(base.find_first_of("/?#", scheme == base.npos ? 0 : scheme + 3), base.size());
  const std::string plain = base.substr(0, std::min(base.find_first_of("?#"), base.size()));
  if (reference.empty()) return base;
  if (reference.starts_with("//")) return base.substr(0, base.find(':') + 1) + reference;
  if (reference[0] == '/') return base.substr(0, path) + reference;
  if (reference[0] == '?') return plain + reference;
  if (reference[0] == '#') return base.substr(0, std::min(base.find('#'), base.size())) + reference;
  const auto folder = plain.rfind('/');
  return folder == plain.npos || folder < path ? base.substr(0, path) + "/" + reference
                                               : plain.substr(0, folder + 1) + reference;
}

struct Page::Body final : lh::document_container {
  std::string url, tapped;
  std::vector<std::string> wanted;
  std::map<std::string, cairo_surface_t*> pictures;  // null until they have come
  int pixels = 0;                                    // that they have
  lh::context style;
  lh::document::ptr document;
  cairo_surface_t* paper = cairo_image_surface_create(CAIRO_FORMAT_A8, 1, 1);  // to measure on
  cairo_t* pen = cairo_create(paper);
  PangoContext* pango = pango_cairo_create_context(pen);

  explicit Body(std::string from) : url(std::move(from)) {
    pango_context_set_language(pango, Japanese());
    auto* options = cairo_font_options_create();  // with hinted or rounded letters the larger page would jump
    cairo_font_options_set_hint_metrics(options, CAIRO_HINT_METRICS_OFF);
    cairo_font_options_set_hint_style(options, CAIRO_HINT_STYLE_NONE);
    pango_cairo_context_set_font_options(pango, options);
    cairo_font_options_destroy(options);
    pango_context_set_round_glyph_positions(pango, false);
    style.load_master_stylesheet((kPlainStyle + ReadFile(Paths::Resources() + "/page.css").value_or("")).c_str());
  }

  ~Body() {
    document = nullptr;
    for (auto& [address, picture] : pictures)
      if (picture) cairo_surface_destroy(picture);
    g_object_unref(pango);
    cairo_destroy(pen);
    cairo_surface_destroy(paper);
  }

  // ---- text
  lh::uint_ptr create_font(const char* face, int size, int weight, lh::font_style slant, unsigned decoration,
                           lh::font_metrics* metrics) override {
    auto* font = new Font;
    std::string family(face);
    std::erase_if(family, [](char c) { return c == '"' || c == '\''; });
    // A whole description would read the 1 of "M PLUS 1" as a size.
    pango_font_description_set_family(font->description, family.c_str());
    pango_font_description_set_absolute_size(font->description, std::clamp(size, 1, 400) * PANGO_SCALE);
    pango_font_description_set_weight(font->description, PangoWeight(std::clamp(weight, 100, 1000)));
    if (slant == lh::fontStyleItalic) pango_font_description_set_style(font->description, PANGO_STYLE_ITALIC);
    auto* measured = pango_context_get_metrics(pango, font->description, Japanese());
    font->decoration = decoration;
    font->ascent = PANGO_PIXELS(pango_font_metrics_get_ascent(measured));
    font->descent = PANGO_PIXELS(pango_font_metrics_get_descent(measured));
    pango_font_metrics_unref(measured);
    metrics->ascent = font->ascent;
    metrics->descent = font->descent;
    metrics->height = font->ascent + font->descent;
    metrics->x_height = size / 2;
    metrics->draw_spaces = decoration != 0;
    return lh::uint_ptr(font);
  }

  void delete_font(lh::uint_ptr font) override { delete reinterpret_cast<Font*>(font); }

  PangoLayout* Line(const char* text, const Font& font) const {
    auto* line = pango_layout_new(pango);
    pango_layout_set_font_description(line, font.description);
    pango_layout_set_text(line, text, -1);
    return line;
  }

  int text_width(const char* text, lh::uint_ptr handle) override {
    auto& font = *reinterpret_cast<Font*>(handle);
    auto [width, isNew] = font.widths.try_emplace(text, 0);
    if (isNew) {
      auto* line = Line(text, font);
      pango_layout_get_pixel_size(line, &width->second, nullptr);
      g_object_unref(line);
    }
    return width->second;
  }

  void draw_text(lh::uint_ptr to, const char* text, lh::uint_ptr handle, lh::web_color colour,
                 const lh::position& at) override {
    auto* c = reinterpret_cast<cairo_t*>(to);
    const auto& font = *reinterpret_cast<Font*>(handle);
    auto* line = Line(text, font);
    const double base = at.y + font.ascent;
    Use(c, colour);
    cairo_move_to(c, at.x, base - double(pango_layout_get_baseline(line)) / PANGO_SCALE);
    pango_cairo_show_layout(c, line);
    g_object_unref(line);
    const auto rule = [&](double y) {
      cairo_rectangle(c, at.x, y, at.width, std::max(1., font.ascent / 16.));
      cairo_fill(c);
    };
    if (font.decoration & lh::font_decoration_underline) rule(base + font.descent * .35);
    if (font.decoration & lh::font_decoration_linethrough) rule(base - font.ascent * .35);
  }

  // Lines may break between most Japanese characters, but none may begin with 。 or ）: Pango knows.
  void split_text(const char* text, const std::function<void(const char*)>& onWord,
                  const std::function<void(const char*)>& onSpace) override {
    const int count = int(g_utf8_strlen(text, -1));
    std::vector<PangoLogAttr> breaks(std::size_t(count) + 1);
    pango_get_log_attrs(text, -1, -1, Japanese(), breaks.data(), count + 1);
    std::string word;
    const auto flush = [&] {
      if (!word.empty()) onWord(word.c_str());
      word.clear();
    };
    for (int i = 0; i < count; ++i) {
      const char* next = g_utf8_next_char(text);
      const std::string letter(text, next);
      const bool space = std::strchr(" \n\t\r", *text);
      if (space || breaks[std::size_t(i)].is_line_break) flush();
      if (space)
        onSpace(letter.c_str());
      else
        word += letter;
      text = next;
    }
    flush();
  }

  int pt_to_px(int pt) const override { return int(std::lround(pt * 4 / 3.)); }

  int get_default_font_size() const override { return 16; }

  const char* get_default_font_name() const override { return "Noto Sans CJK JP"; }

  // ---- boxes
  void draw_background(lh::uint_ptr to, const lh::background_paint& paint) override {
    auto* c = reinterpret_cast<cairo_t*>(to);
    cairo_save(c);
    Outline(c, paint.border_box, paint.border_radius);
    cairo_clip(c);
    if (paint.color.alpha) {
      Use(c, paint.color);
      cairo_paint(c);
    }
    const auto found = paint.image.empty() ? pictures.end() : pictures.find(JoinUrl(url, paint.image));
    if (found != pictures.end() && found->second && paint.image_size.width > 0 && paint.image_size.height > 0) {
      auto* picture = found->second;
      cairo_translate(c, paint.position_x, paint.position_y);
      cairo_scale(c, double(paint.image_size.width) / cairo_image_surface_get_width(picture),
                  double(paint.image_size.height) / cairo_image_surface_get_height(picture));
      cairo_set_source_surface(c, picture, 0, 0);
      if (paint.repeat != lh::background_repeat_no_repeat)
        cairo_pattern_set_extend(cairo_get_source(c), CAIRO_EXTEND_REPEAT);
      cairo_paint(c);
    }
    cairo_restore(c);
  }

  void draw_borders(lh::uint_ptr to, const lh::borders& borders, const lh::position& at, bool) override {
    auto* c = reinterpret_cast<cairo_t*>(to);
    if (borders.radius.top_left_x && borders.top.width) {  // round boxes have the same border all around
      cairo_save(c);
      Outline(c, at, borders.radius);
      cairo_clip_preserve(c);
      Use(c, borders.top.color);
      cairo_set_line_width(c, 2 * borders.top.width);
      cairo_stroke(c);
      cairo_restore(c);
      return;
    }
    const auto side = [c](const lh::border& border, double x, double y, double width, double height) {
      if (!border.width || border.style <= lh::border_style_hidden) return;
      Use(c, border.color);
      cairo_rectangle(c, x, y, width, height);
      cairo_fill(c);
    };
    side(borders.top, at.x, at.y, at.width, borders.top.width);
    side(borders.bottom, at.x, at.bottom() - borders.bottom.width, at.width, borders.bottom.width);
    side(borders.left, at.x, at.y, borders.left.width, at.height);
    side(borders.right, at.right() - borders.right.width, at.y, borders.right.width, at.height);
  }

  void draw_list_marker(lh::uint_ptr to, const lh::list_marker& marker) override {
    auto* c = reinterpret_cast<cairo_t*>(to);
    if (marker.marker_type >= lh::list_style_type_armenian) {
      const std::string number = std::to_string(marker.index) + ".";
      lh::position at = marker.pos;
      at.x -= text_width(number.c_str(), marker.font) + 4 - marker.pos.width;
      return draw_text(to, number.c_str(), marker.font, marker.color, at);
    }
    const double radius = marker.pos.width / 2.;
    Use(c, marker.color);
    if (marker.marker_type == lh::list_style_type_square)
      cairo_rectangle(c, marker.pos.x, marker.pos.y, marker.pos.width, marker.pos.height);
    else
      cairo_arc(c, marker.pos.x + radius, marker.pos.y + marker.pos.height / 2., radius, 0, 2 * M_PI);
    if (marker.marker_type == lh::list_style_type_circle)
      cairo_set_line_width(c, 1), cairo_stroke(c);
    else
      cairo_fill(c);
  }

  // ---- pictures and links
  void load_image(const char* source, const char*, bool) override {
    std::string address = JoinUrl(url, source);
    if (pictures.try_emplace(address, nullptr).second) wanted.push_back(std::move(address));
  }

  void get_image_size(const char* source, const char*, lh::size& size) override {
    const auto found = pictures.find(JoinUrl(url, source));
    if (found == pictures.end() || !found->second) return;
    size.width = cairo_image_surface_get_width(found->second);
    size.height = cairo_image_surface_get_height(found->second);
  }

  void on_anchor_click(const char* address, const lh::element::ptr&) override { tapped = JoinUrl(url, address); }

  // ---- what our pages do not need
  void set_clip(const lh::position&, const lh::border_radiuses&, bool, bool) override {}

  void del_clip() override {}

  void get_client_rect(lh::position& client) const override { client = {0, 0, kWidth, kWidth}; }

  void get_media_features(lh::media_features& media) const override {
    media.type = lh::media_type_screen;
    media.width = media.device_width = media.height = media.device_height = kWidth;
    media.color = 8;
    media.resolution = 96;
  }

  void get_language(std::string& language, std::string& culture) const override { language = "ja", culture = "JP"; }

  void transform_text(std::string&, lh::text_transform) override {}

  void set_caption(const char*) override {}

  void set_base_url(const char*) override {}

  void link(const std::shared_ptr<lh::document>&, const lh::element::ptr&) override {}

  void set_cursor(const char*) override {}

  void import_css(std::string&, const std::string&, std::string&) override {}

  std::shared_ptr<lh::element> create_element(const char*, const lh::string_map&,
                                              const std::shared_ptr<lh::document>&) override {
    return nullptr;
  }
};

Page::Page(const std::string& html, std::string url) {
  OpenLibraries({"pangocairo-1.0"});
  body_ = std::make_unique<Body>(std::move(url));
  const auto read = [this](const char* text) { return lh::document::createFromUTF8(text, body_.get(), &body_->style); };
  if (IsFlat(html)) body_->document = read(html.c_str());
  good_ = body_->document && WorkFor(*body_->document->root()) <= kMostWork;
  if (!good_) body_->document = read("");
  body_->document->render(kWidth);
}

Page::~Page() = default;

int Page::Height() const { return body_->document->height(); }

void Page::Draw(cairo_t* c, double top, double height) {
  cairo_save(c);
  cairo_translate(c, 0, -top);
  lh::position part(0, int(top), kWidth, int(height) + 2);
  body_->document->draw(lh::uint_ptr(c), 0, 0, &part);
  cairo_restore(c);
}

std::string Page::LinkAt(Vec2i at) {
  lh::position::vector changed;
  body_->tapped.clear();
  body_->document->on_mouse_over(at.x, at.y, at.x, at.y, changed);
  body_->document->on_lbutton_down(at.x, at.y, at.x, at.y, changed);
  body_->document->on_lbutton_up(at.x, at.y, at.x, at.y, changed);
  return body_->tapped;
}

std::vector<std::string> Page::WantedPictures() { return std::exchange(body_->wanted, {}); }

void Page::GivePicture(const std::string& address, const std::string& png) {
  auto& picture = body_->pictures[address];
  const Vec2i size = BitmapSize(png);  // none: it is damaged, or too large by itself
  if (picture || size.x == 0 || size.x * size.y > kMostPixels - body_->pixels) return;
  picture = ReadPng(png);
  if (!picture) return;
  body_->pixels += size.x * size.y;
  body_->document->render(kWidth);
}
}  // namespace engine
