#pragma once
#include "net/api_manager.h"
#include "net/records/park.h"
#include "park/room/deco_decoration_manager.h"
#include "park/room/editor/decoration_panel.h"
#include "park/stage/spine_manager.h"
#include "tools/finger.h"
#include "tools/player.h"

// A player's hands in the room's editor, for tests, walks and measurements. Pieces are named by their decoration.
class Decorator {
 public:
  struct Cell {
    int row = 0, column = 0;
    bool floor = true;

    int Index() const {
      return (row * Common::SpineManager::GetGridCreater(floor)->grid_x + column) * GridCreater::kEntriesPerCell;
    }

    // Of its middle, on the screen.
    Vec2 Point() const {
      const Vec3 middle = floor ? Vec3{.1f, 0, .2f} : Vec3{.36f, 0, .36f};
      return OnScreen(Common::SpineManager::GetGridInfo(Index(), floor).posi + middle);
    }
  };

  explicit Decorator(Player& player) : player_(player) {}

  static Vec2 OnScreen(Vec3 world) { return Vec2(Common::SpineManager::instance()->Camera->ToScreen(world)); }

  // The newest such piece in the room, or none.
  static Ref<Deco::Decoration> Piece(std::int64_t decoration) {
    Ref<Deco::Decoration> found;
    for (auto& piece : *Deco::Decoration::decorationList)
      if (piece->decorationData->decotation->id == decoration) found = piece;
    return found;
  }

  // A point on its picture.
  static Vec2 PointOf(std::int64_t decoration) { return OnScreen(Piece(decoration)->Child("UnderLine")->Position()); }

  void OpenEditor() { TapAndWait("EditBtn"); }

  void LeaveEditor() { TapAndWait("EditBackBtn"); }

  // The stock room as a shop, to which no button leads.
  void OpenShop() {
    constexpr int neitherStockNorMenu = 2;
    Find<DecorationPanel>()->OnClickStockRoomBtn(neitherStockNorMenu);
    player_.WaitFor("the shop", {anyone, [this] { return player_.CanTap("Main1"); }});
    player_.Wait(1);
  }

  void Choose(std::int64_t decoration) {
    finger::Tap(PointOf(decoration));
    player_.Wait(.6);
  }

  // Chooses it, until it waits for its new place.
  void PickUp(std::int64_t decoration) {
    Choose(decoration);
    TapAndWait("MoveDecoBtn");
  }

  // Through the stock room and the tabs that are named, until it waits for its place.
  void TakeOut(std::int64_t decoration, const std::vector<std::string>& tabs = {}) {
    TapAndWait("StockRoomBtn");
    for (const std::string& tab : tabs) TapAndWait(tab);
    TapAndWait("Deco" + std::to_string(decoration) + "/InstallationBtn");
  }

  // With a tap on the cell.
  void PutOn(Cell cell) {
    finger::Tap(cell.Point());
    TapAndWait("PutBtn");
  }

  // Until what it has begun is over.
  void TapAndWait(const std::string& button) {
    player_.Tap(button);
    WaitForRest();
  }

  void WaitForRest() {
    player_.Wait(.3);
    player_.WaitFor("the server", [] { return !APIManager::IsRequesting(); });
    player_.Wait(.9);
  }

 private:
  Player& player_;
};
