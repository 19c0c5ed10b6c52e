// ShopPanel: the decoration tab with its categories.
#include <algorithm>

#include "park/room/deco_decoration_data.h"
#include "park/room/decoration_manager.h"
#include "shop/screen/shop_panel.h"
#include "ui/showing.h"
#include "ui/ui_common_utility.h"

namespace {
using Flow = ShopPanel::decoFlowType;
using Link = ShopDataManager::DecorationShopType;
using Sub = DecorationSubType;

struct Category {
  Flow flow;
  Flow row;            // that its button stands in; CATERGORY for the large ones
  const char* button;  // a part of that button's name
  Link link = Link::Invalid;
  std::optional<Sub> holds = {};  // none: more than one kind
};

constexpr Category kCategories[] = {
    {Flow::CATERGORY, Flow::CATERGORY, ""},
    {Flow::PICK_UP, Flow::CATERGORY, "Pickup", Link::PickUp},
    {Flow::OTHERS, Flow::CATERGORY, "Other", Link::Other},
    {Flow::FURNITURE, Flow::FURNITURE, ""},
    {Flow::DESK, Flow::FURNITURE, "Desk", Link::Furniture_Desk, Sub::DESK},
    {Flow::CHAIR, Flow::FURNITURE, "Chair", Link::Furniture_Chair, Sub::CHAIR},
    {Flow::STORAGE, Flow::FURNITURE, "Storage", Link::Furniture_Storage, Sub::STORAGE},
    {Flow::LIGHT, Flow::FURNITURE, "Light", Link::Furniture_Lighting, Sub::LIGHT},
    {Flow::FURNITURE_OTHERS, Flow::FURNITURE, "Other", Link::Furniture_Other, Sub::FURNITURE_OTHERS},
    {Flow::INTERIOR, Flow::INTERIOR, ""},
    {Flow::GOODS, Flow::INTERIOR, "Sundries", Link::Interior_Knickknack, Sub::GOODS},
    {Flow::PLANT, Flow::INTERIOR, "Plant", Link::Interior_Plant, Sub::PLANT},
    {Flow::SCREEN, Flow::INTERIOR, "Screen", Link::Interior_Screen, Sub::SCREEN},
    {Flow::POSTER, Flow::INTERIOR, "Poster", Link::Interior_Poster, Sub::POSTER},
    {Flow::INTERIOR_OTHERS, Flow::INTERIOR, "Other", Link::Interior_Other, Sub::INTERIOR_OTHERS},
    {Flow::THEME, Flow::THEME, ""},
    {Flow::FLOOR, Flow::THEME, "Sundries", Link::Theme_Floor, Sub::FLOOR},
    {Flow::PAPER, Flow::THEME, "Plant", Link::Theme_Wallpaper, Sub::PAPER},
    {Flow::THEME_OTHERS, Flow::THEME, "Other", Link::Theme_Other, Sub::THEME_OTHERS}};

const Category& CategoryOf(Flow flow) { return *std::ranges::find(kCategories, flow, &Category::flow); }

// Master data number posters and the three kinds of "other" pieces as the room does; read as a DecorationSubType,
// these would stand in a wrong category or in none.
Sub KindOf(const DecorationData& piece) {
  using Master = Deco::DecorationData::EnumSubType;
  switch (Master(piece.Type)) {
    case Master::POSTER: return Sub::POSTER;
    case Master::INTERIOR_OTHERS:
    case Master::OTHERS: return Sub::INTERIOR_OTHERS;
    case Master::THEME_OTHERS: return Sub::THEME_OTHERS;
    default: return piece.Type;
  }
}

// It grants a known piece of a kind that is not in the mask.
bool LiesOutside(const ShopData& product, std::uint64_t mask) {
  return std::ranges::any_of(product.TargetObject.ObjectDataList, [mask](auto& thing) {
    if (thing.Type != ObjectType::DECORATION) return false;
    const DecorationData* piece = DecorationManager::instance().GetDecorationData(thing.ObjectID);
    return piece && (DecorationManager::GetDeocorationTypeMask(std::vector{KindOf(*piece)}) & mask) == 0;
  });
}
}  // namespace

void ShopPanel::onDecoFlowTypeBtnClicked(decoFlowType category) {
  if (std::exchange(decoShopFlowType, category) != category) initializeDecorationShop();
}

void ShopPanel::initializeDecorationShop() {
  const Link link = std::exchange(ShopDataManager::instance().DecorationLinkShopType, Link::Invalid);
  for (const Category& category : kCategories)
    if (link != Link::Invalid && category.link == link) decoShopFlowType = category.flow;
  OpenTab(ShopType::DECORATION_SHOP, DecoShopGo);
  initializeDecorationShopUI();
  const std::uint64_t mask = getDecorationMask();
  std::erase_if(shopDataList, [&](const ShopData& product) {
    return decoShopFlowType == Flow::PICK_UP ? product.DealType == BestDealType::NONE : LiesOutside(product, mask);
  });
  initializeShopItem(ShopType::DECORATION_SHOP, DecoShopScrollRect, shopDataList, noDecoItemText);
}

std::uint64_t ShopPanel::getDecorationMask() const {
  if (const auto kind = CategoryOf(decoShopFlowType).holds)
    return DecorationManager::GetDeocorationTypeMask(std::vector{*kind});
  switch (decoShopFlowType) {
    case Flow::FURNITURE: return DecorationManager::GetDeocorationTypeMask(DecorationMainType::FURNITURE);
    case Flow::INTERIOR: return DecorationManager::GetDeocorationTypeMask(DecorationMainType::INTERIOR);
    case Flow::THEME: return DecorationManager::GetDeocorationTypeMask(DecorationMainType::THEME);
    case Flow::OTHERS:
      return DecorationManager::GetDeocorationTypeMask(
          {Sub::FURNITURE_OTHERS, Sub::INTERIOR_OTHERS, Sub::THEME_OTHERS});
    default: return ~std::uint64_t(0);
  }
}

void ShopPanel::initializeDecorationShopUI() {
  const Category& category = CategoryOf(decoShopFlowType);
  const std::pair<Flow, Ref<Object>> rows[] = {{Flow::CATERGORY, DecoTabLargeCategory},
                                               {Flow::FURNITURE, DecoTabFurniture},
                                               {Flow::INTERIOR, DecoTabInterior},
                                               {Flow::THEME, DecoTabTheme}};
  DecoTabBackBtn->SetActive(category.row != Flow::CATERGORY);
  for (auto& [flow, row] : rows) {
    row->SetActive(flow == category.row);
    if (flow == category.row) initializeDecoTabBtn(row, category.button);
  }
}

void ShopPanel::initializeDecoTabBtn(Ref<Object> row, std::string_view chosen) {
  for (Ref<Object> button : row->Children()) {
    const bool isChosen = !chosen.empty() && NameHas(button, chosen);
    UICommonUtility::ShowHideButton(button, isChosen);
    button->Get<Button>()->interactable = !isChosen;
  }
}
