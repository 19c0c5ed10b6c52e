#pragma once
#include "net/records/replies.h"
#include "park/area/popups/diamond_popup.h"
class BaseScrollControllerInfinite;
class CommonAreaScene;

namespace Common {
// Take what is done, or pay for all of it.
ENUM(StockRequest, Collect = 1, Fill)

// Asks the server for the stock of a time attraction; none when the request has failed.
TaskOf<std::optional<API::StockResult>> ReceiveStock(int timeAttractionId, StockRequest);

// Offers to fill the stock of the scene's current time attraction for diamonds.
class ReduceTimeAttractionPopup : public DiamondPopup {
 public:
  FIELDS(remainingCount, shortOnButton, shortOffButton, NEED_DIAMOND)
  void Show(Ref<CommonAreaScene>);
  void OnClickShortButton();

 private:
  Task Fill();

  Ref<Text> remainingCount;
  Ref<Button> shortOnButton;
  Ref<Object> shortOffButton;
  int NEED_DIAMOND = 30;  // only shown: the server knows its price
  Ref<CommonAreaScene> scene;
};

// Received stock as a plain list.
class ReceivePopup : public BasePopup {
 public:
  FIELDS(scrollController, descript)

  // index: of the time attraction in the area that is shown.
  void Show(int index, const API::StockResult&);

 private:
  Ref<BaseScrollControllerInfinite> scrollController;
  Ref<Text> descript;
};
}  // namespace Common
