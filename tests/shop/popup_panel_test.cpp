// The second set of popups, which no screen opens: by direct calls.
#include "in_shop.h"
#include "net/models.h"
#include "net/own_rows.h"
#include "shop/popup_panel/shop_data_item_ui.h"
#include "shop/popup_panel/shop_popup_panel.h"
#include "support/rows.h"

namespace {
// The visit is the first member, so the shop is open before the constructor looks for its
// ShopPanel. Panel and cell are copies placed on that page.
class PopupPanel : public testing::Test {
 protected:
  PopupPanel() {
    const Ref<Object> page = Find<ShopPanel>()->GetObject().Parent()->Parent();
    panel = Copy(Templates::Get("Prefabs/Shop/Panel/ShopPopupPanel"), page)->Get<ShopPopupPanel>();
    cell = Copy(Templates::Get("Prefabs/Shop/Panel/DataItem"), page)->Get<ShopDataItemUI>();
    // Takes the panel's place among the siblings, so that the panel comes after the cell.
    cell->GetObject().SetIndex(panel->GetObject().Index());
    // The cell is given the ShopPanel and not the popups, so this link is its way to them.
    Find<ShopPanel>()->ShopPopupPanel = panel;
  }

  std::string Text(const std::string& path) { return panel->Child(path)->GetBelow<engine::Text>()->text; }

  void Offer(const ShopData& product) { cell->Initialize(Find<ShopPanel>(), product); }

  InShop shop;
  Ref<ShopPopupPanel> panel;
  Ref<ShopDataItemUI> cell;
};

TEST_F(PopupPanel, ACellOpensThePopupOfItsProductAndOnlyThat) {
  Offer(InShop::Listed(2010));
  cell->OnItemSetInfoBtnClicked();
  EXPECT_EQ(Text("DetailSet/Contents/View/Content"), "・元気ドーナツ×5");
  // The contents are multiplied by the count, 5×3 = 15, and the result replaces the detail popup
  // that was still open.
  panel->OpenBuyItemSetResultPopup(InShop::Listed(2010), 3);
  EXPECT_EQ(Text("SetResult/Contents/View/Content"), "・元気ドーナツ×15");
  EXPECT_FALSE(panel->Child("DetailSet")->Active());

  Offer(InShop::Listed(1001));
  EXPECT_EQ(shop.Text("DataItem(Clone)/Name10"), "ダイヤX60");
  cell->OnBuyBtnClicked();
  EXPECT_EQ(Text("BuyDiamond/Question2"), "以下の商品を￥100で購入しますか？");
  EXPECT_EQ(Text("BuyDiamond/Paid/Num"), "0 → 60");
  panel->OpenDetailDecorationPopup(InShop::Listed(3007));
  EXPECT_EQ(Text("DetailDecoration/Size/Num"), "2×2×1");
  panel->OpenBuyCancelPopup({}, 7);
  EXPECT_EQ(Text("Cancel/Message"), "エラーコード：7");
  shop.Wait(.5);
  shop.Tap("Cancel/CancelBtn");
  // Closing takes time; after it the whole panel is switched off, not just the one popup.
  shop.Wait(.5);
  EXPECT_FALSE(panel->GetObject().Active());

  // A copy, so the catalogue keeps its own limit and name. The eleven characters are one more than
  // a line holds: they go to Name20 and break after the tenth, while the six of the diamonds
  // fitted Name10.
  ShopData soldOut = InShop::Listed(3007);
  soldOut.LimitValue = 0;
  soldOut.ItemName = "一二三四五六七八九十百";
  Offer(soldOut);
  cell->OnBuyBtnClicked();
  EXPECT_FALSE(panel->GetObject().Active());
  EXPECT_EQ(shop.Text("DataItem(Clone)/Name20"), "一二三四五六七八九十\n百");
}

TEST_F(PopupPanel, TheHistoryHasTenEntriesOnAPage) {
  const int before = int(OwnRows<DB::Model::UserDiamond>([](auto& row) { return row.amount > 0; }).size());
  // Fills up to eleven gains whatever the player started with, so the second page has exactly one
  // row.
  for (int id = before; id < 11; ++id)
    Has("user_diamond", fmt::format(R"({{"id":{},"user_id":{},"type":2,"amount":7}})", 900 + id, APIManager::userId()));
  panel->OpenShopHistoryPopup();
  const Ref<Object> rows = panel->Child("History/List/View/Content");
  EXPECT_EQ(rows->ChildCount(), 10);
  shop.Wait(.5);
  shop.Tap("History/RightBtn");
  EXPECT_EQ(Text("History/Page"), "2/2");
  ASSERT_EQ(rows->ChildCount(), 1);
  EXPECT_EQ(rows->Child(0)->Get<engine::Text>("Paid")->text, "7");
  EXPECT_FALSE(shop.Sees("History/RightBtn"));
  // Switches from gains to spending; this player has spent nothing, so the rows of the other list
  // must go.
  shop.Tap("History/ConsumeBtn");
  EXPECT_EQ(rows->ChildCount(), 0);
}

TEST_F(PopupPanel, TheDateOfBirthSnapsAndGoesToTheProfile) {
  // Entering the shop stored a date, which would make the last check meaningless.
  Prefs().Remove("dateBirth");
  panel->OpenAgeVerificationPopupUI();
  shop.Wait(.5);
  const Ref<ScrollView> month = panel->Get<ScrollView>("Age/Month");
  // The position runs from 1 for January down to 0 for December in eleven steps. 3.2 steps lie
  // between April and May and must settle on 3, April.
  month->SetPosition({0, 1 - 3.2f / 11});
  shop.Wait(.1);
  shop.Tap(Vec2{.05f, .5f});
  shop.Wait(.5);
  EXPECT_NEAR(month->Position().y, 1 - 3.f / 11, .001f);
  shop.Tap("Age/OkBtn");
  shop.Wait(.5);
  // This popup writes to the profile, and the check after it makes sure that the preferences stay
  // untouched.
  EXPECT_EQ(TableManager<DB::UserProfile>::Get(APIManager::userId())->birthday.Format("yyyy-MM-dd"), "1990-04-01");
  EXPECT_FALSE(Prefs().Has("dateBirth"));
}
}  // namespace
