#pragma once
#include "battle/screens/results/battle_result_panel.h"
#include "net/records/names.h"
class BattleUnit;
class BattleWinUI;
struct LvUpSliderAnim;

// Below each hero after a victory: the card's level and trust, rising from what they were before the battle to what
// the data store holds now. Template: "Battle/Results/CardState".
class CardStateUI : public Component {
 public:
  FIELDS(expSlider, toRankUpText, getExpText, lvText, trustNextLvText, getTrustText, heart01Image, heart02Image,
         cardLvUpGo, cardExpMaxGo, trustUpGo, trustMaxGo)

  // Shows the values from before. `winUI` carries the LvUpSliderAnimManager.
  void Initialize(Ref<BattleWinUI> winUI, Ref<BattleUnit> unit, int slot, BattleResultPanel::CardStatus before);

  // Lets the hero walk to the place above the cell.
  void InitializeBattleUnitPosition(Ref<BattleUnit> unit);

  // First the experience, then the trust.
  Task doCardExpAndTrustAnim();

  bool IsPlayAnimFin() const { return isFin; }

 private:
  int MaxTrust() const;

  // The card can go no further with the limit breaks done so far.
  bool IsCapped(int level) const;

  void ShowExp();

  // The mark MAX instead of what was gained and what is missing.
  void ShowCap(bool capped);

  void ShowTrust();
  Task RaiseExp();
  Task RaiseTrust();

  void onCardExpValueChanged(LvUpSliderAnim& anim);
  void onCardLvUp(LvUpSliderAnim& anim);
  void onTrustValueChanged(LvUpSliderAnim& anim);
  void onTrustValueLvUp(LvUpSliderAnim& anim);
  void onGaugeFin(LvUpSliderAnim& anim);

  Ref<Image> expSlider;
  Ref<Text> toRankUpText, getExpText, lvText, trustNextLvText, getTrustText;
  Ref<Image> heart01Image, heart02Image;  // the second is for cards that have bloomed
  Ref<Object> cardLvUpGo, cardExpMaxGo, trustUpGo, trustMaxGo;

  Ref<BattleUnit> battleUnit;
  Ref<BattleWinUI> battleWinUI;
  BattleResultPanel::CardStatus cardStatus;
  const DB::UserCard* userCard = nullptr;  // with `card`; null: the unit is none of the player's cards
  const DB::Card* card = nullptr;
  bool bloomed = false;
  int index = 0;
  bool isUpdate = false, isFin = false;
};
