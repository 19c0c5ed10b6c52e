#include "tools/area_visit.h"

#include "app/time_info.h"
#include "net/own_rows.h"
#include "net/records/park.h"
#include "park/area/common_area_scene.h"
#include "park/stage/my_room_unit.h"
#include "park/stage/spine_manager.h"
#include "ui/pop_up_manager.h"

namespace AreaVisit {
Ref<CommonAreaScene> Enter(Visit& visit, TeamType team) {
  SceneInfoManager::GetSceneInfo<CommonAreaInfo>().SetArea(1, team);
  if (CommonAreaScene::Shown())
    AppSceneManager::ReloadScene();
  else
    AppSceneManager::ChangeScene<CommonAreaScene>();
  visit.Wait(1);
  visit.WaitForScene("CommonAreaScene");
  visit.Wait(.5);
  return CommonAreaScene::Shown();
}

TeamType CallGuests(Visit& visit) {
  visit.Ask("work/pickup", {{"kind", "1"}});
  for (const auto* request : OwnRows<DB::UserWork>()) {
    const DB::Work& work = *TableManager<DB::Work>::Get(request->work_id);
    if (work.cls_name == "ItemList") return TeamInfo::GetTeamType(work.area_id);
  }
  throw Player::Stuck("no guest asks for items");
}

void TapAttraction(Visit& visit, const char* name) {
  const Ref<Rect> rect = visit.See(name)->Get<Rect>();
  const float aboveMiddle = std::string_view(name) == kMainAttraction ? 0 : 70;
  visit.TapPixel(rect->ToScreen({0, aboveMiddle}));
  visit.Wait(.5);
}

void TakeShortCut(Visit& visit) {
  Ref<MyRoomUnit> hero;
  visit.WaitFor("the short-cut", {anyone, [&hero] {
    for (auto& unit : Common::SpineManager::UnitList())
      if (unit->isShortTime) hero = unit;
    return bool(hero);
  }});
  for (auto& unit : Common::SpineManager::UnitList())
    if (unit != hero) unit->Hide();
  const Vec3 chest = hero->GetObject().Position() + Vec3{0, 0, .6f};
  visit.TapPixel(Common::SpineManager::instance()->Camera->ToScreen(chest));
}

void Skip(Visit& visit, std::int64_t seconds) {
  visit.PassTime(seconds);
  TimeInfo::SetServerTime(TimeUtil::GetUnixTime(TimeInfo::NowData()) + seconds);
  visit.Wait(.1);
}

void SkipToHour(Visit& visit, int hour) { Skip(visit, (hour - TimeInfo::NowData().Hour() + 24) % 24 * 3600); }

void StartBoost(Visit& visit) {
  TapAttraction(visit, kMainAttraction);
  visit.Tap("BoostBtn");
  visit.Tap("UseBtn");
  visit.WaitFor("the boost",
                {anyone, [&visit] { return visit.Sees("BoostTime") && !PopUpManager::isExistOpenPopup(); }});
  visit.Wait(.5);
}
}  // namespace AreaVisit
