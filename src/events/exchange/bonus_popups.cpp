#include "events/exchange/bonus_popups.h"
#include "assets/asset_bundle_manager.h"
#include "assets/audio_manager.h"
#include "events/area/event_area_rules.h"
#include "events/event_utility.h"
#include "events/exchange/exchange_stock.h"
#include "net/records/events.h"
#include "net/table_manager.h"
#include "park/area/area_look.h"
#include "park/stage/spine_manager.h"
#include "rewards/reward_view.h"
#include "ui/change_text.h"
#include "ui/simple_item_view.h"

REGISTER(EventAreaBonusReceivePopup::RewardItem, void)
REGISTER(EventAreaBonusReceivePopup, Component)
REGISTER(EventAreaReceivesResultSinglePopup, Component, OnStoryButton)

using Utility::Const::ItemType;

void EventAreaBonusReceivePopup::Show(const DB::EventExchangeBonus& bonus) {
  ShowGifts(bonus);
  const auto* visitor = TableManager<DB::EventExchangeCharacter>::Get(bonus.event_exchange_character_id);
  ShowVisitor(visitor ? visitor->spine_id : "");
  AudioManager::Play("SE_Common", "SE_AreaItemGet");
}

void EventAreaBonusReceivePopup::ShowGifts(const DB::EventExchangeBonus& bonus) {
  const auto gifts = Json::ReadList<RewardItem>(bonus.reward);
  bool fits = true;
  for (std::size_t i = 0; i < _items.size(); ++i) {
    _items[i]->SetActive(i < gifts.size());
    if (i >= gifts.size()) continue;
    const int held = EventArea::HeldAmount(gifts[i].item_id);
    const int taken = std::min(gifts[i].amount, EventArea::Exchange::RoomFor(int(ItemType::ITEM), gifts[i].item_id));
    fits = fits && taken == gifts[i].amount;
    _items[i]->Initialize(gifts[i].item_id, RewardView::Times(gifts[i].amount), ChangeText(held, held + taken));
  }
  words->text = fits ? "来てくれてありがとう！　これ、どうぞ！" : "持ちきれない分は、プレゼントボックスに入れるね！";
}

void EventAreaBonusReceivePopup::ShowVisitor(const std::string& spineId) {
  if (_loadSpineData && spineId == _spineId) {
    StartTask(SetShadow());
    return;
  }
  _spineId = spineId;
  DestroyNow(_loadSpineData);
  if (spineId.empty()) return;
  AreaLook::LoadGuest(spineId, _sdParent,
                      {this, [this, spineId](Ref<Object> figure) { EndLoadSpineData(figure, spineId); }});
}

void EventAreaBonusReceivePopup::EndLoadSpineData(Ref<Object> figure, const std::string& spineId) {
  if (spineId != _spineId || _loadSpineData) return DestroyNow(figure);  // a later opening has overtaken it
  figure->SetLocalPosition({});
  figure->SetLocalRotation({0, 180, 0});
  figure->SetLocalScale({100, 100, 100});
  figure->layer = Layer::Popup;
  _loadSpineData = figure;
  StartTask(SetShadow());
}

Task EventAreaBonusReceivePopup::SetShadow() {
  co_await NextFrame();
  if (!_loadSpineData) co_return;
  Common::SpineManager::HideSpineShadowColor(_loadSpineData);
  if (!_spneAnimator) _spneAnimator = _loadSpineData->GetBelow<Animator>();
  if (_spneAnimator) _spneAnimator->Play("joy", 0, 0);
}

void EventAreaBonusReceivePopup::OnUpdate() {
  if (_spneAnimator && _spneAnimator->State().time >= 1) _spneAnimator->Play("joy", 0, 0);
}

void EventAreaReceivesResultSinglePopup::Show(std::int64_t eventId, int itemType, std::int64_t itemId, int itemNum,
                                              int amount) {
  constexpr float kBesideStoryButton = 132;
  _eventId = eventId;
  const bool isStory = ItemType(itemType) == ItemType::STORY;
  const auto thing =
      Utility::ItemManager::GetItem(ItemType(itemType), itemId, amount).value_or(Utility::BaseItemData());
  titleText->text = isStory ? "ストーリー開放" : "イベント報酬";
  _storyText->text = isStory ? thing.Name : RewardView::NameAndNum(thing);
  presentNote->SetActive(!isStory);
  storyButton->SetActive(isStory);
  closeButton->pos.x = isStory ? kBesideStoryButton : 0;
  AssetBundleManager::GetItemTextureForID(ItemType(itemType), itemId, Utility::Const::Size::S, _itemImage);
  _itemNumText->text = std::to_string(itemNum);
  GetObject().SetActive(true);
}

void EventAreaReceivesResultSinglePopup::OnStoryButton() { EventUtility::ChangeEventStoryScene(_eventId); }
