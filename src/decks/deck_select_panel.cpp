#include "decks/deck_select_panel.h"

#include <fmt/format.h>

#include "app/scenes.h"
#include "app/task_manager.h"
#include "assets/asset_bundle_manager.h"
#include "assets/audio_manager.h"
#include "battle/sim/battle_manager.h"
#include "battle/sim/quest/quest_data_manager.h"
#include "battle/stage/info/stage_select_popup_panel.h"
#include "battle/stage/popup_bp_recovery.h"
#include "battle/stage/prepare_battle_scene.h"
#include "battle/stage/stage_data_manager.h"
#include "battle/stage/stage_look.h"
#include "decks/deck_edit_overlay.h"
#include "decks/deck_parts.h"
#include "home/shell/header_controller.h"
#include "net/api_manager.h"
#include "net/error_popup_panel.h"
#include "net/models.h"
#include "net/records/items.h"
#include "net/records/replies.h"
#include "net/table_manager.h"
#include "story/story_popups.h"
#include "ui/pop_up_manager.h"

REGISTER(DeckSelectPanel, DeckEditBasePanel, OnBattleStartBtnClicked, OnHeroShowSkipBtnClicked, OnInformationBtnClicked,
         OnDeckEditBtnClicked)

namespace ClientAPI = Utility::ClientAPI;
using OpenCondition = StageDataManager::StageOpenCondition;

namespace {
constexpr Vec3 kBesideTime{0, -22.5f, 0}, kInPlaceOfTime{190, -22.5f, 0};  // the sortie's boost mark

StageDataManager& Stages() { return StageDataManager::instance(); }

void ShowFavouredTeam(const DB::Quest& quest, Ref<Object> icons, Ref<Object> none) {
  UICommonUtility::ShowHideChildGo(icons, fmt::format("TeamIcon{}", quest.team_id));
  none->SetActive(quest.team_id == 0);
}

void ShowFavouredElement(const DB::Quest& quest, Ref<Object> icons, Ref<Text> name, Ref<Object> none) {
  UICommonUtility::ShowHideChildGo(icons, fmt::format("Attr{:02}", quest.element_bonus));
  name->text = UICommonUtility::GetPropertyString(quest);
  none->SetActive(quest.element_bonus == 0);
}

const char* WhyNot(OpenCondition condition) {
  switch (condition) {
    case OpenCondition::EVENT_POINT_ERROR: return "イベントptが足りないため\nまだ挑戦できません";
    case OpenCondition::CONSUME_ITEM_ERROR: return "チケットを使って\nボスを出現させてください";
    case OpenCondition::BOSS_NO_APPEAR_ERROR: return "このボスは今は出現していません";
    default: return "このステージはまだ開放されていません";
  }
}
}  // namespace

Task DeckSelectPanel::OnBusiness() {
  PopUpManager::SetCamera();
  PopUpManager::ResetPopUp();
  co_await DeckEditBasePanel::OnBusiness();
}

void DeckSelectPanel::DoStart() {
  DeckEditBasePanel::DoStart();
  const Ref<HeaderController> header = HeaderController::instance();
  header->AddButtonEvent({GetObject().GetAbove<PrepareBattleScene>(), &PrepareBattleScene::OnReturnBtnClicked});
  HeaderController::SetMainTiele("デッキ選択");
  HeaderController::SetSubTiele("デッキを選択してください");
  StartTask(header->SetTitleUI(eventID != 0 ? "EventBattleScene" : "PrepareBattleScene"));
}

// ---- the quest ------------------------------------------------------------------------------------------------------
const DB::Model::Quest& DeckSelectPanel::quest() const {
  static const DB::Model::Quest none;
  const DB::Model::Quest* row = Stages().GetQuest(questID);
  return row ? *row : none;
}

void DeckSelectPanel::Initialize(std::int64_t questId, std::int64_t event) {
  questID = questId;
  eventID = event;
  if (!Stages().GetQuest(questID)) Log::Error(fmt::format("there is no quest {}", questID));
  const auto type = StageType(quest().type);
  HeroShowGo->SetActive(IsShow(type));
  SortieGo->SetActive(IsBossFight(type));
  TicketHeaderGo->SetActive(type == StageType::EVENT_SHOW || type == StageType::EVENT_BOSS);
  if (TicketHeaderGo->Active()) initializeTicketHeader();
  if (IsShow(type)) initializeHeroShow();
  if (IsBossFight(type)) initializeSortie();
  startSortieTimer();

  DeckEditManager& decks = DeckEditManager::instance();
  *UICommonUtility::DeckEditIndex = IsShow(type) ? decks.ShowDeck() : decks.SortieDeck();
  DeckEditBasePanel::Initialize();
  StartTask(SetPreparationBtn());
}

Task DeckSelectPanel::SetPreparationBtn() {
  ShowBattlePreparationBtn = HeroShowBpCostText->Get<Button>("../..");
  if (ShowBattlePreparationBtn) ShowBattlePreparationBtn->interactable = false;
  co_await Until([this] { return canStartedBattle; });
  if (ShowBattlePreparationBtn) ShowBattlePreparationBtn->interactable = true;
}

void DeckSelectPanel::initializeTicketHeader() {
  if (!ticketRawImage)
    ticketRawImage =
        UICommonUtility::CreateRawImage(TicketHeaderGo->Get<Image>("Group/HoldItem/Cmn_SampleEventTicketIcon"));
  const std::int64_t origin = StageLook::OriginOf(eventID);
  for (auto& item : TableManager<DB::Item>::GetData()) {
    if (item.event_id != origin) continue;
    AssetBundleManager::GetTexture(
        fmt::format("Assets/AssetBundle/Images/Event/Battle/EventTicketIcon{}.png", item.image_id), ticketRawImage);
    break;
  }
  TicketHeaderGo->Get<Text>("Group/HoldItem/NumText")->text = std::to_string(Stages().GetEventTicketNum(eventID));
}

void DeckSelectPanel::showCost(ClientAPI::BoostParentObject place, Ref<Text> label,
                               const std::vector<Ref<Object>>& marks) {
  const int cost = StageLook::ShowBoostedCost(place, quest().cost, marks);
  Stages().QuestCost = cost;
  const bool marked = std::ranges::any_of(marks, [](const Ref<Object>& mark) { return mark->Active(); });
  label->text = marked ? fmt::format("<color=#ff4e00>-{}</color>", cost) : fmt::format("-{}", cost);
}

void DeckSelectPanel::initializeHeroShow() {
  const DB::Model::Quest& show = quest();
  showCost(ClientAPI::BoostParentObject::HeroShow, HeroShowBpCostText, ShowBpCostIcons);

  const bool ofEvent = StageType(show.type) == StageType::EVENT_SHOW;
  const Ref<Object> eventTitle = HeroShowStageTeamTextGo->Child("../Event");
  HeroShowStageTeamTextGo->SetActive(!ofEvent);
  eventTitle->SetActive(ofEvent);
  eventTitle->Get<Text>("Text")->text = show.name;
  UICommonUtility::ShowHideChildGo(HeroShowStageTeamTextGo, show.team_id ? std::to_string(show.team_id) : "Joint");
  for (const Ref<Text>& title : HeroShowStageTeamTextGo->AllBelow<Text>(WithHidden)) title->text = show.name;
  HeroShowStageTeamTextGo->Child("Cmn_InfoBtn01")->SetActive(true);

  StageLook::ShowDifficulty(HeroShowDifficultyGo, show);
  ShowFavouredTeam(show, HeroShowFavorTeamGo, HeroShowNoFavorTeamGo);
  ShowFavouredElement(show, HeroShowAttrIconGo, HeroShowAttrText, HeroShowNoAttrGo);
  HeroShowStrengthText->text = std::to_string(show.GetStatusRate());
}

void DeckSelectPanel::initializeSortie() {
  const DB::Model::Quest& sortie = quest();
  SortieStageNameText->text = sortie.name;
  showCost(ClientAPI::BoostParentObject::BattleStart, SortieBpCostText, SortieBpCostIcons);
  showSortieLevel();
  StageLook::ShowDifficulty(SortieDifficultyGo, sortie);
  ShowFavouredTeam(sortie, SortieFavorTeamIconGo, SortieNoFavorTeamGo);
  ShowFavouredElement(sortie, SortieAttrIconGo, SortieAttrText, SortieNoAttrIconGo);
  SortieStrengthText->text = std::to_string(sortie.GetStatusRate());
}

// Of an event's bosses only the special one has a level.
void DeckSelectPanel::showSortieLevel() {
  const bool special = quest().IsEventSpecialBoss();
  SortieLvText->GetObject().SetActive(special || StageType(quest().type) != StageType::EVENT_BOSS);
  const DB::UserSpecialRaid* boss = Stages().GetSpecialRaid(questID);
  const DB::UserRaid* raid = Stages().GetRaid(questID);
  const int bossLevel = boss ? boss->level : 1;
  const int raidLevel = raid ? raid->level : quest().difficulty;
  SortieLvText->text = fmt::format("Lv.{}", special ? bossLevel : raidLevel);
}

void DeckSelectPanel::startSortieTimer() {
  timer_.Stop();
  if (SortieGo->Active()) timer_ = Every(0, 1, {this, &DeckSelectPanel::updateSortieRemaingTimeText});
}

void DeckSelectPanel::updateSortieRemaingTimeText() {
  const bool limited = quest().enter_time != 0;
  SortieRemainingTimeText->GetObject().Parent()->SetActive(limited);
  SortieGo->Child(1)->Child(0)->Child(0)->SetLocalPosition(limited ? kBesideTime : kInPlaceOfTime);
  if (limited) SortieRemainingTimeText->text = UICommonUtility::GetRemainingTimeString(Stages().GetLeftTime(quest()));
}

// ---- skip, information, editor --------------------------------------------------------------------------------------
void DeckSelectPanel::initializeDeckInfo() {
  DeckEditBasePanel::initializeDeckInfo();
  if (HeroShowGo->Active()) UICommonUtility::ShowHideButton(HeroShowSkipBtnGo, canSkip());
}

bool DeckSelectPanel::canSkip() const { return Stages().IsSkipOpened(quest(), deckInView().GetTotalStrength()); }

void DeckSelectPanel::OnHeroShowSkipBtnClicked() {
  if (!canStartedBattle || !CanShowPopup) return;
  if (canSkip()) return PopupPanel->OpenSkipConfirmationPopup(quest(), eventID, getDeckIndexByScrollRect());
  PopUpManager::OpenPopUp<ConditionPopupUI>(PopUpManager::PopUpType::Conditions)
      ->Initialize(Stages().GetSkipConditionList(quest()), ConditionPopupUI::TitleType::BATTLE_SKIP);
}

void DeckSelectPanel::OnInformationBtnClicked() {
  PopupPanel->OpenStageInfoPopup(quest());
  TaskManager::StartCoroutine(openMaskGo(PopupPanel->GetObject()));
}

void DeckSelectPanel::OnDeckEditBtnClicked() {
  if (!canStartedBattle || !CanShowPopup) return;
  HeaderController::instance()->ButtonEventList.clear();
  UICommonUtility::SetDeckEditData(ClassName<PrepareBattleScene>(), {this, &DeckSelectPanel::onBackToThisPanel},
                                   getDeckIndexByScrollRect());
}

void DeckSelectPanel::onBackToThisPanel() {
  DeckEditBasePanel::Initialize();
  startSortieTimer();
}

// ---- the start ------------------------------------------------------------------------------------------------------
void DeckSelectPanel::OnBattleStartBtnClicked() {
  if (!canStartedBattle || !CanShowPopup || request_.Running()) return;
  switch (const OpenCondition condition = Stages().CanPlay(quest(), eventID, true)) {
    case OpenCondition::SUCCESSFUL: startBattle(); break;
    case OpenCondition::BP_ERROR:
      PopupBpRecovery::Open(PopupBpRecovery::BpRecoverTyoe::BP_RECOVER, Stages().QuestCost);
      break;
    case OpenCondition::TIME_LIMIT_ERROR:
      DeckParts::Tell(ErrorPopupPanel, "残り時間が無くなりました\nバトルTOP画面に戻ります\n {エラーコード:0000}",
                      "エラー");
      StartTask(delayDoOnTimeLimitError());
      break;
    default: DeckParts::Tell(ErrorPopupPanel, WhyNot(condition));
  }
}

// However the message is closed: by its button or by the back key.
Task DeckSelectPanel::delayDoOnTimeLimitError() {
  co_await Until([this] { return !ErrorPopupPanel->GetObject().Active(); });
  GetObject().GetAbove<PrepareBattleScene>()->OnToBattleTop();
}

void DeckSelectPanel::startBattle() {
  AudioManager::Play("SE_Common", "SE_Ready_Start");
  const DeckData& deck = deckInView();
  if (deck.CardCount() == 0) return DeckParts::Tell(ErrorPopupPanel, DeckParts::kNeedsACard);
  if (!deck.IsLegal()) return DeckParts::Tell(ErrorPopupPanel, "1デッキ内に、同一ヒーローは設定不可能");
  CanShowPopup = false;
  QuestDataManager& next = QuestDataManager::instance();
  next.CurrentDeckIndex = deck.DeckIndex;
  next.CurrentStageInst = questID;
  next.CurrentEventID = eventID;
  request_ = StartTask(requestBattle(deck.DeckIndex));
}

Task DeckSelectPanel::requestBattle(int deck) {
  Answer<std::optional<API::BattleStart>> answer;
  co_await APIManager::Get<API::BattleStart>("battle/start", answer, {}, {{"quest_id", questID}, {"no", deck + 1}});
  if (!answer.Given()) {
    CanShowPopup = true;
    DeckEditManager::instance().changeDeckFailure(DeckEditManager::instance().GetDeckData(deck));
    co_return;
  }
  const std::optional<API::BattleStart> reply = co_await answer;
  *BattleManager::linkBonus = reply ? reply->link_bonus : "";
  ChangeScene<BattleScene>();
}
