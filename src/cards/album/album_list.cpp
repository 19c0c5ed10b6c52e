#include "cards/album/album_list.h"

#include <cstdlib>

#include "cards/widgets/card_parts.h"
#include "net/records/cards.h"
#include "net/table_manager.h"
#include "ui/recycle_grid_layout_group.h"

namespace AlbumList {
std::optional<int> HeroOrder(std::int64_t hero) {
  const DB::Unit* unit = TableManager<DB::Unit>::Get(hero);
  if (!unit) return std::nullopt;
  return std::atoi(unit->spine.c_str());
}

bool Flip(Ref<Object> first, Ref<Object> second) {
  const bool showFirst = !first->Active();
  first->SetActive(showFirst);
  second->SetActive(!showFirst);
  return showFirst;
}

void ScrollToTop(Ref<Object> page) {
  const Ref<ScrollView> scroll = page->Get<ScrollView>("Scroll View");
  scroll->Stop();
  scroll->SetPosition({0, 1});
}

void Bind(Ref<Object> page, std::size_t count, Callback<void(std::size_t, Ref<Object>)> fill) {
  const auto grid = page->GetBelow<RecycleGridLayoutGroup>(WithHidden);
  auto show = [fill](Ref<ListItemContent> cell, Callback<void()> done) {
    fill(std::size_t(cell->index()), cell->GetObject());
    done();
  };
  grid->onVisibleListItem = {grid, show};
  CardParts::RefillFromTop(grid, count);
}
}  // namespace AlbumList
