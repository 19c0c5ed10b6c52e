#include "park/area/map/area_buttons.h"

#include <algorithm>

#include "app/time_info.h"
#include "net/client_api.h"
#include "net/own_rows.h"
#include "net/records/park.h"
#include "net/records/player.h"
#include "park/area/common_area_info.h"

namespace AreaButtons {
namespace {
struct Area {
  std::int64_t id;
  std::string_view button;
  TeamType team;
  int number;  // CommonAreaInfo::AreaID
};

constexpr Area kAreas[] = {{201, "Area201", TeamType::PELMORA, 1},  {301, "Area301", TeamType::ZOR, 6},
                           {401, "Area401", TeamType::VIZADOZU, 3}, {501, "Area501", TeamType::QUENVAR, 8},
                           {601, "Area601", TeamType::DOLVINE, 2},  {701, "Area701", TeamType::MARROWIN, 5}};

const Area* AreaOf(std::string_view buttonName) {
  const Area* area = std::ranges::find(kAreas, buttonName, &Area::button);
  return area == std::end(kAreas) ? nullptr : area;
}
}  // namespace

int SlotOf(std::int64_t areaId) {
  const Area* area = std::ranges::find(kAreas, areaId, &Area::id);
  return area == std::end(kAreas) ? 0 : int(area - kAreas);
}

bool IsArea(std::string_view buttonName) { return AreaOf(buttonName); }

void Choose(std::string_view buttonName) {
  auto& info = SceneInfoManager::GetSceneInfo<CommonAreaInfo>();
  info.Init();
  if (const Area* area = AreaOf(buttonName)) info.SetArea(area->number, area->team);
}

void ShowLevels(const std::vector<Ref<Text>>& texts) {
  const std::map<int, int> levels = Utility::ClientAPI::GetAreaLevelDic();
  for (const DB::Area& area : TableManager<DB::Area>::GetData()) {
    const auto level = levels.find(int(area.id));
    texts.at(SlotOf(area.id))->text = level == levels.end() ? "" : "Lv." + std::to_string(level->second);
  }
}

void MarkRequests(const std::vector<Ref<Object>>& marks, Requests which) {
  const DateTime now = TimeInfo::NowData();
  for (const DB::UserWork* request : OwnRows<DB::UserWork>()) {
    if (which == Requests::Running && request->expire_date <= now) continue;
    if (const auto* work = TableManager<DB::Work>::Get(request->work_id))
      marks.at(SlotOf(work->area_id))->SetActive(true);
  }
}
}  // namespace AreaButtons
