#pragma once
#include "battle/sim/units/battle_unit_animation.h"
#include "battle/sim/units/battle_unit_buff.h"
#include "battle/sim/units/battle_unit_data.h"
#include "battle/sim/units/battle_unit_fsm.h"

// What the value of a move says: its seconds, or units a second.
ENUM(MoveType, TIME, SPEED)

namespace BattleUtility {
// How a hit reaches its target.
ENUM(AttackType, ATTACK, SKILL, SPECIAL_ATTACK, DISTRESS_TRAP)
}  // namespace BattleUtility

// A fighter: a hero or an enemy. Its states decide when it attacks; others read its values and give it orders.
class BattleUnit : public Entity {
 public:
  using AnimType = BattleUnitAnimation::AnimType;
  static constexpr int MAX_SKILL_VALUE = 1000;

  // MORE and LESS: the element table favours the attacker, or the target.
  MEMBER_ENUM(DamageType, NORMAL_DAMAGE, MORE_DAMAGE, LESS_DAMAGE, RECOVER)

  // One part of an attack.
  struct DamageInfo {
    int Hp = 0;  // the change
    DamageType Type = DamageType::NORMAL_DAMAGE;
    bool IsCritial = false;
  };

  // What it is to do when it is idle again: MOVE by Value along the field, or IDLE for nothing.
  struct BattleUnitStateCommand {
    UnitState TargetState = UnitState::IDLE;
    float Value = 0;
  };

  ::BattleUnitData BattleUnitData;
  bool HeroOrEnemy = true;  // true: a hero
  bool IsBoss = false;
  int PositionIndex = 0;                    // in the list of its side
  int ConvoyIndex = 0, ConvoyTotalNum = 0;  // its place in its line, and how many stand there
  Ref<Object> UnitGo;                       // its figure
  Ref<BattleUnitFSM> FSM;

  int CurrentMaxHP = 0;
  float CurrentAttack = 0, CurrentDefense = 0;
  float CurrentAGL = 0, CurrentCritical = 0;  // chances to dodge and to hit hard, 0 to 1
  float ElapsedAttackTime = 0, CurrentAttackInterval = 0;
  int PrepareToDamageValue = 0;  // sum of the hits that are on their way to it; 0 or less
  BattleUnitStateCommand NextUnitState;

  // The last HPChange, for those who show it.
  int DamageValue = 0;
  DamageType DamageTypeValue = DamageType::NORMAL_DAMAGE;
  bool IsCritial = false;
  bool IsShowDamageText = true;

  // ---- Life ----

  BattleUnit(const ::BattleUnitData& battleUnitData, bool heroOrEnemy, int posIndex);

  // Loads its figure and puts it where it waits to walk in. The effects on its bones wait for isSetSortingOrder.
  Task Initialize(int convoyIndex, int convoyTotalNum, Callback<bool()> isSetSortingOrder);

  // Back to the values of its data, without buffs.
  void InitializeBattleUnitData();

  // Once a frame, late: motion and its keys, flash, buffs.
  void Update();

  // Ends it with its figure.
  void RemoveData();

  // ---- Values ----

  int CurrentHP() const { return currentHP; }

  // Announces HERO_HP_CHANGED.
  void SetCurrentHP(int value);

  int CurrentSkillValue() const { return currentSkillValue; }

  // Announces HERO_SKILL_VALUE_CHANGED.
  void SetCurrentSkillValue(int value);

  // Damage or healing. It falls at 0, but not during the special attack, and no hero does in the tutorial.
  void HPChange(int deltaHP, DamageType damageType, bool isCritial);

  // Draws the seconds between this attack and the next.
  void UpdateAttackInterval();

  // This frame's time, or the given one; it counts only during the fight.
  void AddAttackElapsedTime();
  void AddAttackElapsedTime(float value);

  UnitState GetCurrentUnitState() const { return FSM->CurrentStateEnum; }

  bool IsAlive() const;
  bool CanAttack() const;
  bool CanUseSkill() const;

  // Its skill is at its last hit.
  bool IsLastSkillHit() const;

  // ---- Place ----

  // Where it stands, whatever blow pushes its figure about.
  Vec3 Position() const;
  void SetPosition(Vec3 position);

  // Its place in the formation, at its present depth.
  Vec3 BattlePosition() const;

  // Grows toward the other side.
  float Advance() const { return HeroOrEnemy ? Position().x : -Position().x; }

  void SetDepth(int sortingOrder, float z);

  // Its rank in the formation, front first, the fallen last.
  int CompareTo() const;

  // Whether x stands lower on the screen than y, or as low and further left.
  static bool Compare(Ref<BattleUnit> x, Ref<BattleUnit> y);

  // ---- Orders ----

  void SwitchState(UnitState state);
  void Attack(Ref<BattleUnit> target);
  void Skill(const std::vector<Ref<BattleUnit>>& skillTargetList);

  // Go on with an attack or skill that was broken off, from that fraction of its motion.
  void Attack(AnimType animType, float attackTime);
  void Skill(float startAttackTime);

  void Move(MoveType moveType, float value, Vec3 position);

  // Takes a hit; it flinches unless it is busy.
  void BeAttacked(Ref<BattleUnit> attacker, BattleUtility::AttackType attackType);

  void ToDeadState();
  void RecordNextCommand(UnitState state, float value = 0);

  // ---- Hits on their way to it, in a queue for each attacker ----

  void EnqueuePrepareToDamageValue(Ref<BattleUnit> attacker, DamageInfo part);

  // The oldest; none when this attacker has nothing under way.
  std::optional<DamageInfo> DequeuePrepareToDamageValue(Ref<BattleUnit> attacker);

  void RemoveAllPrepareToDamageValue();

  // The attacker's next hit would do nothing.
  bool IsMissAttack(Ref<BattleUnit> attacker) const;

  // ---- Buffs ----

  // Carries it from now on; none is ignored.
  void AddBuff(Ref<BattleUnitBuffBase> buff);

  // Those given before the fight do not count.
  bool ContainBuff(BuffType buffType, bool isUp) const;

  std::vector<BattleUnitBuffData> CloneBuffList() const;

  // ---- Look ----

  void ShowHideUnitGo(bool active);

  // An enemy flashes red.
  void OnReceiveDamage();

  void SetDeadMaterial();
  void SetDeadMaterialColor(Colour colour);
  void RevertToOriginalMaterial();

  // ---- Motions: see BattleUnitAnimation ----

  void PlayAnim(AnimType animType, float normalizeTime = 0);
  void StopAnim();
  void ChangeAnimatorSpeed(float speed);
  bool IsCurrentAnimFinPlay() const;
  bool ContainAnim(AnimType animType) const;
  AnimType GetAnimType(AnimType animType) const;
  AnimType GetPlayingAnimType() const;
  float GetAnimLength(AnimType animType) const;
  float GetCurrentAnimTime() const;
  float GetAnimNextHitTime(BattleAnimKeyData* key = nullptr) const;
  const BattleAnimKeyData& GetCurrentTimeAnimKeyData() const;
  int GetTotalKeyNum(float startTime, AnimType animType, const std::vector<BattleAnimKeyType>& kinds,
                     BattleUnitAnimation::KeyFilter filter = nullptr) const;
  void RegisterAnimKeyEventCallback(BattleUnitAnimation::KeyListener listener);
  void UnRegisterAnimKeyEventCallback(const BattleUnitAnimation::KeyListener& listener);

 private:
  static constexpr float BE_ATTAKCED_MATERIAL_TIME = .15f;

  void createMaterials();
  void showMaterial(Shared<Material> material);
  void updateFlash();
  void updateBuffs();
  void clearBuffs();

  int currentHP = 0, currentSkillValue = 0;
  std::map<std::uint32_t, std::deque<DamageInfo>> prepareToDamageInfo;  // by the attacker's Id; no queue is empty
  std::vector<Ref<BattleUnitBuffBase>> buffList;
  Ref<BattleUnitAnimation> battleUnitAnim;
  Ref<Figure> figure;
  Shared<Material> unitBeAttackedMaterial, unitDeadMaterial;
  bool isBeAttacked = false;  // the flash is showing
  float beAttackedMaterialElapsedTime = 0;
};
