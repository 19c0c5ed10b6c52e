// The chain of popups after a reward, and the views that screens embed.
#include "app/unity_android.h"
#include "net/records/cards.h"
#include "net/records/items.h"
#include "net/records/replies.h"
#include "net/table_manager.h"
#include "rewards/in_the_room.h"
#include "rewards/item_use_popup.h"
#include "rewards/receive_prize_util.h"
#include "rewards/results/costume_receipts.h"
#include "ui/pop_up_manager.h"

namespace {
using Result = ReceivesResultSinglePopup::Type;
using Names = std::vector<std::string>;
using Utility::Const::ItemType;

// Feeds prepared replies to ReceivePrizeUtil and reads the chain of popups that comes of them.
// Begin checks a reply, opens the chain and gives the first popup time to appear; CloseAll then
// closes one after another and returns their names in order. Both rely on ends, which the callback
// counts up when the chain is over: it has to be 0 while a popup is open and 1 afterwards. The
// last test builds single views from their templates instead.
class Receipts : public InTheRoom {
 protected:
  void Begin(Result type, const API::RecievePrizeResult& reply) {
    Ref<ReceivePrizeUtil> prizes = new ReceivePrizeUtil(type);
    prizes->Check(reply);
    prizes->OpenPopups({anyone, [this] { ++ends; }});
    player.Wait(.6);
  }

  // Closes one popup after another, and gives their names.
  Names CloseAll() {
    Names seen;
    // The pause after each tap lets the next popup open; without it the loop could stop in the gap
    // between two. With no popup at all the loop does not run, and the callback must have come
    // nonetheless.
    for (; PopUpManager::isExistOpenPopup(); player.Wait(.6)) {
      EXPECT_EQ(ends, 0);
      for (auto& content : PopUpManager::GetPopUpParent(0)->Children())
        if (content->Active()) seen.push_back(content->name.substr(0, content->name.find('(')));
      player.Tap(seen.back() + "(Clone)/CloseBtn");
    }
    // Goes back to 0, so that one test can run several chains.
    EXPECT_EQ(std::exchange(ends, 0), 1);
    return seen;
  }

  static const DB::Card& CardWithDecoration() {
    // The first card with a decoration will do. Without one the tests that need it cannot be set
    // up, so the search throws instead of returning.
    for (auto& card : TableManager<DB::Card>::GetData())
      if (card.over_limit_decoration_id) return card;
    throw Player::Stuck("no card brings a decoration");
  }

  int ends = 0;
  const std::int64_t dress = TableManager<DB::Dress>::GetData()[0].id;
};

TEST_F(Receipts, EachStepOpensWhenTheOneBeforeCloses) {
  const DB::Card& card = CardWithDecoration();
  const int backKeyEntries = UnityAndroid::EscapeCallbackCount();
  API::RecievePrizeResult reply;
  auto& goods = reply.goods_recieve_results;
  // An entry is type, id and amount. The two entries of 1201 are added up, 1 + 2 = 3. The
  // decoration is left out of the first popup, as it belongs to the card's limit break and gets
  // the last one.
  goods.result_recieved_list = {{3, 1201, 1}, {4, card.over_limit_decoration_id, 1}, {1, 0, 50}, {3, 1201, 2}};
  goods.result_discard_list = {{8, dress, 2}};
  // The card rises from 2 to 4, which opens the limit break popup, and one card too many is
  // exchanged for 1 × 10 items, which opens the conversion popup.
  goods.result_over_limit_list = {{.mst_id = card.id,
                                   .before_over_limit_count = 2,
                                   .after_over_limit_count = 4,
                                   .changed_item_count = 1,
                                   .change_item_num_per_card = 10}};
  Begin(Result::MISSION, reply);
  EXPECT_EQ(Find<ReceivesResultMultiplePopup>()->ReceiveTextArray, (Names{"・ブーストチケット×3", "・ダイヤ×50"}));
  EXPECT_TRUE(player.Sees("Messages/MissionDiscarded"));
  EXPECT_EQ(CloseAll(),
            (Names{"ReceivesResultMultiple", "LimitBreakMultiple", "ConversionSingle", "ReceivesResultSingle"}));
  EXPECT_EQ(UnityAndroid::EscapeCallbackCount(), backKeyEntries);
}

TEST_F(Receipts, EachCardThatIsCompletedBringsItsPieceAlsoWhenTheyAreTheSame) {
  const DB::Card& card = CardWithDecoration();
  API::RecievePrizeResult reply;
  auto& goods = reply.goods_recieve_results;
  goods.result_recieved_list = {{4, card.over_limit_decoration_id, 1}, {4, card.over_limit_decoration_id, 1}};
  // A card is complete at 4, so the first two entries each bring a piece. Both pieces are alike
  // and share one popup, which says ×2.
  for (int before : {3, 3, 4})  // the third was complete already
    goods.result_over_limit_list.push_back(
        {.mst_id = card.id, .before_over_limit_count = before, .after_over_limit_count = 4});
  Begin(Result::MISSION, reply);
  player.Tap("LimitBreakMultiple(Clone)/CloseBtn");
  player.Wait(.6);
  EXPECT_TRUE(player.Text("Names/Deco").ends_with("×2")) << player.Text("Names/Deco");
  EXPECT_EQ(CloseAll(), Names{"ReceivesResultSingle"});
}

TEST_F(Receipts, FeathersThatFoundNoRoomAreNotCountedBack) {
  constexpr int kFeathers = 4202, kLimit = 99'999;
  // Asking for as many as the limit allows fills the stock to 99,999, whatever was held before.
  player.Ask("debug/recieve", {{"type", "3"}, {"id", std::to_string(kFeathers)}, {"amount", std::to_string(kLimit)}});
  API::RecievePrizeResult reply;
  reply.goods_recieve_results.result_over_limit_list = {
      {.mst_id = CardWithDecoration().id, .changed_item_count = 1, .change_item_num_per_card = 10}};
  reply.to_presento_box_results.resize(1);
  auto& present = reply.to_presento_box_results[0];
  present.present_type = int(ItemType::ITEM);
  present.present_id = kFeathers;
  // One card gave 10 feathers and 6 of them went to the present box, so 4 came in. The popup has
  // to start from 99999 - 4 = 99995, not from 99989.
  present.present_amount = 6;
  Begin(Result::MISSION, reply);
  EXPECT_EQ(player.Text("Feathers/Num"), "99995 → <color=#00a0e9>99999</color>");
  CloseAll();
}

TEST_F(Receipts, WhatWasNotReceivedGetsAPopupOnlyWhenNothingElseCame) {
  API::RecievePrizeResult reply;
  reply.cant_receive_results.resize(1);
  reply.cant_receive_results[0].present_type = int(ItemType::KISEKI);
  Begin(Result::MISSION, reply);
  // Here a refusal alone opens nothing, but the end callback still comes, as CloseAll checks.
  EXPECT_EQ(CloseAll(), Names{});

  // The reply is kept and added to from step to step. Two discarded costumes now join the refusal,
  // and they get a popup of their own after the first.
  reply.goods_recieve_results.result_discard_list = {{8, dress, 2}};
  Begin(Result::PRESENT_BOX, reply);
  EXPECT_TRUE(player.Sees("Details/Refused"));
  EXPECT_EQ(CloseAll(), (Names{"ReceivesResultSingle", "ReceiveCostumeMultiple"}));

  // Once something has been received, the refusal and the costumes become notes in that one popup,
  // and the popup for costumes falls away.
  reply.goods_recieve_results.result_recieved_list = {{1, 0, 50}};
  Begin(Result::PRESENT_BOX, reply);
  EXPECT_FALSE(player.Sees("Details/Refused")) << "the window is used again";
  EXPECT_TRUE(player.Sees("Details/OthersRefused") && player.Sees("Details/CostumeDiscarded"));
  EXPECT_EQ(CloseAll(), Names{"ReceivesResultSingle"});
}

TEST_F(Receipts, PagesOfAScreensOwnPopupPanel) {
  Ref<Object> panel = Copy(Templates::Get("Prefabs/Items/ItemListPopupUI"), FindObject("UsuallyCanvas"));
  Ref<ItemUsePopup> question = Copy(Templates::Get("Prefabs/Items/ItemUsePanel"), panel)->Get<ItemUsePopup>();
  int oks = 0;
  // Asks for one more than is held, so the number turns red and OkBtn is not active. GoQuestBtn is
  // still there, and tapping it runs the same callback.
  question->Initialize(ItemUsePopup::ItemUseType::EVENT, ItemType::ITEM, 1202, Held(1202) + 1,
                       {anyone, [&] { ++oks; }});
  player.Wait(.5);
  EXPECT_EQ(player.Text("Cost/Held/Num"), fmt::format("<color=#ff0000>{}</color>", Held(1202)));
  EXPECT_FALSE(question->Child("OkBtn")->Active());
  player.Tap("GoQuestBtn");
  EXPECT_EQ(oks, 1);
  player.Wait(.5);

  const int before = Held(1202);
  panel->Get<ItemListPopupUI>()->OpenItemUseGo(*TableManager<DB::Item>::Get(1202));
  player.Tap("UseItem/OkBtn");
  // Waits for the number itself to drop, as the use takes a while and a fixed pause could be too
  // short.
  player.WaitFor("the item to be spent", {anyone, [&] { return Held(1202) == before - 1; }});
  player.Wait(.5);

  auto costumes =
      Copy(Templates::Get("Prefabs/Rewards/ReceiveCostumeMultipleUI"), panel)->Get<ReceiveCostumeMultipleUI>();
  // The same dress given twice has to make two views, not one.
  costumes->Initialize({dress, dress});
  EXPECT_EQ(costumes->GetObject().AllBelow<ReceiveCostumeUI>().size(), 2u);
}
}  // namespace
