#pragma once
#include "app/engine.h"
#include "net/records/names.h"
class BattleRankUpUI;

// What the results of a fought and of a skipped battle have in common.
namespace ResultSteps {
// An empty row before the login.
const DB::Model::User& Player();

// The points that a rank takes; 0 for the last one, which nobody leaves.
int WidthOfRank(int rank);

// Where so many rank points stand within their rank.
struct RankProgress {
  explicit RankProgress(int points);

  // Of the gauge, 0 to 1.
  float Fill() const;

  // "次のRANKまで120"; "MAX" at the last rank.
  std::string NextText() const;

  int rank, width, reached;
};

// The same text while the gauge runs.
std::string CountdownText(float width, float reached);

// From 1.
int TrustRankOf(int trust);

struct TrustRankUp {
  std::int64_t hero;
  int newRank, oldRank;
};

// One hero after another; each stays until a tap.
Task ShowTrustRankUps(Ref<BattleRankUpUI> news, std::vector<TrustRankUp> rankUps);

// The first sortie whose raid is none of these; null for none.
const DB::Model::Quest* NewSortie(const std::vector<std::int64_t>& raidsBefore);

// Not the tap of this frame: that one has ended whatever came before.
Task NextTap();
}  // namespace ResultSteps
