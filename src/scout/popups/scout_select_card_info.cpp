#include "scout/popups/scout_select_card_info.h"

#include <fmt/format.h>

#include "cards/card_status.h"
#include "cards/widgets/common_card_s.h"
#include "net/records/cards.h"
#include "net/records/player.h"

REGISTER(ScoutSelectCardInfo, CardSmallInfoUIBase)

void ScoutSelectCardInfo::Initialize(std::int64_t userCard, Ref<Object> cardTemplate,
                                     Callback<void(std::int64_t)> tapped) {
  callback = tapped;
  CardSmallInfoUIBase::Initialize(userCard, cardTemplate);
}

void ScoutSelectCardInfo::initializeCardInfo(const Rows<DB::Card>* cards, const Rows<DB::UserCard>* userCards,
                                             const Rows<DB::Unit>* units) {
  CardSmallInfoUIBase::initializeCardInfo(cards, userCards, units);
  const Shown shown = FindShown(cards, userCards);
  if (!shown.card || !shown.userCard) return;
  cardImage->GetObject().Parent()->SetActive(true);
  accessoriesGo->SetActive(true);
  _commonCardS->SetAttrIconImage(shown.card->elem);
  lvText->text = fmt::format("Lv.{}", UserCardUtility::GetUserCardLevel(shown.userCard));
  for (Ref<Object> mark :
       {noCardGo, evolutionIconGo, organizationGo, efficacyGo, degreeOfReliabilityGo, ConvoyGo, limitBreakGo, hpGo,
        atkGo, defGo, conversionIconGo, degreeOfReliabilityNumGo, costumeGo, LvMaxGo})
    if (mark) mark->SetActive(false);
}

void ScoutSelectCardInfo::OnPointerClick(const PointerEvent&) { callback(userCardID); }
