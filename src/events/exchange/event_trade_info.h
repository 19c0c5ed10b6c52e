#pragma once
// The goods in the trade popup, a view for each kind. Each shows itself when it is filled.
// onceAmount: how many of them one trade gives.
#include "app/engine.h"
#include "net/records/names.h"
class CommonCardS;

namespace EventArea {
// Items, money and costumes.
class EventTradeInfoItem : public Component {
 public:
  FIELDS(_itemRawImage, _itemNameText, _holdNumText)
  int HoldAmount = 0;
  std::string ItemName;

  void SetData(const DB::Item& item, const DB::UserItem* held, int onceAmount);
  void SetData(int type, std::int64_t id, int onceAmount);
  void SetActive(bool active);

 private:
  void Show(int type, std::int64_t id, int onceAmount);

  Ref<Image> _itemRawImage;
  Ref<Text> _itemNameText, _holdNumText;
};

// A piece of furniture.
class EventTradeInfoDecoration : public Component {
 public:
  FIELDS(_decoRawImage, _decoNameText, _holdNumText)
  int HoldAmount = 0;

  void SetData(const DB::Decoration& decoration, int onceAmount);
  void SetActive(bool active);

 private:
  Ref<Image> _decoRawImage;
  Ref<Text> _decoNameText, _holdNumText;
};

// A card.
class EventTradeInfoCard : public Component {
 public:
  FIELDS(_commonCardS, _nickNameText, _heroNameText)
  int HoldAmount = 0;  // here: what one trade gives

  void SetData(DB::Card& card, int onceAmount);

  // Marks on the card, after SetData.
  void SetCostumeIcon(const DB::Card& card);
  void SetLimitBreakIcon(const DB::UserCard* owned);
  void SetConversionIcon(bool on);

  void SetActive(bool active);

 private:
  Ref<CommonCardS> _commonCardS;
  Ref<Text> _nickNameText, _heroNameText;
};
}  // namespace EventArea
