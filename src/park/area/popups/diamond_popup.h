#pragma once
#include "park/area/popups/base_popup.h"

namespace Common {
// A question that costs diamonds: the price, what is left, and the way to the shop for those who lack them.
class DiamondPopup : public BasePopup {
 public:
  FIELDS(detail, itemImg, costNum, holdNum, noHoldNum, shopButton, attention)
  void OnClickGoShop();

 protected:
  // Returns whether the player can pay.
  bool ShowPrice(int cost);

  bool ShowPrice(int cost, int held);

  Ref<Text> detail;
  Ref<Image> itemImg;

 private:
  Ref<Text> costNum, holdNum, noHoldNum;
  Ref<Object> shopButton, attention;
};
}  // namespace Common
