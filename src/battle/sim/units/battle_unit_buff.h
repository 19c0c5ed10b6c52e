#pragma once
#include <deque>
#include <map>
#include "app/singleton.h"
class BattleUnit;
enum class BuffType : int;

// The numbers of a buff: all that a saved battle keeps of it.
struct BattleUnitBuffData {
  FIELDS(type, elapsedTime, totalTime, amount, interval, isPreparationBuff, previousTime)
  std::int32_t type = 0;           // BuffType
  float elapsedTime = 0;           // seconds of fighting since it was given
  float totalTime = 0;             // below 0: it never ends
  std::int32_t amount = 0;         // per cent of the base value; below 0 it lowers
  std::int32_t interval = 0;       // seconds between two healings
  bool isPreparationBuff = false;  // given before the fight: shows no icon
  float previousTime = 0;          // elapsedTime at the last healing
};

// A value of a fighter that is raised or lowered for some seconds. It acts when it is initialised, and takes that
// back when its time has run out.
class BattleUnitBuffBase : public Entity {
 public:
  // Starts its life anew and acts on the target. use: who gave it.
  void Initialize(Ref<BattleUnit> use, Ref<BattleUnit> target, int amount, float totalTime, int interval);

  // Goes on with a saved life, on a fighter that does not feel it yet.
  void Initialize(Ref<BattleUnit> target, const BattleUnitBuffData& saved);

  // Once a frame; its time passes only during the fight.
  void Update();

  virtual BuffType GetBuffType() const = 0;
  bool IsFinish() const;

  bool IsUp() const { return data.amount > 0; }

  bool IsPreparationBuff() const { return data.isPreparationBuff; }

  void SetPreparationBuffFlag(bool flag) { data.isPreparationBuff = flag; }

  const BattleUnitBuffData& Data() const { return data; }

 protected:
  // Changes the target's value: direction 1 as it begins, -1 as it ends.
  virtual void apply(int direction) = 0;

  virtual void doUpdate();

  Ref<BattleUnit> target, use;
  BattleUnitBuffData data;
};

// Makes buffs, and uses those again that have run out.
class BattleUnitBuffFactory : public Singleton<BattleUnitBuffFactory> {
 public:
  // It acts at once; the caller adds it to the target. None for a type that is no buff.
  static Ref<BattleUnitBuffBase> GetOrCreateBattleUintBuffBase(BuffType buffType, Ref<BattleUnit> use,
                                                               Ref<BattleUnit> target, int amount, float totalTime,
                                                               int interval, bool isPreparation);

  // The same for one that was saved.
  static Ref<BattleUnitBuffBase> Restore(const BattleUnitBuffData& saved, Ref<BattleUnit> target);

  // Takes one back that nobody carries any more.
  static void EnqueueBattleUnitBuffBase(BuffType buffType, Ref<BattleUnitBuffBase> buff);

  // Ends those that it keeps.
  static void Clear();

 private:
  Ref<BattleUnitBuffBase> take(BuffType buffType);

  std::map<BuffType, std::deque<Ref<BattleUnitBuffBase>>> buffDict;
};
