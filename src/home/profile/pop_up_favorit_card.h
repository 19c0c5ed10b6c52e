#pragma once
#include "app/engine.h"
#include "cards/card_list_base.h"
#include "cards/widgets/common_card_ll.h"

// Popup FavoriteWindow: the card that the player's profile shows.
class PopUpFavoritCard : public Component {
 public:
  FIELDS(titleCardSelect, titleCardChange, titleMyFavoriteHero, orderAscText, orderDescText, list, current)

  // Runs after the popup has closed.
  void Open(Callback<void(std::int64_t card, bool bloom)> chosen);

  // The card that is the favourite now, large beside the list.
  void ShowCurrent(std::int64_t cardId, bool bloom);

  void OnOrderBtnClick();

 private:
  void SetUserCardList();
  Task ScrollToTop();

  // Holds the list at its top while the popup comes in.
  Task CheckPoppUp();

  // Whether that state has ended, or is not the present one.
  static bool IsEnd(Ref<Animator> animator, std::string_view state);

  void OnCardIconClick(std::int64_t card, bool bloom);

  void CloseEvent() { actionOk(selectedId, isBloom); }

  Ref<Object> titleCardSelect, titleCardChange, titleMyFavoriteHero;  // other lists share the template
  Ref<Object> orderAscText, orderDescText;
  Ref<CardListBase> list;
  Ref<CommonCardLL> current;
  std::vector<DB::UserCard*> userCardList;
  Callback<void(std::int64_t, bool)> actionOk;
  std::int64_t selectedId = 0;  // the card that was tapped, and its form
  bool isBloom = false;
  bool isOrderAsc = true, init = false;
};
