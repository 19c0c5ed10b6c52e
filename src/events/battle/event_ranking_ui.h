#pragma once
#include "app/engine.h"
#include "net/records/names.h"
#include "net/records/replies.h"
class CommonCardS;

// One player in the ranking of a battle event.
class EventRankingUI : public Component {
 public:
  FIELDS(HeroCardGo, UserNameText, EventPointNumText, ParkRankImage, RankOtherGo, RankMineGo, Rank1Go, Rank2Go, Rank3Go,
         SelfFrameGo, DetailGo, ParkRankImageList, blueFrameGo, selfFrameGo)
  void Initialize(const API::EventBattleRanking& row);

  // Opens that player's profile.
  void OnDetailBtnClicked();

 private:
  void ShowRank(bool mine);
  void ShowCard(const DB::UserProfile* profile);
  std::int64_t UserId() const;

  Ref<Object> HeroCardGo;
  Ref<Text> UserNameText, EventPointNumText;
  Ref<Image> ParkRankImage;
  std::vector<Shared<Picture>> ParkRankImageList;  // from park rank 1
  Ref<Object> RankOtherGo, RankMineGo;             // plates for the ranks below the crowns
  Ref<Object> Rank1Go, Rank2Go, Rank3Go;
  Ref<Object> SelfFrameGo, DetailGo;     // the mark "you", or the button to the profile
  Ref<Object> blueFrameGo, selfFrameGo;  // the row's base for others, and for the player
  API::EventBattleRanking eventBattleRanking;
  TaskHandle asking;
};
