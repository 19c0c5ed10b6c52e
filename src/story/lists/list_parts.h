#pragma once
// What the lists of the story scene have in common.
#include "app/engine.h"

namespace StoryList {
// The count of new episodes on a node; none for 0. Its child 1 says "many", its child 2 the number.
void ShowBadge(Ref<Object> badge, int count);

// Of a hero's or an event's episodes, those that are open and have not been read.
template <class Section>
int CountNew(const std::vector<Section>& sections) {
  int count = 0;
  for (const Section& section : sections) count += !section.isLock && section.isNew;
  return count;
}

// The arrows of a strip point to where it goes on.
void ShowArrows(const ScrollView& strip, bool overflows, Ref<Object> left, Ref<Object> right);

// "プロローグ", "第1章".
std::string ChapterName(int chapter);

// Sends the side menu off; whoever called it hides the menu when the list beside it has left.
void SendOff(Ref<Animator> sideAnim);
}  // namespace StoryList

// An arrow at the end of a strip: a tap sets the strip gliding.
class StripArrow : public Component {
 public:
  FIELDS(strip, speed)
  void OnClick();

 private:
  Ref<ScrollView> strip;
  float speed = 0;  // units a second; it glides about half as far
};

// Pages side by side that are turned by a swipe or by arrows. The content only ever rests on a whole page.
class PagedList : public Component {
 public:
  FIELDS(content, teamScrollRect, arrowBtnRight, arrowBtnLeft)

  // A finger on an arrow does not drag the pages.
  void OnArrowDown();
  void OnArrowUp();

 protected:
  // Each frame: when the finger has let go at least `enough` away, on to the next page, else back.
  void FollowSwipe(float pageWidth, float enough);

  // From the page at rest by so many units, in a fifth of a second; nothing while it moves already.
  void MovePage(float by);

  // To that place of the content at once.
  void PlacePages(float x);

  // The nearest place at which the content may rest.
  virtual float Limit(float x) const { return x; }

  // A move begins, and has ended.
  virtual void OnMove(float /*by*/) {}

  virtual void OnRest() {}

  Ref<Rect> content;
  Ref<ScrollView> teamScrollRect;
  Ref<Button> arrowBtnRight, arrowBtnLeft;
  float oldPosX = 0, newPosX = 0;  // of the content: at rest, and where the finger has left it
  bool scrollFlg = false;          // it moves

 private:
  Task Glide(float target);
};
