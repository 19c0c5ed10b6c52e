#include "decks/deck_parts.h"

#include "app/team_info.h"
#include "assets/latest_load.h"
#include "battle/sim/battle_resources.h"
#include "net/error_popup_panel.h"
#include "ui/pop_up_base.h"
#include "ui/showing.h"

namespace DeckParts {
Task LoadFigure(Ref<Object> place, std::int64_t costume, Callback<void(Ref<Object>)> done) {
  const LatestLoad load(place);
  BattleUtility::FigureOptions plain;
  plain.showBoneFollow = false;
  const Ref<Object> figure = co_await BattleUtility::GetBattleUnitGo(costume, plain);
  const bool wanted = load.Arrive();
  if (!figure) co_return;
  if (!wanted) co_return DestroyNow(figure);
  figure->SetParent(place, Keep::Nothing);
  done(figure);
}

Task MaskWhileOpen(Ref<Object> mask, Ref<Object> popup) {
  if (mask) mask->SetActive(true);
  co_await UntilHidden(popup);
  if (mask) mask->SetActive(false);
}

Task RestAtTop(Ref<ScrollView> list) {
  const Ref<PopupUIBase> popup = list->GetObject().GetAbove<PopupUIBase>();
  const Ref<Animator> animator = popup ? popup->GetObject().GetAbove<Animator>() : Ref<Animator>();
  list->SetEnabled(false);
  const Finally release([list] {
    if (list) list->SetEnabled(true);
  });
  do {
    list->SetPosition({0, 1});
    co_await NextFrame();
  } while (animator && animator->Enabled() && !BattleUtility::IsAnimFin(animator));
  list->SetPosition({0, 1});
}

void CloseFrameAround(Ref<Object> content) {
  if (const Ref<PopUpBase> level = content->GetAbove<PopUpBase>())
    level->ClosePopUp();
  else if (const Ref<PopupUIBase> panel = content->GetAbove<PopupUIBase>())
    panel->OnCloseBtnClicked();
}

void Tell(Ref<ErrorPopupPanel> panel, std::string message, std::string title, Callback<void()> closed) {
  panel->Initialize(std::move(message), std::move(title), ErrorPopupPanel::PopupBaseType::TYPE_1,
                    {{ErrorPopupPanel::ErrorBtnType::CLOSE_BTN_2, closed}});
}

std::string NickNames(const std::vector<std::int64_t>& heroes) {
  std::string names;
  for (const std::int64_t hero : heroes) names += (names.empty() ? "" : ", ") + TeamInfo::GetHeroNickName(hero);
  return names;
}

Colour TeamColour(std::int64_t hero) {
  Colour colour(0, 0, 0, 0);
  Colour::Parse(TeamInfo::GetColorCode(TeamInfo::GetTeamTypeOfHero(hero)), colour);
  return colour * Colour(.75f, .75f, .75f);
}
}  // namespace DeckParts
