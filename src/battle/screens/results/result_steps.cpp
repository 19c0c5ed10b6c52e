#include "battle/screens/results/result_steps.h"

#include <fmt/format.h>
#include <algorithm>
#include <cmath>

#include "assets/audio_manager.h"
#include "battle/screens/results/battle_rank_up_ui.h"
#include "battle/stage/stage_data_manager.h"
#include "net/client_api.h"
#include "net/models.h"
#include "net/own_rows.h"
#include "net/table_manager.h"

namespace ResultSteps {
const DB::Model::User& Player() {
  static const DB::Model::User nobody;
  const auto* player = OwnUser();
  return player ? *player : nobody;
}

int WidthOfRank(int rank) {
  return Utility::ClientAPI::IsTopRank(rank) ? 0 : Player().GetNeedNextRankMaxPontByRank(rank);
}

RankProgress::RankProgress(int points)
    : rank(Player().GetRank(points)),
      width(WidthOfRank(rank)),
      reached(points - (rank < 2 ? 0 : Player().GetPreNextRankPont(points))) {}

float RankProgress::Fill() const { return width > 0 ? float(reached) / float(width) : 1; }

std::string RankProgress::NextText() const {
  return width > 0 ? fmt::format("次のRANKまで{}", std::max(0, width - reached)) : "MAX";
}

std::string CountdownText(float width, float reached) {
  return width > 0 ? fmt::format("次のRANKまで{:02}", int(width - std::fmod(reached, width))) : "MAX";
}

int TrustRankOf(int trust) {
  int rank = 0;
  for (auto& row : TableManager<DB::TrustRank>::GetData())
    if (row.trust <= trust) rank = row.rank;
  return rank + 1;
}

Task ShowTrustRankUps(Ref<BattleRankUpUI> news, std::vector<TrustRankUp> rankUps) {
  std::int64_t lastSpeaker = 0;
  for (const TrustRankUp& rankUp : rankUps) {
    if (lastSpeaker != 0) AudioManager::Stop(fmt::format("VO_Rank_{}", lastSpeaker));
    lastSpeaker = rankUp.hero;
    news->OnTrustRankUp(rankUp.oldRank, rankUp.newRank, rankUp.hero);
    co_await NextTap();
    news->CloseTrustRankUp();
    co_await Frames(30);
  }
}

const DB::Model::Quest* NewSortie(const std::vector<std::int64_t>& raidsBefore) {
  for (auto& raid : TableManager<DB::UserRaid>::GetData()) {
    const auto* quest = StageDataManager::instance().GetQuest(raid.quest_id);
    if (quest && StageType(quest->type) == StageType::SORTIE && std::ranges::count(raidsBefore, raid.id) == 0)
      return quest;
  }
  return nullptr;
}

Task NextTap() {
  co_await NextFrame();
  co_await Until([] { return Pointer::Pressed(); });
}
}  // namespace ResultSteps
