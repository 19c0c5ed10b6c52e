#include "battle/screens/hud/battle_link_bonus_ui.h"

#include "battle/screens/hud/hud_utility.h"
#include "battle/sim/battle_manager.h"
#include "decks/link_data_manager.h"

REGISTER(BattleLinkBonusUI, Component)

Task BattleLinkBonusUI::Initialize(const LinkDataInst* link) {
  const LinkData& bonus = link->LinkData;
  NameText->text = bonus.LinkName;
  UICommonUtility::ShowBuffIcon(BattleManager::instance()->BuffIconPrefabList, BuffIconGo,
                                LinkDataManager::GetBuffType(bonus.LinkBonusType), bonus.LinkBonusValue > 0);
  LinkBonusAnimator->Play("In", 0, 0);
  State = LinkBonusState::IN;
  co_await Frames(60);

  LinkBonusAnimator->Play("Out", 0, 0);
  State = LinkBonusState::OUT;
  co_await Until([this] { return HudUtility::HasEnded(LinkBonusAnimator, "Out"); });
  State = LinkBonusState::FIN;
}
