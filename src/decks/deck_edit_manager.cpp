#include "decks/deck_edit_manager.h"

#include <fmt/format.h>
#include <algorithm>

#include "battle/sim/special_attack_data_manager.h"
#include "decks/hero_cloth_data_manager.h"
#include "net/api_manager.h"
#include "net/models.h"
#include "net/own_rows.h"
#include "net/table_manager.h"

namespace {
constexpr std::uint32_t kNoSpecialAttack = 0;
constexpr std::uint32_t kDefaultSpecialAttack = SpecialAttackDataManager::DEFAULT_SPECIAL_ATTACK_ID;
constexpr std::uint32_t kTutorialSpecialAttack = 1;
constexpr std::int64_t kFirstHero = 201;

// Decks hold the ids of cards and costumes in 32 bits.
std::int64_t Low32(std::int64_t id) { return std::uint32_t(id); }

int WithinDecks(int deck) { return std::clamp(deck, 0, DeckEditManager::MAX_DECK_NUM - 1); }

std::int64_t DefaultCostume(std::int64_t hero) { return HeroClothDataManager::instance().GetClothIDByHeroID(hero); }

// A request has failed when the player gives it up, whatever went wrong; until then it may be tried again.
Task Request(std::string path, APIManager::Params params, Callback<void()> done, Callback<void()> failed) {
  Answer<> reply;
  co_await APIManager::Get(std::move(path), reply, {}, std::move(params));
  reply.Given() ? done() : failed();
}

// It outlasts the scene: the decks must follow the server also when the player has left, or is sent to the title.
void Send(std::string path, APIManager::Params params, Callback<void()> done, Callback<void()> failed = {}) {
  APIManager::Instance().StartTask(Request(std::move(path), std::move(params), done, failed));
}

const DB::UserDeck* RowOf(const DeckData& deck) {
  return OwnRow<DB::UserDeck>([&](auto& row) { return row.no == deck.DeckIndex + 1; });
}

std::vector<const DB::UserDeckDetail*> SlotRowsOf(const DeckData& deck) {
  const std::int64_t me = APIManager::UserId();
  std::vector<const DB::UserDeckDetail*> rows;
  for (auto& row : TableManager<DB::UserDeckDetail>::GetData())
    if (row.user_id == me && row.no == deck.DeckIndex + 1 && row.slot >= 1 && row.slot <= DeckData::MAX_CARD_NUM)
      rows.push_back(&row);
  return rows;
}

// A card that the store does not hold leaves its slot empty.
void ReadSlot(DeckData& deck, const DB::UserDeckDetail& row) {
  const CardDataManager& cards = CardDataManager::instance();
  const auto slot = std::size_t(row.slot - 1);
  const bool known = cards.GetUserCard(row.user_card_id) != nullptr;
  deck.CardIDList[slot] = known ? Low32(row.user_card_id) : 0;
  if (row.user_card_id == 0)
    deck.ClothIDList[slot] = 0;
  else if (known && row.user_dress_id != 0)
    deck.ClothIDList[slot] = Low32(row.user_dress_id);
  else
    deck.ClothIDList[slot] = DefaultCostume(known ? cards.GetHeroID(row.user_card_id) : kFirstHero);
}

// After a change of cards the server's word holds: an emptied slot keeps its costume, and a card that has one is taken
// although the store does not hold it.
void ReadChangedSlot(DeckData& deck, const DB::UserDeckDetail& row) {
  const auto slot = std::size_t(row.slot - 1);
  if (row.user_card_id == 0) {
    deck.CardIDList[slot] = 0;
  } else if (row.user_dress_id != 0) {
    deck.CardIDList[slot] = Low32(row.user_card_id);
    deck.ClothIDList[slot] = Low32(row.user_dress_id);
  } else {
    ReadSlot(deck, row);
  }
}

// The slots of that deck as the server last told them.
DeckData StoredSlots(const DeckData& deck) {
  DeckData stored({}, deck.DeckIndex);
  for (const DB::UserDeckDetail* row : SlotRowsOf(deck)) ReadSlot(stored, *row);
  return stored;
}

// The tutorial may run before the master data has named it.
void RegisterTutorialSpecialAttack() {
  SpecialAttackDataManager& attacks = SpecialAttackDataManager::instance();
  if (attacks.GetSpecialAttackData(kTutorialSpecialAttack).SpecialAttackID == kTutorialSpecialAttack) return;
  const std::vector<std::int64_t> heroes = {201, 202, 203, 204, 205};
  if (const DB::SuperSkill* row = TableManager<DB::SuperSkill>::Get(kTutorialSpecialAttack))
    attacks.createSpecialAttackData(row->id, row->name, row->detail, float(row->coefficient), row->cutin_id,
                                    row->motion_id, row->target_count, heroes);
  else
    attacks.createSpecialAttackData(kTutorialSpecialAttack, "ブレイブコースター",
                                    "勇気で哀しみを吹き飛ばす、爽快感MAXのコースターアタック！", 15, "CutIn_2_1",
                                    "Motion_2_1", 5, heroes);
}
}  // namespace

// ---- reading --------------------------------------------------------------------------------------------------------
void DeckEditManager::init() { FollowAccount(); }

void DeckEditManager::FollowAccount() {
  if (!account_.Changed()) return;
  for (int i = 0; i < MAX_DECK_NUM; ++i) DeckDataList[std::size_t(i)] = DeckData(fmt::format("デッキ{}", i + 1), i);
  const DB::Model::User* user = OwnUser();
  showDeck.deck = showDeck.stored = user ? WithinDecks(user->show_deck_no - 1) : 0;
  sortieDeck.deck = sortieDeck.stored = user ? WithinDecks(user->sortie_deck_no - 1) : 0;
  UpdateDeckData();
}

void DeckEditManager::UpdateDeckData() {
  FollowAccount();
  for (DeckData& deck : DeckDataList) {
    const DB::UserDeck* row = RowOf(deck);
    if (!row) continue;
    deck.DeckName = row->name;
    for (const DB::UserDeckDetail* slot : SlotRowsOf(deck)) ReadSlot(deck, *slot);
    deck.SpecialAttackID = row->super_skill_id > 0 ? std::uint32_t(row->super_skill_id) : kDefaultSpecialAttack;
  }
}

DeckData& DeckEditManager::GetDeckData(int deck) {
  FollowAccount();
  if (deck != WithinDecks(deck)) Log::Error(fmt::format("there is no deck {}", deck));
  return DeckDataList[std::size_t(WithinDecks(deck))];
}

DeckData& DeckEditManager::GetTutorialDeckData() {
  if (!tutorialDeck) {
    tutorialDeck.emplace("デッキ１", 0, false);
    tutorialDeck->CardIDList = {120201001, 120202001, 120203001, 120204001, 120205001};
    tutorialDeck->ClothIDList = {2012001, 2022001, 2032001, 2042001, 2052001};
    tutorialDeck->SpecialAttackID = kTutorialSpecialAttack;
  }
  RegisterTutorialSpecialAttack();
  return *tutorialDeck;
}

int DeckEditManager::GetRandomHeroIDIndex(const DeckData& deck) {
  if (!deck.IsLegal()) return -1;
  int slot = Random::Int(0, DeckData::MAX_CARD_NUM);
  while (deck.CardIDList[std::size_t(slot)] == 0) slot = (slot + 1) % DeckData::MAX_CARD_NUM;
  return slot;
}

// ---- marks ----------------------------------------------------------------------------------------------------------
int DeckEditManager::ShowDeck() {
  FollowAccount();
  return showDeck.deck;
}

int DeckEditManager::SortieDeck() {
  FollowAccount();
  return sortieDeck.deck;
}

void DeckEditManager::SetShowDeck(int deck) { SetMark(showDeck, deck); }

void DeckEditManager::SetSortieDeck(int deck) { SetMark(sortieDeck, deck); }

void DeckEditManager::SetMark(Mark& mark, int deck) {
  FollowAccount();
  MoveMark(mark, deck);
  Send(mark.path, {{"no", deck + 1}}, {this, [&mark, deck] { mark.stored = deck; }},
       {this, [this, &mark] { MoveMark(mark, mark.stored); }});
}

void DeckEditManager::MoveMark(Mark& mark, int deck) {
  mark.deck = deck;
  SendDeckEditCallback(mark.operation, GetDeckData(deck));
}

// ---- cards ----------------------------------------------------------------------------------------------------------
void DeckEditManager::SetCardIDList(DeckData& deck, std::array<std::int64_t, 5> cards) {
  RequestCards(deck, cards, {this, [this, &deck] { changeDeckFailure(deck); }});
}

void DeckEditManager::RequestCards(DeckData& deck, const std::array<std::int64_t, 5>& cards, Callback<void()> failed) {
  Send("deck/update_card", {{"no", deck.DeckIndex + 1}, {"user_card_id_csv", std::vector(cards.begin(), cards.end())}},
       {this, [this, &deck] { changeDeckSuccefull(deck); }}, failed);
}

void DeckEditManager::changeDeckSuccefull(DeckData& deck) {
  if (!RowOf(deck)) return;
  const int before = deck.CardCount();
  for (const DB::UserDeckDetail* slot : SlotRowsOf(deck)) ReadChangedSlot(deck, *slot);
  SendDeckEditCallback(DeckEditOperation::DECK_CHANGED, deck);
  SettleSpecialAttack(deck, before);
}

void DeckEditManager::changeDeckFailure(DeckData& deck) { SendDeckEditCallback(DeckEditOperation::DECK_CHANGED, deck); }

void DeckEditManager::AutoEditDeck(int index) {
  const CardDataManager& cards = CardDataManager::instance();
  DeckData& deck = GetDeckData(index);
  deck.ResetDeck();
  std::vector<std::int64_t> placed;  // heroes
  for (std::int64_t card : cards.GetUserCardList(CardConditionSetting, CardFilterSetting, CardSortingOrder::DESCEND)) {
    const std::int64_t hero = cards.GetHeroID(card);
    if (std::ranges::count(placed, hero) > 0) continue;
    deck.CardIDList[placed.size()] = Low32(card);
    deck.ClothIDList[placed.size()] = DefaultCostume(hero);
    placed.push_back(hero);
    if (placed.size() == DeckData::MAX_CARD_NUM) break;
  }
  const auto takeBack = [this, &deck] {
    const DeckData stored = StoredSlots(deck);
    deck.CardIDList = stored.CardIDList;
    deck.ClothIDList = stored.ClothIDList;
    changeDeckFailure(deck);
  };
  RequestCards(deck, deck.CardIDList, {this, takeBack});
}

// ---- costumes -------------------------------------------------------------------------------------------------------
void DeckEditManager::SetClothID(DeckData& deck, int slot, std::int64_t costume) {
  const auto failed = [this, &deck, slot] {
    Log::Debug("Error dress");
    Dress(deck, slot, StoredSlots(deck).ClothIDList[std::size_t(slot)]);
  };
  Send("deck/update_dress", {{"no", deck.DeckIndex + 1}, {"slot", slot + 1}, {"dress_id", costume}}, {},
       {this, failed});
  Dress(deck, slot, costume);
}

void DeckEditManager::Dress(DeckData& deck, int slot, std::int64_t costume) {
  deck.ClothIDList[std::size_t(slot)] = costume;
  SendDeckEditCallback(DeckEditOperation::DRESS_CHANGED, deck);
}

// ---- special attack -------------------------------------------------------------------------------------------------
void DeckEditManager::SetDeckSpecialAttack(DeckData& deck, std::uint32_t attack) {
  Send("deck/update_super_skill",
       {{"super_skill_id", attack == kDefaultSpecialAttack ? 0 : attack}, {"no", deck.DeckIndex + 1}},
       {this, [this, &deck, attack] { onUpdateSpecialAttackSuccessful(deck, attack); }});
}

void DeckEditManager::onUpdateSpecialAttackSuccessful(DeckData& deck, std::uint32_t attack) {
  const std::uint32_t old = std::exchange(deck.SpecialAttackID, attack);
  const bool lost = old != kNoSpecialAttack && !SpecialAttackDataManager::instance().CanUseThisSpecialAttack(deck, old);
  SendDeckEditCallback(DeckEditOperation::SET_DECK_SPECIAL_ATTACK, deck);
  if (lost) SendDeckEditCallback(DeckEditOperation::CAHGEN_SPECIAL_ATTACK_BECAUSE_CHANGE_CARD, deck);
}

void DeckEditManager::SettleSpecialAttack(DeckData& deck, int cardsBefore) {
  const bool wasFull = cardsBefore == DeckData::MAX_CARD_NUM;
  const bool full = deck.CardCount() == DeckData::MAX_CARD_NUM;
  const bool usable = deck.SpecialAttackID != kNoSpecialAttack &&
                      SpecialAttackDataManager::instance().CanUseThisSpecialAttack(deck, deck.SpecialAttackID);
  if (wasFull && full && usable) return;
  onUpdateSpecialAttackSuccessful(deck, full ? kDefaultSpecialAttack : kNoSpecialAttack);
}

// ---- names and listeners --------------------------------------------------------------------------------------------
void DeckEditManager::ReNameDeckName(DeckData& deck, std::string name) {
  onUpdateDeckNameSuccessful(deck, std::move(name));
}

void DeckEditManager::onUpdateDeckNameSuccessful(DeckData& deck, std::string name) {
  deck.DeckName = std::move(name);
  SendDeckEditCallback(DeckEditOperation::SET_DECK_NAME, deck);
}

void DeckEditManager::RegisterDeckEditCallback(Listener listener) { deckEditCallback.Add(listener); }

void DeckEditManager::UnRegisterDeckEditCallback(Listener listener) { deckEditCallback.Remove(listener); }

void DeckEditManager::SendDeckEditCallback(DeckEditOperation operation, DeckData& deck) {
  deckEditCallback(operation, deck);
}
