#pragma once
#include "scout/popups/scout_page.h"

// The question before a draw: its price, and what is left after it. As it stands, for coins.
class CoinGachaPopupUI : public ScoutPage {
 public:
  FIELDS(DetailText, ItemNameText, HoldNumText, CostNumText, ItemImage)
  virtual void Initialize(Shared<ScoutData>, Shared<GachaInfo>);
  void OnCancelBtnClicked() override;
  virtual void OnScoutBtnClicked();

  // Of what it is paid with.
  virtual std::string getItemName(const GachaInfo&) const;
  virtual std::string getItemImagePath() const;

 private:
  Ref<Text> DetailText, ItemNameText, HoldNumText, CostNumText;
  Ref<Image> ItemImage;
};

// For diamonds, with a word on the bonus.
class ScoutCheckPopupUI : public CoinGachaPopupUI {
 public:
  FIELDS(WarningText)
  void Initialize(Shared<ScoutData>, Shared<GachaInfo>) override;

 private:
  Ref<Text> WarningText;
};

// The same when they do not suffice: it leads to the shop instead.
class ScoutCheckErrorPopupUI : public CoinGachaPopupUI {
 public:
  FIELDS(WarningText)
  void Initialize(Shared<ScoutData>, Shared<GachaInfo>) override;
  virtual void OnShopBtnClicked();

 private:
  Ref<Text> WarningText;
};

// For a ticket that was picked from their list.
class ScoutCheckTicketUseUI : public ScoutCheckPopupUI {
 public:
  FIELDS()

  std::string getItemImagePath() const override { return "Images/Items/S/ItemS00002"; }
};
