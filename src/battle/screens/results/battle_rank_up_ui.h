#pragma once
#include "app/engine.h"
#include "net/records/names.h"
struct LvUpSliderAnim;

// The three news that may follow a victory, a skip or a charge: a new rank of the player, a new rank of a hero's
// trust, and a sortie that has turned up. Its owner closes the first two. Template: "Battle/Results/RankUp".
class BattleRankUpUI : public Component {
 public:
  FIELDS(UserRankList, TrustRankList, RankBeforeText, RankAfterText, BpText, BpMaxText, RankUpDescription,
         TrustBeforeText, TrustAfterText, TrustDetailText, TrustStoryTitleText, TrustBondText, TrustVoiceText,
         TrustHeroFigure, EncountGo, EncountPosterImage, EncountDifficultIconGo, EncountNameText, EncountBpText,
         EncountHoldBpText, ShowBattlePrepareBtn, AfterBattleBtn, BonusIcons, CoveredGo)

  Ref<Object> EncountGo;
  Ref<Button> ShowBattlePrepareBtn, AfterBattleBtn;

  void OnUserRankUp(int oriLv, int currentLv, int oriBp, int oriMaxBp);
  void OnUserRankUp(const LvUpSliderAnim& anim, int oriBp, int oriMaxBp);
  void CloseUserRankUp();

  void OnTrustRankUp(int oriRank, int newRank, std::int64_t heroID);
  void CloseTrustRankUp();

  bool IsShowRankUp() const { return _isShowUserRankUp || _isShowTrustRankUp; }

  // Either button hides it; the back key means "later".
  void OnSortieOccured(const DB::Model::Quest& quest, Callback<void()> onAfterBattle = {},
                       Callback<void()> toBattle = {});

  // Ranks of trust that wait for their turn. The owner calls Update… in every frame in which nothing is shown, and
  // closes what is shown at a tap.
  void EntryReservationTrustRankUp(int beforeRank, int afterRank, std::int64_t unitId);
  void UpdateReservationTrustRankUp();
  void ClearReservationTrustRankUp();

 protected:
  void OnLateUpdate() override;

 private:
  struct ReservationTrustRankUpParam {
    int beforeRank, afterRank;
    std::int64_t unitId;
  };

  void ShowSortieCost(const DB::Model::Quest& quest);
  void onToBattleBtnClicked(Callback<void()> action);
  void onAfterBattleBtnClicked(Callback<void()> action);

  std::vector<Ref<Object>> UserRankList, TrustRankList;
  Ref<Text> RankBeforeText, RankAfterText, BpText, BpMaxText, RankUpDescription;
  Ref<Text> TrustBeforeText, TrustAfterText, TrustDetailText, TrustStoryTitleText;
  Ref<Text> TrustBondText;      // in place of a story
  Ref<Text> TrustVoiceText;     // the voice that the rank has opened, if any
  Ref<Object> TrustHeroFigure;  // inactive; a copy stands beside it for each hero
  Ref<Object> EncountDifficultIconGo;
  Ref<Image> EncountPosterImage;
  Ref<Text> EncountNameText, EncountBpText, EncountHoldBpText;
  std::vector<Ref<Object>> BonusIcons;  // half the cost, a quarter of it

  Ref<Object> CoveredGo;  // fades while news are shown: one title at a time

  Ref<Object> trustHero;
  bool _isShowUserRankUp = false, _isShowTrustRankUp = false;
  std::vector<ReservationTrustRankUpParam> _reservationTrustRankUp;
};
