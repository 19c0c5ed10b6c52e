#pragma once
#include "app/engine.h"
#include "net/records/names.h"

// A card on the screen: what the small and the large one share. Their templates lie in Prefabs/Common and are named
// like the classes; not every one has every part.
class CommonCardBase : public Component {
 public:
  // Where it is shown.
  MEMBER_ENUM(SceneFilter, None, LimmitBreak, LevelUp, HeroRoad, ScoutResult, SelectScout, SelectScoutConfirm,
              ShopTrade, FriendList, FriendRoom, Like, HeroProfile_TrustConfirm, AlbumScene, MyProfileScene)

  // The label below the picture.
  MEMBER_ENUM(AccessoriesFilter, None, Lv, Hp, Atk, Def, LimmitBreak)

  // The slots of all decks. No card looks different for them.
  using Deck = std::vector<DB::UserDeckDetail*>;

  FIELDS(accessoriesBase, cardImage, cardImageObject, noCardImageObject, _attrIconParent, _attrIconImage,
         nameBaseParent, heroNameParent, rarityParent, _rarityIconImage, limitBreak, _limitBreakAnimator, labelIcon,
         convoyParent, _convoyImage, lvObject, hpObject, atkObject, defObject, lvText, hpText, atkText, defText,
         lvMaxObject, trustIcon, _heartObject, _heartImage, _bloomHeartObject, _bloomHeartImage, trusttext,
         conversionIcon, conversionIconGroup, conversionIconAnimator, costumeIcon, grayIcon, _cardFrameImage,
         _LimitBreakMax)

  std::int64_t CardId = -1;  // the master card; -1 for none
  DB::Card* CardMaster = nullptr;
  DB::UserCard* UserCard = nullptr;
  bool IsBloom = false;  // the bloomed form is shown

  // Shows that card, and with the player's copy its level and marks. False at the end: without loading the picture.
  virtual void Set(DB::Card*, DB::UserCard* = nullptr, const Deck* = nullptr, SceneFilter = SceneFilter::None,
                   AccessoriesFilter = AccessoriesFilter::None, bool isCardTextureSet = true);

  // Before Set: the card is another player's, and has bloomed (1) or not (0).
  void SetFriendBloom(int bloom);

  // Shows the four icons, lit for the limit breaks of the player's copy.
  void PlayLimitBreakAnimation();

  // One of them, from 0, lights up with a flourish.
  void PlayLimitBreakAnimation(int index);

  // The same as the draw shows it; false: it is simply lit.
  void PlayLimitBreakAnimation(int index, bool playChangeIn);

  // The sign that a surplus card has turned into items.
  void SetConversionIcon(bool on);

  // The mark for all limit breaks.
  void OverLimitAnimation(bool on);

 protected:
  void ShowLimitBreaks(int count);

  Ref<Object> accessoriesBase;  // its children are the labels and marks; Set hides them all first
  Ref<Image> cardImage, _cardFrameImage;
  Ref<Object> cardImageObject, noCardImageObject;
  Ref<Object> _attrIconParent, rarityParent, convoyParent;
  Ref<Image> _attrIconImage, _rarityIconImage, _convoyImage;
  Ref<Object> nameBaseParent;  // a child for each team, with a plate for each rarity
  Ref<Object> heroNameParent;  // a child for each hero
  Ref<Object> limitBreak;      // four icons; the second child of each is its light
  Ref<Animator> _limitBreakAnimator;
  Ref<Object> _LimitBreakMax, grayIcon;  // no limit break is left: its mark; its label where cards grow
  Ref<Object> labelIcon;                 // event bonus
  Ref<Object> lvObject, hpObject, atkObject, defObject, lvMaxObject;
  Ref<Text> lvText, hpText, atkText, defText;
  Ref<Object> trustIcon, _heartObject, _bloomHeartObject;
  Ref<Image> _heartImage, _bloomHeartImage;
  Ref<Text> trusttext;
  Ref<Object> conversionIcon, costumeIcon;
  Ref<Group> conversionIconGroup;
  Ref<Animator> conversionIconAnimator;
  int friendBloom = 0;
  bool frendData = false;  // SetFriendBloom was called

 private:
  void LightLimitBreak(int index, bool lit);
};
