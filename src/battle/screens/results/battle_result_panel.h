#pragma once
#include <map>
#include "app/panel_base.h"
#include "net/records/replies.h"
class BattleResultNoChallengeUI;
class BattleResultWithChallengeUI;
class BattleWinUI;
class EncounterSpecialBossUI;

// Takes over after a victory: tells the server, has the gains shown, and leads back to the stages. The reply lists only
// what came with the prizes: a gain is what the data store holds afterwards, less what was noted before.
// Template: "Battle/Results/ResultPanel".
class BattleResultPanel : public AppFw::PanelBase {
 public:
  // A hero's card before the result.
  struct CardStatus {
    int Exp = 0, Trust = 0;
  };

  FIELDS(BattleWinUI, ResultWithChallengeUI, ResultUI, EncounterSpecialBossUI)
  Ref<::BattleWinUI> BattleWinUI;

  Task DoAwake() override;
  Task OnBusiness() override;

  // False while the report has failed.
  bool IsGoResultUI() const { return isGoResultUI; }

  // The heroes have left the stage: on to the summary. The tutorial has none, and calls this itself.
  void OnBattleWinFin();

  // Leaves, unless the battle has called a sortie or a special boss: they are announced first.
  void OnOkBtnClicked();

  void OnSortieBtnClicked(const DB::Model::Quest& sortie);
  void OnCancelSortieBtnClicked();

 private:
  using Reply = std::optional<API::RecievePrizeResult>;

  struct BeforeUserSpecialRaid {
    std::int64_t id;
    int status;
  };

  void notePlayer();
  void noteHeroes();
  void noteEvent();

  void ErrorCallbackBattleResultAPI();
  void onReported(Reply reply);
  void onEventReported(Reply reply);
  Task waitForGetEventBattle();
  void onBattleResultSuccessful();
  void startToPlayResultPanel();

  void showSummary();
  Task waitForTouchScreen(Ref<BattleResultNoChallengeUI> view);

  // What this battle has called; null for nothing.
  const DB::Model::Quest* playSortieOccuredEffect(const DB::Model::Quest& quest) const;
  const DB::Model::Quest* playSpecialBossEffect(const DB::Model::Quest& quest) const;

  void offerSortie(const DB::Model::Quest& sortie, Callback<void()> later = {}, Callback<void()> toBattle = {});
  void leave();

  Ref<BattleResultWithChallengeUI> ResultWithChallengeUI;
  Ref<BattleResultNoChallengeUI> ResultUI;
  Ref<::EncounterSpecialBossUI> EncounterSpecialBossUI;
  Ref<Animator> backCanvasAnimator, frontCanvasAnimator;
  std::int64_t questID = 0;
  bool isGoResultUI = true;

  // Before the result.
  std::vector<std::int64_t> sortieIDList;  // raids
  int oriUserExp = 0, oriKiseki = 0, oriEventPoint = 0;
  int oriBp = 0, oriMaxBp = 0;  // the first with the quest paid for
  bool oriChallengeAllClear = false;
  std::map<std::int64_t, CardStatus> oriCardStatus;  // by user card
  std::map<std::int64_t, int> oldTrustValueDict;     // by hero, of those who had some
  std::vector<BeforeUserSpecialRaid> oriUserSpecialRaidList;

  API::RecievePrizeResult extras;  // what came with the prizes
};
