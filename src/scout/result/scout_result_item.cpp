#include "scout/result/scout_result_item.h"

#include "app/texts.h"
#include "assets/asset_bundle_manager.h"
#include "cards/details/card_details_popup.h"
#include "cards/widgets/common_card_ll.h"
#include "cards/widgets/common_card_s.h"
#include "net/records/cards.h"
#include "rewards/reward_view.h"
#include "scout/draw/scout_act_scene.h"
#include "ui/pop_up_manager.h"

REGISTER(ScoutResultItem, Component)

namespace {
constexpr int START_BACK_EFFECT = 5;  // frames
constexpr int kColumns = 5;

void ShowIfThere(Ref<Object> part, bool shown) {
  if (part) part->SetActive(shown);
}

// The limit breaks that the card has now, the last with a flourish; or the sign that it has turned into feathers.
void ShowGrowth(CommonCardBase& widget, const Scout::Prize& prize) {
  if (prize.velkwin_count != 0) {
    widget.SetConversionIcon(true);
    return;
  }
  for (int i = 0; i < prize.limit_over_count; ++i) widget.PlayLimitBreakAnimation(i, i == prize.limit_over_count - 1);
}
}  // namespace

void ScoutResultItem::Show(int index) {
  const Scout::ScoutResultInfo& draw = GetObject().GetAbove<ScoutActScene>()->ScoutResultInfo;
  const Scout::Prize& prize = draw.Result.at(index);
  const Utility::BaseItemData& thing = draw.ResultItem.at(index);
  DB::Card* master = Scout::CardOf(prize);

  if (itemAmount) {
    itemAmount->GetObject().SetActive(draw.ScoutData->IsCoin() && !master && thing.Num > 1);
    itemAmount->text = RewardView::Times(thing.Num);
  }
  if (draw.Result.size() > 1) Place(index);
  ShowIfThere(cardGo, master != nullptr);
  ShowIfThere(itemGo, master == nullptr);
  GetObject().SetActive(true);

  StartTask(PlayEffect(master ? cardEffectList : itemEffectList, prize, master != nullptr));
  ShowIfThere(limit, Scout::BrokeLimit(prize));
  ShowIfThere(newMark, master && Scout::IsNew(prize));
  for (Ref<Animator> animator : limitAnimeList) {
    animator->GetObject().SetActive(true);
    animator->Play(Scout::BrokeLimit(prize) ? "In" : "Off", 0, 0);
  }

  if (master && card) ShowSmallCard(master, prize);
  if (master && cardLL) ShowLargeCard(master, prize);
  if (!master && item && !thing.BundleID.empty()) AssetBundleManager::GetItemSTexture(thing.BundleID, item);
}

void ScoutResultItem::Place(int index) {
  const Vec3 place{basePos.x + margin.x * float(index % kColumns), basePos.y - margin.y * float(index / kColumns), 0};
  GetObject().SetLocalPosition(Get<Rect>() ? place : Vec3{-1, 0, 0});
}

Task ScoutResultItem::PlayEffect(std::vector<Ref<Animator>> effects, Scout::Prize prize, bool isCard) {
  const std::size_t index = Scout::GetRare(prize) - 1;
  if (index >= effects.size()) co_return;
  for (Ref<Animator> effect : effects) effect->GetObject().SetActive(false);
  co_await Frames(START_BACK_EFFECT);

  Ref<Animator> effect = effects[index];
  effect->GetObject().SetActive(true);
  if (isCard ? Scout::BrokeLimit(prize) : prize.limit_over_count > 0)
    effect->Play("LimitBreakIn", 0, 0);
  else if (isCard && Contains(effect->controller->name, "Mask"))
    effect->Play("Loop", 0, 0);
  else
    effect->Play("In", 0, 0);
}

void ScoutResultItem::ShowSmallCard(DB::Card* master, const Scout::Prize& prize) {
  card->Set(master, nullptr, nullptr, CommonCardBase::SceneFilter::ScoutResult);
  card->SetBlackOut(false);
  card->SetCardButtonActionClickOnly();
  ShowGrowth(*card, prize);
}

void ScoutResultItem::ShowLargeCard(DB::Card* master, const Scout::Prize& prize) {
  cardLL->Set(master);
  cardLL->SetLabelIcon(false);
  const auto openDetails = [id = master->id] {
    PopUpManager::OpenPopUp<CardDetailsPopup>(PopUpManager::PopUpType::CardDetail)->Initialize(id);
  };
  cardLL->Get<Button>()->clicked.Set({this, openDetails});
  ShowGrowth(*cardLL, prize);
  if (Scout::IsNew(prize)) cardLL->SetLabelIcon(master->id);
}
