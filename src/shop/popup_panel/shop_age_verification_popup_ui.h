#pragma once
#include "shop/shop_popup_ui_base.h"
class TemplateQueue;

// The date of birth on three drums. This one sends it to the player's profile, and keeps nothing on the device.
class ShopAgeVerificationPopupUI : public ShopPopupUIBase {
 public:
  FIELDS(MenuPanel, YearScrollRect, MonthScrollRect, DayScrollRect, TemplateGo)

  Ref<Object> MenuPanel;  // shown again when the player closes it; may be absent

  void Initialize(const ShopData&) override;
  void OnOkBtnClicked();
  void OnCloseBtnClicked() override;

 protected:
  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  // The numbers `first` to `last`: the first at position 1, the last at 0.
  struct Drum {
    Ref<ScrollView> view;
    int first = 1, last = 1;
    bool isScroll = false;     // the player has moved it
    bool isScrolling = false;  // it glides to its number

    void NoteMove() { isScroll = isScroll || !isScrolling; }

    int Value() const;
    float PositionOf(int value) const;
  };

  void OnYearScrollRectValueChanged(Vec2) { year.NoteMove(); }

  void OnMonthScrollRectValueChanged(Vec2) { month.NoteMove(); }

  void OnDayScrollRectValueChanged(Vec2) { day.NoteMove(); }

  void Fill(Drum&, int first, int last, int shown);
  Task Snap(Drum*);

  Ref<ScrollView> YearScrollRect, MonthScrollRect, DayScrollRect;
  Ref<Object> TemplateGo;
  Ref<TemplateQueue> dateQueue;
  Drum year, month, day;
};
