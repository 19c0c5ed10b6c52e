#pragma once
#include "cards/card_list_base.h"

// The album's page of cards: every card twice, plain and bloomed. What the player lacks is dark.
class AlbumCardList : public CardListBase {
 public:
  FIELDS(PossessionObject, PossessionOn, PossessionOff, orderObject, orderAscendObject, orderDescendObject)

  void OpenCardList();

  // Builds the list anew from the two switches.
  void ChangeCardList();

  // After a tap both switches rest for half a second.
  void OnPossessionOnlyBtnClick();
  void OnOrderBtnClick();

 protected:
  void OnDisable() override;

 private:
  void SetMasterCardList();
  void FillCell(std::size_t index, Ref<Object> cell);
  void LockButtons(bool locked);
  Task BtnProcessing();

  Ref<Button> PossessionObject, orderObject;
  Ref<Object> PossessionOn, PossessionOff;
  Ref<Object> orderAscendObject, orderDescendObject;
  bool isPossesionOnly = false;
  bool isAscendingOrder = true;
  bool canBtnFlg = true;
  std::vector<DB::Card*> viewCardList;  // one for each pair of cells
};
