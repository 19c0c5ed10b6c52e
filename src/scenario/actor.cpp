#include "scenario/actor.h"

#include <algorithm>

#include "app/feature_hooks.h"
#include "app/task_manager.h"
#include "app/texts.h"
#include "assets/asset_bundle_manager.h"
#include "scenario/script/script_words.h"
#include "ui/showing.h"

REGISTER(AdvEngine::ActorInfo, void)
REGISTER(AdvEngine::Actor, Component)

void FeatureHooks::MakeActor(Ref<Object> character) { character->GetOrAdd<AdvEngine::Actor>(); }

namespace AdvEngine {
namespace {
constexpr const char* DEFAULT_MIEN_ID = "01";
constexpr const char* DEFAULT_POSE_ID = "01";
constexpr const char* DEFAULT_COSTUME_UNIFORM_ID = "101";
constexpr const char* DEFAULT_COSTUME_SUIT_ID = "202";
constexpr const char* DEFAULT_COSTUME_OTHER_ID = "301";
constexpr const char* kUsualCostumes[] = {DEFAULT_COSTUME_UNIFORM_ID, DEFAULT_COSTUME_SUIT_ID,
                                          DEFAULT_COSTUME_OTHER_ID};
constexpr const char* kIconHolders[] = {"EmotionIcon01", "EmotionIcon02"};

constexpr float SHAKE_CORRECTION_VALUE = 50;  // a step to the side
constexpr float SHAKE_MIN_VALUE = -50, SHAKE_MAX_VALUE = 50;
constexpr float SHAKE_MAX_VALUE_FAR = 0;  // higher up, the lower edge of a small figure would show
constexpr float SHAKE_SPEED_LOW = 5, SHAKE_SPEED_NORMAL = 2.5f, SHAKE_SPEED_HIGH = 1;
constexpr float MOVE_SPEED_NORMAL = .5f;
constexpr float DEFAULT_JUMP_POWER = 10, MAX_JUMP_POWER = 50, GRAVITY = 15, ACCELE = .005f;
constexpr float DROP_POINT_NEAR = -100, DROP_POINT_NEAR2 = -240, DROP_POINT_NORMAL = 0, DROP_POINT_FAR = -60;
constexpr float kFadeStep = .02f;  // a frame

struct ChildName {
  std::string_view word, child;
};

constexpr ChildName kMiens[] = {{"01", "Usually"},  {"02", "Lol"},     {"03", "Seriously"}, {"04", "Sad"},
                                {"05", "Surprise"}, {"06", "Trouble"}, {"07", "Painful"}};

constexpr ChildName kIcons[] = {{"1", "Joy"},     {"2", "Anger"},   {"3", "Surprised"}, {"4", "Sweat"},
                                {"5", "Tears"},   {"6", "Trouble"}, {"7", "Heart"},     {"8", "Note"},
                                {"9", "Painful"}, {"10", "Sleep"},  {"11", "Glitter"},  {"12", "Doubt"}};

// How many stand on the stage, and which of them from the left.
struct StagePlace {
  std::string_view word;
  float x;
};

constexpr StagePlace kPlaces[] = {{"1_A", 9},    {"2_A", -290}, {"2_B", 308},  {"3_A", -350}, {"3_B", 18},
                                  {"3_C", 368},  {"4_A", -430}, {"4_B", -137}, {"4_C", 155},  {"4_D", 448},
                                  {"5_A", -480}, {"5_B", -221}, {"5_C", 18},   {"5_D", 267},  {"5_E", 498}};

struct ZoomStep {
  std::string_view word;
  float y, scale;
};

constexpr ZoomStep kZoomSteps[] = {{"Near", DROP_POINT_NEAR, 1.25f},
                                   {"Near2", DROP_POINT_NEAR2, 2},
                                   {"Normal", DROP_POINT_NORMAL, 1},
                                   {"Far", DROP_POINT_FAR, .75f}};

// The row of a table for a word of the script, or null.
template <class Entry, std::size_t n>
const Entry* LookUp(const Entry (&table)[n], std::string_view word) {
  const Entry* found = std::ranges::find(table, word, &Entry::word);
  return found == std::end(table) ? nullptr : found;
}

float ShakeSeconds(std::string_view word) {
  if (word == "Low") return SHAKE_SPEED_LOW;
  if (word == "Normal") return SHAKE_SPEED_NORMAL;
  if (word == "High") return SHAKE_SPEED_HIGH;
  return 0;
}

// Names come from scripts: they are no paths.
Ref<Object> ChildNamed(Ref<Object> parent, std::string_view name) {
  return parent && IsPlainName(name) ? parent->Child(name) : Ref<Object>();
}

// Hides every child but this one, which may be none.
void ShowAlone(Ref<Object> parent, Ref<Object> child) {
  if (parent) ShowOnly(parent->Children(), child);
}

// The first child that is named after one of the usual costumes.
Ref<Object> FirstUsual(Ref<Object> parent, const std::string& ending = "") {
  for (const char* costume : kUsualCostumes)
    if (Ref<Object> found = parent->Child(costume + ending)) return found;
  return {};
}
}  // namespace

// ---- binding --------------------------------------------------------------------------------------------------------

Task Actor::SetInfo(ActorInfo info, bool loadEmotionIcon) {
  Bind(std::move(info), loadEmotionIcon);
  co_await NextFrame();
}

void Actor::TutorialSetInfo(const ActorInfo& info) { Bind(info, true); }

void Actor::Bind(ActorInfo info, bool loadEmotionIcon) {
  actorInfo = std::move(info);
  actorInfo.MienID = DEFAULT_MIEN_ID;
  actorInfo.CostumeID = DEFAULT_COSTUME_UNIFORM_ID;
  actorInfo.PoseID = DEFAULT_POSE_ID;
  Ref<Object> usually = Child("Face/Usually");
  if (!usually) return;
  Ref<Object> variant = FirstUsual(usually);
  ChangeCostume(variant ? variant->name : DEFAULT_COSTUME_UNIFORM_ID);
  TaskManager::StartCoroutine(SetUpEmotionIcons(loadEmotionIcon));
  MoveMouths();
}

// One open mouth serves all costumes of a mien that have none of their own.
void Actor::MoveMouths() {
  for (Ref<Object> mien : Child("Face")->Children()) {
    Ref<Object> mouth = mien->Child("Mouth") ? Ref<Object>() : FirstUsual(mien, "/On/Mouth");
    if (!mouth) continue;
    mouth->SetParent(mien, Keep::World);
    mouth->SetLocalScale({1, 1, 1});
    mouth->SetIndex(0);
  }
}

Task Actor::SetUpEmotionIcons(bool load) {
  std::vector<Ref<Object>> icons;
  for (const char* name : kIconHolders) {
    Ref<Object> holder = Child(name);
    ShowAlone(holder, {});
    if (holder && load) std::ranges::copy(holder->Children(), std::back_inserter(icons));
  }
  for (Ref<Object> icon : icons) {
    Answer<Ref<ControllerAsset>> arrived;
    const Callback<void(Ref<ControllerAsset>)> give = arrived;
    AssetBundleManager::GetObject<ControllerAsset>(
        "Assets/AssetBundle/Images/Adv/ActorDatas/EmotionIcon/Co_Adv_EmotionIcon" + icon->name + ".controller", give,
        {anyone, [give] { give(Ref<ControllerAsset>()); }});
    if (Ref<ControllerAsset> asset = co_await arrived) icon->GetOrAdd<Animator>()->controller = asset->controller;
  }
}

// ---- looks ----------------------------------------------------------------------------------------------------------

std::string Actor::ConvertIdFaceType(const std::string& id) {
  const ChildName* mien = LookUp(kMiens, id);
  return mien ? std::string(mien->child) : "";
}

std::string Actor::ConvertIdEffectType(const std::string& id) {
  const ChildName* icon = LookUp(kIcons, id);
  return icon ? std::string(icon->child) : "";
}

void Actor::ChangeFace(std::string id, const std::string& eyeType) {
  actorInfo.MienID = id;
  Ref<Object> face = Child("Face");
  Ref<Object> mien = ChildNamed(face, ConvertIdFaceType(id));
  ShowAlone(face, mien);
  if (!mien) return;

  Ref<Object> variant = ChildNamed(mien, actorInfo.CostumeID);
  if (!variant) variant = FirstUsual(mien);
  ShowAlone(mien, variant);
  Ref<Object> overlays = ChildNamed(variant, "On");
  if (overlays) eyeObj = overlays->Child("Eyes");
  if (eyeObj) eyeObj->SetActive(false);
  isEyeAnim = eyeType == "On" ? std::optional(false) : std::nullopt;

  mouthObj = ChildNamed(overlays, "Mouth");
  if (!mouthObj) mouthObj = mien->Child("Mouth");
  if (mouthObj) mouthObj->SetActive(false);
}

void Actor::ChangeCostume(const std::string& id) {
  actorInfo.CostumeID = id;
  Ref<Object> clothing = Child("Clothing");
  Ref<Object> worn = ChildNamed(clothing, id + actorInfo.PoseID);
  if (!worn) worn = ChildNamed(clothing, id + DEFAULT_POSE_ID);
  ShowAlone(clothing, worn ? worn : ShownClothing());  // never a face without a body
  ChangeFace(actorInfo.MienID, isEyeAnim.has_value() ? "On" : "Off");
}

void Actor::ChangePose(const std::string& id) {
  actorInfo.PoseID = id;
  Ref<Object> clothing = Child("Clothing");
  Ref<Object> worn = ChildNamed(clothing, actorInfo.CostumeID + id);
  if (!worn) worn = ShownClothing();
  if (!worn && clothing) worn = FirstUsual(clothing, DEFAULT_POSE_ID);
  if (!worn) Log::Error("Clothingがない可能性があります。");
  ShowAlone(clothing, worn);
}

Ref<Object> Actor::ShownClothing() {
  Ref<Object> shown;
  if (Ref<Object> clothing = Child("Clothing"))
    for (Ref<Object> child : clothing->Children())
      if (child->Active()) shown = child;
  return shown;
}

void Actor::ChangeEffect(const std::string& id) {
  // Also the icon that shows now: it plays from its start when it comes again.
  for (const char* holder : kIconHolders) ShowAlone(Child(holder), {});
  const std::string name = ConvertIdEffectType(id);
  if (Ref<Object> icon = ChildNamed(Child(kIconHolders[name == "Tears" ? 1 : 0]), name)) icon->SetActive(true);
}

// ---- mouth and eyes -------------------------------------------------------------------------------------------------

void Actor::OnUpdate() {
  UpdateMouth();
  UpdateEyes();
}

bool Actor::IsSpeaking() const { return advAtomPlayer && advAtomPlayer->GetStatus() == Sound::Player::Status::Playing; }

void Actor::DoMouseAnimation(Shared<SheetPlayer> player) { advAtomPlayer = player; }

void Actor::ChangeOpenMouth(bool isOpen) {
  if (mouthObj && IsSpeaking()) mouthObj->SetActive(isOpen);
}

void Actor::DeleteAdvAtomPlayer() {
  advAtomPlayer = {};
  if (mouthObj) mouthObj->SetActive(false);
}

void Actor::UpdateMouth() {
  if (advAtomPlayer && !IsSpeaking()) DeleteAdvAtomPlayer();
}

void Actor::UpdateEyes() {
  constexpr int closeAt = 11, openAt = 16;  // frames of a blink
  if (!eyeObj) return;
  if (!isEyeAnim.has_value()) return eyeObj->SetActive(false);
  if (!*isEyeAnim) {
    isEyeAnim = Random::LookInt(1, 1001) <= 4;
    return;
  }
  ++eyeCnt;
  eyeObj->SetActive(eyeCnt >= closeAt && eyeCnt < openAt);
  if (eyeCnt < openAt) return;
  eyeCnt = 0;
  isEyeAnim = false;
}

// ---- fades ----------------------------------------------------------------------------------------------------------

Group& Actor::CanvasGroup() { return *GetObject().GetOrAdd<Group>(); }

float Actor::Opacity() { return CanvasGroup().opacity; }

void Actor::DoFade(FadeType type, Callback<void()> callback) {
  fade.Stop();
  EndFade();
  CanvasGroup().opacity = type == FadeType::In || type == FadeType::Hide ? 0 : 1;
  if (type != FadeType::In && type != FadeType::Out) return callback();
  fadeAction = callback;
  fade = StartTask(Fade(type == FadeType::In ? 1 : 0));
}

Task Actor::Fade(float goal) {
  while (Opacity() != goal) {
    CanvasGroup().opacity = std::clamp(goal, Opacity() - kFadeStep, Opacity() + kFadeStep);
    co_await NextFrame();
  }
  EndFade();
}

void Actor::EndFade() { std::exchange(fadeAction, {})(); }

// ---- places and moves -----------------------------------------------------------------------------------------------

Vec2 Actor::Place() { return Vec2(GetObject().LocalPosition()); }

void Actor::SetX(float x) { GetObject().SetLocalPosition({x, Place().y, 0}); }

void Actor::SetHeight(float y) { GetObject().SetLocalPosition({Place().x, y, 0}); }

float Actor::LiftToFace(float height) {
  Ref<Object> face = Child("Face");
  Ref<Image> features = face ? face->GetBelow<Image>(WithHidden) : Ref<Image>();
  return features ? height - features->GetObject().World().Inside(GetObject().World()).position.y : 0;
}

void Actor::Lift(float by) {
  for (Ref<Object> part : GetObject().Children()) part->SetLocalPosition(part->LocalPosition() + Vec3{0, by, 0});
}

void Actor::PutFaceAt(float height) { Lift(LiftToFace(height)); }

void Actor::KeepFaceAbove(float height) { Lift(std::max(0.f, LiftToFace(height))); }

Vec2 Actor::GetPos(const std::string& type) {
  const float y = Place().y;
  if (const StagePlace* place = LookUp(kPlaces, type)) return {place->x, y};
  if (type == "OutLeft" || type == "OutRight") {
    Ref<Object> clothing = ShownClothing();
    Ref<Rect> box = clothing ? clothing->Get<Rect>() : Ref<Rect>();
    const float outside = (box ? box->Size().x : 0) + float(Screen::Size().x / 2);
    return {type == "OutLeft" ? -outside : outside, y};
  }
  constexpr float farthest = 1000;  // far outside every screen
  if (const auto number = ToNumber<float>(type)) return {std::clamp(*number, -farthest, farthest) * 100 + 9, y};
  return {};
}

void Actor::DoMove(const std::string& startType, const std::string& goalType, const std::string& time, Ease ease,
                   Callback<void()> complete) {
  if (startType == goalType) return DoMove(startType, goalType, complete);
  float seconds = ReadSeconds(time).value_or(SpeedSeconds(time));
  if (seconds <= 0) seconds = MOVE_SPEED_NORMAL;
  const Vec2 start = GetPos(startType);
  GetObject().SetLocalPosition(start);
  StartTask(Tween(start.x, GetPos(goalType).x, seconds, ease, {this, &Actor::SetX}, complete));
}

void Actor::DoMove(const std::string&, const std::string& goalType, Callback<void()> complete) {
  GetObject().SetLocalPosition(GetPos(goalType));
  complete();
}

void Actor::DoMove(const std::string& time, float yPos, const std::string& sizeType) {
  const ZoomStep* step = LookUp(kZoomSteps, sizeType);
  StartTask(Tween(Place().y, step ? step->y : yPos, SpeedSeconds(time), Ease::linear, {this, &Actor::SetHeight}));
}

void Actor::DoZoom(const std::string& type) {
  const ZoomStep* step = LookUp(kZoomSteps, type);
  if (!step) return;
  SetHeight(step->y);
  GetObject().SetLocalScale({step->scale, step->scale, 1});
}

// ---- shakes and jumps -----------------------------------------------------------------------------------------------

void Actor::ShakeMove(int cnt, float speed, Ease ease, Callback<void()> complete) {
  StartTask(Sway(std::clamp(cnt, 0, kMostRepeats), speed, ease, complete));
}

Task Actor::Sway(int cnt, float speed, Ease ease, Callback<void()> complete) {
  const Vec2 defPos = Place();
  for (int shakeCnt = cnt; shakeCnt >= 0; --shakeCnt) {
    for (ShakeType leg : AllOf<ShakeType>()) {
      const float side = leg == ShakeType::Left ? -1 : leg == ShakeType::Right ? 1 : 0;
      co_await Tween(Place().x, defPos.x + side * SHAKE_CORRECTION_VALUE, speed, ease, {this, &Actor::SetX});
    }
    speed = MOVE_SPEED_NORMAL;
    ease = Ease::linear;
  }
  complete();
}

void Actor::DoShake(Diff diff, const std::string& time) { StartTask(Tremble(diff, ShakeSeconds(time), 1)); }

void Actor::DoShake(const std::string& time, float magnitude) {
  StartTask(Tremble(Diff::Horizontal, ShakeSeconds(time), magnitude));
}

Task Actor::Tremble(Diff diff, float seconds, float magnitude) {
  const Vec2 base = Place();
  const bool vertical = diff == Diff::Vertical;
  const float highest = vertical && base.y == DROP_POINT_FAR ? SHAKE_MAX_VALUE_FAR : SHAKE_MAX_VALUE;
  const auto displace = [this, base, vertical](float by) { vertical ? SetHeight(base.y + by) : SetX(base.x + by); };
  dropShake = true;
  for (float elapsed = 0; elapsed < seconds && Place().y > DEFAULT_DROP_POINT; elapsed += Clock::delta) {
    displace(Random::LookFloat(SHAKE_MIN_VALUE, highest) * magnitude);
    co_await NextFrame();
  }
  dropShake = false;
  displace(0);
}

void Actor::DoJump(int cnt, Callback<void()> complete) {
  if (cnt < 1) return complete();
  // In mid-air it only takes the new count: it must land where it took off.
  std::exchange(jumpComplete, complete)();
  jumpCnt = std::min(cnt, kMostRepeats);
  if (!jump.Running()) jump = StartTask(JumpAll());
}

Task Actor::JumpAll() {
  for (; jumpCnt > 0; --jumpCnt) co_await Jump();
  std::exchange(jumpComplete, {})();
}

Task Actor::Jump() {
  const float ground = Place().y;
  float power = DEFAULT_JUMP_POWER;
  float gravity = GRAVITY;
  int frames = 0;
  while (power >= 0) {
    if (gravity > 0 && power > MAX_JUMP_POWER)
      gravity = -GRAVITY;
    else
      ++frames;
    power += gravity + float(frames) * ACCELE;
    SetHeight(ground + power);
    co_await NextFrame();
  }
  SetHeight(ground);
}
}  // namespace AdvEngine
