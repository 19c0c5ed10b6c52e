#pragma once
#include "events/area/charge/event_area_deck_data.h"
#include "net/records/names.h"
class ChangeCardPopupUI;
class CommonCardSizeM;

namespace EventArea {
class EventAttractionView;

// The five cards that charge an attraction, and how strong they are there.
class EventAttractionDeckView : public Component {
 public:
  FIELDS(recommendationButton, cardParents, totalPowerText, efficacyValueText, changeCardPopupUI, commonCardPrefab)

  // Shows the attraction's deck; an empty one is filled first. deckUpdate runs after each change of cards.
  void Initialize(Ref<EventAttractionView> view, Callback<void()> deckUpdate);

  // The deck is shown, and was not left empty.
  bool IsInitialized() const { return isInitialized; }

  // A change of cards is on its way to the server.
  bool IsSaving() const { return saving.Running(); }

  // Adds all slots up anew, and shows the card of that one; -1: of all.
  void SetData(int slotIndex);
  void UpdateDeck();

  // What one card is worth here, with its element and the event's favour.
  int GetPower(const DB::UserCard* userCard) const;

  // What the deck charges at the rate of 1.
  float GetAddGaugePoint() const { return totalPower + totalEventSpecialEffectValue; }

  // The share of it that comes from the event's favour.
  float TotalEventSpecialEffectValue() const { return totalEventSpecialEffectValue; }

  // Puts in the player's five strongest cards.
  void OnRecommendationButton();

  void OnSelectCard(int slotIndex);

  // Saves the deck with these cards; 0 leaves a slot empty.
  void OnDeckChange(int slotIndex, const std::vector<std::int64_t>& cardIdList);
  void ChangeDeckSuccefull(int slotIndex);

 private:
  // A card at this attraction.
  struct Strength {
    float power = 0;   // with the advantage of its element
    float factor = 1;  // the event's favour
  };

  Strength StrengthOf(const DB::UserCard* userCard) const;
  void ShowCard(int slotIndex, DB::UserCard* userCard);

  Ref<Button> recommendationButton;
  std::vector<Ref<Object>> cardParents;
  Ref<Text> totalPowerText;
  Ref<Text> efficacyValueText;  // its parent shows only with a bonus
  Ref<ChangeCardPopupUI> changeCardPopupUI;
  Ref<Object> commonCardPrefab;

  std::array<Ref<CommonCardSizeM>, DeckData::MAX_CARD_NUM> commonCards;
  Ref<EventAttractionView> eventAttractionView;
  std::optional<EventAreaDeckData> eventAreaDeckData;
  Callback<void()> deckUpdateCallback;
  float totalPower = 0, totalEventSpecialEffectValue = 0;
  bool isInitialized = false;
  TaskHandle saving;
};
}  // namespace EventArea
