#pragma once
#include "shop/popups/shop_order_popup.h"

// Popup ShopTradeItem: a card or any number of an item, for blue or white wings. Of a card it tells whether it is new,
// breaks the limit of the player's copy, or turns into white wings.
class PopUpShopTradeItem : public ShopOrderPopup {
 public:
  FIELDS(cardItem, cardLimitBreakItem, cardConversion, itemConversion, itemPurchaseNum, tradeButton, detail,
         limitDetail, numConsum, numHoldConsumR, warningText, numConsumImage, numConsumBlueImage, numConsumWhiteImage)

  // Limit breaks after which a further copy is converted.
  static constexpr int kLastLimitBreak = 4;

  // action: after the trade.
  void Initialize(const ShopData&, Callback<void()> action = {});

  void OnCkickTraderequestApi() { Order(); }

 private:
  void ShowCard(std::int64_t card);
  void ShowItem();
  void ShowCost() override;

  Ref<Object> cardItem, cardLimitBreakItem, cardConversion;  // each with a card, "NickNameText" and "HeroNameText"
  Ref<Object> itemConversion;                                // "Text", "HoldNumText", "AmountText", "Cmn_SampleItemS"
  Ref<Object> itemPurchaseNum, tradeButton;
  Ref<Object> detail, limitDetail;      // the question, without and with a deadline
  Ref<Text> numConsum, numHoldConsumR;  // the price; the wings before and after
  Ref<Text> warningText;
  std::vector<Ref<Object>> numConsumImage, numConsumBlueImage, numConsumWhiteImage;  // icons of kiseki and the wings
};
