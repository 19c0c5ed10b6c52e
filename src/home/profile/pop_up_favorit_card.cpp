#include "home/profile/pop_up_favorit_card.h"

#include <algorithm>
#include <cstdlib>
#include <map>

#include "net/own_rows.h"
#include "net/records/cards.h"
#include "net/records/player.h"
#include "net/table_manager.h"
#include "ui/pop_up_base.h"

REGISTER(PopUpFavoritCard, Component, OnOrderBtnClick)

void PopUpFavoritCard::Open(Callback<void(std::int64_t, bool)> chosen) {
  actionOk = chosen;
  if (!init) {
    titleCardSelect->SetActive(false);
    titleCardChange->SetActive(false);
    titleMyFavoriteHero->SetActive(true);
    userCardList = OwnRows<DB::UserCard>();
    SetUserCardList();
    init = true;
  }
  StartTask(CheckPoppUp());
}

void PopUpFavoritCard::ShowCurrent(std::int64_t cardId, bool bloom) {
  DB::Card* card = TableManager<DB::Card>::Get(cardId);
  current->GetObject().SetActive(card);
  if (!card) return;
  current->Set(card, nullptr, nullptr, CommonCardBase::SceneFilter::None, CommonCardBase::AccessoriesFilter::None,
               false);
  current->SetCardImage(*card, bloom);
}

// By the number of the hero's figure, then by card.
void PopUpFavoritCard::SetUserCardList() {
  orderAscText->SetActive(isOrderAsc);
  orderDescText->SetActive(!isOrderAsc);
  std::map<std::int64_t, int> figures;
  for (auto* own : userCardList) {
    const DB::Card* card = TableManager<DB::Card>::Get(own->card_id);
    const DB::Unit* hero = card ? TableManager<DB::Unit>::Get(card->unit_id) : nullptr;
    figures[own->card_id] = hero ? std::atoi(hero->spine.c_str()) : 0;
  }
  std::ranges::sort(userCardList, [&](auto* a, auto* b) {
    const auto key = [&](auto* own) { return std::pair(figures[own->card_id], own->card_id); };
    return isOrderAsc ? key(a) < key(b) : key(b) < key(a);
  });
  list->SetUserCardListWithBloom(userCardList, {this, &PopUpFavoritCard::OnCardIconClick},
                                 CardListBase::Scene::MyProfileScene, CardListBase::Line::None);
}

Task PopUpFavoritCard::ScrollToTop() {
  co_await NextFrame();  // the cards have their places then
  GetObject().GetBelow<ScrollView>()->SetPosition({0, 1});
}

bool PopUpFavoritCard::IsEnd(Ref<Animator> animator, std::string_view state) {
  return !animator || animator->State().name != state || animator->State().time >= 1;
}

Task PopUpFavoritCard::CheckPoppUp() {
  const Ref<Animator> entrance = GetObject().GetAbove<PopUpBase>()->GetObject().GetAbove<Animator>();
  do {
    co_await ScrollToTop();
  } while (!IsEnd(entrance, "In"));
}

void PopUpFavoritCard::OnOrderBtnClick() {
  isOrderAsc = !isOrderAsc;
  SetUserCardList();
  StartTask(ScrollToTop());
}

void PopUpFavoritCard::OnCardIconClick(std::int64_t card, bool bloom) {
  selectedId = card;
  isBloom = bloom;
  GetObject().GetAbove<PopUpBase>()->ClosePopUp({this, &PopUpFavoritCard::CloseEvent});
}
