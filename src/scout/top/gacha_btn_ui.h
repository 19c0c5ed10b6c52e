#pragma once
#include "scout/scout_data.h"

// The button of one way to draw: its price, its limit, its promotion.
class GachaBtnUI : public Component {
 public:
  FIELDS(DiamondGoOn, DiamondGoOff, CoinParkGoOn, CoinParkGoOff, ticketGoOn, ticketGoOff, NumTextOn, NumTextOff,
         NumTicketTextOn, NumTicketTextOff, BalloonText, coinNumTex, coinNumSpriteList, buttonImage, timesText)

  // An option for many coin draws offers as many as the player can pay, ten at most.
  void InitializeGachaBtn(Shared<ScoutData>, Shared<GachaInfo>);
  void OnGachaBtnClicked();

 private:
  void ShowCoins();
  void ShowManyCoinDraws(int coins);

  // Draws with a copy of the option, for so many draws at that price each; the catalogue keeps its own.
  void OfferCoinDraws(int count, int price);
  void ShowTicket();
  void ShowDiamonds();
  void ShowBalloon();
  void initializeNumText(bool enabled, bool isTicket);

  // "04On".
  void LoadPicture(const std::string& name);
  void SetUsable(bool);

  Ref<Object> DiamondGoOn, DiamondGoOff, CoinParkGoOn, CoinParkGoOff, ticketGoOn, ticketGoOff;
  Ref<Text> NumTextOn, NumTextOff, NumTicketTextOn, NumTicketTextOff;
  Ref<Text> BalloonText;        // its parent is the balloon, whose first child is the frame
  Shared<GachaInfo> gachaInfo;  // what a tap draws with
  Shared<ScoutData> scoutData;
  Ref<Image> coinNumTex;
  std::vector<Shared<Picture>> coinNumSpriteList;  // 1 to 10
  Ref<Image> buttonImage;
  Ref<Text> timesText;  // on a tag of its own: how many cards diamonds bring
};
