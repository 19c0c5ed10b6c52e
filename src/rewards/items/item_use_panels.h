#pragma once
// Pages that a screen keeps below its own popup panel, a PopupUIBase.
#include "app/const.h"
#include "net/records/names.h"
#include "ui/popup_ui_base.h"

// Asks before an item is spent, and leaves the spending to its caller: "Prefabs/Items/ItemUsePanel".
class ItemUsePopup : public Component {
 public:
  MEMBER_ENUM(ItemUseType, COMMON, EVENT, AREA, SCOUT, COIN_GACHA)
  FIELDS(ItemUseInfoGo, ItemNotEnoughGo, TicketUseInfoGo, EventItemUseInfoGo, BoostTicketUseInfoGo, ScoutUseInfoGo,
         ItemUseTitleGo, BoostTitleGo, ScoutTitleGo, CoinGachaTitleGo, ItemNameText, HoldNumText, CostNumText,
         ItemImage, OkBtnGo, GoQuestBtnGo, ScoutBtnGo, ShopBtnGo, CancelBtnGo, ScoutCancelBtnGo, ShopWarningTextGo)

  // With too few items an EVENT offers the way to the quest in place of OK; that runs `ok` too.
  void Initialize(ItemUseType, Utility::Const::ItemType, std::int64_t item, int cost, Callback<void()> ok,
                  Callback<void()> cancel = {});

  // The question of an EVENT.
  void SetEventItemUseDetail(std::string text);

  void OnOkBtnClicked();
  void OnGoQuestBtnClicked();
  void OnCancelBtnClicked();

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  void Lay(ItemUseType, bool isShort);
  void CloseWith(Callback<void()> action);

  Ref<Object> ItemUseInfoGo, ItemNotEnoughGo, TicketUseInfoGo, EventItemUseInfoGo, BoostTicketUseInfoGo, ScoutUseInfoGo;
  Ref<Object> ItemUseTitleGo, BoostTitleGo, ScoutTitleGo, CoinGachaTitleGo;
  Ref<Text> ItemNameText, HoldNumText, CostNumText;
  Ref<Image> ItemImage;
  Ref<Object> OkBtnGo, GoQuestBtnGo, ScoutBtnGo, ShopBtnGo, CancelBtnGo, ScoutCancelBtnGo, ShopWarningTextGo;
  Callback<void()> onOkBtnClicked, onCancelBtnClicked;
};

// Spends one item that gives battle points back.
class UseItemUI : public Component {
 public:
  FIELDS(DetailText, ItemNameText, HoldNumText, ItemImage)
  void Initialize(const DB::Item&);
  void OnUseItem();
  void OnCloseBtnClicked();

 private:
  Ref<Text> DetailText, ItemNameText, HoldNumText;
  Ref<Image> ItemImage;
  std::int64_t itemID = 0;
};

// The popup panel around a UseItemUI: "Prefabs/Items/ItemListPopupUI".
class ItemListPopupUI : public PopupUIBase {
 public:
  FIELDS(ItemUseGo)
  void OpenItemUseGo(const DB::Item&);

 private:
  Ref<Object> ItemUseGo;
};
