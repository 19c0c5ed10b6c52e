#include "events/area/charge/event_area_charge_result_views.h"

#include <fmt/format.h>
#include <algorithm>
#include <cmath>

#include "assets/audio_manager.h"
#include "battle/screens/results/battle_rank_up_ui.h"
#include "battle/screens/results/result_steps.h"
#include "events/area/attractions/event_attraction_view.h"
#include "events/area/reward_item_info.h"
#include "net/client_api.h"
#include "net/models.h"
#include "ui/simple_item_view.h"

REGISTER(EventArea::EventAreaChargeResultUserView, Component)
REGISTER(EventArea::EventAreaChargeResultRewardItemView, Component)

namespace EventArea {
namespace {
constexpr float kRankSeconds = 3;
}  // namespace

// ---- the player -----------------------------------------------------------------------------------------------------
void EventAreaChargeResultUserView::SetData(Ref<EventAttractionView> attractionView,
                                            const DeckResultInfoEntity& deckResultInfoEntity, int beforeBp,
                                            int beforeMaxBp, bool isFever) {
  _EventAttractionView = attractionView;
  _beforeBp = beforeBp;
  _beforeMaxBp = beforeMaxBp;
  _battleRankUpUI->CloseUserRankUp();
  _feverAnim->GetObject().SetActive(false);
  StopTasks();
  StartTask(Play(deckResultInfoEntity.GetUserRankPoint(), isFever));
}

Task EventAreaChargeResultUserView::Play(DeckResultInfoEntity::ResultParam<int> points, bool isFever) {
  co_await UpdateRank(points);
  co_await FeverAnimation(isFever);
}

Task EventAreaChargeResultUserView::UpdateRank(DeckResultInfoEntity::ResultParam<int> points) {
  const ResultSteps::RankProgress before(points.preValue);
  const int finalRank = ResultSteps::Player().GetRank(points.currentValue);
  const float width = float(before.width);
  const int gain = points.currentValue - points.preValue;
  _rankValueText->text = std::to_string(before.rank);
  _addRankExpText->text = fmt::format("+{}", gain);
  _rankGaugeTransform->fill = before.Fill();
  _nextRankExpText->text = before.NextText();
  if (before.width == 0) co_return;  // the last rank has no end

  for (float elapsed = 0;; elapsed += Clock::delta) {
    const float reached = float(before.reached) + float(gain) * std::min(elapsed / kRankSeconds, 1.f);
    _rankGaugeTransform->fill = std::min(reached / width, 1.f);
    _nextRankExpText->text = fmt::format("次のRANKまで{}", std::max(0l, std::lrint(width - reached)));
    if (reached >= width || elapsed >= kRankSeconds) break;
    co_await NextFrame();
    co_await Until([this] { return !_battleRankUpUI->IsShowRankUp(); });
  }
  if (finalRank > before.rank) co_await RankUp(before.rank, finalRank);
}

Task EventAreaChargeResultUserView::RankUp(int from, int to) {
  _battleRankUpUI->OnUserRankUp(from, to, _beforeBp, _beforeMaxBp);
  const float length = _battleRankUpUI->GetObject().GetBelow<Animator>()->State().length;
  co_await Seconds(length);
  co_await ResultSteps::NextTap();
  _battleRankUpUI->CloseUserRankUp();
  _rankValueText->text = std::to_string(to);
  _nextRankExpText->text = ResultSteps::RankProgress(ResultSteps::Player().rank_point).NextText();
  co_await Tween(0, Utility::ClientAPI::GetRankGuage(), length, Ease::linear,
                 {this, [this](float fill) { _rankGaugeTransform->fill = fill; }});
}

Task EventAreaChargeResultUserView::FeverAnimation(bool isFever) {
  if (!isFever) co_return;
  co_await ResultSteps::NextTap();
  _EventAttractionView->FeverNow = true;
  _feverAnim->GetObject().SetActive(true);
  AudioManager::Play("SE_Event_Park", "GAME_SE_03PRK_0016_Fever");
  co_await Seconds(_feverAnim->State().length);
  co_await ResultSteps::NextTap();
  co_await FeverEnd();
}

Task EventAreaChargeResultUserView::FeverEnd() {
  _EventAttractionView->FeverNow = true;
  _feverAnim->Trigger("FeverTimeEnd");
  co_await Seconds(_feverAnim->State().length);
  _feverAnim->GetObject().SetActive(false);
}

// ---- the rewards ----------------------------------------------------------------------------------------------------
void EventAreaChargeResultRewardItemView::SetData(const std::string& recieve) {
  const auto rewards = RewardItemInfo::Parse(recieve);
  _noListText->SetActive(rewards.empty());
  auto fill = [&rewards](const std::vector<Ref<SimpleItemView>>& cells, int RewardItemInfo::* amount) {
    std::size_t shown = 0;
    for (const RewardItemInfo& reward : rewards)
      if (reward.*amount > 0 && shown < cells.size())
        cells[shown++]->Initialize(Utility::Const::ItemType(reward.type), reward.id,
                                   fmt::format("×{}", reward.*amount));
    for (; shown < cells.size(); ++shown) cells[shown]->SetActive(false);
  };
  fill(_itemView, &RewardItemInfo::amountMax);
  fill(_BonusItemView, &RewardItemInfo::feverAmount);
}
}  // namespace EventArea
