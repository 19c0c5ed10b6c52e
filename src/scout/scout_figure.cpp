#include "scout/scout_figure.h"

#include <fmt/format.h>

#include "app/common_utility.h"
#include "assets/latest_load.h"
#include "net/records/cards.h"
#include "net/table_manager.h"
#include "park/stage/my_room_unit.h"

namespace ScoutFigure {
void Show(Ref<Object> place, std::int64_t dressId, Callback<void(Ref<Object>)> arrived) {
  Clear(place);
  const DB::Dress* dress = TableManager<DB::Dress>::Get(dressId);
  if (!dress) return Log::Error(fmt::format("a featured card has the unknown dress {}", dressId));
  const auto standUp = [arrived](Ref<Object> made) {
    made->SetLocalRotation({0, 0, 0});
    if (Ref<Figure> figure = made->GetBelow<Figure>(WithHidden)) figure->SetColour("shadow", {0, 0, 0, .5f});
    arrived(made);
  };
  LatestLoad::Replace(place, MyRoomUnit::FigurePath(dress->spine_id), {place, standUp});
}

void Clear(Ref<Object> place) {
  LatestLoad::Cancel(place);
  CommonUtility::DestroyAllChilds(place);
}
}  // namespace ScoutFigure
