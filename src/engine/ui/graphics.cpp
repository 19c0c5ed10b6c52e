// Pictures and texts below a canvas.
#include <algorithm>
#include "engine/draw/style.h"
#include "engine/draw/text_layout.h"
#include "engine/ui/input_field.h"
#include "engine/ui/internal.h"

namespace engine {
REGISTER(Graphic, Component)
REGISTER(Image, Graphic)
REGISTER(RawImage, Graphic)
REGISTER(TouchCatcher, Graphic)
REGISTER(Text, Graphic)

Material& Graphic::OwnMaterial() {
  if (!own_ || material != own_) {
    own_ = new Material(material);
    material = own_;
  }
  return *own_;
}

void Image::SetNaturalSize() {
  if (picture)
    if (auto r = Get<Rect>()) r->size += picture->size - r->Size();
}

void Image::Draw(Painter& p, const Box& box) {
  const float part = std::clamp(fill, 0.f, 1.f);
  if (part <= 0) return;
  if (!picture) {
    if (colour.r == 1 && colour.g == 1 && colour.b == 1) return;  // its picture has not come yet
    p.Fill({box.at, fillFrom == From::left ? Vec2(box.size.x * part, box.size.y) : Vec2(box.size.x, box.size.y * part)},
           colour, material.Get());
    return;
  }
  if (part < 1)
    p.DrawPart(*picture, box, fillFrom == From::left ? Vec2(part, 1) : Vec2(1, part), material.Get(), colour);
  else if (tiled)
    p.DrawTiled(*picture, box, material.Get(), colour);
  else
    p.Draw(*picture, box, material.Get(), colour);
}

void RawImage::Draw(Painter& p, const Box& box) {
  if (texture) p.Draw(*texture, box, material.Get(), colour);
}

// ---- text -----------------------------------------------------------------------------------------------------------
namespace {
// What a layout was made from.
struct KeptLayout {
  std::string text, font;
  bool markup = true;
  float size = -1, spacing = 0, width = 0;
  Align align = Align::center;
  TextLayout layout;

  bool Fits(const Text& t, float w) const {
    return size == t.size && width == w && align == t.align && markup == t.markup && spacing == t.spacing &&
           text == t.text && font == t.font;
  }
};

// A text is often measured without its width and drawn with it.
struct KeptLayouts : Counted {
  KeptLayout kept[2];
};
}  // namespace

const TextLayout& Text::Layout(float width) const {
  if (!wrap) width = 0;
  if (!layout_) layout_ = new KeptLayouts;
  auto& kept = static_cast<KeptLayouts*>(layout_.Get())->kept;
  if (kept[0].Fits(*this, width)) return kept[0].layout;
  std::swap(kept[0], kept[1]);
  auto& now = kept[0];
  if (now.Fits(*this, width)) return now.layout;
  now.text = text;
  now.font = font;
  now.markup = markup;
  now.size = size;
  now.spacing = spacing;
  now.width = width;
  now.align = align;
  return now.layout = LayOut({.text = now.text,
                              .markup = markup,
                              .font = now.font,
                              .size = size,
                              .spacing = spacing,
                              .align = align,
                              .width = width,
                              .typed = width > 0 && GetObject().GetAbove<InputField>()});
}

Vec2 Text::Preferred(float width) const {
  if (text.empty()) return {};
  return Layout(width).size;
}

static float WidthOf(const Text& t) {
  auto r = t.Get<Rect>();
  return r ? r->Size().x : 0;
}

int Text::Characters() const { return text.empty() ? 0 : Layout(WidthOf(*this)).characters; }

int Text::Lines() const { return text.empty() ? 0 : Layout(WidthOf(*this)).lines; }

void Text::Draw(Painter& p, const Box& box) {
  if (text.empty() || visible <= 0) return;
  TextPaint paint{.colour = colour,
                  .outline = outline,
                  .outlineColour = outlineColour,
                  .shadow = shadow,
                  .shadowColour = shadowColour,
                  .visible = visible,
                  .align = align,
                  .valign = valign,
                  .shrink = shrink && !wrap};
  if (material)
    if (auto* look = Style::TextOf(material->name)) {  // a named look, lent to this text
      paint.colour = look->colour;
      paint.outline = look->outline;
      paint.outlineColour = look->outlineColour;
      paint.shadow = look->shadow;
      paint.shadowColour = look->shadowColour;
    }
  engine::Draw(p, Layout(box.size.x), box, paint, material.Get());
}
}  // namespace engine
