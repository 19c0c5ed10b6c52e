#include "park/area/ferris_wheel/kiseki_ui.h"

#include <fmt/format.h>

#include <algorithm>

#include "assets/audio_manager.h"
#include "net/api_manager.h"
#include "net/client_api.h"
#include "net/item_manager.h"
#include "park/area/ferris_wheel/ferris_wheel_panel.h"
#include "park/area/ferris_wheel/lv_up_result_popup.h"
#include "park/area/ferris_wheel/team_plates.h"
#include "ui/button_extention.h"
#include "ui/pop_up_manager.h"

REGISTER(FerrisWheel::KisekiUI, Component)

namespace ClientAPI = Utility::ClientAPI;

namespace FerrisWheel {
namespace {
constexpr const char *kSheet = "SE_Common", *kPouringSound = "SE_Battle_Res_Exp";
constexpr float kPressClockRate = 20;

// The curve's last key lies beyond what is read, and rises with what the level costs.
constexpr int kLastKey = 2, kPointsPerLastValue = 120;
constexpr float kLastKeyTime = 2;

// All the points with which a gondola leaves that level.
int PointsToLeave(int level) { return level < 1 ? 0 : ClientAPI::GetGondoraNeedPointForLvUp(level); }
}  // namespace

void KisekiUI::OnStart() {
  Ref<ButtonExtention> button = onButton->Get<ButtonExtention>();
  button->longPressIntervalSeconds = 0;
  button->onLongPress.Add({this, &KisekiUI::OnPressBegan});
  button->endLongPress.Add({this, &KisekiUI::OnPressEnded});
}

void KisekiUI::OnDisable() {
  if (unitID) Prefs().Set(FerrisWheelPanel::GONDORA_UNIT_ID, unitID);
  if (pressTime > 0) AudioManager::StopPlayback(kSheet, kPouringSound);  // the back key, with the finger still down
}

void KisekiUI::UpdateInfo(int hero) {
  pressValue = 0;
  pressTime = 0;
  isLvUp = false;
  unitID = hero;
  teamID = ClientAPI::GetTeamIDFromUnitID(hero);
  unitName->text = ClientAPI::GetUnitNameFrome(hero);
  gondoraLv = currentGondoraLevel = ClientAPI::GeTGondoraLV(hero);
  currenKisekiPoint = ClientAPI::GeTGondoraKisekiPoint(hero);
  UpdateUI();
  ShowHolding();
  ShowMaxLevel(gondoraLv >= ClientAPI::GeTGondoraMaxLevel());
  ShowButton(holdKiseki >= 1 && !isMaxLevel);
}

void KisekiUI::ShowNobody() {
  ShowPlateOfTeam(gondoraLvList, 0);
  unitName->text = "ゴンドラがありません";
  lvResultDetail->text.clear();
  needKisekiNum->text.clear();
  gauge->fill = 0;
  ShowHolding();
  ShowMaxLevel(false);
  ShowButton(false);
}

void KisekiUI::UpdateUI() {
  lvResultDetail->text = fmt::format("全ステータスが{}%UP!!", ClientAPI::GetGondoraEffect(gondoraLv));
  if (Ref<Object> plate = ShowPlateOfTeam(gondoraLvList, teamID))
    plate->Get<Text>("LvNumText")->text = std::to_string(gondoraLv);
  holdKisekiNum->text = std::to_string(holdKiseki - pressValue);
  const int start = PointsToLeave(gondoraLv - 1);
  const int span = PointsToLeave(gondoraLv) - start;
  const int progress = currenKisekiPoint + pressValue - start;
  gauge->fill = span > 0 ? float(progress) / float(span) : 0;
  needKisekiNum->text = fmt::format("{}/{}", progress, span);
}

void KisekiUI::ShowHolding() {
  holdKiseki = Utility::ItemManager::GetNum(Utility::Const::ItemType::KISEKI);
  attention->SetActive(holdKiseki == 0);
  holdKisekiNum->text = fmt::format("<color={}>{}", holdKiseki == 0 ? "#fa2539" : "#000000", holdKiseki);
}

void KisekiUI::ShowMaxLevel(bool reached) {
  isMaxLevel = reached;
  maxLevelIcon->SetActive(reached);
  maxGuageIcon->SetActive(reached);
  if (!reached) return;
  needKisekiNum->text.clear();
  gauge->fill = 1;
}

void KisekiUI::ShowButton(bool usable) {
  onButton->SetActive(usable);
  offButton->SetActive(!usable);
}

void KisekiUI::SetSeekBar(float position) {
  seekBarAnime->speed = 0;
  seekBarAnime->Play("Scroll", 0, position < 0 ? position + 1 : position);
}

void KisekiUI::OnPressBegan() {
  if (longPress.Running() || request_.Running()) return;  // until the reply the amounts are those of the last press
  AudioManager::Play(kSheet, "SE_00CMN_0007_Choose");
  AudioManager::Play(kSheet, kPouringSound);
  longPress = StartTask(LongPressUpdate());
}

void KisekiUI::OnPressEnded() {
  if (longPress.Running()) {
    longPress.Stop();
    RequestInJect();
  }
  AudioManager::StopPlayback(kSheet, kPouringSound);
}

Task KisekiUI::LongPressUpdate() {
  buttonAnime->Play("In", 0, 0);
  double startTime = Clock::realTime;
  for (;;) {
    pressTime += float(Clock::realTime - startTime) * kPressClockRate;
    const int need = PointsToLeave(gondoraLv);
    injectCurve.Move(kLastKey, kLastKeyTime, float(need / kPointsPerLastValue));
    const int poured = baseKiseki * int(injectCurve.At(std::clamp(pressTime / limitSeconds, 0.f, 1.f)));

    // The holding is the first limit: kiseki that the player lacks must not gain a level.
    pressValue = std::min(pressValue + poured, holdKiseki);
    if (currenKisekiPoint + pressValue >= need) {
      pressValue = need - currenKisekiPoint;
      startTime = Clock::realTime;
      GainLevel();
    }
    UpdateUI();
    ShowMaxLevel(gondoraLv >= ClientAPI::GeTGondoraMaxLevel());
    if (pressValue >= holdKiseki || isMaxLevel) break;
    co_await NextFrame();
  }
  RequestInJect();
  AudioManager::StopPlayback(kSheet, kPouringSound);
  ShowButton(false);
}

void KisekiUI::GainLevel() {
  pressTime = 0;
  ++gondoraLv;
  isLvUp = true;
  levelUpAnime->Play("In", 0, 0);
  AudioManager::Play(kSheet, "SE_Battle_Res_RankUp");
}

void KisekiUI::RequestInJect() {
  if (isLvUp) ShowButton(false);
  buttonAnime->Play("Out", 0, 0);
  const Injection injection{unitID, pressValue, currentGondoraLevel, gondoraLv};
  pressTime = 0;
  pressValue = 0;
  if (injection.value != 0) request_ = StartTask(Send(injection));
}

Task KisekiUI::Send(Injection injection) {
  Answer<> reply;
  co_await APIManager::Get("gondola/inject_item", reply, {}, {{"unit_id", injection.hero}, {"value", injection.value}});
  if (reply.Given() && injection.levelAfter > injection.levelBefore) ShowLevelUp(injection);
  UpdateInfo(unitID);  // after a failure too: it takes back what the press has drawn
}

void KisekiUI::ShowLevelUp(const Injection& injection) {
  const int level = injection.levelAfter;
  const std::string detail =
      fmt::format("{}の全ステータスが\n<color=#00a0e9>{}%</color>アップしました",
                  ClientAPI::GetUnitNameFrome(injection.hero), ClientAPI::GetGondoraEffect(level));
  PopUpManager::OpenPopUp<LvUpResultPopup>(PopUpManager::PopUpType::LvUpResult)
      ->Show({.unitID = injection.hero,
              .before = injection.levelBefore,
              .after = level,
              .detail = detail,
              .nextExp = PointsToLeave(level) - ClientAPI::GeTGondoraKisekiPoint(injection.hero)});
  AudioManager::Play(kSheet, "GAME_SE_03PRK_0004_AreaLvUp_03");
}
}  // namespace FerrisWheel
