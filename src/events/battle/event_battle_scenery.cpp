#include "events/battle/event_battle_scenery.h"
#include <fmt/format.h>
#include "assets/asset_bundle_manager.h"
#include "assets/latest_load.h"
#include "battle/stage/stage_data_manager.h"
#include "net/models.h"
#include "net/records/cards.h"
#include "net/records/events.h"
#include "net/table_manager.h"
#include "park/stage/my_room_unit.h"

REGISTER(EventBattleScenery, Component)

namespace {
constexpr int BonusOfCard = 1;  // DB::EventSpecialEffect::it_type

// That of the easiest stage; without one, the picture stays as it is.
void LoadPoster(Ref<Image> poster, std::int64_t event, StageType type) {
  const auto* quest = StageDataManager::instance().GetEventShowQuest(event, type, QuestDifficulty::Easy);
  if (!quest || quest->image_id < 1) return;
  AssetBundleManager::GetTexture(
      fmt::format("Assets/AssetBundle/Images/Event/Battle/EventBattleImage{}.png", quest->image_id), poster);
}

// The figures of the costumes that come with the event's bonus cards.
std::vector<std::string> CastOf(std::int64_t event) {
  std::vector<std::string> figures;
  for (auto& effect : TableManager<DB::EventSpecialEffect>::GetData()) {
    if (effect.event_id != event || effect.it_type != BonusOfCard) continue;
    const DB::Card* card = TableManager<DB::Card>::Get(effect.special_effect_id);
    const DB::Dress* dress = card ? TableManager<DB::Dress>::Get(card->dress_id) : nullptr;
    if (dress) figures.push_back(MyRoomUnit::FigurePath(dress->spine_id));
  }
  return figures;
}
}  // namespace

void EventBattleScenery::Show(const DB::Event& event) {
  if (std::exchange(eventID, event.id) == event.id) return;
  title->text = event.name;
  LoadPoster(showPoster, eventID, StageType::EVENT_SHOW);
  LoadPoster(bossPoster, eventID, StageType::EVENT_BOSS);
  ShowCast();
}

void EventBattleScenery::ShowCast() {
  const std::vector<std::string> figures = CastOf(eventID);
  for (std::size_t i = 0; i < places.size(); ++i) {
    places[i]->SetActive(i < figures.size());
    if (i < figures.size()) LatestLoad::Replace(places[i], figures[i]);
  }
}
