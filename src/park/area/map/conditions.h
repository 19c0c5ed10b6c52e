#pragma once
#include "app/engine.h"

// Popup Conditions, in its short form: the one thing that opens something.
class Conditions : public Component {
 public:
  MEMBER_ENUM(ConditionType, Story, FerrisWheel, BattleSkip, Episode, Voice)
  FIELDS(titleObject, detail, detailText)

  void Set(ConditionType type);

 private:
  Ref<Object> titleObject;  // a child for each type
  Ref<Text> detail;
  std::vector<std::string> detailText{"", "・遊園地RANK D 以上", "", "", ""};
};
