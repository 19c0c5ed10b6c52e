#include "app/texts.h"
#include "net/api_manager.h"
#include "net/records/cards.h"
#include "net/records/items.h"
#include "net/records/park.h"
#include "net/table_manager.h"
#include "tools/menu/developer_scene.h"

namespace {
// What can be chosen of one kind.
struct Choices {
  int typeId = 0;
  std::vector<std::string> names;
  std::vector<std::int64_t> ids;
};

template <class Row>
Choices AllRows(int typeId) {
  Choices choices{typeId, {}, {}};
  for (const Row& row : TableManager<Row>::GetData()) {
    choices.names.push_back(row.name);
    choices.ids.push_back(row.id);
  }
  return choices;
}

// By the place in the list of kinds.
Choices ChoicesOf(int kind) {
  switch (kind) {
    case 0: return {1, {"無償ダイヤ"}, {0}};
    case 1: return {2, {"キセキ"}, {0}};
    case 2: return AllRows<DB::Item>(3);
    case 3: return AllRows<DB::Decoration>(4);
    case 4: return AllRows<DB::Card>(5);
    case 5: return {99, {"有償ダイヤ"}, {0}};
    default: return {};
  }
}
}  // namespace

// Asks the server to give the player any amount of anything.
class DebugAddItem : public DefaultScene {
 public:
  FIELDS(tableListData, idInput, amountInput, button)

  Task DoAwake() override {
    SetItemList(0);
    button->clicked.Set({this, &DebugAddItem::Send});
    co_await NextFrame();
  }

  // Another kind was chosen.
  void SetItemList(int kind) {
    choices_ = ChoicesOf(kind);
    if (choices_.typeId != 0) typeId = choices_.typeId;
    tableListData->options = choices_.names;
    tableListData->value = 0;
    tableListData->Refresh();
    SetItemId(0);
  }

  // Another thing of that kind was chosen.
  void SetItemId(int place) {
    itemId = place >= 0 && place < std::ssize(choices_.ids) ? choices_.ids[std::size_t(place)] : 0;
    idInput->text = std::to_string(itemId);
    idInput->Refresh();
  }

  void SetInputId() {
    if (const auto typed = ToNumber<std::int32_t>(idInput->text)) itemId = *typed;
  }

  void SetInputAmount() { amount = ToNumber<std::int32_t>(amountInput->text).value_or(amount); }

 private:
  void Send() {
    StartTask(
        APIManager::Get("debug/recieve", {}, {},
                        {{"user_id", APIManager::userId()}, {"type", typeId}, {"id", itemId}, {"amount", amount}}));
  }

  Ref<DropDown> tableListData;
  Ref<InputField> idInput, amountInput;
  Ref<Button> button;
  Choices choices_;
  int typeId = 1;
  std::int64_t itemId = 0;
  std::int32_t amount = 0;
};
REGISTER(DebugAddItem, DefaultScene, SetItemList, SetItemId, SetInputId, SetInputAmount)
