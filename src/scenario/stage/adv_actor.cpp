#include "scenario/stage/adv_actor.h"

#include <algorithm>

#include <fmt/format.h>

#include "app/texts.h"
#include "scenario/script/script_words.h"

namespace AdvEngine {
namespace {
int UpdatesWithEyes(bool open) { return open ? Random::LookInt(400, 500) : Random::LookInt(5, 10); }
}  // namespace

void AdvActor::ActorParts::SetParts(Ref<Object> object, std::string name) {
  m_gameObject = object;
  m_objctName = std::move(name);
}

void AdvActor::Initialize() {
  m_mienNo = m_poseNo = m_effectNo = 0;
  m_isEyeOpen = true;
  m_position = {};
  m_EyeCnt = UpdatesWithEyes(true);
}

void AdvActor::DoUpdate() {
  if (m_state == state::START)
    m_state = state::INIT;
  else if (m_state == state::INIT)
    m_state = state::IDLE;
  else if (m_state == state::IDLE)
    Blink();
}

void AdvActor::Blink() {
  if (--m_EyeCnt > 0) return;
  ChangeOpenEye(!m_isEyeOpen);
  m_EyeCnt = UpdatesWithEyes(m_isEyeOpen);
}

void AdvActor::ShowParts(const std::string& kind, int no) {
  const std::string shown = kind + std::to_string(no);
  for (const ActorParts& part : m_actorPartsList)
    if (Contains(part.m_objctName, kind)) part.m_gameObject->SetActive(Contains(part.m_objctName, shown));
}

void AdvActor::ChangeMien(int no) {
  m_mienNo = no;
  ShowParts("mien", no);
  ChangeOpenEye(true);
  ChangeOpenMouth(false);
}

void AdvActor::ChangePose(int no) {
  m_poseNo = no;
  ShowParts("pose", no);
}

void AdvActor::ChangeEffect(int no) {
  m_effectNo = no;
  ShowParts("effect", no);
}

void AdvActor::ChangeOpenEye(bool isOpen) {
  m_isEyeOpen = isOpen;
  if (Ref<Object> closed = GetPartsGameObject(fmt::format("mien{}eye", m_mienNo))) closed->SetActive(!isOpen);
}

void AdvActor::ChangeOpenMouth(bool isOpen) {
  if (Ref<Object> open = GetPartsGameObject(fmt::format("mien{}mouth", m_mienNo))) open->SetActive(isOpen);
}

Ref<Object> AdvActor::GetPartsGameObject(const std::string& name) const {
  const auto part = std::ranges::find(m_actorPartsList, name, &ActorParts::m_objctName);
  return part == m_actorPartsList.end() ? Ref<Object>() : part->m_gameObject;
}

void AdvActor::SetAlpha(float alpha) { m_gameObject->GetOrAdd<Group>()->opacity = alpha; }

// ---- building one ---------------------------------------------------------------------------------------------------

namespace Psd2PngAdv {
namespace {
std::string PartName(const std::string& layerName) {
  const auto pieces = SplitText(layerName, '_');
  if (pieces.size() < 2) return layerName;
  return pieces[pieces.size() - 2] + (pieces.back() == "base" ? "" : pieces.back());
}

// pictureOf: the picture for a layer's name.
Ref<Object> Build(const Layers& layers, const std::string& name, auto pictureOf) {
  Ref<Object> root = Object::Create(name);
  for (auto layer = layers.rbegin(); layer != layers.rend(); ++layer) {
    const std::string layerName = layer->fileName.substr(0, layer->fileName.find('.'));
    Ref<Object> part = Object::Create(PartName(layerName), root);
    Ref<Rect> box = part->Add<Rect>();
    box->at.min = box->at.max = {};
    Ref<Image> image = part->Add<Image>();
    image->picture = pictureOf(layerName);
    if (image->picture) image->SetNaturalSize();
    part->SetLocalPosition({float(layer->x), float(layer->y), 0});
  }
  return root;
}

Ref<Object> BuildFromFolder(const Layers& layers, const std::string& name, const std::string& folder) {
  return Build(layers, name, [&](const std::string& layer) { return Picture::Find(folder + "/" + layer); });
}

// The pictures outlive the bundle. within: what stands before a picture's name in its path.
Ref<Object> BuildFromBundle(const Layers& layers, const std::string& name, const std::string& file,
                            const std::string& within) {
  const Shared<Bundle> bundle = Bundle::Open(Paths::Resources() + "/" + file);
  if (!bundle) return Object::Create(name);
  return Build(layers, name, [&](const std::string& layer) {
    for (const std::string& path : bundle->Names())
      if (Contains("/" + LowerCase(path), LowerCase("/" + within + layer + ".")))
        if (Ref<PictureAsset> asset = bundle->Load<PictureAsset>(path)) return asset->picture;
    return Shared<Picture>();
  });
}
}  // namespace

Ref<Object> CreateActor(const Layers& layers, const std::string& objPath, const std::string& objName) {
  return BuildFromFolder(layers, objName, objPath + objName);
}

Ref<Object> CreateActorFromSpriteAtlas(const Layers& layers, const std::string& objPath, const std::string& objName) {
  return BuildFromFolder(layers, objName, objPath + LowerCase(objName) + "sa");
}

Ref<Object> CreateActorFromAsetBundle(const Layers& layers, const std::string& objPath, const std::string& objName) {
  return BuildFromBundle(layers, objName, objPath + LowerCase(objName), "");
}

Ref<Object> CreateActorFromAsetBundleSpriteAtlas(const Layers& layers, const std::string& objPath,
                                                 const std::string& objName) {
  const std::string atlas = LowerCase(objName) + "sa";
  return BuildFromBundle(layers, objName, objPath + atlas, atlas + "/");
}
}  // namespace Psd2PngAdv
}  // namespace AdvEngine
