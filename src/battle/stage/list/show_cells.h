#pragma once
#include "battle/stage/list/stage_info_ui.h"

// A group of hero shows. It shows the group's quest of the difficulty that its list has chosen.
class HeroShowStageInfoUI : public StageInfoUI {
 public:
  FIELDS(NotOpenGo, ChallengeList, DifficultyIconGo, ConfirmationBtnGo, StrengthText, StageNameText, DetailText)

  void Initialize(std::int64_t quest) override;

  // stageDifficultyIndex: from 0.
  void UpdateHeroShowUI(int stageDifficultyIndex, std::int64_t event);

 protected:
  // Null: the group has no quest of that difficulty.
  virtual const DB::Model::Quest* getQuest(int stageDifficultyIndex) const;

 private:
  void ShowLock(bool locked, const std::string& reason);
  void initializeChallenge();

  // What has to be done first; it may be empty for the show of an event.
  std::string NotOpenMessage() const;

  Ref<Object> NotOpenGo;  // over the poster, with the children "1Line" and "2Line"
  std::vector<Ref<Object>> ChallengeList;
  Ref<Object> DifficultyIconGo, ConfirmationBtnGo;
  Ref<Text> StrengthText, StageNameText, DetailText;
  int groupId = 0;
};

// The show of an event.
class EventShowStageInfoUI : public HeroShowStageInfoUI {
 public:
  FIELDS()

  using HeroShowStageInfoUI::Initialize;
  void Initialize(std::int64_t event, std::int64_t quest);

 protected:
  const DB::Model::Quest* getQuest(int stageDifficultyIndex) const override;
  std::string getBattleImage() const override;

 private:
  std::int64_t eventID = 0;
};
