#include "events/battle/event_info.h"
#include <fmt/format.h>
#include "app/texts.h"
#include "assets/asset_bundle_manager.h"
#include "battle/stage/prepare_battle_scene.h"
#include "battle/stage/stage_data_manager.h"
#include "net/records/events.h"
#include "ui/until_text.h"

REGISTER(EventInfo, Component, OnEventBtnClicked)

void EventInfo::Initialize(const DB::Event& event) {
  et = &event;
  timeText->text = PeriodText(event);
  // The phase is that of the event that was fetched last, for all banners.
  const bool hasResults = StageDataManager::instance().GetEventBattleFlow() == EventBattleFlow::RESULT_DECLARE;
  AssetBundleManager::GetTexture(BannerPath(event, hasResults), bgImage);
}

void EventInfo::OnEventBtnClicked() { GetObject().GetAbove<PrepareBattleScene>()->OnToBattleEventBtnClicked(et->id); }

std::string EventInfo::PeriodText(const DB::Event& event) { return UntilText(event.open_end_date); }

std::string EventInfo::BannerPath(const DB::Event& event, bool hasResults) {
  const bool isBanner = Contains(event.image_id, "BnrM") && PlainName(event.image_id);
  return fmt::format("Assets/AssetBundle/Images/Banner/M/{}_{:02}.png", isBanner ? event.image_id : "BnrM2001",
                     hasResults ? 3 : 2);
}
