#include "shop/age/pop_up_shop_age_verification.h"

#include "app/time_info.h"
#include "home/account/drum_scroll.h"
#include "home/account/name_error.h"
#include "shop/age/birth_date.h"
#include "ui/pop_up_manager.h"

REGISTER(PopUpShopAgeVerification, Component, OkBtn)

namespace {
constexpr int YEAR_START = BirthDate::kFirstYear;

// A blank row at either end lets the first and the last number reach the middle.
Ref<DrumScroll> FillDrum(Ref<Object> row, Ref<Object> content, int first, int last) {
  for (int number = first - 1; number <= last + 1; ++number)
    Copy(row, content)->Get<Text>()->text = number < first || number > last ? "" : std::to_string(number);
  content->Get<Rect>()->LayoutNow();
  const Ref<DrumScroll> drum = content->GetAbove<DrumScroll>();
  drum->max = last - first + 1;
  drum->size = 1 / float(last - first);
  return drum;
}
}  // namespace

void PopUpShopAgeVerification::Initialize() {
  AnimeEnd = false;
  if (!std::exchange(InitFlg, true)) BuildDrums();
  ShowDefaults();
}

void PopUpShopAgeVerification::BuildDrums() {
  yearDrum = FillDrum(yearObj, yearContent, YEAR_START, TimeInfo::NowData().Year());
  monthDrum = FillDrum(monthObj, monthContent, 1, 12);
  dayDrum = FillDrum(dayObj, dayContent, 1, 31);
}

void PopUpShopAgeVerification::ShowDefaults() {
  yearDrum->num = BirthDate::kUsualYear - YEAR_START + 1;
  monthDrum->num = 1;
  dayDrum->num = 1;
  for (auto& drum : {yearDrum, monthDrum, dayDrum}) drum->Default();
}

void PopUpShopAgeVerification::OnUpdate() {
  if (!InitFlg || AnimeEnd) return;
  ShowDefaults();
  const Ref<Animator> popuUpAnime = GetObject().GetAbove<Animator>();
  AnimeEnd = !popuUpAnime || popuUpAnime->State().time >= 1;
}

bool PopUpShopAgeVerification::CheckBirthDay(int year, int month, int day) {
  return !BirthDate{year, month, day}.IsPossible();
}

void PopUpShopAgeVerification::OkBtn() {
  // A drum that still turns counts with the number that is in its middle now.
  const BirthDate date{yearDrum->SetNum() + YEAR_START - 1, monthDrum->SetNum(), dayDrum->SetNum()};
  if (CheckBirthDay(date.year, date.month, date.day))
    return PopUpManager::OpenPopUp<NameError>(PopUpManager::PopUpType::NameError)->DateError(1);
  date.Store();
  PopUpManager::ClosePopUp(0);
}
