#include "cards/growth/growth_scenes.h"

#include "cards/card_data_manager.h"
#include "cards/card_list_base.h"
#include "cards/card_status.h"
#include "cards/growth/pop_up_card_level_up.h"
#include "cards/growth/pop_up_limit_break.h"
#include "cards/hero_card_data_manager.h"
#include "cards/sort/hero_card_sort_filter_data.h"
#include "cards/sort/user_card_sort_and_filter.h"
#include "home/shell/header_controller.h"
#include "net/own_rows.h"
#include "net/records/player.h"
#include "scenario/mini_tutorial.h"
#include "ui/pop_up_manager.h"

REGISTER(CardGrowthPanel, AppFw::PanelBase)
REGISTER(CardLevelUpScene, AppFw::SceneBase)
REGISTER(CardLevelUpPanel, CardGrowthPanel)
REGISTER(LimitBreakScene, AppFw::SceneBase)
REGISTER(LimitBreakPanel, CardGrowthPanel)

using Line = CommonCardBase::AccessoriesFilter;
using PopUpType = PopUpManager::PopUpType;

namespace {
// The keys of these lists stand in the order of the deck editor's.
HeroCardSortType SortTypeOf(std::string_view key) {
  using HeroCardSortFilterData::sortKeys;
  const auto found = std::ranges::find(sortKeys, key, &HeroCardSortFilterData::Key::name);
  return found == std::end(sortKeys) ? HeroCardSortType::LV : HeroCardSortType(found - sortKeys);
}

// What the cards of a list show, so that its order can be seen.
Line LineFor(HeroCardSortType type) {
  switch (type) {
    case HeroCardSortType::HP: return Line::Hp;
    case HeroCardSortType::ATK: return Line::Atk;
    case HeroCardSortType::DEF: return Line::Def;
    default: return Line::Lv;
  }
}
}  // namespace

// ---- the list -------------------------------------------------------------------------------------------------------
Task CardGrowthPanel::DoAwake() { co_await NextFrame(); }

Task CardGrowthPanel::BuildList(bool change) {
  if (OwnRows<DB::UserCard>().empty()) co_await APIManager::Get("album/get_card_list");
  HeroCardSortFilterData::SetData({this, &CardGrowthPanel::OnSorted});
  Manager::HeroCardDataManager::instance()->SetSortKey(HeroCardSortFilterData::sortKey());
  SetList(change, HeroCardSortFilterData::sortKey());
}

// By the key that the rows are in order of: one that was only marked in a closed popup does not count.
void CardGrowthPanel::OnSorted() {
  Manager::HeroCardDataManager::instance()->SetSortKey(HeroCardSortFilterData::sortKey());
  SetList(true, HeroCardSortFilterData::sortKey());
}

void CardGrowthPanel::SetList(bool change, const std::string& key) {
  const HeroCardSortType type = SortTypeOf(key);
  const Line line = LineFor(type);
  Log::Debug(LogPrefix() + std::string(ToText(line)));
  Ref<CardListBase> list = GetObject().GetBelow<CardListBase>();
  if (!list) return;

  const auto tapped = [this, line](std::int64_t id, Ref<CommonCardS> cell) {
    DB::UserCard* own = CardDataManager::instance().GetUserCardByCardID(id);
    DB::Card* card = CardDataManager::instance().GetCard(id);
    if (own && card) OnCardClicked(*own, *card, cell, line);
  };
  const std::vector<HeroCardData>& rows = HeroCardSortFilterData::HeroCardDataFilter();
  if (change)
    list->ChangeUserCardList(rows, {this, tapped}, ListScene(), line);
  else
    list->SetUserCardList(rows, {this, tapped}, ListScene(), line);
  sortKeyText->text = Label(type);
  empty->SetActive(rows.empty());
}

// ---- level-up -------------------------------------------------------------------------------------------------------
Task CardLevelUpScene::DoAwake() {
  HeaderController::SetUserInfoUI();
  HeaderController::SetMainTiele("レベルアップ");
  HeaderController::SetSubTiele("レベルアップするカードを選んでください");
  co_await NextFrame();
}

Task CardLevelUpPanel::OnBusiness() { co_await BuildList(); }

void CardLevelUpPanel::OnCardClicked(DB::UserCard& own, DB::Card& card, Ref<CommonCardS> cell, Line line) {
  if (CardStatus::GetNowLv(&own) >= CardUtility::GetCurrentMaxLevel(card, own)) return;
  PopUpManager::OpenPopUp<PopUpCardLevelUp>(PopUpType::LevelUp)->Set(own, cell, line);
}

// ---- limit break ----------------------------------------------------------------------------------------------------
Task LimitBreakScene::DoAwake() { co_await NextFrame(); }

Task LimitBreakPanel::OnBusiness() {
  constexpr auto kHelp = MiniTutorial::MiniTutorialType::LimmitBreak;
  HeaderController::SetMainTiele("限界突破");
  HeaderController::SetSubTiele("限界突破を行うカードを選んでください");
  co_await BuildList();
  co_await NextFrame();
  MiniTutorial::OpenOnce("LimmitBreak", kHelp);
  infoBtn->clicked.Set({this, [] { HeaderController::instance()->OnInfoBtn(int(kHelp)); }});
}

void LimitBreakPanel::OnCardClicked(DB::UserCard& own, DB::Card& card, Ref<CommonCardS> cell, Line line) {
  if (CardUtility::IsLimitBreakMax(card, own)) return;
  PopUpManager::OpenPopUp<PopUpLimitBreak>(PopUpType::LimmitBreak)->Set(own, cell, line);
}
