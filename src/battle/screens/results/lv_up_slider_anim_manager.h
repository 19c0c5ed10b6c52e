#pragma once
#include <list>
#include "app/engine.h"

// A gauge that fills, and begins anew at the end of each level. Values are points within the present level.
struct LvUpSliderAnim {
  using Listener = Callback<void(LvUpSliderAnim&)>;

  Ref<Image> SliderImage;  // a level-up may move on to another one
  float StartValue = 0;
  float RemainingValue = 0;  // where it will end, counted from the beginning of the present level
  float MaxValue = 0;        // the level's width; a level-up sets that of the next
  float GetValue = 0;        // the whole gain
  float CurrnetValue = 0;
  int OriLv = 0, CurrentLv = 0;
  float TimeLimit = 0;     // seconds
  float ElapsedValue = 0;  // of the gain
  Listener OnLvValueChangedCallback, OnLvUpCallback, OnFinCallback;

  void SetSliderValue(float value);
  float GetSliderValue() const;
};

// A number that counts from one value to another.
struct NumAnim {
  using Listener = Callback<void(NumAnim&)>;

  int StartValue = 0, EndValue = 0, CurrentValue = 0;
  float TimeLimit = 0, TimeElapsed = 0;
  Listener OnValueChangedCallback, OnFinCallback;
};

// Drives the gauges and numbers of a result screen. A tap brings all of them to their end.
class LvUpSliderAnimManager : public Component {
 public:
  FIELDS()

  // Without a gain nothing happens, and nobody is called.
  void AddLvUpSliderAnim(Ref<Image> sliderImage, int oriLv, float startValue, float maxValue, float getValue,
                         float timeLimit, LvUpSliderAnim::Listener onValueChange = {},
                         LvUpSliderAnim::Listener onLvUp = {}, LvUpSliderAnim::Listener onFin = {});

  // Likewise when both values are the same.
  void AddNumAnim(int startValue, int endValue, float timeLimit, NumAnim::Listener onValueChanged,
                  NumAnim::Listener onFin = {});

  // False holds everything where it is.
  void SetIsUpdate(bool isUpdate) { stopRefresh = !isUpdate; }

  // Runs whenever the last gauge has ended.
  void SetUpdateFin(Callback<void()> callback) { updateFinCallback = callback; }

  // A gauge or a number has not ended yet.
  bool IsRunning() const { return !lvUpSliderAnimList.empty() || !numAnimList.empty(); }

 protected:
  void OnUpdate() override;

 private:
  std::list<LvUpSliderAnim> lvUpSliderAnimList;  // lists, because listeners add to them while they hold an entry
  std::list<NumAnim> numAnimList;
  Callback<void()> updateFinCallback;
  bool stopRefresh = false;
};
