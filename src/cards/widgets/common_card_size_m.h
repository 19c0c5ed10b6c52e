#pragma once
#include "app/engine.h"
#include "net/records/names.h"

// The card in the slot of a deck, 180 × 236.
class CommonCardSizeM : public Component {
 public:
  FIELDS(_hideObject, _showObject, _accessoriesObject, _cardBgImage, _cardRawImage, _teamIconImage, _cardFrameImage,
         _rarityIconImage, _lvText, _attrIconImage, _efficacyObject, heart01Image, heart02Image, _convoyImage,
         _LimitBreakMax)

  // None: an empty slot. Without the master card, it is looked up.
  void Initialize(DB::UserCard*, DB::Card* = nullptr);

  // At level 1 and without trust; the player need not have it.
  void TutorialInitialize(DB::UserCard*, DB::Card*);

  void LoadCardImage();

  // The card, or the empty slot.
  void Show();
  void Hide();

  // The mark for all limit breaks.
  void OverLimitAnimation(bool on);

  std::string GetCardSize() const { return "M"; }

  // Only the first call counts.
  void SetButton(int slot, Callback<void(int slot)> tapped);

 private:
  void Fill(int level, int trust);
  bool IsBloom() const;

  Ref<Object> _hideObject, _showObject, _accessoriesObject, _efficacyObject, _LimitBreakMax;
  Ref<Image> _cardBgImage, _cardRawImage, _cardFrameImage;
  Ref<Image> _teamIconImage, _rarityIconImage, _attrIconImage, _convoyImage, heart01Image, heart02Image;
  Ref<Text> _lvText;
  DB::UserCard* _userCard = nullptr;
  DB::Card* _card = nullptr;
};
