#include "story/lists/list_parts.h"

#include <fmt/format.h>

#include <cmath>

REGISTER(StripArrow, Component, OnClick)
REGISTER(PagedList, Component, OnArrowDown, OnArrowUp)

namespace StoryList {
void ShowBadge(Ref<Object> badge, int count) {
  constexpr int kMany = 100;
  badge->SetActive(count > 0);
  badge->Child(1)->SetActive(count >= kMany);
  badge->Child(2)->SetActive(count < kMany);
  badge->Child(2)->Get<Text>()->text = std::to_string(count);
}

void ShowArrows(const ScrollView& strip, bool overflows, Ref<Object> left, Ref<Object> right) {
  const float at = strip.Position().x;
  left->SetActive(overflows && at > .02f);
  right->SetActive(overflows && at < .98f);
}

std::string ChapterName(int chapter) { return chapter == 0 ? "プロローグ" : fmt::format("第{}章", chapter); }

void SendOff(Ref<Animator> sideAnim) {
  sideAnim->SetEnabled(true);
  sideAnim->Play("Out", 0, 0);
}
}  // namespace StoryList

void StripArrow::OnClick() { strip->velocity = {speed, 0}; }

void PagedList::OnArrowDown() { teamScrollRect->SetEnabled(false); }

void PagedList::OnArrowUp() { teamScrollRect->SetEnabled(true); }

void PagedList::PlacePages(float x) {
  content->pos.x = x;
  oldPosX = x;
  scrollFlg = false;
  teamScrollRect->Stop();
}

void PagedList::FollowSwipe(float pageWidth, float enough) {
  if (scrollFlg || Pointer::Held()) return;
  newPosX = content->pos.x;
  const float dragged = newPosX - oldPosX;
  if (std::abs(dragged) < .001f) return;
  MovePage(std::abs(dragged) >= enough ? std::copysign(pageWidth, dragged) : 0);
}

void PagedList::MovePage(float by) {
  if (scrollFlg) return;
  const float target = Limit(oldPosX + by);
  if (target == oldPosX && target == content->pos.x) return;
  OnMove(target - oldPosX);
  StartTask(Glide(target));
}

Task PagedList::Glide(float target) {
  constexpr float kSeconds = .2f;
  scrollFlg = true;
  teamScrollRect->inertia = false;

  // Also when the list is left in mid-move.
  Finally arrive([this, target] {
    if (!content) return;
    PlacePages(target);
    teamScrollRect->inertia = true;
    OnRest();
  });
  co_await Tween(content->pos.x, target, kSeconds, Ease::linear, {this, [this](float x) { content->pos.x = x; }});
}
