#pragma once
#include "cards/widgets/common_card_base.h"
#include "ui/button_extention.h"

// The small card of lists, 148 × 148.
class CommonCardS : public CommonCardBase {
 public:
  FIELDS(_UIMaterial, _cardBg, _notPossession, _cardButton, _imageList, _limitBreakImageList, _evoIconObject,
         _evoIconImage, _labelIconOrganization, _labelIconEfficacy, _lavelLvMaxPos, _lavelDefaultPos)

  // What a DeckCardInfoBaseUI borrows.
  struct DeckParts {
    Ref<Image> picture, background, heart, bloomHeart;
    Ref<Object> noCard, accessories, element, efficacy, convoy;
  };

  // What a CardSmallInfoUIBase borrows on top.
  struct SmallParts {
    Ref<Image> frame;
    Ref<Object> bloom, level, organization, limitBreak, hp, atk, def, conversion, trust, trustNumber, costume, levelMax,
        notPossession;
    Ref<Text> levelText, hpText, atkText, defText, trustText;
  };

  void Set(DB::Card*, DB::UserCard* = nullptr, const Deck* = nullptr, SceneFilter = SceneFilter::None,
           AccessoriesFilter = AccessoriesFilter::None, bool isCardTextureSet = true) override;

  // The look in deck cells: picture, element, hearts and line. The tutorial's cards have no trust and no bloom.
  void ShowDeckCard(DB::Card&, DB::UserCard*, bool isTutorial);

  // ---- after Set ----
  void SetBlackOut(bool on);

  // Dark, with the mark "not owned".
  void SetNotPossession(bool on);

  // Picture and mark of the bloomed or the plain form.
  void SetBlooming(const DB::Card&, bool bloom);

  // Shown when the card brings a costume.
  void SetCostumeIcon(const DB::Card&);

  void SetLimitBreakIcon(const DB::UserCard*);
  void SetAttrIconImage(int element);

  // Hearts and "150/200".
  void SetTrustData(const DB::Card&, const DB::UserCard*);

  // ---- touches; each replaces what was set before ----
  // A long press opens the details. Name the type of the callback: SetCardButtonAction(Tapped{this, &Panel::OnCard}).
  using Tapped = Callback<void(std::int64_t card)>;
  void SetCardButtonAction(Tapped);
  void SetCardButtonAction(Callback<void(std::int64_t card, Ref<CommonCardS>)> tapped);
  void SetCardButtonAction(Callback<void(Ref<CommonCardS>)> tapped);

  // A long press opens the profile of the shown form.
  void SetCardButtonActionWithBloom(Callback<void(std::int64_t card, bool bloom)> tapped);

  // A long press opens the details for cards that one may not have.
  void SetCardButtonActionSelectScout(Callback<void(Ref<CommonCardS>)> tapped);

  // These leave the long press as it is. Without an action a tap opens the details.
  void SetCardButtonActionClickOnly();
  void SetCardButtonActionClickOnly(Callback<void(std::int64_t card)> tapped);

  // No button any more: what holds the card gets the touches.
  void UnsetExButton();

  // False: touches go through it.
  void SetRaycastTarget(bool on);

  DeckParts GetDeckInfoBaseUIParam() const;
  SmallParts GetCardSmallInfoUIBaseParam() const;

 private:
  void ShowMaster(const DB::Card&);
  void ShowOwned(SceneFilter, AccessoriesFilter);
  void ShowLabel(AccessoriesFilter);
  void ShowBloomIcon(const DB::Card&, bool on);
  void ShowHearts(const DB::Card&, int trust);
  void LoadPicture(const DB::Card&);
  void OpenDetails();

  // Its own copy, so that it is darkened alone; the graphics get it with the first call.
  Material& OwnMaterial();

  Shared<Material> _UIMaterial;
  std::vector<Ref<Graphic>> _imageList;            // darkened with the card
  std::vector<Ref<Graphic>> _limitBreakImageList;  // never darkened
  Ref<Image> _cardBg, _evoIconImage;
  Ref<ButtonExtention> _cardButton;
  Ref<Object> _notPossession, _evoIconObject, _labelIconOrganization, _labelIconEfficacy;
  Vec3 _lavelLvMaxPos{0, 20, 0}, _lavelDefaultPos;  // of the event label: above the taller label of the last level
  bool _isInitialized = false;
  std::string assetId;  // of the picture that it holds
  bool assetBloom_ = false;
};
