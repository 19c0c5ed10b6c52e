#include "battle/sim/effects/effect_manager.h"

#include <algorithm>
#include <cmath>

#include "app/curve.h"
#include "app/pool_manager.h"
#include "app/texts.h"
#include "assets/asset_bundle_manager.h"
#include "battle/sim/battle_resources.h"
#include "ui/showing.h"

namespace {
using Attribute = EffectAttribute;
using Around = EffectAttribute::CharacterAround;
using Folder = EffectManager::EffectFolderType;

constexpr int kCopiesAhead = 5;
constexpr int kFrontOrder = 100;       // before every figure
constexpr int kBackOrder = -1;         // behind every figure
constexpr float kNoStartTime = .001f;  // up to here nobody waits
constexpr float kNoLifeTime = .0001f;
constexpr float kRadiansPerDegree = .017453292f;
}  // namespace

// Turns the particles of an effect with the bone that it follows.
class EffectBoneDirection : public Component {
 public:
  FIELDS()

 protected:
  void OnCreate() override { systems_ = GetObject().AllBelow<ParticleSystem>(); }

  void OnLateUpdate() override {
    const Vec3 angles = GetObject().World().rotation.Degrees() * kRadiansPerDegree;
    for (Ref<ParticleSystem> system : systems_) {
      system->startRotation = angles.z;
      for (Particle& particle : system->Particles()) {
        particle.rotation = angles.z * kRadiansPerDegree;
        particle.spin = angles.z * kRadiansPerDegree;
        particle.velocity = angles;
      }
    }
  }

 private:
  std::vector<Ref<ParticleSystem>> systems_;
};

REGISTER(EffectBoneDirection, Component)
REGISTER(EffectManager, Component)

namespace {
std::string DescriptionPath(const std::string& name, Folder folder) {
  constexpr const char* kFolders[] = {"Enemies/", "Other/", "Units/", "Bosses/"};
  const std::size_t index = std::size_t(Contains(name, "Common") ? Folder::OTHER : folder);
  const char* place = index < std::size(kFolders) ? kFolders[index] : "";
  return "Assets/AssetBundle/Effects/Battle/EffectData/" + (place + name) + ".asset";
}

Folder HitEffectFolder(const Attribute& attribute, bool isEnemy) {
  if (!isEnemy) return Folder::UNIT;
  return Contains(attribute.PrefabName, "Enemies") ? Folder::ENEMY : Folder::BOSS;
}

Vec3 getCharacterHeightOffset(const Attribute& attribute, bool isTarget) {
  const bool landing = isTarget && attribute.Type == Attribute::SFXType::PROJECTILE;
  switch (landing ? attribute.TargetLocation : attribute.Location) {
    case Attribute::Locate::TOP: return {0, 2, 0};
    case Attribute::Locate::MIDDLE: return {0, .5f, 0};
    default: return {};
  }
}

Ref<Object> First(const std::vector<Ref<Object>>& objects) { return objects.empty() ? Ref<Object>() : objects.front(); }

// How far a flying thing is off the straight line at that part of its way.
Vec3 getTrackOffset(const Attribute& attribute, Vec3 start, Vec3 goal, Vec3 control, float ratio) {
  switch (attribute.Track) {
    case Attribute::TrackType::CURVE: return {0, attribute.YAxisCurveTrack.At(ratio), 0};
    case Attribute::TrackType::MISSILE:
      return utility::Curve::Bezier2(start, control, goal, ratio) - Lerp(start, goal, ratio);
    default: return {};
  }
}

void effectLookAt(Ref<Object> copy, Vec3 start, Vec3 goal) {
  const float angle = std::atan2(start.y - goal.y, goal.x - start.x);
  for (Ref<ParticleSystem> system : copy->AllBelow<ParticleSystem>()) system->startRotation += angle;
}

void updateEffectRendererOrder(Ref<Object> copy, Around around, Ref<Object> target) {
  const Ref<Renderer> figure = target ? target->GetBelow<Renderer>(WithHidden) : Ref<Renderer>();
  int order = figure ? figure->order : kFrontOrder;
  switch (around) {
    case Around::FRONT: ++order; break;
    case Around::BACK: --order; break;
    case Around::ALLFRONT: order = kFrontOrder; break;
    case Around::ALLBACK: order = kBackOrder; break;
    case Around::THESAME: break;
  }
  for (Ref<Renderer> renderer : copy->AllBelow<Renderer>(WithHidden)) renderer->order = order;
}

// Pins an effect to the attribute's bone. False: there is nothing to follow.
bool setFollow(const Attribute& attribute, Ref<Object> copy, Ref<Figure> figure) {
  if (!attribute.Follow || attribute.FollowBoneName.empty() || !figure) return false;
  Ref<BoneFollower> follower = copy->Add<BoneFollower>();
  follower->of = figure;
  follower->bone = attribute.FollowBoneName;
  follower->turn = true;
  copy->SetPosition(figure->Bone(attribute.FollowBoneName));
  if (attribute.DirectionSameAsBone) copy->Add<EffectBoneDirection>();
  return true;
}

// The figure whose bones an effect of a blow follows.
Ref<Figure> FollowedFigure(const Attribute& attribute, Ref<Object> user, const std::vector<Ref<Object>>& otherSide) {
  const Ref<Object> owner = attribute.Target == Attribute::TargetType::ENEMY ? First(otherSide) : user;
  return owner ? owner->Get<Figure>() : Ref<Figure>();
}

// The figure that an object is a part of: the nearest "spine" above it, or its topmost ancestor.
Ref<Object> FigureAbove(Ref<Object> object) {
  while (!NameHas(object, "spine") && object->Parent()) object = object->Parent();
  return object;
}
}  // namespace

void EffectManager::Init() {
  sfxParentGo = Object::Create("SFX");
  if (!utility::PoolManager::instance()) GetObject().GetOrAdd<utility::PoolManager>();
}

// ---- loading --------------------------------------------------------------------------------------------------------
// Loads end in callbacks: a task that ClearAllUsingSfx stops must not leave others waiting for its load.

TaskOf<EffectData2*> EffectManager::GetEffectData(std::string name, EffectFolderType folder) {
  const std::string path = DescriptionPath(name, folder);
  auto [place, isNew] = effectDataDict.try_emplace(path);
  Description* entry = &place->second;
  if (isNew) {
    entry->folder = folder;
    auto finish = [entry, path](Ref<DataAsset> asset) {
      entry->loading = false;
      if (const EffectData2* data = asset ? asset->As<EffectData2>() : nullptr)
        entry->data = *data;
      else
        Log::Error("no effect " + path);
    };
    AssetBundleManager::GetObject<DataAsset>(path, {this, finish}, {this, [finish] { finish({}); }});
  }
  co_await Until([entry] { return !entry->loading; });
  co_return entry->data ? &*entry->data : nullptr;
}

Task EffectManager::InitializeSfx(std::string prefab) {
  auto [place, isNew] = sfxPrefabGoDict.try_emplace(prefab);
  Template* entry = &place->second;
  if (isNew) {
    auto finish = [this, entry, prefab](Ref<TemplateAsset> asset) {
      entry->loading = false;
      if (!asset) {
        Log::Error("no effect template " + prefab);
        return;
      }
      entry->original = Copy(asset->root, sfxParentGo);
      entry->original->SetActive(false);
      BattleUtility::PreparePictures(entry->original);
    };
    AssetBundleManager::GetObject<TemplateAsset>(prefab, {this, finish}, {this, [finish] { finish({}); }});
  }
  co_await Until([entry] { return !entry->loading; });
}

Task EffectManager::PreLoadEffectPrefab(EffectData2* effect) {
  if (!effect) co_return;
  const bool isEnemy = std::any_of(effectDataDict.begin(), effectDataDict.end(), [effect](const auto& entry) {
    const Description& known = entry.second;
    return known.data && &*known.data == effect && (known.folder == Folder::ENEMY || known.folder == Folder::BOSS);
  });
  for (const EffectAttribute& attribute : std::vector(effect->AttributeList)) {
    co_await InitializeSfx(attribute.PrefabName);
    if (attribute.HitEffectName.empty()) continue;
    const EffectData2* hit = co_await GetEffectData(attribute.HitEffectName, HitEffectFolder(attribute, isEnemy));
    if (!hit) continue;
    for (const EffectAttribute& part : hit->AttributeList) co_await InitializeSfx(part.PrefabName);
  }
}

// ---- effects of blows and skills ------------------------------------------------------------------------------------

void EffectManager::Spawn(const EffectData2* effect, Ref<Object> user, std::vector<Ref<Object>> ownSide,
                          std::vector<Ref<Object>> otherSide, float flySpeed, CharacterAround around, bool isEnemy) {
  Play(effect, {user, std::move(ownSide), std::move(otherSide), flySpeed, around, isEnemy});
}

void EffectManager::Play(const EffectData2* effect, const Stage& stage) {
  if (!effect || (stage.ownSide.empty() && stage.otherSide.empty())) return;
  for (const EffectAttribute& attribute : effect->AttributeList) StartTask(spawn(attribute, stage));
}

Task EffectManager::spawn(EffectAttribute attribute, Stage stage) {
  co_await InitializeSfx(attribute.PrefabName);
  if (attribute.StartTime > kNoStartTime) co_await Seconds(attribute.StartTime);
  if (attribute.Type == Attribute::SFXType::CAST)
    co_await cast(attribute, stage);
  else
    shoot(attribute, stage);
}

Task EffectManager::cast(EffectAttribute attribute, Stage stage) {
  std::vector<Ref<Object>> copies;
  for (const EffectTarget& target : getTargetPosition(attribute, stage)) {
    const Ref<Object> copy = take(attribute.PrefabName, target.Position + attribute.OffsetPosition);
    if (!copy) co_return;
    onEffectCreated(attribute, copy, target, stage.around);
    setFollow(attribute, copy, FollowedFigure(attribute, stage.user, stage.otherSide));
    copies.push_back(copy);
    co_await playHitEffect(attribute, copy, stage);
  }
  if (attribute.DestroyTime > kNoLifeTime) co_await Seconds(attribute.DestroyTime);
  for (Ref<Object> copy : copies) UnSpawn(copy);
}

void EffectManager::shoot(const EffectAttribute& attribute, const Stage& stage) {
  const bool fromEnemy = attribute.Source == Attribute::TargetType::ENEMY;
  const Ref<Object> source = fromEnemy ? First(stage.otherSide) : stage.user;
  if (!source) return;
  const Vec3 start = source->Position() + getCharacterHeightOffset(attribute, fromEnemy) + attribute.OffsetPosition;
  for (const EffectTarget& target : getTargetPosition(attribute, stage)) {
    const Ref<Object> copy = take(attribute.PrefabName, start);
    if (!copy) return;
    onEffectCreated(attribute, copy, target, stage.around);
    setFollow(attribute, copy, FollowedFigure(attribute, stage.user, stage.otherSide));
    StartTask(MoveSfx(attribute, copy, stage, target.Position + attribute.TargetOffsetPosition));
  }
}

Task EffectManager::MoveSfx(EffectAttribute attribute, Ref<Object> copy, Stage stage, Vec3 goal) {
  const Vec3 start = copy->Position();
  const Vec3 control = Lerp(start, goal, std::max(0.f, Random::LookFloat(-.5f, .5f))) + Vec3{0, 2, 0};
  effectLookAt(copy, start, goal);

  const float flightTime = stage.flySpeed > 0 ? std::abs(goal.x - start.x) / stage.flySpeed : 0;
  for (float elapsed = 0; elapsed < flightTime; elapsed += Clock::delta) {
    const float ratio = elapsed / flightTime;
    copy->SetPosition(Lerp(start, goal, ratio) + getTrackOffset(attribute, start, goal, control, ratio));
    co_await NextFrame();
  }
  copy->SetPosition(goal);

  co_await playHitEffect(attribute, copy, stage);
  if (attribute.DestroyTime > kNoLifeTime) co_await Seconds(attribute.DestroyTime);
  UnSpawn(copy);
}

Task EffectManager::playHitEffect(EffectAttribute attribute, Ref<Object> copy, Stage stage) {
  if (attribute.HitEffectName.empty()) co_return;
  const EffectData2* hit = co_await GetEffectData(attribute.HitEffectName, HitEffectFolder(attribute, stage.isEnemy));
  if (copy && copy->Active()) Play(hit, stage);
}

std::vector<EffectManager::EffectTarget> EffectManager::getTargetPosition(const EffectAttribute& attribute,
                                                                          const Stage& stage) {
  const auto& side = attribute.Target == Attribute::TargetType::ENEMY ? stage.otherSide : stage.ownSide;
  const Vec3 height = getCharacterHeightOffset(attribute, true);
  if (attribute.Scope == Attribute::ScopeType::SINGLE) {
    const Ref<Object> first = First(side);
    if (!first) return {};
    return {{first->Position() + height, first}};
  }

  std::vector<EffectTarget> shown;
  for (Ref<Object> figure : side) {
    if (figure && figure->Active()) shown.push_back({figure->Position() + height, figure});
  }
  if (attribute.Scope == Attribute::ScopeType::MULTI || shown.empty()) return shown;

  Vec3 sum;
  for (const EffectTarget& target : shown) sum += target.Position;
  return {{sum * (1.f / float(shown.size())), side[side.size() / 2]}};
}

// ---- effects on one object ------------------------------------------------------------------------------------------

void EffectManager::Spawn(const EffectData2* effect, Ref<Object> user, bool isDestoryByAttribute) {
  if (!effect) return;
  for (const EffectAttribute& attribute : effect->AttributeList)
    StartTask(spawn(attribute, user, isDestoryByAttribute));
}

Task EffectManager::spawn(EffectAttribute attribute, Ref<Object> user, bool isDestoryByAttribute) {
  co_await InitializeSfx(attribute.PrefabName);
  if (attribute.StartTime > kNoStartTime) co_await Seconds(attribute.StartTime);
  if (!user) co_return;

  const EffectTarget target{user->Position() + getCharacterHeightOffset(attribute, true), FigureAbove(user)};
  const Ref<Object> copy = take(attribute.PrefabName, target.Position + attribute.OffsetPosition);
  if (!copy) co_return;
  if (!isDestoryByAttribute) {
    // From now on it belongs to the figure: no clearing takes it away.
    copy->SetParent(user);
    sfxUsingDict.erase(copy->Id());
  }
  onEffectCreated(attribute, copy, target, Around::THESAME);
  if (setFollow(attribute, copy, user->GetAbove<Figure>())) {
    for (Ref<Object> child : copy->Children())
      child->SetLocalPosition(child->LocalPosition() + attribute.OffsetPosition);
  }

  if (!isDestoryByAttribute) co_return;
  if (attribute.DestroyTime > kNoLifeTime) co_await Seconds(attribute.DestroyTime);
  UnSpawn(copy);
}

void EffectManager::Spawn(std::string prefab, Ref<Object> target, float lifeTime, bool isFollow) {
  StartTask(spawnEffect(std::move(prefab), target, lifeTime, isFollow));
}

Task EffectManager::spawnEffect(std::string prefab, Ref<Object> target, float lifeTime, bool isFollow) {
  co_await InitializeSfx(prefab);
  const Ref<Object> copy = target ? take(prefab, target->Position()) : Ref<Object>();
  if (!copy) co_return;
  updateEffectRendererOrder(copy, Around::FRONT, {});
  if (isFollow) {
    for (float elapsed = 0; elapsed < lifeTime; elapsed += Clock::delta) {
      co_await NextFrame();
      if (target) copy->SetPosition(target->Position());
    }
  } else {
    co_await Seconds(lifeTime);
  }
  UnSpawn(copy);
}

TaskOf<Ref<Object>> EffectManager::Spawn(std::string prefab) {
  co_await InitializeSfx(prefab);
  co_return take(prefab, {});
}

// ---- copies ---------------------------------------------------------------------------------------------------------

Ref<Object> EffectManager::take(const std::string& prefab, Vec3 position) {
  const Ref<Object> original = sfxPrefabGoDict.at(prefab).original;
  const Ref<Object> copy = utility::PoolManager::instance()->Spawn(original, position, {}, kCopiesAhead, sfxParentGo);
  if (copy) sfxUsingDict[copy->Id()] = copy;
  return copy;
}

// A copy has been used before: everything that a use changes is set anew.
void EffectManager::onEffectCreated(const EffectAttribute& attribute, Ref<Object> copy, const EffectTarget& target,
                                    CharacterAround around) {
  const Ref<Object> original = sfxPrefabGoDict.at(attribute.PrefabName).original;
  Pose pose = copy->World();
  pose.rotation = Quat::Degrees(attribute.EffectRotation);
  copy->SetWorld(pose);

  const auto systems = copy->AllBelow<ParticleSystem>(WithHidden);
  const auto originalSystems = original->AllBelow<ParticleSystem>(WithHidden);
  for (std::size_t i = 0; i < std::min(systems.size(), originalSystems.size()); ++i)
    systems[i]->startRotation = originalSystems[i]->startRotation;
  for (const Attribute::EffectStartRotation& turn : attribute.StartRotationList) {
    auto named = std::find_if(systems.begin(), systems.end(), [&turn](Ref<ParticleSystem> system) {
      return system->GetObject().name == turn.GameObjectName;
    });
    if (named != systems.end()) (*named)->startRotation = turn.StartRotation * kRadiansPerDegree;
  }

  for (int i = 0; i < std::min(copy->ChildCount(), original->ChildCount()); ++i)
    copy->Child(i)->SetLocalPosition(original->Child(i)->LocalPosition());
  for (Ref<ParticleSystem> system : systems) system->GetObject().SetLocalScale(attribute.PrefabScale);
  for (Ref<MeshRenderer> mesh : copy->AllBelow<MeshRenderer>(WithHidden))
    mesh->GetObject().SetLocalScale(attribute.PrefabScale);
  updateEffectRendererOrder(copy, around, target.TargetGo);
}

void EffectManager::UnSpawn(Ref<Object> copy) {
  if (!copy || !sfxUsingDict.erase(copy->Id())) return;
  if (auto follower = copy->Get<BoneFollower>()) DestroyNow(follower);
  if (auto direction = copy->Get<EffectBoneDirection>()) DestroyNow(direction);
  utility::PoolManager::instance()->UnSpawn(copy);
}

void EffectManager::ResetAllEffectActive() {
  for (const auto& [id, copy] : sfxUsingDict) {
    if (copy) copy->SetActive(false);
  }
}

void EffectManager::ClearAllUsingSfx() {
  StopTasks();
  for (const auto& [id, copy] : std::map(sfxUsingDict)) UnSpawn(copy);
  sfxUsingDict.clear();
}
