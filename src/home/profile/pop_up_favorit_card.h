#pragma once
#include "app/engine.h"
#include "cards/card_list_base.h"

// Popup FavoriteWindow: the card that the player's profile shows.
class PopUpFavoritCard : public Component {
 public:
  FIELDS(titleCardSelect, titleCardChange, titleMyFavoriteHero, orderAscText, orderDescText, list)

  // Runs after the popup has closed.
  void Open(Callback<void(std::int64_t card, bool bloom)> chosen);

  void OnOrderBtnClick();

 private:
  void SetUserCardList();
  Task ScrollToTop();
  void OnCardIconClick(std::int64_t card, bool bloom);
  Ref<Object> titleCardSelect, titleCardChange, titleMyFavoriteHero;  // other lists share the template
  Ref<Object> orderAscText, orderDescText;
  Ref<CardListBase> list;
  std::vector<DB::UserCard*> userCardList;
  Callback<void(std::int64_t, bool)> actionOk;
  bool isOrderAsc = true, init = false;
};
