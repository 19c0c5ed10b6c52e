#pragma once
// Pictures and texts on a canvas.
#include <climits>

#include "engine/draw.h"
#include "engine/ui/layout.h"

namespace engine {
// draw/batch.h.
struct Box;

// Base of all that is seen or touched below a canvas.
class Graphic : public Component {
 public:
  FIELDS(colour, material, catches)
  Colour colour;
  Shared<Material> material;
  bool catches = true;  // takes touches, also at opacity 0

  // Its private copy, made at the first call, also when it had none.
  Material& OwnMaterial();

 protected:
  friend struct UiTree;

  virtual void Draw(Painter&, const Box&) {}

 private:
  Shared<Material> own_;
};

// Shows a picture in its rectangle: stretched, tiled, or filled in part.
class Image : public Graphic {
 public:
  MEMBER_ENUM(From, left, bottom)
  FIELDS(picture, fill, fillFrom, tiled)

  // None: a plain area in its colour, or nothing while that is white ("box:plain" is a white one).
  Shared<Picture> picture;

  float fill = 1;
  From fillFrom = From::left;
  bool tiled = false;
  void SetNaturalSize();

 protected:
  void Draw(Painter&, const Box&) override;
};

// Camera targets and movies; nothing without one.
class RawImage : public Graphic {
 public:
  FIELDS(texture)
  Shared<Texture> texture;

 protected:
  void Draw(Painter&, const Box&) override;
};

// No picture, takes touches.
class TouchCatcher : public Graphic {
 public:
  FIELDS()
};

// Shows a text in its rectangle, with tags for colour and size unless `markup` is off.
class Text : public Graphic {
 public:
  FIELDS(text, markup, wrap, shrink, font, size, spacing, align, valign, outline, outlineColour, shadow, shadowColour,
         visible)
  std::string text;
  bool markup = true, wrap = true, shrink = true;
  std::string font = "body";
  float size = 24, spacing = 1;
  Align align = Align::center;
  VAlign valign = VAlign::middle;
  float outline = 0;
  Colour outlineColour;
  Vec2 shadow;
  Colour shadowColour;
  int visible = INT_MAX;  // show the first n characters

  // The space that it needs; with a width: wrapped at it.
  Vec2 Preferred(float width = 0) const;

  // UTF-16 units, without tags.
  int Characters() const, Lines() const;

 protected:
  void Draw(Painter&, const Box&) override;

 private:
  friend class InputCaret;
  const struct TextLayout& Layout(float width) const;
  mutable Shared<Counted> layout_;
};
}  // namespace engine
