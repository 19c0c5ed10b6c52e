#include "events/area/reward_item_info.h"

#include <algorithm>
#include <cstdlib>

#include "assets/asset_bundle_manager.h"
#include "net/records/events.h"

namespace EventArea {
namespace {
constexpr int kCertain = 10000;

// Adds a lot to the entry of its thing, or else begins one with it.
void Add(std::vector<RewardItemInfo>& rewards, const RewardItemInfo& lot, int rate) {
  auto same = std::ranges::find_if(rewards, [&](auto& other) { return other.type == lot.type && other.id == lot.id; });
  if (same == rewards.end()) {
    rewards.push_back(lot);
  } else {
    same->SetData(rate, lot.amountMax);
    same->feverAmount += lot.feverAmount;
  }
}
}  // namespace

RewardItemInfo::RewardItemInfo(const DB::EventAttractionLevelRewardItem& row)
    : type(row.reward_type),
      id(row.reward_id),
      amountMin(row.rate >= kCertain ? row.reward_amount : 0),
      amountMax(row.reward_amount) {}

RewardItemInfo::RewardItemInfo(int type, int id, int amount, int feverAmount)
    : type(type), id(id), amountMin(amount), amountMax(amount), feverAmount(feverAmount) {}

void RewardItemInfo::SetData(int rate, int amount) {
  amountMax += amount;
  if (rate >= kCertain) amountMin = std::min(amountMin, amount);
}

void RewardItemInfo::ShowIcon(Ref<Image> image) const {
  image->picture = {};
  AssetBundleManager::GetItemTextureForID(Utility::Const::ItemType(type), id, Utility::Const::Size::S, image);
}

std::vector<RewardItemInfo> RewardItemInfo::Group(const std::vector<const DB::EventAttractionLevelRewardItem*>& rows) {
  std::vector<RewardItemInfo> rewards;
  for (const auto* row : rows) Add(rewards, RewardItemInfo(*row), row->rate);
  return rewards;
}

std::vector<RewardItemInfo> RewardItemInfo::Parse(const std::string& recieve) {
  std::vector<RewardItemInfo> rewards;
  for (std::string_view rest = recieve; !rest.empty();) {
    const std::string entry(rest.substr(0, rest.find('|')));
    rest.remove_prefix(std::min(entry.size() + 1, rest.size()));
    if (entry.empty()) continue;

    int fields[4] = {};  // an empty or absent one is 0
    std::size_t from = 0;
    for (int& field : fields) {
      field = int(std::strtol(entry.c_str() + from, nullptr, 10));
      from = std::min(entry.find(',', from), entry.size() - 1) + 1;
    }
    Add(rewards, {fields[0], fields[1], fields[2], fields[3]}, 0);
  }
  return rewards;
}
}  // namespace EventArea
