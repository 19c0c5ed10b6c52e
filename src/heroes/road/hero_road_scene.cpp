#include "heroes/road/hero_road_scene.h"

#include <fmt/format.h>

#include "app/scenes.h"
#include "cards/card_data_manager.h"
#include "cards/card_status.h"
#include "cards/details/card_details_popup.h"
#include "cards/widgets/card_parts.h"
#include "heroes/road/hero_road_cost_ui.h"
#include "heroes/road/hero_road_panel.h"
#include "home/shell/header_controller.h"
#include "net/own_rows.h"
#include "net/records/cards.h"
#include "net/records/player.h"
#include "scenario/mini_tutorial.h"

REGISTER(HeroRoadScene, AppFw::SceneBase)
REGISTER(HeroCardPanel, CardGrowthPanel)
REGISTER(HeroButtonNode, Component)
REGISTER(HeroRoadCardInfo, CardSmallInfoUIBase)

namespace {
constexpr auto kHelp = MiniTutorial::MiniTutorialType::HeroRode;

void ShowListHeader() {
  HeaderController::SetMainTiele("ヒーローロード");
  HeaderController::SetSubTiele("ヒーローロードを開放するカードを選んでください");
  HeaderController::instance()->StartTask(HeaderController::instance()->SetTitleUI("HeroRoadCardScene"));
}
}  // namespace

// ---- the scene ------------------------------------------------------------------------------------------------------
Task HeroRoadScene::DoAwake() {
  HeaderController::instance()->AddButtonEvent({this, &HeroRoadScene::OnReturnBtnClick}, true);
  HeaderController::SetUserInfoUI();
  HeaderController::ShowFooter();
  ShowListHeader();
  if (OwnRows<DB::UserCard>().empty()) co_await APIManager::Get("card/get");
  co_await CardDataManager::GetUserCardData();
  MiniTutorial::OpenOnce("HeroRode", kHelp);
}

void HeroRoadScene::OnReturnBtnClick() {
  if (HeaderController::IsBackHeld()) return;  // the back key rests with the button
  if (rno == eSceneRno::Top) return ChangeScene(ClassName<HeroScene>());
  HeaderController::ShowFooter();
  heroRaod->SetActive(false);
  cardList->SetActive(true);
}

// ---- the list -------------------------------------------------------------------------------------------------------
Task HeroCardPanel::OnBusiness() {
  ShowListHeader();
  if (Ref<HeroRoadScene> scene = heroRoadSceneObject ? heroRoadSceneObject->Get<HeroRoadScene>() : nullptr) {
    scene->SetRno(HeroRoadScene::eSceneRno::Top);
    HeaderController::instance()->AddButtonEvent({scene, &HeroRoadScene::OnReturnBtnClick}, false);
  }
  co_await BuildList(true);
  infoBtn->clicked.Set({this, [] { HeaderController::instance()->OnInfoBtn(int(kHelp)); }});
}

void HeroCardPanel::SetListData(bool isChange, const std::string& key) { SetList(isChange, key); }

void HeroCardPanel::OnCardClicked(DB::UserCard& own, DB::Card& card, Ref<CommonCardS> cell,
                                  CommonCardBase::AccessoriesFilter) {
  if (!heroRoadPrefab) return;
  heroRoadPrefab->SetActive(true);
  SetHidePartOjbectDisEnable();
  Ref<HeroRoadPanel> board = heroRoadPrefab->Get<HeroRoadPanel>();
  if (!board) return Log::Error(" *** HeroRoadPanel 取得失敗 *** ");
  board->Init_DB(own, card, cell);
  board->Initialize(own.id);
}

void HeroCardPanel::SetHidePartOjbectDisEnable() {
  GetObject().SetActive(false);
  HeaderController::HideFooter();
  HeaderController::SetUserInfoUI();
}

// ---- the cell -------------------------------------------------------------------------------------------------------
void HeroRoadCardInfo::Initialize(const DB::UserCard& userCard, Ref<Object> cardTemplate,
                                  Callback<void(std::int64_t)> tapped) {
  callback = tapped;
  Initialize(userCard.id, cardTemplate);
}

void HeroRoadCardInfo::initializeCardInfo(const Rows<DB::Card>* cards, const Rows<DB::UserCard>* userCards,
                                          const Rows<DB::Unit>*) {
  CardSmallInfoUIBase::initializeCardInfo(nullptr, nullptr, nullptr);
  const Shown shown = FindShown(cards, userCards);
  if (!shown.card) return;
  Ref<Object> hearts = heart01Image->GetObject().Parent()->Parent();
  for (const Ref<Object>& mark : {evolutionIconGo, organizationGo, efficacyGo, hearts, ConvoyGo, limitBreakGo, hpGo,
                                  atkGo, defGo, conversionIconGo, degreeOfReliabilityNumGo, costumeGo, LvMaxGo})
    CardParts::Show(mark, false);
  CardParts::Show(lvGo);
  lvText->text = fmt::format("Lv.{}", UserCardUtility::GetUserCardLevel(shown.userCard));
}

void HeroRoadCardInfo::OnPointerClick(const PointerEvent&) { callback(userCardID); }

void HeroRoadCardInfo::onPressCard() {
  const DB::Card* card = CardDataManager::instance().GetCardByUserCardID(userCardID);
  if (!card) return;
  Ref<Object> details = Copy(CardDetailUI, GetObject().GetAbove<Canvas>()->GetObject());
  details->SetActive(true);
  details->Get<CardDetailsPopup>()->Initialize(card->id);
}
