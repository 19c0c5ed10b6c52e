#include "park/stage/grid_creater.h"

#include <cmath>

REGISTER(GridCreater, Component)

Vec3 Common::GridInfo::GetDecorationPos(int rows, Vec3 cell) { return cell + Vec3{-.2f, 0, .15f} * float(rows - 1); }

// The picture runs a little past the outer edges, so that the outer lines are as thick as the inner ones.
static float Bled(int line, int last) {
  constexpr float bleed = .04f;
  return line == 0 ? -bleed : line == last ? float(last) + bleed : float(line);
}

void GridCreater::Create() {
  constexpr float radians = .017453292f;
  const float lean = angle <= 90 ? 1 / std::tan(angle * radians) : -1 / std::tan((180 - angle) * radians);
  Shared<Mesh> mesh = new Mesh;
  for (int row = 0; row <= grid_y; ++row) {
    const float depth = height * float(row);
    for (int column = 0; column <= grid_x; ++column) {
      const float x = depth * lean + width * float(column);
      mesh->points.push_back(axis == AXIS::Z ? Vec3{x, 0, depth} : Vec3{x, depth, 0});
      mesh->uv.push_back({Bled(column, grid_x), Bled(row, grid_y)});
    }
  }
  for (int row = 0; row < grid_y; ++row)
    for (int column = 0; column < grid_x; ++column) {
      const int front = row * (grid_x + 1) + column, back = front + grid_x + 1;
      for (int corner : {front, back, front + 1, back + 1, front + 1, back})
        mesh->triangles.push_back(std::uint16_t(corner));
    }
  GetObject().GetOrAdd<MeshRenderer>()->mesh = mesh;
  if (auto collider = Get<FloorMesh>()) collider->mesh = mesh;
}

bool GridCreater::Holds(int triangleIndex, int columns, int rows) const {
  if (triangleIndex < 0 || grid_x <= 0) return false;
  const int cell = triangleIndex / kEntriesPerCell;
  return cell % grid_x + columns <= grid_x && cell / grid_x + rows <= grid_y;
}
