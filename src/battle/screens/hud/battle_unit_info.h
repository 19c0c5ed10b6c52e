#pragma once
#include "battle/sim/units/battle_unit_data.h"
#include "cards/widgets/deck_card_info_base_ui.h"

class BattleUnit;

// A hero's cell in a battle and its menu: the card with health, skill gauge and buffs. In the battle all of it is the
// button of the skill. Template: Battle/Hud/HeroCell.
class BattleUnitInfo : public CardSmallInfoUIBase {
 public:
  FIELDS(ChangeCardTemplate, SkillValueImage, HpValueImage, SkillAnimator, SkillMaxEffectGoList, CardScale, BuffIconGo,
         blackOutPrefab, HpBarImageList, SkillBtn)
  Ref<Image> SkillValueImage, HpValueImage;
  std::vector<Ref<Animator>> SkillAnimator;  // "Loop" while the skill is ready
  Ref<Button> SkillBtn;

  using CardSmallInfoUIBase::Initialize;
  void Initialize(const BattleUnitData& hero);

  void UpdateHP(Ref<BattleUnit> hero);
  void UpdateSkillValue(Ref<BattleUnit> hero);
  void UpdateBuffIconGo(Ref<BattleUnit> hero);

 protected:
  void initializeCardUI(Ref<Object> card) override;
  void initializeCardInfo(const Rows<DB::Card>* cards, const Rows<DB::UserCard>* userCards,
                          const Rows<DB::Unit>* units) override;

 private:
  // A card that the player does not own, as in the tutorial.
  void showMasterCard();

  void hideLabels();
  void showWhetherReady(Ref<BattleUnit> hero);

  Ref<Object> ChangeCardTemplate;
  float CardScale = 1;
  std::vector<Ref<Object>> SkillMaxEffectGoList;
  Ref<Object> BuffIconGo;
  Ref<Object> blackOutPrefab, blackOutGo;       // lies over a fallen hero
  std::vector<Shared<Picture>> HpBarImageList;  // above a half, above a quarter, the rest
  std::optional<BattleUnitData> battleUnitData;
  bool isReady = false;
};
