#include "cards/card_status.h"

#include <algorithm>
#include <cmath>

#include "app/const.h"
#include "app/scenes.h"
#include "app/time_info.h"
#include "cards/card_data_manager.h"
#include "events/event_utility.h"
#include "net/models.h"
#include "net/records/events.h"
#include "net/table_manager.h"

using SquareType = DB::Model::HeroRoad::SquareType;

namespace {
// Rows in order of level; a row's experience is that at which its level ends.
auto Levels() { return TableManager<DB::CardLevel>::GetData(); }

// "[1,3,5]": the curve of each value.
struct Growth {
  int hp = 0, atk = 0, def = 0;
};

Growth GrowthOf(const DB::Card& card) {
  const auto curves = NumbersIn(card.e_type);
  return curves.size() < 3 ? Growth{} : Growth{int(curves[0]), int(curves[1]), int(curves[2])};
}

// How far a level lies from the last one, 1 to 0. Experience is not capped: beyond the last level it stays 0.
float PartLeft(int level, int maxLevel) { return std::max(0.f, float(maxLevel - level) / float(maxLevel - 1)); }

// Calls f for every square that a card has opened, until it says true.
template <class F>
bool AnyOpenSquare(std::int64_t userCard, const UserCardUtility::Roads* roads, F f) {
  if (!roads) roads = &CardDataManager::instance().GetUserHeroRoads(userCard);
  for (auto* road : *roads)
    for (auto id : NumbersIn(road->hero_road_id_csv))
      if (auto* square = TableManager<DB::Model::HeroRoad>::Get(id); square && f(*square)) return true;
  return false;
}

// From opened squares, and from the bloom.
int Bonus(const DB::UserCard* userCard, SquareType kind, std::int32_t DB::CardEvolution::* value,
          const UserCardUtility::Roads* roads) {
  if (!userCard) return 0;
  int sum = UserCardUtility::getOpenedHeroRoadValue(userCard->id, int(kind), roads);
  if (UserCardUtility::IsUserCardBloom(userCard->id, userCard->card_id, roads))
    sum += CardDataManager::instance().GetEvolutionData(userCard->card_id)->*value;
  return sum;
}

const DB::Card* MasterOf(const DB::UserCard* userCard, const DB::Card* card) {
  return card || !userCard ? card : CardDataManager::instance().GetCard(userCard->card_id);
}

const DB::Unit* HeroOf(const DB::Card* card, const DB::Unit* unit) {
  return unit || !card ? unit : TableManager<DB::Unit>::Get(card->unit_id);
}

const DB::Card* CardOf(std::int64_t card) { return CardDataManager::instance().GetCard(card); }
}  // namespace

// ---- level and experience -------------------------------------------------------------------------------------------
int CardStatus::GetNowLv(const DB::UserCard* card) { return GetNowLv(card ? card->exp : 0); }

int CardStatus::GetNowLv(int exp) {
  int level = 1;
  for (auto& row : Levels()) {
    if (row.exp > exp) break;
    level = row.lv + 1;
  }
  return level;
}

int CardStatus::GetNextNeedExp(const DB::UserCard* card, int level) {
  return Levels().size() < level || level < 1 ? 0 : Levels()[level - 1].exp - card->exp;
}

int CardStatus::GetNextExp(int level) {
  if (level >= Levels().size()) return 1;  // at the top: a full gauge
  return level < 1 ? 0 : level == 1 ? Levels()[0].exp : Levels()[level - 1].exp - Levels()[level - 2].exp;
}

int CardStatus::GetNowExp(int level) {
  return Levels().empty() ? 0 : Levels()[std::clamp(level - 1, 0, Levels().size() - 1)].exp;
}

bool CardStatus::IsParfectMaximumCardLevel(int level) { return level >= Levels().size(); }

CardStatusData CardStatus::GetStatus(const DB::Card* card, int level) {
  if (!card) return {};
  const DB::UserCard* own = CardDataManager::instance().GetUserCardByCardID(card->id);
  const Growth growth = GrowthOf(*card);
  const int top = CardUtility::GetCardMaxLevel(card);
  return {GetUpStatus(card->HP, card->max_HP, level, top, growth.hp) + UserCardUtility::GetUpHp(card, own),
          GetUpStatus(card->ATK, card->max_ATK, level, top, growth.atk) + UserCardUtility::GetUpAtk(card, own),
          GetUpStatus(card->DEF, card->max_DEF, level, top, growth.def) + UserCardUtility::GetUpDefence(card, own)};
}

CardStatusData CardStatus::GetHighestStatus(const DB::Card& card) {
  using GridType = HeroRoadData::GridType;
  CardStatusData status{card.max_HP, card.max_ATK, card.max_DEF};
  const HeroRoadData* road = CardDataManager::instance().GetHeroRoadData(card.id);
  if (!road) return status;
  const DB::CardEvolution* bloom = CardDataManager::instance().GetEvolutionData(card.id);
  for (const HeroRoadData::Grid& square : road->GridList) {
    const int gain = int(TableManager<DB::Model::HeroRoad>::Get(square.GridId)->GetRewardValue());
    switch (square.GridValue.Type) {
      case GridType::HP: status.hp += gain; break;
      case GridType::ATK: status.atk += gain; break;
      case GridType::DEF: status.def += gain; break;
      case GridType::ADVANCE:
        if (bloom) status = {status.hp + bloom->HP, status.atk + bloom->ATK, status.def + bloom->DEF};
        break;
      default: break;
    }
  }
  return status;
}

int CardStatus::GetUpStatus(int min, int max, int level, int maxLevel, int curve) {
  if (maxLevel <= 1) return min;
  const float grown = float(level - 1) / float(maxLevel - 1);
  const float left = PartLeft(level, maxLevel);
  const float width = float(max - min);
  switch (curve) {
    case 1: return int(std::ceil(grown * width + float(min)));
    case 2: return int(std::floor(std::pow(left, 1.19f) * -width + float(max)));
    case 3: return int(std::floor(std::pow(left, 1.35f) * -width + float(max)));
    case 4: return int(std::ceil(std::pow(grown, 1.2f) * width + float(min)));
    case 5: return int(std::ceil(std::pow(grown, 1.4f) * width + float(min)));
    default: return min + int(width / float(maxLevel) * float(level - 1));
  }
}

// ---- what battles, power and decks count with -----------------------------------------------------------------------
int UserCardUtility::GetUserCardLevel(const DB::UserCard* card) { return CardStatus::GetNowLv(card); }

int UserCardUtility::GetUserCardLevel(int exp) { return CardStatus::GetNowLv(exp); }

int UserCardUtility::GetMaxExp(const DB::UserCard* card) { return CardStatus::GetNextExp(CardStatus::GetNowLv(card)); }

float UserCardUtility::GetStatusValue(int curve, int level, int maxLevel, float min, float max) {
  if (maxLevel <= 1) return min;
  const float grown = float(level - 1) / float(maxLevel - 1);
  const float left = PartLeft(level, maxLevel);
  switch (curve) {
    case 1: return std::ceil((max - min) * (std::floor(grown * 100000) / 100000) + min);
    case 2: return std::floor((min - max) * std::pow(left, 1.19f) + max);
    case 3: return std::floor((min - max) * std::pow(left, 1.35f) + max);
    case 4: return std::ceil((max - min) * std::pow(grown, 1.2f) + min);
    case 5: return std::ceil((max - min) * std::pow(grown, 1.4f) + min);
    default: return min + (max - min) * std::clamp(grown, 0.f, 1.f);
  }
}

int UserCardUtility::GetHP(const DB::Card* card, int level) {
  return int(GetStatusValue(GrowthOf(*card).hp, level, CardUtility::GetCardMaxLevel(card), float(card->HP),
                            float(card->max_HP)));
}

float UserCardUtility::GetAtk(const DB::Card* card, int level) {
  return std::trunc(GetStatusValue(GrowthOf(*card).atk, level, CardUtility::GetCardMaxLevel(card), float(card->ATK),
                                   float(card->max_ATK)));
}

float UserCardUtility::GetDefense(const DB::Card* card, int level) {
  return std::trunc(GetStatusValue(GrowthOf(*card).def, level, CardUtility::GetCardMaxLevel(card), float(card->DEF),
                                   float(card->max_DEF)));
}

int UserCardUtility::GetHP(const DB::UserCard* own, const DB::Card* card, const Roads* roads) {
  card = MasterOf(own, card);
  return card ? GetHP(card, GetUserCardLevel(own)) + GetUpHp(card, own, roads) : 0;
}

float UserCardUtility::GetAtk(const DB::UserCard* own, const DB::Card* card, const Roads* roads) {
  card = MasterOf(own, card);
  return card ? GetAtk(card, GetUserCardLevel(own)) + float(GetUpAtk(card, own, roads)) : 0;
}

float UserCardUtility::GetDefense(const DB::UserCard* own, const DB::Card* card, const Roads* roads) {
  card = MasterOf(own, card);
  return card ? GetDefense(card, GetUserCardLevel(own)) + float(GetUpDefence(card, own, roads)) : 0;
}

int UserCardUtility::GetUpHp(const DB::Card*, const DB::UserCard* own, const Roads* roads) {
  return Bonus(own, SquareType::HP, &DB::CardEvolution::HP, roads);
}

int UserCardUtility::GetUpAtk(const DB::Card*, const DB::UserCard* own, const Roads* roads) {
  return Bonus(own, SquareType::ATK, &DB::CardEvolution::ATK, roads);
}

int UserCardUtility::GetUpDefence(const DB::Card*, const DB::UserCard* own, const Roads* roads) {
  return Bonus(own, SquareType::DEF, &DB::CardEvolution::DEF, roads);
}

int UserCardUtility::getOpenedHeroRoadValue(std::int64_t userCard, int squareType, const Roads* roads) {
  int sum = 0;
  AnyOpenSquare(userCard, roads, [&](const DB::Model::HeroRoad& square) {
    if (square.square_type == squareType) sum += int(square.GetRewardValue());
    return false;
  });
  return sum;
}

float UserCardUtility::GetPower(const DB::UserCard* own) {
  const DB::Card* card = MasterOf(own, nullptr);
  if (!card) return 0;
  const float hp = float(GetHP(own, card));
  const float atk = GetAtk(own, card);
  const float def = GetDefense(own, card);
  return std::ceil(hp * .1f + (atk * float(card->CRI) * .01f + atk) * 2 + (def + def) + float(card->AGL) * .01f * 2000);
}

bool UserCardUtility::IsUserCardBloom(std::int64_t userCard, std::int64_t card, const Roads* roads) {
  const DB::CardEvolution* evolution = CardDataManager::instance().GetEvolutionData(card);
  return evolution && AnyOpenSquare(userCard, roads, [&](const DB::Model::HeroRoad& square) {
    return SquareType(square.square_type) == SquareType::ADVANCE && square.card_id == evolution->card_id;
  });
}

// ---- the card and its hero ------------------------------------------------------------------------------------------
int CardUtility::GetCardMaxLevel(const DB::Card* card) {
  return card ? card->max_level + card->limit_count * Utility::Const::OVERLIMIT_UPLV : 0;
}

int CardUtility::GetCardMaxLevel(std::int64_t card) { return GetCardMaxLevel(CardOf(card)); }

int CardUtility::GetCurrentMaxLevel(const DB::Card& card, const DB::UserCard& own) {
  return card.max_level + own.over_limit_count * Utility::Const::OVERLIMIT_UPLV;
}

bool CardUtility::IsLimitBreakMax(const DB::Card& card, const DB::UserCard& own) {
  return own.over_limit_count >= card.limit_count;
}

std::string CardUtility::GetRareString(const DB::Card* card, const DB::UserCard* own) {
  static constexpr const char* labels[] = {"N", "R", "SR", "SSR"};
  if (!card || card->rarity < 1 || card->rarity > 4) return "N";
  if (!own) own = CardDataManager::instance().GetUserCardByCardID(card->id);
  const bool bloomed = own && UserCardUtility::IsUserCardBloom(own->id, card->id);
  return std::string(labels[card->rarity - 1]) + (bloomed ? "+" : "");
}

std::string CardUtility::GetRareString(std::int64_t card) { return GetRareString(CardOf(card)); }

int CardUtility::GetConvoy(const DB::Card* card, const DB::Unit* unit) {
  return (unit = HeroOf(card, unit)) ? unit->line_id : 1;
}

int CardUtility::GetConvoy(std::int64_t card) { return GetConvoy(CardOf(card)); }

int CardUtility::GetBattleOrder(const DB::Card* card, const DB::Unit* unit) {
  return (unit = HeroOf(card, unit)) ? unit->battle_order : 101;
}

int CardUtility::GetBattleOrder(std::int64_t card) { return GetBattleOrder(CardOf(card)); }

int CardUtility::GetTeamID(const DB::Card* card, const DB::Unit* unit) {
  return (unit = HeroOf(card, unit)) ? unit->team_id : 0;
}

int CardUtility::GetTeamID(std::int64_t card) { return GetTeamID(CardOf(card)); }

bool CardUtility::IsOnOffer(const DB::Card& card) {
  constexpr int kHeroCard = 1;
  const DateTime now = TimeInfo::NowData();
  return card.type == kHeroCard && card.open_at <= now && now <= card.close_at;
}

// Events of the park and of the stage run side by side and favour different cards: on the screens of the one, the
// other's win nothing.
static bool CountsHere(const DB::Event& event) {
  const std::string scene = Scenes::Active();
  const bool ofPark = EventKind(event.kind) == EventKind::Area;
  const bool inPark = scene == ClassName<EventAreaTopScene>() || scene == ClassName<EventAreaScene>();
  return inPark ? ofPark : !(ofPark && scene == ClassName<PrepareBattleScene>());
}

bool CardUtility::GetEspecialEffect(const DB::Card* card) {
  const DateTime now = TimeInfo::NowData();
  for (auto& event : TableManager<DB::Event>::GetData()) {
    if (event.open_start_date > now || now >= event.open_end_date || !CountsHere(event)) continue;
    for (auto& effect : TableManager<DB::EventSpecialEffect>::GetData())
      if (effect.event_id == event.id &&
          (effect.special_effect_id == card->id || effect.special_effect_id == card->unit_id) &&
          (effect.rarity_range == 0 || effect.rarity_range <= card->rarity))
        return true;
  }
  return false;
}
