#include "home/account/name_error.h"

#include <algorithm>
#include <cmath>

#include "engine/ui/wheel.h"
#include "shop/shop_data_manager.h"
#include "ui/pop_up_manager.h"

REGISTER(NameError, Component, CloseBtn)
REGISTER(DrumScroll, Component)

void NameError::DateError(int level) {
  popUpNum = level;
  text->text = "無効な生年月日です";
}

void NameError::CloseBtn() { PopUpManager::ClosePopUp(popUpNum); }

void NameError::WordError() { text->text = "使用できない単語が含まれています"; }

void NameError::PurchaseLimitError() { text->text = "今月の購入可能金額を超えるため\n購入出来ません"; }

void NameError::PurchaseCancelError() { text->text = "購入をキャンセルしました"; }

void NameError::PurchaseRefusedError() { text->text = "購入を開始できませんでした\nしばらくしてからお試しください"; }

void NameError::DisabledPurchaseError() {
  ShopDataManager::instance().ResetShopData();
  text->text = "期間外または購入制限に達しているため\n購入できません";
}

// ---- the drum: 1 at the top of the way, `max` at its bottom ---------------------------------------------------------
// Pulled beyond an end it stays on the last number.
static int NumberAt(float place, float step, int max) {
  return std::clamp(max - int(std::nearbyint(place / step)), 1, max);
}

void DrumScroll::OnCreate() {
  GetObject().GetOrAdd<PointerEvents>()->endDrag.Add({this, &DrumScroll::OnEndDrag});
  GetObject().GetOrAdd<WheelSteps>()->stepped.Add({this, [this](int steps) {
    num = std::clamp(num + steps, 1, max);
    Default();
  }});
}

// A drum is braked much harder than a list, and `num` is at all times the number nearest to its middle.
void DrumScroll::OnUpdate() {
  constexpr float speedLeftAfterASecond = .02f, restingSpeed = 80;
  if (!isScroll) return;
  Ref<ScrollView> view = Get<ScrollView>();
  view->velocity.y *= std::pow(speedLeftAfterASecond, Clock::unscaledDelta);
  num = NumberAt(view->Position().y, size, max);
  if (std::abs(view->velocity.y) > restingSpeed || Pointer::Held()) return;
  SetNum();
  isScroll = false;
}

int DrumScroll::SetNum() {
  const float place = Get<ScrollView>()->Position().y;
  if (place >= 0) {
    num = NumberAt(place, size, max);
    Default();
  } else {
    num = max;
    Get<ScrollView>()->SetPosition({0, .001f});
  }
  return num;
}

void DrumScroll::Default() { Get<ScrollView>()->SetPosition({0, 1 - size * float(num - 1)}); }
