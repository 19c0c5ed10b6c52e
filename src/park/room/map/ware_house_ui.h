#pragma once
#include "park/room/decoration_manager.h"
#include "ui/pop_up_base.h"
class TemplateQueue;

namespace UICommonUtility {
// ▲ ▼, as for the rows of a table.
std::string GetSortingOrderString(ItemSortingOrder order);
}  // namespace UICommonUtility

// The catalogue of all decorations, by category: "Prefabs/MyRoom/WareHouse". It goes with the placement over the map;
// the room's editor has the StockRoom instead.
class WareHouseUI : public PopUpBase {
 public:
  MEMBER_ENUM(decoFlowType, NEW, CATERGORY, FURNITURE, INTERIOR, THEME, OTHERS, DESK, CHAIR, STORAGE, LIGHT,
              FURNITURE_OTHERS, GOODS, PLANT, SCREEN, INTERIOR_OTHERS, FLOOR, PAPER, THEME_OTHERS)
  FIELDS(DecorationContentRoot, DecorationTemplate, DecorationScrollRect, WareHouseGo, DecorationGo,
         DecoTabLargeCategory, DecoTabBackBtn, DecoTabFurniture, DecoTabInterior, DecoTabTheme, sortingType)

  decoFlowType flowType = decoFlowType::CATERGORY;
  ItemSortingOrder sortingType = ItemSortingOrder::ASCEND;
  std::uint64_t SelectedSortingFilter = 0;  // the marks of DecorationSortingUI; they do not narrow the list
  std::vector<const DecorationData*> listDecorationData;

  // Builds the list anew.
  void CreateDecorationItem();

  // The icon of its category; none when the program has none.
  static Shared<Picture> getOrCreateDecorationSprite(const DecorationData&);

  // ---- popups in its place ----
  void ShowDecorationInfo(const DecorationData&, bool backToWareHouse);
  void ShowResumeBattleUI();
  void OnClickWareButton();
  void OnClickMyHero();

  // ---- tabs ----
  // Nothing for the present one.
  void onDecoFlowTypeBtnClicked(decoFlowType);

  void OnNewBtnClicked() { onDecoFlowTypeBtnClicked(decoFlowType::NEW); }

  void OnOtherBtnClicked() { onDecoFlowTypeBtnClicked(decoFlowType::OTHERS); }

  void OnFurnitureBtnClicked() { OnDeskBtnClicked(); }

  void OnInteriorBtnClicked() { OnGoodsBtnClicked(); }

  void OnThemeBtnClicked() { OnFloorBtnClicked(); }

  void OnDeskBtnClicked() { onDecoFlowTypeBtnClicked(decoFlowType::DESK); }

  void OnChairBtnClicked() { onDecoFlowTypeBtnClicked(decoFlowType::CHAIR); }

  void OnStorageBtnClicked() { onDecoFlowTypeBtnClicked(decoFlowType::STORAGE); }

  void OnLightBtnClicked() { onDecoFlowTypeBtnClicked(decoFlowType::LIGHT); }

  void OnFurnitureOtherBtnClicked() { onDecoFlowTypeBtnClicked(decoFlowType::FURNITURE_OTHERS); }

  void OnGoodsBtnClicked() { onDecoFlowTypeBtnClicked(decoFlowType::GOODS); }

  void OnPlantBtnClicked() { onDecoFlowTypeBtnClicked(decoFlowType::PLANT); }

  void OnScreenBtnClicked() { onDecoFlowTypeBtnClicked(decoFlowType::SCREEN); }

  void OnInteriorOtherBtnClicked() { onDecoFlowTypeBtnClicked(decoFlowType::INTERIOR_OTHERS); }

  void OnFloorBtnClicked() { onDecoFlowTypeBtnClicked(decoFlowType::FLOOR); }

  void OnPaperBtnClicked() { onDecoFlowTypeBtnClicked(decoFlowType::PAPER); }

  void OnThemeOtherBtnClicked() { onDecoFlowTypeBtnClicked(decoFlowType::THEME_OTHERS); }

  void OnDecorationBackTabClicked() { onDecoFlowTypeBtnClicked(decoFlowType::CATERGORY); }

 protected:
  void OnEnable() override;
  void OnDestroy() override;

 private:
  void Rebuild();
  Task ShowAgain();
  std::uint64_t getDecorationMask() const;
  void FillCell(Ref<Object> cell, const DecorationData&);
  void OpenContent(Ref<Object> content, Callback<void()> close = {}, Callback<void()> ok = {});

  Ref<Object> DecorationContentRoot, DecorationTemplate;
  Ref<ScrollView> DecorationScrollRect;
  Ref<Object> WareHouseGo, DecorationGo;  // the catalogue, and the details of one decoration
  Ref<Object> DecoTabLargeCategory, DecoTabBackBtn, DecoTabFurniture, DecoTabInterior, DecoTabTheme;
  Ref<TemplateQueue> decoQueue;
};

// The warehouse's panel of check marks; mark n is bit n of its SelectedSortingFilter.
class DecorationSortingUI : public Component {
 public:
  FIELDS(WareHouseUI, DecorationTypeBtnGoList)
  std::vector<Ref<Object>> DecorationTypeBtnGoList;  // each mark is the child of its button

  // Nothing for an object that is none of the marks.
  void OnDecorationTypeBtnClicked(Ref<Object> mark);

  void OnCloseBtnClicked();

 protected:
  void OnEnable() override;

 private:
  Ref<::WareHouseUI> WareHouseUI;
};
