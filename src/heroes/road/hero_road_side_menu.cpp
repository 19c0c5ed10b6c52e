#include "heroes/road/hero_road_side_menu.h"

#include <fmt/format.h>

#include "app/team_info.h"
#include "assets/asset_bundle_manager.h"
#include "cards/card_data_manager.h"
#include "cards/card_status.h"
#include "cards/details/card_details_popup.h"
#include "cards/widgets/card_parts.h"
#include "heroes/popups/road_results.h"
#include "heroes/road/road_rules.h"
#include "net/records/cards.h"
#include "net/records/player.h"
#include "ui/button_extention.h"
#include "ui/pop_up_manager.h"
#include "ui/showing.h"
#include "ui/ui_common_utility.h"

REGISTER(HeroRoadSideMenu, Component)

using PopUpType = PopUpManager::PopUpType;

void HeroRoadSideMenu::OnCreate() {
  cardButtonComp = cardRawImage->Get<ButtonExtention>();
  if (cardButtonComp) cardButtonComp->SetEnabled(false);
}

void HeroRoadSideMenu::SetEditorHeroRoadPanel() {
  Ref<Object> info = Child("Group/ProgressInfo");
  cardNameText = info->Get<Text>("Name");
  cardNickNameText = info->Get<Text>("NickName");
  cardLvText = info->Get<Text>("Lv/NumText");
  cardProgrssBar = info->Get<Image>("Progress/Cmn_Slc_HeroRoadLineOn");
  cardProgressText = info->Get<Text>("Progress/NumText");
  for (int number = 1; Ref<Object> & star : cardAdvanceStarList)
    star = info->Child(fmt::format("LimitBreak/LimitBreak0{}", number++));
}

void HeroRoadSideMenu::InitializeCardInfo(const DB::UserCard& userCard, const DB::Card& card) {
  bloomed_ = UserCardUtility::IsUserCardBloom(userCard.id, card.id);
  cardNameText->text = TeamInfo::GetHeroName(card.unit_id);
  cardNickNameText->text = card.name;
  cardLvText->text = std::to_string(UserCardUtility::GetUserCardLevel(&userCard));
  for (int star = 0; star < std::ssize(cardAdvanceStarList); ++star)
    cardAdvanceStarList[star]->SetActive(star < userCard.over_limit_count);

  LoadPictures(card);
  ShowPicture();
  ShowMarks(card);
  ShowProgress(userCard);
  SetHeroCardImageLongPress(card.id);
  SetOverOpenButton(card.id);
}

// Both forms, once for a card: the menu is filled anew at every square that opens.
void HeroRoadSideMenu::LoadPictures(const DB::Card& card) {
  if (std::exchange(assetId_, card.asset_id) == card.asset_id) return;
  beforeBolloming = {};
  afterBolloming = {};
  for (const int bloom : {0, 1}) {
    const auto arrived = [this, bloom, asset = assetId_](Shared<Picture> picture) {
      if (asset != assetId_) return;
      (bloom ? afterBolloming : beforeBolloming) = picture;
      ShowPicture();
    };
    AssetBundleManager::GetCardImage(assetId_, Utility::Const::Size::LL, bloom, {this, arrived});
  }
}

void HeroRoadSideMenu::ShowPicture() {
  cardRawImage->picture = bloomed_ && afterBolloming ? afterBolloming : beforeBolloming;
}

void HeroRoadSideMenu::ShowMarks(const DB::Card& card) {
  cardFrame->picture = Picture::Find(fmt::format("cards/frame_l{}", card.rarity));
  ShowOnlyChild(cardAttrIcon, card.elem - 1);
  ShowOnlyChild(CardParts::ShowTeam(cardNameBase, CardUtility::GetTeamID(&card)), card.rarity - 1);
  UICommonUtility::ShowHideChildGo(cardName, fmt::format("Cmn_HeroName{}L", card.unit_id));
  UICommonUtility::ShowHideChildGo(cardRarity, fmt::format("Cmn_IconRarity0{}_{}L", card.rarity, int(bloomed_)));
}

void HeroRoadSideMenu::ShowProgress(const DB::UserCard& userCard) {
  const HeroRoadData* road = CardDataManager::instance().GetHeroRoadData(userCard.card_id);
  const int all = road ? int(road->GridList.size()) : 0;
  const int opened = RoadRules::OpenedOf(userCard);
  const bool sound = all > 0 && opened <= all;
  cardProgrssBar->fill = sound ? float(opened) / float(all) : 0;
  cardProgressText->text = fmt::format("{}%", sound ? opened * 100 / all : 0);
}

void HeroRoadSideMenu::SetHeroCardImageLongPress(std::int64_t card) {
  if (!cardButtonComp) return;
  cardButtonComp->SetEnabled(true);
  cardButtonComp->onLongPress.Set(
      {this, [card] { PopUpManager::OpenPopUp<CardDetailsPopup>(PopUpType::CardDetail)->Initialize(card); }});
}

void HeroRoadSideMenu::SetOverOpenButton(std::int64_t card) {
  if (Ref<Button> button = overOpenButton ? overOpenButton->Get<Button>() : nullptr)
    button->clicked.Set({this, [card] { PopUpManager::OpenPopUp<PopUpRoadStatus>(PopUpType::RoadStatus)->Set(card); }});
}
