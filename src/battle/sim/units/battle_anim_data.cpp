#include "battle/sim/units/battle_anim_data.h"

#include "app/texts.h"

REGISTER(BattleAnimKeyData::AnimKeyValueData, void)
REGISTER(BattleAnimKeyData, void)
REGISTER(BattleAnimClipData, void)
REGISTER(BattleUnitAnimationData, void)
REGISTER(BattleUnitsAnimData, void)

namespace {
using Around = BattleAnimKeyData::Around;

// By BattleAnimKeyType: the labels of both values, parted by a comma.
constexpr const char* descriptions[] = {
    "Effect Name, FRONT/BACK/ALLFRONT/ALLBACK(描画順）",
    ",",
    ",",
    "Effect Name;Speed;Time, FRONT/BACK/ALLFRONT/ALLBACK(描画順);Damage発生(True/False)",
    "x;y;time,",
    "x;y;time,",
    "GameObjectName, AnimName",
    "Prefab Name,Time;AnimName",
};

// The parts of a key's text.
class Parts {
 public:
  explicit Parts(const std::string& text) : parts(SplitText(text, ';')) {}

  std::string Text(std::size_t index) const { return index < parts.size() ? parts[index] : std::string(); }

  std::string Upper(std::size_t index) const { return UpperCase(Text(index)); }

  float Number(std::size_t index, float otherwise = 0) const {
    return ToNumber<float>(Text(index)).value_or(otherwise);
  }

  Around Order(std::size_t index) const {
    Around around = Around::FRONT;
    return FromText(Upper(index), around) ? around : Around::FRONT;
  }

 private:
  std::vector<std::string> parts;
};

Vec3 ThreeNumbers(const std::string& text) {
  const Parts parts(text);
  return {parts.Number(0), parts.Number(1), parts.Number(2)};
}
}  // namespace

std::pair<std::string, std::string> BattleAnimKeyData::AnimKeyValueData::GetDescriptionString(BattleAnimKeyType type) {
  const std::string both = std::size_t(type) < std::size(descriptions) ? descriptions[int(type)] : ",";
  const std::size_t comma = both.find(',');
  return {both.substr(0, comma), both.substr(comma + 1)};
}

BattleAnimKeyData::Effect BattleAnimKeyData::GetEffectValue(const AnimKeyValueData& key) {
  return {key.Value1, Parts(key.Value2).Order(0)};
}

BattleAnimKeyData::SoundCue BattleAnimKeyData::GetSoundValue(const AnimKeyValueData& key) {
  return {key.Value1, key.Value2};
}

BattleAnimKeyData::StartToAttack BattleAnimKeyData::GetStartToAttackValue(const AnimKeyValueData& key) {
  const Parts flight(key.Value1), manner(key.Value2);
  return {.name = flight.Text(0),
          .speed = flight.Number(1, StartToAttack{}.speed),
          .time = flight.Number(2),
          .around = manner.Order(0),
          .isDamage = manner.Upper(1) != "FALSE"};
}

BattleAnimKeyData::CameraAnim BattleAnimKeyData::GetCameraAnimInfo(const AnimKeyValueData& key) {
  const Parts parts(key.Value2);
  return {key.Value1, parts.Number(0), parts.Text(1)};
}

Vec3 BattleAnimKeyData::GetCameraShakeValue(const AnimKeyValueData& key) { return ThreeNumbers(key.Value1); }

Vec3 BattleAnimKeyData::GetTargetMoveValue(const AnimKeyValueData& key) { return ThreeNumbers(key.Value1); }

std::pair<std::string, std::string> BattleAnimKeyData::GetCharacterCameraValue(const AnimKeyValueData& key) {
  return {key.Value1, key.Value2};
}
