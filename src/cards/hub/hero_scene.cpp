#include "cards/hub/hero_scene.h"

#include "app/scenes.h"
#include "assets/asset_bundle_manager.h"
#include "assets/my_room_audio.h"
#include "battle/sim/battle_resources.h"
#include "cards/card_data_manager.h"
#include "cards/hero_card_data_manager.h"
#include "decks/deck_edit_overlay.h"
#include "heroes/popups/embedded_road_popups.h"
#include "heroes/road/hero_road_panel.h"
#include "heroes/road/hero_road_scene.h"
#include "home/shell/header_controller.h"
#include "net/api_manager.h"

REGISTER(HeroScene, AppFw::SceneBase)
REGISTER(HeroPanel, AppFw::PanelBase, OnEditDeckBtnClicked, OnLevelUpBtnClicked, OnLimitBreakBtnClicked,
         OnHeroRoadBtnClicked, OnHeroProfileBtnClicked)
REGISTER(HeroEditHeaderPanel, Component)
REGISTER(Manager::HeroCardDataManager, Component)

// ---- the scene ------------------------------------------------------------------------------------------------------
Task HeroScene::DoAwake() {
  AssetBundleManager::SetEnebaleObjectCash();
  holdsObjectCache_ = true;
  co_await APIManager::Get("card/get");
  co_await CardDataManager::GetUserCardData();
  co_await Until([] { return BattleUtility::IsInit(); });  // the deck editor shows the fighters
  OnHeroTopPanel();
  HeaderController::SetUserInfoUI();
}

void HeroScene::DoStart() {
  MyRoomAudio::PlayMyRoomBgm();
  ReleaseObjectCache();
}

void HeroScene::OnDestroy() {
  ReleaseObjectCache();  // it may end before it has started
  SceneBase::OnDestroy();
}

void HeroScene::ReleaseObjectCache() {
  if (std::exchange(holdsObjectCache_, false)) AssetBundleManager::SetDisableObjectCash();
}

void HeroScene::SetTitles(const std::string& layout, const std::string& title, const std::string& hint) {
  HeaderController::SetMainTiele(title);
  HeaderController::SetSubTiele(hint);
  StartTask(HeaderController::instance()->SetTitleUI(layout));
}

void HeroScene::OnHeroTopPanel() {
  status = Status::TOP;
  ShowPanel(HeroPanel);
  SetTitles("HeroScene", "ヒーロー管理",
            "ヒーロー管理では、「デッキ編成」「レベルアップ」「ヒーローロード」「限界突破」「ヒーロープロフィール」"
            "の確認が行えます");
  HeaderController::instance()->AddButtonEvent({this, &HeroScene::OnReturnBtnClicked});
  HeaderController::ShowFooter();
}

void HeroScene::OnHeroRoadBtnClicked() {
  status = Status::CARD_SELECT;
  ShowPanel(HeroCardPanel);
  SetTitles("HeroRoadScene", "ヒーローロード", "ヒーローロードを開放するカードを選んでください");
}

void HeroScene::OnHeroRoadCardClicked(std::int64_t userCard) {
  status = Status::HERO_ROAD;
  roadStatus->UserCardId = userCard;
  ShowPanel(HeroRoadPanel);
  HeroRoadPanel->Initialize(userCard);
  SetTitles("HeroRoadScene", "ヒーローロード", "開放するマスを選んでください");
  HeaderController::SetUserStateVisible(HeaderController::UserStatusType::Diamond, true);
  HeaderController::HideFooter();
}

void HeroScene::OnReturnBtnClicked() {
  switch (status) {
    case Status::TOP: return ChangeScene(ClassName<MyRoomScene>());
    case Status::CARD_SELECT: return OnHeroTopPanel();
    case Status::HERO_ROAD: return OnHeroRoadBtnClicked();
  }
}

// ---- its first view -------------------------------------------------------------------------------------------------
Task HeroPanel::DoAwake() { co_await NextFrame(); }

Task HeroPanel::OnBusiness() { co_await NextFrame(); }

void HeroPanel::OnEditDeckBtnClicked() {
  UICommonUtility::SetDeckEditData(ClassName<::HeroScene>(), {HeroScene, &::HeroScene::OnHeroTopPanel}, 0);
}

void HeroPanel::OnLevelUpBtnClicked() { HeroScene->ChangeScene(ClassName<CardLevelUpScene>()); }

void HeroPanel::OnLimitBreakBtnClicked() { HeroScene->ChangeScene(ClassName<LimitBreakScene>()); }

void HeroPanel::OnHeroRoadBtnClicked() { HeroScene->ChangeScene(ClassName<HeroRoadScene>()); }

void HeroPanel::OnHeroProfileBtnClicked() { HeroScene->ChangeScene(ClassName<HeroProfileScene>()); }

void HeroPanel::onHeroRoadCardClicked(std::int64_t userCard) { HeroScene->OnHeroRoadCardClicked(userCard); }

void HeroEditHeaderPanel::OnCreate() { MainText = Get<Text>("MainText"); }
