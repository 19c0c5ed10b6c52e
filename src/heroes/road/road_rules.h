#pragma once
#include "cards/hero_road_data.h"
#include "net/records/names.h"

// What board, cost panel and popups all need to know about the squares of a road.
namespace RoadRules {
using GridType = HeroRoadData::GridType;

inline constexpr int kBloomSquare = 0;

// "HP", "ATK", "DEF", "ADVANCE", "VOICE", "STORY"; "" for anything else.
const char* NameOf(GridType);

// It raises HP, attack or defence.
bool IsStat(GridType);

// What such a square adds: 50 for {"hp":50}.
int AmountOf(const HeroRoadData::GridData&);

// The card's present value of that kind, with road and bloom.
float StatOf(const DB::UserCard&, GridType);

// The id that the server knows a square by: the card's, and the square counted from 1 in two digits.
std::int64_t SquareId(std::int64_t card, int square);

// The card's level or its limit breaks are too low.
bool IsOutOfReach(HeroRoadOpenResult);

// What the server's row says of the card's road. The board's open index follows it only while it shows an opening.
struct Progress {
  int squares = 0;  // without the bloom
  bool bloomed = false;
};

Progress ProgressOf(const DB::UserCard&);

// How many squares the board shows as open, with the bloom.
int OpenedOf(const DB::UserCard&);

// How many squares of one kind a road has, what they add, and how much of both is open.
struct Tally {
  int opened = 0;
  int count = 0;
  int openedAmount = 0;
  int amount = 0;
};

Tally TallyOf(const DB::UserCard&, const HeroRoadData&, GridType);

// The voice or story square that opens this voice or episode; null for none.
const DB::Model::HeroRoad* SquareThatGives(GridType, std::int64_t reward);
}  // namespace RoadRules
