#pragma once
#include "battle/stage/list/stage_info_ui.h"

// A raid, with its level and the time that is left.
class SortieStageInfoUI : public StageInfoUI {
 public:
  FIELDS(StageNameText, LvText, RemainginTimeText)

  void Initialize(std::int64_t quest) override;

 private:
  void updateRemainTime();
  void ChangeTextColorByDifficulty();

  Ref<Text> StageNameText, LvText, RemainginTimeText;
};

// A boss of an event: locked until the points suffice, then called with tickets, then fought.
class EventSortieStageInfoUI : public StageInfoUI {
 public:
  FIELDS(OpenCondtionText, SortieTitleText, RepelBtnGo, AppearanceBtnGo, DifficultyIconGo)

  using StageInfoUI::Initialize;
  void Initialize(std::int64_t event, std::int64_t quest);

  // Asks whether to spend the tickets, or offers the way to earn them.
  void OnAppearanceBtnClicked();

 protected:
  std::string getBattleImage() const override;

 private:
  void onAppearance();
  void onUseBattleTicketSuccessful();
  void onGoQuest();

  Ref<Text> OpenCondtionText;  // its parent is the lock
  Ref<Text> SortieTitleText;
  Ref<Object> RepelBtnGo, AppearanceBtnGo, DifficultyIconGo;
  std::int64_t eventID = 0;
};

// The special boss of an event, who comes by himself and stays for a while.
class EventSpecialBossStageInfoUI : public StageInfoUI {
 public:
  FIELDS(BossNameText, BossLvText, RemainingTimeText, RepelBtnGo)

  using StageInfoUI::Initialize;
  void Initialize(std::int64_t event, std::int64_t quest);

  void OnRepelBtnClicked();

 protected:
  std::string getBattleImage() const override;

 private:
  bool CanBeFought() const;
  void updateRemainTime();

  Ref<Text> BossNameText;
  Ref<Text> BossLvText, RemainingTimeText;  // their parents are shown while he is there
  Ref<Object> RepelBtnGo;
  std::int64_t eventID = 0;
};
