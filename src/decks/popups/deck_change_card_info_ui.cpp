#include "decks/popups/deck_change_card_info_ui.h"

#include <fmt/format.h>
#include <algorithm>

#include "cards/card_status.h"
#include "cards/details/card_details_popup.h"
#include "cards/sort/user_card_sort_and_filter.h"
#include "cards/widgets/card_parts.h"
#include "cards/widgets/common_card_s.h"
#include "decks/change_card_popup_ui.h"
#include "decks/edit/deck_edit_popup_panel.h"
#include "net/records/cards.h"
#include "net/records/player.h"
#include "ui/pop_up_manager.h"

REGISTER(DeckChangeCardInfoUI, CardSmallInfoUIBase)

using CardParts::Show;

namespace {
constexpr Vec3 kBlackOutPlace{-3.34f, 0, 0};
}  // namespace

void DeckChangeCardInfoUI::Initialize(Ref<ChangeCardPopupUI> popup, std::int64_t userCard, Ref<Object> cardTemplate) {
  changeCardPopupUI = popup;
  isShowCardDetail = false;
  Initialize(userCard, cardTemplate);
}

void DeckChangeCardInfoUI::destorySampleGo() {
  if (const Ref<Object> sample = cardParentTransform->Child("Cmn_SampleCardS")) DestroyNow(sample);
}

void DeckChangeCardInfoUI::initializeCardUI(Ref<Object> card) {
  CardSmallInfoUIBase::initializeCardUI(card);
  blackOutGo = Copy(blackOutPrefab, accessoriesGo, Keep::Nothing);
  blackOutGo->SetLocalPosition(kBlackOutPlace);
  card->SetIndex(1);
}

void DeckChangeCardInfoUI::initializeCardInfo(const Rows<DB::Card>* cards, const Rows<DB::UserCard>* userCards,
                                              const Rows<DB::Unit>* units) {
  CardSmallInfoUIBase::initializeCardInfo(cards, userCards, units);
  const auto [card, own] = FindShown(cards, userCards);
  if (!card || !own) return;
  const bool inSlot = userCardID == changeCardPopupUI->GetCurrentSelectCardID();
  const bool inDeck = std::ranges::count(changeCardPopupUI->EditedDeckCardIdList, userCardID) > 0;
  Show(removeIconGo, inSlot);
  Show(focusGo, inSlot);
  Show(organizationGo, inDeck);
  Show(blackOutGo, !inDeck && !changeCardPopupUI->CanChange(userCardID));
  Show(evolutionIconGo, !_commonCardS || _commonCardS->IsBloom);  // a plain template has chosen among its children
  Show(efficacyGo, CardUtility::GetEspecialEffect(card));
  for (const Ref<Object>& mark : {conversionIconGo, costumeGo, LvMaxGo, notPossessionGo}) Show(mark, false);
  if (_commonCardS) _commonCardS->OverLimitAnimation(own->over_limit_count == card->limit_count);
  showSortValue(*own);
}

void DeckChangeCardInfoUI::showSortValue(const DB::UserCard& own) {
  using enum HeroCardSortType;
  const HeroCardSortType key = changeCardPopupUI->GetHeroCardSortType();
  Show(lvGo, key != TRUST && key != HP && key != ATK && key != DEF);
  Show(degreeOfReliabilityGo, key == TRUST);
  Show(degreeOfReliabilityNumGo, key == TRUST);
  Show(hpGo, key == HP);
  Show(atkGo, key == ATK);
  Show(defGo, key == DEF);
  Show(ConvoyGo, key != OVERLIMIT);
  Show(limitBreakGo, false);

  lvText->text = fmt::format("Lv.{}", UserCardUtility::GetUserCardLevel(&own));
  if (key == HP) hpText->text = std::to_string(UserCardUtility::GetHP(&own));
  if (key == ATK) atkText->text = std::to_string(int(UserCardUtility::GetAtk(&own)));
  if (key == DEF) defText->text = std::to_string(int(UserCardUtility::GetDefense(&own)));
  if (key == OVERLIMIT && own.over_limit_count > 0 && _commonCardS) _commonCardS->SetLimitBreakIcon(&own);
}

void DeckChangeCardInfoUI::OnPointerDown(const PointerEvent& event) {
  CardSmallInfoUIBase::OnPointerDown(event);
  isShowCardDetail = false;
}

void DeckChangeCardInfoUI::OnPointerClick(const PointerEvent&) {
  if (!std::exchange(isShowCardDetail, false)) changeCardPopupUI->OnCardSelectChanged(userCardID);
}

void DeckChangeCardInfoUI::onPressCard() {
  isShowCardDetail = true;
  if (DeckEditPopupPanel) return DeckEditPopupPanel->OpenCardDetailGo(userCardID);
  if (const DB::Card* card = FindShown(nullptr, nullptr).card)
    PopUpManager::OpenPopUp<CardDetailsPopup>(PopUpManager::PopUpType::CardDetail)->Initialize(card->id);
}
