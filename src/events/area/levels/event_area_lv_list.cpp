#include "events/area/levels/event_area_lv_list.h"

#include <fmt/format.h>
#include <algorithm>

#include "app/task_manager.h"
#include "assets/asset_bundle_manager.h"
#include "assets/audio_manager.h"
#include "events/area/attractions/event_attraction_view.h"
#include "events/area/event_area_rules.h"
#include "events/area/levels/event_area_lv_popups.h"
#include "events/area/reward_item_info.h"
#include "net/api_manager.h"
#include "net/records/player.h"
#include "net/table_manager.h"
#include "ui/pop_up_manager.h"

REGISTER(EventArea::EventAreaLvListNodeOpenCondition, Component)
REGISTER(EventArea::EventAreaLvListNode, Component, OnSelectButton)
REGISTER(EventArea::EventAreaLvListScrollView, Component)

namespace EventArea {
// ---- the price ------------------------------------------------------------------------------------------------------
void EventAreaLvListNodeOpenCondition::Initialize(const std::string& levelOpenItemJson) {
  using namespace Utility::Const;
  _levelOpenItemInfos = Json::ReadList<LevelOpenItemRecord>(levelOpenItemJson);
  for (std::size_t i = 0; i < _itemRawImages.size(); ++i) {
    _itemRawImages[i]->GetObject().Parent()->SetActive(i < _levelOpenItemInfos.size());
    if (i >= _levelOpenItemInfos.size()) continue;
    const LevelOpenItemRecord& cost = _levelOpenItemInfos[i];
    AssetBundleManager::GetItemTextureForID(ItemType(cost.type), cost.item_id, Size::S, _itemRawImages[i]);
    _itemNumTexts[i]->text = fmt::format("×{}", cost.amount);
  }
  SetActive(true);
}

void EventAreaLvListNodeOpenCondition::SetActive(bool isActive) { GetObject().SetActive(isActive); }

// ---- one level ------------------------------------------------------------------------------------------------------
void EventAreaLvListNode::Initialize(Ref<EventAttractionView> view, Ref<EventAreaLvListScrollView> list,
                                     const DB::EventAttractionLevel& levelRow, std::string levelOpenItem) {
  _eventAttractionView = view;
  _list = list;
  _lv = levelRow.level;
  _levelOpenItem = std::move(levelOpenItem);
  GetObject().name = fmt::format("Level{}", _lv);
  _lvText->text = fmt::format("Lv.{}", _lv);
  _chargePointText->text = std::to_string(levelRow.charge_success_point);
  SetRewardItemInfo(RewardsOfLevel(levelRow.event_attraction_id, _lv));
  SetSelect(false);
  SetActive(true);
}

void EventAreaLvListNode::SetRewardItemInfo(const std::vector<const DB::EventAttractionLevelRewardItem*>& rewardItems) {
  const auto rewards = RewardItemInfo::Group(rewardItems);
  for (std::size_t i = 0; i < _itemRawImages.size(); ++i) {
    _itemRawImages[i]->GetObject().Parent()->SetActive(i < rewards.size());
    if (i >= rewards.size()) continue;
    rewards[i].ShowIcon(_itemRawImages[i]);
    _itemDropNumTexts[i]->text = fmt::format("×{}～{}", rewards[i].amountMin, rewards[i].amountMax);
  }
}

void EventAreaLvListNode::SetSetting(bool isSetting) { _settingFrameObject->SetActive(isSetting); }

void EventAreaLvListNode::SetSelect(bool isSelect) {
  _baseImage->picture = _baseSprites[isSelect];
  _labelImage->picture = _labelSprites[isSelect];
  _lvText->colour = _baseColor[isSelect];
  _seletFrameObject->SetActive(isSelect);
}

void EventAreaLvListNode::SetData(int maxLv) {
  _isOpen = _lv <= maxLv;
  _isCanOpen = _lv == maxLv + 1;
  _baseMaskImage->GetObject().SetActive(!_isOpen);
  _LockIconObject->SetActive(!_isOpen && !_isCanOpen);
  Get<Button>()->interactable = _isOpen || _isCanOpen;
  if (_isCanOpen)
    _openCondition->Initialize(_levelOpenItem);
  else
    _openCondition->SetActive(false);
}

void EventAreaLvListNode::SetActive(bool isActive) { GetObject().SetActive(isActive); }

void EventAreaLvListNode::OnSelectButton() {
  if (_isOpen) return _list->OnSelectCallback(this);
  if (!_isCanOpen || APIManager::IsRequesting()) return;
  PopUpManager::OpenPopUp<EventAreaLvOpenConfirmationPopup>(PopUpManager::PopUpType::EventAreaLvOpenConfirmation)
      ->Show(_lv, _eventAttractionView, _openCondition->GetLevelOpenItemInfos(),
             {this, &EventAreaLvListNode::UpdatelvOpen});
}

void EventAreaLvListNode::UpdatelvOpen() {
  if (!LeaveIfEnded(_eventAttractionView->GetEventId())) TaskManager::StartCoroutine(SendApiLevelUp());
}

Task EventAreaLvListNode::SendApiLevelUp() {
  const DB::EventAttraction* attraction = _eventAttractionView->GetEventAtraction();
  co_await APIManager::Get("event_attraction/level_up", {_list, &EventAreaLvListScrollView::OnLevelOpened}, {},
                           {{"event_id", attraction->event_id}, {"attraction_id", attraction->id}});
}

// ---- the list -------------------------------------------------------------------------------------------------------
void EventAreaLvListScrollView::Initialize(Ref<EventAttractionView> attractionView,
                                           Callback<void()> updateSetLvCallback) {
  _eventAttractionView = attractionView;
  _updateSetLvCallback = updateSetLvCallback;
  OnSelectCallback({});
  const std::int64_t attraction = attractionView->GetEventAtraction()->id;
  if (std::exchange(_eventAttractionId, attraction) != attraction) FillNodes();
  ShowProgress();
}

void EventAreaLvListScrollView::FillNodes() {
  auto levels = TableManager<DB::EventAttractionLevel>::GetList();
  std::erase_if(levels, [this](auto* row) { return row->event_attraction_id != _eventAttractionId; });
  std::ranges::sort(levels, {}, &DB::EventAttractionLevel::level);

  while (_nodes.size() < levels.size()) _nodes.push_back(Copy(_nodebase, _content)->Get<EventAreaLvListNode>());
  for (std::size_t k = 0; k < _nodes.size(); ++k) {
    if (k < levels.size())
      _nodes[k]->Initialize(_eventAttractionView, this, *levels[k], k > 0 ? levels[k - 1]->level_open_item : "");
    else
      _nodes[k]->SetActive(false);
  }
}

void EventAreaLvListScrollView::ShowProgress() {
  const DB::UserEventAttraction& own = *_eventAttractionView->GetUserEventAtraction();
  for (const auto& node : _nodes) {
    node->SetData(own.max_level);
    node->SetSetting(node->GetLv() == own.level);
  }
}

void EventAreaLvListScrollView::ResetScroll() { scrollRect->SetPosition({0, 1}); }

void EventAreaLvListScrollView::OnSelectCallback(Ref<EventAreaLvListNode> node) {
  if (_selectNode) _selectNode->SetSelect(false);
  _selectNode = node;
  if (node) node->SetSelect(true);
  _buttonOnObject->SetActive(bool(node));
  _buttonOffObject->SetActive(!node);
  _changeButton->interactable = bool(node);
}

void EventAreaLvListScrollView::OnLevelOpened() {
  _eventAttractionView->UpdateUserData();
  ShowProgress();
  _updateSetLvCallback();
  levelOpened();
  AudioManager::Play("SE_Common", "SE_AttractionLvUP");
}

void EventAreaLvListScrollView::OnChangeButton() {
  if (!_selectNode || APIManager::IsRequesting() || LeaveIfEnded(_eventAttractionView->GetEventId())) return;
  if (_selectNode->GetLv() == _eventAttractionView->GetUserEventAtraction()->level) return PopUpManager::ClosePopUp(0);
  TaskManager::StartCoroutine(SendApiSetLevel());
}

Task EventAreaLvListScrollView::SendApiSetLevel() {
  const DB::EventAttraction* attraction = _eventAttractionView->GetEventAtraction();
  Answer<> set;
  co_await APIManager::Get(
      "event_attraction/set_level", set, {},
      {{"event_id", attraction->event_id}, {"attraction_id", attraction->id}, {"level", _selectNode->GetLv()}});
  if (!set.Given()) co_return;
  _eventAttractionView->UpdateUserData();
  ShowProgress();
  _updateSetLvCallback();
  PopUpManager::ClosePopUp(0);
}
}  // namespace EventArea
