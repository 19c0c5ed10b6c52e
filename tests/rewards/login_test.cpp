// The stamp cards of login bonuses.
#include "rewards/in_the_room.h"
#include "rewards/login/login_bonus_cards.h"
#include "rewards/login_bonus_manager.h"

namespace {
// Plays login cards through the manager and counts in ends how often its end callback comes. Show
// hands over the ids of days; a card then takes a moment to stamp, and taps lead on to the next
// card or to the end. Tests wait out the stamp with TapAfterStamp, since an earlier tap does not
// move the card on.
class LoginCards : public InTheRoom {
 protected:
  void Show(std::vector<std::int32_t> days) {
    Ref<LoginBonusManager> manager = Find<LoginBonusManager>(WithHidden);
    manager->SetLoginData(std::move(days));
    manager->SetEndCallback({anyone, [this] { ++ends; }});
  }

  void TapAfterStamp() {
    player.Wait(.6);
    player.Tap("LoginPrompt");
  }

  int ends = 0;
};

TEST_F(LoginCards, EveryGoodRowIsShownOnceAndTheEndIsAlwaysReached) {
  Has("login_bonus", R"({"id":2,"order_num":10})", R"({"id":4,"type":9})");
  // Five ids bring three cards. The dropped ones must not break the chain, and the end may come
  // only after the third card.
  Show({101, 999, 401, 201, 301});
  for (auto name : {"Comeback", "Normal", "Beginner"}) {
    EXPECT_TRUE(player.Sees(std::string(name) + "LoginBonus(Clone)")) << name;
    EXPECT_EQ(ends, 0);
    player.Tap("LoginPrompt");  // too early
    TapAfterStamp();
    EXPECT_TRUE(player.Sees("NextSign"));
    player.Tap(Vec2{.5f, .5f});
  }
  EXPECT_EQ(ends, 1);

  // With no card to show the callback still has to come, or ends would stay at 1.
  Show({999});
  player.Wait(.1);
  EXPECT_EQ(ends, 2);
}

TEST_F(LoginCards, TomorrowBeginsAnewAfterTheCardsOwnLastDay) {
  Has("login_bonus_table",
      R"({"id":108,"login_bonus_id":1,"day":8,"prize_type":2,"prize_amount":88,"character_message":"@p{$Tomorrow_Item}"})");
  // After 107 comes the row set above with its 88; 108 is the last day, so the card starts over.
  for (auto [day, tomorrow] : {std::pair(107, "キセキ×88"), std::pair(108, "ダイヤ×20")}) {
    Show({day});
    TapAfterStamp();
    EXPECT_NE(player.Text("SpeechBalloon").find(tomorrow), std::string::npos) << day;
    player.Tap("LoginPrompt");
  }
}

TEST_F(LoginCards, ACampaignsLastDayIsItsLargeSlot) {
  Show({410});
  EXPECT_FALSE(player.Sees("BigItemOrigin/Get"));
  player.Wait(.6);
  EXPECT_TRUE(player.Sees("BigItemOrigin/Get"));
  EXPECT_EQ(player.See("StampCard/Grid")->ChildCount(), 11) << "ten days and the pattern";
  EXPECT_EQ(player.Text("Rimit"), "2027/07/20 03:00 ～ 2027/08/31 23:59まで");
}
}  // namespace
