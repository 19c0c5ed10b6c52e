#include "heroes/popups/hero_road_popup_panel.h"

#include <fmt/format.h>

#include "heroes/popups/embedded_road_popups.h"
#include "heroes/road/hero_road_panel.h"
#include "heroes/road/road_rules.h"
#include "net/records/player.h"
#include "ui/pop_up_base.h"

REGISTER(HeroRoadPopupPanel, PopupUIBase, OpenRoadStatusGo, OpenStoryOpenGo, OpenVoiceOpenGo, OpenAdvanceGo)
REGISTER(HeroRoadStatus, Component, OnCloseBtnClicked)
REGISTER(HeroRoadOpenUI, Component, OnCloseBtnClicked)
REGISTER(HeroRoadBloomingPopupUI, Component, OnCloseBtnClicked)
REGISTER(HeroRoadClick, Component)

using RoadRules::GridType;

// ---- the panel ------------------------------------------------------------------------------------------------------
Ref<Object> HeroRoadPopupPanel::ShowView(Ref<Object> view) {
  Show();
  view->SetActive(true);
  return view;
}

void HeroRoadPopupPanel::OpenDiamondUseGo(std::string message, Callback<void()> okCallback, int cost) {
  ShowView(DiamondUseGo)->Get<HeroRoadDiamondUseUI>()->Initialize(std::move(message), okCallback, cost);
}

void HeroRoadPopupPanel::OpenRoadStatusGo() { ShowView(RoadStatusGo); }

void HeroRoadPopupPanel::OpenStoryOpenGo(std::string info) { openHeroRoadOpenUI(StoryOpenGo, std::move(info)); }

void HeroRoadPopupPanel::OpenVoiceOpenGo(std::string info) { openHeroRoadOpenUI(VoiceOpenGo, std::move(info)); }

void HeroRoadPopupPanel::openHeroRoadOpenUI(Ref<Object> view, std::string info) {
  ShowView(view)->Get<HeroRoadOpenUI>()->Initialize(std::move(info));
}

void HeroRoadPopupPanel::OpenStatusUpGo(std::int64_t userCardID, const std::vector<HeroRoadData::Grid>& gridDataList) {
  ShowView(StatusUpGo)->Get<HeroRoadStatusPopupUI>()->Initialize(userCardID, gridDataList);
}

void HeroRoadPopupPanel::OpenAdvanceGo() { AdvanceGo->SetActive(true); }

// ---- its views ------------------------------------------------------------------------------------------------------
void HeroRoadStatus::OnEnable() {
  CardDataManager& cards = CardDataManager::instance();
  const DB::UserCard* card = HeroRoadPanel ? cards.GetUserCard(HeroRoadPanel->UserCardID) : nullptr;
  const HeroRoadData* road = card ? cards.GetHeroRoadData(card->card_id) : nullptr;
  if (!road) return;

  const auto amounts = [&](GridType kind) {
    const RoadRules::Tally tally = RoadRules::TallyOf(*card, *road, kind);
    return fmt::format("{:<4}{} / {}", RoadRules::NameOf(kind), tally.openedAmount, tally.amount);
  };
  const auto counts = [&](GridType kind) {
    const RoadRules::Tally tally = RoadRules::TallyOf(*card, *road, kind);
    return fmt::format("{} / {}", tally.opened, tally.count);
  };
  GridText->text = fmt::format("{} / {}", RoadRules::OpenedOf(*card), road->GridList.size());
  HpStatusText->text = amounts(GridType::HP);
  AtkStatusText->text = amounts(GridType::ATK);
  DefStatusText->text = amounts(GridType::DEF);
  AdvanceText->text = counts(GridType::ADVANCE);
  VoiceText->text = counts(GridType::VOICE);
  StoryText->text = counts(GridType::STORY);
}

void HeroRoadStatus::OnCloseBtnClicked() { ClosePopupAround(GetObject()); }

void HeroRoadOpenUI::Initialize(std::string info) { InfoText->text = std::move(info); }

void HeroRoadOpenUI::OnCloseBtnClicked() { ClosePopupAround(GetObject()); }

void HeroRoadBloomingPopupUI::OnCloseBtnClicked() { GetObject().SetActive(false); }

void HeroRoadClick::OnCreate() {
  GetObject().GetOrAdd<PointerEvents>()->click.Add({this, &HeroRoadClick::OnPointerClick});
}

void HeroRoadClick::OnPointerClick(const PointerEvent&) {
  Log::Debug(" OnPointerClick back");
  popUpObject->SetActive(false);
}
