#pragma once
#include "app/engine.h"
#include "net/records/names.h"

// The album's page of the pictures that the player has seen in stories, a tab for each kind of story.
class StillList : public Component {
 public:
  MEMBER_ENUM(StillType, NONE, Main, Hero, Event)  // DB::Still::story_type
  FIELDS(noStillDataText, mainStoryTab, heroStoryTab, eventStoryTab)

  Callback<void(DB::Still&)> OpenEvent;  // what a tap on a picture does

  // Shows that tab; the present one only scrolls to its top.
  void OpenStillList(StillType type);

  void ChengeTab(StillType type) { OpenStillList(type); }

  void OnStillThumbnailClick(std::int64_t stillId);

 private:
  void FillCell(std::size_t index, Ref<Object> cell);

  Ref<Object> noStillDataText;
  Ref<Object> mainStoryTab, heroStoryTab, eventStoryTab;
  std::vector<DB::Still*> stillMaster;
  StillType nowType = StillType::NONE;
};

// One cell of that page.
class StillIcon : public Component {
 public:
  FIELDS(stillList, image)

  void Set(const DB::Still& still);
  void OnClick();

 private:
  Ref<StillList> stillList;
  Ref<Image> image;
  std::int64_t stillId_ = 0;
};

// One picture in full size; a tap closes it.
class StillView : public Component {
 public:
  FIELDS(stillViewImg)
  Callback<void()> CloseEvent;

  void Set(const DB::Still& still);

  void OnClick() { CloseEvent(); }

 private:
  Ref<Image> stillViewImg;
};
