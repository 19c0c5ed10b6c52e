#pragma once
// A prototype: drag over three equal numbers, and new ones take their place.
#include <array>

#include "app/engine.h"

namespace PZ {
// One tile of the board.
class PZIcon : public Component {
 public:
  MEMBER_ENUM(STATUS, NONE, SELECTED)
  FIELDS()
  int no = 1;                    // 1 or 2
  int x = 0;                     // column
  int y = 0;                     // row
  STATUS status = STATUS::NONE;  // SELECTED while a press that began on it lasts

  // Draws its number.
  void SetNo();

  void Remove();

 protected:
  void OnCreate() override;

 private:
  void OnDown(const PointerEvent& event);
  void OnUp(const PointerEvent& event);
};

// The board; there is one.
struct PZ {
  static constexpr int kRows = 4, kColumns = 5;
  static inline Lasting<std::array<std::array<Ref<PZIcon>, kColumns>, kRows>> rows;
  static inline Ref<PZIcon> startIcon, endIcon;  // where the press began, and where the finger is

  // Builds a new board below the picture.
  static void Init(Ref<Image> field);

  static void createNewIcon(int x, int y);

  // Tints what lies between the two tiles.
  static void OnDrag();

  // Replaces the lines of three equal numbers in the selection.
  static void OnPointerUp();
};

// Builds the board when it starts.
class PZSystem : public Component {
 public:
  FIELDS(field)
  Ref<Image> field;

 protected:
  void OnStart() override { PZ::Init(field); }
};
}  // namespace PZ
