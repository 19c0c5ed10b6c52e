#include "ui/set_gray_out_materials.h"

REGISTER(SetGrayOutMaterials, Component, SetGrayOut, SetGrayIn)

void SetGrayOutMaterials::SetGrayOut() {
  if (graphics_.empty()) {
    graphics_ = GetObject().AllBelow<Graphic>(WithHidden);
    for (auto& text : GetObject().AllBelow<Text>()) texts_.push_back({text, text->colour});
  }
  Shared<Material> grey = new Material(Material::Find("UIMaterial"));
  grey->Set("_Bypass", 1);
  for (auto& graphic : graphics_)
    if (graphic) graphic->material = grey;
  for (auto& dark : texts_) {
    if (!dark.text) continue;
    if (!grey_) dark.before = dark.text->colour;
    dark.text->colour = {dark.before.r * .3f, dark.before.g * .3f, dark.before.b * .3f, dark.before.a};
  }
  grey_ = true;
}

void SetGrayOutMaterials::SetGrayIn() {
  if (!grey_) return;
  for (auto& graphic : graphics_)
    if (graphic) graphic->material = {};
  for (auto& dark : texts_)
    if (dark.text) dark.text->colour = dark.before;
  grey_ = false;
}
