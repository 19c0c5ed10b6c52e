#pragma once
#include "app/engine.h"
#include "net/records/names.h"
class StageRow;

// A row of stage cells that comes to rest on one of them, turned by a drag or by two arrows. Positions are those of
// the scroll view: 0 is the first cell, 1 the last, and an endless row goes on beyond both.
class BattleStageSelectUIBase : public Component {
 public:
  FIELDS(BattleSelectBg, StageScrollRect, StageTemplate, ArrowsGo)

  Ref<ScrollView> StageScrollRect;

  // Builds the cells anew.
  void Initialize(std::int64_t defaultQuestID, std::int64_t event);

  virtual void Clear();

  // The cell that the row rests on or has reached; -1 without cells.
  int CurrentStageIndex() const { return currentStageIndex; }

  void OnStageInfoBtnClicked(std::int64_t quest);

  // False: the stage cannot be entered.
  bool OnDeckSelectBtnClicked(const DB::Model::Quest& quest);

  void OnLeftArrowBtnClicked();
  void OnRightArrowBtnClicked();
  void OnStageScrollRectValueChanged();

 protected:
  void OnCreate() override;
  void OnUpdate() override;

  // Makes the cells, and returns the index of the one to begin with.
  virtual int doInitialize(std::int64_t defaultQuestID) = 0;

  // The end of the name of its background outside events.
  virtual const char* BackgroundID() const = 0;

  // currentStageIndex has changed.
  virtual void OnStageChanged() {}

  // The row has come to rest.
  virtual void OnRested() {}

  // A copy of the pattern at the end of the row, not initialised yet.
  Ref<Object> createStageGo(Ref<Object> pattern);

  Ref<Object> StageTemplate;
  std::vector<Ref<Object>> stageGoList;
  std::int64_t eventID = 0;
  int currentStageIndex = -1;

 private:
  Ref<StageRow> Row() const;
  float Position() const;
  void SetPosition(float position);

  int Count() const { return int(stageGoList.size()); }

  int getStageIndexByScrollRect(float position) const;

  // Where that cell rests. In an endless row the first and the last cell are one step apart.
  float getDeckScrollPosition(int index) const;

  void Snap();
  void TurnByArrow(int step);
  void MoveTo(float destination);
  Task moveDeckScrollRect(float destination);
  void onTimeLimitError();
  Task delayDoOnTimeLimitError();

  Ref<Image> BattleSelectBg;
  Ref<Object> ArrowsGo;             // shown with two cells or more
  float currentScrollPosition = 0;  // where the row rests, or is heading
  bool isScroll = false;            // a finger has moved it since the last release
  bool isScrollByArrow = false;
  TaskHandle moveScrollRectCoroutine;
};
