#pragma once
#include "cards/widgets/deck_card_info_base_ui.h"
#include "heroes/profile/hero_profile_panel.h"
#include "heroes/profile/row_stock.h"

class CommonCardS;

// Where a sum of trust stands among the ranks.
struct TrustStanding {
  static TrustStanding Of(int total);

  int rank = 1;
  int next = 0;  // still missing for the next rank; 0 at the last one
  int maxRank = 1;
  bool isMax = false;  // the last rank is full
};

// The trust tab: the hero's rank, the stories that it opens, and the cards that the trust comes from.
class HeroProfileTrustUI : public Component {
 public:
  MEMBER_ENUM(TrustViewType, RELEASE_CONTENT, TRUST_CHECK)
  FIELDS(RankText, NumText, NextNumText, BpMax01, EpisodeScrollRect, EpisodeTemplate, CardScrollRect, unAcquired,
         TabGoList, noStories)
  void Initialize(std::uint32_t heroId);
  void OnTabBtnClicked(Ref<Object> tabButton);

 protected:
  void OnCreate() override;

 private:
  static constexpr float CARD_ICON_SCALE = .8f;

  void initializeHeroEpisodeUI(std::uint32_t heroId, const TrustStanding&);
  void initializeCard(std::uint32_t heroId);
  Ref<CommonCardS> AddCard(DB::Card*, DB::UserCard*);

  Ref<Text> RankText, NumText, NextNumText;
  Ref<Object> BpMax01;
  Ref<ScrollView> EpisodeScrollRect, CardScrollRect;
  Ref<Object> EpisodeTemplate, unAcquired;  // to be copied: a story's row; the mark on a card that the player lacks
  Ref<Object> noStories;
  std::vector<HeroProfileGo> TabGoList;  // by TrustViewType
  RowStock episodeQueue;
};

// The row of a hero story.
class HeroProfileStoryHeroUI : public Component {
 public:
  FIELDS(EpisodeNumText, NewIconGo, EpisodeTitle, LockGo, TrustRankText)

  // With the player's row of it, if any, and the hero's TrustStanding.
  void Initialize(const DB::StoryHero&, const DB::UserStoryHero*, int trustRank, int nextRankTrust, int maxRank);

  static bool readable(const DB::StoryHero&, const DB::UserStoryHero*, int trustRank, int nextRankTrust, int maxRank);

  // Asks whether to play it, or tells what opens it.
  void OnStoryHeroBtnClicked();

 private:
  Ref<Text> EpisodeNumText, EpisodeTitle;
  Ref<Text> TrustRankText;  // its parent is shown with the lock
  Ref<Object> NewIconGo, LockGo;
  const DB::StoryHero* storyHeroDB = nullptr;
  bool canRead = false;
};

// A small cell that tells a card's trust, or that the player lacks the card.
class HeroProfileTrustCardInfo : public CardSmallInfoUIBase {
 public:
  FIELDS()
  std::int64_t cardID = 0;  // the master card; set it before Initialize when the player has no copy

 protected:
  void OnCreate() override;
  void initializeCardUI(Ref<Object> card) override;
  void initializeCardInfo(const Rows<DB::Card>*, const Rows<DB::UserCard>*, const Rows<DB::Unit>*) override;
  void onPressCard() override;

 private:
  Ref<Text> trustValueText;
  Ref<Object> NoHoldGo;
};
