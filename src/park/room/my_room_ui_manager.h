#pragma once
#include "app/singleton.h"
#include "ui/usually_canvas_animation.h"

// The groups of the editor's canvas on their way out. Each call runs its callback 0.1 s later; a second one waits for
// the first.
class EditCanvasAnimation : public UsuallyCanvasAnimation {
 public:
  FIELDS(_titleAnimator, _editTopAnimator, _installationPurchaseAnimator, _installationAnimator, _decoSelectAnimator)

  // The whole editor.
  void StartOutAnimation(Callback<void()> done);

  void StartEditTopOutAnimation(Callback<void()> done);
  void StartInstallationPurchaseOutAnimation(Callback<void()> done);
  void StartInstallationOutAnimation(Callback<void()> done);
  void StartDecoSelectOutAnimation(Callback<void()> done);

 private:
  void Leave(Ref<Animator> group, Callback<void()> done);

  Ref<Animator> _titleAnimator, _editTopAnimator, _installationPurchaseAnimator, _installationAnimator,
      _decoSelectAnimator;
};

// One address for the ways out of both canvases of the room.
class MyRoomUIOutAnimationController : public Component {
 public:
  FIELDS(_usuallyCanvasAnimation, _editCanvasAnimation)
  void StartUsuallyCanvasOutAnimation(Callback<void()> done);
  void StartEditCanvasOutAnimation(Callback<void()> done);
  void StartEditCanvasEditTopOutAnimation(Callback<void()> done);
  void StartEditCanvasInstallationPurchaseOutAnimation(Callback<void()> done);
  void StartEditCanvasInstallationOutAnimation(Callback<void()> done);
  void StartEditCanvasDecoSelectOutAnimation(Callback<void()> done);

 private:
  Ref<UsuallyCanvasAnimation> _usuallyCanvasAnimation;
  Ref<EditCanvasAnimation> _editCanvasAnimation;
};

// The parts of the editor's canvas, for whoever switches them.
class MyRoomUIManager : public SingletonMonoBehavior<MyRoomUIManager> {
 public:
  FIELDS(EditCanvas_Right, EditTop, Installation, InstallationPutBtn, InstallationCancelBtn, InstallationPurchase,
         DecoSelect, AddStockBtn, MoveDecoBtn, EditPanel, MyRoomUIOutAnimationController)
  Ref<Object> EditCanvas_Right;                                         // holds the four groups
  Ref<Object> EditTop;                                                  // no piece is chosen
  Ref<Object> Installation, InstallationPutBtn, InstallationCancelBtn;  // one is being placed
  Ref<Object> InstallationPurchase;                                     // one that must still be bought
  Ref<Object> DecoSelect, AddStockBtn, MoveDecoBtn;                     // one is chosen
  Ref<Object> EditPanel;
  Ref<::MyRoomUIOutAnimationController> MyRoomUIOutAnimationController;

  // The button that puts a piece down is grey while the piece may not stand there.
  static void SetInteractablePutButtun(bool interactable);
};
