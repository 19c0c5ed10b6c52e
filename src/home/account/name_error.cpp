#include "home/account/name_error.h"

#include <algorithm>
#include <cmath>

#include "shop/shop_data_manager.h"

REGISTER(NameError, Component)
REGISTER(DrumScroll, Component)

void NameError::DateError(int) { text->text = "無効な生年月日です"; }

void NameError::WordError() { text->text = "使用できない単語が含まれています"; }

void NameError::PurchaseLimitError() { text->text = "今月の購入可能金額を超えるため\n購入出来ません"; }

void NameError::PurchaseCancelError() { text->text = "購入をキャンセルしました"; }

void NameError::DisabledPurchaseError() {
  ShopDataManager::instance().ResetShopData();
  text->text = "期間外または購入制限に達しているため\n購入できません";
}

// ---- the drum: 1 at the top of the way, `max` at its bottom ---------------------------------------------------------
void DrumScroll::OnCreate() {
  GetObject().GetOrAdd<PointerEvents>()->endDrag.Add({this, [this](const PointerEvent&) { isScroll = true; }});
}

void DrumScroll::OnUpdate() {
  if (!isScroll || Get<ScrollView>()->velocity.y != 0) return;
  SetNum();
  isScroll = false;
}

int DrumScroll::SetNum() {
  const float place = Get<ScrollView>()->Position().y;
  if (place >= 0) {
    num = std::clamp(max - int(std::nearbyint(place / size)), 1, max);  // pulled beyond its top it stays on 1
    Default();
  } else {
    num = max;
    Get<ScrollView>()->SetPosition({0, .001f});
  }
  return num;
}

void DrumScroll::Default() { Get<ScrollView>()->SetPosition({0, 1 - size * float(num - 1)}); }
