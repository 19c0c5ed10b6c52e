#include "shop/shop_popup_ui_base.h"

#include "assets/asset_bundle_manager.h"
#include "park/room/deco_decoration_data.h"
#include "shop/shop_view.h"
#include "ui/popup_ui_base.h"

REGISTER(ShopPopupUIBase, Component, OnCloseBtnClicked)
REGISTER(ShopBuyPopupBase, ShopPopupUIBase)

void ShopPopupUIBase::Initialize(const ShopData& product) { shopData = product; }

void ShopPopupUIBase::OnCloseBtnClicked() {
  if (Ref<PopupUIBase> panel = GetObject().GetAbove<PopupUIBase>()) panel->OnCloseBtnClicked();
  GetObject().SetActive(false);
}

void ShopBuyPopupBase::Initialize(const ShopData& product) {
  ShopPopupUIBase::Initialize(product);
  ItemImage->picture = {};
  const auto& things = product.TargetObject.ObjectDataList;
  if (decorationData)
    AssetBundleManager::GetDecoImage(decorationData->PrefabName(), "M", ItemImage);
  else if (ProductType(product.productType) == ProductType::SET_ITEM)
    ShopView::LoadSetPicture(product, ItemImage);
  else if (!things.empty())
    AssetBundleManager::GetItemTextureForID(Utility::Const::ItemType(product.productType), things[0].ObjectID,
                                            Utility::Const::Size::M, ItemImage);

  const bool ends = bool(product.EndTime);
  DeadlineText->GetObject().SetActive(ends);
  DetailText01->GetObject().SetActive(ends);
  DetailText02->GetObject().SetActive(!ends);
  if (ends) DeadlineText->text = ShopView::DeadlineText(product);
  (ends ? DetailText01 : DetailText02)->text = getDetailTextString();
  ItemNameText->text = product.ItemName;
}

std::string ShopBuyPopupBase::getDetailTextString() const { return "以下の商品を購入しますか？"; }

void ShopBuyPopupBase::setItemNum(Ref<Text> text, int owned, int bought) {
  text->text = bought != 0 ? ShopView::Change(owned, owned + bought) : std::to_string(owned);
}
