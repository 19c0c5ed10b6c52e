#pragma once
#include "app/panel_base.h"
#include "battle/stage/skip/skip_outcome.h"
#include "net/records/names.h"
class BattleRankUpUI;
class LvUpSliderAnimManager;
class StageSkipConfirmationUI;
struct LvUpSliderAnim;

// What a skipped battle has brought, block by block: rank, card experience, trust, kiseki, items, and perhaps a sortie.
// One hero of the deck cheers beside it. At the end the same stage can be skipped again.
class BattleSkipResultPanel : public AppFw::PanelBase {
 public:
  FIELDS(backCanvasAnimator, TitleGo, DifficultyGo, UserRankGo, ExpGo, TrustGo, KisekiAcquisitionGo, KisekiPossessionGo,
         ItemListGo, CancelBtnGo, OkBtnGo, DescriptionGo, battleRankUpUI, stageSkipConfirmation)

  // Shows it, or begins anew when it is shown already. The skip's reply is in the data store by now.
  void Initialize(SkipOutcome skipped);

  Task DoAwake() override;
  Task OnBusiness() override;
  void DoUpdate() override;

  // Skips again.
  void OnOkBtnClicked();

  void OnCancelBtnClicked();

 private:
  // The enemies fill the gauge of the special attack as if they had been fought.
  void UpdateSpecialAttackGauge();

  void ShowHeading();
  Task loadSDCharacter();
  void StartSequence();
  void disableAllGo();

  Task doInitialize();
  Task ShowUserRank();
  void onUserRankValueChanged(LvUpSliderAnim& anim);
  void onUserRankUp(LvUpSliderAnim& anim);
  Task ShowTrust();
  Task ShowKiseki();
  Task ShowItems();

  // The sortie that the player has chosen to go to; 0 for none.
  TaskOf<std::int64_t> OfferSortie();

  // Of the card that has gained most: experience or trust, which the deck's cards had `before`.
  static int GreatestGain(const std::map<std::int64_t, int>& before, int DB::UserCard::* value);

  // Shows the block and counts its "GetNumText" up from 0. `none` stands there without a gain.
  Task CountUp(Ref<Object> block, int gain, float seconds, bool withSound, const char* none = "+ 0");

  void onOtherBtn();
  void OnBackKey();
  Task onClose(std::int64_t nextQuest);

  Ref<Animator> backCanvasAnimator;
  Ref<Object> TitleGo, DifficultyGo;
  Ref<Object> UserRankGo, ExpGo, TrustGo, KisekiAcquisitionGo, KisekiPossessionGo, ItemListGo;
  Ref<Object> CancelBtnGo, OkBtnGo, DescriptionGo;
  Ref<BattleRankUpUI> battleRankUpUI;
  Ref<StageSkipConfirmationUI> stageSkipConfirmation;

  SkipOutcome outcome;
  const DB::Model::Quest* quest = nullptr;
  Ref<LvUpSliderAnimManager> lvUpSliderMgr;
  Ref<Object> SdGo;
  TaskHandle sequence;
};
