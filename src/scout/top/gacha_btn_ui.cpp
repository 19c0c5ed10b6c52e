#include "scout/top/gacha_btn_ui.h"

#include <fmt/format.h>

#include <algorithm>

#include "assets/asset_bundle_manager.h"
#include "net/own_rows.h"
#include "net/records/player.h"
#include "scout/popups/scout_select_popup_panel.h"
#include "scout/popups/scout_top_popup_panel.h"
#include "scout/top/scout_top_panel.h"

REGISTER(GachaBtnUI, Component, OnGachaBtnClicked)

using ConsumeType = ScoutData::ConsumeType;
using ScoutType = ScoutData::ScoutType;
using UseLimitType = ScoutData::UseLimitType;

namespace {
constexpr const char* BalloonTextNormal = "毎日3:00にリセット!";
constexpr const char* BalloonTextSpecial = "特別チケットは今だけ!";
constexpr Vec2 BalloonSizeNormal{176, 41}, BalloonSizeSpecial{187, 41};
constexpr int kFewestCoinDraws = 2, kMostCoinDraws = 10;

std::string OnOff(const char* number, bool on) { return std::string(number) + (on ? "On" : "Off"); }
}  // namespace

void GachaBtnUI::InitializeGachaBtn(Shared<ScoutData> scout, Shared<GachaInfo> option) {
  scoutData = scout;
  gachaInfo = option;
  for (Ref<Object> look : {DiamondGoOn, DiamondGoOff, CoinParkGoOn, CoinParkGoOff, ticketGoOn, ticketGoOff})
    look->SetActive(false);
  for (Ref<Text> label : {NumTextOn, NumTextOff, NumTicketTextOn, NumTicketTextOff})
    label->GetObject().SetActive(false);
  coinNumTex->GetObject().SetActive(false);
  timesText->GetObject().Parent()->SetActive(!scout->IsCoin() && option->ConsumeType != ConsumeType::TICKET);
  timesText->text = fmt::format("{}回", option->CardNum);
  SetUsable(true);

  if (scout->IsCoin())
    ShowCoins();
  else if (option->ConsumeType == ConsumeType::TICKET)
    ShowTicket();
  else
    ShowDiamonds();
  ShowBalloon();
}

void GachaBtnUI::ShowCoins() {
  const DB::UserItem* coins =
      OwnRow<DB::UserItem>([this](auto& row) { return row.item_id == gachaInfo->FirstItemID(); });
  if (coins && gachaInfo->CardNum != 1) return ShowManyCoinDraws(coins->amount);
  const bool payable = coins && gachaInfo->CanGacha();
  SetUsable(payable);
  LoadPicture(OnOff("04", payable));
  (payable ? CoinParkGoOn : CoinParkGoOff)->SetActive(true);
  initializeNumText(payable, false);
}

void GachaBtnUI::ShowManyCoinDraws(int coins) {
  const auto& options = scoutData->CachaInfoList;
  const int singlePrice = std::max(1, options.at(options.size() > 1 ? 1 : 0)->ItemNum);
  const int price = gachaInfo->ItemNum / std::max(1, gachaInfo->CardNum);  // of one draw among many
  const int draws = coins > kMostCoinDraws * price ? kMostCoinDraws : std::min(coins / singlePrice, kMostCoinDraws);
  const bool enough = draws >= kFewestCoinDraws && coins >= draws * price;
  SetUsable(enough);
  GetObject().SetActive(enough);
  LoadPicture("03On");
  coinNumTex->GetObject().SetActive(true);
  if (enough) {
    coinNumTex->picture = coinNumSpriteList.at(draws - 1);
    OfferCoinDraws(draws, price);
  }
  (enough ? CoinParkGoOn : CoinParkGoOff)->SetActive(true);
  initializeNumText(enough, false);
}

void GachaBtnUI::ShowTicket() {
  if (scoutData->Type != ScoutType::SELECT_SCOUT && scoutData->Type != ScoutType::BOX_SCOUT)
    return LoadPicture("08");  // it leads to the list of tickets
  const bool payable = gachaInfo->CanGacha();
  SetUsable(gachaInfo->Held() >= gachaInfo->ItemNum);
  (payable ? ticketGoOn : ticketGoOff)->SetActive(true);
  initializeNumText(payable, true);
  LoadPicture(OnOff("05", payable));
}

// Only a limit makes it grey: who lacks diamonds is shown the way to the shop.
void GachaBtnUI::ShowDiamonds() {
  const bool open = gachaInfo->LimitType == UseLimitType::NONE || !gachaInfo->IsUsedUp();
  SetUsable(open);
  switch (gachaInfo->LimitType) {
    case UseLimitType::COUNTDOWN: LoadPicture(OnOff("07", open)); break;
    case UseLimitType::ONE_DAY: LoadPicture(OnOff("06", open)); break;
    default: LoadPicture(gachaInfo->CardNum == 1 ? "02" : "01"); break;
  }
  (open ? DiamondGoOn : DiamondGoOff)->SetActive(true);
  initializeNumText(open, false);
}

void GachaBtnUI::initializeNumText(bool enabled, bool isTicket) {
  Ref<Text> label = enabled ? NumTextOn : NumTextOff;
  if (isTicket) {
    label = enabled ? NumTicketTextOn : NumTicketTextOff;
    label->text = fmt::format("{}<size=16> (所持 {})</size>", gachaInfo->ItemNum, gachaInfo->Held());
  } else {
    label->text = gachaInfo->ConsumeType == ConsumeType::DIAMOND ? "<size=16>有償 </size>" : "";
    label->text += std::to_string(gachaInfo->ItemNum);
  }
  label->GetObject().SetActive(true);
}

void GachaBtnUI::OfferCoinDraws(int count, int price) {
  gachaInfo = new GachaInfo(*gachaInfo);
  gachaInfo->CardNum = count;
  gachaInfo->ItemNum = count * price;
}

void GachaBtnUI::ShowBalloon() {
  const bool daily = gachaInfo->LimitType == UseLimitType::ONE_DAY;
  const bool promoted = gachaInfo->ConsumeType == ConsumeType::TICKET && gachaInfo->IsPromotedNow();
  Ref<Object> balloon = BalloonText->GetObject().Parent();
  balloon->SetActive(daily || promoted);
  balloon->Child(0)->Get<Rect>()->size = daily ? BalloonSizeNormal : BalloonSizeSpecial;
  BalloonText->text = daily ? BalloonTextNormal : BalloonTextSpecial;
}

void GachaBtnUI::LoadPicture(const std::string& name) {
  AssetBundleManager::GetTexture("Assets/AssetBundle/Images/Scout/Btn/ScoutBtn" + name + ".png", buttonImage);
}

void GachaBtnUI::SetUsable(bool usable) { Get<Button>()->interactable = usable; }

void GachaBtnUI::OnGachaBtnClicked() {
  Ref<ScoutTopPanel> top = GetObject().GetAbove<ScoutTopPanel>();
  if (scoutData->IsCoin()) {
    top->ScoutTopPopupPanel->OpenCoinGachaGo(scoutData, gachaInfo);
  } else if (scoutData->Type == ScoutType::SELECT_SCOUT) {
    top->ScoutSelectPopupPanel->OpenSelectCard(scoutData, gachaInfo);
  } else {
    top->ScoutTopPopupPanel->OpenPremierGo(scoutData, gachaInfo);
  }
}
