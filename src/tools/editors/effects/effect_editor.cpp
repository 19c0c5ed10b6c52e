#include "tools/editors/effects/effect_editor.h"

#include <fmt/format.h>
#include <algorithm>
#include <span>

#include "app/texts.h"
#include "assets/asset_bundle_manager.h"
#include "battle/sim/battle_utility.h"

REGISTER(EffectEditor, Component)

namespace {
using Side = std::vector<EffectEditorEffectGo>;

struct Convoy {
  std::uint32_t unit;
  int line;
};

constexpr Convoy heroConvoyData[] = {{201, 1}, {202, 3}, {203, 2}, {204, 2}, {205, 1}, {301, 1}, {302, 2},
                                     {303, 1}, {304, 3}, {401, 1}, {402, 1}, {403, 3}, {404, 2}, {501, 1},
                                     {502, 3}, {503, 2}, {601, 3}, {602, 1}, {603, 2}, {701, 2}, {702, 1},
                                     {801, 2}, {802, 1}, {803, 2}, {804, 3}};
constexpr Convoy bossConvoyData[] = {{501, 1}, {502, 2}, {503, 2}, {504, 3}, {505, 2}, {506, 2}};

int LineIn(std::span<const Convoy> table, std::uint32_t unit) {
  const auto found = std::ranges::find(table, unit, &Convoy::unit);
  return found == table.end() ? 1 : found->line;
}

std::vector<Ref<Object>> Figures(const Side& side) {
  std::vector<Ref<Object>> figures;
  for (const EffectEditorEffectGo& unit : side) figures.push_back(unit.Go);
  return figures;
}

Vec3 Middle(const Side& side) {
  Vec3 sum;
  for (const EffectEditorEffectGo& unit : side) sum += unit.Go->Position();
  return side.empty() ? sum : sum * (1 / float(side.size()));
}

void Place(Side side, bool heroOrEnemy) {
  std::map<int, int> placed;  // by line
  for (const EffectEditorEffectGo& unit : side) {
    const int line = unit.Convoy();
    const int inLine = int(std::ranges::count(side, line, &EffectEditorEffectGo::Convoy));
    unit.Go->SetPosition(BattleUtility::GetBattleUnitBattlePosition(line, placed[line]++, inLine, heroOrEnemy));
  }
  std::ranges::sort(side, &EffectEditorEffectGo::Compare);
  int order = int(side.size());
  for (const EffectEditorEffectGo& unit : side) {
    --order;
    if (const Ref<Renderer> renderer = unit.Go->GetBelow<Renderer>()) renderer->order = order;
  }
}

// An entry may name the artists' copy of its figure.
std::string ShippedPath(const std::string& path) { return ReplaceAll(path, "EffectWork", "AssetBundle"); }
}  // namespace

int EffectEditorUtility::GetConvoy(BattleUnitPathType type, std::uint32_t heroID) {
  switch (type) {
    case BattleUnitPathType::HERO: return LineIn(heroConvoyData, heroID);
    case BattleUnitPathType::ENEMY: return int(heroID % 3) + 1;
    case BattleUnitPathType::BOSS: return LineIn(bossConvoyData, heroID);
  }
  return 1;
}

int EffectEditorEffectGo::Convoy() const {
  return EffectEditorUtility::GetConvoy(Type, BattleUtility::GetBattleUnitID(HeroID));
}

bool EffectEditorEffectGo::Compare(const EffectEditorEffectGo& x, const EffectEditorEffectGo& y) {
  return std::pair(x.Go->Position().y, x.Convoy()) < std::pair(y.Go->Position().y, y.Convoy());
}

// ---- who stands where ----

void EffectEditor::OnCreate() { unitGoParent = Object::Create("Unit Root"); }

TaskOf<bool> EffectEditor::ChangeUseEffectGo(std::string heroID, EditTarget editTarget, BattleUnitPathType type,
                                             Callback<void(bool)> onCharacterCleared) {
  BattleUnitPath::ResourcePath entry;
  if (editTarget == EditTarget::MYROOM)
    entry.PrefabPath = fmt::format("Assets/AssetBundle/Spines/Units/MyRoom/{0}/A001/{0}_A001.prefab", heroID);
  else
    entry = BattleUtility::GetBattleUnitPrefabPath(heroID, type);

  removeUser();
  const int load = ++userLoads_;
  const Ref<Object> figure = co_await AssetBundleManager::LoadObject(entry.PrefabPath, unitGoParent);
  if (!figure) co_return false;
  if (load != userLoads_) {
    DestroyNow(figure);
    co_return false;
  }

  BattleUtility::BattleUnitInit(figure);
  UseEffectGo = {figure, heroID, type};
  side(userSide()).insert(side(userSide()).begin(), UseEffectGo);
  useEffectUnitAnim = MotionPreview::Attach(figure, &BattleUnitAnimEditor::GetUnitAnimData(heroID, editTarget, type),
                                            entry.AnimDataFileName);
  useEffectUnitAnim->player->RegisterAnimKeyEventCallback({this, &EffectEditor::onAnimKeyOccured});
  for (const bool selfSide : {true, false})
    if (side(selfSide).empty()) onCharacterCleared(selfSide);
  updatePositions();
  co_return true;
}

void EffectEditor::removeUser() {
  if (!UseEffectGo.Go) return;
  StopTasks("camera");  // the camera must not go with the figure that carries it
  side(userSide()).erase(side(userSide()).begin());
  DestroyNow(UseEffectGo.Go);
}

void EffectEditor::ChangeMember(bool selfOrEnemy, std::string heroID, int num) {
  const char* job = selfOrEnemy ? "allies" : "enemies";
  StopTasks(job);
  StartTask(AfterJob(selfOrEnemy, std::move(heroID), num), job);
}

Task EffectEditor::AfterJob(bool selfOrEnemy, std::string heroID, int num) {
  constexpr BattleUnitPathType kHero = BattleUnitPathType::HERO;
  constexpr int kMostMembers = 5;
  Answer<BattleUnitResourcePath*> found;
  BattleUtility::GetBattleUnitPrefabPath(heroID, int(kHero), found);
  const BattleUnitResourcePath* record = co_await found;
  if (!record) co_return;
  const BattleUnitPath::ResourcePath entry = *record;
  const Ref<Asset> asset = co_await AssetBundleManager::LoadAny(ShippedPath(entry.PrefabPath));
  const auto* original = dynamic_cast<TemplateAsset*>(asset.Get());
  if (!original) co_return;

  Side& units = side(selfOrEnemy);
  for (const EffectEditorEffectGo& unit : std::exchange(units, {})) {
    if (unit.Go == UseEffectGo.Go)
      units.push_back(unit);
    else
      DestroyNow(unit.Go);
  }
  const int members = std::clamp(num - int(units.size()), units.empty() ? 1 : 0, kMostMembers);
  for (int made = 0; made < members; ++made) {
    const Ref<Object> figure = Copy(original->root, unitGoParent);
    figure->SetActive(true);
    if (!selfOrEnemy) figure->SetLocalRotation({0, 180, 0});
    BattleUtility::BattleUnitInit(figure);
    StartTask(BattleUtility::SetBoneFollow(figure, entry));
    const BattleUnitAnimationData& keys = BattleUnitAnimEditor::GetUnitAnimData(heroID, kHero, true);
    MotionPreview::Attach(figure, &keys, entry.AnimDataFileName)->idles = true;
    units.push_back({figure, heroID, kHero});
  }
  updatePositions();
}

void EffectEditor::updatePositions() {
  Place(SelfEffectGoList, true);
  Place(EnemyEffectGoList, false);
}

// ---- the user's motion ----

void EffectEditor::PlayAnim(AnimType animType, float t) {
  if (useEffectUnitAnim) useEffectUnitAnim->Play(animType, t);
}

void EffectEditor::PlayAnimAtTime(AnimType animType, float t) {
  if (useEffectUnitAnim) useEffectUnitAnim->Hold(animType, t, true);
}

void EffectEditor::StopAnim() {
  if (useEffectUnitAnim) useEffectUnitAnim->player->StopAnim();
}

float EffectEditor::GetAnimLength(AnimType animType) const {
  return useEffectUnitAnim ? useEffectUnitAnim->player->GetAnimLength(animType) : 0;
}

float EffectEditor::GetCurrentAnimTime() const {
  return useEffectUnitAnim ? useEffectUnitAnim->player->GetCurrentAnimTime() : 0;
}

Ref<Animator> EffectEditor::useEffectUnitAnimator() const {
  return useEffectUnitAnim ? useEffectUnitAnim->animator : Ref<Animator>();
}

// ---- its keys ----

void EffectEditor::onAnimKeyOccured(const Key& key) {
  switch (key.Type) {
    case BattleAnimKeyType::EFFECT: {
      const auto effect = BattleAnimKeyData::GetEffectValue(key);
      StartTask(spawnEffect(effect.name, effect.around, 0));
      break;
    }
    case BattleAnimKeyType::HIT: hitOtherSide(); break;
    case BattleAnimKeyType::START_TO_ATTACK: StartTask(shoot(BattleAnimKeyData::GetStartToAttackValue(key))); break;
    case BattleAnimKeyType::CAMERA_SHAKE: {
      const Vec3 shake = BattleAnimKeyData::GetCameraShakeValue(key);
      StartTask(ShakeObject(BgCamrea, Vec2(shake), shake.z));
      break;
    }
    case BattleAnimKeyType::MAKE_TARGET_MOVE:
      if (moveLegs_ == 1) break;  // the target is on its way back
      StopTasks("move");
      StartTask(moveTarget(BattleAnimKeyData::GetTargetMoveValue(key)), "move");
      break;
    case BattleAnimKeyType::CHARACTER_CAMERA: {
      const auto [name, animName] = BattleAnimKeyData::GetCharacterCameraValue(key);
      const Ref<Object> rig = name.empty() ? Ref<Object>() : UseEffectGo.Go->Child(name);
      if (!rig) break;
      StopTasks("camera");
      StartTask(playCharacterCamera(rig, animName), "camera");
      break;
    }
    default: break;  // the player has played a sound itself
  }
}

Task EffectEditor::spawnEffect(std::string name, BattleAnimKeyData::Around around, float flySpeed) {
  using Folder = EffectManager::EffectFolderType;
  constexpr Folder kFolders[] = {Folder::UNIT, Folder::ENEMY, Folder::BOSS};  // by BattleUnitPathType
  const Ref<EffectManager> effects = EffectManager::instance();
  const EffectData2* effect = co_await effects->GetEffectData(name, kFolders[int(UseEffectGo.Type)]);
  if (!effect || !UseEffectGo.Go) co_return;
  effects->Spawn(effect, UseEffectGo.Go, Figures(side(userSide())), Figures(side(!userSide())), flySpeed, around,
                 !userSide());
}

Task EffectEditor::shoot(BattleAnimKeyData::StartToAttack shot) {
  const Vec3 from = UseEffectGo.Go->Position();
  const Vec3 to = Middle(side(!userSide()));
  if (shot.time > 0) shot.speed = BattleUtility::GetFlyTypeAttackSpeed(from, to, shot.time);
  co_await spawnEffect(shot.name, shot.around, shot.speed);
  if (!shot.isDamage) co_return;
  if (shot.speed > 0) co_await Seconds(BattleUtility::GetFlyTypeAttackArriveTime(from, to, shot.speed));
  if (UseEffectGo.Go) hitOtherSide();
}

void EffectEditor::hitOtherSide() {
  const AnimType playing = useEffectUnitAnim->player->GetPlayingAnimType();
  const bool isPlain = playing == AnimType::ATTACK || playing == AnimType::Attack2;
  for (const EffectEditorEffectGo& unit : side(!userSide()))
    unit.Go->Get<MotionPreview>()->Play(isPlain ? AnimType::DAMAGE : AnimType::HEAVY_DAMAGE, 0);
}

// move: x, y and seconds.
Task EffectEditor::moveTarget(Vec3 move) {
  if (EnemyEffectGoList.empty()) co_return;
  Finally ended([this] { moveLegs_ = 0; });
  co_await PushAndBack(EnemyEffectGoList.front().Go, Vec2(move), move.z, {this, [this] { ++moveLegs_; }});
}

// The main camera rides on a rig of the figure, for one animation or until the motion ends.
Task EffectEditor::playCharacterCamera(Ref<Object> go, std::string animName) {
  const Ref<Animator> animator = go->GetBelow<Animator>(WithHidden);
  if (!Camera::Main() || !animator) co_return;
  const Ref<BattleUnitAnimation> player = useEffectUnitAnim->player;
  const AnimType motion = player->GetPlayingAnimType();
  const Ref<Object> camera = Camera::Main()->GetObject();
  const Pose place = camera->World();
  Finally giveBack([camera, go, place] {
    if (camera) {
      camera->SetParent({});
      camera->SetWorld({place.position, place.rotation});
    }
    if (go) go->SetActive(false);
  });

  go->SetWorld({place.position, place.rotation, go->World().scale});
  go->SetActive(false);
  camera->SetParent(go, Keep::Nothing);
  go->SetActive(true);
  animator->Play(animName, 0, 0);
  co_await Until([animator, animName, player, motion] {
    const bool rigDone = animator->State().name == animName && animator->State().time >= 1;
    return rigDone || player->GetPlayingAnimType() != motion ||
           player->GetCurrentAnimTime() >= player->GetAnimLength(motion);
  });
}
