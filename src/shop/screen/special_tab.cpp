// ShopPanel: the special offers of the day, the week, the month and of events, with their marks for what is new.
#include <fmt/format.h>
#include <algorithm>

#include "app/game_const.h"
#include "app/player_prefs_util.h"
#include "app/time_info.h"
#include "net/api_manager.h"
#include "shop/screen/shop_panel.h"
#include "ui/ui_common_utility.h"

namespace {
using SubTab = ShopPanel::SpecialShopType;
constexpr SubTab kSubTabs[] = {SubTab::DAILY, SubTab::WEEKLY, SubTab::MONTHLY, SubTab::EVENT};
constexpr const char* kNotes[] = {"※毎日更新されます", "※毎週更新されます", "※毎月更新されます"};

// Preferences: the offers of the last visit; 1 for a sub-tab that has been looked at since it got a new one.
constexpr const char* CURRENT_SPECIAL_SHOPID_LIST = "CURRENT_SPECIAL_SHOPID_LIST";
constexpr const char* NEW_ITEM_WATCHED[] = {"DAILY_NEW_ITEM", "WEEKLY_NEW_ITEM", "MONTHLY_NEW_ITEM", "EVENT_NEW_ITEM"};

bool IsWatched(SubTab tab) { return Prefs().Integer(NEW_ITEM_WATCHED[int(tab)]) != 0; }

void SetWatched(SubTab tab, bool watched) { Prefs().Set(NEW_ITEM_WATCHED[int(tab)], watched ? 1 : 0); }

Ref<Object> MarkOf(Ref<Object> button) { return button->Child("Cmn_AttentionIcon01_Footer"); }

// An offer with several limits stands in several sub-tabs.
bool Lists(SubTab tab, const ShopData& offer) {
  switch (tab) {
    case SubTab::DAILY: return offer.PurchaseLimitDay != 0;
    case SubTab::WEEKLY: return offer.PurchaseLimitWeek != 0;
    case SubTab::MONTHLY: return offer.PurchaseLimitMonth != 0;
    default: return offer.PurchaseLimitDay == 0 && offer.PurchaseLimitWeek == 0 && offer.PurchaseLimitMonth == 0;
  }
}

// Days begin at 03:00, weeks on Monday.
DateTime NextReset(SubTab tab, DateTime now) {
  const TimeSpan night = TimeSpan::OfSeconds(3 * 3600);
  const DateTime today = (now - night).Date();
  if (tab == SubTab::DAILY) return today.AddDays(1) + night;
  if (tab == SubTab::WEEKLY) return today.AddDays(7 - (today.WeekDay() + 6) % 7) + night;
  return DateTime::Of(today.Year(), today.Month(), 1).AddMonths(1) + night;
}
}  // namespace

void ShopPanel::initializeSpecialShop() {
  OpenTab(ShopType::SPECIAL_SHOP, SpecialShopGo);
  const int link = std::exchange(ShopDataManager::instance().SpecialShopLink, -1);
  if (link >= 1 && link <= int(SubTab::MAX)) currentSpecialShopType = SubTab(link - 1);
  ShowSpecialOffers();
  NoteNewOffers();
  for (SubTab tab : kSubTabs) MarkOf(SpecialShopTabButton[int(tab)])->SetActive(!IsWatched(tab));
  NoteWatched(currentSpecialShopType);
}

void ShopPanel::InitializeSpecialTabBtn(SpecialShopType chosen) {
  currentSpecialShopType = chosen;
  ShowSpecialOffers();
  for (SubTab tab : kSubTabs)
    if (tab != chosen && IsWatched(tab)) MarkOf(SpecialShopTabButton[int(tab)])->SetActive(false);
  NoteWatched(chosen);
}

// Its own mark stays until the player turns to another one: it tells where the new offers are.
void ShopPanel::NoteWatched(SpecialShopType tab) {
  SetWatched(tab, true);
  specialShopExclamationMarkCheck();
  AllWathcedCheck();
  Prefs().Save();
}

// The offers of the day cost diamonds or kiseki, all others real money. What is sold out stands last.
void ShopPanel::ShowSpecialOffers() {
  for (SubTab tab : kSubTabs)
    UICommonUtility::ShowHideButton(SpecialShopTabButton[int(tab)], tab == currentSpecialShopType);
  SpecialShopTypePeriodTimeUpDate(currentSpecialShopType);
  std::vector<ShopData> offers;
  for (const bool soldOut : {false, true})
    for (const ShopData& offer : shopDataList)
      if (offer.IsSoldOut() == soldOut && Lists(currentSpecialShopType, offer)) offers.push_back(offer);
  const ShopType cells = currentSpecialShopType == SubTab::DAILY ? ShopType::ITEM_SHOP : ShopType::DIAMOND_SHOP;
  initializeShopItem(cells, SpecialShopScrollRect, offers, noSpecialItemText);
}

Task ShopPanel::FollowTime() {
  while (true) {
    for (; !TimeInfo::IsChangeDate(countedAt); co_await Seconds(1))
      if (currentShopType == ShopType::SPECIAL_SHOP) SpecialShopTypePeriodTimeUpDate(currentSpecialShopType);
    co_await APIManager::Get("shop/get");
    countedAt = TimeInfo::NowData();
    ShopDataManager::instance().ResetShopData();
    Refresh();
  }
}

void ShopPanel::SpecialShopTypePeriodTimeUpDate(SpecialShopType tab) {
  SpecialShopPeriod->SetActive(tab != SubTab::EVENT);
  SpecialRemainingText->text = RemainingText(tab, TimeInfo::NowData());
  if (!SpecialRemainingText->text.empty()) SpecialSupplementText->text = kNotes[int(tab)];
}

std::string ShopPanel::RemainingText(SpecialShopType tab, DateTime now) {
  constexpr int kMinute = 60, kHour = 60 * kMinute, kDay = 24 * kHour;
  if (tab < SubTab::DAILY || tab > SubTab::MONTHLY) return "";
  const int left = int((NextReset(tab, now) - now).TotalSeconds());
  if (left <= kHour) return fmt::format("残り{:02}分", left / kMinute);
  if (left <= kDay) return fmt::format("残り{:02}時間", left / kHour);
  // The month counts the day that has begun, the week only whole ones.
  return fmt::format("残り{:02}日", tab == SubTab::MONTHLY ? (left + kDay - 1) / kDay : left / kDay);
}

// An offer that was not there at the last visit marks the first sub-tab that lists it.
void ShopPanel::NoteNewOffers() {
  const auto currentSpecialShopID = PlayerPrefsUtil::LoadList<std::int64_t>(CURRENT_SPECIAL_SHOPID_LIST);
  std::vector<std::int64_t> ids;
  for (const ShopData& offer : shopDataList) {
    ids.push_back(offer.ShopDataID);
    if (std::ranges::count(currentSpecialShopID, ids.back()) == 0)
      SetWatched(*std::ranges::find_if(kSubTabs, [&](SubTab tab) { return Lists(tab, offer); }), false);
  }
  PlayerPrefsUtil::SaveList(CURRENT_SPECIAL_SHOPID_LIST, ids);
}

void ShopPanel::specialShopExclamationMarkCheck() {
  MarkOf(SideMenuBtnList[0])->SetActive(!std::ranges::all_of(kSubTabs, IsWatched));
}

// The room reads it for the mark on its own button.
void ShopPanel::AllWathcedCheck() {
  Prefs().Set(Common::Global::SPECIAL_SHOP_NEWITEM_ALL_WATCHED, std::ranges::all_of(kSubTabs, IsWatched) ? 1 : 0);
}
