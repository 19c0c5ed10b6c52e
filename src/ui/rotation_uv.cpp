#include "ui/rotation_uv.h"

REGISTER(rotationUV, Component)

void rotationUV::OnFixedUpdate() {
  Ref<Image> image = Get<Image>();
  if (!image) return;
  Material& material = image->material ? *image->material : image->OwnMaterial();  // all that share it turn along
  material.Set("_Angle", rotationValue / 180 * 3.14f);
}
