#include "rewards/missions/mission_widgets.h"

#include <fmt/format.h>

#include <algorithm>

#include "assets/asset_bundle_manager.h"
#include "events/event_utility.h"
#include "net/records/events.h"
#include "net/records/items.h"
#include "net/table_manager.h"
#include "rewards/missions/mission_panel.h"
#include "ui/until_text.h"

REGISTER(MissionBadge, Component)
REGISTER(MissionEventBannerNode, Component, OnClick)
REGISTER(MissionEventBanner, Component)
REGISTER(MissionItem, Component)

namespace {
// Missions of battles and areas stay while the event's rewards can be fetched.
DateTime VisibleUntil(const DB::Event& event) {
  const EventKind kind = EventKind(event.kind);
  const bool hasRewardPeriod = kind == EventKind::Battle || kind == EventKind::Area;
  return hasRewardPeriod ? EventUtility::GetEventRewardDate(event.open_end_date, kind) : event.open_end_date;
}
}  // namespace

void MissionBadge::Set(int clearNum) {
  GetObject().SetActive(clearNum > 0);
  threeDegitsText->GetObject().SetActive(clearNum >= BADGE_DEGIT_CHANGE_BORDER);
  twoDegitsText->GetObject().SetActive(clearNum < BADGE_DEGIT_CHANGE_BORDER);
  twoDegitsText->text = std::to_string(clearNum);
}

void MissionEventBannerNode::Show(MissionInfo::Type type, std::int64_t eventID, int eventNum, bool isActive) {
  const auto* event = type == MissionInfo::Type::BEGINNER ? nullptr : TableManager<DB::Event>::Get(eventID);
  time->text = event ? UntilText(VisibleUntil(*event)) : "";
  time->GetObject().Parent()->SetActive(event != nullptr);
  focusFrm->SetActive(isActive && eventNum > 1);
  Get<Button>()->SetEnabled(!isActive);

  const std::string picture = event ? event->image_id : "BnrMBeginnerMission";
  AssetBundleManager::GetTexture(fmt::format("Assets/AssetBundle/Images/Banner/M/{}.png", picture), banner,
                                 {this, [this] { banner->GetObject().SetActive(true); }});
}

void MissionEventBannerNode::OnClick() {
  GetObject().GetAbove<MissionPanel>()->OnClickEventButton(GetObject().Index());
}

void MissionEventBanner::Show(MissionInfo::Type type, const std::vector<std::int64_t>& eventIDList, int chosen) {
  Object& row = bannerNodeParent->GetObject();
  const int count = int(eventIDList.size());
  while (row.ChildCount() < count) Copy(pattern, row);

  // More events than fit share the room.
  const float pitch = pattern->Get<Rect>()->size.x + row.Get<Row>()->gap.x;
  const float scale = std::min(1.f, Get<Rect>()->Size().x / (pitch * float(count)));
  row.SetLocalScale({scale, scale, 1});

  for (int i = 0; i < row.ChildCount(); ++i) {
    row.Child(i)->SetActive(i < count);
    if (i < count) row.Child(i)->Get<MissionEventBannerNode>()->Show(type, eventIDList[i], count, i == chosen);
  }
}

void MissionItem::SetMissionData(const DB::Mission& mission, const std::vector<DB::Item*>& items) {
  const auto item = std::ranges::find(items, mission.id, &DB::Item::id);
  title->text = mission.detail;
  reward->text = item != items.end() ? (*item)->name : "";
  challengeOn->SetActive(true);
  challengeOff->SetActive(false);
}
