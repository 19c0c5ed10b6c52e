#include "decks/screen/deck_edit_base_panel.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "app/common_utility.h"
#include "app/task_manager.h"
#include "assets/asset_bundle_manager.h"
#include "assets/audio_manager.h"
#include "battle/sim/quest/quest_data_manager.h"
#include "battle/sim/special_attack_data_manager.h"
#include "decks/deck_edit_overlay.h"
#include "decks/deck_parts.h"
#include "decks/popups/link_data_popup_ui.h"
#include "decks/popups/special_attack_popup_ui.h"
#include "home/shell/header_controller.h"
#include "scenario/mini_tutorial.h"
#include "ui/pop_up_manager.h"
#include "ui/ui_common_utility.h"

REGISTER(DeckEditBasePanel, AppFw::PanelBase, OnLeftArrowBtnClicked, OnRightArrowBtnClicked, OnChangeDeckInfoBtnClicked,
         OnSpecialAttackSettingBtnClicked, OnLinkBonusBtnClicked, OnDeckScrollViewChanged)

namespace {
constexpr int kDecks = DeckEditManager::MAX_DECK_NUM, kSlots = DeckData::MAX_CARD_NUM;
constexpr float kPage = .2f;
constexpr float kMargin = .0001f;   // keeps a resting page clear of the border to the one before
constexpr float kLeastDrag = .01f;  // a shorter one turns no page
constexpr float kMoveSeconds = .3f;
constexpr float kSlotHeadroom = 24;  // for the marks that stick out of a card
constexpr std::int64_t kTutorialSlots[kSlots] = {20201001, 20202001, 20203001, 20204001, 20205001};

int WithinDecks(int page) { return CommonUtility::Mod(page, kDecks); }

int PageAt(float position) { return int(std::floor((position + kMargin) / kPage)); }

float RestOf(int page) { return float(page) * kPage + kMargin; }

// "A long ride! Five heroes join it." → "A long ride!"
std::string FirstSentence(const std::string& text) {
  std::size_t end = text.size();
  for (const std::string_view stop : {"。", "！", "？"})
    if (const std::size_t at = text.find(stop); at != text.npos) end = std::min(end, at + stop.size());
  return text.substr(0, end);
}

bool IsSwitchedOff(Ref<Object> object) { return object && (!object->Active() || IsSwitchedOff(object->Parent())); }
}  // namespace

// ---- coming and going -----------------------------------------------------------------------------------------------
Task DeckEditBasePanel::DoAwake() {
  DeckScrollRect->inertia = false;
  co_await NextFrame();
}

Task DeckEditBasePanel::OnBusiness() { co_await NextFrame(); }

void DeckEditBasePanel::DoStart() {
  isScroll = isScrollByArrow = false;
  CanShowPopup = true;
  const DeckEditManager::Listener listener{this, &DeckEditBasePanel::onReceiveDeckEditCallback};
  DeckEditManager::instance().UnRegisterDeckEditCallback(listener);
  DeckEditManager::instance().RegisterDeckEditCallback(listener);
  if (infoBtn) infoBtn->clicked.Set({this, &DeckEditBasePanel::onInfoBtnClicked});
}

void DeckEditBasePanel::OnDisable() {
  DeckEditManager::instance().UnRegisterDeckEditCallback({this, &DeckEditBasePanel::onReceiveDeckEditCallback});
  if (IsSwitchedOff(GetObject())) removeDecks();  // else it is being destroyed, and its slots with it
}

void DeckEditBasePanel::OnDestroy() {
  if (cardTemplateQueue) cardTemplateQueue->RemoveAllGo();
}

// ---- building -------------------------------------------------------------------------------------------------------
void DeckEditBasePanel::InitializeCardQueue() {
  if (cardTemplateQueue) return;
  const auto prepare = [this](Ref<Object> slot) { slot->Get<DeckCardInfoUI>()->Initialize(0, CardChangeTemplateGo); };
  cardTemplateQueue.emplace(CardTemplateGo, kDecks * kSlots, Callback<void(Ref<Object>)>{this, prepare});
}

void DeckEditBasePanel::Initialize() {
  removeDecks();
  MaskGo->SetActive(false);
  onInfoBtn = false;
  currentTypeView = DeckCardInfoUI::CardTypeView::CARD;
  building_ = StartTask(delayInitialize());
}

Task DeckEditBasePanel::delayInitialize() {
  AssetBundleManager::SetEnebaleObjectCash();
  const Finally release([] { AssetBundleManager::SetDisableObjectCash(); });
  DeckScrollRect->SetEnabled(false);
  co_await NextFrame();

  *UICommonUtility::DeckEditIndex = std::clamp(*UICommonUtility::DeckEditIndex, 0, kDecks - 1);
  CurrentDeckIndex = *UICommonUtility::DeckEditIndex;
  InitializeCardQueue();
  for (int deck = 0; deck < kDecks; ++deck) addPage();
  changeDeckInfo();
  currentScrollPosition = RestOf(CurrentDeckIndex);
  fitPages();
  initializeDeckInfo();

  co_await postLoadCardData();
  ShowHideSdCard(!MaskGo->Active());
  DeckScrollRect->SetEnabled(true);
  canStartedBattle = true;
}

void DeckEditBasePanel::addPage() {
  const Ref<Object> page = Object::Create("Deck", DeckScrollRect->content->GetObject());
  page->Add<Rect>();
  for (int i = 0; i < kSlots; ++i) cardTemplateQueue->DequeueGo()->SetParent(page, Keep::Nothing);
  deckGoList.push_back(page);
}

void DeckEditBasePanel::fitPages() {
  pageSize = DeckScrollRect->Get<Rect>()->Size();
  DeckScrollRect->content->size.x = pageSize.x * kDecks;
  const float fit = std::min(1.f, pageSize.y / (CardTemplateGo->Get<Rect>()->size.y * CardScale.y + kSlotHeadroom));
  for (const Ref<Object>& page : deckGoList) {
    page->Get<Rect>()->size = pageSize;
    for (const Ref<Object>& slot : page->Children()) {
      const float left = CardStartOffset + CardWidth * float(slot->Index()) - pageSize.x / 2;
      slot->SetLocalPosition({left + CardWidth / 2, 0, 0});
      slot->SetLocalScale(CardScale * fit);
    }
  }
  setPosition(currentScrollPosition);
}

// A deck a frame, the one in view first.
Task DeckEditBasePanel::postLoadCardData() {
  std::array<int, kDecks> order;
  std::iota(order.begin(), order.end(), 0);
  std::ranges::sort(order, {}, [this](int deck) { return std::pair(std::abs(deck - CurrentDeckIndex), deck); });
  for (const int deck : order) {
    for (int slot = 0; slot < kSlots; ++slot) fillSlot(deck, slot, DeckCardInfoUI::NO_DECK);
    co_await NextFrame();
  }
}

void DeckEditBasePanel::fillSlot(int deckIndex, int slot, int currentDeck) {
  const bool tutorial = QuestDataManager::instance().IsTutorial;
  DeckEditManager& decks = DeckEditManager::instance();
  DeckData& deck = tutorial ? decks.GetTutorialDeckData() : decks.GetDeckData(deckIndex);
  const std::int64_t card = tutorial ? kTutorialSlots[slot] : deck.CardIDList[std::size_t(slot)];
  deckGoList[std::size_t(deckIndex)]->Child(slot)->Get<DeckCardInfoUI>()->Initialize(
      deck, card, slot, CardChangeTemplateGo, SDTemplate, CardScale.x, currentDeck);
}

void DeckEditBasePanel::removeDecks() {
  building_.Stop();
  moveScrollRectCoroutine.Stop();
  StopTasks("loadOnDeckChanged");
  canStartedBattle = isScroll = isScrollByArrow = false;
  for (const Ref<Object>& page : std::exchange(deckGoList, {})) {
    UICommonUtility::EnqueueAllChilds(*cardTemplateQueue, page);
    Destroy(page);
  }
}

std::vector<Ref<DeckCardInfoUI>> DeckEditBasePanel::slots() const {
  return DeckScrollRect->content->GetObject().AllBelow<DeckCardInfoUI>(WithHidden);
}

// ---- the deck in view -----------------------------------------------------------------------------------------------
DeckData& DeckEditBasePanel::deckInView() const {
  return DeckEditManager::instance().GetDeckData(getDeckIndexByScrollRect());
}

void DeckEditBasePanel::initializeDeckInfo() {
  const DeckData& deck = deckInView();
  DeckNameText->text = deck.DeckName;
  DeckNumberText->text = std::to_string(deck.DeckIndex + 1);
  showSpecialAttack(deck);
  showPower(deck);
  for (const Ref<Object>& dot : PagesTransform->Children())
    UICommonUtility::ShowHideGo(dot, dot->Index() == deck.DeckIndex);
}

void DeckEditBasePanel::showSpecialAttack(const DeckData& deck) {
  const SpecialAttackData& attack = SpecialAttackDataManager::instance().GetSpecialAttackData(deck.SpecialAttackID);
  if (SpecialAttackNameText) SpecialAttackNameText->text = attack.Name;
  if (SpecialAttackOutlineText) SpecialAttackOutlineText->text = FirstSentence(attack.Info);
}

void DeckEditBasePanel::showPower(const DeckData& deck) {
  TotalPowerText->text = std::to_string(int(deck.GetTotalStrength()));
}

// The answer to a request may come when the player has turned to another deck.
void DeckEditBasePanel::onReceiveDeckEditCallback(Operation operation, DeckData& deck) {
  if (deckGoList.empty()) return;
  if (operation == Operation::DECK_CHANGED) StartTask(loadOnDeckChanged(deck.DeckIndex), "loadOnDeckChanged");
  if (operation == Operation::DRESS_CHANGED)
    for (const auto& slot : deckGoList[std::size_t(deck.DeckIndex)]->AllBelow<DeckCardInfoUI>(WithHidden))
      slot->UpdateSDCharacter(CurrentDeckIndex);
  initializeDeckInfo();
}

Task DeckEditBasePanel::loadOnDeckChanged(int deck) {
  if (currentTypeView == DeckCardInfoUI::CardTypeView::SD_CARD) OnChangeDeckInfoBtnClicked();
  for (int slot = 0; slot < kSlots; ++slot) {
    fillSlot(deck, slot, CurrentDeckIndex);
    co_await NextFrame();
  }
}

// ---- turning the pages ----------------------------------------------------------------------------------------------
float DeckEditBasePanel::position() const { return DeckScrollRect->Position().x; }

void DeckEditBasePanel::setPosition(float position) {
  DeckScrollRect->SetPosition({position, 1});
  placePages();
}

int DeckEditBasePanel::getDeckIndexByScrollRect(float position) { return WithinDecks(PageAt(position)); }

int DeckEditBasePanel::getDeckIndexByScrollRect() const { return getDeckIndexByScrollRect(position()); }

float DeckEditBasePanel::getDeckScrollPosition(int deck) const {
  int pages = deck - getDeckIndexByScrollRect();
  if (std::abs(pages) == kDecks - 1) pages = pages > 0 ? -1 : 1;
  return RestOf(PageAt(position()) + pages);
}

void DeckEditBasePanel::placePages() {
  const float width = DeckScrollRect->Get<Rect>()->Size().x;
  const int first = PageAt(position()) - 2;
  for (int deck = 0; deck < std::ssize(deckGoList); ++deck) {
    const int place = first + WithinDecks(deck - first);
    deckGoList[std::size_t(deck)]->SetLocalPosition({(float(place) + .5f) * width, 0, 0});
  }
}

void DeckEditBasePanel::OnDeckScrollViewChanged() {
  const bool wasScroll = isScroll;
  DeckScrollView();
  if (isScroll && !wasScroll) AudioManager::Play("SE_Common", "SE_00CMN_0010_Slide");
}

void DeckEditBasePanel::DeckScrollView() {
  isScroll = std::abs(position() - currentScrollPosition) > kMargin / 2;
  placePages();
  if (CurrentDeckIndex == getDeckIndexByScrollRect()) return;
  CurrentDeckIndex = getDeckIndexByScrollRect();
  initializeDeckInfo();
  for (const auto& slot : slots()) slot->ShowHideSdCharacter(CurrentDeckIndex);
}

// A drag of any length turns one page.
void DeckEditBasePanel::DoUpdate() {
  if (!deckGoList.empty() && DeckScrollRect->Get<Rect>()->Size() != pageSize) fitPages();
  if (!isScroll || Pointer::Held() || moveScrollRectCoroutine.Running()) return;
  const float dragged = position() - currentScrollPosition;
  const int pages = std::abs(dragged) < kLeastDrag ? 0 : dragged > 0 ? 1 : -1;
  startMove(RestOf(PageAt(currentScrollPosition) + pages));
}

void DeckEditBasePanel::OnLeftArrowBtnClicked() { turnTo(WithinDecks(getDeckIndexByScrollRect() - 1)); }

void DeckEditBasePanel::OnRightArrowBtnClicked() { turnTo(WithinDecks(getDeckIndexByScrollRect() + 1)); }

void DeckEditBasePanel::turnTo(int deck) {
  if (!canStartedBattle || std::exchange(isScrollByArrow, true)) return;
  startMove(getDeckScrollPosition(deck));
}

void DeckEditBasePanel::startMove(float destination) {
  currentScrollPosition = destination;
  moveScrollRectCoroutine.Stop();
  moveScrollRectCoroutine = StartTask(moveDeckScrollRect(destination));
}

Task DeckEditBasePanel::moveDeckScrollRect(float destination) {
  const float start = position();
  for (float seconds = Clock::delta; seconds < kMoveSeconds; seconds += Clock::delta) {
    setPosition(std::lerp(start, destination, seconds / kMoveSeconds));
    co_await NextFrame();
  }
  setPosition(destination);
  isScroll = isScrollByArrow = false;
}

// ---- cards or figures -----------------------------------------------------------------------------------------------
void DeckEditBasePanel::OnChangeDeckInfoBtnClicked() {
  using View = DeckCardInfoUI::CardTypeView;
  currentTypeView = currentTypeView == View::CARD ? View::SD_CARD : View::CARD;
  changeDeckInfo();
  ShowHideSdCard(true);
}

void DeckEditBasePanel::changeDeckInfo() {
  UICommonUtility::ShowHideButton(TurnBtn, currentTypeView == DeckCardInfoUI::CardTypeView::CARD);
  for (const auto& slot : slots()) slot->ChangeDeckInfo(currentTypeView, CurrentDeckIndex);
}

void DeckEditBasePanel::ShowHideSdCard(bool active) {
  for (const auto& slot : slots()) {
    slot->ShowHideSdCharacter(active);
    if (active) slot->ShowHideSdCharacter(CurrentDeckIndex);
  }
}

// ---- popups ---------------------------------------------------------------------------------------------------------
Task DeckEditBasePanel::openMaskGo(Ref<Object> popup) {
  ShowHideSdCard(false);
  co_await DeckParts::MaskWhileOpen(MaskGo, popup);
  ShowHideSdCard(true);
}

void DeckEditBasePanel::OnSpecialAttackSettingBtnClicked() {
  if (!CanShowPopup) return;
  const auto popup = PopUpManager::OpenPopUp<SpecialAttackPopupUI>(PopUpManager::PopUpType::SpecialAttack);
  popup->Initialize(deckInView());
  TaskManager::StartCoroutine(openMaskGo(popup->GetObject()));
}

void DeckEditBasePanel::OnLinkBonusBtnClicked() {
  if (!CanShowPopup) return;
  const auto popup = PopUpManager::OpenPopUp<LinkDataPopupUI>(PopUpManager::PopUpType::LinkData);
  popup->Initialize(deckInView());
  TaskManager::StartCoroutine(openMaskGo(popup->GetObject()));
}

void DeckEditBasePanel::onInfoBtnClicked() {
  onInfoBtn = true;
  HeaderController::instance()->OnInfoBtn(int(MiniTutorial::MiniTutorialType::DeckEdit),
                                          {this, [this] { onInfoBtn = false; }});
}
