#pragma once
#include "net/records/names.h"
#include "scout/popups/scout_page.h"

class CommonCardS;
class TemplateQueue;

// The popup of a selection scout: the player picks a card, then confirms.
class ScoutSelectPopupPanel : public ScoutPopupHost {
 public:
  FIELDS(SelectScoutCardObj, SelectScoutConfirmObj)

  // Nothing while it is open.
  void OpenSelectCard(Shared<ScoutData>, Shared<GachaInfo>);

  // cardData: the player's copy of that card, if any.
  void OpenSelectConfirmObj(Shared<ScoutData>, Shared<GachaInfo>, int cardId, const DB::UserCard* cardData);

  // The list, with no card chosen; also on the way back from the confirmation.
  void ShowCards(Shared<ScoutData>, Shared<GachaInfo>);

 private:
  Ref<Object> SelectScoutCardObj, SelectScoutConfirmObj;
};

// All cards that can be picked.
class ScoutSelectCardUI : public ScoutPage {
 public:
  FIELDS(focusFrame, CardTemplate, CardScrollRect, enableButton)
  void Initialize(Shared<ScoutData>, Shared<GachaInfo>);
  void ChangeFocus(Ref<CommonCardS>);
  void OnClickOKButton();

 protected:
  void OnDestroy() override;

 private:
  void AddCell(DB::Card&);

  Ref<Object> focusFrame, CardTemplate;
  Ref<ScrollView> CardScrollRect;
  Ref<TemplateQueue> cardQueue;
  int selectedId = -1;
  Ref<Object> enableButton;
  const DB::UserCard* selectedCardData = nullptr;
};

// The picked card, what it will bring, and its price.
class ScoutSelectConfirmUI : public ScoutPage {
 public:
  // The card is new; it breaks a limit; it turns into feathers.
  MEMBER_ENUM(CardStatus, DEFAULT, LIMIT_OVER, CONVERSION)
  FIELDS(typeLayout)

  virtual void Initialize(Shared<ScoutData>, Shared<GachaInfo>, int cardId, const DB::UserCard* cardData);
  void OnScoutBtnClicked();

  // Back to the list.
  void OnCancelBtnClicked() override;

 private:
  void Fill(Ref<Object> layout, DB::Card&);
  Task BackToCards();

  Ref<CommonCardS> card;
  std::vector<Ref<Object>> typeLayout;  // by CardStatus
  int cardId = 0;
};
