#include <fmt/format.h>

#include "assets/asset_bundle_manager.h"
#include "assets/latest_load.h"
#include "cards/card_status.h"
#include "cards/details/card_details_popup.h"
#include "cards/details/pop_up_scout_card_details.h"
#include "cards/widgets/card_parts.h"
#include "cards/widgets/common_card_s.h"
#include "net/records/cards.h"
#include "net/records/player.h"
#include "ui/pop_up_manager.h"
#include "ui/resources_ui_sprite_utility.h"

REGISTER(CommonCardS, CommonCardBase)

using namespace CardParts;
using namespace ResourcesUiSpriteUtility;
using PopUpType = PopUpManager::PopUpType;

namespace {
using Place = CommonCardBase::SceneFilter;

constexpr int kMostLimitBreaks = 4;

bool OfFriend(Place scene) { return scene == Place::FriendList || scene == Place::FriendRoom || scene == Place::Like; }

bool OfSelectScout(Place scene) { return scene == Place::SelectScout || scene == Place::SelectScoutConfirm; }

void ShowText(Ref<Object> label, Ref<Text> text, std::string value) {
  text->text = std::move(value);
  Show(label);
}
}  // namespace

// ---- showing a card -------------------------------------------------------------------------------------------------
void CommonCardS::Set(DB::Card* card, DB::UserCard* own, const Deck* deck, SceneFilter scene, AccessoriesFilter label,
                      bool isCardTextureSet) {
  CommonCardBase::Set(card, own, deck, scene, AccessoriesFilter::None, isCardTextureSet);
  if (!card) return;
  SetBlackOut(false);
  Show(noCardImageObject, CardId == -1);
  Show(cardImageObject, CardId != -1);
  if (CardId == -1) return;

  IsBloom = OfFriend(scene) ? friendBloom == 1 : IsBloomed(own);
  ShowMaster(*card);
  if (OfFriend(scene)) Show(_attrIconParent, false);
  if (scene <= SceneFilter::ScoutResult && CardUtility::GetEspecialEffect(card)) {
    Show(labelIcon);
    Show(_labelIconEfficacy);
  }
  ShowBloomIcon(*card, IsBloom && !OfSelectScout(scene));

  if (own) {
    ShowOwned(scene, label);
  } else if (OfSelectScout(scene) || scene == SceneFilter::ShopTrade) {
    SetCostumeIcon(*card);
    if (scene == SceneFilter::ShopTrade) UnsetExButton();
  }
  if (isCardTextureSet) LoadPicture(*card);
  GetObject().SetActive(true);
}

void CommonCardS::ShowDeckCard(DB::Card& card, DB::UserCard* own, bool isTutorial) {
  CardId = card.id;
  CardMaster = &card;
  UserCard = own;
  IsBloom = !isTutorial && IsBloomed(own);
  Show(cardImageObject);
  Show(accessoriesBase);
  Show(noCardImageObject, false);
  Show(_labelIconEfficacy, false);
  ShowMaster(card);
  ShowBloomIcon(card, IsBloom);
  ShowHearts(card, own && !isTutorial ? own->trust : 0);
  LoadPicture(card);
}

// What is the same for everybody's copy.
void CommonCardS::ShowMaster(const DB::Card& card) {
  SetAttrIconImage(card.elem);
  _cardFrameImage->picture = LoadCardFrameSpriteSizeS(card.rarity);
  ShowPicture(_cardBg, LoadCardBgSprite(card.rarity, card.elem, "S"));
  _convoyImage->picture = LoadRowIconSprite(CardUtility::GetConvoy(&card));
  Show(convoyParent);
  _rarityIconImage->picture = Picture::Find(fmt::format("icons/rarity{}", card.rarity));
  _rarityIconImage->SetNaturalSize();
  Show(rarityParent);
}

void CommonCardS::ShowOwned(SceneFilter scene, AccessoriesFilter label) {
  _cardButton->SetEnabled(true);
  const bool broken = CardUtility::IsLimitBreakMax(*CardMaster, *UserCard);
  const bool atCap = CardStatus::GetNowLv(UserCard) >= CardUtility::GetCurrentMaxLevel(*CardMaster, *UserCard);
  OverLimitAnimation(broken);
  if (scene == SceneFilter::LimmitBreak && broken) SetBlackOut(true);
  if (scene == SceneFilter::LevelUp && atCap) {
    SetBlackOut(true);
    Show(lvMaxObject);
  }
  if (OfSelectScout(scene)) PlayLimitBreakAnimation();
  if (scene == SceneFilter::SelectScoutConfirm && label != AccessoriesFilter::LimmitBreak &&
      UserCard->over_limit_count == kMostLimitBreaks) {
    Show(limitBreak, false);
    Show(conversionIcon);
    conversionIconGroup->SetEnabled(false);
  }
  ShowLabel(label);
}

void CommonCardS::ShowLabel(AccessoriesFilter label) {
  const int level = CardStatus::GetNowLv(UserCard);
  const auto status = [&] { return CardStatus::GetStatus(CardMaster, level); };
  lvText->text = fmt::format("Lv.{}", level);
  switch (label) {
    case AccessoriesFilter::Lv: {
      const bool atCap = level >= CardUtility::GetCurrentMaxLevel(*CardMaster, *UserCard);
      Show(atCap ? lvMaxObject : lvObject);
      labelIcon->SetLocalPosition(atCap ? _lavelLvMaxPos : _lavelDefaultPos);
      Show(_labelIconOrganization, false);
      break;
    }
    case AccessoriesFilter::Hp: ShowText(hpObject, hpText, std::to_string(status().hp)); break;
    case AccessoriesFilter::Atk: ShowText(atkObject, atkText, std::to_string(status().atk)); break;
    case AccessoriesFilter::Def: ShowText(defObject, defText, std::to_string(status().def)); break;
    case AccessoriesFilter::None:
    case AccessoriesFilter::LimmitBreak: break;
  }
}

void CommonCardS::LoadPicture(const DB::Card& card) {
  const LatestLoad load(cardImage);
  // A card that is only drawn again, as after a level-up, does not blink.
  if (cardImage->picture && assetId == card.asset_id && assetBloom_ == IsBloom) {
    cardImage->SetEnabled(load.Arrive());
    return;
  }
  cardImage->SetEnabled(false);
  const auto arrived = [this, load, asset = card.asset_id, bloom = IsBloom](Shared<Picture> picture) {
    if (!load.Arrive()) return;
    assetId = asset;
    assetBloom_ = bloom;
    cardImage->picture = picture;
    cardImage->SetEnabled(true);
  };
  AssetBundleManager::GetCardImage(card.asset_id, Utility::Const::Size::S, IsBloom, {this, arrived});
}

// ---- marks ----------------------------------------------------------------------------------------------------------
Material& CommonCardS::OwnMaterial() {
  if (!std::exchange(_isInitialized, true)) {
    _UIMaterial = new Material(*_UIMaterial);
    for (const Ref<Graphic>& graphic : _imageList) graphic->material = _UIMaterial;
    for (const Ref<Graphic>& graphic : _limitBreakImageList) graphic->material = {};
  }
  return *_UIMaterial;
}

void CommonCardS::SetBlackOut(bool on) {
  OwnMaterial().Set("_Color", on ? Colour(0, 0, 0, .7f) : Colour(1, 1, 1, 1));
  OwnMaterial().Set("_Bypass", on ? 1 : 0);
}

void CommonCardS::SetNotPossession(bool on) {
  SetBlackOut(on);
  Show(_notPossession, on);
}

void CommonCardS::SetBlooming(const DB::Card& card, bool bloom) {
  IsBloom = bloom;
  ShowBloomIcon(card, bloom);
  LoadPicture(card);
}

void CommonCardS::ShowBloomIcon(const DB::Card& card, bool on) {
  if (on) _evoIconImage->picture = LoadEvolutionIcon(card.rarity);
  Show(_evoIconObject, on);
}

void CommonCardS::SetCostumeIcon(const DB::Card& card) { Show(costumeIcon, card.dress_id != 0); }

void CommonCardS::SetLimitBreakIcon(const DB::UserCard* own) { ShowLimitBreaks(own ? own->over_limit_count : 0); }

void CommonCardS::SetAttrIconImage(int element) {
  _attrIconImage->picture = LoadAttrIconSpriteS(element);
  Show(_attrIconParent);
}

void CommonCardS::SetTrustData(const DB::Card& card, const DB::UserCard* own) {
  if (own) IsBloom = IsBloomed(own);
  const int trust = own ? own->trust : 0;
  ShowHearts(card, trust);
  ShowText(trusttext->GetObject().Parent(), trusttext, fmt::format("{}/{}", trust, card.max_trust * (IsBloom ? 2 : 1)));
}

void CommonCardS::ShowHearts(const DB::Card& card, int trust) {
  Show(trustIcon);
  Show(_heartObject);
  FillHearts(_heartImage, _bloomHeartImage, card, trust, IsBloom);
}

// ---- touches --------------------------------------------------------------------------------------------------------
void CommonCardS::OpenDetails() {
  PopUpManager::OpenPopUp<CardDetailsPopup>(PopUpType::CardDetail)->Initialize(CardId);
}

void CommonCardS::SetCardButtonAction(Callback<void(std::int64_t)> tapped) {
  SetCardButtonActionClickOnly(tapped);
  _cardButton->onLongPress.Set({this, &CommonCardS::OpenDetails});
}

void CommonCardS::SetCardButtonAction(Callback<void(std::int64_t, Ref<CommonCardS>)> tapped) {
  _cardButton->clicked.Set({this, [this, tapped] { tapped(CardId, this); }});
  _cardButton->onLongPress.Set({this, &CommonCardS::OpenDetails});
}

void CommonCardS::SetCardButtonAction(Callback<void(Ref<CommonCardS>)> tapped) {
  _cardButton->clicked.Set({this, [this, tapped] { tapped(this); }});
  _cardButton->onLongPress.Set({this, &CommonCardS::OpenDetails});
}

void CommonCardS::SetCardButtonActionWithBloom(Callback<void(std::int64_t, bool)> tapped) {
  const auto openProfile = [this] {
    PopUpManager::OpenPopUp<CardDetailsPopup>(PopUpType::CardDetail)
        ->Initialize(CardId, CardDetailsPopup::TabView::PROFILE_ONLY, CardDetailsPopup::SceneFilter::MyProfile,
                     IsBloom);
  };
  _cardButton->clicked.Set({this, [this, tapped] { tapped(CardId, IsBloom); }});
  _cardButton->onLongPress.Set({this, openProfile});
}

void CommonCardS::SetCardButtonActionSelectScout(Callback<void(Ref<CommonCardS>)> tapped) {
  const auto openDetails = [this] {
    PopUpManager::OpenPopUp<PopUpScoutCardDetails>(PopUpType::ScoutCardDetails)->Initialize(CardId);
  };
  _cardButton->clicked.Set({this, [this, tapped] { tapped(this); }});
  _cardButton->onLongPress.Set({this, openDetails});
}

void CommonCardS::SetCardButtonActionClickOnly() { _cardButton->clicked.Set({this, &CommonCardS::OpenDetails}); }

void CommonCardS::SetCardButtonActionClickOnly(Callback<void(std::int64_t)> tapped) {
  _cardButton->clicked.Set({this, [this, tapped] { tapped(CardId); }});
}

void CommonCardS::UnsetExButton() {
  if (_cardButton) _cardButton->SetEnabled(false);
}

// The frame catches in the picture's place: that one may still be on its way.
void CommonCardS::SetRaycastTarget(bool on) { _cardFrameImage->catches = on; }

// ---- for cells ------------------------------------------------------------------------------------------------------
CommonCardS::DeckParts CommonCardS::GetDeckInfoBaseUIParam() const {
  return {.picture = cardImage,
          .background = _cardBg,
          .heart = _heartImage,
          .bloomHeart = _bloomHeartImage,
          .noCard = noCardImageObject,
          .accessories = accessoriesBase,
          .element = _attrIconParent,
          .efficacy = _labelIconEfficacy,
          .convoy = convoyParent};
}

CommonCardS::SmallParts CommonCardS::GetCardSmallInfoUIBaseParam() const {
  return {.frame = _cardFrameImage,
          .bloom = _evoIconObject,
          .level = lvObject,
          .organization = _labelIconOrganization,
          .limitBreak = limitBreak,
          .hp = hpObject,
          .atk = atkObject,
          .def = defObject,
          .conversion = conversionIcon,
          .trust = trustIcon,
          .trustNumber = trusttext->GetObject().Parent(),
          .costume = costumeIcon,
          .levelMax = lvMaxObject,
          .notPossession = _notPossession,
          .levelText = lvText,
          .hpText = hpText,
          .atkText = atkText,
          .defText = defText,
          .trustText = trusttext};
}
