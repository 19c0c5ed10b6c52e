#include "battle/screens/hud/battle_drop_item_effect_manager.h"

#include <algorithm>

#include "app/const.h"
#include "app/curve.h"
#include "app/template_queue.h"
#include "battle/screens/hud/hud_utility.h"

REGISTER(BattleDropItemEffectManager, Component)

namespace {
// 0 for kiseki, else the rank of a box.
std::size_t CounterOf(int rank, int type) {
  const bool isBox = Utility::Const::ItemType(type) == Utility::Const::ItemType::ITEM && rank >= 1 && rank <= 3;
  return isBox ? std::size_t(rank) : 0;
}
}  // namespace

void BattleDropItemEffectManager::OnCreate() {
  constexpr int kIconsAhead = 10;
  dropItemQueue = new TemplateQueue(TemplateGo, kIconsAhead);
}

void BattleDropItemEffectManager::OnDestroy() { Destroy(dropItemQueue); }

Shared<Picture> BattleDropItemEffectManager::getSprite(int rank, int type) const {
  const Shared<Picture> pictures[] = {KisekiSprite, GoldSprite, SilverSprite, CopperSprite};
  return pictures[CounterOf(rank, type)];
}

Vec3 BattleDropItemEffectManager::getDestinationPosition(int rank, int type) const {
  const Ref<Object> counters[] = {KisekiTextGo, GoldTextGo, SilverTextGo, CopperTextGo};
  return counters[CounterOf(rank, type)]->Position();
}

void BattleDropItemEffectManager::AddDropItem(const ItemInfo& item, Vec3 battleUnitPos,
                                              Callback<void(ItemInfo)> OnFin) {
  const Ref<Object> icon = dropItemQueue->DequeueGo();
  icon->SetParent(RootGo, Keep::Nothing);
  icon->GetBelow<Image>()->picture = getSprite(item.Rank, item.ItemType);
  icon->SetLocalPosition(HudUtility::FieldToLocal(*RootGo->Get<Rect>(), battleUnitPos));

  const Vec3 start = icon->Position();
  const Vec3 ground = start + Vec3{Random::LookFloat(-1, 1), 0, 0};
  const Vec3 top = Lerp(start, ground, .8f) + Vec3{0, Random::LookFloat(.6f, 1.2f), 0};
  const Vec3 counter = getDestinationPosition(item.Rank, item.ItemType);
  const Vec3 bend = ground + (counter - ground) * Vec3{.4f, .5f, 0} + Vec3{Random::LookFloat(-.5f, .5f), 0, 0};
  dropItemDataList.push_back(
      {item, icon, OnFin, {{start, top, ground, .8f}, {ground, ground, ground, .3f}, {ground, bend, counter, .35f}}});
  HudUtility::PlaySound("SE_Battle_Item");
}

void BattleDropItemEffectManager::OnUpdate() {
  for (std::size_t i = dropItemDataList.size(); i-- > 0;) {
    if (advance(dropItemDataList[i])) continue;
    const DropItemData arrived = std::move(dropItemDataList[i]);
    dropItemDataList.erase(dropItemDataList.begin() + std::ptrdiff_t(i));
    arrived.OnFin(arrived.Item);
    dropItemQueue->EnqueueGo(arrived.ItemGo);
    HudUtility::PlaySound("SE_Battle_Item_Get");
  }
}

bool BattleDropItemEffectManager::advance(DropItemData& flight) {
  const DropItemData::Motion& motion = flight.MotionList[flight.MotionIndex];
  flight.ElapsedTime += Clock::delta;
  const float progress = std::min(1.f, flight.ElapsedTime / motion.Time);
  flight.ItemGo->SetPosition(
      utility::Curve::Bezier2(motion.StartPosition, motion.ControlPosition, motion.EndPosition, progress));
  if (progress < 1) return true;
  flight.ElapsedTime = 0;
  return ++flight.MotionIndex < flight.MotionList.size();
}
