#pragma once
#include "scout/scout_act_info.h"

class CommonCardBase;
class CommonCardLL;
class CommonCardS;

// One prize on the result screen. Glow and face lie in cells of their own, so a cell may lack any part.
class ScoutResultItem : public Component {
 public:
  FIELDS(basePos, margin, limit, newMark, cardEffectList, itemEffectList, cardGo, itemGo, limitAnimeList, card, cardLL,
         item, itemAmount)

  // That prize of the draw.
  void Show(int index);

 private:
  void Place(int index);
  Task PlayEffect(std::vector<Ref<Animator>> effects, Scout::Prize, bool isCard);
  void ShowSmallCard(DB::Card*, const Scout::Prize&);
  void ShowLargeCard(DB::Card*, const Scout::Prize&);

  Vec2 basePos{-414.5f, 155.5f}, margin{206, 180};
  Ref<Object> limit, newMark;
  std::vector<Ref<Animator>> cardEffectList, itemEffectList;  // by rarity
  Ref<Object> cardGo, itemGo;
  std::vector<Ref<Animator>> limitAnimeList;
  Ref<CommonCardS> card;
  Ref<CommonCardLL> cardLL;
  Ref<Image> item;
  Ref<Text> itemAmount;
};
