#include "decks/change_card_popup_ui.h"

#include <algorithm>

#include "app/task_manager.h"
#include "app/unity_android.h"
#include "assets/audio_manager.h"
#include "cards/sort/sort_popup_ui.h"
#include "cards/sort/user_card_sort_and_filter.h"
#include "cards/widgets/card_parts.h"
#include "decks/deck_parts.h"
#include "decks/edit/deck_edit_scene.h"
#include "decks/popups/deck_change_card_info_ui.h"
#include "decks/popups/special_attack_popup_ui.h"
#include "net/error_popup_panel.h"
#include "net/records/player.h"
#include "ui/pop_up_manager.h"
#include "ui/recycle_grid_layout_group.h"

REGISTER(ChangeCardPopupUI, PopupUIBase, OnSortingBtnClicked, OnSortingOrderBtnClicked, OnDeckEditFinishBtnClicked)

namespace {
constexpr float kFadeSeconds = .15f;

Lasting<bool> ascending;
}  // namespace

TableDataSortingOrder ChangeCardPopupUI::GetSortingOrder() {
  return *ascending ? TableDataSortingOrder::ASCEND : TableDataSortingOrder::DESCEND;
}

void ChangeCardPopupUI::SetForceLegal(bool isForce) { _isForceLegal = isForce; }

void ChangeCardPopupUI::SetDeckChangeTypeEventArea(Callback<void(int, Cards)> done) {
  _deckChangeType = DeckChangeType::EventArea;
  _deckChangeEventAreaCallback = done;
}

// ---- coming and going -----------------------------------------------------------------------------------------------
void ChangeCardPopupUI::Initialize(DeckData& deck, int slot) {
  deckData = &deck;
  slotIndex = slot;
  EditedDeckCardIdList = deck.CardIDList;
  isSelectCard = isClosing = false;
  Show();
  tapOutside_.WindowOpens();
  outSideButton->clicked.Set({this, [this] {
    if (tapOutside_.Counts()) OnCloseBtnClicked();
  }});
}

Task ChangeCardPopupUI::OnBusiness() {
  DeckEditManager::instance().RegisterDeckEditCallback({this, &ChangeCardPopupUI::onReceiveDeckEditMessage});
  if (deckData) receiveSortAndFilterMessage(heroCardSortType, filterValue);
  co_await NextFrame();
}

// It makes room for a popup that lies over it, and keeps the blur that this one takes away when it goes.
void ChangeCardPopupUI::DoUpdate() {
  const bool covered = PopUpManager::GetOpenPopUpCount() > 0;
  popup->opacity = std::clamp(popup->opacity + (covered ? -1 : 1) * Clock::unscaledDelta / kFadeSeconds, 0.f, 1.f);
  if (isPlaying || isClosing || !BlurAnimator || BlurAnimator->State().name != "Out") return;
  BlurAnimator->SetEnabled(true);
  BlurAnimator->Play("SwitchingIn", 0, 0);
}

void ChangeCardPopupUI::OnCloseBtnClicked() {
  if (std::exchange(isClosing, true)) return;
  UnityAndroid::ReleaseEscapeCallback({this, &ChangeCardPopupUI::OnCloseBtnClicked});
  PopupUIBase::OnCloseBtnClicked();
}

void ChangeCardPopupUI::OnDisable() {
  grid()->SetListItemCount(0);
  DeckEditManager::instance().UnRegisterDeckEditCallback({this, &ChangeCardPopupUI::onReceiveDeckEditMessage});
}

// ---- the list -------------------------------------------------------------------------------------------------------
Ref<RecycleGridLayoutGroup> ChangeCardPopupUI::grid() const {
  return CardScrollect->content->Get<RecycleGridLayoutGroup>();
}

void ChangeCardPopupUI::receiveSortAndFilterMessage(HeroCardSortType sortType, std::int64_t filter) {
  heroCardSortType = sortType;
  filterValue = filter;
  AscendGo->SetActive(*ascending);
  DescendGo->SetActive(!*ascending);
  SortRefineOnTextGo->SetActive(filter != NO_FILTER);
  SortKeyText->text = Label(sortType);

  userCardList = SortUtility::GetUserCardList(sortType, GetSortingOrder(), filter);
  // The slot's own card leads, then the deck's others.
  std::ranges::stable_sort(userCardList, {}, [this](const DB::UserCard* card) {
    if (card->id == GetCurrentSelectCardID()) return 0;
    return std::ranges::count(EditedDeckCardIdList, card->id) > 0 ? 1 : 2;
  });
  EmptyGo->SetActive(userCardList.empty());

  grid()->onVisibleListItem = {this, &ChangeCardPopupUI::OnVisibleListItem};
  CardParts::RefillFromTop(grid(), userCardList.size());
  resting_.Stop();
  resting_ = StartTask(DeckParts::RestAtTop(CardScrollect));
}

void ChangeCardPopupUI::OnVisibleListItem(Ref<ListItemContent> item, Callback<void()> complete) {
  item->Get<DeckChangeCardInfoUI>()->Initialize(this, userCardList[std::size_t(item->index())]->id,
                                                CardChangeTemplateGo);
  complete();
}

void ChangeCardPopupUI::OnSortingOrderBtnClicked() {
  *ascending = !*ascending;
  receiveSortAndFilterMessage(heroCardSortType, filterValue);
}

void ChangeCardPopupUI::OnSortingBtnClicked() {
  SortPopupUI->OpenHeroCardSortGo({this, &ChangeCardPopupUI::receiveSortAndFilterMessage},
                                  {this, &ChangeCardPopupUI::sortingCancelCallback});
  UnityAndroid::StackEscapeCallback({SortPopupUI, &::SortPopupUI::OnCancelBtnClicked});
}

void ChangeCardPopupUI::sortingCancelCallback() {
  UnityAndroid::ReleaseEscapeCallback({SortPopupUI, &::SortPopupUI::OnCancelBtnClicked});
}

// ---- the choice -----------------------------------------------------------------------------------------------------
std::int64_t ChangeCardPopupUI::GetCurrentSelectCardID() const { return deckData->CardIDList[std::size_t(slotIndex)]; }

bool ChangeCardPopupUI::CanChange(std::int64_t userCard) const {
  Cards tried = EditedDeckCardIdList;
  tried[std::size_t(slotIndex)] = userCard;
  return _isForceLegal || DeckData::IsLegal(tried, true);
}

void ChangeCardPopupUI::OnCardSelectChanged(std::int64_t userCard) {
  if (isSelectCard || isClosing || !tapOutside_.Counts()) return;
  std::int64_t& slot = EditedDeckCardIdList[std::size_t(slotIndex)];
  if (slot == userCard) {
    const auto filled = DeckData::MAX_CARD_NUM - std::ranges::count(EditedDeckCardIdList, 0);
    if (filled < 2) return DeckParts::Tell(ErrorPopupPanel, DeckParts::kNeedsACard);
    slot = 0;
    AudioManager::PlayOnRom("Sound_OnROM", "SE_00CMN_0008_Choose_b");
  } else {
    if (std::ranges::count(EditedDeckCardIdList, userCard) > 0 || !CanChange(userCard)) return;
    slot = userCard;
    AudioManager::PlayOnRom("Sound_OnROM", "SE_00CMN_0007_Choose");
  }
  isSelectCard = true;
  OnDeckEditFinishBtnClicked();
}

void ChangeCardPopupUI::OnDeckEditFinishBtnClicked() {
  if (TableManager<DB::UserCard>::GetData().empty()) OnCloseBtnClicked();
  if (_deckChangeType == DeckChangeType::EventArea) {
    _deckChangeEventAreaCallback(slotIndex, EditedDeckCardIdList);
    return OnCloseBtnClicked();
  }
  if (DeckEditPanel) DeckEditPanel->CurrentDeckIndex = deckData->DeckIndex;
  DeckEditManager::instance().SetCardIDList(*deckData, EditedDeckCardIdList);
}

// Both messages come within one call, so the popup still listens for the second.
void ChangeCardPopupUI::onReceiveDeckEditMessage(DeckEditManager::DeckEditOperation operation, DeckData& deck) {
  using enum DeckEditManager::DeckEditOperation;
  if (operation == DECK_CHANGED) OnCloseBtnClicked();
  if (operation == CAHGEN_SPECIAL_ATTACK_BECAUSE_CHANGE_CARD)
    TaskManager::StartCoroutine(waitforClose(deck.SpecialAttackID));
}

Task ChangeCardPopupUI::waitforClose(std::uint32_t specialAttack) {
  co_await Until([this] { return !GetObject().Active(); });
  DeckParts::Tell(ErrorPopupPanel, specialAttack != 0 ? SpecialAttackErrorPopupUI::Message(specialAttack)
                                                      : "デッキに5人編成されていないため\n超必殺技が使用できません");
}
