#pragma once
#include "battle/screens/results/battle_result_panel.h"
#include "battle/screens/results/result_steps.h"
class CardStateUI;
struct LvUpSliderAnim;

// The first view after a victory: the heroes take a bow, the player's rank grows, then their cards, and they walk off.
// Its object also carries the LvUpSliderAnimManager and the BattleRankUpUI. Template: "Battle/Results/Win".
class BattleWinUI : public Component {
 public:
  FIELDS(BattleResultPanel, HeroStatusList, HeroShowSuccess, SortieSuccess, UserRankImage, UserRankText, GetExpText,
         NextLvText)
  using CardStatuses = std::map<std::int64_t, ::BattleResultPanel::CardStatus>;  // by user card
  using Trusts = std::map<std::int64_t, int>;                                    // by hero

  // A hero has spoken of trust on this screen, or is going to: the others keep quiet.
  bool playTrustUpVoice = false;

  // Plays it all, from these values to those of the data store. In the tutorial it ends with the bow.
  void Initialize(int userExp, int bp, int maxBp, CardStatuses cards, Trusts trusts);

  // Makes way for the summary.
  void OnNextBtnClicked();

 private:
  Task doBattleWin();
  Task heroGoToTheStage();
  Task doUserRank();
  Task doCard();
  Task doScreenTransition();

  // Those that have a hero.
  std::vector<Ref<CardStateUI>> usedCells() const;

  std::vector<ResultSteps::TrustRankUp> checkTrustRankUp();
  Task playIn(int layer);

  void onUserExpValueChanged(LvUpSliderAnim& anim);
  void onUserRankUp(LvUpSliderAnim& anim);
  void onUserRankUpFin(LvUpSliderAnim& anim);

  Ref<::BattleResultPanel> BattleResultPanel;
  std::vector<Ref<Object>> HeroStatusList;  // a cell for each slot
  Ref<Object> HeroShowSuccess, SortieSuccess;
  Ref<Image> UserRankImage;
  Ref<Text> UserRankText, GetExpText, NextLvText;

  Ref<Animator> animator;
  bool isUpdate = false;  // the gauge of the rank runs
  int oriUserExp = 0, oriBp = 0, oriMaxBp = 0;
  CardStatuses oriCardStatus;
  Trusts oldTrustValueDict;
};
