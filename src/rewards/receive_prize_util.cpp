#include "rewards/receive_prize_util.h"

#include <algorithm>

#include "app/task_manager.h"
#include "home/shell/header_controller.h"
#include "net/records/cards.h"
#include "net/records/replies.h"
#include "net/table_manager.h"
#include "rewards/results/card_receipts.h"
#include "rewards/results/costume_receipts.h"
#include "ui/pop_up_manager.h"

using Utility::Const::ItemType;
using PopUpType = PopUpManager::PopUpType;
using Result = ReceivesResultSinglePopup::Type;
namespace ItemManager = Utility::ItemManager;

namespace {
constexpr int kSteps = int(ReceivePrizeUtil::PopupOpenSequence::MAX_LIMIT_BREAK_REWARD) + 1;
constexpr int kLastLimitBreak = 4;

int ConversionItems() { return ItemManager::GetNum(ItemType::ITEM, ItemManager::OVERED_LIMIT_BREAK_CHANGE_ITEM_ID); }

template <class T>
void Append(std::vector<T>& list, int times, const T& entry) {
  list.insert(list.end(), std::max(times, 0), entry);
}

// They then stand first among the player's decorations.
void MarkNewDecorations(const std::vector<Utility::BaseItemData>& things) {
  for (auto& thing : things)
    if (thing.Type == ItemType::DECO) ItemManager::SetUserUpdateAt(ItemType::DECO, thing.PK);
}
}  // namespace

TaskOf<bool> ReceivePrizeUtil::Request(Result type, std::string path, APIManager::Params params) {
  Ref<ReceivePrizeUtil> prizes = new ReceivePrizeUtil(type);
  Answer<std::optional<API::RecievePrizeResult>> reply;
  co_await APIManager::Get<API::RecievePrizeResult>(path, reply, {}, params);
  if (!reply.Given()) {
    Destroy(prizes);
    co_return false;
  }
  HeaderController::SetUserInfoUI();
  prizes->Check((co_await reply).value_or(API::RecievePrizeResult()));
  prizes->OpenPopups();
  co_return true;
}

Ref<ReceivePrizeUtil> ReceivePrizeUtil::Extras(const API::RecievePrizeResult& reply, ItemType type, std::int64_t id) {
  // Nothing but costumes is received together with something else.
  Ref<ReceivePrizeUtil> extras = new ReceivePrizeUtil(Result::SCOUT_RESULT_GET_COSTUME);
  extras->Check(reply);
  extras->hasPutAside = false;  // a costume never is
  extras->LeaveOut(type, id);
  for (Goods& goods : extras->recievedList)
    if (goods.type == ItemType::DRESS) goods.type = ItemType::COSTUME;  // shown with its hero
  return extras;
}

Task ReceivePrizeUtil::ShowExtras(API::RecievePrizeResult reply) {
  Answer<void> allClosed;
  Extras(reply, ItemType::NONE, 0)->OpenPopups(allClosed);
  co_await allClosed;
}

ReceivePrizeUtil::ReceivePrizeUtil(Result type) : recieveResutlType(type) {
  Scenes::unloaded.Add({this, [this](auto&&) { Destroy(*this); }});
}

void ReceivePrizeUtil::Check(const API::RecievePrizeResult& reply) {
  // Counted back from what the cards have brought: a trade may have been paid with the same item.
  beforeCardChangeItemNum = afterCardChangeItemNum = ConversionItems();
  hasPutAside = !reply.to_presento_box_results.empty();
  const auto& results = reply.goods_recieve_results;
  for (auto& goods : results.result_recieved_list)
    Add(recievedList, {ItemType(goods.type), goods.mst_id, goods.amount});
  for (auto& goods : results.result_discard_list)
    if (ItemType(goods.type) == ItemType::DRESS)
      Append(discardDressList, goods.amount, {ItemType::DRESS, goods.mst_id, 1});
  for (auto& card : results.result_over_limit_list) {
    Append(limitBreakCardIdList, card.after_over_limit_count - card.before_over_limit_count, card.mst_id);
    if (card.change_item_num_per_card > 0) Append(changedCardIdList, card.changed_item_count, card.mst_id);
    beforeCardChangeItemNum -= card.changed_item_count * card.change_item_num_per_card;
    if (card.before_over_limit_count < kLastLimitBreak && card.after_over_limit_count == kLastLimitBreak)
      NoteLastLimitBreak(card.mst_id);
  }
  for (auto& present : reply.to_presento_box_results)
    if (present.present_type == int(ItemType::ITEM) &&
        present.present_id == ItemManager::OVERED_LIMIT_BREAK_CHANGE_ITEM_ID)
      beforeCardChangeItemNum += present.present_amount;  // it never reached the player's own
  for (auto& present : reply.cant_receive_results)
    cantReceiveList.push_back({ItemType(present.present_type), present.present_id, present.present_amount});
}

void ReceivePrizeUtil::LeaveOut(ItemType type, std::int64_t id) {
  const auto thing = Find(recievedList, type, id);
  if (thing == recievedList.end()) return;
  if (type == ItemType::CARD) {
    if (thing->amount == 1) std::erase(limitBreakCardIdList, id);
    if (std::ranges::count(changedCardIdList, id) == thing->amount) std::erase(changedCardIdList, id);
  }
  recievedList.erase(thing);
}

std::vector<ReceivePrizeUtil::Goods>::iterator ReceivePrizeUtil::Find(std::vector<Goods>& list, ItemType type,
                                                                      std::int64_t id) {
  return std::ranges::find_if(list, [=](auto& goods) { return goods.type == type && goods.id == id; });
}

void ReceivePrizeUtil::Add(std::vector<Goods>& list, Goods goods) {
  if (auto same = Find(list, goods.type, goods.id); same != list.end())
    same->amount += goods.amount;
  else
    list.push_back(goods);
}

// The card's decoration gets a step of its own instead of standing among the other things.
void ReceivePrizeUtil::NoteLastLimitBreak(std::int64_t cardId) {
  const auto* card = TableManager<DB::Card>::Get(cardId);
  if (!card || card->over_limit_decoration_id == 0) return;
  auto decoration = Find(recievedList, ItemType::DECO, card->over_limit_decoration_id);
  if (decoration == recievedList.end()) return;
  if (--decoration->amount == 0) recievedList.erase(decoration);  // several cards bring the same one
  Add(maxLimitBreakRewardList, {ItemType::DECO, card->over_limit_decoration_id, 1});
}

bool ReceivePrizeUtil::HasSomethingToShow(PopupOpenSequence step) const {
  // The popup of what was received also says that presents were refused or costumes discarded.
  const bool nothingReceived = recievedList.empty();
  switch (step) {
    case PopupOpenSequence::RECIEVE_RESULT: return !nothingReceived;
    case PopupOpenSequence::LIMIT_BREAK: return !limitBreakCardIdList.empty();
    case PopupOpenSequence::CHANGE_ITEM: return !changedCardIdList.empty();
    case PopupOpenSequence::CAN_NOT_RECIEVE:
      return nothingReceived && recieveResutlType == Result::PRESENT_BOX && !cantReceiveList.empty();
    case PopupOpenSequence::DISCARD_DRESS: return nothingReceived && !discardDressList.empty();
    case PopupOpenSequence::MAX_LIMIT_BREAK_REWARD: return !maxLimitBreakRewardList.empty();
  }
  return false;
}

void ReceivePrizeUtil::OpenPopups(Callback<void()> allClosed) {
  allClosedEvent = allClosed;
  OpenPopupCore();
}

void ReceivePrizeUtil::OpenPopupCore() {
  while (popupOpenSequenceNo < kSteps && !HasSomethingToShow(PopupOpenSequence(popupOpenSequenceNo)))
    ++popupOpenSequenceNo;
  const int step = popupOpenSequenceNo++;
  if (step < kSteps)
    TaskManager::StartCoroutine(OpenPopup(PopupOpenSequence(step)));
  else if (step == kSteps)
    TaskManager::StartCoroutine(DoAllClosedEvent());
}

Task ReceivePrizeUtil::OpenPopup(PopupOpenSequence step) {
  co_await NextFrame();  // the popup before is switched off only after its close action
  switch (step) {
    case PopupOpenSequence::RECIEVE_RESULT: ShowReceived(); break;
    case PopupOpenSequence::LIMIT_BREAK: ShowLimitBreaks(); break;
    case PopupOpenSequence::CHANGE_ITEM: ShowConversions(); break;
    case PopupOpenSequence::CAN_NOT_RECIEVE: ShowRefused(); break;
    case PopupOpenSequence::DISCARD_DRESS: ShowDiscardedDresses(); break;
    case PopupOpenSequence::MAX_LIMIT_BREAK_REWARD: ShowLimitBreakRewards(); break;
  }
}

Task ReceivePrizeUtil::DoAllClosedEvent() {
  co_await NextFrame();
  Destroy(*this);
  allClosedEvent();
}

template <class Popup, class Type>
Ref<Popup> ReceivePrizeUtil::Open(Type type) {
  return PopUpManager::OpenPopUp<Popup>(type, {this, &ReceivePrizeUtil::OpenPopupCore});
}

// A kind that cannot be shown keeps its place, without name and picture.
std::vector<Utility::BaseItemData> ReceivePrizeUtil::ThingsOf(const std::vector<Goods>& list) {
  std::vector<Utility::BaseItemData> things;
  for (auto& goods : list)
    things.push_back(ItemManager::GetItem(goods.type, goods.id, goods.amount).value_or(Utility::BaseItemData()));
  return things;
}

void ReceivePrizeUtil::ShowReceived() {
  const auto things = ThingsOf(recievedList);
  const bool discarded = !discardDressList.empty(), refused = !cantReceiveList.empty();
  MarkNewDecorations(things);
  if (things.size() == 1) {
    const auto popup = Open<ReceivesResultSinglePopup>(PopUpType::ReceivesResultSingle);
    popup->Open(recieveResutlType, things[0], discarded, refused);
    if (hasPutAside) popup->TellOfPresentBox();
  } else if (recieveResutlType == Result::SCOUT_RESULT_GET_COSTUME) {
    Open<ReceivesResultMultipleEventPopup>(PopUpType::ReceivesResultMultipleEvent)->ScoutDress(things);
  } else {
    const auto popup = Open<ReceivesResultMultiplePopup>(PopUpType::ReceivesResultMultiple);
    popup->Open(recieveResutlType, things, discarded, refused);
    if (hasPutAside) popup->TellOfPresentBox();
  }
}

void ReceivePrizeUtil::ShowLimitBreaks() {
  if (limitBreakCardIdList.size() == 1)
    Open<LimitBreakSinglePopup>(PopUpType::LimitBreakSingle)->Set(limitBreakCardIdList[0]);
  else
    Open<LimitBreakMultiplePopup>(PopUpType::LimitBreakMultiple)->Set(limitBreakCardIdList);
}

void ReceivePrizeUtil::ShowConversions() {
  const int before = beforeCardChangeItemNum, after = afterCardChangeItemNum;
  if (changedCardIdList.size() == 1)
    Open<ConversionSinglePopup>(PopUpType::ConversionSingle)->Set(changedCardIdList[0], before, after);
  else
    Open<ConversionMultiplePopup>(PopUpType::ConversionMultiple)->Set(changedCardIdList, before, after);
}

void ReceivePrizeUtil::ShowRefused() {
  const auto things = ThingsOf(cantReceiveList);
  const bool discarded = !discardDressList.empty();
  if (things.size() == 1)
    Open<ReceivesResultSinglePopup>(PopUpType::ReceivesResultSingle)
        ->Open(Result::CAN_NOT_RECEIVE, things[0], discarded);
  else
    Open<ReceivesResultMultiplePopup>(PopUpType::ReceivesResultMultiple)->OpenCanNotReceive(things);
}

void ReceivePrizeUtil::ShowDiscardedDresses() {
  const auto things = ThingsOf(discardDressList);
  if (things.size() == 1)
    Open<ReceivesResultSinglePopup>(PopUpType::ReceivesResultSingle)->Open(Result::DISCARD_DRESS, things[0], true);
  else
    Open<ReceiveCostumeMultiplePopup>(PopUpType::ReceiveCostumeMutiple)->Set(things, true);
}

void ReceivePrizeUtil::ShowLimitBreakRewards() {
  const auto things = ThingsOf(maxLimitBreakRewardList);
  MarkNewDecorations(things);
  if (things.size() == 1)
    Open<ReceivesResultSinglePopup>(PopUpType::ReceivesResultSingle)->Open(Result::LIMIT_BREAK, things[0]);
  else
    Open<ReceivesResultMultipleEventPopup>(PopUpType::ReceivesResultMultipleEvent)->MaxLimitBreakReword(things);
}
