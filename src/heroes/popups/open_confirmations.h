#pragma once
// The two questions before squares are paid for. OK runs the opener's action; the opening's success closes them.
#include "app/engine.h"
#include "net/records/names.h"

// Popup DiamondUseCheck. With too few diamonds the way to the shop takes the place of OK.
class PopUpDiamondUse : public Component {
 public:
  FIELDS(mesTitleText, mesOnlyText, mesMultipleText, needDiamondNum, useDiamondNum, diamondImage, TitleMessge)
  void Set(const std::string& message, int price);

 private:
  Ref<Text> mesTitleText, mesOnlyText, mesMultipleText, needDiamondNum, useDiamondNum;
  Ref<Image> diamondImage;
  std::string TitleMessge = "ダイヤ使用確認";
};

// Popup JemUseCheck.
class PopUpJemUse : public Component {
 public:
  FIELDS(mesOnlyText, mesMultipleText, itemJemObject)

  // For so many squares up to that one; 0 and 0 for the bloom.
  void Set(const DB::UserCard*, const std::string& message, int openGridNum, int gridIndex);

 private:
  Ref<Text> mesOnlyText, mesMultipleText;  // for the bloom; for squares
  std::vector<Ref<Object>> itemJemObject;  // the slots for one, two and three kinds of items
};
