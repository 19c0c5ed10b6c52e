#pragma once
#include "ui/popup_ui_base.h"
class DecorationPanel;

namespace Deco {
class DecorationData;
}

// The window from which pieces are taken into the room: the newest ones first, or by category. As a shop it lists what
// is on sale and not owned yet.
class StockRoom : public PopupUIBase {
 public:
  MEMBER_ENUM(Type, STOCK, SHOP)
  FIELDS(titleText, lergeCategoryObject, subCategoryObject, backBtn, content, empty)
  using Records = std::vector<Ref<Deco::DecorationData>>;

  static inline Ref<StockRoom> instance;  // the one that woke last

  // The opener sets both.
  Ref<DecorationPanel> popupParent;
  Type type = Type::STOCK;

  // Nothing without a stock room.
  static void Show_();

  static void Hide_();

  Task OnBusiness() override;
  void DoUpdate() override;

  // Opens a main category, by the key of its tab, at its first sub-category.
  void CreateSubCategory(int mainKey);

  // `subKey` is an `m_category`.
  void ChangeSubCategory(int slot, int subKey);

  // To the main categories and the newest pieces.
  void BackBtn();

  // Takes a piece into the room and closes once it is there; until then it takes no other.
  void Place(Ref<Deco::DecorationData>);

  // Also gives back its entry of the back key.
  void Close();

  // It has been closed and is still on its way out.
  bool IsClosing() const { return isClosing; }

  // What the law wants to be said about paid things.
  void OnClickAboutImportantNotationBtn();

  void OnClickImportantNotationBtn();

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  void CreateMainTabs();
  void ShowMainTabs(bool shown);
  Records Listed(std::optional<int> subKey) const;
  void ShowList(std::optional<int> subKey);
  Task CreateDecoList(Records, int limit);
  Task CloseWhenPlaced(TaskHandle loader);

  Ref<Text> titleText;
  Ref<Object> lergeCategoryObject, subCategoryObject;  // the two rows of tabs
  Ref<Object> backBtn;
  Ref<Object> content;
  Ref<Object> empty;         // in place of a list without cells
  Ref<Object> listResource;  // the cell of this mode
  bool isPlacing = false, isClosing = false;
};
