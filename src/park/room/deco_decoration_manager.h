#pragma once
#include <deque>
#include <map>

#include "app/singleton.h"
#include "net/records/player.h"
#include "park/room/deco_decoration.h"

namespace Deco {
// The pieces of the room that is shown, and the commands of its editor. None outside the room. Questions about pieces
// in general: ::DecorationManager.
class DecorationManager : public SingletonMonoBehavior<DecorationManager> {
 public:
  FIELDS()
  static constexpr int DECOSHOP_TYPE = 4;  // the `product_type` of decorations

  // A record for each piece of the owner; in the own room also one for each decoration on sale that the player lacks.
  std::vector<Ref<DecorationData>> decoDataList;

  // By the key of the owned piece: those in the room, and those that have been put down since it opened.
  std::map<std::int64_t, Ref<Decoration>> currentDecoList, updateDecoDataList;

  Ref<Decoration> selectedDecoration;

  // ---- the room's pieces ----
  static void Create(std::int64_t owner);

  // After something was bought; nothing without a room. Pieces in the room keep their old records.
  static void UpdateDecoList();

  // Makes the objects of the placed pieces that have none.
  static void PutMyRoomDeco();

  // Brings one in from the stock; a theme is saved as soon as it is shown.
  static TaskHandle PutMyRoomDeco(Ref<DecorationData>);

  // Sends the place of every piece that has been moved since the room opened.
  static void UpdateData();

  static void AddCurrentDecoList(Ref<Decoration>);
  static void RemoveCurrentDecoList(Ref<Decoration>);
  static void AddUpdateDecoList(std::int64_t owned);
  static void RemoveUpdateDecoList(std::int64_t owned);

  // How many the owner has, placed or in stock.
  static int GetDecorationNum(std::int64_t decoration);

  // None when it is not in the room.
  static Ref<Decoration> GetCurrentDecoration(std::int64_t owned);

  // ---- the editor's screens ----
  // No piece is chosen.
  static void EditTop();

  // One is.
  static void DecoSelect();

  // It is being placed.
  static void MoveDeco();

  static void ReadyInstallationPurchase();

  // ---- its buttons ----
  // Puts the chosen piece down, after buying it if need be.
  static void Installation();

  static void Cancel();

  // Asks whether the chosen piece shall go to the stock.
  static void StockPopUp();

  // The answer to that question. A piece that the server does not take comes back.
  static void BackInStockMyRoomDeco();

  // The same for all pieces but floor and wallpaper; closes its question when the server has answered.
  static Task BackInStockAll();

  // The drawing order while the editor is open.
  static void StartSequencer();

  static void StopSequencer();

 protected:
  void OnDestroy() override;

 private:
  void AddRecord(DB::UserDecoration*, DB::Decoration*, DB::Shop*);
  Task LoadDecorationGo(Ref<DecorationData>, bool fromStock);
  Task ReadyInstallation();
  Task Sequencer();

  std::int64_t createUserId = 0;                // the room's owner
  std::vector<Ref<DecorationData>> allRecords;  // of every list so far: they end with the room
  std::deque<DB::UserDecoration> unownedRows;   // for the records of what is only on sale
};
}  // namespace Deco
