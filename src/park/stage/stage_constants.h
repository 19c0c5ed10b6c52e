#pragma once

// Measures of the stage, in its units.

namespace Common {
// The box of a character, as "Prefabs/Unit/MoveUnitBase" has it.
namespace ColliderConst {
inline constexpr float CenterX = 0, CenterY = 1.3f, CenterZ = .7f, SizeX = 1.5f, SizeY = 1.5f, SizeZ = 2.5f;
}

// Where a CommonAreaUnit looks for its goals.
namespace ConstantMoveLimit {
inline constexpr float Up = 0, Down = 4, Right = 10, Left = 0;
}

namespace ConstantCommonAreaMoveLimit = ConstantMoveLimit;

namespace ConstantMyRoomMoveLimit {
inline constexpr float Up = -.3f, Right = 6, Left = -9.5f, Down = -3.3f;
}

// The upright box of a character while it is held, and while it is not.
namespace Collider2DInHold {
inline constexpr float OffsetX = 0, OffsetY = 4, SizeX = 8, SizeY = 5;
}

namespace Collider2DNoHold {
inline constexpr float OffsetX = -.05f, OffsetY = 1.25f, SizeX = 1.5f, SizeY = 2.75f;
}
}  // namespace Common
