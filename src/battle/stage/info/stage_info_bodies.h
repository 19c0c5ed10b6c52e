#pragma once
#include "app/engine.h"
#include "net/records/names.h"

// What a stage holds: the team and element that it favours, its difficulty, its drops and its trap.
class StageInfoBaseUI : public Component {
 public:
  FIELDS(TeamIconGo, NoTeamGo, PropertyGo, NoPropertyGo, FavorablePropertyText, TrapGo, ItemTemplate, ItemRoot,
         NoItemTextGo, DifficultyIconGo)

  virtual void Initialize(const DB::Model::Quest& quest);
  void OnCloseBtnClicked();

 private:
  void initializeItem(const DB::Model::Quest& quest);
  void initializeTrap(const DB::Model::Quest& quest);

  Ref<Object> TeamIconGo, NoTeamGo;      // children "TeamIcon2" …
  Ref<Object> PropertyGo, NoPropertyGo;  // children "Attr01" …
  Ref<Text> FavorablePropertyText;
  Ref<Object> TrapGo;  // children "NoTrapText", "TitleText", "Text"
  Ref<Object> ItemTemplate, ItemRoot, NoItemTextGo;
  Ref<Object> DifficultyIconGo;
};

// For sorties and the bosses of events.
class SortieStageInfo : public StageInfoBaseUI {
 public:
  FIELDS(BossNameText, LvText, PosterImage)

  void Initialize(const DB::Model::Quest& quest) override;

 private:
  Ref<Text> BossNameText, LvText;
  Ref<Image> PosterImage;
};

// For shows, with their challenges and the prize for meeting all of them.
class HeroShowStageInfo : public StageInfoBaseUI {
 public:
  FIELDS(StageTitleGo, ChallengeCompleteGo, ChallengeGoList)

  void Initialize(const DB::Model::Quest& quest) override;

 private:
  void initializeChallengeList(const DB::Model::Quest& quest);

  Ref<Object> StageTitleGo, ChallengeCompleteGo;
  std::vector<Ref<Object>> ChallengeGoList;  // children "On", "Off", "Text"
};

// ---- further bodies, for windows that lay challenges and trap out in their own way ----

struct ChallengeItemInfo {
  FIELDS(Info, CheckGo, UnCheckGo)
  Ref<Text> Info;
  Ref<Object> CheckGo, UnCheckGo;
};

// With a checklist of challenges.
class StageInfoWithChallengeUI : public StageInfoBaseUI {
 public:
  FIELDS(ChallengeItemList, ChallengeClearGo)

  void Initialize(const DB::Model::Quest& quest) override;

 private:
  std::vector<ChallengeItemInfo> ChallengeItemList;
  Ref<Object> ChallengeClearGo;
};

// With the checklist and the trap in words.
class StageInfoAllUI : public StageInfoWithChallengeUI {
 public:
  FIELDS(DistressTrapText, DistressTrapInfoText)

  void Initialize(const DB::Model::Quest& quest) override;

 private:
  Ref<Text> DistressTrapText, DistressTrapInfoText;
};

// With the trap in words.
class StageInfoWithDistressTrapUI : public StageInfoBaseUI {
 public:
  FIELDS(DistressTrapText, DistressTrapInfoText)

  void Initialize(const DB::Model::Quest& quest) override;

 private:
  Ref<Text> DistressTrapText, DistressTrapInfoText;
};

// The same, for stages that have no challenges.
class StageInfoNoChallengeUI : public StageInfoWithDistressTrapUI {
 public:
  FIELDS()
};
