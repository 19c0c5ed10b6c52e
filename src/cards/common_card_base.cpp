#include "cards/common_card_base.h"

#include <fmt/format.h>

#include "assets/asset_bundle_manager.h"
#include "cards/card_details_popup.h"
#include "cards/card_status.h"
#include "net/records/cards.h"
#include "net/records/player.h"
#include "net/table_manager.h"
#include "ui/pop_up_manager.h"
#include "ui/resources_ui_sprite_utility.h"

REGISTER(CommonCardBase, Component)
REGISTER(CommonCardS, CommonCardBase)
REGISTER(CommonCardLL, CommonCardBase)

namespace {
void Show(Ref<Object> part, bool on = true) {
  if (part) part->SetActive(on);  // not every size has every part
}

void HideAll(Ref<Object> parent) {
  if (parent)
    for (auto& child : parent->Children()) child->SetActive(false);
}
}  // namespace

// ---- what all sizes share -------------------------------------------------------------------------------------------
void CommonCardBase::Set(DB::Card* card, DB::UserCard* own, const Deck*, SceneFilter, AccessoriesFilter, bool) {
  CardMaster = card;
  UserCard = own;
  HideAll(accessoriesBase);
  if (!card) return;
  CardId = card->id;
  if (cardImage) cardImage->SetEnabled(false);  // until the picture has come
  if (card->elem != -1 && _attrIconImage) {
    _attrIconImage->picture = ResourcesUiSpriteUtility::LoadAttrIconSpriteL(card->elem);
    Show(_attrIconParent);
  }
}

void CommonCardBase::SetFriendBloom(int bloom) { friendBloom = bloom; }

bool CommonCardBase::IsBloomOf(const DB::UserCard* own) const {
  return friendBloom ? *friendBloom == 1 : own && UserCardUtility::IsUserCardBloom(own->id, own->card_id);
}

bool CommonCardBase::OfFriend(SceneFilter scene) {
  return scene == SceneFilter::FriendList || scene == SceneFilter::FriendRoom || scene == SceneFilter::Like;
}

// ---- small ----------------------------------------------------------------------------------------------------------
void CommonCardS::Set(DB::Card* card, DB::UserCard* own, const Deck* deck, SceneFilter scene, AccessoriesFilter label,
                      bool isCardTextureSet) {
  CommonCardBase::Set(card, own, deck, scene, AccessoriesFilter::None, isCardTextureSet);
  if (!card) return;
  SetAttrIconImage(card->elem);
  Show(_notPossession, false);
  if (!OfFriend(scene)) friendBloom.reset();  // the widget may have shown another player's card before
  IsBloom = OfFriend(scene) ? friendBloom == 1 : IsBloomOf(own);
  if (OfFriend(scene)) Show(_attrIconParent, false);
  Show(cardImageObject);
  _cardFrameImage->picture = ResourcesUiSpriteUtility::LoadCardFrameSpriteSizeS(card->rarity);
  Show(labelIcon, scene <= SceneFilter::ScoutResult && CardUtility::GetEspecialEffect(card));
  SetBlackOut(false);
  Show(_evoIconObject, IsBloom);
  if (IsBloom && _evoIconImage) _evoIconImage->picture = ResourcesUiSpriteUtility::LoadEvolutionIcon(card->rarity);
  OverLimitAnimation(own && own->over_limit_count >= card->limit_count);
  if (own) ShowLabel(label, CardStatus::GetNowLv(own));
  if (isCardTextureSet) LoadPicture();
}

void CommonCardS::ShowLabel(AccessoriesFilter label, int level) {
  const bool atCap = level >= CardMaster->max_level + UserCard->over_limit_count * Utility::Const::OVERLIMIT_UPLV;
  const CardStatusData status = CardStatus::GetStatus(CardMaster, level);
  auto show = [](Ref<Object> object, Ref<Text> text, std::string value) {
    if (text) text->text = std::move(value);
    Show(object);
  };
  switch (label) {
    case AccessoriesFilter::Lv: atCap ? Show(lvMaxObject) : show(lvObject, lvText, fmt::format("Lv.{}", level)); break;
    case AccessoriesFilter::Hp: show(hpObject, hpText, std::to_string(status.hp)); break;
    case AccessoriesFilter::Atk: show(atkObject, atkText, std::to_string(status.atk)); break;
    case AccessoriesFilter::Def: show(defObject, defText, std::to_string(status.def)); break;
    case AccessoriesFilter::None:
    case AccessoriesFilter::LimmitBreak: break;
  }
}

void CommonCardS::LoadPicture() {
  AssetBundleManager::GetCardImage(CardMaster->asset_id, Utility::Const::Size::S, IsBloom,
                                   {this, [this, card = CardId, bloom = IsBloom](Shared<Picture> picture) {
                                      if (card != CardId || bloom != IsBloom) return;  // it shows another card by now
                                      cardImage->picture = picture;
                                      cardImage->SetEnabled(true);
                                    }});
}

void CommonCardS::SetBlackOut(bool on) {
  for (auto& image : {cardImage, _cardFrameImage, _attrIconImage, _evoIconImage}) {
    if (!image || (!on && !image->material)) continue;
    image->OwnMaterial().Set("_Color", on ? Colour(0, 0, 0, .7f) : Colour());
    image->OwnMaterial().Set("_Bypass", on ? 1 : 0);
  }
}

void CommonCardS::SetNotPossession(bool on) {
  SetBlackOut(on);
  Show(_notPossession, on);
}

void CommonCardS::SetBlooming(const DB::Card& card, bool on) {
  Show(_evoIconObject, on);
  if (_evoIconImage) _evoIconImage->picture = ResourcesUiSpriteUtility::LoadEvolutionIcon(card.rarity);
  IsBloom = on;
  LoadPicture();
}

void CommonCardS::OverLimitAnimation(bool on) { Show(_LimitBreakMax, on); }

void CommonCardS::SetAttrIconImage(int element) {
  if (!_attrIconImage) return;
  _attrIconImage->picture = ResourcesUiSpriteUtility::LoadAttrIconSpriteS(element);
  Show(_attrIconParent);
}

void CommonCardS::SetRaycastTarget(bool on) { cardImage->catches = on; }

static void OpenDetails(std::int64_t card, CardDetailsPopup::TabView view, CardDetailsPopup::SceneFilter scene,
                        bool bloom) {
  PopUpManager::OpenPopUp<CardDetailsPopup>(PopUpManager::PopUpType::CardDetail)->Initialize(card, view, scene, bloom);
}

void CommonCardS::SetCardButtonAction(Callback<void(std::int64_t)> tapped) {
  _cardButton->clicked.Set({this, [this, tapped] { tapped(CardId); }});
  _cardButton->onLongPress.Set(
      {this,
       [this] { OpenDetails(CardId, CardDetailsPopup::TabView::BOTH, CardDetailsPopup::SceneFilter::None, false); }});
}

void CommonCardS::SetCardButtonActionWithBloom(Callback<void(std::int64_t, bool)> tapped) {
  _cardButton->clicked.Set({this, [this, tapped] { tapped(CardId, IsBloom); }});
  _cardButton->onLongPress.Set({this, [this] {
                                  OpenDetails(CardId, CardDetailsPopup::TabView::PROFILE_ONLY,
                                              CardDetailsPopup::SceneFilter::MyProfile, IsBloom);
                                }});
}

void CommonCardS::SetCardButtonActionClickOnly() {
  _cardButton->clicked.Set(
      {this,
       [this] { OpenDetails(CardId, CardDetailsPopup::TabView::BOTH, CardDetailsPopup::SceneFilter::None, false); }});
}

void CommonCardS::UnsetExButton() {
  if (_cardButton) _cardButton->SetEnabled(false);
}

// ---- large ----------------------------------------------------------------------------------------------------------
void CommonCardLL::Set(DB::Card* card, DB::UserCard* own, const Deck* deck, SceneFilter scene, AccessoriesFilter,
                       bool isCardTextureSet) {
  CommonCardBase::Set(card, own, deck, scene, AccessoriesFilter::None, isCardTextureSet);
  if (!card) return;
  IsBloom = own && IsBloomOf(own);
  const DB::Unit* hero = TableManager<DB::Unit>::Get(card->unit_id);
  HeroName->text = hero ? hero->name : "";
  cardName->text = card->name;
  NameBase->colour = HeroName->outlineColour =
      UiColorUtility::GetTeamTextOutlineColor(CardUtility::GetTeamID(card, hero));
  SetNamebase(true);
  SetHeroName(true);
  _rarityIconImage->picture = ResourcesUiSpriteUtility::LoadRarityIconSpriteL(*card);
  _rarityIconImage->SetNaturalSize();
  Show(rarityParent);
  if (isCardTextureSet) SetCardImage(*card, IsBloom);
}

void CommonCardLL::SetCardImage(const DB::Card& card, bool bloom) {
  IsBloom = bloom;
  _rarityIconImage->picture = ResourcesUiSpriteUtility::LoadRarityIconSpriteL(card);
  _rarityIconImage->SetNaturalSize();
  AssetBundleManager::GetCardImage(card.asset_id, Utility::Const::Size::LL, bloom,
                                   {this, [this, id = card.id, bloom](Shared<Picture> picture) {
                                      if (id != CardId || bloom != IsBloom) return;
                                      cardImage->picture = picture;
                                      cardImage->SetEnabled(true);
                                    }});
}

void CommonCardLL::SetNamebase(bool on) { NameBase->GetObject().SetActive(on); }

void CommonCardLL::SetHeroName(bool on) { HeroName->GetObject().SetActive(on); }

void CommonCardLL::SetLabelIcon(bool on) { Show(labelIcon, on); }

void CommonCardLL::SetLabelIcon(std::int64_t card) {
  const DB::Card* master = TableManager<DB::Card>::Get(card);
  SetLabelIcon(master && CardUtility::GetEspecialEffect(master));
}
