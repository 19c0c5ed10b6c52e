#include "events/area/charge/event_area_charge_result_cards.h"

#include <fmt/format.h>
#include <algorithm>
#include <cmath>

#include "assets/audio_manager.h"
#include "battle/screens/results/battle_rank_up_ui.h"
#include "battle/screens/results/result_steps.h"
#include "cards/card_data_manager.h"
#include "cards/card_status.h"
#include "cards/widgets/common_card_size_m.h"
#include "events/area/attractions/event_attraction_view.h"
#include "events/area/event_area_rules.h"
#include "net/records/cards.h"
#include "net/records/player.h"
#include "net/table_manager.h"

REGISTER(EventArea::EventAreaChargeResultCardStatusTrustIconView, Component)
REGISTER(EventArea::EventAreaChargeResultCardStatusView, Component)
REGISTER(EventArea::EventAreaChargeResultCardStatusController, Component)

namespace EventArea {
namespace {
constexpr float kExpSeconds = 5, kTrustSeconds = 3;

// A level, with the experience at which it begins and ends.
struct LevelSpan {
  int level = 1;
  float floor = 0, ceiling = 0;
};

// Beyond the table it is the last one.
LevelSpan LevelAt(float exp) {
  LevelSpan span;
  for (const auto& row : TableManager<DB::CardLevel>::GetData()) {
    span = {row.lv, span.ceiling, float(row.exp)};
    if (span.ceiling > exp) break;
  }
  return span;
}
}  // namespace

void EventAreaChargeResultCardStatusTrustIconView::SetFillAmount(float value) {
  _onImage->fill = value;
  GetObject().SetActive(true);
}

void EventAreaChargeResultCardStatusTrustIconView::Hide() { GetObject().SetActive(false); }

// ---- one card -------------------------------------------------------------------------------------------------------
void EventAreaChargeResultCardStatusView::InitializeCard(DB::UserCard* userCard, DB::Card* card,
                                                         Ref<BattleRankUpUI> rankUpUI) {
  StopTasks();
  _card = card ? userCard : nullptr;
  _master = card;
  _battleRankUpUI = rankUpUI;
  if (_card) _maxCardLv = CardUtility::GetCurrentMaxLevel(*card, *userCard);
  for (const Ref<Object> part : {_expGaugeTransform->GetObject().Parent(), _nextTrustValueText->GetObject().Parent(),
                                 Ref<Object>(_lvUpAnimator->GetObject()), Ref<Object>(_trustUpAnimator->GetObject())})
    part->SetActive(_card != nullptr);
  _commonCardSizeM->Initialize(userCard, card);
}

void EventAreaChargeResultCardStatusView::SetData(DeckResultInfoEntity& deckResultInfoEntity) {
  if (!_card) return;
  deckResultInfoEntity.SetUserCardData(_card->card_id);
  StartTask(UpdateExp(deckResultInfoEntity.GetExpParam()));
  StartTask(UpdateTrust(deckResultInfoEntity.GetTrustParam()));
}

Task EventAreaChargeResultCardStatusView::UpdateExp(Gain exp) {
  _getExpValueText->text = fmt::format("+{}", exp.currentValue - exp.preValue);
  _lvupObject->SetActive(false);
  int shownLevel = ShowExp(float(exp.preValue));
  for (float elapsed = 0; elapsed < kExpSeconds;) {
    co_await NextFrame();
    elapsed += Clock::delta;
    const int level =
        ShowExp(std::lerp(float(exp.preValue), float(exp.currentValue), std::min(elapsed / kExpSeconds, 1.f)));
    if (level <= std::exchange(shownLevel, level)) continue;
    _lvupObject->SetActive(true);
    _lvUpAnimator->Play("In", 0, 0);
    AudioManager::Play("SE_Common", "SE_Battle_Res_RankUp");
  }
}

int EventAreaChargeResultCardStatusView::ShowExp(float exp) {
  const LevelSpan span = LevelAt(exp);
  const int level = std::min(span.level, _maxCardLv);
  const bool isMax = level == _maxCardLv;
  _lvText->text = fmt::format("Lv.{}", level);
  _lvMaxObject->SetActive(isMax);
  if (isMax) _getExpValueText->text = "";
  _nextExpValueText->text = isMax ? "" : fmt::format("あと{}", std::max(0l, std::lrint(span.ceiling - exp)));
  _expGaugeTransform->fill = isMax ? 1 : std::min((exp - span.floor) / std::max(span.ceiling - span.floor, 1.f), 1.f);
  return level;
}

Task EventAreaChargeResultCardStatusView::UpdateTrust(Gain trust) {
  const bool isBloom = UserCardUtility::IsUserCardBloom(_card->id, _master->id);
  const float before = float(trust.preValue), heart = float(_master->max_trust);
  _trustRankText->text = fmt::format("+{}", trust.currentValue - trust.preValue);
  ShowTrust(before, isBloom);

  bool hasFilledAHeart = false;
  for (float elapsed = 0; elapsed < kTrustSeconds;) {
    co_await NextFrame();
    co_await Until([this] { return !_battleRankUpUI->IsShowRankUp(); });
    elapsed += Clock::delta;
    const float shown = std::lerp(before, float(trust.currentValue), std::min(elapsed / kTrustSeconds, 1.f));
    ShowTrust(shown, isBloom);

    const bool fills = (before < heart && shown >= heart) || (before < 2 * heart && shown >= 2 * heart);
    if (!fills || std::exchange(hasFilledAHeart, true)) continue;
    _trustUpAnimator->Play("In", 0, 0);
    const int rankBefore = ResultSteps::TrustRankOf(trust.preValue), rankAfter = ResultSteps::TrustRankOf(int(shown));
    if (rankBefore < rankAfter) _battleRankUpUI->EntryReservationTrustRankUp(rankBefore, rankAfter, _master->unit_id);
  }
}

void EventAreaChargeResultCardStatusView::ShowTrust(float trust, bool isBloom) {
  const int heart = std::max(_master->max_trust, 1);
  const float hearts = trust / float(heart);
  _nextTrustValueText->text = fmt::format("{}/{}", int(trust), isBloom ? 2 * heart : heart);
  _trustIconViews[0]->SetFillAmount(std::clamp(hearts, 0.f, 1.f));
  if (isBloom)
    _trustIconViews[1]->SetFillAmount(std::clamp(hearts - 1, 0.f, 1.f));
  else
    _trustIconViews[1]->Hide();
  _teusMaxObject->SetActive(hearts >= 2);
  if (hearts >= 2) _trustRankText->text = "";
}

// ---- all five -------------------------------------------------------------------------------------------------------
void EventAreaChargeResultCardStatusController::SetData(Ref<EventAttractionView> attractionView,
                                                        DeckResultInfoEntity deckResultInfoEntity) {
  _battleRankUpUI->ClearReservationTrustRankUp();
  _battleRankUpUI->CloseTrustRankUp();

  const auto& cards = CardDataManager::instance();
  std::vector<DB::UserCard*> deck(_cardStatusViews.size());
  for (const auto* row : DeckRows(attractionView->GetUserEventAtraction()->deck_no))
    deck.at(std::size_t(row->slot - 1)) = cards.GetUserCard(row->user_card_id);
  for (std::size_t slot = 0; slot < deck.size(); ++slot) {
    DB::UserCard* own = deck[slot];
    _cardStatusViews[slot]->InitializeCard(own, own ? cards.GetCard(own->card_id) : nullptr, _battleRankUpUI);
    _cardStatusViews[slot]->SetData(deckResultInfoEntity);
  }
}

void EventAreaChargeResultCardStatusController::OnUpdate() {
  if (!_battleRankUpUI->IsShowRankUp())
    _battleRankUpUI->UpdateReservationTrustRankUp();
  else if (Pointer::Pressed())
    _battleRankUpUI->CloseTrustRankUp();
}
}  // namespace EventArea
