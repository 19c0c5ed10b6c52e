#pragma once
#include "tools/editors/units/battle_unit_anim_editor.h"
#include "tools/editors/units/motion_preview.h"

namespace EffectEditorUtility {
// The line in which a unit stands on the editor's stage: 1 is the front, 3 the back.
int GetConvoy(BattleUnitPathType type, std::uint32_t heroID);
}  // namespace EffectEditorUtility

// A unit on the stage.
struct EffectEditorEffectGo {
  Ref<Object> Go;
  std::string HeroID;
  BattleUnitPathType Type = BattleUnitPathType::HERO;

  int Convoy() const;

  // Whether x stands before y: lower on the screen, or as low and in a line further to the front.
  static bool Compare(const EffectEditorEffectGo& x, const EffectEditorEffectGo& y);
};

// The stage of the editor of effects: two small sides in battle formation, on which the keys of one unit's motion, the
// user's, are played out. A side is a bool: true for the heroes'.
class EffectEditor : public Component {
 public:
  using EditTarget = BattleUnitAnimEditor::EditTarget;
  using AnimType = BattleAnimType;
  FIELDS(BgCamrea, Data)
  EffectEditorEffectGo UseEffectGo;
  std::vector<EffectEditorEffectGo> SelfEffectGoList, EnemyEffectGoList;  // the user is the first of its side

  bool IsReady() const { return Data->isReady; }

  // Makes that unit the user. False: it cannot be loaded, or another one has been asked for meanwhile.
  TaskOf<bool> ChangeUseEffectGo(std::string heroID, EditTarget editTarget, BattleUnitPathType type,
                                 Callback<void(bool selfSide)> onCharacterCleared);

  // Fills a side with that hero until it holds so many: five more at most, and never none.
  void ChangeMember(bool selfOrEnemy, std::string heroID, int num);

  // These do nothing without a user. t is a fraction of the motion's length.
  void ChangeAnimType(AnimType animType) { PlayAnim(animType, 0); }

  void PlayAnim(AnimType animType, float t);

  // Holds that pose; the keys on the way there fire once.
  void PlayAnimAtTime(AnimType animType, float t);

  void StopAnim();

  float GetAnimLength(AnimType animType) const;
  float GetCurrentAnimTime() const;

  // None without a user.
  Ref<Animator> useEffectUnitAnimator() const;

 protected:
  void OnCreate() override;

 private:
  using Key = BattleAnimKeyData::AnimKeyValueData;

  Task AfterJob(bool selfOrEnemy, std::string heroID, int num);
  void removeUser();
  void updatePositions();

  void onAnimKeyOccured(const Key& key);
  Task spawnEffect(std::string name, BattleAnimKeyData::Around around, float flySpeed);
  Task shoot(BattleAnimKeyData::StartToAttack shot);
  void hitOtherSide();
  Task moveTarget(Vec3 move);
  Task playCharacterCamera(Ref<Object> go, std::string animName);

  std::vector<EffectEditorEffectGo>& side(bool selfOrEnemy) {
    return selfOrEnemy ? SelfEffectGoList : EnemyEffectGoList;
  }

  bool userSide() const { return UseEffectGo.Type == BattleUnitPathType::HERO; }

  Ref<Object> BgCamrea, unitGoParent;
  Ref<BattleUnitAnimEditor> Data;  // fetches the keys
  Ref<MotionPreview> useEffectUnitAnim;
  int userLoads_ = 0;
  int moveLegs_ = 0;  // of the target's move that have ended
};
