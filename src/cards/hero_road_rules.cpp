// The half of CardDataManager that knows the growth roads: their boards, what is open, and what opening costs.
#include <algorithm>

#include "app/task_manager.h"
#include "cards/card_data_manager.h"
#include "cards/card_status.h"
#include "net/api_manager.h"
#include "net/item_manager.h"
#include "net/models.h"
#include "net/records/events.h"
#include "net/table_manager.h"

using Utility::Const::ItemType;

namespace {
// Where the hero stands before anything is open: the card's id followed by "01".
std::int64_t StartSquareOf(std::int64_t card) { return card * 100 + 1; }

HeroRoadData::GridData RewardOf(const DB::Model::HeroRoad& row) {
  using GridType = HeroRoadData::GridType;
  const auto type = GridType(row.square_type - 1);
  switch (type) {
    case GridType::ADVANCE: return {type, "", ""};
    case GridType::VOICE: return {type, "ボイス名称", ""};
    case GridType::STORY:
      if (const auto* episode = TableManager<DB::StoryEpisode>::Get(row.GetRewardValue()))
        return {type, episode->scenario, episode->title};
      return {type, "ストーリー名称", ""};
    default: return {type, row.reward_value, ""};
  }
}

HeroRoadData::Grid GridOf(const DB::Model::HeroRoad& row) {
  return {.GridId = row.id,
          .GridValue = RewardOf(row),
          .ItemCostList = HeroRoadData::ParseItemCosts(row.consume_gem),
          .NeedCardLevel = row.card_level,
          .NeedCardAdvanceNum = row.limit_over_count,
          .DiamondCost = row.consume_dia,
          .PosX = row.x};
}

void AddCost(CardDataManager::Cost& sum, const HeroRoadData::Grid& square) {
  sum.cardLv = std::max(sum.cardLv, square.NeedCardLevel);
  sum.cardAdvanceLv = std::max(sum.cardAdvanceLv, square.NeedCardAdvanceNum);
  sum.diamondCost += square.DiamondCost;
  for (const HeroRoadData::ItemCost& item : square.ItemCostList) {
    const auto listed = std::ranges::find(sum.itemCostList, item.ItemID, &HeroRoadData::ItemCost::ItemID);
    if (listed == sum.itemCostList.end())
      sum.itemCostList.push_back(item);
    else
      listed->Num += item.Num;
  }
}
}  // namespace

std::vector<HeroRoadData::ItemCost> HeroRoadData::ParseItemCosts(std::string_view text) {
  std::vector<ItemCost> costs;
  for (auto open = text.find('[', 1); open != text.npos;) {
    const auto close = text.find(']', open);
    if (close == text.npos) break;
    const auto pair = NumbersIn(text.substr(open, close - open));
    if (pair.size() >= 2) costs.push_back({std::uint32_t(pair[0]), int(pair[1])});
    open = text.find('[', close);
  }
  return costs;
}

// ---- boards ---------------------------------------------------------------------------------------------------------
void CardDataManager::BuildBoards() {
  // Emptied in place: a screen may hold its card's board.
  for (auto& [card, board] : HeroRoadDataDict) board.GridList.clear();
  for (auto& card : TableManager<DB::Card>::GetData()) HeroRoadDataDict.try_emplace(card.id);
  for (auto& row : TableManager<DB::Model::HeroRoad>::GetData()) {
    const auto board = HeroRoadDataDict.find(row.card_id);
    if (board != HeroRoadDataDict.end()) board->second.GridList.push_back(GridOf(row));
  }
}

const HeroRoadData* CardDataManager::GetHeroRoadData(std::int64_t card) {
  if (boardTables_.Changed()) BuildBoards();
  const auto found = HeroRoadDataDict.find(card);
  return found == HeroRoadDataDict.end() ? nullptr : &found->second;
}

const HeroRoadData::Grid* CardDataManager::FindSquare(std::int64_t card, int square) {
  const HeroRoadData* board = GetHeroRoadData(card);
  if (!board || square < 0 || square >= std::ssize(board->GridList)) return nullptr;
  return &board->GridList[std::size_t(square)];
}

std::int64_t CardDataManager::GetHeroRoadID(std::int64_t card, int square) {
  const HeroRoadData::Grid* grid = FindSquare(card, square);
  return grid ? grid->GridId : 0;
}

// ---- what is open ---------------------------------------------------------------------------------------------------
Task CardDataManager::GetUserCardData() {
  instance().FollowAccount();
  if (!instance().allHeroRoadUpdated) {
    const auto arrived = [] {
      instance().allHeroRoadUpdated = true;
      instance().UpdateCardDataInst();
    };
    co_await TaskManager::StartCoroutine(APIManager::Get("hero_road/get_all", {anyone, arrived}));
  }
  co_await NextFrame();
}

void CardDataManager::FollowAccount() {
  if (!account_.Changed()) return;
  allHeroRoadUpdated = false;
  UpdateCardDataInst();
}

void CardDataManager::UpdateCardDataInst() {
  HeroRoadOpenInfoDict.clear();
  const std::int64_t me = APIManager::UserId();
  for (auto& own : TableManager<DB::UserCard>::GetData()) {
    const auto& roads = GetUserHeroRoads(own.id);
    if (own.user_id != me || roads.empty()) continue;
    auto opened = NumbersIn(roads.front()->hero_road_id_csv);
    std::erase(opened, StartSquareOf(own.card_id));
    HeroRoadOpenInfoDict[own.id] = int(opened.size());
  }
}

int CardDataManager::GetHeroRoadIndex(std::int64_t userCard) {
  FollowAccount();
  const auto found = HeroRoadOpenInfoDict.find(userCard);
  return found == HeroRoadOpenInfoDict.end() ? 0 : found->second;
}

void CardDataManager::SetHeroRoadOpenIndex(std::int64_t userCard, int square) {
  FollowAccount();
  HeroRoadOpenInfoDict[userCard] = square;
  SendCardCallback(userCard, CardOperation::HERO_ROAD_OPEN_INDEX_CHANGED);
}

bool CardDataManager::IsHeroRoadOpen(const DB::UserCard& own, int square) {
  return square != 0 && GetHeroRoadIndex(own.id) >= square;
}

// ---- opening --------------------------------------------------------------------------------------------------------
HeroRoadOpenResult CardDataManager::GetStatusLimit(const DB::UserCard& own, int square) {
  if (IsHeroRoadOpen(own, square)) return HeroRoadOpenResult::FAILURE_OPENED;
  const HeroRoadData::Grid* grid = FindSquare(own.card_id, square);
  if (!grid) return HeroRoadOpenResult::FAILURE;
  if (own.over_limit_count < grid->NeedCardAdvanceNum) return HeroRoadOpenResult::FAILURE_CARD_ADVANCE_LEVEL;
  if (UserCardUtility::GetUserCardLevel(&own) < grid->NeedCardLevel) return HeroRoadOpenResult::FAILURE_CARD_LEVEL;
  return HeroRoadOpenResult::SUCCESS;
}

HeroRoadOpenResult CardDataManager::CanOpen(const DB::UserCard& own, int square, bool useDiamond) {
  const HeroRoadOpenResult gate = GetStatusLimit(own, square);
  if (gate != HeroRoadOpenResult::SUCCESS) return gate;
  const Cost cost = GetTotalCost(own, square);
  itemCostList = cost.itemCostList;
  return GetItemCheck(own, square, useDiamond, cost.diamondCost);
}

HeroRoadOpenResult CardDataManager::GetItemCheck(const DB::UserCard&, int, bool useDiamond, int diamondCost) const {
  using namespace Utility;
  if (useDiamond && ItemManager::GetNum(ItemType::DIA, ItemManager::DiamondID) < diamondCost)
    return HeroRoadOpenResult::FAILURE_DIAMOND;
  for (const HeroRoadData::ItemCost& item : itemCostList)
    if (ItemManager::GetNum(ItemType::ITEM, item.ItemID) < item.Num) return HeroRoadOpenResult::FAILURE_ITEM;
  return HeroRoadOpenResult::SUCCESS;
}

CardDataManager::Cost CardDataManager::GetTotalCost(const DB::UserCard& own, int square) {
  Cost sum;
  for (int i = GetHeroRoadIndex(own.id) + 1; i <= square; ++i) {
    const HeroRoadData::Grid* grid = FindSquare(own.card_id, i);
    if (!grid) break;
    AddCost(sum, *grid);
  }
  return sum;
}

HeroRoadData::Grid CardDataManager::GetTotalItemNum(const DB::UserCard& own, int square) {
  const HeroRoadData::Grid* grid = FindSquare(own.card_id, square);
  if (!grid) return {};
  HeroRoadData::Grid target = *grid;
  if (square > GetHeroRoadIndex(own.id)) target.ItemCostList = GetTotalCost(own, square).itemCostList;
  return target;
}

CardDataManager::Need CardDataManager::GetNeddItemNum(const DB::UserCard& own, int beforeSquare) {
  return GetTotalCost(own, beforeSquare - 1);
}
