#include "cards/card_list_base.h"

#include "cards/card_status.h"
#include "cards/sort/hero_card_sort_filter_data.h"
#include "cards/widgets/card_parts.h"
#include "net/own_rows.h"
#include "net/records/cards.h"
#include "net/records/player.h"
#include "ui/recycle_grid_layout_group.h"

REGISTER(CardListBase, Component)
REGISTER(HeroCardUI, Component, OnCardBtnClicked)

namespace {
constexpr std::size_t kCardsAFrame = 50;
constexpr int kMostLimitBreaks = 4;
constexpr std::string_view kChangeTask = "ChangeInPlace";

DB::Card* MasterOf(const DB::UserCard* own) { return TableManager<DB::Card>::Get(own->card_id); }

// A card whose master is missing is left out.
std::vector<DB::UserCard*> Showable(CardListBase::Cards given) {
  std::vector<DB::UserCard*> cards = given ? std::move(*given) : OwnRows<DB::UserCard>();
  std::erase_if(cards, [](const DB::UserCard* own) { return !MasterOf(own); });
  return cards;
}
}  // namespace

// ---- long lists -----------------------------------------------------------------------------------------------------
void CardListBase::SetUserCardList(const std::vector<HeroCardData>& rows, CellTapped tapped, Scene scene, Line line) {
  Serve(rows, tapped, scene, line)->SetListItemCount(int(rows.size()));
}

void CardListBase::ChangeUserCardList(const std::vector<HeroCardData>& rows, CellTapped tapped, Scene scene,
                                      Line line) {
  Ref<RecycleGridLayoutGroup> grid = Serve(rows, tapped, scene, line);
  if (grid->listItemCount() == std::ssize(rows)) return grid->UpdateListAll();
  CardParts::RefillFromTop(grid, rows.size());
}

// The grid keeps its own copy of the rows: the caller's may be rebuilt while the list still scrolls.
Ref<RecycleGridLayoutGroup> CardListBase::Serve(const std::vector<HeroCardData>& rows, CellTapped tapped, Scene scene,
                                                Line line) {
  const auto fill = [rows, tapped, scene, line](Ref<ListItemContent> cell, Callback<void()> done) {
    const HeroCardData& row = rows.at(std::size_t(cell->index()));
    Ref<CommonCardS> card = cell->GetObject().GetBelow<CommonCardS>(WithHidden);
    card->Set(row.card, row.userCard, nullptr, scene, line);
    card->SetCardButtonAction(tapped);
    done();
  };
  Ref<RecycleGridLayoutGroup> grid = GetObject().GetBelow<RecycleGridLayoutGroup>(WithHidden);
  grid->onVisibleListItem = {this, fill};
  return grid;
}

// ---- short lists ----------------------------------------------------------------------------------------------------
void CardListBase::ClearCardList() {
  StopTasks(kChangeTask);
  for (const Ref<CommonCardS>& card : std::exchange(CommonCardList, {}))
    if (card) DestroyNow(card->GetObject());
}

Ref<CommonCardS> CardListBase::AddCard(DB::Card* master, DB::UserCard* own, Scene scene, Line line) {
  Ref<Object> parent = GetObject().GetBelow<Grid>(WithHidden)->GetObject();
  Ref<CommonCardS> card = Copy(Templates::Get("Prefabs/Common/CommonCardS"), parent)->Get<CommonCardS>();
  card->Set(master, own, nullptr, scene, line);
  CommonCardList.push_back(card);
  return card;
}

void CardListBase::SetMasterCardList(Tapped tapped) {
  ClearCardList();
  for (DB::Card* master : TableManager<DB::Card>::GetList())
    AddCard(master, nullptr, Scene::None, Line::None)->SetCardButtonAction(tapped);
}

void CardListBase::SetUserCardList(Tapped tapped) { SetUserCardList(std::nullopt, tapped, Scene::None, Line::None); }

void CardListBase::SetUserCardList(Cards cards, Tapped tapped, Scene scene, Line line) {
  ClearCardList();
  for (DB::UserCard* own : Showable(std::move(cards)))
    AddCard(MasterOf(own), own, scene, line)->SetCardButtonAction(tapped);
}

void CardListBase::SetUserCardListWithBloom(Cards cards, Callback<void(std::int64_t, bool)> tapped, Scene scene,
                                            Line line) {
  ClearCardList();
  for (DB::UserCard* own : Showable(std::move(cards))) {
    Ref<CommonCardS> plain = AddCard(MasterOf(own), nullptr, scene, line);
    plain->OverLimitAnimation(own->over_limit_count == kMostLimitBreaks);
    plain->SetCardButtonActionWithBloom(tapped);
    if (!UserCardUtility::IsUserCardBloom(own->id, own->card_id)) continue;
    Ref<CommonCardS> bloomed = AddCard(MasterOf(own), own, scene, line);
    bloomed->OverLimitAnimation(false);
    bloomed->SetCardButtonActionWithBloom(tapped);
  }
}

void CardListBase::ChangeUserCardList(std::vector<DB::UserCard*> cards, Scene scene, Line line) {
  StopTasks(kChangeTask);
  StartTask(ChangeInPlace(Showable(std::move(cards)), scene, line), kChangeTask);
}

Task CardListBase::ChangeInPlace(std::vector<DB::UserCard*> cards, Scene scene, Line line) {
  for (std::size_t i = 0; i < cards.size() && i < CommonCardList.size(); ++i) {
    CommonCardList[i]->Set(MasterOf(cards[i]), cards[i], nullptr, scene, line);
    if ((i + 1) % kCardsAFrame == 0) co_await NextFrame();
  }
}

// ---- HeroCardUI -----------------------------------------------------------------------------------------------------
void HeroCardUI::Initialize(std::int64_t userCard, Callback<void(std::int64_t)> clicked) {
  userCardID = userCard;
  onCardClicked = clicked;
}

void HeroCardUI::OnCardBtnClicked() { onCardClicked(userCardID); }
