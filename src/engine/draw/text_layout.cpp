// Texts: tags, line breaks, where each letter stands, and how they are drawn.
#include "engine/draw/text_layout.h"
#include <pango/pangofc-font.h>
#include <pango/pangoft2.h>
#include <unicode/ubrk.h>
#include <algorithm>
#include <cmath>
#include <cstring>
#include <unordered_map>
#include "engine/core/internal.h"
#include "engine/draw/fonts.h"
#include "engine/draw/look.h"
#include "engine/draw/style.h"

namespace engine {
namespace {
// Holds until the next one begins.
struct Span {
  std::size_t from;
  Colour colour;
  bool coloured;
  float size;
};

// Tags may stay open and cross; a closing one ends the last of its kind. Whatever is no tag stays text.
class Tags {
 public:
  Tags(std::string_view text, float size) : size_(size), spans{{0, {}, false, size}} {
    for (std::size_t i = 0; i < text.size();) {
      const std::size_t end = text[i] == '<' ? text.find('>', i) : text.npos;
      if (end != text.npos && end - i < 64 && Take(Lower(text.substr(i + 1, end - i - 1))))
        i = end + 1;
      else
        plain += text[i++];
    }
  }

 private:
  bool Take(const std::string& tag) {
    if (tag == "br" || tag == "br/" || tag == "br /") {
      plain += '\n';
      return true;
    }
    if (tag == "/color") {
      if (!colours_.empty()) colours_.pop_back();
      return Begin();
    }
    if (tag == "/size") {
      if (!sizes_.empty()) sizes_.pop_back();
      return Begin();
    }
    const bool colour = tag.starts_with("color=");
    if (!colour && !tag.starts_with("size=")) return false;
    std::string value = tag.substr(colour ? 6 : 5);
    std::erase_if(value, [](char c) { return c == '"' || c == '\'' || c == ' '; });
    if (colour) {
      Colour read;
      if (!Colour::Parse(Style::Colours(value), read)) return false;
      colours_.push_back(read);
      return Begin();
    }
    char* rest;
    const float number = std::strtof(value.c_str(), &rest);
    if (rest == value.c_str() || !(number > 0 && number < 1000) || (*rest && std::strcmp(rest, "%"))) return false;
    sizes_.push_back(*rest ? size_ * number / 100 : number);
    return Begin();
  }

  bool Begin() {
    spans.push_back({plain.size(), colours_.empty() ? Colour() : colours_.back(), !colours_.empty(),
                     sizes_.empty() ? size_ : sizes_.back()});
    return true;
  }

  float size_;
  std::vector<Colour> colours_;
  std::vector<float> sizes_;

 public:
  std::string plain;
  std::vector<Span> spans;
};

PangoContext* Context() {
  static PangoContext* context = [] {
    PangoFontMap* map = pango_ft2_font_map_new();
    pango_ft2_font_map_set_resolution(PANGO_FT2_FONT_MAP(map), 72, 72);
    // Without hints widths grow evenly with the size: lines break at the same place on every screen.
    pango_ft2_font_map_set_default_substitute(PANGO_FT2_FONT_MAP(map), [](FcPattern* pattern, gpointer) {
      FcPatternDel(pattern, FC_HINTING);
      FcPatternAddBool(pattern, FC_HINTING, FcFalse);
    }, nullptr, nullptr);
    PangoContext* made = pango_font_map_create_context(map);
    pango_context_set_language(made, pango_language_from_string("ja"));
    pango_context_set_round_glyph_positions(made, FALSE);
    return made;
  }();
  return context;
}

std::uint16_t FaceOf(PangoFont* font) {
  static std::unordered_map<PangoFont*, std::uint16_t> known;
  auto [it, fresh] = known.try_emplace(font, std::uint16_t(0));
  if (fresh) {
    g_object_ref(font);  // its address is the key
    FcPattern* pattern = pango_fc_font_get_pattern(PANGO_FC_FONT(font));
    FcChar8* file = nullptr;
    int index = 0;
    FcPatternGetString(pattern, FC_FILE, 0, &file);
    FcPatternGetInteger(pattern, FC_INDEX, 0, &index);
    it->second = Fonts::Face(file ? reinterpret_cast<const char*>(file) : "", index);
  }
  return it->second;
}

constexpr float unit = PANGO_SCALE;

bool Utf8(std::string_view text) { return g_utf8_validate(text.data(), gssize(text.size()), nullptr); }

// What is no UTF-8 would make Pango refuse all of it.
std::string Mended(std::string_view text) {
  char* good = g_utf8_make_valid(text.data(), gssize(text.size()));
  std::string out = good;
  g_free(good);
  return out;
}

// Neither a mark, nor a small kana or "ー", which lean on the letter before them.
bool IsFullLetter(gunichar character) {
  return g_unichar_isalnum(character) &&
         g_unichar_break_type(character) != G_UNICODE_BREAK_CONDITIONAL_JAPANESE_STARTER;
}

// Whether the line holds one full letter at most: "す。", "のっ！".
bool IsLone(const char* text, const PangoLayoutLine& line) {
  int letters = 0;
  for (const char* at = text + line.start_index; at < text + line.start_index + line.length; at = g_utf8_next_char(at))
    letters += IsFullLetter(g_utf8_get_char(at)) ? 1 : 0;
  return letters <= 1;
}

// Whether a line may begin at that place, behind the mark that ends a phrase.
bool BeginsPhrase(const char* at) {
  constexpr std::u32string_view kEnds = U"、。！？…\u3000";
  const gunichar first = g_utf8_get_char(at);
  return kEnds.find(char32_t(g_utf8_get_char(g_utf8_prev_char(at)))) != kEnds.npos &&
         (IsFullLetter(first) || g_unichar_break_type(first) == G_UNICODE_BREAK_OPEN_PUNCTUATION);
}

int WidthOf(PangoLayoutLine& line) {
  PangoRectangle logical;
  pango_layout_line_get_extents(&line, nullptr, &logical);
  return logical.width;
}

// Where the last line of a paragraph should begin: with its whole phrase if there is room for that, else so that it is
// no lone letter.
int BestStart(const char* text, PangoLayoutLine& before, PangoLayoutLine& last, int width) {
  constexpr int kTaken = 3;
  const char* const start = text + last.start_index;
  if (BeginsPhrase(start) && !IsLone(text, last)) return last.start_index;
  const int leastKept = std::max(width / 3, WidthOf(before) + WidthOf(last) - width + PANGO_SCALE);
  for (const char* at = g_utf8_prev_char(start); at > text + before.start_index; at = g_utf8_prev_char(at)) {
    if (!BeginsPhrase(at)) continue;
    int kept = 0;
    pango_layout_line_index_to_x(&before, int(at - text), FALSE, &kept);
    if (kept >= leastKept) return int(at - text);
    break;
  }
  const bool canSpare = g_utf8_strlen(text + before.start_index, before.length) > 2 * kTaken;
  return canSpare && IsLone(text, last) ? int(g_utf8_offset_to_pointer(start, -kTaken) - text) : last.start_index;
}

PangoLayoutLine& LineOf(const GSList* link) { return *static_cast<PangoLayoutLine*>(link->data); }

// A part of a text, in bytes.
struct Part {
  int begin, end;
};

int WidestLineOf(PangoLayout* layout) {
  int widest = 0;
  for (const GSList* link = pango_layout_get_lines_readonly(layout); link; link = link->next)
    widest = std::max(widest, WidthOf(LineOf(link)));
  return widest;
}

// From now on no line breaks within any of the parts. False: that would need a further line, or one would not fit, and
// all stays as it was.
bool Join(PangoLayout* layout, const std::vector<Part>& parts) {
  if (parts.empty()) return true;
  const int lines = pango_layout_get_line_count(layout);
  const int room = std::max(pango_layout_get_width(layout), WidestLineOf(layout));
  PangoAttrList* before = pango_attr_list_ref(pango_layout_get_attributes(layout));
  PangoAttrList* attributes = before ? pango_attr_list_copy(before) : pango_attr_list_new();
  for (const Part& part : parts) {
    PangoAttribute* joint = pango_attr_allow_breaks_new(FALSE);
    joint->start_index = guint(part.begin);
    joint->end_index = guint(part.end);
    pango_attr_list_insert(attributes, joint);
  }
  pango_layout_set_attributes(layout, attributes);
  pango_attr_list_unref(attributes);
  const bool fits = pango_layout_get_line_count(layout) <= lines && WidestLineOf(layout) <= room;
  if (!fits) pango_layout_set_attributes(layout, before);
  pango_attr_list_unref(before);
  return fits;
}

// The words with the particles that follow them: "下から", "見るのは", "大好きだ。".
std::vector<Part> PhrasesOf(const char* text) {
  UErrorCode error = U_ZERO_ERROR;
  static UBreakIterator* const breaks = ubrk_open(UBRK_LINE, "ja@lw=phrase", nullptr, 0, &error);
  if (!breaks) return {};  // an ICU without its data
  UText* source = utext_openUTF8(nullptr, text, -1, &error);
  ubrk_setUText(breaks, source, &error);
  std::vector<Part> phrases;
  if (U_SUCCESS(error))
    for (int begin = 0, end = ubrk_next(breaks); end != UBRK_DONE; begin = end, end = ubrk_next(breaks))
      phrases.push_back({begin, end});
  utext_close(source);
  return phrases;
}

// Lets lines break between phrases only, where there is room for that.
void KeepPhrases(PangoLayout* layout) {
  bool isWrapped = false;
  for (const GSList* link = pango_layout_get_lines_readonly(layout); link; link = link->next)
    isWrapped |= !LineOf(link).is_paragraph_start;
  if (!isWrapped) return;

  const char* text = pango_layout_get_text(layout);
  std::vector<Part> phrases = PhrasesOf(text);
  for (Part& phrase : phrases)  // the break behind a line feed must stay
    while (phrase.end > phrase.begin && text[phrase.end - 1] == '\n') --phrase.end;
  std::erase_if(phrases, [](const Part& phrase) { return phrase.end == phrase.begin; });
  Join(layout, phrases);
}

// Moves the last break of each paragraph to its best place. False: there is no room for that.
bool TidyEnds(PangoLayout* layout) {
  const char* text = pango_layout_get_text(layout);
  std::vector<Part> joints;
  for (const GSList* link = pango_layout_get_lines_readonly(layout); link->next; link = link->next) {
    PangoLayoutLine& last = LineOf(link->next);
    const bool endsParagraph = !link->next->next || LineOf(link->next->next).is_paragraph_start;
    if (last.is_paragraph_start || !endsParagraph) continue;
    const int start = BestStart(text, LineOf(link), last, pango_layout_get_width(layout));
    if (start != last.start_index) joints.push_back({start, last.start_index + last.length});
  }
  return Join(layout, joints);
}

// Pango's work for each joint grows with the text, and with the joints before it: a log of 20 KB would take 16 seconds.
constexpr std::size_t kLongestWithChosenBreaks = 2000;

void ChooseBreaks(PangoLayout* layout) {
  PangoAttrList* plain = pango_attr_list_ref(pango_layout_get_attributes(layout));
  KeepPhrases(layout);
  if (!TidyEnds(layout)) {  // a lone letter would take a whole long phrase along
    pango_layout_set_attributes(layout, plain);
    TidyEnds(layout);
  }
  pango_attr_list_unref(plain);
}

// A text without its tags.
struct PlainText {
  std::string bytes;
  std::vector<Span> spans;
  std::vector<int> characters;  // which one each byte belongs to, in UTF-16 units; at the end, how many there are
};

bool ContinuesCharacter(char byte) { return (static_cast<unsigned char>(byte) & 0xC0) == 0x80; }

int Utf16UnitsOf(char firstByte) { return static_cast<unsigned char>(firstByte) >= 0xF0 ? 2 : 1; }

std::vector<int> CharactersOfBytes(const std::string& bytes) {
  std::vector<int> characters(bytes.size() + 1);
  int count = 0;
  for (std::size_t i = 0; i < bytes.size(); ++i) {
    if (ContinuesCharacter(bytes[i])) {
      characters[i] = characters[i - 1];
      continue;
    }
    characters[i] = count;
    count += Utf16UnitsOf(bytes[i]);
  }
  characters.back() = count;
  return characters;
}

PlainText PlainTextOf(const TextRequest& request, float size) {
  const std::string_view source = request.text.substr(0, request.text.find('\0'));
  PlainText text{Utf8(source) ? std::string(source) : Mended(source), {{0, {}, false, size}}, {}};
  // Only ever before a line feed, where it would break the line twice. First: spans count the bytes that stay.
  std::erase(text.bytes, '\r');
  if (request.markup && text.bytes.find('<') != std::string::npos) {
    Tags tags(text.bytes, size);
    text.bytes = std::move(tags.plain);
    text.spans = std::move(tags.spans);
  }
  text.characters = CharactersOfBytes(text.bytes);
  return text;
}

void SetSizesOfSpans(PangoLayout* layout, const PlainText& text, float size) {
  const std::vector<Span>& spans = text.spans;
  PangoAttrList* attributes = pango_attr_list_new();
  for (std::size_t i = 0; i < spans.size(); ++i) {
    const std::size_t end = i + 1 < spans.size() ? spans[i + 1].from : text.bytes.size();
    if (spans[i].size == size || spans[i].from >= end) continue;
    PangoAttribute* attribute = pango_attr_size_new_absolute(int(spans[i].size * unit));
    attribute->start_index = guint(spans[i].from);
    attribute->end_index = guint(end);
    pango_attr_list_insert(attributes, attribute);
  }
  pango_layout_set_attributes(layout, attributes);
  pango_attr_list_unref(attributes);
}

// The caller releases it.
PangoLayout* NewLayout(const PlainText& text, const Style::Font& font, float size, const TextRequest& request) {
  PangoLayout* layout = pango_layout_new(Context());
  PangoFontDescription* description = pango_font_description_new();
  pango_font_description_set_family(description, font.family.c_str());
  pango_font_description_set_weight(description, PangoWeight(font.weight));
  pango_font_description_set_absolute_size(description, double(size * unit));
  pango_layout_set_font_description(layout, description);
  pango_font_description_free(description);
  pango_layout_set_text(layout, text.bytes.data(), int(text.bytes.size()));
  if (text.spans.size() > 1) SetSizesOfSpans(layout, text, size);
  if (request.width > 0) {
    pango_layout_set_width(layout, int(request.width * unit));
    pango_layout_set_wrap(layout, PANGO_WRAP_WORD_CHAR);
  }
  if (request.spacing != 1) pango_layout_set_line_spacing(layout, request.spacing);
  const bool isShort = text.bytes.size() <= kLongestWithChosenBreaks;
  if (request.width > 0 && !request.typed && isShort) ChooseBreaks(layout);
  return layout;
}

// Fills in size and lines. Returns how far the alignment moves each line to the right.
std::vector<float> MeasureLines(PangoLayout* layout, Align align, TextLayout& out) {
  std::vector<float> widths;
  PangoLayoutIter* iter = pango_layout_get_iter(layout);
  do {
    PangoRectangle logical;
    int top = 0, bottom = 0;
    pango_layout_iter_get_line_extents(iter, nullptr, &logical);
    pango_layout_iter_get_line_yrange(iter, &top, &bottom);
    if (widths.empty()) out.lineHeight = float(bottom - top) / unit;
    widths.push_back(float(logical.width) / unit);
    out.size.y = float(bottom) / unit;
  } while (pango_layout_iter_next_line(iter));
  pango_layout_iter_free(iter);
  out.size.x = std::ranges::max(widths);
  out.lines = pango_layout_get_line_count(layout);

  const float share = align == Align::left ? 0 : align == Align::center ? .5f : 1;
  std::vector<float> indents;
  for (const float width : widths) indents.push_back((out.size.x - width) * share);
  return indents;
}

void PlaceLetters(PangoLayout* layout, const PlainText& text, const std::vector<float>& indents, TextLayout& out) {
  const std::vector<Span>& spans = text.spans;
  std::size_t line = 0, span = 0;
  PangoLayoutIter* iter = pango_layout_get_iter(layout);
  do {
    PangoLayoutRun* run = pango_layout_iter_get_run_readonly(iter);
    if (!run) {  // the end of a line
      ++line;
      continue;
    }
    PangoRectangle extents;
    pango_layout_iter_get_run_extents(iter, nullptr, &extents);
    const float baseline = float(pango_layout_iter_get_baseline(iter)) / unit;
    const std::uint16_t face = FaceOf(run->item->analysis.font);
    float x = float(extents.x) / unit + indents[std::min(line, indents.size() - 1)];
    for (int i = 0; i < run->glyphs->num_glyphs; ++i) {
      const PangoGlyphInfo& glyph = run->glyphs->glyphs[i];
      const std::size_t byte = std::size_t(run->item->offset + run->glyphs->log_clusters[i]);
      while (span + 1 < spans.size() && spans[span + 1].from <= byte) ++span;
      while (span > 0 && spans[span].from > byte) --span;
      const std::string_view rest = std::string_view(text.bytes).substr(byte);
      const bool space = rest.starts_with(' ') || rest.starts_with("\u3000");
      if (!space && glyph.glyph != PANGO_GLYPH_EMPTY && !(glyph.glyph & PANGO_GLYPH_UNKNOWN_FLAG)) {
        const Span& look = spans[span];
        // The font sets these dots on the baseline; in Japanese they stand at half height.
        const float up = (rest.starts_with("…") ? look.size * .3f : 0) - baseline;
        const Vec2 at{x + float(glyph.geometry.x_offset) / unit, up - float(glyph.geometry.y_offset) / unit};
        out.letters.push_back({glyph.glyph, face, look.coloured, look.size, at, look.colour, text.characters[byte]});
      }
      x += float(glyph.geometry.width) / unit;
    }
  } while (pango_layout_iter_next_run(iter));
  pango_layout_iter_free(iter);
}

// One before each UTF-16 unit, and one at the end. Both halves of a character have the same.
void PlaceCarets(PangoLayout* layout, const PlainText& text, const std::vector<float>& indents, TextLayout& out) {
  for (std::size_t i = 0; i <= text.bytes.size(); ++i) {
    if (ContinuesCharacter(text.bytes[i])) continue;
    PangoRectangle place;
    int line = 0;
    pango_layout_index_to_pos(layout, int(i), &place);
    pango_layout_index_to_line_x(layout, int(i), 0, &line, nullptr);
    const float indent = indents[std::size_t(std::clamp(line, 0, int(indents.size()) - 1))];
    const Vec2 caret{float(place.x) / unit + indent, -float(place.y + place.height) / unit};
    out.carets.insert(out.carets.end(), std::size_t(Utf16UnitsOf(text.bytes[i])), caret);
  }
}
}  // namespace

TextLayout LayOut(const TextRequest& request) {
  const Style::Font& font = Style::FontOf(request.font);
  const float size = std::clamp(request.size, 1.f, 1000.f);
  const PlainText text = PlainTextOf(request, size);
  PangoLayout* layout = NewLayout(text, font, size, request);

  TextLayout out;
  out.soft = font.soft;
  out.characters = text.characters.back();
  const std::vector<float> indents = MeasureLines(layout, request.align, out);
  PlaceLetters(layout, text, indents, out);
  if (request.carets) PlaceCarets(layout, text, indents, out);
  g_object_unref(layout);
  return out;
}

// ---- drawing ----
namespace {
struct Pen {
  Painter& painter;
  const TextLayout& text;
  int visible;
  const Material* material;
  // Top left of the text, and how much it is shrunk.
  Vec2 corner;
  float scale;
  // Of the object, in pixels; upright: letters sit on whole pixels.
  Vec3 origin;
  bool upright;

  Vertex Ink(Colour colour) const {
    Look look = LookOf(material, colour * painter.tint, true);
    look.colour.a *= look.seen ? painter.opacity : 0;
    return look.Point();
  }

  // All letters widened by the same stroke; tags colour them only on the last pass.
  void Write(float stroke, Vec2 shift, Colour colour, bool tags) const {
    const float pixels = painter.steadyPixels * scale, unit = 1 / painter.steadyPixels;
    const Vertex plain = Ink(colour);
    Vertex tagged = plain;
    Colour last = colour;
    const Vec2 start{std::round(origin.x + corner.x * painter.pixelsPerUnit),
                     std::round(origin.y + corner.y * painter.pixelsPerUnit)};
    BatchState state = painter.state;
    for (const Letter& letter : text.letters) {
      if (letter.character >= visible) continue;
      const Fonts::Glyph& glyph =
          Fonts::Find(letter.face, letter.glyph, letter.size * pixels, (letter.size * text.soft + stroke) * pixels);
      if (!glyph.spot.texture) continue;
      Vec2 at = corner + letter.at * scale + shift;
      if (upright) {  // the text as a whole first: a sliding one keeps the distances of its letters
        const Vec2 inside = (letter.at * scale + shift) * painter.pixelsPerUnit;
        at = {(start.x + std::round(inside.x) - origin.x) * unit, (start.y + std::round(inside.y) - origin.y) * unit};
      }
      const bool own = tags && letter.ownColour;
      if (own && !(letter.colour == last)) {
        last = letter.colour;
        tagged = Ink(last.WithAlpha(last.a * colour.a));
      }
      const Vertex& ink = own ? tagged : plain;
      if (!ink.colour[3]) continue;
      const float left = at.x + float(glyph.left) * unit, top = at.y + float(glyph.top) * unit,
                  right = left + float(glyph.size.x) * unit, bottom = top - float(glyph.size.y) * unit;
      Vertex corners[4] = {ink, ink, ink, ink};
      corners[0].at = painter.At({left, bottom});
      corners[0].uv = {glyph.spot.left, glyph.spot.bottom};
      corners[1].at = painter.At({left, top});
      corners[1].uv = {glyph.spot.left, glyph.spot.top};
      corners[2].at = painter.At({right, top});
      corners[2].uv = {glyph.spot.right, glyph.spot.top};
      corners[3].at = painter.At({right, bottom});
      corners[3].uv = {glyph.spot.right, glyph.spot.bottom};
      state.texture = glyph.spot.texture;
      painter.batch.Quad(state, corners);
    }
  }
};
}  // namespace

void Draw(Painter& painter, const TextLayout& text, Box box, const TextPaint& paint, const Material* material) {
  if (text.letters.empty() || paint.visible <= 0 || painter.steadyPixels < 1e-4f || painter.opacity < .002f) return;
  const float scale = paint.shrink && text.size.x > box.size.x && box.size.x > 0 ? box.size.x / text.size.x : 1;
  const Vec2 room = box.size - text.size * scale;
  const float x = paint.align == Align::left     ? 0
                  : paint.align == Align::center ? room.x / 2
                                                 : room.x,
              y = paint.valign == VAlign::bottom   ? 0
                  : paint.valign == VAlign::middle ? room.y / 2
                                                   : room.y;
  const Vec3 origin = painter.view.ToPixels(painter.At({0, 0})),
             right = painter.view.ToPixels(painter.At({1, 0})) - origin,
             up = painter.view.ToPixels(painter.At({0, 1})) - origin;
  const float size = painter.steadyPixels, close = size * .002f;
  const bool upright = std::fabs(right.x - size) < close && std::fabs(up.y - size) < close &&
                       std::fabs(right.y) < close && std::fabs(up.x) < close;
  const Pen pen{painter, text,   paint.visible, material, box.at + Vec2{x, y + text.size.y * scale},
                scale,   origin, upright};
  if (paint.shadow.x || paint.shadow.y)
    pen.Write(paint.outline, paint.shadow, paint.shadowColour.WithAlpha(paint.shadowColour.a * paint.colour.a), false);
  if (paint.outline > 0)
    pen.Write(paint.outline, {}, paint.outlineColour.WithAlpha(paint.outlineColour.a * paint.colour.a), false);
  pen.Write(0, {}, paint.colour, true);
}
}  // namespace engine
