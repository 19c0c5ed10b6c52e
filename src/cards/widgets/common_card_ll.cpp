#include <fmt/format.h>

#include "assets/asset_bundle_manager.h"
#include "cards/card_data_manager.h"
#include "cards/card_status.h"
#include "cards/widgets/card_parts.h"
#include "cards/widgets/common_card_ll.h"
#include "net/client_api.h"
#include "net/records/cards.h"
#include "ui/resources_ui_sprite_utility.h"

REGISTER(CommonCardLL, CommonCardBase)

using namespace CardParts;

void CommonCardLL::Set(DB::Card* card, DB::UserCard* own, const Deck* deck, SceneFilter scene, AccessoriesFilter,
                       bool isCardTextureSet) {
  CommonCardBase::Set(card, own, deck, scene, AccessoriesFilter::None, isCardTextureSet);
  if (!card) return;
  IsBloom = own && (frendData ? friendBloom == 1 : IsBloomed(own));
  _cardFrameImage->picture = Picture::Find(fmt::format("cards/frame_l{}", card->rarity));
  OverLimitAnimation(own && CardUtility::IsLimitBreakMax(*card, *own));
  ShowNames(*card);
  ShowRarity(*card);
  Forget(*card);
  if (!isCardTextureSet) return;
  LoadPicture(IsBloom);
  LoadPicture(!IsBloom);
}

void CommonCardLL::ShowNames(const DB::Card& card) {
  HideChildren(heroNameParent);
  Show(heroNameParent->Child(fmt::format("Cmn_HeroName{}L", card.unit_id)));
  Show(heroNameParent);

  const int team = Utility::ClientAPI::GetTeamIDFromUnitID(card.unit_id);
  if (Ref<Object> plates = ShowTeam(nameBaseParent, team)) {
    HideChildren(plates);
    Show(plates->Child(fmt::format("Cmn_CardNameBase{}_0{}L", plates->name, card.rarity)));
  }
  cardName->text = card.name;
  Show(NameBase);
}

void CommonCardLL::ShowRarity(const DB::Card& card) {
  // The usual icon tells whether the player's own copy has bloomed.
  _rarityIconImage->picture = frendData
                                  ? Picture::Find(fmt::format("icons/rarity{}{}", card.rarity, IsBloom ? "_bloom" : ""))
                                  : ResourcesUiSpriteUtility::LoadRarityIconSpriteL(card);
  _rarityIconImage->SetNaturalSize();
  Show(rarityParent);
}

// ---- the picture ----------------------------------------------------------------------------------------------------
void CommonCardLL::SetCardImage(const DB::Card& card, bool bloom) {
  IsBloom = bloom;
  ShowRarity(card);
  Forget(card);
  LoadPicture(bloom);
}

// Lets the pictures of another card go, also those that are still on their way.
void CommonCardLL::Forget(const DB::Card& card) {
  if (std::exchange(assetId_, card.asset_id) == card.asset_id) return;
  beforeBolloming = {};
  afterBolloming = {};
  cardImage->SetEnabled(false);
}

void CommonCardLL::LoadPicture(bool bloom) {
  if (bloom ? afterBolloming : beforeBolloming) return ChangeCardImage(IsBloom);
  const auto arrived = [this, asset = assetId_, bloom](Shared<Picture> picture) {
    if (asset != assetId_) return;
    (bloom ? afterBolloming : beforeBolloming) = picture;
    ChangeCardImage(IsBloom);
  };
  AssetBundleManager::GetCardImage(assetId_, Utility::Const::Size::LL, bloom, {this, arrived});
}

void CommonCardLL::ChangeCardImage(bool bloom) {
  IsBloom = bloom;
  const Shared<Picture>& picture = bloom ? afterBolloming : beforeBolloming;
  if (!picture) return;  // it shows itself when it comes
  cardImage->picture = picture;
  cardImage->SetEnabled(true);
}

// ---- labels ---------------------------------------------------------------------------------------------------------
void CommonCardLL::SetNamebase(bool on) { Show(NameBase, on); }

void CommonCardLL::SetHeroName(bool on) { Show(HeroName, on); }

void CommonCardLL::SetLabelIcon(bool on) { Show(labelIcon, on); }

void CommonCardLL::SetLabelIcon(std::int64_t card) {
  const DB::Card* master = CardDataManager::instance().GetCard(card);
  SetLabelIcon(master && CardUtility::GetEspecialEffect(master));
}
