// The shop: each tab built anew.
#include "bench.h"
#include "shop/screen/shop_panel.h"

namespace {
void Time(Meter& meter) {
  meter.Enter("Group/Menu", "MenuTopScene");
  meter.Tap("Buttons/ShopBtn");
  meter.Wait(1);
  for (const ShopType tab : AllOf<ShopType>()) {
    // INVALID is a value of the enum but no tab to open.
    if (tab == ShopType::INVALID) continue;
    // Each figure is named after its tab. The wait afterwards keeps one tab's loading out of the
    // next one's time.
    meter.Once(std::string(ToText(tab)), {anyone, [tab] { Find<ShopPanel>()->onSideMenuBtnClicked(tab); }});
    meter.Wait(1);
  }
  meter.Frames(2);
}

const TimedScene shop("shop", Begin::Advanced, Time);
}  // namespace
