#include "park/area/popups/item_node.h"

#include <fmt/format.h>

#include "assets/asset_bundle_manager.h"
#include "net/records/items.h"
#include "net/table_manager.h"
#include "park/area/area_look.h"
#include "shop/shop_popups.h"
#include "ui/pop_up_manager.h"

REGISTER(Common::TimeAttraction::ItemNode, Component, OnClickItem)

namespace Common::TimeAttraction {
using Utility::ClientAPI::BoostType;
using Utility::Const::ItemType;

static constexpr int kNoCount = -1;
static constexpr int kFirstTutorialItem = 3101, kTutorialAmount = 3;

static void Write(Ref<Text> label, std::string text) {
  label->GetObject().SetActive(!text.empty());
  label->text = std::move(text);
}

void ItemNode::Set(const ItemInfo& info, BoostType boostType, Colour bonusColor) {
  const auto type = ItemType(info.ItemType);
  item = type == ItemType::ITEM ? TableManager<DB::Item>::Get(info.ItemId) : nullptr;
  Write(name, info.Name);
  AssetBundleManager::GetItemTextureForID(type, info.ItemId, Utility::Const::Size::S, image);

  if (info.Num != kNoCount && info.NeedNum == kNoCount) {
    Write(num, fmt::format("×{}", info.Num));
    if (boostType != BoostType::Invalide) {
      num->colour = bonusColor;
      num->material = bonusMaterial;
    }
  } else if (info.Num != kNoCount) {
    const std::string held = std::to_string(info.Num);
    needNum->text =
        fmt::format("{}/{}", info.Num < info.NeedNum ? AreaLook::Coloured(AreaLook::kShort, held) : held, info.NeedNum);
    needNum->GetObject().Parent()->SetActive(true);
  }
  GetObject().SetActive(true);
}

void ItemNode::Set(const NeedItemInfo& info) {
  item = TableManager<DB::Item>::Get(info.ItemId);
  Write(name, info.Name);
  Write(num, std::to_string(info.Num));
  GetObject().SetActive(true);
}

void ItemNode::TutorialSet(int i) {
  Set(ItemInfo{int(ItemType::ITEM), kFirstTutorialItem + i, "", kTutorialAmount});
  item = nullptr;  // no details in the middle of the tutorial
}

void ItemNode::SetIcon(int icon, int amount) {
  AssetBundleManager::GetItemSTexture(icon, image);
  Write(num, fmt::format("×{}", amount));
  GetObject().SetActive(true);
}

void ItemNode::OnClickItem() {
  if (item) PopUpManager::OpenPopUp<PopUpShopDetailItem>(PopUpManager::PopUpType::ShopDetailItem)->Initialize(*item);
}

void ItemNode::Fill(Ref<Object> parent, const std::vector<ItemInfo>& lines, BoostType boostType) {
  for (auto& old : parent->Children()) DestroyNow(old);
  for (const ItemInfo& line : lines) AddTo(parent)->Set(line, boostType, AreaLook::ITEM_BONUS_COLOR);
}

Ref<ItemNode> ItemNode::AddTo(Ref<Object> parent) { return Copy(GetObject(), parent)->Get<ItemNode>(); }
}  // namespace Common::TimeAttraction
