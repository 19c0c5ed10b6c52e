#include "decks/popups/costume_change_popup_ui.h"

#include <algorithm>

#include "app/task_manager.h"
#include "app/team_info.h"
#include "app/texts.h"
#include "assets/asset_bundle_manager.h"
#include "assets/latest_load.h"
#include "decks/deck_edit_manager.h"
#include "decks/deck_parts.h"
#include "decks/hero_cloth_data_manager.h"
#include "net/records/cards.h"
#include "net/records/player.h"
#include "ui/modal.h"
#include "ui/ui_common_utility.h"

REGISTER(CostumeInfoUI, Component)
REGISTER(CostumeChangePopupUIBase, Component, OnModifyBtnClicked, OnCancelBtnClicked)
REGISTER(CostumeChangePopupUI, CostumeChangePopupUIBase)

namespace {
constexpr float kFigureDepth = -200;

bool ContainsInAnyCase(std::string_view text, std::string_view word) {
  return !word.empty() && Contains(LowerCase(text), LowerCase(word));
}
}  // namespace

// ---- a cell ---------------------------------------------------------------------------------------------------------
void CostumeInfoUI::Initialize(Ref<CostumeChangePopupUIBase> popup, const DB::Dress& dress, std::int64_t currentClothID,
                               int index) {
  const std::int64_t dressID = dress.id;
  SettingGo->SetActive(dressID == currentClothID);
  SetupBalloonGo->SetActive(dressID == currentClothID);
  OnUnSelected();
  GetObject().GetOrAdd<Modal>();
  GetObject().GetOrAdd<Button>()->clicked.Set({popup, [=] { popup->OnClothSelected(index, dressID); }});
  if (!rawImage) rawImage = UICommonUtility::CreateRawImage(SampleCostumeImage->Get<Image>());
  AssetBundleManager::GetDressSTexture(dress.image_id, rawImage);
}

void CostumeInfoUI::OnSelected() { SelectGo->SetActive(true); }

void CostumeInfoUI::OnUnSelected() { SelectGo->SetActive(false); }

// ---- before and after -----------------------------------------------------------------------------------------------
void CostumeChangePopupUIBase::Initialize(std::int64_t beforeClothID, std::int64_t heroID, NameTextType type,
                                          const std::string& name) {
  currentSelect = NONE_CHOSEN;
  GetObject().SetActive(true);
  showCostume(beforeClothID, BeforeClothNameText, BeforeClothInfoText, beforeHeroGo);
  LatestLoad::Cancel(AfterClothInfoText->GetObject().Parent());
  if (afterHeroGo) DestroyNow(afterHeroGo);
  showChoice(false);
  buildList(heroID, beforeClothID);
  for (const Ref<Text>& label : CardNameGo->AllBelow<Text>(WithHidden)) {
    label->GetObject().SetActive(ContainsInAnyCase(label->GetObject().name, ToText(type)));
    label->text = name;
  }
}

void CostumeChangePopupUIBase::buildList(std::int64_t heroID, std::int64_t beforeClothID) {
  Object& content = ClothScrollRect->content->GetObject();
  for (const Ref<Object>& old : content.Children()) DestroyNow(old);
  costumeInfoUIList.clear();
  HeroClothDataManager& costumes = HeroClothDataManager::instance();
  for (const DB::UserDress* own : costumes.GetUserClothDataList(heroID, HeroClothDataManager::ClothType::BATTLE)) {
    const DB::Dress* dress = costumes.GetClothData(own->dress_id);
    if (!dress) continue;
    const Ref<CostumeInfoUI> cell = Copy(ClothTemplate, content, Keep::Nothing)->Get<CostumeInfoUI>();
    cell->Initialize(this, *dress, beforeClothID, int(costumeInfoUIList.size()));
    costumeInfoUIList.push_back(cell);
  }
}

void CostumeChangePopupUIBase::showCostume(std::int64_t clothID, Ref<Text> name, Ref<Text> info, Ref<Object>& figure) {
  const DB::Dress* dress = HeroClothDataManager::instance().GetClothData(clothID);
  name->text = dress ? dress->name : "";
  info->text = dress ? dress->detail : "";
  if (figure) DestroyNow(figure);
  const auto place = [this, kept = &figure](Ref<Object> loaded) {
    loaded->SetLocalPosition({0, SDPosOffset, kFigureDepth});
    loaded->SetLocalScale({SDScale, SDScale, SDScale});
    loaded->layer = Layer::Popup;
    loaded->GetBelow<Figure>(WithHidden)->order = 1;
    *kept = loaded;
  };
  TaskManager::StartCoroutine(DeckParts::LoadFigure(info->GetObject().Parent(), clothID, {this, place}));
}

void CostumeChangePopupUIBase::showChoice(bool chosen) {
  AfterClothNameText->GetObject().SetActive(chosen);
  AfterClothInfoText->GetObject().SetActive(chosen);
  NoSelectClothGo->SetActive(!chosen);
  UICommonUtility::ShowHideButton(ChangeBtnGo, chosen);
}

void CostumeChangePopupUIBase::OnClothSelected(int index, std::int64_t clothID) {
  if (std::exchange(currentSelect, clothID) == clothID) return;
  for (const Ref<CostumeInfoUI>& cell : costumeInfoUIList) cell->OnUnSelected();
  costumeInfoUIList.at(std::size_t(index))->OnSelected();
  showChoice(true);
  showCostume(clothID, AfterClothNameText, AfterClothInfoText, afterHeroGo);
}

void CostumeChangePopupUIBase::OnModifyBtnClicked() { OnCancelBtnClicked(); }

void CostumeChangePopupUIBase::OnCancelBtnClicked() { DeckParts::CloseFrameAround(GetObject()); }

// ---- for a deck -----------------------------------------------------------------------------------------------------
void CostumeChangePopupUI::Initialize(DeckData& deck, int slotIndex) {
  deckData = &deck;
  slot = slotIndex;
  const DB::Card* card = CardDataManager::instance().GetCardByUserCardID(deck.CardIDList.at(std::size_t(slot)));
  const std::int64_t hero = card ? card->unit_id : 0;
  const std::string cardName = card ? "<color=#cc2b70>" + card->name + "</color>\n" : "";
  Initialize(deck.ClothIDList[std::size_t(slot)], hero, NameTextType::CARD, cardName + TeamInfo::GetHeroName(hero));
}

void CostumeChangePopupUI::OnClothSelected(int index, std::int64_t clothID) {
  if (clothID != deckData->ClothIDList[std::size_t(slot)]) CostumeChangePopupUIBase::OnClothSelected(index, clothID);
}

void CostumeChangePopupUI::OnModifyBtnClicked() {
  if (currentSelect == NONE_CHOSEN) return;
  DeckEditManager::instance().SetClothID(*deckData, slot, currentSelect);
  CostumeChangePopupUIBase::OnModifyBtnClicked();
}
