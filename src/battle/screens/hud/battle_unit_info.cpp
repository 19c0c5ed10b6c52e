#include "battle/screens/hud/battle_unit_info.h"

#include <algorithm>

#include "battle/sim/battle_manager.h"
#include "cards/card_data_manager.h"
#include "cards/widgets/common_card_s.h"
#include "net/records/cards.h"

REGISTER(BattleUnitInfo, CardSmallInfoUIBase)

void BattleUnitInfo::Initialize(const BattleUnitData& hero) {
  battleUnitData = hero;
  Initialize(hero.UserCardID, ChangeCardTemplate);
}

void BattleUnitInfo::initializeCardUI(Ref<Object> card) {
  CardSmallInfoUIBase::initializeCardUI(card);
  card->SetLocalScale({CardScale, CardScale, CardScale});
  blackOutGo = Copy(blackOutPrefab, accessoriesGo, Keep::Nothing);
  blackOutGo->SetActive(false);
}

void BattleUnitInfo::initializeCardInfo(const Rows<DB::Card>* cards, const Rows<DB::UserCard>* userCards,
                                        const Rows<DB::Unit>* units) {
  if (userCardID != 0)
    CardSmallInfoUIBase::initializeCardInfo(cards, userCards, units);
  else if (battleUnitData)
    showMasterCard();
  if (battleUnitData) hideLabels();
}

void BattleUnitInfo::showMasterCard() {
  const DB::Card* card = CardDataManager::instance().GetCard(battleUnitData->CardID);
  if (!card) return;
  cardImage->GetObject().Parent()->SetActive(true);
  accessoriesGo->SetActive(true);
  noCardGo->SetActive(false);
  _commonCardS->SetAttrIconImage(card->elem);
  initialize(*card);
  loadCardImage(*card, nullptr);
}

void BattleUnitInfo::hideLabels() {
  for (Ref<Object> label :
       {evolutionIconGo, organizationGo, efficacyGo, heart01Image->Child("../.."), lvGo, ConvoyGo, limitBreakGo, hpGo,
        atkGo, defGo, conversionIconGo, degreeOfReliabilityNumGo, costumeGo, LvMaxGo, notPossessionGo}) {
    if (label) label->SetActive(false);
  }
}

void BattleUnitInfo::UpdateHP(Ref<BattleUnit> hero) {
  const float health = float(hero->CurrentHP()) / float(std::max(1, hero->CurrentMaxHP));
  HpValueImage->fill = health;
  HpValueImage->picture = HpBarImageList.at(health > .5f ? 0 : health > .25f ? 1 : 2);
  blackOutGo->SetActive(hero->CurrentHP() == 0);
  showWhetherReady(hero);
}

void BattleUnitInfo::UpdateSkillValue(Ref<BattleUnit> hero) {
  SkillValueImage->fill = std::min(1.f, float(hero->CurrentSkillValue()) / BattleUnit::MAX_SKILL_VALUE);
  showWhetherReady(hero);
}

// A fallen hero does not call for a tap, however full the gauge; a revived one calls again.
void BattleUnitInfo::showWhetherReady(Ref<BattleUnit> hero) {
  const bool ready = SkillValueImage->fill >= 1 && hero->CurrentHP() > 0;
  if (std::exchange(isReady, ready) == ready) return;
  for (Ref<Object> mark : SkillMaxEffectGoList) mark->SetActive(ready);
  for (Ref<Animator> animator : SkillAnimator) animator->Play(ready ? "Loop" : "Default");
}

void BattleUnitInfo::UpdateBuffIconGo(Ref<BattleUnit> hero) {
  UICommonUtility::ShowBuffIcon(BattleManager::instance()->BuffIconPrefabList, BuffIconGo, hero, 2);
}
