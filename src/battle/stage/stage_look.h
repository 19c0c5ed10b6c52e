#pragma once
#include "app/engine.h"
#include "net/client_api.h"
#include "net/records/names.h"

// What lists, popups and results show of a stage in the same way.
namespace StageLook {
// The child that is named after the quest's difficulty: "Battle/Stage/Difficulty".
void ShowDifficulty(Ref<Object> icons, const DB::Model::Quest& quest);

// "#8ceec0"; empty above HARD.
const char* DifficultyColour(int difficulty);

// The quest's name behind the mark of its event, of its team, or of the joint shows: "Battle/Stage/Title".
void ShowTitle(Ref<Object> variants, const DB::Model::Quest& quest);

// The same behind the mark whose name holds `mark`.
void ShowTitle(Ref<Object> variants, const std::string& mark, const DB::Model::Quest& quest);

// Paths of posters by their numbers.
std::string PosterPath(int image);
std::string EventPosterPath(int image);

// The poster of a boss who is there.
void ShowBossPoster(Ref<Image> poster, const DB::Model::Quest& quest);

// Added to the number of a special boss's poster while he is there.
inline constexpr int PosterOfPresentBoss = 1000;

// For quests that name no poster.
inline constexpr int PlainPoster = 110002, PlainEventShowPoster = 211001, PlainEventBossPoster = 220501;

// icons: for half the cost and for a quarter of it.
void ShowBoostIcon(const std::vector<Ref<Object>>& icons, Utility::ClientAPI::BoostType boost);

// What a quest costs at that place now, in battle points, with the mark of the boost that lowers it. The tutorial knows
// no boosts.
int ShowBoostedCost(Utility::ClientAPI::BoostParentObject place, int cost, const std::vector<Ref<Object>>& icons);

// A special boss, and the same figure once more in the colour and material of `shadow`.
void ShowBossStand(const std::string& bossStand, Ref<Image> figure, Ref<Image> shadow);

// "12/40": the player's battle points.
std::string BpText();

// The cost of the quest that is being prepared; orange while a boost lowers it.
std::string CostText();

// The event whose story and pictures this one uses: that of its first run.
std::int64_t OriginOf(std::int64_t event);
}  // namespace StageLook
