#include "park/room/my_hero_select.h"

#include <fmt/format.h>
#include <algorithm>

#include "app/task_manager.h"
#include "app/team_info.h"
#include "assets/asset_bundle_manager.h"
#include "assets/audio_manager.h"
#include "decks/hero_cloth_data_manager.h"
#include "heroes/profile/costume_change.h"
#include "net/api_manager.h"
#include "net/client_api.h"
#include "net/records/cards.h"
#include "net/records/player.h"
#include "net/table_manager.h"
#include "park/room/my_room_scene.h"
#include "park/stage/my_room_unit.h"
#include "park/stage/spine_manager.h"
#include "ui/pop_up_manager.h"
#include "ui/ui_common_utility.h"

REGISTER(MyHeroListItem, Component, OnClickHeroList)
REGISTER(MyHeroSelect, Component, OnClickHeroSlot, OnClickDressChange, OnClickMyHeroChange, OnClickMyHeroCancel)

namespace {
constexpr Vec3 SPINE_SCALE{100, 100, 1}, SPINE_POSITION{0, -94, 0};
constexpr const char *kChooseCue = "SE_00CMN_0007_Choose", *kRemoveCue = "SE_00CMN_0008_Choose_b",
                     *kSaveCue = "SE_00CMN_0005_Button";

void PlayCue(const char* cue) { AudioManager::PlayOnRom("Sound_OnROM", cue); }

void Show(Ref<Object> mark, bool shown) {
  if (mark) mark->SetActive(shown);
}
}  // namespace

// ---- a cell of the list ---------------------------------------------------------------------------------------------
void MyHeroListItem::SetItemData(const DB::Unit& hero, bool set) {
  unitData = &hero;
  AssetBundleManager::GetUniqueCharactor(std::to_string(hero.id), 0, cardImage);
  SetSettingIcon(set);
  SetRemoveIcon(false);
}

void MyHeroListItem::SetSettingIcon(bool set) {
  Show(setObject, set);
  Show(selectFrameObject, set);
}

void MyHeroListItem::SetRemoveIcon(bool shown) {
  Log::Debug(fmt::format("##### SetRemoveIcon() {}", shown));
  Show(removeObject, shown);
}

std::int64_t MyHeroListItem::GetUnitId() const { return unitData->id; }

void MyHeroListItem::OnClickHeroList() {
  Ref<MyHeroSelect> popup = GetObject().GetAbove<MyHeroSelect>();
  if (popup && !popup->IsLoading()) popup->ChangeData(*unitData);
}

// ---- opening --------------------------------------------------------------------------------------------------------
void MyHeroSelect::InitData() {
  selectSlot.reset();
  isDressChange = isSaving = false;
  heroListView->Get<ScrollView>()->SetPosition({0, 1});
  UICommonUtility::ShowHideButton(changeButton, false);
  SetData();
}

void MyHeroSelect::SetData() {
  const auto heroes = Utility::ClientAPI::GetMyHero(APIManager::UserId());
  for (std::size_t i = 0; i < slots.size(); ++i) {
    slots[i].object = myHeroSlot->Child(int(i));
    slots[i].hero = i < heroes.size() ? heroes[i] : nullptr;
    SetSpineData(int(i));
  }
  if (heroList.empty()) BuildList();
  ShowMarks();
}

void MyHeroSelect::BuildList() {
  for (const DB::Unit& hero : TableManager<DB::Unit>::GetData()) {
    if (hero.team_id == TeamInfo::GetTeamId(TeamType::DISTRESS) || !Utility::ClientAPI::GetUserUnit(hero)) continue;
    heroList.push_back(Copy(baseItem, heroGrid)->Get<MyHeroListItem>());
    heroList.back()->SetItemData(hero, false);
  }
}

void MyHeroSelect::SetSpineData(int index, std::optional<std::int64_t> costume) {
  Slot& slot = slots[std::size_t(index)];
  slot.load.Stop();
  Destroy(std::exchange(slot.figure, {}));
  slot.object->Child("Cmn_CostumeNoDataIcon01")->SetActive(!slot.hero);
  slot.object->Child("DressBtn")->SetActive(slot.hero);
  slot.object->Get<Text>("Name")->text = slot.hero ? TeamInfo::GetHeroName(slot.hero->unit_id) : "";
  if (!slot.hero) return;
  if (const auto* dress = TableManager<DB::Dress>::Get(costume.value_or(slot.hero->dress_myroom_id)))
    slot.load = TaskManager::StartCoroutine(LoadFigure(index, dress->spine_id));
  else
    Log::Error(fmt::format("hero {} has no costume for the room", slot.hero->unit_id));
}

Task MyHeroSelect::LoadFigure(int index, std::string spineId) {
  Slot& slot = slots[std::size_t(index)];
  slot.figure = co_await AssetBundleManager::LoadObject(MyRoomUnit::FigurePath(spineId), slot.object->Child("Stand"));
  if (!slot.figure) co_return;
  slot.figure->SetLocalScale(SPINE_SCALE);
  slot.figure->SetLocalPosition(SPINE_POSITION);
  slot.figure->SetLayer(Layer::Popup);
  Common::SpineManager::ShowSpineShadowColor(slot.figure);
  Ref<Animator> animator = slot.figure->GetBelow<Animator>(WithHidden);
  animator->states = "wait:normal wave:wave>wait";  // at home it stands at ease, and greets when it is chosen
  animator->Play(index == selectSlot ? "wave" : "wait");
}

bool MyHeroSelect::IsLoading() const {
  return std::ranges::any_of(slots, [](const Slot& slot) { return slot.load.Running(); });
}

// ---- choosing -------------------------------------------------------------------------------------------------------
std::optional<int> MyHeroSelect::SlotOf(std::int64_t hero) const {
  for (std::size_t i = 0; i < slots.size(); ++i)
    if (slots[i].hero && slots[i].hero->unit_id == hero) return int(i);
  return std::nullopt;
}

std::vector<std::int32_t> MyHeroSelect::ChosenHeroes() const {
  std::vector<std::int32_t> heroes;
  for (const Slot& slot : slots)
    if (slot.hero) heroes.push_back(slot.hero->unit_id);
  return heroes;
}

void MyHeroSelect::ShowMarks() {
  heroListView->SetActive(selectSlot.has_value());
  charaListText->SetActive(!selectSlot);
  for (int i = 0; Slot & slot : slots) slot.object->Child("Frame")->SetActive(i++ == selectSlot);
  const bool mayRemove = ChosenHeroes().size() > 1;
  for (auto& cell : heroList) {
    const auto slot = SlotOf(cell->GetUnitId());
    cell->SetSettingIcon(slot.has_value());
    cell->SetRemoveIcon(mayRemove && slot && slot == selectSlot);
  }
}

void MyHeroSelect::OnClickHeroSlot(int slot) {
  PlayCue(kChooseCue);
  selectSlot = slot;
  ShowMarks();
}

void MyHeroSelect::ChangeData(const DB::Unit& hero) {
  if (!selectSlot || isSaving) return;
  Slot& chosen = slots[std::size_t(*selectSlot)];
  const auto present = SlotOf(hero.id);
  if (present == selectSlot) {
    if (ChosenHeroes().size() == 1) return;
    chosen.hero = nullptr;
  } else if (present) {
    std::swap(chosen.hero, slots[std::size_t(*present)].hero);
    SetSpineData(*present);
  } else {
    chosen.hero = Utility::ClientAPI::GetUserUnit(hero);
  }
  PlayCue(chosen.hero ? kChooseCue : kRemoveCue);
  SetSpineData(*selectSlot);
  UICommonUtility::ShowHideButton(changeButton, true);
  ShowMarks();
}

// ---- costumes -------------------------------------------------------------------------------------------------------
void MyHeroSelect::OnClickDressChange(int slot) {
  Log::Debug("##### 衣装変更ボタン押下");
  const DB::UserUnit* hero = slots[std::size_t(slot)].hero;
  if (!hero) return;
  selectDressChabgeIndex = slot;
  using CostumePopup = HeroProfileCostumeChangePopupUI;
  const Callback<void()> closed{this, [] { Log::Debug("##### 衣装変更ポップアップ閉じる"); }};
  const Callback<void()> leaveOkToThePopup{this, [] {}};
  PopUpManager::OpenPopUp<CostumePopup>(PopUpManager::PopUpType::CostumeChange, closed, leaveOkToThePopup)
      ->OpenCostumeChangePopup(CostumePopup::CostumeType::MYROOM,
                               HeroClothDataManager::instance().GetClothData(hero->dress_myroom_id),
                               Ref<MyHeroSelect>(this));
}

void MyHeroSelect::OnDressChange(int, std::int64_t costume) {
  Log::Debug(fmt::format("OnDressChange() dressID = {}", costume));
  SetSpineData(selectDressChabgeIndex, costume);
  isDressChange = true;
}

// ---- saving ---------------------------------------------------------------------------------------------------------
void MyHeroSelect::OnClickMyHeroChange() {
  Log::Debug("OnClickMyHeroChange()");
  if (isSaving) return;
  PlayCue(kSaveCue);
  TaskManager::StartCoroutine(ChangeMyHero(true));
}

void MyHeroSelect::OnClickMyHeroCancel() {
  Log::Debug(fmt::format("OnClickMyHeroCancel() isDressChange = {}", isDressChange));
  if (isDressChange && !isSaving) TaskManager::StartCoroutine(ChangeMyHero(false));
}

Task MyHeroSelect::ChangeMyHero(bool closeAfterwards) {
  isSaving = true;
  Finally done([this] { isSaving = false; });
  Answer<> saved;
  co_await APIManager::Get("my_room/set_my_hero", saved, {}, {{"unit_id_csv", ChosenHeroes()}});
  if (!saved.Given()) co_return;  // the choice stays on show, to be sent again

  co_await Common::SpineManager::instance()->myRoomScene->ReloadHeroes();
  if (closeAfterwards && GetObject().ActiveInTree()) PopUpManager::ClosePopUp(0);
}
