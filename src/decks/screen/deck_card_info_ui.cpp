#include "decks/screen/deck_card_info_ui.h"

#include <fmt/format.h>

#include "app/task_manager.h"
#include "app/team_info.h"
#include "app/unity_android.h"
#include "assets/audio_manager.h"
#include "assets/latest_load.h"
#include "battle/sim/battle_resources.h"
#include "cards/card_status.h"
#include "cards/details/card_details_popup.h"
#include "cards/widgets/card_parts.h"
#include "decks/change_card_popup_ui.h"
#include "decks/deck_parts.h"
#include "decks/popups/costume_change_popup_ui.h"
#include "decks/screen/deck_edit_base_panel.h"
#include "net/records/cards.h"
#include "net/records/player.h"
#include "ui/pop_up_manager.h"
#include "ui/ui_common_utility.h"

REGISTER(DeckCardInfoUI, DeckCardInfoBaseUI, OnClothBtnClicked)

using CardParts::Show;
using UICommonUtility::ShowHideChildGo;

namespace {
constexpr int kCardLayer = 0, kSdLayer = 1;
constexpr int kTurnFrames = 5;  // until the slot is seen edge on
constexpr float kFigureScale = 95;
constexpr float kDrawn = 1, kNotDrawn = 255;  // "_MaskValue"

// "SR+" → "03_1"; empty for anything else.
std::string RarityCode(std::string rarity) {
  const bool bloomed = rarity.ends_with('+');
  if (bloomed) rarity.pop_back();
  int number = 1;
  for (const char* name : {"N", "R", "SR", "SSR"}) {
    if (rarity == name) return fmt::format("{:02}_{}", number, int(bloomed));
    ++number;
  }
  return {};
}

// The label in the colours of that team.
void ShowLevel(Ref<Object> labels, const std::string& team, const DB::UserCard* own) {
  ShowHideChildGo(labels, team);
  for (const Ref<Text>& label : labels->AllBelow<Text>(WithHidden))
    label->text = fmt::format("Lv.{}", own ? UserCardUtility::GetUserCardLevel(own) : 1);
}

Shared<Picture> PictureAt(const std::vector<Shared<Picture>>& pictures, int index) {
  return index >= 0 && index < std::ssize(pictures) ? pictures[std::size_t(index)] : Shared<Picture>();
}
}  // namespace

void DeckCardInfoUI::OnCreate() {
  DeckCardInfoBaseUI::OnCreate();
  sdParentTransform = Child("Sd");
  cardChangeMoveAnimator = Get<Animator>();
}

Ref<DeckEditBasePanel> DeckCardInfoUI::panel() const { return GetObject().GetAbove<DeckEditBasePanel>(); }

void DeckCardInfoUI::Initialize(DeckData& deck, std::int64_t userCard, int slot, Ref<Object> cardTemplate,
                                Ref<Object> sdTemplate, float figureScale, int currentDeck) {
  const bool otherCard = userCard != userCardID;
  isTutorial = !deck.IsUserCardID;
  Initialize(userCard, cardTemplate);
  deckData = &deck;
  slotIndex = slot;
  scale = figureScale;
  initializeSD(sdTemplate);
  Show(sdParentTransform, false);
  if (currentDeck == NO_DECK) {
    state_.covered = false;
    cardChangeMoveAnimator->Play("In", kCardLayer, 1);
    cardChangeMoveAnimator->Play("Out", kSdLayer, 1);
  } else if (otherCard || state_.side == CardTypeView::SD_CARD) {
    cardChangeMoveAnimator->Play("In", kCardLayer, 0);
  }
}

// ---- the card's side ------------------------------------------------------------------------------------------------
void DeckCardInfoUI::initializeCardUI(Ref<Object> card) {
  DeckCardInfoBaseUI::initializeCardUI(card);
  teamIconGo = accessoriesGo->Child("TeamIcon");
  cardFrmGo = accessoriesGo->Child("CardFrm" + getCardSize());
  rareGo = accessoriesGo->Child("RarityIcon");
  lvGo = accessoriesGo->Child("Lv");
  labelGo = accessoriesGo->Child("LabelIcon");
}

void DeckCardInfoUI::initializeCardInfo(const Rows<DB::Card>* cards, const Rows<DB::UserCard>* userCards,
                                        const Rows<DB::Unit>* units) {
  DeckCardInfoBaseUI::initializeCardInfo(cards, userCards, units);
  const auto [card, own] = FindShown(cards, userCards);
  if (!card) return;
  const std::string team = std::to_string(CardUtility::GetTeamID(card));
  ShowHideChildGo(teamIconGo, team);
  ShowHideChildGo(cardFrmGo, std::to_string(card->elem));
  ShowHideChildGo(rareGo, RarityCode(isTutorial ? "R" : CardUtility::GetRareString(card, own)));
  ShowLevel(lvGo, team, own);

  const bool plain = card->rarity <= 2;  // the pictures of rarer cards have a background of their own
  cardBgImage->SetEnabled(plain);
  if (plain) cardBgImage->picture = PictureAt(PropertySpriteList, card->elem + card->rarity * 4 - 5);

  const bool eventBonus = CardUtility::GetEspecialEffect(card);
  labelGo->SetActive(eventBonus);
  if (eventBonus) Show(labelGo->Child(0));
}

// ---- the figure's side ----------------------------------------------------------------------------------------------
void DeckCardInfoUI::initializeSD(Ref<Object> sdTemplate) {
  if (!sdParentTransform) return;
  if (!SdCardBgImage) {
    if (const Ref<Object> sample = sdParentTransform->Child("Cmn_SampleCardSd" + getCardSize())) Destroy(sample);
    const Ref<Object> side = Copy(sdTemplate, sdParentTransform, Keep::Nothing);
    side->SetIndex(0);
    SdCardBgImage = side->Get<Image>("Main/Show/Cmn_SampleCardSdBg" + getCardSize());
    SdNoCardGo = side->Child("Main/Hide");
    SdAccessoriesGo = side->Child("Accessories");
    SdTeamIconGo = SdAccessoriesGo->Child("TeamIcon");
    SdAttrIconGo = SdAccessoriesGo->Child("AttrIcon");
    SdCardFrmGo = SdAccessoriesGo->Child("CardFrm" + getCardSize());
    SdLvGo = SdAccessoriesGo->Child("Lv");
  }
  initializeSDInfo();
}

void DeckCardInfoUI::initializeSDInfo() {
  removeSdCharacter();
  const auto [card, own] = FindShown(nullptr, nullptr);
  for (const Ref<Object>& part : {SdCardBgImage->GetObject().Parent(), SdAccessoriesGo, ChangeCostumeBtnGo})
    Show(part, card != nullptr);
  Show(SdNoCardGo, card == nullptr);
  if (!card) return;
  SdCardBgImage->picture = PictureAt(PropertyBgSpriteList, card->elem - 1);
  CardParts::HideChildren(SdTeamIconGo);
  ShowHideChildGo(SdCardFrmGo, std::to_string(card->elem));
  ShowHideChildGo(SdAttrIconGo, std::to_string(card->elem));
  ShowLevel(SdLvGo, TeamInfo::GetTeamName(TeamInfo::GetTeamTypeOfHero(card->unit_id), false), own);
}

// ---- the figure -----------------------------------------------------------------------------------------------------
void DeckCardInfoUI::ShowHideSdCharacter(bool active) {
  state_.covered = !active;
  showFigure();
}

void DeckCardInfoUI::ShowHideSdCharacter(int currentDeck) {
  state_.deckInView = currentDeck;
  followState();
}

void DeckCardInfoUI::UpdateSDCharacter(int currentDeck) { ShowHideSdCharacter(currentDeck); }

void DeckCardInfoUI::followState() {
  if (!deckData || !SdCardBgImage || state_.deckInView == NO_DECK) return;
  const std::int64_t costume = deckData->ClothIDList[std::size_t(slotIndex)];
  if (costume_ && costume_ != costume) removeSdCharacter();
  if (!costume_ && isFigureWanted()) {
    costume_ = costume;
    loading_ = TaskManager::StartCoroutine(loadSdCharacter());
  }
  showFigure();
}

bool DeckCardInfoUI::isFigureWanted() const {
  if (userCardID == 0) return false;
  return state_.side == CardTypeView::SD_CARD ? isNear(state_.deckInView) : deckData->DeckIndex == state_.deckInView;
}

void DeckCardInfoUI::removeSdCharacter() {
  loading_.Stop();
  LatestLoad::Cancel(SdCardBgImage->GetObject().Parent());
  if (SdGo) DestroyNow(SdGo);
  costume_.reset();
}

// The deck shown comes first.
Task DeckCardInfoUI::loadSdCharacter() {
  co_await Frames(std::abs(deckData->DeckIndex - state_.deckInView));
  TaskManager::StartCoroutine(DeckParts::LoadFigure(SdCardBgImage->GetObject().Parent(), *costume_,
                                                    {this, &DeckCardInfoUI::onSdCharacterLoaded}));
}

void DeckCardInfoUI::onSdCharacterLoaded(Ref<Object> figure) {
  SdGo = figure;
  const float size = kFigureScale * scale;
  figure->SetLocalPosition(SDPositionOffset);
  figure->SetLocalScale({size, size, size});
  figure->layer = Layer::Spine;
  figure->GetBelow<Figure>(WithHidden)->order = 1;
  BattleUtility::BattleUnitInit(figure, {0, 0, 0, 0});
  showFigure();
}

void DeckCardInfoUI::showFigure() {
  if (!SdGo) return;
  SdGo->SetActive(!state_.covered);
  // In the tutorial every page shows the same deck.
  const bool drawn = isTutorial || isNear(state_.deckInView);
  SdGo->GetBelow<Figure>(WithHidden)->OwnMaterial().Set("_MaskValue", drawn ? kDrawn : kNotDrawn);
}

bool DeckCardInfoUI::isNear(int currentDeck) const {
  const int distance = std::abs(currentDeck - deckData->DeckIndex);
  return distance < 2 || distance > 4;
}

// ---- turning --------------------------------------------------------------------------------------------------------
void DeckCardInfoUI::ChangeDeckInfo(CardTypeView view, int currentDeck) {
  state_.side = view;
  turning_.Stop();
  turning_ = TaskManager::StartCoroutine(playCardChangeMoveAnimation());
  ShowHideSdCharacter(currentDeck);
}

Task DeckCardInfoUI::playCardChangeMoveAnimation() {
  const bool toFigure = state_.side == CardTypeView::SD_CARD;
  cardChangeMoveAnimator->Play("Out", toFigure ? kCardLayer : kSdLayer, 0);
  cardChangeMoveAnimator->Play("In", toFigure ? kSdLayer : kCardLayer, 0);
  co_await Frames(kTurnFrames);
  Show(cardParentTransform, !toFigure);
  Show(sdParentTransform, toFigure);
  followState();
}

// ---- touches --------------------------------------------------------------------------------------------------------
void DeckCardInfoUI::OnPointerClick(const PointerEvent&) {
  if (state_.side != CardTypeView::CARD || !ChangeCardGo || !deckData) return;
  if (isTutorial || !panel()->CanShowPopup) return;
  AudioManager::PlayOnRom("Sound_OnROM", "SE_00CMN_0005_Button");
  const Ref<ChangeCardPopupUI> popup = ChangeCardGo->Get<ChangeCardPopupUI>();
  popup->Initialize(*deckData, slotIndex);
  UnityAndroid::StackEscapeCallback({popup, &ChangeCardPopupUI::OnCloseBtnClicked});
  TaskManager::StartCoroutine(panel()->openMaskGo(ChangeCardGo));
}

void DeckCardInfoUI::onPressCard() {
  const DB::Card* card = FindShown(nullptr, nullptr).card;
  if (!card || !panel()->CanShowPopup) return;
  const auto details = PopUpManager::OpenPopUp<CardDetailsPopup>(PopUpManager::PopUpType::CardDetail);
  details->Initialize(card->id);
  TaskManager::StartCoroutine(DeckParts::MaskWhileOpen(MaskGo, details->GetObject()));
}

void DeckCardInfoUI::OnClothBtnClicked() {
  if (userCardID == 0 || isTutorial || !panel()->CanShowPopup) return;
  const auto popup = PopUpManager::OpenPopUp<CostumeChangePopupUI>(PopUpManager::PopUpType::DeckEditCostumeChange);
  popup->Initialize(*deckData, slotIndex);
  TaskManager::StartCoroutine(panel()->openMaskGo(popup->GetObject()));
}
