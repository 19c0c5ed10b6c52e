#pragma once
#include "park/stage/my_room_unit.h"

namespace Common {
class RequestPopUp;
class RequestResultPopUp;
class SpineManager;

ENUM(AnimationState, Wait, Walk, Talk, Wave, Unique, Decomotion, SearchMiniAdvPartner, SearchMiniTalkPartner, MiniAdv,
     MiniTalk, GoMiniTalkPartner, GoMiniAdvPartner, Hold, HoldUp, Land, Amazed, Joy, UpSet, Nod, Hit, Work,
     MiniStartAdv)

// A simpler character than MyRoomUnit, which no stage makes by itself. It lies on a figure whose parent lies flat on
// the stage, so that its local x and y are the stage's x and z.
class CommonAreaUnit : public Component {
 public:
  FIELDS()
  Common::AnimationState AnimationState = Common::AnimationState::Wait;
  CommonAreaUnitInfo UnitInfo;
  Ref<CommonAreaUnit> partnerUnit;
  std::vector<MiniAdvInfo> miniAdvInfos;  // what it says with its partner

  // Sets it up and lets it begin.
  void SetUnitInfo(CommonAreaUnitInfo, Ref<SpineManager>, Ref<RequestPopUp> = {}, Ref<RequestResultPopUp> = {});

  void DecideNextAnimation();

  // Nothing for a state without a motion.
  void PlayAnimationState(Common::AnimationState);

  // Its motion has been played once.
  bool FinishAnimatinon() const;

  // A hero waves.
  void OnClick(const CommonAreaUnitInfo&);

  // Follows the finger over the room's map; call it every frame.
  void Hold();

  // The drop. On a cell that is taken it goes back to where it was picked up.
  void HoldUp();

  void SetOrderInLayer(int order);
  bool IsGoal() const;
  static Vec3 GetRandomGoalPoint();

 protected:
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  void Begin(Common::AnimationState);
  bool IsStoppedByPress() const;
  void Face();
  bool Move();
  void GoToPartner();
  void EndTalk();
  Task ServeAnimations();
  Task TextLines();
  Task ShowText(MiniAdvInfo);

  Ref<Animator> animator;
  Ref<Renderer> meshRenderer;
  Ref<SpineManager> spineManager;
  Ref<RequestPopUp> requestPopUp;
  Ref<RequestResultPopUp> requestResultPopUp;
  Ref<Walker> agent;  // never walks: it only lends its size to the search
  std::string currentAnimName;
  Path corners;
  std::size_t conersCounter = 0;
  Vec3 prevPos, holdUpPrevPos;
  Ref<Object> floor;  // marks the cell below it while it is held
};
}  // namespace Common
