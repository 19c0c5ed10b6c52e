#pragma once
#include "app/engine.h"
class LoopScroll;

namespace FerrisWheel {
// What one gondola shows.
struct FerrisWheelCellDto {
  std::string Message;  // "Cell 3"
  std::int32_t UnitID = 0;
  Shared<Picture> UnitTex, GondoraTex;  // none when it could not be loaded
};

// A gondola with its hero. Its way over the wheel is the clip of its state "scroll".
class FerrisWheelScrollViewCell : public Component {
 public:
  FIELDS(animator, message, unit, gondora)
  void UpdateContent(const FerrisWheelCellDto& cell);

  // 0 out of sight at the left, .5 at the top, 1 out of sight at the right.
  void UpdatePosition(float position);

  std::int32_t unitID = 0;

 protected:
  void OnCreate() override;

 private:
  Ref<Animator> animator;
  Ref<Text> message;
  Ref<Image> unit, gondora;
};

// The wheel as an endless list: a finger turns it, and it comes to rest with one gondola at the top.
class FerrisWheelScrollView : public Component {
 public:
  FIELDS(scrollPositionController, ferrisWheelMainAnime, scrollToDuration, cellBase, cellContainer)
  void UpdateData(std::vector<FerrisWheelCellDto> cells);

  // To that gondola at once, and silently.
  void DefaultSelection(int index);

  // Turns to it.
  void UpdateSelection(int index);

  // Runs whenever another gondola comes to the top.
  void SetChangeIndexCallback(Callback<void(int index)> action);

  void OnChangeIndex(int index);
  bool IsMove() const;
  int GetIndex() const;

  // In gondolas; it counts on beyond both ends of the list.
  float GetCurrentPosition() const;

  // Turns rim and spokes to where the gondolas are.
  void SetFerrisWheelPosSet();

 protected:
  void OnCreate() override;
  void OnUpdate() override;

 private:
  void UpdateCells();

  Ref<LoopScroll> scrollPositionController;
  Ref<Animator> ferrisWheelMainAnime;
  float scrollToDuration = .4f;
  Ref<Object> cellBase, cellContainer;  // what is copied, and where to

  Callback<void(int)> onChangeIndexCallback;
  std::vector<FerrisWheelCellDto> cellData_;
  std::vector<Ref<FerrisWheelScrollViewCell>> cells_;  // from left to right
};
}  // namespace FerrisWheel
