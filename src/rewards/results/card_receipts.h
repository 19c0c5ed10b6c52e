#pragma once
// What became of cards that the player had already: a limit break, or the conversion item.
#include "net/records/names.h"
#include "ui/infinite_scroll.h"
class CommonCardS;

// A list whose rows are CardInfoNodes.
class ICardInfoList : public Component {
 public:
  FIELDS()
  virtual const std::vector<DB::Card*>& GetMstCardList() const = 0;
};

// A card with its limit breaks, its name and its hero.
class CardInfoNode : public IScrollNode {
 public:
  FIELDS(nickNameText, heroNameText, cardSIcon, lineObj)
  void UpdateItem(int index) override;
  void Set(std::int64_t mstCardId);

  // Null leaves it empty.
  void Set(DB::Card*, bool isLine);

 private:
  Ref<Text> nickNameText, heroNameText;
  Ref<CommonCardS> cardSIcon;
  Ref<Object> lineObj;  // below the row; may be absent
};

// Popup LimitBreakSingle.
class LimitBreakSinglePopup : public CardInfoNode {
 public:
  FIELDS()
};

// Popup ConversionSingle.
class ConversionSinglePopup : public CardInfoNode {
 public:
  FIELDS(HoldNumText)

  // With the conversion items that the player held before and holds now.
  void Set(std::int64_t mstCardId, int beforeWingNum, int afterWingNum);
  void Set(DB::Card*, int beforeWingNum, int afterWingNum);

 private:
  Ref<Text> HoldNumText;
};

// Popup LimitBreakMultiple.
class LimitBreakMultiplePopup : public ICardInfoList {
 public:
  FIELDS(layout)

  // A row for each id, also for the same one twice.
  void Set(const std::vector<std::int64_t>& mstCardIdList);

  const std::vector<DB::Card*>& GetMstCardList() const override { return mstCardList; }

 private:
  Ref<BaseScrollControllerLayout> layout;
  std::vector<DB::Card*> mstCardList;
};

// Popup ConversionMultiple.
class ConversionMultiplePopup : public LimitBreakMultiplePopup {
 public:
  FIELDS(HoldNumText)
  void Set(const std::vector<std::int64_t>& mstCardIdList, int beforeWingNum, int afterWingNum);

 private:
  Ref<Text> HoldNumText;
};
