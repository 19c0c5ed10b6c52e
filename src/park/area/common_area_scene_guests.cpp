// A team's area: its guests, their requests, and the hero who offers a short-cut.
#include <fmt/format.h>
#include <algorithm>
#include <cmath>

#include "app/time_info.h"
#include "net/own_rows.h"
#include "net/records/park.h"
#include "park/area/attractions/attraction_controller.h"
#include "park/area/common_area_scene.h"
#include "park/area/requests/request_pop_up.h"
#include "park/stage/my_room_unit.h"
#include "park/stage/spine_manager.h"
#include "ui/pop_up_manager.h"

using Common::SpineManager;

namespace {
constexpr int kRateScale = 10000;  // of DB::GuestRate

// In seconds: until a hero offers the short-cut; its work; the hurry of the stalls.
constexpr float kOfferDelay = 10, kWorkTime = 4, kHurryTime = 1;

const DB::Work* WorkOf(const DB::UserWork& request) { return TableManager<DB::Work>::Get(request.work_id); }

bool IsImportant(int kind) { return kind == SpineManager::kImportantGuest; }

// When the area's last short-cut was taken.
std::string TimerKey(int area) { return fmt::format("WorkTimer_{}", area); }

// A time far in the future was noted while the clock ran ahead, and is over.
bool RestsAfterShortCut(int area) {
  const std::string last = Prefs().Text(TimerKey(area), "-1");
  return last != "-1" && std::abs(TimeInfo::GetSubTime(last).TotalSeconds()) < CommonAreaScene::WORK_WAIT_TIME;
}

Ref<Common::RequestPopUp> OpenRequest() {
  return PopUpManager::OpenPopUp<Common::RequestPopUp>(PopUpManager::PopUpType::Request);
}
}  // namespace

// ---- placing guests -------------------------------------------------------------------------------------------------
Task CommonAreaScene::CheckWorkData() {
  const bool anyRequest = !TableManager<DB::Work>::GetData().empty() && !TableManager<DB::UserWork>::GetData().empty();
  if (anyRequest || isTutorial) SetWorkData(false);
  co_return;
}

void CommonAreaScene::SetWorkData(bool _check) {
  uWork.clear();
  for (const auto* request : OwnRows<DB::UserWork>()) {
    const DB::Work* work = WorkOf(*request);
    if (work && work->area_id == areaID && request->expire_date > TimeInfo::NowData()) uWork.push_back(*request);
  }
  if (!_check) {
    GuestTouchObject->SetActive(false);
    importantGuestTouchObject->SetActive(false);
  }
  if (isTutorial) return PlaceTutorialGuest();

  for (const DB::UserWork& request : uWork) {
    const DB::Work& work = *WorkOf(request);
    if (!_check) {
      PlaceWorkGuest(work);
      ++charaCount;
    } else if (IsImportant(work.kind) && !importantGuestTouchObject->Active()) {
      PlaceWorkGuest(work);
    }
  }
}

void CommonAreaScene::PlaceTutorialGuest() {
  spineManager->LoadWorkSpineData(Common::RequestPopUp::kTutorialGuest, SpineManager::kWorkGuest, GetTutorialWave());
  GuestTouchObject->SetActive(true);
  for (auto& unit : SpineManager::UnitList()) {
    if (unit->GetObject().name == "WorkCharactor") continue;
    unit->ActionState = Common::ActionState::Wait;
    unit->reservedNextState = Common::ActionState::Wait;
    unit->Play();
  }
}

void CommonAreaScene::PlaceWorkGuest(const DB::Work& work) {
  const auto* guest = TableManager<DB::Guest>::Get(work.guest_id);
  if (!guest) return Log::Error(fmt::format("request {} has no guest", work.id));
  spineManager->LoadWorkSpineData(guest->spine_id, work.kind);
  TouchAreaOf(work.kind)->SetActive(true);
}

void CommonAreaScene::PlaceWanderingGuests() {
  if (isTutorial) return;
  for (const auto& rate : TableManager<DB::GuestRate>::GetData()) {
    if (rate.area_id != areaID) continue;
    const auto* guest = TableManager<DB::Guest>::Get(rate.guest_id);
    const bool comes = Random::Int(0, kRateScale) < (isNoon ? rate.noon_rate : rate.night_rate);
    if (comes && guest && !WaitsWithRequest(guest->id)) {
      spineManager->LoadWorkSpineData(guest->spine_id, SpineManager::kWanderingGuest);
      ++charaCount;
    }
    if (charaCount >= CHARA_MAX) break;
  }
}

bool CommonAreaScene::WaitsWithRequest(std::int64_t guest) const {
  return std::ranges::any_of(uWork, [guest](const DB::UserWork& open) { return WorkOf(open)->guest_id == guest; });
}

Ref<Object> CommonAreaScene::TouchAreaOf(int kind) const {
  return IsImportant(kind) ? importantGuestTouchObject : GuestTouchObject;
}

// ---- requests -------------------------------------------------------------------------------------------------------
void CommonAreaScene::ClickGuest(int _index) {
  const auto request = std::ranges::find_if(
      uWork, [_index](const DB::UserWork& open) { return IsImportant(WorkOf(open)->kind) == IsImportant(_index); });
  if (!isTouch && request != uWork.end()) StartTask(CheckRequest(*request));
}

Task CommonAreaScene::CheckRequest(DB::UserWork request) {
  isTouch = true;
  Answer<std::optional<API::AreaRequest>> reply;
  co_await APIManager::Get<API::AreaRequest>("work/check", reply, {}, {{"work_id", request.work_id}});
  isTouch = false;
  if (!reply.Given()) {
    Log::Debug("失敗");
    co_return;
  }
  const bool fulfilled = (co_await reply).value_or(API::AreaRequest()).success_flg;
  const auto* fresh = OwnRow<DB::UserWork>([id = request.work_id](auto& row) { return row.work_id == id; });
  const DB::Work& work = *WorkOf(request);
  OpenRequest()->Show(work, fresh ? *fresh : request, {this, [this, kind = work.kind] { OnReported(kind); }},
                      fulfilled);
}

void CommonAreaScene::OnReported(int kind) {
  TouchAreaOf(kind)->SetActive(false);
  spineManager->DisableGuestBalloon(kind);
  Refresh();
}

void CommonAreaScene::TutorialClickGuest(bool flg) {
  OpenRequest()->TutorialShow({}, flg);
  PopUpManager::RemoveOutSideButton();
}

// ---- the short-cut --------------------------------------------------------------------------------------------------
Task CommonAreaScene::SetShortCutTime() {
  if (RestsAfterShortCut(areaID)) co_return;
  co_await Seconds(kOfferDelay);

  std::vector<int> heroes;
  const auto& units = SpineManager::UnitList();
  for (int i = 0; i < std::ssize(units); ++i)
    if (units[std::size_t(i)]->type == MyRoomUnit::SD_TYPE::ATTRACTION) heroes.push_back(i);
  if (heroes.empty()) co_return;
  const int chosen = heroes[std::size_t(Random::LookInt(0, int(heroes.size())))];
  spineManager->SetShortCutTime(
      chosen, {this, [this, hero = units[std::size_t(chosen)]] { StartTask(ReceiveShortCut(hero)); }});
}

Task CommonAreaScene::ReceiveShortCut(Ref<MyRoomUnit> hero) {
  IsShortCutAnimation = true;
  Answer<> received;
  co_await APIManager::Get("petit_hero/receive", received, {}, {{"area_id", areaID}});
  if (!received.Given()) {
    IsShortCutAnimation = false;
    hero->NextActionForce();
    co_return;
  }
  hero->SetWorkAniamtion();
  Prefs().Set(TimerKey(areaID), TimeInfo::NowData().Print());
  co_await ShortCutAction();
}

Task CommonAreaScene::ShortCutAction() {
  co_await Seconds(kWorkTime);
  attractions->SetShortCutAnimation();
  co_await Seconds(kHurryTime);
  for (auto& stall : timeAttractionInfo) stall.CheckStockNum();
  IsShortCutAnimation = false;
}
