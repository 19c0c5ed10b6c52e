#include "rewards/mission_notice.h"

#include "app/feature_hooks.h"
#include "app/scene_cover.h"
#include "app/texts.h"
#include "assets/audio_manager.h"
#include "events/area/event_area_ui_manager.h"
#include "events/event_utility.h"
#include "home/shell/footer_panel.h"
#include "home/shell/header_controller.h"
#include "net/detail_base.h"
#include "net/records/items.h"
#include "net/records/player.h"
#include "net/table_manager.h"
#include "rewards/mission_info.h"
#include "ui/pop_up_manager.h"

REGISTER(MissionNotice, Component)

namespace {
constexpr float kSecondsShown = 5;  // as long as the clip "mission-notice"
constexpr float kSecondsToRead = 2;
constexpr float kSecondsOfCalm = 2;

Lasting<bool, true> isEnableNotice, isShowNotice, isAbsoluteNotice;
Lasting<Holds> ignoring;

// Behind whatever is open as a popup, also behind those that a screen keeps itself.
bool IsBlurred(Ref<Object> strip) {
  Ref<Canvas> canvas = strip->GetBelow<Canvas>();
  return canvas && canvas->camera && canvas->camera->blur > 0;
}

// It has its place above the footer. Battles, draws, stories and results have none, and a popup or an act wants to be
// seen: what is cleared there is told afterwards.
bool MayShow() {
  const Ref<FooterPanel> footer = HeaderController::footer;
  const bool hasPlace =
      footer && footer->GetObject().ActiveInTree() && !footer->TouchesHeld() && !IsBlurred(footer->GetObject());
  return *isShowNotice && hasPlace && PopUpManager::GetOpenPopUpCount() == 0 && !SceneCover::IsNeeded();
}

// Until it has had its place for so long.
Task UntilFree(float seconds) {
  for (double since = Clock::realTime; !MayShow() || Clock::realTime - since < seconds; co_await NextFrame())
    if (!MayShow()) since = Clock::realTime;
}

void RefreshEventBadge() {
  if (Scenes::Active() != "EventAreaScene") return;
  if (auto area = Find<EventArea::EventAreaUIManager>()) area->SetMissionIcon(EventUtility::GetEventId());
}
}  // namespace

void MissionNotice::Create() {
  if (instance()) return;
  Ref<Object> notice = Copy(Templates::Get("Common/ClearReport"));
  notice->Persist();
}

Hold MissionNotice::Ignore() { return ignoring->Take(); }

void MissionNotice::SetEnableNotice(bool on) { *isEnableNotice = on; }

void MissionNotice::SetShowNotice(bool on) { *isShowNotice = on; }

void MissionNotice::SetAbsoluteNotice(bool on) {
  *isAbsoluteNotice = on;
  if (instance()) instance()->DestroyNoticeList();
}

void MissionNotice::DestroyNoticeList() {
  missionIDList.clear();
  canvas->SetActive(false);
}

void MissionNotice::CheckMission(const std::vector<std::string>& cleared) {
  Ref<MissionNotice> notice = instance();
  if (!*isEnableNotice || ignoring->Any() || !notice) return;
  for (auto& id : cleared) {
    const auto* mission = TableManager<DB::UserMission>::Get(id);
    if (mission && MissionInfo::Status(mission->status) == MissionInfo::Status::COMPLETED)
      notice->missionIDList.push_back(mission->id);
  }
  if (!notice->missionIDList.empty() && !notice->showing_.Running())
    notice->showing_ = notice->StartTask(notice->ShowAll());
}

Task MissionNotice::ShowAll() {
  double seen = 0;  // for so long the first of them was there before popups cut it short
  for (;;) {
    // Whoever is on his way through popups would see it slide in after each of them.
    co_await UntilFree(seen > 0 ? kSecondsOfCalm : 0);
    if (missionIDList.empty() || !*isAbsoluteNotice) co_return;
    const std::int64_t id = missionIDList.front();
    const auto* own = TableManager<DB::UserMission>::Get(id);
    const auto* mission = own ? TableManager<DB::Mission>::Get(own->mission_id) : nullptr;
    missionIDList.pop_front();
    if (!mission) continue;
    const auto words = Utility::ValuePurse::DetailData(mission->detail, mission->value, mission->cls_name);
    detail->text = ReplaceAll(words->GetDetail(), "　", "\n");  // the task, and what a hero says to it
    canvas->SetActive(true);
    AudioManager::PlayOnRom("Sound_OnROM", "SE_01STR_0004_Tutorial_Stamp");
    const double since = Clock::realTime;
    co_await Until([since] { return Clock::realTime - since >= kSecondsShown || !MayShow(); });
    seen += Clock::realTime - since;
    const bool isForgotten = !canvas->Active();
    if (isForgotten || seen >= kSecondsToRead)
      seen = 0;
    else
      missionIDList.push_front(id);
    canvas->SetActive(false);
    RefreshEventBadge();
  }
}

Task FeatureHooks::PrepareMissionNotice() {
  MissionNotice::Create();
  co_await Until([] { return bool(MissionNotice::instance()); });
}

Hold FeatureHooks::IgnoreClearedMissions() { return MissionNotice::Ignore(); }

void FeatureHooks::ReportClearedMissions(const std::vector<std::string>& ids) { MissionNotice::CheckMission(ids); }
