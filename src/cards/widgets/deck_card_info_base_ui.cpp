#include "cards/widgets/deck_card_info_base_ui.h"

#include <fmt/format.h>

#include "app/common_utility.h"
#include "cards/card_data_manager.h"
#include "cards/widgets/card_parts.h"
#include "cards/widgets/common_card_s.h"
#include "cards/widgets/common_card_size_m.h"
#include "net/records/cards.h"
#include "net/records/player.h"
#include "net/table_manager.h"
#include "ui/resources_ui_sprite_utility.h"
#include "ui/ui_common_utility.h"

REGISTER(DeckCardInfoBaseUI, Component)
REGISTER(CardSmallInfoUIBase, DeckCardInfoBaseUI)

using namespace CardParts;

namespace {
constexpr float kLongPressSeconds = .5f;

// From the screen's rows when it has brought some, else from the data store.
template <class Row>
Row* RowOf(const DeckCardInfoBaseUI::Rows<Row>* rows, std::int64_t id) {
  if (!rows || rows->empty()) return TableManager<Row>::Get(id);
  const auto found = rows->find(id);
  return found == rows->end() ? nullptr : found->second;
}

Ref<Text> TextBelow(Ref<Object> label) { return label ? label->GetBelow<Text>(WithHidden) : Ref<Text>(); }

void ShowChildrenNamed(Ref<Object> parent, const std::string& part) {
  if (parent) UICommonUtility::ShowHideChildGo(parent, part);
}
}  // namespace

// ---- making the cell ------------------------------------------------------------------------------------------------
void DeckCardInfoBaseUI::OnCreate() {
  if (!cardParentTransform) cardParentTransform = Child("Card");
  ListenToPointer();
}

void DeckCardInfoBaseUI::Initialize(std::int64_t id, Ref<Object> cardTemplate, const Rows<DB::Card>* cards,
                                    const Rows<DB::UserCard>* userCards, const Rows<DB::Unit>* units) {
  isCardChanged = id != userCardID || userCardID == 0;
  userCardID = id;
  if (!cardParentTransform) OnCreate();  // it has not been shown yet
  initializeCard(cardTemplate, cards, userCards, units);
  cardParentTransform->SetActive(true);
  isPress = false;
  pressTime = 0;
}

void DeckCardInfoBaseUI::initializeCard(Ref<Object> cardTemplate, const Rows<DB::Card>* cards,
                                        const Rows<DB::UserCard>* userCards, const Rows<DB::Unit>* units) {
  if (!std::exchange(isCardInit, true)) {
    destorySampleGo();
    Ref<Object> card = Copy(cardTemplate, cardParentTransform, Keep::Nothing);
    _commonCardS = card->Get<CommonCardS>();
    _commonCardSizeM = card->Get<CommonCardSizeM>();
    if (_commonCardS) _commonCardS->UnsetExButton();
    if (!_commonCardSizeM) initializeCardUI(card);
  }
  if (_commonCardSizeM)
    InitializeCardSizeM(cards, userCards);
  else
    initializeCardInfo(cards, userCards, units);
}

void DeckCardInfoBaseUI::destorySampleGo() { CommonUtility::DestroyAllChilds(cardParentTransform); }

void DeckCardInfoBaseUI::initializeCardUI(Ref<Object> card) {
  if (_commonCardS) {
    const CommonCardS::DeckParts parts = _commonCardS->GetDeckInfoBaseUIParam();
    cardImage = parts.picture;
    cardBgImage = parts.background;
    noCardGo = parts.noCard;
    accessoriesGo = parts.accessories;
    attrIconGo = parts.element;
    efficacyGo = parts.efficacy;
    heart01Image = parts.heart;
    heart02Image = parts.bloomHeart;
    ConvoyGo = parts.convoy;
    return;
  }
  cardImage = card->Get<Image>("Main/Show/Cmn_SampleCardImage" + getCardSize());
  cardBgImage = card->Get<Image>("Main/Show/Cmn_SampleCardBg" + getCardSize());
  noCardGo = card->Child("Main/Hide");
  accessoriesGo = card->Child("Accessories");
  attrIconGo = accessoriesGo->Child("AttrIcon");
  efficacyGo = accessoriesGo->Child("LabelIcon/Cmn_IconEfficacy01");
  heart01Image = accessoriesGo->Get<Image>("DegreeOfReliability/Heart01/Cmn_TrustIconOn01");
  heart02Image = accessoriesGo->Get<Image>("DegreeOfReliability/Heart02/Cmn_TrustIconOn01");
  ConvoyGo = accessoriesGo->Child("Convoy");
  for (const Ref<Image>& heart : {heart01Image, heart02Image})
    if (heart) heart->fillFrom = Image::From::bottom;
}

// ---- filling it -----------------------------------------------------------------------------------------------------
DeckCardInfoBaseUI::Shown DeckCardInfoBaseUI::FindShown(const Rows<DB::Card>* cards,
                                                        const Rows<DB::UserCard>* userCards) const {
  if (userCardID == 0) return {};
  if (isTutorial) return {RowOf(cards, std::stoll(fmt::format("1{}", userCardID))), nullptr};
  DB::UserCard* own = RowOf(userCards, userCardID);
  return {own ? RowOf(cards, own->card_id) : nullptr, own};
}

void DeckCardInfoBaseUI::InitializeCardSizeM(const Rows<DB::Card>* cards, const Rows<DB::UserCard>* userCards) {
  const auto [card, own] = FindShown(cards, userCards);
  if (isTutorial)
    _commonCardSizeM->TutorialInitialize(own, card);
  else
    _commonCardSizeM->Initialize(own, card);
}

void DeckCardInfoBaseUI::initializeCardInfo(const Rows<DB::Card>* cards, const Rows<DB::UserCard>* userCards,
                                            const Rows<DB::Unit>*) {
  const auto [card, own] = FindShown(cards, userCards);
  Show(cardImage->GetObject().Parent(), card != nullptr);
  Show(accessoriesGo, card != nullptr);
  Show(noCardGo, card == nullptr);
  if (!card) return;
  if (_commonCardS) return _commonCardS->ShowDeckCard(*card, own, isTutorial);

  if (isCardChanged) cardImage->picture = {};
  loadCardImage(*card, own);
  ShowChildrenNamed(attrIconGo, std::to_string(card->elem));
  Show(efficacyGo, false);
  FillHearts(heart01Image, heart02Image, *card, own ? own->trust : 0, IsBloomed(own));
}

void DeckCardInfoBaseUI::loadCardImage(const DB::Card& card, const DB::UserCard* own) {
  if (!own) own = CardDataManager::instance().GetUserCardByCardID(card.id);
  LoadDeckPicture(card, getCardSize(), IsBloomed(own), cardImage, {this, &DeckCardInfoBaseUI::onLoadCardImage});
}

void DeckCardInfoBaseUI::onLoadCardImage(Shared<Picture> picture) { cardImage->picture = picture; }

// ---- the long press -------------------------------------------------------------------------------------------------
void DeckCardInfoBaseUI::ListenToPointer() {
  const auto listen = [this](Event<void(const PointerEvent&)>& event,
                             void (DeckCardInfoBaseUI::*call)(const PointerEvent&)) {
    event.Remove({this, call});  // a cell that was filled while hidden comes here twice
    event.Add({this, call});
  };
  Ref<PointerEvents> events = GetObject().GetOrAdd<PointerEvents>();
  listen(events->down, &DeckCardInfoBaseUI::OnPointerDown);
  listen(events->up, &DeckCardInfoBaseUI::OnPointerUp);
  listen(events->click, &DeckCardInfoBaseUI::OnPointerClick);
}

void DeckCardInfoBaseUI::OnPointerDown(const PointerEvent&) {
  isPress = true;
  pressTime = 0;
}

void DeckCardInfoBaseUI::OnPointerUp(const PointerEvent&) { isPress = false; }

void DeckCardInfoBaseUI::OnPointerClick(const PointerEvent&) {}

void DeckCardInfoBaseUI::OnUpdate() {
  if (!isPress || userCardID == 0) return;
  pressTime += Clock::delta;
  if (pressTime <= kLongPressSeconds) return;
  isPress = false;
  onPressCard();
}

// ---- the small cell -------------------------------------------------------------------------------------------------
void CardSmallInfoUIBase::OnCreate() {
  if (!cardParentTransform) cardParentTransform = GetObject();
  ListenToPointer();
}

void CardSmallInfoUIBase::initializeCardUI(Ref<Object> card) {
  DeckCardInfoBaseUI::initializeCardUI(card);
  const auto label = [this](const char* path) { return accessoriesGo->Child(path); };
  const CommonCardS::SmallParts parts =
      _commonCardS ? _commonCardS->GetCardSmallInfoUIBaseParam()
                   : CommonCardS::SmallParts{.frame = card->Get<Image>("Main/Show/Cmn_SampleCardFrm" + getCardSize()),
                                             .bloom = label("EvolutionIcon"),
                                             .level = label("Lv"),
                                             .organization = label("LabelIcon/Cmn_IconOrganization01"),
                                             .limitBreak = label("LimitBreak"),
                                             .hp = label("Hp"),
                                             .atk = label("Atk"),
                                             .def = label("Def"),
                                             .conversion = label("ConversionIcon"),
                                             .trust = label("DegreeOfReliability"),
                                             .trustNumber = label("DegreeOfReliabilityNum"),
                                             .costume = label("Costume"),
                                             .levelMax = label("LvMax"),
                                             .notPossession = label("NotPossession"),
                                             .levelText = TextBelow(label("Lv")),
                                             .hpText = TextBelow(label("Hp/NumText")),
                                             .atkText = TextBelow(label("Atk/NumText")),
                                             .defText = TextBelow(label("Def/NumText")),
                                             .trustText = TextBelow(label("DegreeOfReliabilityNum"))};
  cardFrmImage = parts.frame;
  evolutionIconGo = parts.bloom;
  lvGo = parts.level;
  lvText = parts.levelText;
  organizationGo = parts.organization;
  limitBreakGo = parts.limitBreak;
  hpGo = parts.hp;
  hpText = parts.hpText;
  atkGo = parts.atk;
  atkText = parts.atkText;
  defGo = parts.def;
  defText = parts.defText;
  conversionIconGo = parts.conversion;
  degreeOfReliabilityGo = parts.trust;
  degreeOfReliabilityNumGo = parts.trustNumber;
  degreeOfReliabilityNumText = parts.trustText;
  costumeGo = parts.costume;
  LvMaxGo = parts.levelMax;
  notPossessionGo = parts.notPossession;
}

void CardSmallInfoUIBase::initializeCardInfo(const Rows<DB::Card>* cards, const Rows<DB::UserCard>* userCards,
                                             const Rows<DB::Unit>* units) {
  DeckCardInfoBaseUI::initializeCardInfo(cards, userCards, units);
  const auto [card, own] = FindShown(cards, userCards);
  if (!card) return;
  initialize(*card);
  const bool bloomed = IsBloomed(own);
  if (!_commonCardS) ShowChildrenNamed(evolutionIconGo, bloomed ? std::to_string(card->rarity) : "none");
  const int mostTrust = bloomed ? CardDataManager::instance().GetEvolutionData(card->id)->max_trust : card->max_trust;
  if (degreeOfReliabilityNumText)
    degreeOfReliabilityNumText->text = fmt::format("{}/{}", own ? own->trust : 0, mostTrust);
}

void CardSmallInfoUIBase::initialize(const DB::Card& card) {
  ShowPicture(cardFrmImage, ResourcesUiSpriteUtility::LoadCardFrameSpriteSizeS(card.rarity));
  ShowPicture(cardBgImage, ResourcesUiSpriteUtility::LoadCardBgSprite(card.rarity, card.elem, "S"));
}
