#include "engine/ui/internal.h"

namespace engine {
REGISTER(Graphic, Component)
REGISTER(Image, Graphic)
REGISTER(RawImage, Graphic)
REGISTER(TouchCatcher, Graphic)
REGISTER(Text, Graphic)
Material& Graphic::OwnMaterial() { if (!own_) { own_ = new Material(material); material = own_; } return *own_; }
void Image::SetNaturalSize() { if (picture) if (auto r = Get<Rect>()) r->size = picture->size; }
Vec2 Text::Preferred(float) const { return {}; }
int Text::Characters() const { return 0; }
int Text::Lines() const { return 1; }
}  // namespace engine
