// The room with its five heroes and all furniture, and its editor.
#include "bench.h"
#include "tools/decorator.h"

namespace {
// All that the player has; floor pieces in three rows, wall pieces side by side.
void Furnish(Meter& meter) {
  int onFloor = 0, wallColumn = 2;
  for (auto& record : Deco::DecorationManager::instance()->decoDataList) {
    if (!record->IsHad() || record->isThema()) continue;
    Decorator::Cell cell{1, wallColumn, false};
    if (record->CanPlaceFloor()) {
      cell = {10 - onFloor / 7 * 3, onFloor % 7 * 3};
      cell.column = std::min(cell.column, 17);
      ++onFloor;
    } else {
      wallColumn += record->decotation->width;
    }
    meter.Post("decoration/update", {{"id", std::to_string(record->userDecoration->id)},
                                     {"status", "2"},
                                     {"x_coordinate", std::to_string(cell.Index())}});
  }
  meter.Restart();
  meter.EnterRoom();
}

void TimeRoom(Meter& meter) {
  Furnish(meter);
  meter.Tap("Group/Menu");
  meter.WaitForScene("MenuTopScene");
  meter.Enter("Group/Home", "MyRoomScene");
  meter.Frames(30);
}

void TimeEditor(Meter& meter) {
  Furnish(meter);
  Decorator hands(meter);
  hands.OpenEditor();
  hands.PickUp(12002);
  meter.Frames(5);
}

const TimedScene room("room", Begin::Advanced, TimeRoom);
const TimedScene editor("editor", Begin::Advanced, TimeEditor);
}  // namespace
