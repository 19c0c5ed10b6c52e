#include "park/area/old/area_layers.h"

#include <cmath>

#include "ui/drag_parts.h"
#include "ui/sort_parts.h"

REGISTER(CreateAreaBack, Component)
REGISTER(CreateAreaFront, Component)

using AreaLayers::Layers;
using Common::psd2png;

namespace {
const psd2png Stage01_Back_layers[] = {
    {"Stage01_Back_0_01.png", 0, 74, 2560, 224},     {"Stage01_Back_200_02.png", 0, 188, 2560, 452},
    {"Stage01_Back_200_03.png", 0, 134, 2560, 524},  {"Stage01_Back_400_04.png", 0, 253, 2560, 612},
    {"Stage01_Back_600_05.png", -16, 97, 1812, 700}, {"Stage01_Back_800_06.png", 1, 256, 2560, 316},
    {"Stage01_Back_1000_07.png", 0, 0, 2560, 1440},
};

const psd2png Stage01_Front_layers[] = {
    {"Stage01_Front_01.png", -75, 120, 2360, 376},
    {"Stage01_Front_02.png", 0, -5, 2560, 72},
    {"Stage01_Front_guide.png", 0, -230, 2560, 316},
    {"Stage01_Front_03.png", 0, -258, 2560, 444},
};

const psd2png Stage01_Parts_layers[] = {
    {"Stage01_Parts_01_2x1.png", -328, -287, 164, 100}, {"Stage01_Parts_02_2x1.png", 399, -143, 156, 88},
    {"Stage01_Parts_03_1x1.png", -655, -42, 100, 272},  {"Stage01_Parts_04_2x1.png", -529, -134, 204, 96},
    {"Stage01_Parts_05_3x1.png", 739, 7, 292, 312},     {"Stage01_Parts_06_3x1.png", 80, 15, 316, 268},
    {"Stage01_Parts_07_3x1.png", 344, 4, 296, 240},     {"Stage01_Parts_08_2x1.png", -795, -1, 224, 228},
    {"Stage01_Parts_09_6x2.png", -409, 39, 628, 380},   {"Stage01_Parts_10_2x1.png", 945, -1, 224, 228},
};

const Layers m_areaLayers[] = {Stage01_Back_layers, Stage01_Front_layers, Stage01_Parts_layers};

constexpr int kBack = 0, kFront = 1, kParts = 2;
constexpr float kPixelsPerUnit = 100;
constexpr float kRowHeight = 39;

std::string NameOf(const psd2png& layer) { return layer.fileName.substr(0, layer.fileName.find('.')); }

// The number in the name that stands at that place from its end; 1: the last.
float NumberFromEnd(const std::string& name, std::size_t place) {
  const std::vector<std::int64_t> numbers = NumbersIn(name);
  return numbers.size() < place ? 0 : float(numbers[numbers.size() - place]);
}

// By its tag: while a scene is being made, no camera runs yet.
float DistanceToCamera(Ref<Object> object) {
  const Vec3 way = object->Position() - FindTagged("MainCamera")->Position();
  return std::hypot(way.x, way.y, way.z);
}

Ref<Object> AddImage(Ref<Object> root, const psd2png& layer, const std::string& folder) {
  Ref<Object> object = Object::Create(NameOf(layer), root);
  object->Add<Rect>();
  Ref<Image> image = object->Add<Image>();
  image->picture = Picture::Find(folder + "/" + object->name);
  if (image->picture) image->SetNaturalSize();
  return object;
}

void Adopt(Ref<Object> parent, Ref<Object> built, Vec3 at) {
  built->Add<Group>();
  built->SetParent(parent, Keep::Nothing);
  built->SetLocalPosition(at);
}
}  // namespace

Layers AreaLayers::GetAreaLayer(int index) {
  return index >= 0 && index < std::ssize(m_areaLayers) ? m_areaLayers[index] : Layers();
}

Ref<Object> Common::Psd2Png::Create(Layers layers, const std::string& objName, const std::string& objData) {
  Ref<Object> root = Object::Create(objName);
  for (auto layer = layers.rbegin(); layer != layers.rend(); ++layer)
    AddImage(root, *layer, objData)->SetLocalPosition({float(layer->x), float(layer->y), 0});
  return root;
}

Ref<Object> Psd2PngArea::CreateBack3DSprite(Layers layers, const std::string& objName, const std::string& objData,
                                            float scal, const std::string& layer) {
  Ref<Object> root = Object::Create(objName);
  const float rootDistance = DistanceToCamera(root);
  root->SetLocalScale({scal, scal, scal});
  for (const psd2png& picture : layers) {
    Ref<Object> object = Object::Create(NameOf(picture), root);
    const float depth = NumberFromEnd(object->name, 2);
    object->SetLocalPosition({float(picture.x), float(picture.y), depth});
    const float scale = kPixelsPerUnit * (rootDistance > 0 ? DistanceToCamera(object) / rootDistance : 1);
    object->SetLocalScale({scale, scale, scale});
    FromText(layer, object->layer);
    Ref<Sprite> sprite = object->Add<Sprite>();
    sprite->picture = Picture::Find(objData + "/" + object->name);
    sprite->order = -int(depth);
  }
  return root;
}

Ref<Object> Psd2PngArea::Create2DSpriteParts(Layers layers, const std::string& objName, const std::string& objData) {
  Ref<Object> root = Object::Create(objName);
  root->Add<Rect>();  // dragging measures in it
  root->Add<SortParts>();
  for (auto layer = layers.rbegin(); layer != layers.rend(); ++layer) {
    Ref<Object> part = AddImage(root, *layer, objData);
    part->Get<Rect>()->at.pivot = {0, NumberFromEnd(part->name, 1) * kRowHeight / float(layer->h)};
    part->Add<DragParts>();
  }
  return root;
}

void CreateAreaBack::OnCreate() {
  const Layers layers = AreaLayers::GetAreaLayer(kBack);
  Adopt(GetObject(), Psd2PngArea::CreateBack3DSprite(layers, "Area01_Back", "Area/Stage01_Back", 10, "Default"), {});
}

void CreateAreaFront::OnCreate() {
  const Layers front = AreaLayers::GetAreaLayer(kFront);
  const Layers parts = AreaLayers::GetAreaLayer(kParts);
  Adopt(GetObject(), Common::Psd2Png::Create(front, "Aria01_Front", "Area/Stage01_Front"), {});
  Adopt(GetObject(), Psd2PngArea::Create2DSpriteParts(parts, "Aria01_Front_Parts", "Area/Stage01_Parts"),
        {-80, -70, 0});
}
