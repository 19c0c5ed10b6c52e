#include "cards/widgets/common_card_base.h"

#include <fmt/format.h>

#include "assets/latest_load.h"
#include "cards/card_status.h"
#include "cards/widgets/card_parts.h"
#include "net/records/cards.h"
#include "net/records/player.h"
#include "ui/resources_ui_sprite_utility.h"

REGISTER(CommonCardBase, Component)

using namespace CardParts;

namespace {
constexpr int kLimitBreakIcons = 4;
constexpr const char* kAllIconsClip = "Ani_Common_LimitBreakIconAllOn";

std::string IconClip(int index, const char* what) {
  return fmt::format("Ani_Common_LimitBreakIcon0{}{}", index + 1, what);
}
}  // namespace

void CommonCardBase::Set(DB::Card* card, DB::UserCard* own, const Deck*, SceneFilter scene, AccessoriesFilter, bool) {
  CardMaster = card;
  UserCard = own;
  HideChildren(accessoriesBase);
  LightIcons(limitBreak, 0);
  if (!card) return;

  CardId = card->id;
  LatestLoad::Cancel(cardImage);
  cardImage->SetEnabled(false);  // until its picture has come
  if (card->elem != -1) {
    _attrIconImage->picture = ResourcesUiSpriteUtility::LoadAttrIconSpriteL(card->elem);
    Show(_attrIconParent);
  }
  if (!own || own->over_limit_count == 0) return;

  const bool growing = scene == SceneFilter::LimmitBreak || scene == SceneFilter::LevelUp;
  if (growing || scene == SceneFilter::HeroRoad || scene == SceneFilter::SelectScout) PlayLimitBreakAnimation();
  Show(grayIcon, growing && CardUtility::IsLimitBreakMax(*card, *own));
}

void CommonCardBase::SetFriendBloom(int bloom) {
  friendBloom = bloom;
  frendData = true;
}

void CommonCardBase::SetConversionIcon(bool on) {
  Show(conversionIcon, on);
  if (conversionIconGroup) conversionIconGroup->SetEnabled(true);
  if (conversionIconAnimator) conversionIconAnimator->Play(on ? "On" : "Off", 0, 0);
}

void CommonCardBase::OverLimitAnimation(bool on) { Show(_LimitBreakMax, on); }

// ---- limit breaks ---------------------------------------------------------------------------------------------------
// The clips only move the lights. Which of them are on is set here, so that it holds for a card that is hidden now.
void CommonCardBase::PlayLimitBreakAnimation() { ShowLimitBreaks(UserCard ? UserCard->over_limit_count : 0); }

void CommonCardBase::ShowLimitBreaks(int count) {
  Show(limitBreak);
  _limitBreakAnimator->Trigger(kAllIconsClip);
  for (int i = 0; i < kLimitBreakIcons; ++i) {
    LightLimitBreak(i, i < count);
    _limitBreakAnimator->Trigger(IconClip(i, i < count ? "On" : "Off"));
  }
}

void CommonCardBase::PlayLimitBreakAnimation(int index) {
  if (index < 0 || index >= kLimitBreakIcons) return;
  Show(limitBreak);
  LightLimitBreak(index, true);
  _limitBreakAnimator->Trigger(kAllIconsClip);
  _limitBreakAnimator->Trigger(IconClip(index, "ChangeIn"));
}

void CommonCardBase::PlayLimitBreakAnimation(int index, bool playChangeIn) {
  if (index < 0 || index >= kLimitBreakIcons) return;
  Show(limitBreak);
  LightLimitBreak(index, true);
  _limitBreakAnimator->Play("On");
  _limitBreakAnimator->Play(playChangeIn ? "ChangeInScout" : "On", index + 1, 0);
}

void CommonCardBase::LightLimitBreak(int index, bool lit) { Show(limitBreak->Child(index)->Child(1), lit); }
