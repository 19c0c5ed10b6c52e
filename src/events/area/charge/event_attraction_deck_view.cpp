#include "events/area/charge/event_attraction_deck_view.h"

#include <fmt/format.h>
#include <algorithm>
#include <cmath>

#include "app/task_manager.h"
#include "app/unity_android.h"
#include "assets/audio_manager.h"
#include "cards/card_data_manager.h"
#include "cards/card_status.h"
#include "cards/widgets/common_card_size_m.h"
#include "decks/change_card_popup_ui.h"
#include "events/area/attractions/event_attraction_view.h"
#include "events/area/event_area_rules.h"
#include "net/own_rows.h"
#include "net/records/cards.h"
#include "net/records/events.h"
#include "net/records/player.h"

REGISTER(EventArea::EventAttractionDeckView, Component)

namespace EventArea {
static constexpr int kAllSlots = EventAreaDeckData::kAllSlots;

void EventAttractionDeckView::Initialize(Ref<EventAttractionView> view, Callback<void()> deckUpdate) {
  eventAttractionView = view;
  deckUpdateCallback = deckUpdate;
  eventAreaDeckData.emplace(view->GetUserEventAtraction()->deck_no);
  recommendationButton->clicked.Set({this, &EventAttractionDeckView::OnRecommendationButton});
  SetData(kAllSlots);
  isInitialized = totalPower > 0;
  if (!isInitialized) OnRecommendationButton();
}

// ---- strength -------------------------------------------------------------------------------------------------------
EventAttractionDeckView::Strength EventAttractionDeckView::StrengthOf(const DB::UserCard* userCard) const {
  const DB::Card* card = userCard ? CardDataManager::instance().GetCard(userCard->card_id) : nullptr;
  if (!card) return {};

  using Effect = EventSpecialEffectEntity::EffectType;
  auto favour = [card, &effects = eventAttractionView->GetEventSpecialEffectEntity()](Effect kind) {
    const float ofCard = effects.GetSpecialEffectValue(kind, card->id, 0);
    return ofCard != 0 ? ofCard : effects.GetSpecialEffectValue(kind, card->unit_id, 0);
  };
  const DB::EventAttraction& attraction = *eventAttractionView->GetEventAtraction();
  const float advantage = card->elem == attraction.adv_elem ? float(attraction.adv_elem_effect) / 1000 : 1;
  return {UserCardUtility::GetPower(userCard) * advantage, favour(Effect::Normal) + 1 + favour(Effect::Weak)};
}

int EventAttractionDeckView::GetPower(const DB::UserCard* userCard) const {
  const auto [power, factor] = StrengthOf(userCard);
  return int(std::floor(factor * power));
}

void EventAttractionDeckView::SetData(int slotIndex) {
  std::array<DB::UserCard*, DeckData::MAX_CARD_NUM> cards{};
  for (const auto* row : DeckRows(eventAttractionView->GetUserEventAtraction()->deck_no))
    cards[std::size_t(row->slot - 1)] = CardDataManager::instance().GetUserCard(row->user_card_id);

  totalPower = 0;
  totalEventSpecialEffectValue = 0;
  for (int slot = 0; DB::UserCard * card : cards) {
    if (slotIndex == kAllSlots || slotIndex == slot) ShowCard(slot, card);
    const auto [power, factor] = StrengthOf(card);
    const float favoured = factor * power;
    totalPower += power;
    totalEventSpecialEffectValue += std::floor(favoured - power);
    ++slot;
  }
  totalPowerText->text = std::to_string(int(std::floor(totalPower)));
  efficacyValueText->text = fmt::format("{}", totalEventSpecialEffectValue);
  efficacyValueText->GetObject().Parent()->SetActive(totalEventSpecialEffectValue != 0);
}

void EventAttractionDeckView::UpdateDeck() { SetData(kAllSlots); }

void EventAttractionDeckView::ShowCard(int slotIndex, DB::UserCard* userCard) {
  Ref<CommonCardSizeM>& widget = commonCards[std::size_t(slotIndex)];
  if (!widget) {
    widget = Copy(commonCardPrefab, cardParents[std::size_t(slotIndex)], Keep::Nothing)->Get<CommonCardSizeM>();
    widget->SetButton(slotIndex, {this, &EventAttractionDeckView::OnSelectCard});
  }
  widget->Initialize(userCard);
}

// ---- other cards ----------------------------------------------------------------------------------------------------
void EventAttractionDeckView::OnRecommendationButton() {
  std::vector<std::pair<int, std::int64_t>> ranked;
  for (const auto* card : OwnRows<DB::UserCard>()) ranked.emplace_back(GetPower(card), card->id);
  std::ranges::stable_sort(ranked, [](auto& a, auto& b) { return a.first > b.first; });

  std::vector<std::int64_t> best;
  for (const auto& [power, card] : ranked)
    if (std::ssize(best) < DeckData::MAX_CARD_NUM) best.push_back(card);
  OnDeckChange(kAllSlots, best);
}

void EventAttractionDeckView::OnSelectCard(int slotIndex) {
  auto chosen = [this](int slot, ChangeCardPopupUI::Cards cards) { OnDeckChange(slot, {cards.begin(), cards.end()}); };
  AudioManager::Play("SE_Common", "SE_Hero_CardTap");
  changeCardPopupUI->SetForceLegal(true);
  changeCardPopupUI->Initialize(eventAreaDeckData->GetDeckData(), slotIndex);
  changeCardPopupUI->SetDeckChangeTypeEventArea({this, chosen});
  UnityAndroid::StackEscapeCallback({changeCardPopupUI, &ChangeCardPopupUI::OnCloseBtnClicked});
}

void EventAttractionDeckView::OnDeckChange(int slotIndex, const std::vector<std::int64_t>& cardIdList) {
  if (LeaveIfEnded(eventAttractionView->GetEventId())) return;
  const APIManager::Params deck{{"event_id", eventAttractionView->GetEventId()},
                                {"no", eventAreaDeckData->GetDeckData().DeckIndex + 1},
                                {"user_card_id_csv", cardIdList}};
  saving = TaskManager::StartCoroutine(APIManager::Get(
      "event_attraction/update_card", {this, [this, slotIndex] { ChangeDeckSuccefull(slotIndex); }}, {}, deck));
}

void EventAttractionDeckView::ChangeDeckSuccefull(int slotIndex) {
  // A card that came from another slot has changed that one too.
  const auto before = eventAreaDeckData->GetDeckData().CardIDList;
  eventAreaDeckData->UpdateDeckData(kAllSlots);
  int changed = 0;
  for (std::size_t slot = 0; slot < before.size(); ++slot)
    changed += before[slot] != eventAreaDeckData->GetDeckData().CardIDList[slot];
  SetData(changed > 1 ? kAllSlots : slotIndex);
  deckUpdateCallback();
  isInitialized = true;
}
}  // namespace EventArea
