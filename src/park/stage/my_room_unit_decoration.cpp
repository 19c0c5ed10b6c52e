// A character: how it sits down, waters a plant or lights a lamp.
#include <fmt/format.h>
#include <algorithm>

#include "net/records/park.h"
#include "net/records/player.h"
#include "park/room/deco_decoration_manager.h"
#include "park/stage/my_room_unit.h"
#include "park/stage/spine_manager.h"

using Action = Common::ActionState;
using Common::SpineManager;
namespace Motions = Common::ConstantAnimation;

namespace {
constexpr float kNearEnough = 1;  // to a point of a piece
constexpr float kExactStop = .01f;

// One of the placed pieces that have a motion; none when there is none.
Ref<Deco::Decoration> DrawPiece() {
  std::vector<Ref<Deco::Decoration>> usable;
  if (Ref<Deco::DecorationManager> room = Deco::DecorationManager::instance())
    for (auto& [id, piece] : room->currentDecoList)
      if (piece && !piece->decorationData->decotation->motion_type.empty()) usable.push_back(piece);
  return usable.empty() ? Ref<Deco::Decoration>() : usable[std::size_t(Random::LookInt(0, int(usable.size())))];
}

void SwitchObstacle(Ref<Deco::Decoration> piece, bool on) {
  if (auto obstacle = piece->GetObject().GetBelow<Obstacle>(WithHidden)) obstacle->SetEnabled(on);
}

// The master rows count in hundredths of a unit.
Vec3 Offset(int x, int y) { return Vec3{float(x), 0, float(y)} * .01f; }
}  // namespace

Task MyRoomUnit::Decomotion() {
  Log::Debug("Decomotion()");
  Ref<Deco::Decoration> piece = DrawPiece();
  if (!piece || std::ranges::count(*currentUserDecoIds, piece->decorationData->userDecoration->id)) {
    NextAction();
    co_return;
  }
  const DB::Decoration& master = *piece->decorationData->decotation;
  const Vec3 approach = piece->GetObject().Position() + Offset(master.move_offset_x, master.move_offset_y);
  const Vec3 seat = piece->GetObject().Position() + Offset(master.anim_offset_x, master.anim_offset_y);
  Log::Debug(fmt::format("deco = {}, decotation.motion_type = {}", master.id, master.motion_type));
  Log::Debug(fmt::format("decoMoveOffset = ({:.2f}, {:.2f}), decoAnimOffset = ({:.2f}, {:.2f})",
                         master.move_offset_x * .01, master.move_offset_y * .01, master.anim_offset_x * .01,
                         master.anim_offset_y * .01));

  agent->SetEnabled(true);
  agent->priority = kPriorityToPiece + int(Deco::DecorationManager::instance()->currentDecoList.size());
  currentDeco = piece;
  currentUserDecoId = piece->decorationData->userDecoration->id;
  currentUserDecoIds->push_back(*currentUserDecoId);
  SwitchObstacle(piece, true);

  // Whatever ends this task, a tap or a call to talk too, the piece is free again.
  Finally release([this, usualStop = agent->stoppingDistance] {
    if (agent) agent->stoppingDistance = usualStop;
    ReleaseDecoration();
  });
  co_await NextFrame();

  // Up to the piece, and then, with its obstacle out of the way, onto it.
  for (const bool stepsOn : {false, true}) {
    const Vec3 goal = stepsOn ? seat : approach;
    if (stepsOn && piece) {
      SwitchObstacle(piece, false);
      agent->stoppingDistance = kExactStop;
    }
    Path way;
    const bool hasWay = FindWayTo(goal, way);
    if (hasWay) {
      Log::Debug(
          fmt::format("Deco {} {} : path.status = complete", std::string(19, stepsOn ? '<' : '>'), GetObject().name));
      co_await ItrCoroutine(_Walk(std::move(way)), "_Walk");
    }
    if (!hasWay || !piece || Distance(Place(), goal) > kNearEnough) {
      DecoUnreachableAndCancel();
      co_return;
    }
  }

  if (!animator->HasState(master.motion_type)) {
    Log::Debug("デコレーションに対応したアニメーションが存在しない");
    reservedNextState = Action::Wait;
    NextAction();
    co_return;
  }
  agent->priority = kPriorityOnPiece;
  Face(Common::Direction::Left);
  SetDecoAnimationData(piece);
  co_await UntilPlayed(master.motion_type);

  ResetDecoAnimationData();
  agent->priority = kPriorityUsual;
  Begin(Action::Walk);
}

// To a point of the piece that it has chosen.
bool MyRoomUnit::FindWayTo(Vec3 goal, Path& way) const {
  return currentDeco && !currentDeco->isDecoAnimationPlaying && FindPath(goal, way) == PathStatus::complete;
}

void MyRoomUnit::DecoUnreachableAndCancel() {
  Log::Debug("到達不可能");
  ResetUnitState();
  NextAction();
}

void MyRoomUnit::ResetUnitState() {
  agent->SetEnabled(true);
  Stop();
  ReleaseDecoration();
}

void MyRoomUnit::ReleaseDecoration() {
  if (Ref<Deco::Decoration> piece = std::exchange(currentDeco, {})) SwitchObstacle(piece, true);
  if (const auto id = std::exchange(currentUserDecoId, std::nullopt)) std::erase(*currentUserDecoIds, *id);
}

void MyRoomUnit::SetDecoAnimationData(Ref<Deco::Decoration> piece) {
  // On a chair or behind a table its shadow would lie on the piece.
  const std::string& motion = piece->decorationData->decotation->motion_type;
  if ((motion == Motions::Chair && !piece->isDecoAnimationPlaying) || motion == Motions::Pastry)
    SpineManager::HideSpineShadowColor(spineGameObject);
  piece->isDecoAnimationPlaying = true;
  forceSortingOrderDeco = piece;
}

void MyRoomUnit::ResetDecoAnimationData() {
  Ref<Deco::Decoration> piece = std::exchange(forceSortingOrderDeco, {});
  if (!piece || !piece->isDecoAnimationPlaying) return;
  piece->isDecoAnimationPlaying = false;
  if (spineGameObject) SpineManager::ShowSpineShadowColor(spineGameObject);
}
