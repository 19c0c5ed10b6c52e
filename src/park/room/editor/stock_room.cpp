#include "park/room/editor/stock_room.h"

#include <algorithm>

#include "app/unity_android.h"
#include "home/web/support_popups.h"
#include "net/api_manager.h"
#include "net/records/park.h"
#include "park/room/deco_decoration_manager.h"
#include "park/room/editor/decoration_panel.h"
#include "park/room/editor/decoration_stock_list_node.h"
#include "ui/pop_up_manager.h"
#include "ui/ui_common_utility.h"

REGISTER(StockRoom, PopupUIBase, BackBtn, Close, OnClickAboutImportantNotationBtn, OnClickImportantNotationBtn)

namespace {
struct MainTab {
  int key;
  const char* label;
};

struct SubTab {
  int mainKey, key;
  const char* label;
  const char* icon;
};

constexpr int kNew = 0;
constexpr int kNewestShown = 12;
constexpr MainTab kMainTabs[] = {{kNew, "NEW"}, {1, "家具"}, {2, "インテリア"}, {3, "テーマ"}, {9, "その他"}};
constexpr SubTab kSubTabs[] = {
    {1, 11, "机", "desk"},         {1, 12, "椅子", "chair"},   {1, 13, "収納", "storage"}, {1, 14, "照明", "light"},
    {1, 19, "その他", "other"},    {2, 21, "雑貨", "goods"},   {2, 22, "植物", "plant"},   {2, 23, "衝立", "screen"},
    {2, 24, "ポスター", "poster"}, {2, 29, "その他", "other"}, {3, 31, "床", "floor"},     {3, 32, "壁紙", "wall"},
    {3, 39, "その他", "window"},   {9, 99, "その他", "other"},
};

void Label(Ref<Object> tab, const char* label) {
  for (auto& text : tab->AllBelow<Text>(WithHidden)) text->text = label;
}

void MarkTab(Ref<Object> tab, bool chosen) {
  UICommonUtility::ShowHideButton(tab, chosen);
  tab->Get<Button>()->interactable = !chosen;
}

void OpenLegalPage(Utility::URLManager::UrlType page) {
  PopUpManager::OpenPopUp<ImportantNotation>(PopUpManager::PopUpType::ImportantNotation)->Initialize(page);
}
}  // namespace

// ---- coming and going -----------------------------------------------------------------------------------------------
void StockRoom::OnCreate() {
  PopupUIBase::OnCreate();
  instance = this;
}

void StockRoom::OnEnable() {
  PopupUIBase::OnEnable();
  canvasGroup->interactive = true;
  if (popupParent) popupParent->outSideButton->GetObject().SetActive(true);
}

void StockRoom::OnDisable() {
  isPlacing = isClosing = creatingDeco = false;
  if (popupParent) popupParent->outSideButton->GetObject().SetActive(false);
}

void StockRoom::Show_() {
  if (instance) instance->Show();
}

void StockRoom::Hide_() {
  if (instance) instance->Close();
}

Task StockRoom::OnBusiness() {
  const bool isStock = type == Type::STOCK;
  titleText->text = isStock ? "デコレーション倉庫" : "デコレーションショップ";
  Child("Notes")->SetActive(!isStock);
  listResource = content->Parent()->Child(isStock ? "BaseNode" : "ShopItemNode");
  content->Get<Grid>()->cell = listResource->Get<Rect>()->size;

  co_await APIManager::Get("shop/get");
  CreateMainTabs();
  BackBtn();
}

// A popup over it takes its place, and must leave the blur behind when it goes.
void StockRoom::DoUpdate() {
  if (isPlaying || isClosing || !popupParent) return;
  constexpr float fadeSeconds = .12f;
  const float step = Clock::unscaledDelta / fadeSeconds;
  const bool covered = PopUpManager::GetOpenPopUpCount() > 0;
  canvasGroup->opacity = std::clamp(canvasGroup->opacity + (covered ? -step : step), 0.f, 1.f);
  if (BlurAnimator && BlurAnimator->State().name == "Out") BlurAnimator->Play("SwitchingIn", 0, 1);
}

void StockRoom::Close() {
  if (isPlaying || isClosing || !GetObject().Active()) return;
  isClosing = true;
  canvasGroup->interactive = false;
  Hide();
  UnityAndroid::ReleaseEscapeCallback({this, &StockRoom::Close});
}

void StockRoom::Place(Ref<Deco::DecorationData> record) {
  if (isClosing || std::exchange(isPlacing, true)) return;
  StartTask(CloseWhenPlaced(Deco::DecorationManager::PutMyRoomDeco(record)));
}

Task StockRoom::CloseWhenPlaced(TaskHandle loader) {
  co_await Until([this, loader] { return !loader.Running() && !isPlaying; });
  Close();
}

void StockRoom::OnClickAboutImportantNotationBtn() { OpenLegalPage(Utility::URLManager::UrlType::AgreementBtn); }

void StockRoom::OnClickImportantNotationBtn() { OpenLegalPage(Utility::URLManager::UrlType::CopyrightBtn); }

// ---- tabs -----------------------------------------------------------------------------------------------------------
void StockRoom::CreateMainTabs() {
  for (auto& old : lergeCategoryObject->Children()) DestroyNow(old);
  for (const MainTab& main : kMainTabs) {
    Ref<Object> tab = Copy(Templates::Get("prefabs/MyRoom/TabBtn"), lergeCategoryObject);
    tab->name = "Main" + std::to_string(main.key);
    Label(tab, main.label);
    MarkTab(tab, main.key == kNew);
    tab->Get<Button>()->clicked.Set({this, [this, key = main.key] { CreateSubCategory(key); }});
  }
}

void StockRoom::ShowMainTabs(bool shown) {
  lergeCategoryObject->SetActive(shown);
  subCategoryObject->SetActive(!shown);
  backBtn->SetActive(!shown);
}

void StockRoom::BackBtn() {
  ShowMainTabs(true);
  ShowList({});
}

void StockRoom::CreateSubCategory(int mainKey) {
  const SubTab* first = std::ranges::find(kSubTabs, mainKey, &SubTab::mainKey);
  if (first == std::end(kSubTabs) || creatingDeco) return;
  ShowMainTabs(false);
  const auto count = std::ranges::count(kSubTabs, mainKey, &SubTab::mainKey);
  for (int slot = 0; slot < subCategoryObject->ChildCount(); ++slot) {
    Ref<Object> tab = subCategoryObject->Child(slot);
    tab->SetActive(slot < count);
    if (slot >= count) continue;
    const SubTab& sub = first[slot];
    Label(tab, sub.label);
    tab->Get<Image>("Icon")->picture = Picture::Find(std::string("icons/deco_") + sub.icon);
    tab->Get<Button>()->clicked.Set({this, [this, slot, key = sub.key] { ChangeSubCategory(slot, key); }});
  }
  ChangeSubCategory(0, first->key);
}

void StockRoom::ChangeSubCategory(int slot, int subKey) {
  if (creatingDeco) return;
  for (auto& tab : subCategoryObject->Children()) MarkTab(tab, tab->Index() == slot);
  ShowList(subKey);
}

// ---- the list -------------------------------------------------------------------------------------------------------
StockRoom::Records StockRoom::Listed(std::optional<int> subKey) const {
  Records records;
  for (auto& record : Deco::DecorationManager::instance()->decoDataList) {
    const bool belongs = type == Type::STOCK ? record->IsHad() : record->InShop() && !record->IsHad();
    if (belongs && (!subKey || record->decotation->m_category == *subKey)) records.push_back(record);
  }
  std::ranges::stable_sort(records, std::greater(),
                           [](auto& record) { return record->userDecoration->created_at.ticks; });
  return records;
}

void StockRoom::ShowList(std::optional<int> subKey) {
  StopTasks("CreateDecoList");
  StartTask(CreateDecoList(Listed(subKey), type == Type::STOCK && !subKey ? kNewestShown : 0), "CreateDecoList");
}

// A cell for each decoration, one a frame. A limit of 0 is none.
Task StockRoom::CreateDecoList(Records records, int limit) {
  creatingDeco = true;
  for (auto& old : content->Children()) DestroyNow(old);
  content->GetAbove<ScrollView>()->Stop();
  content->Get<Rect>()->pos = {};

  std::vector<Records> groups;
  for (auto& record : records) {
    const auto group = std::ranges::find(groups, record->decotation, [](Records& all) { return all[0]->decotation; });
    if (group != groups.end())
      group->push_back(record);
    else if (limit <= 0 || std::ssize(groups) < limit)
      groups.push_back({record});
  }
  empty->SetActive(groups.empty());

  for (Records& group : groups) {
    Ref<Object> cell = Copy(listResource, content);
    cell->name = "Deco" + group[0]->PrefabName();
    cell->SetActive(true);
    cell->Get<DecorationStockListNode>()->Initialize(this, group);
    co_await NextFrame();
  }
  creatingDeco = false;
}
