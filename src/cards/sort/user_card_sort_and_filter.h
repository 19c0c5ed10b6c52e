#pragma once
#include "ui/sort_and_filter.h"

ENUM(HeroCardSortType, LV, HERO_NAME, TEAM, RARITY, TRUST, HP, ATK, DEF, ADVANCE, OVERLIMIT)

// What the button of a list says: "レベル順".
const char* Label(HeroCardSortType type);

// Order and filter of the cards that a deck's slot is filled from. The bits of a filter, in five groups:
//   0-3 rarity   4-6 element   7-9 line   10-16 team   17-45 hero, team by team
class UserCardSortAndFilter : public DBRecordSortAndFilter {
 public:
  using Mask = std::uint64_t;

  explicit UserCardSortAndFilter(HeroCardSortType type);
  void SetSortType(HeroCardSortType type);
  bool filter(const DB::Record& row, std::int64_t bit) const override;

  // Equal cards keep the order of their heroes, whichever way the list of the deck editor runs.
  int Compare(const DB::Record& a, const DB::Record& b) const override;

  static constexpr Mask GetAllRarityFlag() { return Bits(0, 3); }

  static constexpr Mask GetAllElementFlag() { return Bits(4, 6); }

  static constexpr Mask GetAllConvoyFlag() { return Bits(7, 9); }

  static constexpr Mask GetAllTeamFlag() { return Bits(10, 16); }

  static constexpr Mask GetAllPelmoraMemberFlag() { return Bits(17, 21); }

  static constexpr Mask GetAllZorMemberFlag() { return Bits(22, 25); }

  static constexpr Mask GetAllVizadozuMemberFlag() { return Bits(26, 29); }

  static constexpr Mask GetAllQuenvaRMemberFlag() { return Bits(30, 32); }

  static constexpr Mask GetAllDolvineMemberFlag() { return Bits(33, 35); }

  static constexpr Mask GetAllMarrowinMemberFlag() { return Bits(36, 37); }

  static constexpr Mask GetAllDistressMemberFlag() { return Bits(38, 45); }

  static constexpr Mask GetAllHeroMemberFlag() { return Bits(17, 45); }

  // For the bit of one hero: that of its team, and those of all its members.
  static Mask GetTeamFlagByMember(Mask hero);
  static Mask GetAllMemberFlagByMember(Mask hero);

  // Those of the first team for anything but the bit of a team.
  static Mask GetAllMemberFlagByTeam(Mask team);

 private:
  // With both ends.
  static constexpr Mask Bits(int first, int last) { return (Mask(2) << last) - (Mask(1) << first); }

  HeroCardSortType sortType;
};
