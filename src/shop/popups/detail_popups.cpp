#include "shop/popups/detail_popups.h"

#include <fmt/format.h>

#include "app/texts.h"
#include "assets/asset_bundle_manager.h"
#include "net/item_manager.h"
#include "net/records/cards.h"
#include "net/records/items.h"
#include "net/records/park.h"
#include "net/table_manager.h"
#include "park/room/decoration_manager.h"
#include "shop/shop_view.h"

REGISTER(PopUpShopDetailItem, Component)
REGISTER(PopUpShopDetailsDecoration, Component)
REGISTER(PopUpShopDetailItemSet, Component)
REGISTER(PopUpShopDetailsDailyService, Component)

using Utility::Const::ItemType;
using Utility::Const::Size;

// ---- an item ----
void PopUpShopDetailItem::Initialize(const ShopData& product) {
  itemName->text = product.ItemName;
  itemNum->text = ShopView::OwnedText(product.First().GetOwnedNum());
  itemDetail->text = ReplaceAll(product.ItemInfo, "\r\n", "");
  ShopView::LoadThingPicture(product, itemIamage);
}

void PopUpShopDetailItem::Initialize(const DB::Item& item) {
  itemName->text = item.name;
  itemNum->text = ShopView::OwnedText(Utility::ItemManager::GetNum(ItemType::ITEM, item.id));
  itemDetail->text = item.detail;
  AssetBundleManager::GetItemTextureForID(ItemType::ITEM, item.id, Size::S, itemIamage);
}

void PopUpShopDetailItem::Initialize(const DB::Dress& dress) {
  itemName->text = dress.name;
  itemNum->text = "";
  itemDetail->text = ReplaceAll(dress.detail, "\r\n", "");
  AssetBundleManager::GetItemTextureForID(ItemType::DRESS, dress.id, Size::S, itemIamage);
}

// ---- a decoration ----
void PopUpShopDetailsDecoration::Initialize(const ShopData& product) {
  Show(product.First().ObjectID, product.ItemName, product.ItemInfo);
}

void PopUpShopDetailsDecoration::Initialize(const DB::Decoration& piece) { Show(piece.id, piece.name, piece.detail); }

void PopUpShopDetailsDecoration::Show(std::int64_t decoration, const std::string& name, const std::string& detail) {
  itemName->text = ShopView::OneLine(name);
  itemNum->text = ShopView::OwnedText(DecorationManager::instance().GetOwnedItemNum(decoration));
  itemDetail->text = detail;
  AssetBundleManager::GetItemTexture(ItemType::DECO, std::to_string(decoration), Size::M, itemIamage);
  decoType->text = decoSize->text = "";
  const DecorationData* piece = DecorationManager::instance().GetDecorationData(decoration);
  if (!piece) return;
  decoType->text = piece->GetSubTypeString();
  if (decoType->text.empty()) decoType->text = "その他";
  decoSize->text = piece->MainType == DecorationMainType::THEME
                       ? fmt::format("{}×1×{}", piece->DecorationWidth, piece->DecorationHeight)
                       : fmt::format("{}×{}", piece->DecorationWidth, piece->DecorationHeight);
}

// ---- a set ----
void PopUpShopDetailItemSet::Initialize(const ShopData& product) {
  ShopView::LoadSetPicture(product, itemIamage);
  ShowContents(product);
}

void PopUpShopDetailItemSet::InitializeItem(const ShopData& product) {
  if (ProductType(product.productType) == ProductType::SET_ITEM) return Initialize(product);
  ShopView::LoadThingPicture(product, itemIamage);
  ShowContents(product);
}

void PopUpShopDetailItemSet::ShowContents(const ShopData& product) {
  InfoText->text = product.ItemName;
  descriptionText->text = product.ItemInfo;
  ShopView::ListContents(scrollRoot, product, scrollParts);
}

// ---- a daily service ----
namespace {
std::string Rule() {
  constexpr int kDashes = 52;
  std::string rule = "<size=42%>";
  for (int i = 0; i < kDashes; ++i) rule += "－";
  return rule + "<size=100%>";
}

std::string TermsOf(const DB::DailyService& service) {
  const auto gift = Utility::ItemManager::GetItem(ItemType(service.product_type), service.product_id);
  return fmt::format(
      "・{0}日間、ログイン時に「一日一回プレゼント」として{1}×{2}個を受け取ることが出来ます。\n"
      "※{3}は、期間終了日の{4}日前から再購入することができます。\n"
      "※{3}購入後、{0}日間経過すると「1日一回プレゼント」を全て受け取っていなくても失効します。\n"
      "{5}\n"
      "◆「一日一回プレゼント」について\n"
      "■一日一回プレゼントは、有効期限があります。\n"
      "■一日一回プレゼントは、翌日のログインボーナスのタイミングから有効になります。\n"
      "■一日一回プレゼントの受け取り状況は、午前3時にリセットされます。\n"
      "■一日一回プレゼントは、プレゼントボックスに送られます。\n",
      service.expire_day, gift ? gift->Name : "", service.product_amount, service.name,
      Utility::ItemManager::DAILY_SERVICE_REPURCHASABLE, Rule());
}
}  // namespace

void PopUpShopDetailsDailyService::Initialize(const ShopData& product) {
  nameText->text = product.ItemName;
  descriptionText->text = product.ItemInfo;
  ShopView::LoadSetPicture(product, itemIamage);
  CreateListItem(product);
}

void PopUpShopDetailsDailyService::CreateListItem(const ShopData& product) {
  std::string words = "<color=#00A0E9>商品に含まれる内容\n" + Rule() + "</color>\n";
  std::int64_t serviceId = 0;
  for (const auto& thing : product.TargetObject.ObjectDataList) {
    if (thing.Product_Type == ProductType::PERIOD_SERVICE)
      serviceId = thing.ObjectID;
    else
      words += ShopView::ContentsLine(thing) + "\n";
  }
  if (const auto* service = TableManager<DB::DailyService>::Get(serviceId)) words += TermsOf(*service);
  contentsText->text = words;
  contentsText->Get<Rect>()->size.y = contentsText->Preferred(scrollRoot->content->Size().x).y;
  ShopView::ScrollToTop(scrollRoot);
}
