#include "home/shell/footer_panel.h"

#include <algorithm>

#include "app/feature_hooks.h"
#include "app/scenes.h"
#include "app/time_info.h"
#include "assets/audio_manager.h"
#include "home/shell/header_controller.h"
#include "net/api_manager.h"
#include "net/own_rows.h"
#include "net/records/items.h"
#include "net/records/player.h"
#include "net/table_manager.h"

REGISTER(FooterPanel, AppFw::PanelBase)

using Place = DB::FooterInfo::DisplayName;

struct FooterPanel::Tab {
  std::string_view key;
  std::vector<std::string> scenes;  // it is lit in all of them; the first one is its root
  Place place;                      // of its hints
  const char* hintLog;
  bool forgetsScout = false;  // the scout screen then begins with its first banner
};

const FooterPanel::Tab FooterPanel::tabs[] = {
    {"Home", {ClassName<MyRoomScene>()}, Place::MyRoom, "ホーム", true},
    {"Story", {ClassName<StoryScene>()}, Place::Story, "ストーリー"},
    {"Scout", {ClassName<ScoutTopScene>()}, Place::Scout, "スカウト", true},
    {"Battle", {ClassName<PrepareBattleScene>()}, Place::Battle, "バトル"},
    {"Hero",
     {ClassName<HeroScene>(), ClassName<DeckEditScene>(), ClassName<CardLevelUpScene>(), ClassName<HeroRoadScene>(),
      ClassName<LimitBreakScene>(), ClassName<HeroProfileScene>()},
     Place::Hero,
     "ヒーロー"},
    {"Park",
     {ClassName<AreaMapScene>(), ClassName<CommonAreaScene>(), ClassName<FerrisWheelScene>()},
     Place::Park,
     "パ－ク"},
    {"Menu",
     {ClassName<MenuTopScene>(), ClassName<MyProfileScene>(), ClassName<ItemListScene>(), ClassName<AlbumScene>(),
      ClassName<FriendScene>()},
     Place::Menu,
     "メニュー"},
};

namespace {
// Hints with a bubble of their own.
constexpr int PARK_EVENT_POP = 6, PARK_BONUS_POP = 2, BATTLE_EVENT_POP = 5, BATTLE_HALF_POP = 3, BATTLE_FOURTH_POP = 4;
constexpr int unread = 1, openRequest = 1;

std::string ParentName(const Component& part) {
  Ref<Object> parent = part.GetObject().Parent();
  return parent ? parent->name : "";
}

template <class T>
bool HasUnread() {
  return OwnRow<T>([](const T& story) { return story.status == unread; });
}
}  // namespace

const FooterPanel::Tab* FooterPanel::TabOf(std::string_view scene) {
  for (auto& tab : tabs)
    if (std::ranges::find(tab.scenes, scene) != tab.scenes.end()) return &tab;
  return nullptr;
}

bool FooterPanel::IsTutorial() { return *HeaderController::isTutorial || FeatureHooks::IsTutorialRunning(); }

Task FooterPanel::DoAwake() {
  isDontTouchActive = dontTouchObject->Active();
  isDontTouchPanelActive = dontTouchPanelObject->Active();
  co_await NextFrame();
}

Task FooterPanel::OnBusiness() { co_await NextFrame(); }

// A panel switches itself on at the end of its start; the first scene may have hidden the footer by then.
Task FooterPanel::OnShow() {
  isPlaying = false;
  co_await NextFrame();
}

void FooterPanel::DoStart() {
  if (GetObject().ActiveInTree()) Draw();
}

void FooterPanel::Draw() {
  if (canvasGroup) canvasGroup->opacity = 1;
  const DateTime now = TimeInfo::NowData();
  footerInfos.clear();
  for (auto& hint : TableManager<DB::FooterInfo>::GetData())
    if (hint.open_at <= now && now <= hint.close_at) footerInfos.push_back(&hint);
  if (!groupAnimator) groupAnimator = GetObject().GetBelow<Animator>(WithHidden);
  buttonList = GetObject().AllBelow<Button>(WithHidden);

  const std::string& scene = Scenes::Active();
  const Tab* lit = TabOf(scene);
  for (auto& image : GetObject().AllBelow<Image>(WithHidden)) {
    Object& object = image->GetObject();
    if (object.name == "OpenBtn" && !openButton) openButton = object.Get<Button>();
    if (object.name == "CloseBtn" && !closeButton) closeButton = object.Get<Button>();
    if (object.name != "BtnOn" || !object.Parent()) continue;
    const std::string key =
        object.Parent()->name == "Origin" ? ParentName(*object.Parent()->Get<Rect>()) : object.Parent()->name;
    object.SetActive(lit && lit->key == key);
  }
  OnOpenButton(false);

  for (auto& pops : {std::vector{StoryPop}, ParkPops, BattlePops})
    for (auto& pop : pops)
      if (pop) pop->SetActive(false);
  const bool atHome = scene == ClassName<MyRoomScene>();
  for (auto& button : buttonList) {
    const std::string key = ParentName(*button);
    if (Ref<Object> plain = button->GetObject().Child(1); plain && key != "Group")
      plain->SetActive(!lit || lit->key != key);
    button->clicked.Clear();
    if (atHome) button->clicked.Add({this, [] { FeatureHooks::EndVisit(); }});
    auto tab = std::ranges::find(tabs, key, &Tab::key);
    if (tab == std::end(tabs)) continue;
    ShowHint(*tab);
    button->clicked.Add({this, [this, tab] { OnTab(*tab); }});
  }
  if (openButton) openButton->clicked.Add({this, [this] { OnOpenButton(true); }});
  if (closeButton) closeButton->clicked.Add({this, [this] { OnCloseButton(true); }});

  if (atHome) SetStoryPanelNewIcon();
  SetParkPanelNewIcon();
}

// The first hint for a tab counts.
void FooterPanel::ShowHint(const Tab& tab) {
  auto hint = std::ranges::find_if(footerInfos, [&](auto* info) { return info->disp_num == int(tab.place); });
  if (hint == footerInfos.end()) return;
  const auto id = (*hint)->id;
  std::string what = std::string("吹き出し表示：") + tab.hintLog;
  if (tab.place == Place::Story || tab.place == Place::Battle || tab.place == Place::Park) {
    if (IsTutorial()) return;
    if (tab.place == Place::Battle) what += std::to_string(id);
  }
  Log::Debug(what);
  Ref<Object> pop;
  if (tab.place == Place::Story) pop = StoryPop;
  if (tab.place == Place::Park)
    pop = id == PARK_EVENT_POP ? ParkPops.at(1) : id == PARK_BONUS_POP ? ParkPops.at(0) : Ref<Object>();
  if (tab.place == Place::Battle)
    pop = id == BATTLE_HALF_POP     ? BattlePops.at(0)
          : id == BATTLE_FOURTH_POP ? BattlePops.at(1)
          : id == BATTLE_EVENT_POP  ? BattlePops.at(2)
                                    : Ref<Object>();
  if (pop) pop->SetActive(true);
}

void FooterPanel::OnTab(const Tab& tab) {
  AudioManager::PlayOnRom("Sound_OnROM", "SE_00CMN_0005_Button");
  if (Scenes::Active() == tab.scenes[0]) return AppSceneManager::ReloadScene();
  AppSceneManager::ChangeScene(tab.scenes[0], false);
  if (tab.forgetsScout) FeatureHooks::ForgetScout();
}

void FooterPanel::OnOpenButton(bool isPlaySe) {
  if (isOpenButton) return;
  groupAnimator->Play("OpenIn", 0, 0);
  if (isPlaySe) AudioManager::Play("SE_Common", "SE_Footer_Open");
  SetDontTouchObject(false, "Panel");
  isOpenButton = true;
}

void FooterPanel::OnCloseButton(bool isPlaySe) {
  if (!isOpenButton) return;
  groupAnimator->Play("CloseIn", 0, 0);
  if (isPlaySe) AudioManager::Play("SE_Common", "SE_Footer_Close");
  SetDontTouchObject(true, "Panel");
  isOpenButton = false;
}

void FooterPanel::SetDontTouchObject(bool on, std::string_view type) {
  if (type == "All" && on != isDontTouchActive) {
    isDontTouchActive = on;
    ShowCover();
  }
  if (type == "Panel" && on != isDontTouchPanelActive) dontTouchPanelObject->SetActive(isDontTouchPanelActive = on);
}

Hold FooterPanel::HoldTouches() {
  const Hold hold = touchesHeld_.Take({this, &FooterPanel::ShowCover});
  ShowCover();
  return hold;
}

void FooterPanel::ShowCover() { dontTouchObject->SetActive(isDontTouchActive || touchesHeld_.Any()); }

// ---- badges ---------------------------------------------------------------------------------------------------------
void FooterPanel::SetStoryPanelNewIcon() {
  if (!TableManager<DB::UserStoryMain>::GetData().empty())
    UpdatePanelNewIcon();
  else
    StartTask(APIManager::Get("story/get", {this, &FooterPanel::UpdatePanelNewIcon}), "story/get");
}

void FooterPanel::UpdatePanelNewIcon() {
  StoryAttention->SetActive(HasUnread<DB::UserStoryMain>() || HasUnread<DB::UserStoryHero>() ||
                            HasUnread<DB::UserStoryEvent>());
}

void FooterPanel::SetParkPanelNewIcon() {
  const auto waits = [](auto& work) { return work.status == openRequest && work.expire_date > TimeInfo::NowData(); };
  ParkAttention->SetActive(OwnRow<DB::UserWork>(waits) != nullptr);
}
