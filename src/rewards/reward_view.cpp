#include "rewards/reward_view.h"

#include <fmt/format.h>

#include "app/task_manager.h"
#include "app/team_info.h"
#include "assets/asset_bundle_manager.h"
#include "cards/widgets/common_card_s.h"
#include "net/records/cards.h"
#include "net/table_manager.h"
#include "ui/infinite_scroll.h"
#include "ui/popup_ui_base.h"

using Utility::Const::ItemType;

namespace RewardView {
namespace {
Ref<ScrollView> ViewOf(Ref<BaseScrollControllerLayout> list) { return list->Get<LayoutScroll>()->View(); }

// The kind whose pictures a thing shares.
ItemType PictureKind(ItemType type) {
  if (type == ItemType::PAID_DIA) return ItemType::DIA;
  return type == ItemType::COSTUME ? ItemType::DRESS : type;
}

// Only the rows are hidden: the sheet below them comes in with the popup.
Task HideRowsDuring(Task wait, Ref<BaseScrollControllerLayout> list) {
  list->GetObject().SetActive(false);
  co_await std::move(wait);
  if (!list) co_return;
  list->GetObject().SetActive(true);
  ViewOf(list)->SetPosition({0, 1});
}

Task Delay(float seconds) { co_await RealSeconds(seconds); }

Task Opening(Ref<Animator> popup) {
  co_await RealSeconds(.1f);  // a popup takes some frames before it begins to move
  co_await Until([popup] { return !popup || !popup->Enabled() || popup->State().time >= 1; });
}
}  // namespace

void ShowThing(const Utility::BaseItemData& thing, Ref<Image> picture, Ref<CommonCardS> card) {
  DB::Card* master = thing.Type == ItemType::CARD ? TableManager<DB::Card>::Get(thing.PK) : nullptr;
  const bool hasPicture = thing.Type != ItemType::CARD && !thing.BundleID.empty();
  card->GetObject().SetActive(master != nullptr);
  picture->GetObject().SetActive(hasPicture);
  if (master) {
    card->Set(master);
    card->SetNotPossession(false);
  } else if (hasPicture) {
    AssetBundleManager::GetItemTexture(PictureKind(thing.Type), thing.BundleID, Utility::Const::Size::S, picture);
  }
}

std::string NameAndNum(const Utility::BaseItemData& thing) { return thing.Name + Times(thing.Num); }

std::string Times(int num) { return fmt::format("×{}", num); }

std::string HeroNameOfCard(std::int64_t id) {
  const auto* card = TableManager<DB::Card>::Get(id);
  return card ? TeamInfo::GetHeroName(card->unit_id) : "";
}

std::string WithHero(const std::string& cardName, std::int64_t card) {
  const std::string hero = HeroNameOfCard(card);
  return hero.empty() ? cardName : cardName + "　" + hero;
}

std::string RichName(const Utility::BaseItemData& thing) {
  if (thing.Type != ItemType::CARD) return thing.Name;
  return WithHero("<color=#2758a4ff>" + thing.Name + "</color>", thing.PK);
}

void FillList(Ref<BaseScrollControllerLayout> list, int count) {
  list->GetObject().SetActive(true);
  list->Fill(count);
}

void ShowListAfter(float seconds, Ref<BaseScrollControllerLayout> list) {
  TaskManager::StartCoroutine(HideRowsDuring(Delay(seconds), list));
}

void ShowListWhenOpened(Ref<BaseScrollControllerLayout> list) {
  Ref<PopupUIBase> popup = list->GetObject().GetAbove<PopupUIBase>();
  if (popup) TaskManager::StartCoroutine(HideRowsDuring(Opening(popup->GetObject().GetAbove<Animator>()), list));
}
}  // namespace RewardView
