#pragma once
#include "app/hold.h"

// The celebration of a new park rank, over the map. At the rank that opens the ferris wheel it blocks every way out of
// the map, so that the wheel's opening is seen.
class AreaMapActManager : public Component {
 public:
  FIELDS(rankImage, rankIconSprite, detail, rankUpEff, rankUpAnimeList, ScreenButton, FerrisBtn)

  // `end` runs a moment after the act was closed, and only when it has opened the wheel. The way out stays blocked
  // until Unblock, or until the map has gone.
  void Show(Callback<void()> end);

  // Frees the footer, the way back and the map's buttons.
  void Unblock();

  // From now on a tap closes the act.
  void OnAnimeFinish();

  // Of one picture for each rank, from rank 1, the player's.
  static Shared<Picture> EmblemOfParkRank(const std::vector<Shared<Picture>>& emblems);

  bool isFerrisOpen = false;

 private:
  void Block();
  void PlayAll(const std::string& state);
  Task WaitForAnime();
  void Close();

  Ref<Image> rankImage;
  std::vector<Shared<Picture>> rankIconSprite;
  Ref<Text> detail;
  Ref<Object> rankUpEff;
  std::vector<Ref<Animator>> rankUpAnimeList;  // map, backdrop, front: each plays the layer of its own number
  Ref<Button> ScreenButton, FerrisBtn;

  Callback<void()> openAction;
  std::vector<Ref<Button>> blocked_;
  Hold backStays_, footerStays_, backKeyRests_;
};
