#include "home/shell/header_controller.h"

#include <algorithm>

#include <fmt/format.h>

#include "app/feature_hooks.h"
#include "app/scenes.h"
#include "app/unity_android.h"
#include "assets/loading_manager.h"
#include "assets/my_room_audio.h"
#include "home/shell/footer_panel.h"
#include "net/api_manager.h"
#include "net/client_api.h"
#include "net/db_manager.h"
#include "net/item_manager.h"
#include "net/models.h"
#include "net/own_rows.h"
#include "net/table_manager.h"
#include "ui/showing.h"

REGISTER(HeaderController, Component, OnclickShop, OnclickBpPopup)

using Utility::Const::ItemType;
namespace ItemManager = Utility::ItemManager;

namespace {
// What a screen shows of header and footer. A new screen needs a line here only where it differs from the last one.
struct ScreenLayout {
  std::vector<std::string_view> keys;  // scenes, and pages of scenes
  bool refreshesBp = true;
  int counters = 0;  // of Diamond, Kiseki, BP, Rank; their background is the one at counters - 1
  bool footer = true, foldable = false;
  bool events = false;  // the title of event battles while one has been chosen
  bool header = true, headerInTutorial = true;
  bool backButton = true;
  bool home = false;  // the player's rank stands where other screens have their title
};

const ScreenLayout layouts[] = {
    {.keys = {"TitleScene", "SplashScene", "TutorialScene", "AdvScene", "ReloadScene", "BattleScene"},
     .refreshesBp = false,
     .footer = false,
     .header = false},
    {.keys = {"MyRoomScene"}, .counters = 4, .foldable = true, .home = true},
    {.keys = {"MenuTopScene", "ShopScene"}, .counters = 4},
    {.keys = {"CommonAreaScene", "EventAreaScene"}, .counters = 3, .foldable = true},
    {.keys = {"PrepareBattleScene", "SortieScene", "EventAreaTopScene", "EventBattleScene", "ItemListScene"},
     .counters = 3,
     .events = true},
    {.keys = {"AreaMapScene", "MissionScene", "FerrisWheelScene"}, .refreshesBp = false, .foldable = true},
    {.keys = {"ScoutTopScene", "HeroRoadPanelScene"}, .refreshesBp = false, .counters = 1, .footer = false},
    {.keys = {"ScoutActScene"}, .refreshesBp = false, .footer = false, .backButton = false},
    {.keys = {"HeroProfileScene"}, .headerInTutorial = false},
    {.keys = {"DeckEditScene", "HeroScene", "HeroRoadCardScene", "CardLevelUpScene", "TakeOverScene"},
     .refreshesBp = false},
    {.keys = {}},  // all others
};

const ScreenLayout& LayoutOf(std::string_view key) {
  auto found = std::ranges::find_if(
      layouts, [key](auto& layout) { return std::ranges::find(layout.keys, key) != layout.keys.end(); });
  return found != std::end(layouts) ? *found : std::end(layouts)[-1];
}

// Canvas units, a step each frame.
constexpr float tickerStep = -.5f, tickerStart = -173.5f, tickerY = -13, tickerEnd = -200;
constexpr float tickerWidth = 367, subTitleRoom = 1120, subTitleRoomBesideBp = 600;
constexpr float titleWidth = 190, titleRoom = 380, plateAroundTitle = 138;

Ref<HeaderController> Header() { return HeaderController::instance(); }

// The plates grow with a long title; only what is wider than the room is written smaller.
void FitTitle(Text& title, const std::vector<Ref<Object>>& plates, float room) {
  const float width = std::clamp(title.Preferred().x + 24, titleWidth, room);
  title.Get<Rect>()->size.x = width;
  for (const Ref<Object>& plate : plates) plate->Get<Rect>()->size.x = width + plateAroundTitle;
}
}  // namespace

// ---- once for the whole run -----------------------------------------------------------------------------------------
void HeaderController::Create() {
  if (instance()) return;
  Copy(Templates::Get("UI/Header"))->Persist();
  Ref<Object> bar = Copy(Templates::Get("UI/Footer"));
  bar->Persist();
  footer = bar->Get<FooterPanel>();
  Header()->closeBtn = bar->Child("01Canvas/Offset/Group/CloseBtn");
  SetCamera();
}

void HeaderController::Init() {
  Scenes::loaded.Add({this, [](const std::string&, LoadMode) { SetCamera(); }});
  Scenes::unloaded.Add({this, [](const std::string&) { SetCamera(); }});
  DBManager::Stored<DB::Model::User>().Add({this, &HeaderController::OnUserStored});
  // Diamonds may come without the player's row, and with no screen waiting for them: a purchase that was left open.
  DBManager::Stored<DB::Model::UserDiamond>().Add({this, [](DB::Model::UserDiamond&) { SetUserInfoUI(); }});
}

void HeaderController::OnUserStored(DB::Model::User& user) {
  if (user.id == APIManager::UserId()) SetUserInfoUI();
}

// Both are drawn by the screen camera of the scene that lies on top, so that popups and their blur cover them.
void HeaderController::SetCamera() {
  auto bases = AllTagged("UI_CameraBase");
  Ref<Object> seen = bases.empty() ? Ref<Object>() : bases.back()->Child(0);
  for (Ref<Object> strip : {Header() ? Ref<Object>(Header()->GetObject()) : Ref<Object>(),
                            footer ? Ref<Object>(footer->GetObject()) : Ref<Object>()})
    if (strip)
      for (auto& canvas : strip->AllBelow<Canvas>(WithHidden))
        canvas->camera = seen ? seen->Get<Camera>() : Ref<Camera>();
}

// ---- titles ---------------------------------------------------------------------------------------------------------
void HeaderController::SetMainTiele(const std::string& title) {
  const Ref<HeaderController> header = Header();
  header->mainTitleTextList->text = title;
  const bool besideRank = header->userStateUIList.at(int(UserStatusType::Rank))->Active();
  FitTitle(*header->mainTitleTextList, header->titleBaseList, besideRank ? titleWidth : titleRoom);
}

void HeaderController::SetEventBaseVisible(bool visible) {
  Header()->titleBaseList.at(int(TitleBaseType::Event))->SetActive(visible);
}

std::string HeaderController::GetMainTiele() { return Header()->mainTitleTextList->text; }

std::string HeaderController::GetSubTiele() { return Header()->subTitleTextList->text; }

void HeaderController::SetSubTiele(const std::string& title) {
  Header()->subTitleTextList->text = title;
  Header()->isSubText = false;
  *initScroll = false;
  Header()->StopTasks("SetUpTicker");
  if (Header()->FitSubTitle()) return;
  if (Header()->GetObject().ActiveInTree()) Header()->StartTask(Header()->SetUpTicker(), "SetUpTicker");
}

// A sub title that has room stands still on a band of its own width. False: it is too long, and has to run.
bool HeaderController::FitSubTitle() {
  const float width = subTitleTextList->Preferred().x;
  const bool besideBp = userStateUIList.at(int(UserStatusType::BP))->Active();  // its countdown hangs into this line
  const bool fits = width <= (besideBp ? subTitleRoomBesideBp : subTitleRoom);
  Ref<Object> band = scroll->Parent()->Parent();
  band->SetActive(!subTitleTextList->text.empty());
  band->Get<Rect>()->size.x = fits ? width + 28 : tickerWidth;
  if (!fits) return false;
  subTitleTextList->GetObject().SetLocalPosition({-width / 2, tickerY, 0});
  for (auto& copy : _subTitleTexts)
    if (copy != subTitleTextList) copy->text.clear();
  return true;
}

// Three copies of the sub title one behind the other run as an endless band.
Task HeaderController::SetUpTicker() {
  if (*initScroll) co_return;
  *initScroll = true;
  isSubText = false;
  co_await NextFrame();
  if (_subTitleTexts.empty()) {
    _subTitleTexts = {subTitleTextList};
    for (int i = 1; i < 3; ++i)
      _subTitleTexts.push_back(Copy(subTitleTextList->GetObject(), scroll, Keep::Local)->Get<Text>());
  }
  _subTextStringWidth = subTitleTextList->size * float(Utf16Length(subTitleTextList->text)) + 20;
  for (int i = 0; i < 3; ++i) {
    _subTitleTexts[i]->GetObject().SetLocalPosition({tickerStart + float(i) * _subTextStringWidth, tickerY, 0});
    _subTitleTexts[i]->text = subTitleTextList->text;
  }
  co_await NextFrame();
  scroll->SetActive(true);
  isSubText = true;
  *initScroll = false;
}

void HeaderController::OnUpdate() {
  if (*iniBPCheck && Clock::unscaledTime >= nextBpCheck_) {
    nextBpCheck_ = Clock::unscaledTime + 1;
    if (auto* player = OwnUser()) SetBPDisplay(*player);
  }
  if (!isSubText) return;
  for (auto& copy : _subTitleTexts) {
    Vec3 at = copy->GetObject().LocalPosition();
    at.x += tickerStep;
    if (at.x + _subTextStringWidth < tickerEnd) at.x += 3 * _subTextStringWidth;
    copy->GetObject().SetLocalPosition(at);
  }
}

// ---- counters -------------------------------------------------------------------------------------------------------
void HeaderController::SetUserStateVisible(UserStatusType which, bool on) {
  Header()->userStateUIList.at(int(which))->SetActive(on);
}

void HeaderController::SetUserInfoUI(UserStatusType) {
  auto* player = OwnUser();
  if (!player) return;
  Header()->ShowCounters();
  if (*isTutorial) Header()->userStateTextList[int(UserStatusType::Kiseki)]->text = "0";
  Header()->SetBPDisplay(*player);
}

void HeaderController::ShowCounters() {
  userStateTextList[int(UserStatusType::Diamond)]->text =
      std::to_string(ItemManager::GetNum(ItemType::DIA, ItemManager::DiamondID));
  userStateTextList[int(UserStatusType::Kiseki)]->text =
      std::to_string(ItemManager::GetNum(ItemType::KISEKI, ItemManager::KisekiID));
  userStateTextList[int(UserStatusType::Rank)]->text = std::to_string(Utility::ClientAPI::GetRank());
  auto* profile = OwnProfile();
  rankGauge->fill = Utility::ClientAPI::GetRankGuage();
  playerName->text = profile ? profile->user_name : "";
}

void HeaderController::SetKiseki(std::optional<std::string> number, bool tutorial) {
  *isTutorial = tutorial;
  Header()->userStateTextList[int(UserStatusType::Kiseki)]->text =
      number ? *number : std::to_string(ItemManager::GetNum(ItemType::KISEKI, ItemManager::KisekiID));
}

void HeaderController::BpCheck() { *iniBPCheck = true; }

void HeaderController::SetBPDisplay(const DB::Model::User& user) {
  const int now = user.GetBP(), max = user.GetMaxBP();
  maxBPIcon->SetActive(now >= max);
  notMaxBPIcon->SetActive(now < max);
  notMaxBPIcon->GetBelow<Text>(WithHidden)->text = user.GetBpRecoveryTimeText();
  userStateTextList[int(UserStatusType::BP)]->text =
      fmt::format("<color=#{}>{}</color>/{}", now > max ? "FF4C4C" : "0D274C", now, max);
  bpGauge->fill = now < max ? float(now) / float(max) : 1;
}

// ---- what is shown --------------------------------------------------------------------------------------------------
void HeaderController::ShowHeader() { Header()->GetObject().SetActive(true); }

void HeaderController::HideHeader() { Header()->GetObject().SetActive(false); }

void HeaderController::ShowFooter() {
  footer->GetObject().SetActive(true);
  footer->SetDontTouchObject(false, "All");
  footer->SetDontTouchObject(false, "Panel");
}

void HeaderController::HideFooter() { footer->GetObject().SetActive(false); }

static void SwitchButton(Ref<Object> button, bool on) {
  if (!button) return;
  for (auto& graphic : button->AllBelow<Graphic>(WithHidden)) graphic->SetEnabled(on);
  button->Get<Button>()->SetEnabled(on);
}

void HeaderController::ShowFooterCloseBtn() { SwitchButton(Header()->closeBtn, true); }

void HeaderController::HideFooterCloseBtn() { SwitchButton(Header()->closeBtn, false); }

void HeaderController::DisplayUI(bool on) {
  footer->GetObject().SetActive(on);
  footer->SetDontTouchObject(!on, "All");
  footer->SetDontTouchObject(!on, "Panel");
  Header()->GetObject().SetActive(on);
}

void HeaderController::SetFooterDontTouch(bool on) { footer->SetDontTouchObject(on, "All"); }

Hold HeaderController::HoldFooter() { return footer->HoldTouches(); }

Task HeaderController::SetTitleUI(std::string key) {
  if (key.empty()) key = Scenes::Active().empty() ? "StoryScene" : Scenes::Active();
  ShowOnly(userStateBaseUIList, -1);
  ShowOnly(userStateUIList, -1);
  titleObject->SetActive(true);
  disableBackButton->SetActive(false);
  HideFooterCloseBtn();

  const ScreenLayout& layout = LayoutOf(key);
  if (!layout.header || (*isTutorial && !layout.headerInTutorial)) {
    HideFooter();
    HideHeader();
    co_return;
  }
  if (layout.refreshesBp) BpCheck();
  for (int i = 0; i < layout.counters; ++i) userStateUIList.at(i)->SetActive(true);
  if (layout.counters) userStateBaseUIList.at(layout.counters - 1)->SetActive(true);
  if (layout.footer)
    ShowFooter();
  else
    HideFooter();
  if (layout.foldable) ShowFooterCloseBtn();
  titleObject->SetActive(!layout.home);
  PlaceRank(layout.home);
  disableBackButton->SetActive(!layout.backButton);
  if (layout.events && FeatureHooks::IsBattleEventChosen()) key = "EventBattleScene";

  ShowHeader();
  SetMainTiele(GetMainTiele());  // their room has changed
  SetSubTiele(GetSubTiele());
  if (parkRankUpAniamtor->State().name == "In") SetParkRankAnimation(true);  // the show's scene has gone before its end
  if (footer->GetObject().ActiveInTree()) footer->Draw();
  if (TitleBaseType type; FromText(key, type)) {
    ShowOnly(titleBaseList, int(type));
  } else {
    ShowOnly(titleBaseList, -1);
    Log::Debug("シーンが定義されていません。：" + key);
  }

  ShowCounters();
  static const DB::Model::User nobody;
  const auto* player = OwnUser();
  SetBPDisplay(player ? *player : nobody);
  co_await NextFrame();
}

void HeaderController::PlaceRank(bool atHome) {
  userStateUIList.at(int(UserStatusType::Rank))->SetParent(rankPlaces.at(atHome), Keep::Nothing);
}

// ---- buttons --------------------------------------------------------------------------------------------------------
Hold HeaderController::HoldBackButton() {
  static Lasting<Holds> holds;
  const Ref<Button> button = Header()->backButton;
  button->interactable = false;
  return holds->Take({button, [button] { button->interactable = true; }});
}

bool HeaderController::IsBackHeld() { return !Header()->backButton->interactable; }

void HeaderController::RestBackButton() {
  Header()->disableBackButton->SetActive(true);
  UnityAndroid::ResetCallbackAll();
}

void HeaderController::AddButtonEvent(Callback<void()> back, bool isStackEscape) {
  disableBackButton->SetActive(false);
  backButton->clicked.Set(back);
  if (auto sound = backButton->Get<SoundPlayer>()) sound->SetButtonSE();
  if (isStackEscape) UnityAndroid::SetScreenCallback(back);
}

Task HeaderController::WaitAnimation(Ref<Animator> animator, Callback<void()> then) {
  co_await NextFrame();
  co_await Until([animator] { return !animator || animator->State().time >= 1; });
  then();
}

void HeaderController::OnclickShop(std::string name) {
  if (IsBackHeld()) return;
  btnName = std::move(name);
  Scenes::loaded.Remove({this, &HeaderController::ShopPage});  // of a tap just before
  if (Scenes::Active() != ClassName<MenuTopScene>()) Scenes::loaded.Add({this, &HeaderController::ShopPage});
  FeatureHooks::OpenShop(btnName);
}

void HeaderController::ShopPage(const std::string&, LoadMode) {
  Scenes::loaded.Remove({this, &HeaderController::ShopPage});
  StartTask(EnterShop(), "EnterShop");
}

Task HeaderController::EnterShop() {
  co_await Until([] { return !*LoadingManager::inLoading; });
  co_await NextFrame();
  SetMainTiele("ショップ");
  SetSubTiele("購入する商品を選択してください");
  ShowOnly(titleBaseList, int(TitleBaseType::ShopScene));
}

void HeaderController::OnclickBpPopup(std::string name) {
  btnName = std::move(name);
  FeatureHooks::OpenBpRecovery();
}

void HeaderController::OnInfoBtn(int type, Callback<void()> closed) { FeatureHooks::OpenHelp(type, closed); }

void HeaderController::SetParkRankAnimation(bool ended) {
  const char* state = ended ? "Out" : "In";
  parkRankUpAniamtor->Play(state, 0, 0);
  if (auto bar = footer->GetObject().Child(0)->Child(0)->GetBelow<Animator>(WithHidden)) bar->Play(state, 1, 0);
}

void HeaderController::LoadedMissionTabChange(int tab) { FeatureHooks::OpenMissionsAt(tab); }

void HeaderController::SetStoryPanelNewIcon() { footer->SetStoryPanelNewIcon(); }

void HeaderController::SetParkPanelNewIcon() { footer->SetParkPanelNewIcon(); }
