#pragma once
#include "net/item_manager.h"
class BaseScrollControllerLayout;
class CommonCardS;

// What the screens of rewards have in common: how a thing is pictured and named, and how their lists come up.
namespace RewardView {
// A card goes into the card widget, anything else into the picture; the other one is hidden.
void ShowThing(const Utility::BaseItemData&, Ref<Image> picture, Ref<CommonCardS> card);

// "ダイヤ×50".
std::string NameAndNum(const Utility::BaseItemData&);

// "×50".
std::string Times(int num);

// The full name of a card's hero; empty when master data lack one of them.
std::string HeroNameOfCard(std::int64_t card);

// "【夏まつり】空とぶ金魚ばち　粒来 こまめ": a card's name, then its hero.
std::string WithHero(const std::string& cardName, std::int64_t card);

// The thing's name; for a card its name in blue, then its hero.
std::string RichName(const Utility::BaseItemData&);

// Shows the list from its top. However many entries it has, only the rows that fit into its view are made.
void FillList(Ref<BaseScrollControllerLayout>, int count);

// Hides a list while its popup comes in.
void ShowListAfter(float seconds, Ref<BaseScrollControllerLayout>);

// The same until the popup is there.
void ShowListWhenOpened(Ref<BaseScrollControllerLayout>);
}  // namespace RewardView
