#include "battle/stage/list/event_standing_ui.h"
#include <fmt/format.h>
#include "assets/asset_bundle_manager.h"
#include "battle/stage/stage_data_manager.h"
#include "battle/stage/stage_look.h"
#include "net/find_rows.h"
#include "net/records/items.h"

REGISTER(EventStandingUI, Component)

namespace {
const DB::Item* TicketOf(std::int64_t event) {
  const std::int64_t origin = StageLook::OriginOf(event);
  return FindRow<DB::Item>([&](auto& item) { return item.event_id == origin; });
}
}  // namespace

void EventStandingUI::Show(std::int64_t event) {
  const auto& stages = StageDataManager::instance();
  const int place = stages.GetEventRanking(event);
  EventRankText->text = place == 0 ? "-" : std::to_string(place);
  EventPointText->text = std::to_string(stages.GetEventPoint(event));
  EventTicketNumText->text = std::to_string(stages.GetEventTicketNum(event));
  if (const DB::Item* ticket = TicketOf(event))
    AssetBundleManager::GetTexture(
        fmt::format("Assets/AssetBundle/Images/Event/Battle/EventTicketIcon{}.png", ticket->image_id),
        EventTicketIconImage);
  if (!BonusPointNumText) return;
  const float bonus = stages.GetEventSpecialEffect(event);
  BonusPointNumText->GetObject().Parent()->SetActive(bonus > 0);
  BonusPointNumText->text = std::to_string(int(bonus));
}
