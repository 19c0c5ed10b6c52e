#include "decks/popups/special_attack_popup_ui.h"

#include <fmt/format.h>
#include <algorithm>

#include "app/team_info.h"
#include "assets/audio_manager.h"
#include "battle/sim/special_attack_data_manager.h"
#include "decks/deck_edit_manager.h"
#include "decks/deck_parts.h"
#include "net/records/cards.h"
#include "ui/recycle_grid_layout_group.h"
#include "ui/ui_common_utility.h"

REGISTER(SpecialAttackInfoUI, DeckConditionRow)
REGISTER(SpecialAttackPopupUI, Component, OnOkBtnClicked)
REGISTER(SpecialAttackErrorPopupUI, Component, OnCloseBtnClicked)

namespace {
constexpr float kFullGaugeFill = .75f;
constexpr Colour kWrittenConditionColour{13 / 255.f, 39 / 255.f, 76 / 255.f, 1};

bool CanUse(const DeckData& deck, const SpecialAttackData& attack) {
  return SpecialAttackDataManager::instance().CanUseThisSpecialAttack(deck, attack.SpecialAttackID);
}

std::int64_t HeroOfCard(std::int64_t id) {
  const DB::Card* card = CardDataManager::instance().GetCard(id);
  return card ? card->unit_id : 0;
}

// Two attacks take any five cards with a word in their names, and say so in place of listing them.
struct WrittenCondition {
  std::int64_t attack;
  const char *condition, *members;
};

constexpr WrittenCondition kWrittenConditions[] = {
    {SpecialAttackDataManager::DISTRESS_SPECIAL_ATTACK_ID, "【ディストレス】のカードを5人編成する",
     "カード名に【ディストレス】が付くカードを5人編成すること"},
    {SpecialAttackDataManager::ANNIV1_SPECIAL_ATTACK_ID, "【1st Anniv.】のカードを5人編成する",
     "カード名に【1st Anniv.】が付くカードを5人編成すること"}};

// It needs certain cards, and the player has none of them.
bool IsSecret(const SpecialAttackData* attack) {
  const auto owned = [](std::int64_t card) { return CardDataManager::instance().GetUserCardByCardID(card) != nullptr; };
  return attack->HeroList.empty() && !attack->CardList.empty() && std::ranges::none_of(attack->CardList, owned);
}
}  // namespace

// ---- a row ----------------------------------------------------------------------------------------------------------
void SpecialAttackInfoUI::Initialize(Ref<SpecialAttackPopupUI> popup, const DeckData& deck,
                                     const SpecialAttackData& attack, int index) {
  Initialize(deck, attack);
  SelectingGo->SetActive(index == popup->SelectSpecialAttackIndex);
  BlackMaskGo->SetActive(!CanUse(deck, attack));

  const auto* written = std::ranges::find(kWrittenConditions, attack.SpecialAttackID, &WrittenCondition::attack);
  const bool inWords = written != std::end(kWrittenConditions);
  const bool listsMembers = isVisible() && !inWords;
  for (const Ref<Object>& label : {LabelNoConditionTextGo, ActiveNoConditionTextGo}) label->SetActive(!listsMembers);
  for (const Ref<Object>& label : {LabelHeroText, ActiveHeroHeroTextGo})
    label->SetActive(listsMembers && isHeroOrCard());
  for (const Ref<Object>& label : {LabelCardText, ActiveHeroCardTextGo})
    label->SetActive(listsMembers && !isHeroOrCard());

  CardRoot->SetActive(!inWords);
  ConditionGo->SetActive(inWords);
  ConditionGo->GetBelow<Text>(WithHidden)->text = inWords ? written->condition : "";
  if (!inWords) return;
  MemberText->text = written->members;
  MemberText->colour = kWrittenConditionColour;
}

void SpecialAttackInfoUI::OnSelected() {
  AudioManager::PlayOnRom("Sound_OnROM", "SE_00CMN_0007_Choose");
  SelectingGo->SetActive(true);
}

void SpecialAttackInfoUI::OnUnSelected() {
  AudioManager::PlayOnRom("Sound_OnROM", "SE_00CMN_0008_Choose_b");
  SelectingGo->SetActive(false);
}

bool SpecialAttackInfoUI::IsSet() const { return deckData->SpecialAttackID == data->SpecialAttackID; }

std::string SpecialAttackInfoUI::GetName() const { return data->Name; }

std::string SpecialAttackInfoUI::GetInfo() const { return data->Info; }

bool SpecialAttackInfoUI::isHeroOrCard() const { return !data->HeroList.empty(); }

bool SpecialAttackInfoUI::isVisible() const { return !data->HeroList.empty() || !data->CardList.empty(); }

int SpecialAttackInfoUI::getCardNum() const { return int((isHeroOrCard() ? data->HeroList : data->CardList).size()); }

std::string SpecialAttackInfoUI::getHeroOrCardString() const {
  if (isHeroOrCard()) return DeckParts::NickNames(data->HeroList);
  std::string names;
  for (const std::int64_t card : data->CardList)
    names += (names.empty() ? "" : ", ") + TeamInfo::GetHeroName(HeroOfCard(card));
  return names;
}

Colour SpecialAttackInfoUI::getMemberTextColor() const {
  if (!isVisible()) return {0, 0, 0, 0};
  return DeckParts::TeamColour(isHeroOrCard() ? data->HeroList.front() : HeroOfCard(data->CardList.front()));
}

void SpecialAttackInfoUI::initializeCard(Ref<Object> icon, int index) {
  const auto member = icon->Get<SpecialAttackActiveMemberCardInfo>();
  if (isHeroOrCard())
    member->Initialize(std::uint32_t(data->HeroList[std::size_t(index)]));
  else
    member->InitializeByCardID(data->CardList[std::size_t(index)], ChangeCardTemplate);
}

// ---- the popup ------------------------------------------------------------------------------------------------------
void SpecialAttackPopupUI::Initialize(DeckData& deck) {
  unSelectedUI();
  deckData = &deck;
  GetObject().SetActive(true);
  buildList();
  updateChangeBtnGo();
  showGauge();
}

void SpecialAttackPopupUI::OnDisable() { Destroy(GetObject()); }

void SpecialAttackPopupUI::buildList() {
  specialAttackDataList = SpecialAttackDataManager::instance().GetSpecialAttackDataList();
  std::erase_if(specialAttackDataList, IsSecret);
  // What the deck can use comes first; then attacks of cards before the others, and the default one last.
  std::ranges::sort(specialAttackDataList, {}, [this](const SpecialAttackData* attack) {
    const bool isDefault = attack->SpecialAttackID == SpecialAttackDataManager::DEFAULT_SPECIAL_ATTACK_ID;
    return std::tuple(!CanUse(*deckData, *attack), attack->CardList.empty(), isDefault, attack->SpecialAttackID);
  });
  const auto grid = SpecialAttackInfoScrollRect->content->Get<RecycleGridLayoutGroup>();
  grid->onVisibleListItem = {this, &SpecialAttackPopupUI::OnVisibleListItem};
  grid->SetListItemCount(int(specialAttackDataList.size()));
  StartTask(DeckParts::RestAtTop(SpecialAttackInfoScrollRect));
}

void SpecialAttackPopupUI::OnVisibleListItem(Ref<ListItemContent> item, Callback<void()> complete) {
  const int index = item->index();
  const Ref<SpecialAttackInfoUI> row = item->Get<SpecialAttackInfoUI>();
  row->Initialize(this, *deckData, *specialAttackDataList[std::size_t(index)], index);
  row->Get<Button>()->clicked.Set({this, [this, index, row] { onSelectSpecialAttack(index, row); }});
  complete();
}

void SpecialAttackPopupUI::showGauge() {
  const int value = SpecialAttackDataManager::instance().SpecialAttackValue();
  const bool full = value == SpecialAttackDataManager::MAX_SPECIAL_ATTACK_VALUE;
  SpecialMoveMaxGo->SetActive(full);
  for (const Ref<Object>& sign : SpecialMoveOnList) sign->SetActive(full);
  SpecialMoveDefaultGo->SetActive(!full);
  SpecialMoveDefaultGo->Get<Text>("NumText")->text = std::to_string(value);
  const float share = float(value) / SpecialAttackDataManager::MAX_SPECIAL_ATTACK_VALUE;
  SpecialMoveGaugeImage->fill = std::clamp(share * kFullGaugeFill, 0.f, 1.f);
  SpecialMoveAnimator->Play(full ? "In" : "Default", 0, 0);
  if (full) StartTask(loopGauge());
}

Task SpecialAttackPopupUI::loopGauge() {
  co_await Until([this] { return SpecialMoveAnimator->Finished(); });
  SpecialMoveAnimator->Play("Loop", 0, 0);
}

// A second tap takes the choice back; the attack that the deck carries cannot be chosen.
void SpecialAttackPopupUI::onSelectSpecialAttack(int index, Ref<SpecialAttackInfoUI> row) {
  if (!CanUse(*deckData, *specialAttackDataList[std::size_t(index)]) || row->IsSet()) return;
  const bool again = index == SelectSpecialAttackIndex;
  unSelectedUI();
  if (!again) {
    row->OnSelected();
    SelectSpecialAttackIndex = index;
  }
  updateChangeBtnGo();
}

void SpecialAttackPopupUI::unSelectedUI() {
  const int index = std::exchange(SelectSpecialAttackIndex, NONE_SELECTED);
  if (const Ref<Object> cell = SpecialAttackInfoScrollRect->content->Child(std::to_string(index)))
    cell->Get<SpecialAttackInfoUI>()->OnUnSelected();
}

void SpecialAttackPopupUI::updateChangeBtnGo() {
  UICommonUtility::ShowHideButton(ChangeBtnGo, SelectSpecialAttackIndex != NONE_SELECTED);
}

void SpecialAttackPopupUI::OnOkBtnClicked() {
  if (SelectSpecialAttackIndex == NONE_SELECTED) return;
  const SpecialAttackData* chosen = specialAttackDataList[std::size_t(SelectSpecialAttackIndex)];
  DeckEditManager::instance().SetDeckSpecialAttack(*deckData, std::uint32_t(chosen->SpecialAttackID));
  DeckParts::CloseFrameAround(GetObject());
}

// ---- when it is lost ------------------------------------------------------------------------------------------------
std::string SpecialAttackErrorPopupUI::Message(std::int64_t specialAttack) {
  return fmt::format("デッキ編成により、設定中の超必殺技が\n使用できなくなりましたので\n「{}」に\n設定が変更されました",
                     SpecialAttackDataManager::instance().GetSpecialAttackData(specialAttack).Name);
}

void SpecialAttackErrorPopupUI::Initialize(const DeckData& deck) { ErrorMsgText->text = Message(deck.SpecialAttackID); }

void SpecialAttackErrorPopupUI::OnCloseBtnClicked() { DeckParts::CloseFrameAround(GetObject()); }
