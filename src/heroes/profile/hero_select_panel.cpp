#include "heroes/profile/hero_select_panel.h"

#include <algorithm>
#include <cmath>

#include "app/common_utility.h"
#include "assets/asset_bundle_manager.h"
#include "assets/audio_manager.h"
#include "heroes/profile/hero_profile_scene.h"
#include "net/error_pop_up_manager.h"
#include "scenario/tutorial/tutorial_manager.h"
#include "ui/showing.h"
#include "ui/ui_common_utility.h"

REGISTER(HeroSetting, void)
REGISTER(TeamOrderData, void)
REGISTER(TeamObject, void)
REGISTER(TeamButton, Component)
REGISTER(HeroProfileHeroSelectPanel, AppFw::PanelBase, OnLeftArrowBtnClicked, OnRightArrowBtnClicked,
         _OnHeroProfileScrollViewChanged)
REGISTER(HeroProfileCharacterUI, Component)

namespace {
constexpr const char* kLeftArrow = "BgCanvas/HeroSelect/Cmn_ArrowBtnLeft02/ArrowBtn";
constexpr const char* kRightArrow = "BgCanvas/HeroSelect/Cmn_ArrowBtnRight02/ArrowBtn";
constexpr float kMoveSeconds = .3f;
constexpr float kSmallestSwipe = .01f;
constexpr float kSamePlace = .00001f;
}  // namespace

// ---- the pages ------------------------------------------------------------------------------------------------------
Task HeroProfileHeroSelectPanel::DoAwake() {
  if (std::exchange(init, true)) co_return;
  TeamScrollRect->movement = ScrollView::Movement::clamped;
  TeamScrollRect->inertia = false;
  MakePages();
  for (int page = 0; page < MenuRoot->ChildCount(); ++page) {
    Ref<Button> button = MenuRoot->Child(page)->GetBelow<Button>(WithHidden);
    Ref<Object> object = button->GetObject();
    object->GetOrAdd<TeamButton>()->no = page;
    button->clicked.Add({this, [this, object] { OnTeamMenuBtnClicked(object); }});
  }

  // It is still invisible: it begins on its page without passing the others.
  if (!std::exchange(isAdv, false)) currentTeamIndex = 0;
  currentTeamType = TeamOrderList.at(std::size_t(currentTeamIndex)).TeamType;
  TeamScrollRect->content->LayoutNow();
  currentScrollPosition = getTeamScrollPosition(currentTeamIndex);
  FinishMove();
  initializeTeamInfo();
}

Task HeroProfileHeroSelectPanel::OnBusiness() { co_await NextFrame(); }

void HeroProfileHeroSelectPanel::MakePages() {
  Ref<Object> content = TeamScrollRect->content->GetObject();
  CommonUtility::DestroyAllChilds(content);
  for (int index = 0; index < PageCount(); ++index) {
    const TeamType team = TeamOrderList[index].TeamType;
    Ref<Object> page = Copy(TeamTemplateGo, content);
    page->SetActive(true);
    CharacterSelectDic[team] = page->Get<HeroProfileCharacterUI>();
    CharacterSelectDic[team]->Initialize(this, team);
    if (team == currentTeamType) currentTeamIndex = index;
  }
}

const TeamOrderData* HeroProfileHeroSelectPanel::PageOfTeam(TeamType team) const {
  const auto found = std::ranges::find(TeamOrderList, team, &TeamOrderData::TeamType);
  return found == TeamOrderList.end() ? nullptr : &*found;
}

const TeamOrderData* HeroProfileHeroSelectPanel::TeamOfHero(std::uint32_t hero) const {
  for (const TeamOrderData& team : TeamOrderList)
    if (std::ranges::count(team.HeroList, hero, &HeroSetting::HeroId)) return &team;
  return nullptr;
}

void HeroProfileHeroSelectPanel::initializeTeamInfo() {
  for (int page = 0; page < PageCount(); ++page)
    if (Ref<HeroProfileCharacterUI> heroes = CharacterSelectDic[TeamOrderList[page].TeamType])
      heroes->SetEnableActor(std::abs(page - currentTeamIndex) <= 1);

  CommonUtility::DestroyAllChilds(BgLineGoRoot);
  const auto background = std::ranges::find(TeamLineGoList, currentTeamType, &TeamObject::TeamType);
  if (background != TeamLineGoList.end()) Copy(background->Prefab, BgLineGoRoot, Keep::Nothing);

  const std::string name = TeamInfo::GetTeamName(currentTeamType, false);
  UICommonUtility::ShowHideChildGo(TeamNameRoot, name);
  for (Ref<Object> button : MenuRoot->Children())
    button->Child("Cmn_HeroTeamBtnFocusFrm01")->SetActive(NameHas(button, name));
}

void HeroProfileHeroSelectPanel::_OnHeroProfileScrollViewChanged() {
  if (!init) return;
  isScroll = true;
  if (const int page = getTeamIndexByScrollRect(Live()); page != currentTeamIndex) {
    currentTeamIndex = page;
    currentTeamType = TeamOrderList[page].TeamType;
    initializeTeamInfo();
  }
  Child(kLeftArrow)->SetActive(currentTeamIndex > 0);
  Child(kRightArrow)->SetActive(currentTeamIndex < PageCount() - 1);
}

void HeroProfileHeroSelectPanel::OfferRetry() {
  if (std::exchange(hasOfferedRetry, true)) return;
  using Choice = ErrorPopUpManager::Button;
  const auto retry = [this] {
    hasOfferedRetry = false;
    initializeTeamInfo();
  };
  ErrorPopUpManager::OpenPopUp(ErrorPopUpManager::PopUpType::Error, "ダウンロードエラー",
                               "ヒーローの画像を読み込めませんでした。\n通信環境と空き容量を確認してください。",
                               Choice{"リトライ", {this, retry}}, Choice{"閉じる", {}});
}

// ---- turning them ---------------------------------------------------------------------------------------------------
int HeroProfileHeroSelectPanel::getTeamIndexByScrollRect(float position) const {
  return CommonUtility::Mod(int(std::lrint(position * float(PageCount() - 1))), PageCount());
}

float HeroProfileHeroSelectPanel::getTeamScrollPosition(int page) const {
  return PageCount() < 2 ? 0 : float(page) / float(PageCount() - 1);
}

void HeroProfileHeroSelectPanel::DoUpdate() {
  if (isScrollByArrow) return;
  if (isScroll && Pointer::Released()) SnapAfterRelease();
  if (Pointer::Pressed()) moveType = Move::STAY;
}

// A swipe turns the page, however short it is; a long one rests on the page that fills most of the view.
void HeroProfileHeroSelectPanel::SnapAfterRelease() {
  isScroll = false;
  if (inMoving) return;
  const float swipe = Live() - currentScrollPosition;
  int page = currentTeamIndex;
  if (std::abs(swipe) >= kSmallestSwipe && getTeamIndexByScrollRect(currentScrollPosition) == page)
    page = std::clamp(page + (swipe > 0 ? 1 : -1), 0, PageCount() - 1);
  StartTask(moveDeckScrollRect(getTeamScrollPosition(page)));
}

void HeroProfileHeroSelectPanel::OnLeftArrowBtnClicked() { TurnByArrow(-1); }

void HeroProfileHeroSelectPanel::OnRightArrowBtnClicked() { TurnByArrow(1); }

void HeroProfileHeroSelectPanel::TurnByArrow(int pages) {
  if (isScrollByArrow || moveType == Move::ARROW_BUTTON) return;
  moveType = Move::ARROW_BUTTON;
  isScrollByArrow = true;
  const int page = CommonUtility::Mod(getTeamIndexByScrollRect(Live()) + pages, PageCount());
  StartTask(moveDeckScrollRect(getTeamScrollPosition(page)));
}

void HeroProfileHeroSelectPanel::OnTeamMenuBtnClicked(Ref<Object> button) {
  TeamScrollRect->SetEnabled(true);
  moveType = Move::BUTTON;
  isScrollByArrow = true;
  StartTask(moveDeckScrollRect(getTeamScrollPosition(button->Get<TeamButton>()->no)));
}

// One move at a time: a second one is dropped.
Task HeroProfileHeroSelectPanel::moveDeckScrollRect(float destination) {
  if (std::exchange(inMoving, true)) co_return;
  currentScrollPosition = destination;
  const float start = Live();
  const bool there = std::abs(destination - start) < kSamePlace;
  for (float elapsed = Clock::delta; !there && elapsed <= kMoveSeconds; elapsed += Clock::delta) {
    TeamScrollRect->SetPosition({std::lerp(start, destination, elapsed / kMoveSeconds), 1});
    co_await NextFrame();
  }
  FinishMove();
}

void HeroProfileHeroSelectPanel::FinishMove() {
  TeamScrollRect->SetPosition({currentScrollPosition, 1});
  isScrollByArrow = false;
  inMoving = false;
  moveType = Move::STAY;
  _OnHeroProfileScrollViewChanged();
}

void HeroProfileHeroSelectPanel::OnDisable() {
  const bool hidden = !GetObject().Active();  // not the end of the scene
  if (hidden && inMoving) FinishMove();
}

// ---- one page -------------------------------------------------------------------------------------------------------
void HeroProfileCharacterUI::Initialize(Ref<HeroProfileHeroSelectPanel> panel, TeamType team) {
  if (std::exchange(isInitialized, true)) return;
  panel_ = panel;
  if (const TeamOrderData* page = panel->PageOfTeam(team)) orderData = *page;
  for (std::size_t heroes = 0; heroes < LayoutList.size(); ++heroes) {
    if (heroes == orderData.HeroList.size())
      layout_ = LayoutList[heroes];
    else if (LayoutList[heroes])
      Destroy(LayoutList[heroes]);
  }
  if (layout_) layout_->SetActive(true);
}

void HeroProfileCharacterUI::SetEnableActor(bool enable) {
  enabled_ = enable;
  for (const Ref<Object>& slot : actorDataList) slot->SetActive(enable);
  if (enable && layout_ && loading_ == 0) LoadAdvCharacter();
}

void HeroProfileCharacterUI::LoadAdvCharacter() {
  for (int place = 0; const HeroSetting& hero : orderData.HeroList) {
    Ref<Object> slot = layout_->Child(place++);
    if (!LacksPicture(slot)) continue;
    ++loading_;
    const Callback<void()> ended{this, [this, slot, hero] { WaitLoadActor(slot, hero); }};
    AssetBundleManager::GetUniqueCharacterL(std::to_string(hero.HeroId), 0, slot->Get<Image>(), ended, ended);
  }
}

bool HeroProfileCharacterUI::LacksPicture(Ref<Object> slot) const { return !slot->Get<Image>()->picture; }

void HeroProfileCharacterUI::WaitLoadActor(Ref<Object> slot, const HeroSetting& hero) {
  const bool all = --loading_ == 0;
  if (all && std::ranges::all_of(layout_->Children(), [this](Ref<Object> each) { return LacksPicture(each); }))
    panel_->OfferRetry();
  if (std::ranges::count(actorDataList, slot)) return;
  actorDataList.push_back(slot);
  slot->SetActive(enabled_);
  Ref<Object> target = slot->Child(0);
  target->GetBelow<Text>(WithHidden)->text = TeamInfo::GetHeroNickName(hero.HeroId);
  target->GetOrAdd<Button>()->clicked.Set({this, [this, hero] { onHeroNameBtnClicked(hero); }});
}

void HeroProfileCharacterUI::onHeroNameBtnClicked(const HeroSetting& hero) {
  AudioManager::PlayOnRom("Sound_OnROM", "SE_00CMN_0007_Choose");
  if (isTutorial) {
    if (Ref<TutorialManager> tutorial = TutorialManager::instance()) tutorial->PopUpCardDetail(hero.HeroId);
    return;
  }
  GetObject().GetAbove<HeroProfileScene>()->ShowHeroProfile(hero.HeroId, hero.IsDefault, hero.IsMouthOpen, hero.mien,
                                                            HeroProfilePanel::InfoType::PROFILE);
}

void HeroProfileCharacterUI::SettutorialMode() {
  isTutorial = true;
  panel_->Child("BgCanvas/HeroSelect/TutorialLabel")->SetActive(true);
}
