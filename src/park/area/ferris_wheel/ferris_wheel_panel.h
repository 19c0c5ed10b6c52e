#pragma once
#include <map>

#include "app/panel_base.h"
#include "park/area/ferris_wheel/ferris_wheel_scroll_view.h"

namespace FerrisWheel {
class KisekiUI;
}

namespace Utility {
class CompletionCounter;
}

// Fills the wheel with the player's gondolas, and tells the part below it which one is at the top.
class FerrisWheelPanel : public AppFw::PanelBase {
 public:
  FIELDS(scrollView, uiObj, kisekiUI, timeObjList, arrowObjList, attention)

  // The preference that holds the hero shown last.
  static constexpr const char* GONDORA_UNIT_ID = "gondra_unit_id";

  Task DoAwake() override;
  Task OnBusiness() override;
  void DoUpdate() override;

  // The arrows: turns the wheel by so many gondolas.
  void AddIndex(int value);

  // Any index as one of a list of that length, counted round; unchanged for an empty list.
  static int GetLoopIndex(int index, int length);

 private:
  using Pictures = std::map<int, Shared<Picture>>;

  void ShowTimeOfDay();
  void LoadPictures(Ref<Utility::CompletionCounter> loads);
  static Task LoadInto(Ref<FerrisWheelPanel> panel, Pictures FerrisWheelPanel::* pictures, int key, std::string path,
                       Ref<Utility::CompletionCounter> loads);
  void Build();
  void ShowGondola(int index);
  void OnMoveChanged(bool moves);

  Ref<FerrisWheel::FerrisWheelScrollView> scrollView;
  std::vector<Ref<Object>> uiObj;  // shown while the wheel stands still
  Ref<FerrisWheel::KisekiUI> kisekiUI;
  std::vector<Ref<Object>> timeObjList, arrowObjList;  // noon and night
  Ref<Object> attention;

  int UnitIndex = 0;  // the gondola to begin with
  std::vector<FerrisWheel::FerrisWheelCellDto> cellList;
  bool preMove = false;
  bool firstMoveFlg = true;  // the next movement is silent
  Pictures unitTexDic;       // by cell
  Pictures gondoraDic;       // by team
};
