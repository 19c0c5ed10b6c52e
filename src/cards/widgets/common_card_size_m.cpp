#include <fmt/format.h>

#include "cards/card_data_manager.h"
#include "cards/card_status.h"
#include "cards/widgets/card_parts.h"
#include "cards/widgets/common_card_size_m.h"
#include "net/records/cards.h"
#include "net/records/player.h"
#include "ui/resources_ui_sprite_utility.h"

REGISTER(CommonCardSizeM, Component)

using namespace ResourcesUiSpriteUtility;

void CommonCardSizeM::Initialize(DB::UserCard* own, DB::Card* card) {
  _userCard = own;
  _card = card || !own ? card : CardDataManager::instance().GetCard(own->card_id);
  if (!_userCard || !_card) return Hide();
  Fill(CardStatus::GetNowLv(own), own->trust);
  _efficacyObject->SetActive(CardUtility::GetEspecialEffect(_card));
  OverLimitAnimation(CardUtility::IsLimitBreakMax(*_card, *own));
}

void CommonCardSizeM::TutorialInitialize(DB::UserCard* own, DB::Card* card) {
  _userCard = nullptr;  // nothing of the player's own shows
  _card = card || !own ? card : CardDataManager::instance().GetCard(own->card_id);
  if (!_card) return Hide();
  Fill(1, 0);
  _efficacyObject->SetActive(false);
}

void CommonCardSizeM::Fill(int level, int trust) {
  const int team = CardUtility::GetTeamID(_card);
  LoadCardImage();
  _cardFrameImage->picture = LoadCardFrameSprite(_card->elem);
  CardParts::ShowPicture(_cardBgImage, LoadCardBgSprite(_card->rarity, _card->elem, GetCardSize()));
  _attrIconImage->picture = LoadAttrIconSpriteL(_card->elem);
  _convoyImage->picture = LoadRowIconSprite(CardUtility::GetConvoy(_card));
  _teamIconImage->picture = LoadCardTeamIconSprite(team);
  _rarityIconImage->picture = LoadRarityIconSpriteM(*_card);
  _rarityIconImage->SetNaturalSize();
  CardParts::FillHearts(heart01Image, heart02Image, *_card, trust, IsBloom());
  _lvText->outlineColour = UiColorUtility::GetTeamTextOutlineColor(team);
  _lvText->text = fmt::format("Lv.{}", level);
  Show();
}

bool CommonCardSizeM::IsBloom() const { return CardParts::IsBloomed(_userCard); }

void CommonCardSizeM::LoadCardImage() {
  _cardRawImage->picture = {};
  if (!_card) return;
  CardParts::LoadDeckPicture(*_card, GetCardSize(), IsBloom(), _cardRawImage,
                             {this, [this](Shared<Picture> picture) { _cardRawImage->picture = picture; }});
}

void CommonCardSizeM::Show() {
  _hideObject->SetActive(false);
  _showObject->SetActive(true);
  _accessoriesObject->SetActive(true);
}

void CommonCardSizeM::Hide() {
  _hideObject->SetActive(true);
  _showObject->SetActive(false);
  _accessoriesObject->SetActive(false);
}

void CommonCardSizeM::OverLimitAnimation(bool on) { _LimitBreakMax->SetActive(on); }

void CommonCardSizeM::SetButton(int slot, Callback<void(int)> tapped) {
  if (Get<PointerEvents>()) return;
  GetObject().Add<PointerEvents>()->click.Add({this, [slot, tapped](const PointerEvent&) { tapped(slot); }});
}
