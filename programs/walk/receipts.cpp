// The popups that show what was received, each with things of the world.
#include "net/own_rows.h"
#include "net/records/cards.h"
#include "net/records/player.h"
#include "rewards/receive_prize_util.h"
#include "rewards/results/card_receipts.h"
#include "rewards/results/costume_receipts.h"
#include "ui/pop_up_manager.h"
#include "walk.h"

namespace {
using enum PopUpManager::PopUpType;
using enum ReceivesResultSinglePopup::Type;
using Utility::Const::ItemType;

// The pointer from GetItem is read at once, so the id must exist for that type in the loaded
// tables. The caller gets a value of its own.
Utility::BaseItemData Thing(ItemType type, std::int64_t id, int num = 1) {
  return *Utility::ItemManager::GetItem(type, id, num);
}

// `Popup` must be the class that belongs to `type`; nothing here ties the two together, so a new
// call has to pair them rightly.
template <class Popup>
Ref<Popup> Open(PopUpManager::PopUpType type) {
  return PopUpManager::OpenPopUp<Popup>(type);
}

// Expects one open popup. Back closes it, and the short wait afterwards lets it go before the
// caller opens the next.
void SaveAndClose(Walk& walk, const std::string& name) {
  walk.Wait(2);
  walk.Save(name);
  walk.Back();
  walk.Wait(.3);
}

void Singles(Walk& walk, std::int64_t card, std::int64_t dress) {
  // Opens the popup anew for each case, since SaveAndClose has closed the one before.
  auto single = [] { return Open<ReceivesResultSinglePopup>(ReceivesResultSingle); };
  single()->Open(MISSION, Thing(ItemType::DIA, 0, 50));
  // Taken right after opening, to catch the popup on its way in; SaveAndClose waits two seconds
  // first and would miss that.
  walk.Strip("Coming");
  SaveAndClose(walk, "Mission");
  single()->Open(PRESENT_BOX, Thing(ItemType::CARD, card), true, true);
  SaveAndClose(walk, "Card");
  single()->Open(EVENT_BATTLE, Thing(ItemType::ITEM, 4203, 3), false, false, 12000);
  SaveAndClose(walk, "EventItem");
  single()->Open(LIMIT_BREAK, Thing(ItemType::DECO, 21002, 3));
  SaveAndClose(walk, "Decoration");
  single()->Open(SCOUT_RESULT_GET_COSTUME, Thing(ItemType::COSTUME, dress));
  SaveAndClose(walk, "Costume");
  single()->Open(CAN_NOT_RECEIVE, Thing(ItemType::ITEM, 1202, 5));
  SaveAndClose(walk, "Refused");
}

void Lists(Walk& walk, std::int64_t card, std::int64_t dress) {
  // Mixes five kinds of thing in one list. The order matters: the costume popup below takes the
  // dress as things[2], so a new entry belongs at the end.
  const std::vector things{Thing(ItemType::CARD, card), Thing(ItemType::DECO, 21002), Thing(ItemType::DRESS, dress),
                           Thing(ItemType::KISEKI, 0, 3000), Thing(ItemType::ITEM, 1201, 5)};
  Open<ReceivesResultMultiplePopup>(ReceivesResultMultiple)->Open(PRESENT_BOX, things, true, true);
  SaveAndClose(walk, "Presents");
  Open<ReceivesResultMultipleEventPopup>(ReceivesResultMultipleEvent)->OpenEventBattleReward(things, 12000);
  SaveAndClose(walk, "EventRewards");
  Open<ReceiveCostumeMultiplePopup>(ReceiveCostumeMutiple)->Set({things[2], things[2]}, true);
  SaveAndClose(walk, "Costumes");
}

// Repeated ids are enough here: one owned card fills a list of three, and nothing is asked of the
// server in between.
void Cards(Walk& walk, std::int64_t card) {
  Open<LimitBreakSinglePopup>(LimitBreakSingle)->Set(card);
  SaveAndClose(walk, "LimitBreak");
  Open<LimitBreakMultiplePopup>(LimitBreakMultiple)->Set({card, card, card});
  SaveAndClose(walk, "LimitBreaks");
  Open<ConversionSinglePopup>(ConversionSingle)->Set(card, 12, 32);
  SaveAndClose(walk, "Conversion");
  Open<ConversionMultiplePopup>(ConversionMultiple)->Set({card, card}, 12, 112);
  SaveAndClose(walk, "Conversions");
}

void Play(Walk& walk) {
  // The own cards are asked for before the next line, which needs at least one row.
  walk.Ask("card/get");
  const std::int64_t card = OwnRows<DB::UserCard>().at(0)->card_id;
  // Index 1 is the second row, so the table must hold two or more.
  const std::int64_t dress = TableManager<DB::Dress>::GetData()[1].id;
  Singles(walk, card, dress);
  Lists(walk, card, dress);
  Cards(walk, card);
}

const Chapter receipts("receipts", Begin::New, Play);
}  // namespace
