// Order and filter of the cards that a deck's slot is filled from.
#include "cards/card_data_manager.h"
#include "cards/card_status.h"
#include "cards/sort/hero_card_sort_filter_data.h"
#include "decks/change_card_popup_ui.h"
#include "net/records/cards.h"
#include "net/records/player.h"
#include "net/table_manager.h"

REGISTER(HeroCardSortAndFilterUI, Component, OnOkBtnClicked, OnCancelBtnClicked, OnResetBtnClicked)

void HeroCardSortAndFilterUI::Initialize(Callback<void(HeroCardSortType, std::int64_t)> chosen,
                                         Callback<void()> cancelled) {
  chosen_ = chosen;
  cancelled_ = cancelled;
}

void HeroCardSortAndFilterUI::OnOkBtnClicked() {
  chosen_(HeroCardSortType::LV, -1);
  OnCancelBtnClicked();
}

void HeroCardSortAndFilterUI::OnCancelBtnClicked() {
  GetObject().SetActive(false);
  cancelled_();
}

void HeroCardSortAndFilterUI::OnResetBtnClicked() {}

// ---- rows of the data store -----------------------------------------------------------------------------------------
namespace {
constexpr std::int32_t kHeroes[] = {201, 202, 203, 204, 205, 301, 302, 303, 304, 401, 402, 403, 404, 501, 502,
                                    503, 601, 602, 603, 701, 702, 801, 802, 803, 804, 805, 806, 807, 808};

const DB::Unit* HeroOf(const DB::Card* card) { return card ? TableManager<DB::Unit>::Get(card->unit_id) : nullptr; }

int Order(double a, double b) { return a < b ? -1 : a > b; }
}  // namespace

UserCardSortAndFilter::UserCardSortAndFilter(HeroCardSortType type) : type_(type) {
  // Rarity, element, line, team, hero.
  for (auto [first, last] : {std::pair{0, 3}, {4, 6}, {7, 9}, {10, 16}, {17, 45}}) addFilterGroup(first, last);
}

void UserCardSortAndFilter::SetSortType(HeroCardSortType type) { type_ = type; }

bool UserCardSortAndFilter::filter(const DB::Record& row, std::int64_t bit) const {
  const DB::Card* card = CardDataManager::instance().GetCard(static_cast<const DB::UserCard&>(row).card_id);
  if (!card) return false;
  int place = 0;
  while (place < 63 && (std::int64_t(1) << place) != bit) ++place;
  if (place <= 3) return card->rarity == place + 1;
  if (place <= 6) return card->elem == place - 2;
  if (place <= 9) return CardUtility::GetConvoy(card) == place - 6;
  if (place <= 16) return CardUtility::GetTeamID(card) == place - 8;
  return place <= 45 && card->unit_id == kHeroes[place - 17];
}

int UserCardSortAndFilter::Compare(const DB::Record& a, const DB::Record& b) const {
  const auto &left = static_cast<const DB::UserCard&>(a), &right = static_cast<const DB::UserCard&>(b);
  const DB::Card *leftCard = CardDataManager::instance().GetCard(left.card_id),
                 *rightCard = CardDataManager::instance().GetCard(right.card_id);
  if (!leftCard || !rightCard) return Order(!leftCard, !rightCard);
  auto value = [&](const DB::UserCard& own, const DB::Card* card) -> double {
    switch (type_) {
      case HeroCardSortType::LV: return CardStatus::GetNowLv(&own);
      case HeroCardSortType::TEAM: return CardUtility::GetTeamID(card);
      case HeroCardSortType::RARITY: return card->rarity;
      case HeroCardSortType::TRUST: return own.trust;
      case HeroCardSortType::HP: return UserCardUtility::GetHP(&own, card);
      case HeroCardSortType::ATK: return double(UserCardUtility::GetAtk(&own, card));
      case HeroCardSortType::DEF: return double(UserCardUtility::GetDefense(&own, card));
      case HeroCardSortType::ADVANCE: return UserCardUtility::IsUserCardBloom(own.id, own.card_id);
      case HeroCardSortType::OVERLIMIT: return own.over_limit_count;
      default: return 0;
    }
  };
  int order = 0;
  if (type_ == HeroCardSortType::HERO_NAME) {
    const DB::Unit *one = HeroOf(leftCard), *other = HeroOf(rightCard);
    if (one && other) order = CompareJapanese(one->yomi_l + one->yomi_f, other->yomi_l + other->yomi_f);
  } else {
    order = Order(value(left, leftCard), value(right, rightCard));
  }
  if (order) return order;
  // Equal cards keep the order of the heroes, whichever way the list runs.
  order = Order(leftCard->unit_id, rightCard->unit_id);
  if (!order) order = Order(double(leftCard->id), double(rightCard->id));
  return ChangeCardPopupUI::GetSortingOrder() == TableDataSortingOrder::DESCEND ? -order : order;
}
