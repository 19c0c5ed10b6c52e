#pragma once
#include "net/records/names.h"
#include "park/room/editor/stock_room.h"

// One decoration in the stock room: how many are left to place or, in the shop's cell, what it costs.
class DecorationStockListNode : public Component {
 public:
  // The `o_icon_type` of a shop row; DIAMONDBESTDEAL is the first of six.
  MEMBER_ENUM(iconType, NONE = 1, SALE, PICK_UP, VALUABLE, DIAMONDBESTDEAL = 100)
  FIELDS(type, nameText, image, infoBtn, numText, InstallationBtn, buyStockBtn, buyPutBtn, kisekiIcon, diamondIcon,
         priceText, sale, pickup, limit, remaining, warning, soldOut, rainbowFrame, badgeBallon)

  // The diamonds that a deal saves; 0 for any other row.
  static int DiscountDiamondNum(const DB::Shop&);

  // `group`: the records of one decoration, at least one.
  void Initialize(Ref<StockRoom>, StockRoom::Records group);

  void OnPlaceBtnClicked();
  void OnBuyBtnClicked();

  // It is paid for when it is put down; a theme before it is shown.
  void OnPlaceBuyBtnClicked();

  void OnInfoBtnClicked();

 private:
  Task LoadImage();
  void showHideInstallationGo(bool usable);
  void ShowOffer(const DB::Shop&);
  void ShowLimits(const DB::Shop&);
  void ShowMark(const DB::Shop&);

  StockRoom::Type type = StockRoom::Type::STOCK;
  Ref<Text> nameText;
  Ref<Image> image;
  Ref<Button> infoBtn;

  // Only in the stock's cell.
  Ref<Text> numText;
  Ref<Button> InstallationBtn;

  // Only in the shop's.
  Ref<Button> buyStockBtn, buyPutBtn;
  Ref<Object> kisekiIcon, diamondIcon;
  Ref<Text> priceText;
  Ref<Object> sale, pickup, limit, remaining, warning, soldOut, rainbowFrame, badgeBallon;

  Ref<StockRoom> decorationPanel;
  StockRoom::Records dataList;
  int num = 0;  // in stock
};
