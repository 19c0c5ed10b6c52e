// The room's furniture: its editor, the stock room, buying, and every piece of the world in its place.
#include "net/own_rows.h"
#include "net/records/cards.h"
#include "park/room/editor/decoration_popups.h"
#include "park/room/map/ware_house_ui.h"
#include "park/stage/my_room_unit.h"
#include "tools/decorator.h"
#include "ui/pop_up_manager.h"
#include "walk.h"

namespace {
using Common::SpineManager;
using Cell = Decorator::Cell;
// Furnishes the player's room in two ways. The chapters around Decorator work as a player would,
// with presses and taps on pieces and cells in the editor. Furnish instead sends the places to the
// server and restarts, which lets ShowAll picture many pieces without dragging each one. Play runs
// Edit, Buy and OtherWindows on one and the same room, so each finds what the one before it left.
// The ids here name the pieces that the editor steps touch.
constexpr int kTable = 11001, kChair = 12001, kLantern = 14001, kPoster = 24001;

void Edit(Walk& walk) {
  Decorator hands(walk);
  walk.Save("Home");
  hands.OpenEditor();
  walk.Save("Top");
  hands.Choose(kTable);
  walk.Save("Chosen");
  walk.Look("Group/InfoBtn", "Info");
  walk.Look("AddStockBtn", "StockQuestion");

  // The button acts on the chosen piece, so the table has to be chosen before this.
  hands.TapAndWait("MoveDecoBtn");
  // One press lasts through both positions. The table is first held over the chair's place, which
  // is taken, and saved as Blocked; then it moves on to the free cell 7, 7 and is released there.
  finger::Press(Decorator::PointOf(kTable));
  finger::Move(Decorator::PointOf(kChair));
  finger::Frame(10);
  walk.Save("Blocked");
  finger::Move(Cell{7, 7}.Point());
  finger::Release(Cell{7, 7}.Point());
  walk.Wait(.4);
  walk.Save("Free");
  // Tapped with the bare finger, not with TapAndWait, so that the strip catches the movement.
  // WaitForRest then holds the next step back until it is over.
  finger::Tap(walk.See("PutBtn"));
  walk.Strip("Put", 6, .08);
  hands.WaitForRest();

  hands.PickUp(kPoster);
  // The false marks a cell on the wall. The wall pieces in ShowAll are given the same mark, while
  // floor cells leave it out.
  finger::Tap(Cell{1, 2, false}.Point());
  walk.Wait(.4);
  walk.Save("Wall");
  hands.TapAndWait("PutBtn");

  hands.TapAndWait("StockRoomBtn");
  walk.Save("StockRoom");
  walk.Look("Deco21003/InfoBtn", "StockInfo");
  hands.TapAndWait("Main2");
  walk.Save("Interior");
  // One has to go back to the tabs before another of them can be chosen.
  hands.TapAndWait("Tab/BackBtn");
  hands.TapAndWait("Main9");
  walk.Save("Empty");
  hands.TapAndWait("Tab/BackBtn");
  finger::Tap(walk.See("Deco21003/InstallationBtn"));
  walk.Strip("SetOut", 9, .08);
  hands.WaitForRest();
  hands.PutOn({9, 14});

  hands.OpenShop();
  walk.Save("Shop");
  // The purchase is refused for the park's rank in this chapter. BuyInEditor taps the same button
  // after it has raised the rank.
  hands.TapAndWait("Deco11002/BuyBtn");
  walk.Save("RankTooLow");
  hands.TapAndWait("StockRoom/CloseBtn");
  hands.Choose(kChair);
  // The first tap brings up the question that was looked at earlier for the table; OkBtn now
  // agrees to it, and the chair goes to the stock.
  hands.TapAndWait("AddStockBtn");
  finger::Tap(walk.See("OkBtn"));
  walk.Strip("PutAway", 6, .1);
  hands.WaitForRest();
  walk.Look("AllStockBtn", "AllStockQuestion");
  hands.TapAndWait("MyHeroBtn");
  walk.Back();
  hands.WaitForRest();
  walk.Save("HeroesStayAway");
}

// From the editor to the menu's shop, and back with a second lantern.
void Buy(Walk& walk) {
  Decorator hands(walk);
  // Edit ends without leaving the editor, and this button is reached from there. The way back ends
  // in the plain room, so the editor must be opened again below.
  walk.Tap("DecoShopBtn");
  walk.Arrive("MenuTopScene");
  hands.TapAndWait("Product3005/BuyBtn");
  walk.Look("ShopBuyItem(Clone)/BuyBtn", "Bought");
  walk.Wait(.6);
  walk.Back();
  walk.Arrive("MyRoomScene");
  hands.OpenEditor();
  hands.TakeOut(kLantern);
  hands.PutOn({8, 16});
  hands.LeaveEditor();
  walk.Save("WithTheLantern");
}

// The windows that the room's own buttons do not open.
void OtherWindows(Walk& walk) {
  DB::UserCard card;
  // The loop does not stop at a match, so the last bloom with a decoration wins: with decorations
  // 0, 5, 0, 7 the card of the fourth row is taken. The card is a local row made up for the
  // window.
  for (const DB::CardEvolution& bloom : TableManager<DB::CardEvolution>::GetData())
    if (bloom.decoration_id != 0) card.card_id = bloom.card_id;
  PopUpManager::OpenPopUp<PopUpDecorationOpen>(PopUpManager::PopUpType::DecorationOpen)->Set(card);
  walk.Wait(1);
  walk.Save("Bloomed");
  walk.Back();
  walk.Wait(.5);

  // The prefab is copied straight onto the overlay, without PopUpManager. Nothing here closes it,
  // so this has to stay the last step of the chapter.
  Copy(Templates::Get("Prefabs/MyRoom/WareHouse"), FindObject("Overlay"));
  walk.Wait(1.5);
  walk.Save("WareHouse");
}

void Play(Walk& walk) {
  Edit(walk);
  Buy(walk);
  OtherWindows(walk);
}

void BuyInEditor(Walk& walk) {
  walk.Ask("debug/area_exp", {{"exp", "100"}});  // for the park's rank
  Decorator hands(walk);
  // The experience is asked for before the shop is opened, so that the rank counts by the time
  // Deco11002 is tapped.
  hands.OpenEditor();
  hands.OpenShop();
  hands.TapAndWait("Deco11002/BuyBtn");
  walk.Save("Buy");
  walk.Open("BuyItem(Clone)/BuyBtn", "Bought");
}

void PutAllAway(Walk& walk) {
  Decorator hands(walk);
  hands.OpenEditor();
  hands.TapAndWait("AllStockBtn");
  // Answers the question that Edit opens and leaves without agreeing.
  hands.TapAndWait("OkBtn");
  hands.LeaveEditor();
  walk.Save("Bare");
}

// Empties the room behind the game's back, furnishes it and enters it again.
void Furnish(Walk& walk, const std::vector<std::pair<int, Cell>>& pieces) {
  // All pieces are taken in first, so nothing from an earlier call can occupy the cells that are
  // filled below.
  walk.Post("decoration/collect_all");
  for (const auto& [decoration, cell] : pieces) {
    // The search goes by decoration id, and its result is used without a check: the player must
    // own each piece listed, and each id should be listed once.
    const auto* row = OwnRow<DB::UserDecoration>([&](auto& piece) { return piece.decoration_id == decoration; });
    // The whole cell travels as one number, its index, in x_coordinate.
    walk.Post("decoration/update",
              {{"id", std::to_string(row->id)}, {"status", "2"}, {"x_coordinate", std::to_string(cell.Index())}});
  }
  walk.Restart();
  walk.EnterRoom();
  walk.Wait(1);
}

// The first hero uses the piece; the others stay away.
void Use(Walk& walk, int decoration) {
  Ref<MyRoomUnit> hero = SpineManager::UnitList()[0];
  Ref<Deco::Decoration> piece = Decorator::Piece(decoration);
  for (auto& other : SpineManager::UnitList())
    if (other != hero) other->Hide();
  // Asked again and again by WaitFor. Whenever the hero has slipped into another action, it is
  // sent back to Decomotion and played anew; the answer turns true once the piece itself is
  // moving, not when the hero has merely begun.
  const auto isUsing = [hero, piece] {
    if (hero->ActionState != Common::ActionState::Decomotion) {
      hero->ActionState = Common::ActionState::Decomotion;
      hero->Play();
    }
    return piece->isDecoAnimationPlaying;
  };
  walk.WaitFor("the hero to use " + std::to_string(decoration), {hero, isUsing}, 60);
  walk.Wait(1.2);
  walk.Save("Use" + std::to_string(decoration));
}

void ShowAll(Walk& walk) {
  // The empty braces give a default cell to pieces for which no place is named.
  Furnish(walk, {{31002, {}},
                 {32002, {}},
                 {19001, {9, 3}},
                 {21001, {11, 9}},
                 {21002, {6, 8}},
                 {23001, {12, 15}},
                 {21101, {12, 13}},
                 {22101, {9, 12}},
                 {99001, {7, 13}},
                 {21003, {10, 17}},
                 {13001, {8, 15}},
                 {39001, {1, 13, false}},
                 {24102, {2, 5, false}},
                 {24103, {2, 6, false}},
                 {24104, {2, 7, false}},
                 {24105, {1, 5, false}},
                 {24106, {1, 6, false}},
                 {24107, {1, 7, false}},
                 {24108, {1, 16, false}}});
  walk.Save("Night");
  // Each round clears the room and restarts, so all seven pieces can take the same cell 9, 10 in
  // turn.
  for (int decoration : {12001, 12002, 11002, 14001, 14002, 22001, 22002}) {
    Furnish(walk, {{31003, {}}, {32003, {}}, {decoration, {9, 10}}});
    Use(walk, decoration);
  }
}

const Chapter decorations("decorations", Begin::New, Play);
const Chapter buying("decorations-buy", Begin::Rich, BuyInEditor);
const Chapter bare("decorations-away", Begin::New, PutAllAway);
// Begins further on than the other chapters here, since Furnish relies on owning everything it
// lists.
const Chapter furniture("furniture", Begin::Advanced, ShowAll);
}  // namespace
