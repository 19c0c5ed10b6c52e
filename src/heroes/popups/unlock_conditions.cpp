#include "heroes/popups/unlock_conditions.h"

#include <fmt/format.h>

#include "app/team_info.h"
#include "heroes/road/road_rules.h"
#include "net/models.h"
#include "net/records/events.h"
#include "net/table_manager.h"

REGISTER(UnlockConditionPopup, Component)
REGISTER(PopUpEpisodeBloom, UnlockConditionPopup)
REGISTER(PopUpStoryBloom, UnlockConditionPopup)
REGISTER(PopUpVoiceBloom, UnlockConditionPopup)

using RoadRules::GridType;

namespace {
constexpr int kOpenedByRoad = 1, kOpenedByTrust = 2;  // DB::Voice::open_type
constexpr const char* kUnknown = "開放条件はまだひみつです";

std::string RoadCondition(GridType kind, std::int64_t reward, const char* thing) {
  const DB::Model::HeroRoad* square = RoadRules::SquareThatGives(kind, reward);
  const DB::Card* card = square ? TableManager<DB::Card>::Get(square->card_id) : nullptr;
  if (!card) return kUnknown;
  return fmt::format("・<color=#3559ABFF>{} <color=#0D274CFF>{} のヒーローロードで{}を開放</color>", card->name,
                     TeamInfo::GetHeroName(card->unit_id), thing);
}

std::string VoiceCondition(const DB::Voice& voice) {
  if (voice.open_type == kOpenedByRoad) return RoadCondition(GridType::VOICE, voice.id, "ボイス");
  const DB::TrustRank* rank =
      voice.open_type == kOpenedByTrust ? TableManager<DB::TrustRank>::Get(voice.open_id) : nullptr;
  return rank ? fmt::format("【信頼度RANK{}到達】", rank->rank) : kUnknown;
}
}  // namespace

void UnlockConditionPopup::Show(const char* title, const std::string& condition) {
  titleName->text = title;
  detailText->text = "以下の条件を達成すると開放されます";
  contentTextUp->text = condition;
  contentTextDown->text.clear();
}

void PopUpEpisodeBloom::Initialize(const DB::StoryEpisode& episode) {
  Show("エピソード開放条件", RoadCondition(GridType::STORY, episode.id, "エピソード"));
}

void PopUpStoryBloom::Initialize(const DB::StoryHero& story) {
  const DB::TrustRank* rank = TableManager<DB::TrustRank>::Get(story.trust_rank_id);
  Show("ストーリー開放条件",
       rank ? fmt::format("・{}の信頼度RANKを{}以上にする", TeamInfo::GetHeroName(story.unit_id), rank->rank)
            : kUnknown);
}

void PopUpVoiceBloom::Initialize(const DB::Voice& voice) { Show("ボイス開放条件", VoiceCondition(voice)); }
