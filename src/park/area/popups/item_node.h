#pragma once
#include "net/client_api.h"
#include "park/area/area_records.h"

namespace Common::TimeAttraction {
// One thing in a popup of an area: alone, with its count, or as held and needed. A tap shows an item's details.
class ItemNode : public Component {
 public:
  FIELDS(image, name, num, needNum, bonusMaterial)

  // With a campaign the count takes the colour.
  void Set(const ItemInfo&, Utility::ClientAPI::BoostType = {}, Colour bonusColor = {});

  void Set(const NeedItemInfo&);

  // The tutorial's prize number i.
  void TutorialSet(int i);

  // An icon by its own number, which no item needs to have.
  void SetIcon(int icon, int amount);

  void OnClickItem();

  // Replaces what lies in `parent` by a copy of this cell for each line.
  void Fill(Ref<Object> parent, const std::vector<ItemInfo>&, Utility::ClientAPI::BoostType = {});

  // A copy of this cell at the end of `parent`.
  Ref<ItemNode> AddTo(Ref<Object> parent);

 private:
  Ref<Image> image;
  Ref<Text> name, num;
  Ref<Text> needNum;  // shown with its parent
  Shared<Material> bonusMaterial;
  const DB::Item* item = nullptr;
};
}  // namespace Common::TimeAttraction
