#include "cards/album/album_card_list.h"

#include "cards/album/album_list.h"
#include "cards/card_data_manager.h"
#include "cards/card_status.h"
#include "cards/details/card_details_popup.h"
#include "net/records/cards.h"
#include "net/records/player.h"
#include "net/table_manager.h"
#include "ui/pop_up_manager.h"

REGISTER(AlbumCardList, CardListBase, OnPossessionOnlyBtnClick, OnOrderBtnClick)

namespace {
DB::UserCard* Owned(const DB::Card& card) { return CardDataManager::instance().GetUserCardByCardID(card.id); }

void OpenDetails(std::int64_t card, bool bloomed) {
  PopUpManager::OpenPopUp<CardDetailsPopup>(PopUpManager::PopUpType::CardDetail)
      ->Initialize(card, CardDetailsPopup::TabView::PROFILE_ONLY, CardDetailsPopup::SceneFilter::Album, bloomed);
}
}  // namespace

void AlbumCardList::OpenCardList() { ChangeCardList(); }

void AlbumCardList::ChangeCardList() {
  viewCardList = TableManager<DB::Card>::GetList();
  std::erase_if(viewCardList, [&](const DB::Card* card) {
    return !CardUtility::IsOnOffer(*card) || (isPossesionOnly && !Owned(*card));
  });
  AlbumList::Sort(viewCardList, isAscendingOrder, &DB::Card::unit_id, [](const DB::Card& card) { return card.id; });
  SetMasterCardList();
}

void AlbumCardList::SetMasterCardList() {
  AlbumList::Bind(GetObject(), viewCardList.size() * 2, {this, &AlbumCardList::FillCell});
}

void AlbumCardList::FillCell(std::size_t index, Ref<Object> cell) {
  DB::Card* card = viewCardList[index / 2];
  const bool bloomed = index % 2 == 1;
  const DB::UserCard* own = Owned(*card);
  const bool collected = own && (!bloomed || UserCardUtility::IsUserCardBloom(own->id, card->id));

  const Ref<CommonCardS> view = cell->GetBelow<CommonCardS>(WithHidden);
  view->Set(card, nullptr, nullptr, Scene::AlbumScene, Line::None, false);
  view->SetBlooming(*card, bloomed);
  view->SetNotPossession(!collected);
  view->SetCardButtonActionClickOnly({this, [bloomed](std::int64_t id) { OpenDetails(id, bloomed); }});
  cell->GetBelow<Button>(WithHidden)->SetEnabled(collected);
}

void AlbumCardList::OnPossessionOnlyBtnClick() {
  if (!canBtnFlg) return;
  StartTask(BtnProcessing());
  isPossesionOnly = AlbumList::Flip(PossessionOn, PossessionOff);
  ChangeCardList();
}

void AlbumCardList::OnOrderBtnClick() {
  if (!canBtnFlg) return;
  StartTask(BtnProcessing());
  isAscendingOrder = AlbumList::Flip(orderAscendObject, orderDescendObject);
  ChangeCardList();
}

void AlbumCardList::LockButtons(bool locked) {
  canBtnFlg = !locked;
  PossessionObject->interactable = !locked;
  orderObject->interactable = !locked;
}

Task AlbumCardList::BtnProcessing() {
  LockButtons(true);
  co_await Seconds(.5f);
  LockButtons(false);
}

// Leaving the page ends the wait above.
void AlbumCardList::OnDisable() {
  if (PossessionObject && orderObject) LockButtons(false);
}
