#pragma once
// Popups that tell what something is, without selling it.
#include "net/records/names.h"
#include "shop/shop_data.h"

// Popup ShopDetailItem: an item or a costume.
class PopUpShopDetailItem : public Component {
 public:
  FIELDS(itemName, itemNum, itemDetail, itemIamage)
  void Initialize(const ShopData&);
  void Initialize(const DB::Item&);
  void Initialize(const DB::Dress&);

 private:
  Ref<Text> itemName, itemNum, itemDetail;
  Ref<Image> itemIamage;
};

// Popup ShopDetailDecoration: a piece for the room, with its category and the space that it takes.
class PopUpShopDetailsDecoration : public Component {
 public:
  FIELDS(itemName, itemNum, itemDetail, itemIamage, decoType, decoSize)
  void Initialize(const ShopData&);
  void Initialize(const DB::Decoration&);

 private:
  void Show(std::int64_t decoration, const std::string& name, const std::string& detail);

  Ref<Text> itemName, itemNum, itemDetail, decoType, decoSize;
  Ref<Image> itemIamage;
};

// Popup ShopDetailItemSet: what a set holds.
class PopUpShopDetailItemSet : public Component {
 public:
  FIELDS(InfoText, descriptionText, itemIamage, scrollRoot, scrollParts)

  // One that begins with diamonds.
  void Initialize(const ShopData&);

  // One that begins with an item.
  void InitializeItem(const ShopData&);

 private:
  void ShowContents(const ShopData&);

  Ref<Text> InfoText, descriptionText;
  Ref<Image> itemIamage;
  Ref<ScrollView> scrollRoot;
  std::vector<Ref<Object>> scrollParts;  // copied to the top of the list
};

// Popup ShopDetailsDailyService: a set with a daily gift, and the rules of that.
class PopUpShopDetailsDailyService : public Component {
 public:
  FIELDS(nameText, descriptionText, itemIamage, scrollRoot, contentsText)
  void Initialize(const ShopData&);

  // Writes contents and rules.
  void CreateListItem(const ShopData&);

 private:
  Ref<Text> nameText, descriptionText, contentsText;
  Ref<Image> itemIamage;
  Ref<ScrollView> scrollRoot;
};
