#pragma once
#include "battle/sim/units/battle_unit_data.h"

class TemplateQueue;

// What a fallen enemy drops hops aside, rests a moment, and flies into its counter in the header.
class BattleDropItemEffectManager : public Component {
 public:
  FIELDS(TemplateGo, RootGo, GoldTextGo, SilverTextGo, CopperTextGo, KisekiTextGo, GoldSprite, SilverSprite,
         CopperSprite, KisekiSprite)
  using ItemInfo = BattleUnitData::ItemInfo;

  // From that point of the field; OnFin comes when it has arrived.
  void AddDropItem(const ItemInfo& item, Vec3 battleUnitPos, Callback<void(ItemInfo)> OnFin = {});

 protected:
  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  // One flight.
  struct DropItemData {
    // A curve in the canvas's world.
    struct Motion {
      Vec3 StartPosition, ControlPosition, EndPosition;
      float Time;
    };

    ItemInfo Item;
    Ref<Object> ItemGo;
    Callback<void(ItemInfo)> OnFin;
    std::vector<Motion> MotionList;
    std::size_t MotionIndex = 0;
    float ElapsedTime = 0;  // in that motion
  };

  // What is no box of the three ranks goes as kiseki.
  Shared<Picture> getSprite(int rank, int type) const;
  Vec3 getDestinationPosition(int rank, int type) const;

  // False: it has arrived.
  static bool advance(DropItemData& flight);

  Ref<Object> TemplateGo, RootGo;
  Ref<Object> GoldTextGo, SilverTextGo, CopperTextGo, KisekiTextGo;
  Shared<Picture> GoldSprite, SilverSprite, CopperSprite, KisekiSprite;

  Ref<TemplateQueue> dropItemQueue;
  std::vector<DropItemData> dropItemDataList;
};
