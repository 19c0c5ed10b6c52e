#include "shop/popup_panel/shop_age_verification_popup_ui.h"

#include <algorithm>
#include <cmath>

#include "app/task_manager.h"
#include "app/template_queue.h"
#include "app/time_info.h"
#include "engine/ui/wheel.h"
#include "home/account/name_error.h"
#include "net/api_manager.h"
#include "shop/age/birth_date.h"
#include "ui/pop_up_manager.h"
#include "ui/ui_common_utility.h"

REGISTER(ShopAgeVerificationPopupUI, ShopPopupUIBase, OnOkBtnClicked)

int ShopAgeVerificationPopupUI::Drum::Value() const {
  return std::clamp(int(std::lrint(float(first) + float(last - first) * (1 - view->Position().y))), first, last);
}

float ShopAgeVerificationPopupUI::Drum::PositionOf(int value) const {
  return 1 - float(value - first) / float(last - first);
}

void ShopAgeVerificationPopupUI::OnCreate() {
  constexpr int kParkedRows = 20;
  dateQueue = new TemplateQueue(TemplateGo, kParkedRows);
  year.view = YearScrollRect;
  month.view = MonthScrollRect;
  day.view = DayScrollRect;
  year.view->changed.Add({this, &ShopAgeVerificationPopupUI::OnYearScrollRectValueChanged});
  month.view->changed.Add({this, &ShopAgeVerificationPopupUI::OnMonthScrollRectValueChanged});
  day.view->changed.Add({this, &ShopAgeVerificationPopupUI::OnDayScrollRectValueChanged});
  for (Drum* drum : {&year, &month, &day}) {
    drum->view->GetObject().GetOrAdd<WheelSteps>()->stepped.Add({this, [drum](int steps) {
      drum->view->SetPosition({0, drum->PositionOf(std::clamp(drum->Value() + steps, drum->first, drum->last))});
    }});
  }
  Initialize({});
}

void ShopAgeVerificationPopupUI::OnDestroy() { Destroy(dateQueue); }

void ShopAgeVerificationPopupUI::Initialize(const ShopData& product) {
  ShopPopupUIBase::Initialize(product);
  Fill(year, BirthDate::kFirstYear, TimeInfo::NowData().Year(), BirthDate::kUsualYear);
  Fill(month, 1, 12, 1);
  Fill(day, 1, 31, 1);
}

void ShopAgeVerificationPopupUI::Fill(Drum& drum, int first, int last, int shown) {
  constexpr float kRowHeight = 40;
  drum = {drum.view, first, last};
  const Ref<Object> content = drum.view->content->GetObject();
  UICommonUtility::EnqueueAllChilds(*dateQueue, content);
  for (int number = first - 1; number <= last + 1; ++number) {
    const Ref<Object> row = dateQueue->DequeueGo();
    row->SetParent(content, Keep::Nothing);
    row->Get<Rect>()->size.y = kRowHeight;
    row->Get<Text>()->text = number < first || number > last ? "" : std::to_string(number);
  }
  drum.view->content->LayoutNow();
  drum.view->SetPosition({0, drum.PositionOf(shown)});
}

void ShopAgeVerificationPopupUI::OnUpdate() {
  if (!Pointer::Released()) return;
  for (Drum* drum : {&year, &month, &day})
    if (std::exchange(drum->isScroll, false)) StartTask(Snap(drum));
}

Task ShopAgeVerificationPopupUI::Snap(Drum* drum) {
  constexpr float kSeconds = .3f;
  drum->isScrolling = true;
  const float from = drum->view->Position().y;
  const float to = drum->PositionOf(drum->Value());
  for (float part = 0; part < 1;) {
    part = std::min(1.f, part + Clock::delta / kSeconds);
    drum->view->Stop();
    drum->view->SetPosition({0, std::lerp(from, to, part)});
    co_await NextFrame();
  }
  drum->isScrolling = false;
}

void ShopAgeVerificationPopupUI::OnOkBtnClicked() {
  const BirthDate date{year.Value(), month.Value(), day.Value()};
  if (!date.IsPossible()) return PopUpManager::OpenPopUp<NameError>(PopUpManager::PopUpType::NameError)->DateError(0);
  const std::string birthday = DateTime::Of(date.year, date.month, date.day).Format("yyyy-MM-dd");
  TaskManager::StartCoroutine(APIManager::Get("my_profile/edit", {}, {}, {{"birthday", birthday}}));
  ShopPopupUIBase::OnCloseBtnClicked();
}

void ShopAgeVerificationPopupUI::OnCloseBtnClicked() {
  ShopPopupUIBase::OnCloseBtnClicked();
  if (MenuPanel) MenuPanel->SetActive(true);
}
