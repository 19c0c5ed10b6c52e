#pragma once
// Rows and controllers of the recycling lists in the popups of an area.
#include "ui/infinite_scroll.h"

// A level of the area, with its bonus.
class CommonAreaListNode : public IScrollNode {
 public:
  FIELDS(lvNum, descript, currentBase, otherBase)
  void UpdateItem(int count) override;

 private:
  Ref<Text> lvNum, descript;
  Ref<Object> currentBase;  // on levels that are reached; its second child marks the present one
  Ref<Object> otherBase;    // on all but the present one
};

// A line about an attraction: the bonus of a level, or a thing that was received.
class CommonAreaTextNode : public IScrollNode {
 public:
  MEMBER_ENUM(NodeType, AttractionBonus, TimeAttractionStok, TimeAttractionBonus)
  FIELDS(descript, lvNum, ItemType)
  void UpdateItem(int count) override;

 private:
  Ref<Text> descript;
  Ref<Text> lvNum;  // may be absent
  NodeType ItemType = NodeType::AttractionBonus;
};

class CommonAreaListNodeControllerInfinite : public BaseScrollControllerInfinite {
 public:
  FIELDS()

  CommonAreaListNodeControllerInfinite() { maxCount = 10; }
};

// Always three lines.
class CommonAreaTextNodeControllerInfinite : public BaseScrollControllerInfinite {
 public:
  FIELDS()
  static constexpr int max = 3;

  CommonAreaTextNodeControllerInfinite() { maxCount = max; }

  void SetMaxCount(int) = delete;
};
