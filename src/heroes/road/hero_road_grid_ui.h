#pragma once
#include "cards/card_data_manager.h"

class HeroRoadPanel;

// One square of the board. It lights up by itself when the card's open index reaches it.
class HeroRoadGridUI : public Component {
 public:
  FIELDS(HeroRoadPanel, HeroRoadSquareParentGo, FinishGo, SelectedGoList, gridGrupCanvas)

  // The board that gets its taps.
  void SetBaseComponent(Ref<::HeroRoadPanel> parent);

  // Shows the square after that one: 0 is the first after the start.
  void Initialize(const DB::UserCard*, int gridIndex);

  // The closed face gives way to the open one.
  Task OnOpenGrid(bool playFinGoAnim);

  // Stamps it as open.
  void PlayFinAnim();

  // Chosen, it lets a second tap through to the scenery.
  void SetSelectInAnimation();

  void OnUnSelectGrid();

  // The card cannot reach it yet.
  void SetUnableAnimaiton();

  bool IsUnable() const { return unable_; }

  // False: taps go through it.
  void SetBlockRaCast(bool enable);

  // The template of its kind; none for the bloom.
  static Ref<Object> GetGetResourceRaodData(const HeroRoadData::GridData&);

  // "HP+50", "VOICE".
  static std::string GetRoadInfoString(const HeroRoadData::GridData&);

  bool IsPlayAnim = false;  // it is lighting up

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  void ShowSelection(bool selected);
  void PlayOnSquare(const char* state);
  void onCardInfoChanged(std::int64_t userCardID, CardDataManager::CardOperation);

  Ref<::HeroRoadPanel> HeroRoadPanel;
  Ref<Object> HeroRoadSquareParentGo;       // holds the copy of that template
  Ref<Object> FinishGo;                     // the stamp
  std::vector<Ref<Object>> SelectedGoList;  // shown while it is chosen
  Ref<Object> gridGrupCanvas;               // its group decides whether it takes taps

  int gridIndex = 0;
  bool unable_ = false;
  Ref<Object> squareObj;
  Ref<Animator> squareAnimator, selectAnimator;
};
