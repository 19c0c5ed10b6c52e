#pragma once
#include "net/records/replies.h"

// The last view after a victory: kiseki, an event's points and what the enemies have dropped, one after the other, and
// then popups for what came with it.
// Template: "Battle/Results/Summary".
class BattleResultNoChallengeUI : public Component {
 public:
  FIELDS(KisekiAcquireNumText, KisekiNumText, ItemRoot, ItemTemplate, NoListTextGo, HeroShowTitleGo, SortieTitleGo,
         DifficultyIconGo, AcquiretEventPointNumText, EventPointNumText, HeroFigure, PresentBoxGo)

  // With the values from before the result, and with its reply. It begins when the animators have ended.
  void Initialize(int kiseki, int eventPoint, const API::RecievePrizeResult& reply,
                  std::vector<Ref<Animator>> animators);

  // All is shown, and its popups are closed.
  bool IsFin() const { return isFin; }

 protected:
  virtual Task doChallengeEffect();

 private:
  void showTitles();
  void showHero();

  Task doEffect();
  Task doAnimatorEffect();
  Task doAcquireKisekiEffect();
  Task countKiseki(int gain);
  Task doEventPointEffect();
  Task showPointRewards(int points);
  Task doItemEffect();
  Task playDropItemEffect();

  Ref<Text> KisekiAcquireNumText, KisekiNumText;  // each is shown with its grandparent
  Ref<Object> ItemRoot, ItemTemplate, NoListTextGo;
  Ref<Object> HeroShowTitleGo, SortieTitleGo, DifficultyIconGo;
  Ref<Text> AcquiretEventPointNumText, EventPointNumText;  // shown with the great-grandparent of the first
  Ref<Object> HeroFigure;                                  // inactive; becomes the leader of the deck
  Ref<Object> PresentBoxGo;                                // says that there was no room for all items

  std::vector<Ref<Animator>> animatorList;
  int oriKiseki = 0, oriEventPoint = 0;
  API::RecievePrizeResult extras;
  bool isFin = false;
};

// The same for a quest with challenges: those that were met for the first time get their star, and show their prize.
class BattleResultWithChallengeUI : public BattleResultNoChallengeUI {
 public:
  FIELDS(ChallengeGoList)

  void Initialize(int kiseki, int eventPoint, const API::RecievePrizeResult& reply, bool challengeAllClear,
                  std::vector<Ref<Animator>> animators);

 protected:
  Task doChallengeEffect() override;

 private:
  Task showAllClearReward();

  std::vector<Ref<Object>> ChallengeGoList;  // rows with "On", "Off", "Prize" and a text
  bool oriChallengeAllClear = false;
};
