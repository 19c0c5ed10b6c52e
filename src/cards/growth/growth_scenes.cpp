#include "cards/growth/growth_scenes.h"

#include "cards/card_data_manager.h"
#include "cards/card_list_base.h"
#include "cards/card_status.h"
#include "cards/growth/pop_up_card_level_up.h"
#include "cards/growth/pop_up_limit_break.h"
#include "cards/hero_card_data_manager.h"
#include "cards/sort/hero_card_sort_filter_data.h"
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

using Label = CommonCardBase::AccessoriesFilter;
using PopUpType = PopUpManager::PopUpType;

namespace {
// How a list shows what it is sorted by.
struct SortLook {
  std::string_view key;
  const char* name;
  Label label = Label::Lv;
};

constexpr SortLook kSortLooks[] = {{"exp", "レベル順"},
                                   {"yomi_l", "ヒーロー名順"},
                                   {"team_id", "チーム順"},
                                   {"rarity", "レアリティ順"},
                                   {"trust", "信頼度順"},
                                   {"HP", "HP順", Label::Hp},
                                   {"ATK", "こうげき順", Label::Atk},
                                   {"DEF", "ぼうぎょ順", Label::Def},
                                   {"bloom", "開花順"},
                                   {"over_limit_count", "限界突破順"}};

const SortLook& LookOf(std::string_view key) {
  const auto found = std::ranges::find(kSortLooks, key, &SortLook::key);
  return found == std::end(kSortLooks) ? kSortLooks[0] : *found;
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
  const SortLook& look = LookOf(key);
  Log::Debug(std::string(ToText(look.label)));
  Ref<CardListBase> list = GetObject().GetBelow<CardListBase>();
  if (!list) return;

  const auto tapped = [this, label = look.label](std::int64_t id, Ref<CommonCardS> cell) {
    DB::UserCard* own = CardDataManager::instance().GetUserCardByCardID(id);
    DB::Card* card = CardDataManager::instance().GetCard(id);
    if (own && card) OnCardClicked(*own, *card, cell, label);
  };
  const std::vector<HeroCardData>& rows = HeroCardSortFilterData::HeroCardDataFilter();
  if (change)
    list->ChangeUserCardList(rows, {this, tapped}, ListScene(), look.label);
  else
    list->SetUserCardList(rows, {this, tapped}, ListScene(), look.label);
  sortKeyText->text = look.name;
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

void CardLevelUpPanel::OnCardClicked(DB::UserCard& own, DB::Card& card, Ref<CommonCardS> cell, Label label) {
  if (CardStatus::GetNowLv(&own) >= CardUtility::GetCurrentMaxLevel(card, own)) return;
  PopUpManager::OpenPopUp<PopUpCardLevelUp>(PopUpType::LevelUp)->Set(own, cell, label);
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

void LimitBreakPanel::OnCardClicked(DB::UserCard& own, DB::Card& card, Ref<CommonCardS> cell, Label label) {
  if (CardUtility::IsLimitBreakMax(card, own)) return;
  PopUpManager::OpenPopUp<PopUpLimitBreak>(PopUpType::LimmitBreak)->Set(own, cell, label);
}
