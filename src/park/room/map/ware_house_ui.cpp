#include "park/room/map/ware_house_ui.h"

#include <algorithm>

#include "app/common_utility.h"
#include "app/scenes.h"
#include "app/task_manager.h"
#include "app/template_queue.h"
#include "assets/asset_bundle_manager.h"
#include "battle/sim/battle_utility.h"
#include "battle/sim/quest/quest_data_manager.h"
#include "net/records/park.h"
#include "net/table_manager.h"
#include "park/room/editor/decoration_popups.h"
#include "park/room/my_hero_select.h"
#include "park/stage/my_room_utility.h"
#include "ui/showing.h"
#include "ui/ui_common_utility.h"

REGISTER(WareHouseUI, PopUpBase, OnClickWareButton, OnClickMyHero, OnNewBtnClicked, OnOtherBtnClicked,
         OnFurnitureBtnClicked, OnInteriorBtnClicked, OnThemeBtnClicked, OnDeskBtnClicked, OnChairBtnClicked,
         OnStorageBtnClicked, OnLightBtnClicked, OnFurnitureOtherBtnClicked, OnGoodsBtnClicked, OnPlantBtnClicked,
         OnScreenBtnClicked, OnInteriorOtherBtnClicked, OnFloorBtnClicked, OnPaperBtnClicked, OnThemeOtherBtnClicked,
         OnDecorationBackTabClicked)
REGISTER(DecorationSortingUI, Component, OnCloseBtnClicked)

std::string UICommonUtility::GetSortingOrderString(ItemSortingOrder order) {
  const bool ascending = order == ItemSortingOrder::ASCEND;
  return GetSortingOrderString(ascending ? TableDataSortingOrder::ASCEND : TableDataSortingOrder::DESCEND);
}

namespace {
using Flow = WareHouseUI::decoFlowType;
using Main = DecorationMainType;
using Sub = DecorationSubType;

enum Row { kMainRow, kFurnitureRow, kInteriorRow, kThemeRow };

// What a flow shows: a row of tabs, the part of the chosen tab's name, and the category if it is a single one.
struct FlowView {
  Row row;
  std::string_view tab = {};
  std::optional<Sub> sub = {};
};

// In the order of the flows.
constexpr FlowView kFlows[] = {
    {kMainRow, "Other"},
    {kMainRow},
    {kFurnitureRow},
    {kInteriorRow},
    {kThemeRow},
    {kMainRow, "Other"},
    {kFurnitureRow, "Desk", Sub::DESK},
    {kFurnitureRow, "Chair", Sub::CHAIR},
    {kFurnitureRow, "Storage", Sub::STORAGE},
    {kFurnitureRow, "Light", Sub::LIGHT},
    {kFurnitureRow, "Other", Sub::FURNITURE_OTHERS},
    {kInteriorRow, "Sundries", Sub::GOODS},
    {kInteriorRow, "Plant", Sub::PLANT},
    {kInteriorRow, "Screen", Sub::SCREEN},
    {kInteriorRow, "Other", Sub::INTERIOR_OTHERS},
    {kThemeRow, "Sundries", Sub::FLOOR},
    {kThemeRow, "Plant", Sub::PAPER},
    {kThemeRow, "Other", Sub::THEME_OTHERS},
};

const FlowView* ViewOf(Flow flow) { return std::size_t(flow) < std::size(kFlows) ? &kFlows[int(flow)] : nullptr; }
}  // namespace

// The base plays "In" on its animator and on the blur.
void WareHouseUI::OnEnable() {
  PopUpBase::OnEnable();
  WareHouseGo->SetActive(true);
  flowType = Flow::CATERGORY;
  Rebuild();
}

void WareHouseUI::OnDestroy() {
  if (decoQueue) decoQueue->RemoveAllGo();
  Destroy(decoQueue);
}

void WareHouseUI::onDecoFlowTypeBtnClicked(Flow wanted) {
  if (std::exchange(flowType, wanted) != wanted) Rebuild();
}

void WareHouseUI::Rebuild() {
  const FlowView* view = ViewOf(flowType);
  const Ref<Object> rows[] = {DecoTabLargeCategory, DecoTabFurniture, DecoTabInterior, DecoTabTheme};
  for (auto& row : rows) row->SetActive(view && row == rows[view->row]);
  DecoTabBackBtn->SetActive(view && view->row != kMainRow);
  if (view)
    for (auto& tab : rows[view->row]->Children())
      UICommonUtility::ShowHideButton(tab, !view->tab.empty() && NameHas(tab, view->tab));
  CreateDecorationItem();
}

std::uint64_t WareHouseUI::getDecorationMask() const {
  switch (flowType) {
    case Flow::NEW: return DecorationManager::GetDeocorationTypeMask(Main::NEW);
    case Flow::CATERGORY: return ~std::uint64_t(0);
    case Flow::FURNITURE: return DecorationManager::GetDeocorationTypeMask(Main::FURNITURE);
    case Flow::INTERIOR: return DecorationManager::GetDeocorationTypeMask(Main::INTERIOR);
    case Flow::THEME: return DecorationManager::GetDeocorationTypeMask(Main::THEME);
    case Flow::OTHERS:
      return DecorationManager::GetDeocorationTypeMask(
          {Sub::FURNITURE_OTHERS, Sub::INTERIOR_OTHERS, Sub::THEME_OTHERS});
    default:
      const FlowView* view = ViewOf(flowType);
      return view ? DecorationManager::GetDeocorationTypeMask(std::vector{*view->sub}) : 0;
  }
}

void WareHouseUI::CreateDecorationItem() {
  constexpr int firstCells = 10;
  if (!decoQueue) decoQueue = new TemplateQueue(DecorationTemplate, firstCells);
  UICommonUtility::EnqueueAllChilds(*decoQueue, DecorationContentRoot);
  DecorationScrollRect->Stop();
  DecorationContentRoot->Get<Rect>()->pos = {};
  listDecorationData = DecorationManager::instance().GetDocrationListBySorting(sortingType, getDecorationMask());
  for (const DecorationData* piece : listDecorationData) {
    Ref<Object> cell = decoQueue->DequeueGo();
    cell->SetParent(DecorationContentRoot, Keep::Nothing);
    FillCell(cell, *piece);
  }
}

void WareHouseUI::FillCell(Ref<Object> cell, const DecorationData& piece) {
  cell->Get<Text>("Name")->text = piece.DecorationName;
  cell->Get<Image>("Category")->picture = getOrCreateDecorationSprite(piece);
  AssetBundleManager::GetDecoImage(std::to_string(piece.DecorationID), "M", cell->Get<Image>("Image"));
  cell->Get<Button>()->clicked.Set({this, [this, shown = &piece] { ShowDecorationInfo(*shown, true); }});
}

Shared<Picture> WareHouseUI::getOrCreateDecorationSprite(const DecorationData& piece) {
  return Picture::Find(MyRoomUtility::GetDecorationImagePath(piece));
}

// ---- popups in its place --------------------------------------------------------------------------------------------
void WareHouseUI::OpenContent(Ref<Object> content, Callback<void()> close, Callback<void()> ok) {
  Open(close, ok, content);
  WareHouseGo->SetActive(false);
}

void WareHouseUI::ShowDecorationInfo(const DecorationData& piece, bool backToWareHouse) {
  const DB::Decoration* master = TableManager<DB::Decoration>::Get(std::int64_t(piece.DecorationID));
  if (!master) return;
  // The close action runs before the object is switched off.
  const auto comeBack = [this] { TaskManager::StartCoroutine(ShowAgain()); };
  OpenContent(DecorationGo, backToWareHouse ? Callback<void()>{this, comeBack} : Callback<void()>());
  DecorationGo->Get<DecorationInfoUI>()->Initialize(*master, backToWareHouse);
}

Task WareHouseUI::ShowAgain() {
  co_await NextFrame();
  Show();
}

void WareHouseUI::OnClickWareButton() { OpenContent(Child("Popup/StockRoom")); }

void WareHouseUI::OnClickMyHero() {
  Ref<Object> content = Child("Popup/MyFavoriteHeroChange");
  OpenContent(content);
  content->Get<MyHeroSelect>()->InitData();
}

void WareHouseUI::ShowResumeBattleUI() {
  const auto giveUp = [] { CommonUtility::Delete(BattleUtility::GetBattleSaveFilePath()); };
  const auto resume = [] {
    QuestDataManager::instance().UseBattleSaveData = true;
    AppSceneManager::ChangeScene<BattleScene>();
  };
  OpenContent(Child("Popup/ResumeBattle"), {this, giveUp}, {this, resume});
}

// ---- the check marks ------------------------------------------------------------------------------------------------
void DecorationSortingUI::OnEnable() {
  for (int bit = 0; Ref<Object> mark : DecorationTypeBtnGoList) {
    mark->SetActive(WareHouseUI->SelectedSortingFilter >> bit++ & 1);
    mark->Parent()->Get<Button>()->clicked.Set({this, [this, mark] { OnDecorationTypeBtnClicked(mark); }});
  }
}

void DecorationSortingUI::OnDecorationTypeBtnClicked(Ref<Object> mark) {
  const auto found = std::ranges::find(DecorationTypeBtnGoList, mark);
  if (found == DecorationTypeBtnGoList.end()) return;
  const std::uint64_t bit = std::uint64_t(1) << (found - DecorationTypeBtnGoList.begin());
  std::uint64_t& filter = WareHouseUI->SelectedSortingFilter;
  filter = mark->Active() ? filter & ~bit : filter | bit;
  mark->SetActive(!mark->Active());
}

void DecorationSortingUI::OnCloseBtnClicked() {
  WareHouseUI->CreateDecorationItem();
  GetObject().SetActive(false);
}
