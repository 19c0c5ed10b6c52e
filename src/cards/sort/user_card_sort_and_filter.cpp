#include "cards/sort/user_card_sort_and_filter.h"

#include <bit>

#include "app/team_info.h"
#include "cards/card_data_manager.h"
#include "cards/card_status.h"
#include "decks/change_card_popup_ui.h"
#include "net/records/cards.h"
#include "net/records/player.h"

using Utility::SortAndFilter::Order;

namespace {
using Sorter = UserCardSortAndFilter;

// Where the groups begin.
constexpr int kRarity = 0, kElement = 4, kLine = 7, kTeam = 10, kHero = 17, kEnd = 46;

constexpr std::int32_t kHeroes[kEnd - kHero] = {201, 202, 203, 204, 205, 301, 302, 303, 304, 401,
                                                402, 403, 404, 501, 502, 503, 601, 602, 603, 701,
                                                702, 801, 802, 803, 804, 805, 806, 807, 808};

// In the order of the teams' bits.
constexpr Sorter::Mask kMembers[] = {Sorter::GetAllPelmoraMemberFlag(),  Sorter::GetAllZorMemberFlag(),
                                     Sorter::GetAllVizadozuMemberFlag(), Sorter::GetAllQuenvaRMemberFlag(),
                                     Sorter::GetAllDolvineMemberFlag(),  Sorter::GetAllMarrowinMemberFlag(),
                                     Sorter::GetAllDistressMemberFlag()};

Sorter::Mask TeamBit(int index) { return Sorter::Mask(1) << (kTeam + index); }

int TeamIndexOf(Sorter::Mask hero) {
  int index = 0;
  while (index + 1 < std::ssize(kMembers) && hero > kMembers[index]) ++index;
  return index;
}

double KeyOf(HeroCardSortType type, const DB::UserCard& own, const DB::Card* card) {
  switch (type) {
    case HeroCardSortType::LV: return CardStatus::GetNowLv(&own);
    case HeroCardSortType::TEAM: return TeamInfo::GetTeamId(TeamInfo::GetTeamTypeOfHero(card->unit_id));
    case HeroCardSortType::RARITY: return card->rarity;
    case HeroCardSortType::TRUST: return own.trust;
    case HeroCardSortType::HP: return UserCardUtility::GetHP(&own, card);
    case HeroCardSortType::ATK: return double(UserCardUtility::GetAtk(&own, card));
    case HeroCardSortType::DEF: return double(UserCardUtility::GetDefense(&own, card));
    case HeroCardSortType::ADVANCE: return UserCardUtility::IsUserCardBloom(own.id, own.card_id);
    case HeroCardSortType::OVERLIMIT: return own.over_limit_count;
    default: return 0;
  }
}
}  // namespace

const char* Label(HeroCardSortType type) {
  static constexpr const char* labels[] = {"レベル順", "ヒーロー名順", "チーム順",   "レアリティ順", "信頼度順",
                                           "HP順",     "こうげき順",   "ぼうぎょ順", "開花順",       "限界突破順"};
  return labels[int(type)];
}

UserCardSortAndFilter::UserCardSortAndFilter(HeroCardSortType type) : sortType(type) {
  addFilterGroup(kRarity, kElement - 1);
  addFilterGroup(kElement, kLine - 1);
  addFilterGroup(kLine, kTeam - 1);
  addFilterGroup(kTeam, kHero - 1);
  addFilterGroup(kHero, kEnd - 1);
}

void UserCardSortAndFilter::SetSortType(HeroCardSortType type) { sortType = type; }

Sorter::Mask UserCardSortAndFilter::GetTeamFlagByMember(Mask hero) { return TeamBit(TeamIndexOf(hero)); }

Sorter::Mask UserCardSortAndFilter::GetAllMemberFlagByMember(Mask hero) { return kMembers[TeamIndexOf(hero)]; }

Sorter::Mask UserCardSortAndFilter::GetAllMemberFlagByTeam(Mask team) {
  for (int index = 0; index < std::ssize(kMembers); ++index)
    if (team == TeamBit(index)) return kMembers[index];
  return kMembers[0];
}

bool UserCardSortAndFilter::filter(const DB::Record& row, std::int64_t bit) const {
  const DB::Card* card = CardDataManager::instance().GetCard(static_cast<const DB::UserCard&>(row).card_id);
  if (!card || !std::has_single_bit(Mask(bit))) return false;
  const int place = std::countr_zero(Mask(bit));
  if (place < kElement) return card->rarity == place - kRarity + 1;
  if (place < kLine) return card->elem == place - kElement + 2;
  if (place < kTeam) return CardUtility::GetConvoy(card) == place - kLine + 1;
  if (place < kHero) return TeamInfo::GetTeamTypeOfHero(card->unit_id) == TeamType(1 << (place - kTeam));
  return place < kEnd && card->unit_id == kHeroes[place - kHero];
}

int UserCardSortAndFilter::Compare(const DB::Record& a, const DB::Record& b) const {
  const auto& left = static_cast<const DB::UserCard&>(a);
  const auto& right = static_cast<const DB::UserCard&>(b);
  const DB::Card* leftCard = CardDataManager::instance().GetCard(left.card_id);
  const DB::Card* rightCard = CardDataManager::instance().GetCard(right.card_id);
  if (!leftCard || !rightCard) return Order(!leftCard, !rightCard);

  const int order =
      sortType == HeroCardSortType::HERO_NAME
          ? CompareJapanese(TeamInfo::GetHeroNameYomi(leftCard->unit_id), TeamInfo::GetHeroNameYomi(rightCard->unit_id))
          : Order(KeyOf(sortType, left, leftCard), KeyOf(sortType, right, rightCard));
  if (order != 0) return order;
  const int tie = Order(std::pair(leftCard->unit_id, leftCard->id), std::pair(rightCard->unit_id, rightCard->id));
  return ChangeCardPopupUI::GetSortingOrder() == TableDataSortingOrder::DESCEND ? -tie : tie;
}
