#include "heroes/profile/costume_change.h"

#include <algorithm>

#include "app/common_utility.h"
#include "app/task_manager.h"
#include "app/team_info.h"
#include "app/texts.h"
#include "assets/asset_bundle_manager.h"
#include "assets/audio_manager.h"
#include "assets/latest_load.h"
#include "decks/hero_cloth_data_manager.h"
#include "heroes/profile/costume_tab.h"
#include "net/api_manager.h"
#include "net/records/cards.h"
#include "net/records/player.h"
#include "park/room/my_hero_select.h"
#include "park/stage/my_room_unit.h"
#include "ui/pop_up_base.h"
#include "ui/ui_common_utility.h"

REGISTER(HeroProfileCostumeChangePopupUI, Component, OnModifyBtnClicked)
REGISTER(HeroProfileCostumeItemList, Component)

using Popup = HeroProfileCostumeChangePopupUI;
using ClothType = HeroClothDataManager::ClothType;

namespace {
constexpr float kCellsAfterSeconds = .5f;
constexpr float kFigureDepth = -200;

// In the park the heroes wear uniforms only.
std::vector<const DB::Dress*> Wardrobe(std::int64_t hero, Popup::CostumeType place) {
  HeroClothDataManager& clothes = HeroClothDataManager::instance();
  const ClothType fitting = place == Popup::CostumeType::PARK ? ClothType::UNIFORM : ClothType::ALL;
  std::vector<const DB::Dress*> costumes;
  for (const DB::UserDress* own : clothes.GetUserClothDataList(hero, fitting))
    if (const DB::Dress* costume = clothes.GetClothData(own->dress_id)) costumes.push_back(costume);
  return costumes;
}

// The figures "201/A002" and "201_A002" are two, and would share a picture: a costume that names its own keeps it.
std::string ThumbnailOf(const DB::Dress& costume) {
  if (!costume.image_id.empty()) return costume.image_id;
  std::string key = costume.spine_id;
  std::ranges::replace(key, '/', '_');
  return key;
}
}  // namespace

void ShowCostumeFigure(Ref<Object> place, const DB::Dress* costume, Vec3 feet, float scale, Layer layer) {
  if (!costume) {
    LatestLoad::Cancel(place);
    return CommonUtility::DestroyAllChilds(place);
  }
  const auto stand = [feet, scale, layer](Ref<Object> figure) {
    figure->SetLocalPosition(feet);
    figure->SetLocalScale({scale, scale, scale});
    figure->layer = layer;
  };
  LatestLoad::Replace(place, MyRoomUnit::FigurePath(costume->spine_id), {place, stand});
}

// ---- opening --------------------------------------------------------------------------------------------------------
void Popup::OpenCostumeChangePopup(CostumeType kind, DB::Dress* current, Ref<HeroProfileCostumeUI> owner) {
  heroProfileCostumeUI = owner;
  myHeroSelect = {};
  Open(kind, current);
}

void Popup::OpenCostumeChangePopup(CostumeType kind, DB::Dress* current, Ref<MyHeroSelect> owner) {
  heroProfileCostumeUI = {};
  myHeroSelect = owner;
  Open(kind, current);
}

void Popup::Open(CostumeType kind, DB::Dress* current) {
  type = kind;
  dressDB = current;
  button->interactable = true;
  GetObject().SetActive(true);

  BeforeClothNameText->text = current ? current->name : "";
  BeforeClothInfoText->text = current ? current->detail : "";
  LoadSpinData(BeforeClothInfoText, current);
  ShowChoice(nullptr);
  ShowHeroName(type == CostumeType::PARK ? NameTextType::AREA : NameTextType::MYROOM);

  makingCells_.Stop();
  costumeInfoUIList.clear();
  CommonUtility::DestroyAllChilds(scrollRootTF);
  if (current) makingCells_ = StartTask(MakeCells(Wardrobe(current->hero_id, type)));
}

void Popup::ShowHeroName(NameTextType textType) {
  const std::string word = LowerCase(ToText(textType));
  for (const Ref<Text>& label : CardNameGo->AllBelow<Text>(WithHidden)) {
    label->GetObject().SetActive(Contains(LowerCase(label->GetObject().name), word));
    label->text = dressDB ? TeamInfo::GetHeroName(dressDB->hero_id) : "";
  }
}

void Popup::LoadSpinData(Ref<Text> beside, const DB::Dress* costume) {
  ShowCostumeFigure(beside->Child("../Figure"), costume, {0, SDPosOffset, kFigureDepth}, SDScale,
                    myHeroSelect ? Layer::Popup : Layer::Spine);
}

Task Popup::MakeCells(std::vector<const DB::Dress*> costumes) {
  co_await Seconds(kCellsAfterSeconds);
  itemListTF->SetActive(true);
  for (const DB::Dress* costume : costumes) {
    Ref<HeroProfileCostumeItemList> cell =
        Copy(Templates::Get("Prefabs/Popup/CostumeItem"), scrollRootTF)->Get<HeroProfileCostumeItemList>();
    cell->Initialize(this, *costume, dressDB->id, int(costumeInfoUIList.size()));
    costumeInfoUIList.push_back(cell);
  }
}

// ---- choosing -------------------------------------------------------------------------------------------------------
void Popup::OnClothSelected(int index, std::int64_t clothID) {
  if (clothID == dressCurrentSelectIndex) return;
  AudioManager::Play("SE_Common", "SE_00CMN_0009_Tab_b");
  for (const Ref<HeroProfileCostumeItemList>& cell : costumeInfoUIList) cell->OnUnSelected();
  costumeInfoUIList.at(std::size_t(index))->SetSelectedEnable(true);
  ShowChoice(HeroClothDataManager::instance().GetClothData(clothID));
}

void Popup::ShowChoice(const DB::Dress* costume) {
  dressCurrentSelectIndex = costume ? costume->id : kNoChoice;
  AfterClothNameText->text = costume ? costume->name : "";
  AfterClothInfoText->text = costume ? costume->detail : "";
  NoSelectClothGo->SetActive(!costume);
  UICommonUtility::ShowHideButton(ChangeBtnGo, costume != nullptr);
  LoadSpinData(AfterClothInfoText, costume);
}

// ---- changing -------------------------------------------------------------------------------------------------------
void Popup::OnModifyBtnClicked() {
  if (dressCurrentSelectIndex == kNoChoice || !button->interactable) return;
  button->interactable = false;
  TaskManager::StartCoroutine(ApResponseData());  // it outlives the popup's closing
}

Task Popup::ApResponseData() {
  const std::int64_t chosen = dressCurrentSelectIndex;
  const char* path = type == CostumeType::PARK ? "hero_profile/update_dress_park" : "hero_profile/update_dress_myroom";
  Answer<> reply;
  co_await APIManager::Get(path, reply, {}, {{"unit_id", dressDB->hero_id}, {"dress_id", chosen}});
  if (!reply.Given()) {
    button->interactable = true;
    co_return;
  }
  AudioManager::Play("SE_Common", "SE_00CMN_0005_Button");
  ClosePopupAround(GetObject());
  co_await NextFrame();
  if (heroProfileCostumeUI) heroProfileCostumeUI->OnDressChange(type, chosen);
  if (myHeroSelect) myHeroSelect->OnDressChange(int(type), chosen);
}

// ---- a cell ---------------------------------------------------------------------------------------------------------
void HeroProfileCostumeItemList::Initialize(Ref<Popup> popup, const DB::Dress& costume, std::int64_t currentClothID,
                                            int index) {
  SetSettingEnable(costume.id == currentClothID);
  SettingFrameGo->SetActive(isSetting);
  SetSelectedEnable(false);
  Get<Button>()->clicked.Set({popup, [popup, index, id = costume.id] { popup->OnClothSelected(index, id); }});
  if (Ref<Image> thumbnail = rawImageTF->Get<Image>())
    AssetBundleManager::GetDressSTexture(ThumbnailOf(costume), thumbnail);
}

void HeroProfileCostumeItemList::SetSelectedEnable(bool on) { SelectGo->SetActive(on); }

void HeroProfileCostumeItemList::SetSettingEnable(bool on) {
  isSetting = on;
  SettingGo->SetActive(on);
}

void HeroProfileCostumeItemList::OnUnSelected() {
  SettingFrameGo->SetActive(false);
  SelectGo->SetActive(false);
}
