#pragma once
#include "app/const.h"

// Icon and number of a thing.
class SimpleItemView : public Component {
 public:
  FIELDS(_itemRawImage, _itemNumText, _changeItemNumText)
  Ref<Image> _itemRawImage;
  Ref<Text> _itemNumText, _changeItemNumText;
  void Initialize(std::int64_t itemId, std::string number, std::string change = {});
  void Initialize(Utility::Const::ItemType, std::int64_t id, std::string number);
  void SetActive(bool);

 private:
  void Show(int type, std::int64_t id, std::string number, std::string change);
  int type_ = -1;  // what it shows; -1: an item
  std::int64_t id_ = -1;
  bool active_ = true;
};
