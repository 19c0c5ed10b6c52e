#pragma once
#include <map>
#include "app/singleton.h"
#include "battle/sim/quest/quest_data.h"

// The waves of every quest, ready to be fought, and what the next battle is: fill these fields, then change to
// BattleScene.
class QuestDataManager : public Singleton<QuestDataManager> {
 public:
  // The tutorial's two battles stand in no master table.
  static constexpr int TUTORIAL_QUEST_ID = 2000, SORTIE_TUTORIAL_QUEST_ID = 2001;

  std::int64_t CurrentStageInst = 0;  // the quest
  std::int64_t CurrentEventID = 0;    // 0 outside events
  int CurrentDeckIndex = 0;           // from 0
  bool IsTutorial = false;
  bool UseBattleSaveData = false;  // go on with the saved battle

  // Null for none. Sorties and event bosses are built anew, at the level that the player has reached. What an
  // earlier call gave may be gone after this one.
  QuestData* GetQuestData(std::int64_t stageID);

  // Builds all quests, once; while IsTutorial is set, the tutorial's in their place.
  void CreateQuestData();

  // Of all quests that are built.
  std::vector<std::string> GetAllQuestsName() const;

  // Puts the tutorial's enemies into the table of cards.
  void CreateTutorialCardData();

  // Puts the tutorial's battles into the table of quests, and takes them out again.
  void AddTempQuest();
  void RemoveTempQuest();

  std::map<std::int64_t, QuestData> QuestDataDict;

 protected:
  void init() override;

 private:
  void createTutorialQuestData();
};
