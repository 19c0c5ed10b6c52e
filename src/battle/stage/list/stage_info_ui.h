#pragma once
#include "app/engine.h"
#include "net/records/names.h"

// One stage in a list: its poster, and the buttons for its information and for going on.
class StageInfoUI : public Component {
 public:
  FIELDS(StageBgImage)

  virtual void Initialize(std::int64_t quest);

  void OnStageInfoBtnClicked();
  void OnConfirmationBtnClicked();

  // Goes on with the tutorial's stage, whichever this cell shows.
  void TutorialOnConfirmationBtnClicked();

  std::int64_t QuestID() const { return questID; }

 protected:
  // The path of its poster.
  virtual std::string getBattleImage() const;

  const DB::Model::Quest& Quest() const;

  // The quest's poster, or this one when it names none.
  int ImageID(int otherwise) const;

  void LoadPoster();

  std::int64_t questID = 0;

 private:
  Ref<Image> StageBgImage;
};
