#include "battle/stage/list/battle_stage_select_ui_base.h"
#include <fmt/format.h>
#include <cmath>
#include "app/common_utility.h"
#include "assets/asset_bundle_manager.h"
#include "battle/stage/info/stage_select_popup_panel.h"
#include "battle/stage/list/stage_row.h"
#include "battle/stage/list/stage_select_panel.h"
#include "battle/stage/prepare_battle_scene.h"
#include "battle/stage/stage_data_manager.h"
#include "battle/stage/stage_look.h"
#include "net/error_popup_panel.h"
#include "net/models.h"

REGISTER(BattleStageSelectUIBase, Component)

namespace {
constexpr float MoveSeconds = .3f;
constexpr float IntoCell = .00001f;  // a cell rests this far behind its beginning, so that rounding never leaves it
constexpr float SmallestDrag = .001f;
}  // namespace

void BattleStageSelectUIBase::OnCreate() {
  StageScrollRect->changed.Add({this, [this](Vec2) { OnStageScrollRectValueChanged(); }});
  ArrowsGo->Get<Button>("LeftBtn")->clicked.Add({this, &BattleStageSelectUIBase::OnLeftArrowBtnClicked});
  ArrowsGo->Get<Button>("RightBtn")->clicked.Add({this, &BattleStageSelectUIBase::OnRightArrowBtnClicked});
}

void BattleStageSelectUIBase::Initialize(std::int64_t defaultQuestID, std::int64_t event) {
  eventID = event;
  const std::string background = event > 0 ? std::to_string(StageLook::OriginOf(event)) : BackgroundID();
  AssetBundleManager::GetTexture(
      fmt::format("Assets/AssetBundle/Images/Battle/SelectBg/BattleSelectBg{}.png", background), BattleSelectBg);

  Clear();
  const int first = doInitialize(defaultQuestID);
  Row()->SetCells(stageGoList);
  ArrowsGo->SetActive(Count() > 1);
  StageScrollRect->horizontal = Count() > 1;
  StageScrollRect->movement = Row()->IsEndless() ? ScrollView::Movement::free : ScrollView::Movement::clamped;
  StageScrollRect->SetEnabled(true);
  currentScrollPosition = getDeckScrollPosition(0);
  if (Count() > 1) currentScrollPosition += float(first) / float(Count() - 1);
  SetPosition(currentScrollPosition);
  OnRested();
}

void BattleStageSelectUIBase::Clear() {
  moveScrollRectCoroutine.Stop();
  isScrollByArrow = false;
  currentStageIndex = -1;
  Row()->SetCells({});
  for (const auto& cell : std::exchange(stageGoList, {})) DestroyNow(cell);
}

Ref<Object> BattleStageSelectUIBase::createStageGo(Ref<Object> pattern) {
  return stageGoList.emplace_back(Copy(pattern, Row()->GetObject(), Keep::Nothing));
}

// ---- scrolling ------------------------------------------------------------------------------------------------------
Ref<StageRow> BattleStageSelectUIBase::Row() const { return StageScrollRect->content->Get<StageRow>(); }

float BattleStageSelectUIBase::Position() const { return StageScrollRect->Position().x; }

void BattleStageSelectUIBase::SetPosition(float position) {
  StageScrollRect->SetPosition({position, 1});
  OnStageScrollRectValueChanged();
}

int BattleStageSelectUIBase::getStageIndexByScrollRect(float position) const {
  if (Count() < 2) return Count() - 1;
  return CommonUtility::Mod(int(std::floor(position * float(Count() - 1))), Count());
}

float BattleStageSelectUIBase::getDeckScrollPosition(int index) const {
  if (Count() < 2) return 0;
  const int last = Count() - 1;
  int steps = index - getStageIndexByScrollRect(Position());
  if (Row()->IsEndless() && std::abs(steps) == last) steps = steps > 0 ? -1 : 1;
  return (std::floor(Position() * float(last)) + float(steps)) / float(last) + IntoCell;
}

void BattleStageSelectUIBase::OnStageScrollRectValueChanged() {
  if (!moveScrollRectCoroutine.Running()) isScroll = true;
  const int index = getStageIndexByScrollRect(Position());
  if (index < 0 || index == currentStageIndex) return;
  currentStageIndex = index;
  OnStageChanged();
}

void BattleStageSelectUIBase::OnUpdate() {
  if (!isScroll || !Pointer::Released() || stageGoList.empty()) return;
  isScroll = false;
  if (!isScrollByArrow) Snap();
}

// Every drag turns the row by one cell at least.
void BattleStageSelectUIBase::Snap() {
  const float position = Position();
  if (std::abs(position - currentScrollPosition) < SmallestDrag) return;
  int target = currentStageIndex;
  if (getStageIndexByScrollRect(currentScrollPosition) == target)
    target = CommonUtility::Mod(target + (currentScrollPosition >= position ? -1 : 1), Count());
  MoveTo(getDeckScrollPosition(target));
}

void BattleStageSelectUIBase::OnLeftArrowBtnClicked() { TurnByArrow(-1); }

void BattleStageSelectUIBase::OnRightArrowBtnClicked() { TurnByArrow(1); }

void BattleStageSelectUIBase::TurnByArrow(int step) {
  if (isScrollByArrow || Count() < 2) return;
  MoveTo(getDeckScrollPosition(CommonUtility::Mod(currentStageIndex + step, Count())));
  isScrollByArrow = true;
}

void BattleStageSelectUIBase::MoveTo(float destination) {
  moveScrollRectCoroutine.Stop();
  isScroll = false;
  currentScrollPosition = destination;
  moveScrollRectCoroutine = StartTask(moveDeckScrollRect(destination));
}

Task BattleStageSelectUIBase::moveDeckScrollRect(float destination) {
  co_await Tween(Position(), destination, MoveSeconds, Ease::linear, {this, &BattleStageSelectUIBase::SetPosition});
  // Whole turns are dropped, or the numbers would grow too coarse for IntoCell.
  currentScrollPosition = float(currentStageIndex) / float(Count() - 1) + IntoCell;
  SetPosition(currentScrollPosition);
  isScrollByArrow = false;
  OnRested();
}

// ---- going on -------------------------------------------------------------------------------------------------------
void BattleStageSelectUIBase::OnStageInfoBtnClicked(std::int64_t quest) {
  if (const auto* row = StageDataManager::instance().GetQuest(quest))
    GetObject().GetAbove<StageSelectPanel>()->PopupPanel->OpenStageInfoPopup(*row);
}

bool BattleStageSelectUIBase::OnDeckSelectBtnClicked(const DB::Model::Quest& quest) {
  using Verdict = StageDataManager::StageOpenCondition;
  const Verdict verdict = StageDataManager::instance().CanPlay(quest, eventID, true);
  if (verdict == Verdict::TIME_LIMIT_ERROR) {
    GetObject().GetAbove<StageSelectPanel>()->ErrorPopupPanel->Initialize(
        "残り時間が無くなりました\nバトルTOP画面に戻ります\n {エラーコード:0000}", "エラー",
        ErrorPopupPanel::PopupBaseType::TYPE_1,
        {{ErrorPopupPanel::ErrorBtnType::CLOSE_BTN_2, {this, &BattleStageSelectUIBase::onTimeLimitError}}});
  }
  if (verdict != Verdict::SUCCESSFUL && verdict != Verdict::BP_ERROR) return false;

  // Missing battle points are the business of the next screen.
  GetObject().GetAbove<PrepareBattleScene>()->OnToSelectDeckBtnClicked(quest.id, eventID);
  StageScrollRect->SetEnabled(false);
  return true;
}

void BattleStageSelectUIBase::onTimeLimitError() { StartTask(delayDoOnTimeLimitError()); }

Task BattleStageSelectUIBase::delayDoOnTimeLimitError() {
  const Ref<Object> message = GetObject().GetAbove<StageSelectPanel>()->ErrorPopupPanel->GetObject();
  co_await Until([message] { return !message->Active(); });
  GetObject().GetAbove<PrepareBattleScene>()->OnToBattleTop();
}
