#pragma once
#include "battle/sim/battle_unit_path.h"
#include "battle/sim/units/battle_anim_data.h"

// The keys of all units' motions, for the editors: it fetches them anew, changes them, and sends them to the server.
class BattleUnitAnimEditor : public Component {
 public:
  MEMBER_ENUM(EditTarget, BATTLE, MYROOM)
  using Key = BattleAnimKeyData::AnimKeyValueData;
  FIELDS()
  bool isReady = false;  // the battle's records are those of the server

  // Where the editor of motions remembers what was saved last.
  static std::string EditorSettingPath();

  // The record that battles read; one without motions when nothing is stored.
  static BattleUnitAnimationData& GetUnitAnimData(const std::string& heroName, BattleUnitPathType type, bool isOffset);
  static BattleUnitAnimationData& GetUnitAnimData(std::uint32_t heroID);
  static BattleUnitAnimationData& GetUnitAnimData(const std::string& heroName, EditTarget target,
                                                  BattleUnitPathType type);

  // Null for none.
  static BattleAnimClipData* FindClip(BattleUnitAnimationData* record, BattleAnimType motion);

  // Gives each of these motions that the record lacks the figure's clip of the usual name, where there is one.
  static void AddMissingClips(BattleUnitAnimationData& record, const std::vector<BattleAnimType>& motions,
                              Ref<Animator> animator);

  // Returns the place of the key's frame.
  static int AddKeyEventValue(BattleAnimClipData& clip, float time, Key key);

  // Returns the place of the key's frame; 0 when that has gone with it.
  static int RemoveKeyEvent(BattleAnimClipData& clip, float time, int keyIndex);

  static void RemoveKeyFrame(BattleAnimClipData& clip, float time);
  static void ModifyKeyEventValue(BattleAnimClipData& clip, float time, int keyIndex, Key key);

  static void Clone(const BattleUnitAnimationData& from, BattleUnitAnimationData& to) { to = from; }

  // For this run's battles at once, and through the server for everybody's.
  static void Save(const BattleUnitAnimationData& newData);

  // As a row of DB::SerialData holds it.
  static std::string Serialize(const BattleUnitAnimationData& target);
  static std::optional<BattleUnitAnimationData> Deserialize(const std::string& target);

 protected:
  void OnStart() override { StartTask(load()); }

 private:
  Task load();
};
