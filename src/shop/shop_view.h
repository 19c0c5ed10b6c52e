#pragma once
#include "shop/shop_data.h"
#include "ui/pop_up_manager.h"

// What the cells and popups of the shop have in common: their words, colours, pictures and lists.
namespace ShopView {
// Shows or hides the object of a part, which may be absent.
void Show(Ref<Component> part, bool on);

// Shows the text with these words.
void ShowText(Ref<Text>, std::string words);

// A balance: red when it is not enough.
void ShowCount(Ref<Text>, std::string words, bool isShort = false);

// A button with two looks; it has its action only while it is on.
void SetButton(Ref<Object> button, bool on, Callback<void()> tapped);

// Why the product cannot be bought, in a few words; empty when it can.
std::string Obstacle(const ShopData&, BuyShopItemResult);

// "所持数 3".
std::string OwnedText(int owned);

// The same for what a product grants; a set counts 0.
std::string OwnedText(const ShopData&);

// "12 → 32". ChangeText of ui/change_text.h writes the second number in the colour of highlights.
std::string Change(std::int64_t before, std::int64_t after);

// "購入期限　2024/05/31 23:59:59まで".
std::string DeadlineText(const ShopData&);

// "・ダイヤ×50" for so many purchases.
std::string ContentsLine(const ObjectInfo::ObjectData&, int buyNum = 1);

// "×10" when one purchase brings several of one thing, else empty.
std::string Amount(const ShopData&);

// Without line breaks and outer blanks.
std::string OneLine(const std::string& name);

void LoadSetPicture(const ShopData&, Ref<Image>);

// Of kiseki, an item or a decoration; of several the last.
void LoadThingPicture(const ShopData&, Ref<Image>);

void Clear(Ref<ScrollView>);

// For a list that has just been filled.
void ScrollToTop(Ref<ScrollView>);

// Fills a list anew: copies of `heads`, then a row for each thing that the product grants. The row may be absent.
void ListContents(Ref<ScrollView>, const ShopData&, const std::vector<Ref<Object>>& heads, Ref<Object> row);

// The same with the usual row.
void ListContents(Ref<ScrollView>, const ShopData&, const std::vector<Ref<Object>>& heads);
}  // namespace ShopView
