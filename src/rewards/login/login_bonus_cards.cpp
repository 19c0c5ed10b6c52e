#include "rewards/login/login_bonus_cards.h"

#include <fmt/format.h>

#include "assets/asset_bundle_manager.h"
#include "engine/draw/screen_hold.h"
#include "net/records/items.h"
#include "ui/showing.h"
#include "ui/ui_motion.h"
#include "ui/until_text.h"

REGISTER(NormalLoginBonus, LoginBonusBase)
REGISTER(WeekLoginBonus, LoginBonusBase)
REGISTER(ComeBackLoginBonus, WeekLoginBonus)
REGISTER(BeginerLoginBonus, WeekLoginBonus)
REGISTER(EventLoginBonus, LoginBonusBase)

namespace {
constexpr const char* kDate = "yyyy/MM/dd HH:mm";

// Hidden until it is there.
void LoadPicture(const std::string& path, Ref<Image> image) {
  ShowWhenLoaded(image, "Assets/AssetBundle/Images/" + path);
}

// A card's landscape comes one frame after the card: in that frame the window still shows what was there before.
Task KeepPictureForAFrame() {
  if (Screen::IsHeld()) co_return;
  Screen::Hold(true);
  const Finally release([] { Screen::Hold(false); });
  co_await NextFrame();
}
}  // namespace

void NormalLoginBonus::Load() {
  LoadTemplate("NormalLoginBonus");
  LoginBonusBase::Load();
}

void NormalLoginBonus::SetObjectDate(Ref<Object> card, int day, int) {
  Ref<Object> front = card->Child("BgCanvas");
  loginBonusAnimation = front->Get<Animator>();
  baseItemGO = front->Child("StampCard/ItemGroup/ItemOrigin");
  getLoginBonusGO = front->Child("StampCard/GetItem");
  charaText = front->Get<Text>("Chara/SpeechBalloon/Text");
  advCharaParent = front->Child("Chara/Main");
  LoginBonusBase::SetObjectDate(card, day, 0);
}

void WeekLoginBonus::SetWeek(Ref<Object> card, int day, const std::string& background) {
  constexpr int kSeventhDay = 6;
  Ref<Object> front = card->Child("BgFrontCanvas");
  loginBonusAnimation = front->Get<Animator>();
  baseItemGO = front->Child("StampCard/ItemGroup/ItemOrigin");
  getLoginBonusGO = front->Child("GetItem");
  charaImage = {front->Get<Image>("Chara/CardL/Picture")};
  StartTask(KeepPictureForAFrame());
  LoadPicture("Adv/Bg/" + background, card->Get<Image>("BgBackCanvas/Bg/Cmn_SampleAdvBg"));
  LoginBonusBase::SetObjectDate(card, day, 0);
  SetSlot(front->Child("StampCard/Item07"), kSeventhDay, day);
}

void ComeBackLoginBonus::Load() {
  LoadTemplate("ComebackLoginBonus");
  LoginBonusBase::Load();
}

void ComeBackLoginBonus::SetObjectDate(Ref<Object> card, int day, int) {
  charaText = card->Get<Text>("BgFrontCanvas/Chara/SpeechBalloon/Text");
  card->Get<Text>("BgFrontCanvas/Limit/LimitText")->text = "受け取り期間　" + UntilText(Campaign().close_at);
  SetWeek(card, day, "AdvBg001_01.png");
}

void BeginerLoginBonus::Load() {
  LoadTemplate("BeginnerLoginBonus");
  LoginBonusBase::Load();
}

void BeginerLoginBonus::SetObjectDate(Ref<Object> card, int day, int) { SetWeek(card, day, "AdvBg002_01.png"); }

void EventLoginBonus::Load() {
  LoadTemplate("EventLoginBonus");
  LoginBonusBase::Load();
}

void EventLoginBonus::SetObjectDate(Ref<Object> card, int day, int) {
  Ref<Object> front = card->Child("BgFrontCanvas");
  Ref<Object> grid = front->Child("StampCard/Grid");
  loginBonusAnimation = front->Get<Animator>();
  baseItemGO = grid->Child("SmallItemOrigin");
  getLoginBonusGO = front->Child("GetItem");
  charaImage = {front->Get<Image>("Chara/CardL/Picture")};
  advCharaParent = front->Child("Chara/AdvChara");
  SetBackground(card);
  SetPeriod(front->Child("Rimit"));
  front->Get<Text>("StampCard/Title")->text = Campaign().title;

  // Two rows of five fill the board; a third one has room when all are smaller.
  constexpr int kTwoRows = 10;
  constexpr float kThreeRowsScale = .5f;
  const int days = int(loginBonusTable.size());
  if (days > kTwoRows) grid->SetLocalScale({kThreeRowsScale, kThreeRowsScale, 1});
  LoginBonusBase::SetObjectDate(card, day, days);
  Ref<Object> lastDay = front->Child("BigItemOrigin");
  lastDay->SetParent(grid, Keep::Local);
  SetSlot(lastDay, days - 1, day);
  if (days > 1) StartTask(LoosenGrid(grid));
}

// bg_asset is a number: bit 0 asks for the campaign's own background, bit 1 for its logo.
void EventLoginBonus::SetBackground(Ref<Object> card) {
  const DB::LoginBonus& campaign = Campaign();
  if (campaign.bg_asset.empty()) return;
  const int mode = std::atoi(campaign.bg_asset.c_str());
  const bool known = mode >= 0 && mode <= 3;
  const bool ownBackground = known && (mode & 1), ownLogo = known && (mode & 2);

  Ref<Image> logoImaeg = card->Get<Image>("BgFrontCanvas/Cmn_SampleLoginBonusLogo");
  logoImaeg->GetObject().SetActive(ownLogo);
  if (ownBackground) FadeInBackground(card->Child("BgBackCanvas/Bg"), campaign.id);
  if (ownLogo) LoadPicture(fmt::format("LoginBonus/{0}/LoginBonusLogo{0}.png", campaign.id), logoImaeg);
}

// The card's general background stands there until the campaign's own has come.
void EventLoginBonus::FadeInBackground(Ref<Object> back, std::int64_t campaign) {
  const Ref<Object> general = back->Child("Design"), own = back->Child("Specify");
  const auto fadeIn = [general, own] {
    UIMotion::FadeIn(own->GetOrAdd<Group>(), {general, [general] { general->SetActive(false); }});
  };
  AssetBundleManager::GetTexture(fmt::format("Assets/AssetBundle/Images/LoginBonus/{0}/LoginBonusBg{0}.png", campaign),
                                 own->Get<Image>(), {own, fadeIn});
}

// term_display_flg chooses among the places for it, from 2.
void EventLoginBonus::SetPeriod(Ref<Object> periods) {
  const DB::LoginBonus& campaign = Campaign();
  for (auto& period : periods->Children()) {
    period->SetActive(campaign.term_display_flg == period->Index() + 2);
    period->GetBelow<Text>(WithHidden)->text =
        fmt::format("{} ～ {}まで", campaign.open_at.Format(kDate), campaign.close_at.Format(kDate));
  }
}

Task EventLoginBonus::LoosenGrid(Ref<Object> grid) {
  constexpr float kLastDayApart = 25;
  co_await NextFrame();
  grid->Get<Rect>()->LayoutNow();
  grid->Get<Grid>()->SetEnabled(false);
  const auto slots = grid->Children();
  for (std::size_t i = 1; i < slots.size(); i += 2) slots[i]->Get<Rect>()->pos.y += OFFSET_Y;
  slots.back()->Get<Rect>()->pos.x += kLastDayApart;
}
