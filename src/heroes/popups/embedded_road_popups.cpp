#include "heroes/popups/embedded_road_popups.h"

#include <fmt/format.h>

#include "app/task_manager.h"
#include "heroes/road/hero_road_cost_ui.h"
#include "heroes/road/hero_road_panel.h"
#include "heroes/road/road_rules.h"
#include "net/api_manager.h"
#include "net/item_manager.h"
#include "ui/button_extention.h"
#include "ui/change_text.h"
#include "ui/pop_up_base.h"

REGISTER(HeroRoadDiamondUseUI, DialogBox, CallBack_PopUpOpenDiamondUseButton)
REGISTER(HeroRoadStatusPopupUI, StatChangeView, OnCloseBtnClicked, CallBack_PopUpOpenInfoStatus)
REGISTER(HeroRoadStatusUpPopupUI, StatChangeView, CallBack_PopUpOpenStatusUp)
REGISTER(HeroRoadEpisodePopupUI, StatChangeView, CallBack_PopUpOpenEpisode)
REGISTER(HeroRoadVoicePopupUI, StatChangeView, CallBack_PopUpOpenEpisode)
REGISTER(HeroRoadJemUsePopupUI, StatChangeView, GoToJemUse)
REGISTER(RoadStatusPopup, Component, CallBack_PopUpOpenInfoStatusButton)

namespace {
struct Opening {
  const char* content;  // below the container
  APIManager::Params params = {};
  Ref<Object> closeButton = {};
  Callback<void()> opened = {};
};

// The container is usually closed then, and could run no task.
void ReadRoadAndOpen(Ref<Object> asker, const Opening& opening) {
  Ref<Object> above = asker->Parent() ? asker->Parent()->Parent() : nullptr;
  Ref<PopUpBase> container = above ? above->Get<PopUpBase>() : nullptr;
  if (!container) return;
  const auto open = [container, opening] {
    container->Open({}, {}, container->Child(opening.content));
    if (opening.closeButton) container->SetCloseButton(opening.closeButton);
    opening.opened();
  };
  TaskManager::StartCoroutine(APIManager::Get("hero_road/get", {container, open}, {}, opening.params));
}
}  // namespace

// ---- diamonds -------------------------------------------------------------------------------------------------------
void HeroRoadDiamondUseUI::Initialize(std::string message, Callback<void()> okCallback, int cost) {
  DialogBox::Initialize(std::move(message), okCallback);
  const int owned = Utility::ItemManager::GetNum(Utility::Const::ItemType::DIA);
  CostNumText->text = std::to_string(cost);
  HoldNumText->text = ChangeText(owned, owned - cost);
}

void HeroRoadDiamondUseUI::OnOkBtnClicked() {
  DialogBox::OnOkBtnClicked();
  ClosePopupAround(GetObject());
}

void HeroRoadDiamondUseUI::OnCancelBtnClicked() {
  DialogBox::OnCancelBtnClicked();
  ClosePopupAround(GetObject());
}

void HeroRoadDiamondUseUI::CallBack_PopUpOpenDiamondUseButton() { ReadRoadAndOpen(GetObject(), {"Popup/DiamondUse"}); }

// ---- values ---------------------------------------------------------------------------------------------------------
void HeroRoadStatusPopupUI::Initialize(std::int64_t userCardID, const std::vector<HeroRoadData::Grid>& gridDataList) {
  HideRows();
  const DB::UserCard* card = CardDataManager::instance().GetUserCard(userCardID);
  if (!card) return;
  for (const HeroRoadData::Grid& grid : gridDataList)
    if (RoadRules::IsStat(grid.GridValue.Type))
      ShowRow(*card, grid.GridValue.Type, RoadRules::AmountOf(grid.GridValue));
  setTextPosition();
}

void HeroRoadStatusPopupUI::OnCloseBtnClicked() { ClosePopupAround(GetObject()); }

void HeroRoadStatusPopupUI::CallBack_PopUpOpenInfoStatus() {
  ReadRoadAndOpen(GetObject(), {"Popup/RoadStatus", {{"card_id", UserCardId}}, statusCloseButton});
}

void HeroRoadStatusUpPopupUI::CallBack_PopUpOpenStatusUp() {
  ReadRoadAndOpen(GetObject(), {"Popup/JemUse", {}, statusUpCloseButton});
}

void RoadStatusPopup::CallBack_PopUpOpenInfoStatusButton() { ReadRoadAndOpen(GetObject(), {"Popup/RoadStatus"}); }

// ---- episodes, voices, items ----------------------------------------------------------------------------------------
void HeroRoadEpisodePopupUI::CallBack_PopUpOpenEpisode() {
  const auto findButton = [this] { buttonComp = episodeGoToObj->Get<ButtonExtention>(); };
  ReadRoadAndOpen(GetObject(),
                  {"Popup/EpisodeOpen", {{"card_id", UserCardId}}, episodeCancelButton, {this, findButton}});
}

void HeroRoadVoicePopupUI::CallBack_PopUpOpenEpisode() {
  const auto findButton = [this] { buttonComp = voiceGoToObj->Get<ButtonExtention>(); };
  ReadRoadAndOpen(GetObject(), {"Popup/VoiceOpen", {{"card_id", UserCardId}}, voiceCancelButton, {this, findButton}});
}

void HeroRoadJemUsePopupUI::GoToJemUse() {
  Ref<HeroRoadCostUI> costPanel = TF_OpenInfo ? TF_OpenInfo->Get<HeroRoadCostUI>() : nullptr;
  if (!costPanel) return;
  Log::Debug(" *** ジェム使用 *** ");
  costPanel->OnOpenGridByGems();
}
