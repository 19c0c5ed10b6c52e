// A file of segments is a row of groups, one a motion: pairs of a state's name and its seconds, ended by the name "\n".
// A name is its length in groups of 7 bits, low ones first, and then UTF-8; seconds are a little-endian float.
#include "battle/sim/units/battle_unit_animation.h"

#include <fmt/format.h>
#include <algorithm>
#include <cstring>

#include "assets/asset_bundle_manager.h"
#include "battle/sim/battle_manager.h"
#include "battle/sim/battle_resources.h"

namespace {
using AnimType = BattleUnitAnimation::AnimType;
using SegmentList = std::vector<BattleUnitAnimation::AnimData>;

// By AnimType.
constexpr const char* defaultClipNames[] = {
    "wait",         "run",  "attack", "damage", "damage2",  "stand",  "attack2", "skill_recovery",
    "skill_attack", "dead", "win",    "",       "amazed",   "chair",  "hit",     "hold",
    "joy",          "jump", "land",   "light",  "nod",      "normal", "talk",    "transform",
    "unique",       "up",   "upset",  "walk",   "watering", "wave",   "walk"};

// Takes a name off the front of the bytes; none when they end within it.
std::optional<std::string> TakeName(std::string_view& bytes) {
  std::size_t length = 0;
  for (int shift = 0;; shift += 7) {
    if (bytes.empty() || shift > 28) return std::nullopt;
    const auto byte = std::uint8_t(bytes.front());
    bytes.remove_prefix(1);
    length |= std::size_t(byte & 0x7f) << shift;
    if (byte < 0x80) break;
  }
  if (length > bytes.size()) return std::nullopt;
  std::string name(bytes.substr(0, length));
  bytes.remove_prefix(length);
  return name;
}

const SegmentList* FindMotion(const BattleUnitAnimation::Segments& all, std::string_view name) {
  for (const SegmentList& motion : all)
    if (motion.front().ClipName == name) return &motion;
  return nullptr;
}

float LengthOf(const SegmentList& motion) {
  float length = 0;
  for (const auto& segment : motion) length += segment.Time;
  return length;
}

bool IsOneOf(BattleAnimKeyType type, const std::vector<BattleAnimKeyType>& kinds) {
  return std::ranges::count(kinds, type) > 0;
}

bool Strikes(const BattleUnitAnimation::KeyValue& value) {
  return value.Type == BattleAnimKeyType::HIT || value.Type == BattleAnimKeyType::START_TO_ATTACK;
}
}  // namespace

BattleUnitAnimation::BattleUnitAnimation(Ref<Animator> animator, const BattleUnitAnimationData* data,
                                         const std::string& animDataFileName)
    : unitAnimator(animator), battleUnitAnimationData(data) {
  for (AnimType type : AllOf<AnimType>()) UpdateAnimClipDict(type, GetDefaultClipName(type));
  if (animDataFileName.empty()) return;
  AssetBundleManager::GetObject<TextAsset>(
      fmt::format("Assets/AssetBundle/Effects/Battle/AnimData/{}.txt", animDataFileName),
      {this, [this](Ref<TextAsset> file) {
    if (file) SetSegments(ReadSegments(file->text));
  }});
}

BattleUnitAnimation::Segments BattleUnitAnimation::ReadSegments(std::string_view bytes) {
  Segments all;
  SegmentList motion;
  while (const std::optional<std::string> name = TakeName(bytes)) {
    if (*name == "\n") {
      if (!motion.empty()) all.push_back(std::exchange(motion, {}));
      continue;
    }
    float seconds = 0;
    if (bytes.size() < sizeof seconds) break;
    std::memcpy(&seconds, bytes.data(), sizeof seconds);
    bytes.remove_prefix(sizeof seconds);
    motion.push_back({*name, seconds});
  }
  return all;
}

// ---- Clips ----

std::string BattleUnitAnimation::GetDefaultClipName(AnimType animType) {
  return std::size_t(animType) < std::size(defaultClipNames) ? defaultClipNames[int(animType)] : "";
}

std::string BattleUnitAnimation::getClipName(AnimType animType) const {
  const BattleAnimClipData* keys = keysOf(animType);
  return keys ? keys->ClipName : GetDefaultClipName(animType);
}

void BattleUnitAnimation::UpdateAnimClipDict(AnimType animType, const std::string& animName) {
  if (const Clip* clip = unitAnimator ? unitAnimator->FindClip(animName) : nullptr)
    animClipDict[animType] = {clip->name, clip->length, clip->loop};
  else
    animClipDict.erase(animType);
}

const BattleUnitAnimation::MotionClip* BattleUnitAnimation::clipOf(AnimType animType) const {
  const auto found = animClipDict.find(animType);
  return found == animClipDict.end() ? nullptr : &found->second;
}

bool BattleUnitAnimation::Cantain(AnimType animType) const { return clipOf(animType); }

AnimType BattleUnitAnimation::GetAnimType(AnimType animType) const {
  if (Cantain(animType)) return animType;
  switch (animType) {
    case AnimType::SKILL_RECOVER: return GetAnimType(AnimType::SKILL_ATTACK);
    case AnimType::SKILL_ATTACK: return AnimType::Attack2;
    case AnimType::HEAVY_DAMAGE: return AnimType::DAMAGE;
    default: return animType;
  }
}

float BattleUnitAnimation::GetAnimLength(AnimType animType) const {
  const MotionClip* clip = clipOf(GetAnimType(animType));
  if (!clip) return 1;
  const SegmentList* motion = FindMotion(animDataDict, clip->name);
  return motion ? LengthOf(*motion) : clip->length;
}

float BattleUnitAnimation::GetAnimLength(const std::string& animName) const {
  if (const SegmentList* motion = FindMotion(animDataDict, animName)) return LengthOf(*motion);
  for (const auto& [type, clip] : animClipDict)
    if (clip.name == animName) return clip.length;
  return 1;
}

float BattleUnitAnimation::GetAnimLength(std::uint32_t heroID, const std::string& animName, Ref<Animator> animator) {
  const std::string path = fmt::format("{}/Battle/AnimData/{}.txt", Paths::Resources(), heroID);
  const Segments all = ReadSegments(ReadFile(path).value_or(""));
  if (const SegmentList* motion = FindMotion(all, animName)) return LengthOf(*motion);
  const Clip* clip = animator ? animator->FindClip(animName) : nullptr;
  return clip ? clip->length : 1;
}

// ---- Playing ----

void BattleUnitAnimation::Play(AnimType animType, float normalizeTime, bool updatePreElapsedTime) {
  playingAnimType = GetAnimType(animType);
  plaingAnimLength = GetAnimLength(playingAnimType);
  elapsedTime = plaingAnimLength * normalizeTime;
  if (updatePreElapsedTime) preElapsedTime = elapsedTime;
  loopNum = 0;
  battleAnimClipData = keysOf(playingAnimType);
  isFirstStep = true;

  if (!unitAnimator) return;
  unitAnimator->speed = unitAnimatorSpeed;
  if (!Cantain(playingAnimType)) return;
  const auto [state, start] = stateAt(playingAnimType, elapsedTime);
  unitAnimator->Play(state, 0, start);
}

std::pair<std::string, float> BattleUnitAnimation::stateAt(AnimType animType, float seconds) const {
  const MotionClip& clip = *clipOf(animType);
  const SegmentList* motion = FindMotion(animDataDict, clip.name);
  if (!motion) return {clip.name, seconds / clip.length};

  auto segment = motion->begin();
  for (; segment + 1 != motion->end() && seconds >= segment->Time; ++segment) seconds -= segment->Time;
  return {segment->ClipName, segment->Time > 0 ? seconds / segment->Time : 1};
}

void BattleUnitAnimation::StopAnim() {
  if (unitAnimator) unitAnimator->speed = 0;
  playingAnimType = AnimType::NONE;
}

void BattleUnitAnimation::ChangeAnimatorSpeed(float speed) {
  unitAnimatorSpeed = speed;
  if (unitAnimator) unitAnimator->speed = speed;
}

bool BattleUnitAnimation::isUnseen() const {
  return !unitAnimator || (playingAnimType != AnimType::NONE && !Cantain(playingAnimType));
}

float BattleUnitAnimation::GetCurrentAnimTime() const {
  if (isUnseen()) return elapsedTime;
  const StateInfo state = unitAnimator->State();
  const float inState = state.time * state.length;
  for (const SegmentList& motion : animDataDict) {
    float before = 0;
    for (const AnimData& segment : motion) {
      if (segment.ClipName == state.name) return before + inState;
      before += segment.Time;
    }
  }
  return inState;
}

void BattleUnitAnimation::Update() {
  if (playingAnimType == AnimType::NONE) return;
  if (isUnseen()) {
    if (!isFirstStep) elapsedTime += Clock::delta * unitAnimatorSpeed;
  } else {
    if (unitAnimator->Pending()) return;
    elapsedTime = GetCurrentAnimTime();
  }
  isFirstStep = false;

  const MotionClip* clip = clipOf(playingAnimType);
  const bool ends = elapsedTime >= plaingAnimLength && !(clip && clip->loop);
  if (!fireKeys(ends)) return;
  preElapsedTime = elapsedTime;
  if (ends) finishMotion();
}

bool BattleUnitAnimation::fireKeys(bool isLastFrame) {
  if (!battleAnimClipData) return true;
  const AnimType playing = playingAnimType;
  for (const BattleAnimKeyData& key : battleAnimClipData->AnimKeyList) {
    // A key at this very moment waits for the next frame, so that none fires twice, nor is lost when the motion is
    // broken off here and taken up again.
    const bool isPassed =
        preElapsedTime <= key.Time && (key.Time < elapsedTime || (isLastFrame && key.Time == elapsedTime));
    if (!isPassed) continue;
    currentBattleAnimKeyData = key;
    for (const KeyValue& value : key.KeyValueDataList) {
      onKeyValue(value);
      if (playingAnimType != playing || isFirstStep) return false;
    }
  }
  return true;
}

void BattleUnitAnimation::onKeyValue(const KeyValue& value) {
  const Ref<BattleManager> battle = BattleManager::instance();
  if (battle && (battle->IsGameStop || Clock::scale <= 0)) return;
  if (value.Type == BattleAnimKeyType::SOUND) {
    const auto [sheet, cue] = BattleAnimKeyData::GetSoundValue(value);
    BattleUtility::PlaySound(sheet, cue);
  }
  animKeyEventCallback(value);
}

void BattleUnitAnimation::finishMotion() {
  playingAnimType = AnimType::NONE;
  if (!battleAnimClipData) return;
  const int rounds = loopNum + 1;
  if (rounds < battleAnimClipData->LoopNum) Play(battleAnimClipData->AnimType);
  loopNum = rounds;
}

// ---- Keys ----

const BattleAnimClipData* BattleUnitAnimation::keysOf(AnimType animType) const {
  if (!battleUnitAnimationData) return nullptr;
  for (const BattleAnimClipData& keys : battleUnitAnimationData->BattleAnimDataList)
    if (keys.AnimType == animType) return &keys;
  return nullptr;
}

float BattleUnitAnimation::GetNextHitTime(BattleAnimKeyData* key) const {
  if (key) *key = {};
  if (!battleAnimClipData) return 0;
  const float now = GetCurrentAnimTime();
  for (const BattleAnimKeyData& next : battleAnimClipData->AnimKeyList) {
    if (next.Time < now || std::ranges::none_of(next.KeyValueDataList, Strikes)) continue;
    if (key) *key = next;
    return next.Time - now;
  }
  return 0;
}

int BattleUnitAnimation::GetTotalKeyNum(float startTime, AnimType animType, const std::vector<BattleAnimKeyType>& kinds,
                                        KeyFilter filter) const {
  const BattleAnimClipData* keys = keysOf(animType);
  if (!keys) return 0;
  int count = 0;
  for (const BattleAnimKeyData& key : keys->AnimKeyList)
    for (const KeyValue& value : key.KeyValueDataList)
      if (key.Time >= startTime && IsOneOf(value.Type, kinds) && (!filter || filter(value))) ++count;
  return count;
}

std::vector<BattleUnitAnimation::KeyValue> BattleUnitAnimation::GetAllBattleAnimKeyData(
    const BattleUnitAnimationData& data, const std::vector<BattleAnimKeyType>& kinds,
    const std::vector<AnimType>& animTypeList) {
  std::vector<KeyValue> values;
  for (const BattleAnimClipData& keys : data.BattleAnimDataList) {
    if (!std::ranges::count(animTypeList, keys.AnimType)) continue;
    for (const BattleAnimKeyData& key : keys.AnimKeyList)
      for (const KeyValue& value : key.KeyValueDataList)
        if (IsOneOf(value.Type, kinds)) values.push_back(value);
  }
  return values;
}

std::vector<BattleUnitAnimation::KeyValue> BattleUnitAnimation::GetAllBattleAnimKeyData(
    const std::vector<BattleAnimKeyType>& kinds, const std::vector<AnimType>& animTypeList) const {
  if (!battleUnitAnimationData) return {};
  return GetAllBattleAnimKeyData(*battleUnitAnimationData, kinds, animTypeList);
}

void BattleUnitAnimation::RegisterAnimKeyEventCallback(KeyListener listener) {
  animKeyEventCallback.Add(std::move(listener));
}

void BattleUnitAnimation::UnRegisterAnimKeyEventCallback(const KeyListener& listener) {
  animKeyEventCallback.Remove(listener);
}
