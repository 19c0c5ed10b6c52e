#pragma once
#include <map>

#include "app/singleton.h"
#include "battle/sim/effects/effect_data.h"

// Sparks, flying things and auras of battles. Each template is loaded once; its copies come from the scene's pool and
// go back there when their time is up or the field is cleared. What cannot be loaded is logged and shows nothing.
class EffectManager : public SingletonMonoBehavior<EffectManager> {
 public:
  MEMBER_ENUM(EffectFolderType, ENEMY, OTHER, UNIT, BOSS)
  using CharacterAround = EffectAttribute::CharacterAround;
  FIELDS()

  // Null: there is none. Names with "Common" lie in OTHER. Ends at once for what was asked for before; the record
  // lives as long as the manager.
  TaskOf<EffectData2*> GetEffectData(std::string name, EffectFolderType folder);

  // Makes sure that a template is loaded.
  Task InitializeSfx(std::string prefab);

  // Loads the templates of an effect, and the effects that follow where it lands.
  Task PreLoadEffectPrefab(EffectData2* effect);

  // The effect of a blow or skill. flySpeed: world units a second along x; without any, flying things land at once.
  void Spawn(const EffectData2* effect, Ref<Object> user, std::vector<Ref<Object>> ownSide,
             std::vector<Ref<Object>> otherSide, float flySpeed, CharacterAround around, bool isEnemy);

  // An effect on its user alone. Unless isDestoryByAttribute, it becomes a part of the user and stays.
  void Spawn(const EffectData2* effect, Ref<Object> user, bool isDestoryByAttribute);

  // One template in front of a target, for some seconds.
  void Spawn(std::string prefab, Ref<Object> target, float lifeTime, bool isFollow);

  // A copy at the origin that stays until UnSpawn or ClearAllUsingSfx. None: the template is missing.
  TaskOf<Ref<Object>> Spawn(std::string prefab);

  // Gives a copy back to the pool; nothing when it is there already.
  void UnSpawn(Ref<Object> copy);

  // Hides all effects; their tasks go on.
  void ResetAllEffectActive();

  // Takes all effects off the field, and drops those that have not begun.
  void ClearAllUsingSfx();

  // How many copies are out of the pool.
  int UsingSfxNum() const { return int(sfxUsingDict.size()); }

 protected:
  void Init() override;

 private:
  // Where an effect is placed, and the figure that it belongs to.
  struct EffectTarget {
    Vec3 Position;
    Ref<Object> TargetGo;
  };

  // Who plays an effect, and against whom.
  struct Stage {
    Ref<Object> user;
    std::vector<Ref<Object>> ownSide, otherSide;
    float flySpeed = 0;
    CharacterAround around = CharacterAround::FRONT;
    bool isEnemy = false;
  };

  struct Template {
    bool loading = true;
    Ref<Object> original;  // switched off; none when the load has failed
  };

  struct Description {
    bool loading = true;
    std::optional<EffectData2> data;
    EffectFolderType folder = EffectFolderType::OTHER;  // as it was asked for
  };

  void Play(const EffectData2* effect, const Stage& stage);
  Task spawn(EffectAttribute attribute, Stage stage);
  Task spawn(EffectAttribute attribute, Ref<Object> user, bool isDestoryByAttribute);
  Task spawnEffect(std::string prefab, Ref<Object> target, float lifeTime, bool isFollow);
  Task cast(EffectAttribute attribute, Stage stage);
  void shoot(const EffectAttribute& attribute, const Stage& stage);
  Task MoveSfx(EffectAttribute attribute, Ref<Object> copy, Stage stage, Vec3 goal);
  Task playHitEffect(EffectAttribute attribute, Ref<Object> copy, Stage stage);

  // A copy out of the pool, or none when the template is missing.
  Ref<Object> take(const std::string& prefab, Vec3 position);

  void onEffectCreated(const EffectAttribute& attribute, Ref<Object> copy, const EffectTarget& target,
                       CharacterAround around);
  static std::vector<EffectTarget> getTargetPosition(const EffectAttribute& attribute, const Stage& stage);

  Ref<Object> sfxParentGo;
  std::map<std::string, Template> sfxPrefabGoDict;    // by path
  std::map<std::string, Description> effectDataDict;  // by path
  std::map<std::uint32_t, Ref<Object>> sfxUsingDict;  // by Id
};
