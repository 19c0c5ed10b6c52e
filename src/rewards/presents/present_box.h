#pragma once
#include "app/engine.h"
#include "net/api_manager.h"
#include "net/records/names.h"
class BaseScrollControllerLayout;
class PresentBoxSortFilter;

// The popup of the presents that wait, and of those that were received.
class PresentBox : public Component {
 public:
  // Its tabs; DB::UserPresentBox::status.
  MEMBER_ENUM(BoxType, Receive = 1, History)
  static constexpr const char* kTemplate = "Prefabs/Popup/PresentBox";
  FIELDS(baseItemController, noPresent, noHistory, noMatch, listNumText, receiveTabButton, receiveTabList,
         historyTabButton, historyTabList, allReceiveOnButton, allReceiveOffButton, sortFilter, sortRefineOnText)

  // Fetches the presents, then opens.
  static void Open();

  void ChangeTab(int tab);

  // Builds the list anew from the data store.
  void Set();

  void ReceivePresent(const DB::UserPresentBox&);

  // All that wait, of the kinds that the filter shows.
  void ReceiveAllPresent();

  // That of the room.
  void UpdateBadge();

  std::vector<DB::UserPresentBox*> presentBox;  // the rows of the open tab
  BoxType boxType = BoxType::Receive;

 private:
  static Task OnClickPresentBox();
  Task Receive(std::string path, APIManager::Params);

  Ref<BaseScrollControllerLayout> baseItemController;
  Ref<Object> noPresent, noHistory;
  Ref<Object> noMatch;  // in their place while the filter hides all that is there
  Ref<Text> listNumText;
  Ref<Object> receiveTabButton, historyTabButton;
  Ref<Object> receiveTabList, historyTabList;  // what only their tabs show
  Ref<Object> allReceiveOnButton, allReceiveOffButton;
  Ref<PresentBoxSortFilter> sortFilter;
  Ref<Object> sortRefineOnText;  // says that a filter is on
  bool receiving_ = false;
};
