#pragma once
#include "app/engine.h"
class MyRoomUnit;

namespace Common {
// A cell that was picked.
struct GridInfo {
  Vec3 posi;  // its front left corner
  bool onGrid = false;
  Ref<MyRoomUnit> onUnit;  // another character there
  bool onOther = false;    // blocked
  int triangleIndex = 0;   // 6 × the cell's number: how decorations remember their place

  // Where a floor piece of that depth is drawn.
  static Vec3 GetDecorationPos(int rows, Vec3 cell);
};

// The cells for which the pictures of pieces are drawn.
namespace GridData {
inline constexpr float sAngle = 142, angle = 90;  // on the floor, on the wall
inline constexpr float width = .68f;              // also the height of a row on the wall
inline constexpr float height = .285f;
}  // namespace GridData
}  // namespace Common

// A mesh of cells, for the floor, the wall or below a piece. Cells are numbered row by row; cell c owns the triangle
// entries 6c to 6c + 5, and the first of them is its front left corner.
class GridCreater : public Component {
 public:
  // Y: in the x-y plane; Z: flat on the stage.
  MEMBER_ENUM(AXIS, Y, Z)
  FIELDS(angle, width, height, grid_x, grid_y, axis)
  static constexpr int kEntriesPerCell = 6;
  float angle = 90;  // of the columns against the rows, in degrees
  float width = 1, height = 1;
  int grid_x = 10, grid_y = 10;  // columns, rows
  AXIS axis = AXIS::Z;

  // Builds the mesh and hands it to the object's MeshRenderer, and to its FloorMesh if it has one.
  void Create();

  // Whether a block of cells that begins at this triangle index lies wholly on the grid.
  bool Holds(int triangleIndex, int columns = 1, int rows = 1) const;
};
