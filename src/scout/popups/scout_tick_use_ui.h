#pragma once
#include "net/item_manager.h"
#include "scout/popups/scout_page.h"
#include "scout/scout_manager.h"

// The tickets that the player can use for a scout.
class ScoutTickUseUI : public ScoutPage {
 public:
  FIELDS(TicketScrollRect, TicketTemplate, NoTicketText)
  void Initialize(Shared<ScoutData>);

  // Makes the rows anew.
  void initializeItemInfo();

  void OnCloseBtnClicked() { Close(); }

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  void onReceiveScoutCallback(ScoutManager::ScoutOperation, Shared<GachaInfo>, ScoutData::Choice);

  // Those that are held or promoted, and have not expired.
  std::vector<Utility::BaseItemData> getTicketList() const;

  // The first option that is paid with it.
  Shared<GachaInfo> getGachaInfo(const Utility::BaseItemData& ticket) const;

  Ref<ScrollView> TicketScrollRect;
  Ref<Object> TicketTemplate, NoTicketText;
};

// One of them: it can be used, or else leads to the shop.
class ScoutTicketInfoUI : public Component {
 public:
  FIELDS(ItemImage, ItemNameText, HoldNumText, RemainingDayText, RemainingTimeText, DescriptionText, UseBtnGo,
         ShopBtnGo, DateObj)
  void Initialize(Shared<ScoutData>, Shared<GachaInfo>, const Utility::BaseItemData& ticket);
  void OnUseBtnClicked();
  void OnShopBtnClicked();

 private:
  // Every second of its last day.
  void updateRemainTimeText();

  Ref<Image> ItemImage;
  Ref<Text> ItemNameText, HoldNumText, RemainingDayText, RemainingTimeText, DescriptionText;
  Ref<Object> UseBtnGo, ShopBtnGo, DateObj;
  Utility::BaseItemData itemInst;
  Shared<GachaInfo> gachaInfo;
  Shared<ScoutData> scoutData;
};
