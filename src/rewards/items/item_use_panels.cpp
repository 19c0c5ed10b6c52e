#include "rewards/items/item_use_panels.h"

#include <fmt/format.h>

#include "app/task_manager.h"
#include "app/unity_android.h"
#include "assets/asset_bundle_manager.h"
#include "net/api_manager.h"
#include "net/item_manager.h"
#include "net/records/items.h"
#include "ui/change_text.h"

REGISTER(ItemUsePopup, Component, OnOkBtnClicked, OnGoQuestBtnClicked, OnCancelBtnClicked)
REGISTER(UseItemUI, Component, OnUseItem, OnCloseBtnClicked)
REGISTER(ItemListPopupUI, PopupUIBase)

using Utility::Const::ItemType;

void ItemUsePopup::Initialize(ItemUseType mode, ItemType type, std::int64_t item, int cost, Callback<void()> ok,
                              Callback<void()> cancel) {
  onOkBtnClicked = ok;
  onCancelBtnClicked = cancel;
  const int owned = Utility::ItemManager::GetNum(type, item);
  const bool isShort = owned < cost;
  Lay(mode, isShort);

  const auto thing = Utility::ItemManager::GetItem(type, item).value_or(Utility::BaseItemData());
  ItemNameText->text = thing.Name;
  CostNumText->text = std::to_string(cost);
  HoldNumText->text = isShort ? fmt::format("<color=#ff0000>{}</color>", owned) : ChangeText(owned, owned - cost);
  AssetBundleManager::GetItemSTexture(thing.BundleID, ItemImage);
  GetObject().SetActive(true);
  GetObject().GetAbove<PopupUIBase>()->Show();
}

void ItemUsePopup::Lay(ItemUseType mode, bool isShort) {
  using enum ItemUseType;
  const bool isDraw = mode == SCOUT || mode == COIN_GACHA;
  ItemUseTitleGo->SetActive(mode == COMMON || mode == EVENT);
  BoostTitleGo->SetActive(mode == AREA);
  ScoutTitleGo->SetActive(mode == SCOUT);
  CoinGachaTitleGo->SetActive(mode == COIN_GACHA);

  ItemUseInfoGo->SetActive(mode == COMMON);
  EventItemUseInfoGo->SetActive(mode == EVENT);
  TicketUseInfoGo->SetActive(mode == AREA);
  BoostTicketUseInfoGo->SetActive(mode == AREA);
  ScoutUseInfoGo->SetActive(isDraw);
  ItemNotEnoughGo->SetActive(isShort);
  ShopWarningTextGo->SetActive(isDraw && isShort);

  OkBtnGo->SetActive(mode == COMMON || mode == AREA || !isShort);
  GoQuestBtnGo->SetActive(mode == AREA || (mode == EVENT && isShort));
  ShopBtnGo->SetActive(isDraw && isShort);
  ScoutBtnGo->SetActive(false);
  CancelBtnGo->SetActive(!isDraw);
  ScoutCancelBtnGo->SetActive(isDraw);
}

void ItemUsePopup::SetEventItemUseDetail(std::string text) {
  EventItemUseInfoGo->GetBelow<Text>(WithHidden)->text = std::move(text);
}

void ItemUsePopup::OnEnable() { UnityAndroid::StackEscapeCallback({this, &ItemUsePopup::OnCancelBtnClicked}); }

void ItemUsePopup::OnDisable() { UnityAndroid::ReleaseEscapeCallback({this, &ItemUsePopup::OnCancelBtnClicked}); }

void ItemUsePopup::OnOkBtnClicked() { CloseWith(onOkBtnClicked); }

void ItemUsePopup::OnGoQuestBtnClicked() { CloseWith(onOkBtnClicked); }

void ItemUsePopup::OnCancelBtnClicked() { CloseWith(onCancelBtnClicked); }

void ItemUsePopup::CloseWith(Callback<void()> action) {
  UnityAndroid::ReleaseEscapeCallback({this, &ItemUsePopup::OnCancelBtnClicked});
  action();
  TaskManager::StartCoroutine(PopupUIBase::HideContent(GetObject().GetAbove<PopupUIBase>(), GetObject()));
}

void UseItemUI::Initialize(const DB::Item& item) {
  itemID = item.id;
  const int owned = Utility::ItemManager::GetNum(ItemType::ITEM, item.id);
  DetailText->text = fmt::format("{}を1個消費してBPを99回復しますか", item.name);
  ItemNameText->text = item.name;
  HoldNumText->text = fmt::format("{} → {}", owned, owned - 1);
  AssetBundleManager::GetItemSTexture(item.image_id, ItemImage);
}

void UseItemUI::OnUseItem() {
  TaskManager::StartCoroutine(APIManager::Get("item/use", {}, {}, {{"item_id", itemID}, {"amount", 1}}));
  OnCloseBtnClicked();
}

void UseItemUI::OnCloseBtnClicked() {
  GetObject().SetActive(false);
  GetObject().GetAbove<PopupUIBase>()->OnCloseBtnClicked();
}

void ItemListPopupUI::OpenItemUseGo(const DB::Item& item) {
  Show();
  ItemUseGo->SetActive(true);
  ItemUseGo->Get<UseItemUI>()->Initialize(item);
}
