#pragma once
#include "app/scene_info_manager.h"
#include "net/item_manager.h"
#include "net/records/names.h"
#include "net/records/replies.h"
#include "scout/scout_data.h"

// The draw that ScoutActScene shows.
struct ScoutActInfo : ResettableScriptableObject {
  FIELDS()

  static ScoutActInfo& Current() { return SceneInfoManager::GetSceneInfo<ScoutActInfo>(); }

  void Init();

  bool IsCoin() const { return ScoutData && ScoutData->IsCoin(); }

  Shared<::ScoutData> ScoutData;
  Shared<::GachaInfo> GachaInfo;
  std::vector<API::ScoutResult::Data> Result;
};

namespace Scout {
// One prize of a draw. With both counts 0 it is new, or no card. limit_over_count -1: a common card that can grow no
// further, and that is worth no feathers.
using Prize = API::ScoutResult::Data;

inline constexpr int SR = 3, SSR = 4;

// Null for any other prize, and when master data lack it.
DB::Card* CardOf(const Prize&);

// 1 to 4. Diamonds count as the rarest, other things as the commonest.
int GetRare(const Prize&);

// A card that the player had already, and that has grown by it.
inline bool BrokeLimit(const Prize& prize) { return prize.limit_over_count > 0 && prize.velkwin_count == 0; }

inline bool IsNew(const Prize& prize) { return prize.limit_over_count == 0 && prize.velkwin_count == 0; }

// What the screens of a draw show of it.
struct ScoutResultInfo {
  ScoutResultInfo() = default;
  explicit ScoutResultInfo(const ScoutActInfo&);

  // How many white feathers surplus cards have turned into.
  int IsConversion() const;

  bool IsLimitBreak() const;

  // White feathers that the player has now.
  static int GetVelkwinNum();

  Shared<::ScoutData> ScoutData;
  Shared<::GachaInfo> GachaInfo;
  std::vector<Prize> Result;
  std::vector<Utility::BaseItemData> ResultItem;  // one for each of them; of no kind when its row is missing
};
}  // namespace Scout
