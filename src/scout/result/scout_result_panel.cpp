#include "scout/result/scout_result_panel.h"

#include <fmt/format.h>

#include <algorithm>

#include "app/scenes.h"
#include "assets/audio_manager.h"
#include "home/shell/header_controller.h"
#include "net/records/cards.h"
#include "rewards/results/receives_result_list_popups.h"
#include "rewards/results/receives_result_single_popup.h"
#include "scout/draw/scout_act_scene.h"
#include "scout/popups/scout_select_popup_panel.h"
#include "scout/popups/scout_top_popup_panel.h"
#include "scout/result/scout_result_item.h"
#include "scout/scout_manager.h"
#include "scout/top/scout_banner_ui.h"
#include "ui/change_text.h"
#include "ui/pop_up_manager.h"

REGISTER(ScoutResultPanel, AppFw::PanelBase, OnClickContinueButton, OnClickOKButton)
REGISTER(ScoutResultScene, AppFw::SceneBase)

using Utility::BaseItemData;
using Utility::Const::ItemType;
using Receipt = ReceivesResultSinglePopup::Type;

namespace {
constexpr int kLastLimitBreak = 4;

BaseItemData Thing(ItemType kind, std::int64_t id, int num) {
  return Utility::ItemManager::GetItem(kind, id, num).value_or(BaseItemData{});
}

void OpenReceipt(Receipt receipt, const BaseItemData& thing) {
  auto popup = PopUpManager::OpenPopUp<ReceivesResultSinglePopup>(PopUpManager::PopUpType::ReceivesResultSingle);
  popup->Open(receipt, thing);
}

// Which receipt tells of one thing of a kind, and which of several.
struct ReceiptKind {
  Receipt single;
  ItemType kindOfOne, kindOfMany;
  void (ReceivesResultMultipleEventPopup::*openList)(std::vector<BaseItemData>);
};

constexpr ReceiptKind kCostumes{Receipt::SCOUT_RESULT_GET_COSTUME, ItemType::COSTUME, ItemType::DRESS,
                                &ReceivesResultMultipleEventPopup::ScoutDress};
constexpr ReceiptKind kDecorations{Receipt::LIMIT_BREAK, ItemType::DECO, ItemType::DECO,
                                   &ReceivesResultMultipleEventPopup::MaxLimitBreakReword};

Task ReceiptClosed() {
  co_await Until([] { return PopUpManager::GetOpenPopUpCount() == 0; });
  co_await NextFrame();  // its level is switched off only now
}

// Names each thing once, with its number: several cards bring the same decoration. Ends when the player has closed it.
Task ShowReceipt(ReceiptKind kind, std::vector<std::int64_t> ids) {
  if (ids.empty()) co_return;
  const auto thing = [&ids](ItemType type, std::int64_t id) {
    return Thing(type, id, int(std::ranges::count(ids, id)));
  };
  std::vector<std::int64_t> different;
  for (std::int64_t id : ids)
    if (!std::ranges::count(different, id)) different.push_back(id);

  if (different.size() == 1) {
    OpenReceipt(kind.single, thing(kind.kindOfOne, ids.front()));
  } else {
    std::vector<BaseItemData> things;
    for (std::int64_t id : different) things.push_back(thing(kind.kindOfMany, id));
    auto popup =
        PopUpManager::OpenPopUp<ReceivesResultMultipleEventPopup>(PopUpManager::PopUpType::ReceivesResultMultipleEvent);
    (popup.Get()->*kind.openList)(things);
  }
  co_await ReceiptClosed();
}
}  // namespace

const Scout::ScoutResultInfo& ScoutResultPanel::Draw() {
  return GetObject().GetAbove<ScoutActScene>()->ScoutResultInfo;
}

void ScoutResultPanel::Initialize() {
  GetObject().GetAbove<ScoutActScene>()->GetObject().GetBelow<ScoutActPanel>(WithHidden)->ResetScoutAct();
  const bool coin = Draw().ScoutData->IsCoin();
  if (!coin) AudioManager::Play("BGM_Park", "CMN_BGM_004", true);
  HeaderController::ShowHeader();
  HeaderController::SetMainTiele(coin ? "ガチャ結果" : "スカウト結果");
  HeaderController::SetSubTiele(coin ? "ガチャを回しました！" : "ヒーローをスカウトしました！");
  InitializeCard();
  InitializeUI();
  screen->SetActive(true);
  CheckPopup();
  StartTask(ShowPopup(CheckEffectWait()));
}

void ScoutResultPanel::InitializeCard() {
  for (Ref<Object> cell : std::exchange(resultObjList, {})) Destroy(cell);
  const std::vector<BaseItemData>& things = Draw().ResultItem;
  if (things.size() == 1 && things.front().Type == ItemType::CARD) {
    for (Ref<ScoutResultItem> cell : singleItemList) cell->Show(0);
    return;
  }
  for (int index = 0; index < int(things.size()); ++index) {
    for (std::size_t i = 0; i < multiItemList.size(); ++i) {
      Ref<Object> cell = Copy(multiItemList[i]->GetObject(), scoutItemParentList.at(i)->Child("MultiGroup"));
      cell->Get<ScoutResultItem>()->Show(index);
      resultObjList.push_back(cell);
    }
  }
  for (Ref<ScoutResultItem> cell : singleItemList) cell->GetObject().SetActive(false);
}

void ScoutResultPanel::InitializeUI() {
  const bool can = Draw().GachaInfo->CanGacha();
  const bool again = can && Draw().GachaInfo->ConsumeType != ScoutData::ConsumeType::TICKET;
  Log::Debug(std::string("再挑戦不可能？") + (again ? "False" : "True"));
  Log::Debug(std::string("再挑戦　可能？") + (again ? "True" : "False"));
  okOnlyButton->SetActive(!again);
  okButton->SetActive(again);
  continueObj->SetActive(again);
  continueButton->SetActive(can);
  ShowFeathers();
  for (Ref<Object> ornament : limitObjList) ornament->Get<Animator>()->Play(Draw().IsLimitBreak() ? "In" : "Off", 0, 0);
}

void ScoutResultPanel::ShowFeathers() {
  const bool limitBreak = Draw().IsLimitBreak();
  const int gained = Draw().IsConversion();
  const bool conversion = gained > 0;
  tradePlate01->SetActive(!limitBreak && !conversion);
  tradePlate02->SetActive(limitBreak != conversion);
  tradePlate03->SetActive(limitBreak && conversion);
  tradePlate02->Child("WarningText")->SetActive(conversion);
  tradePlate02->Child("LimitBreakText")->SetActive(limitBreak);

  const int held = Draw().GetVelkwinNum();
  for (Ref<Object> plate : {tradePlate01, tradePlate02, tradePlate03})
    plate->Get<Text>("Group/HoldNumText")->text = conversion ? ChangeText(held - gained, held) : std::to_string(held);
}

void ScoutResultPanel::CheckPopup() {
  isBonus = Draw().GachaInfo->BonusID != 0;
  cardDressDataList.clear();
  cardLimitBreakList.clear();
  for (const Scout::Prize& prize : Draw().Result) {
    const DB::Card* card = Scout::CardOf(prize);
    if (!card) continue;
    if (Scout::IsNew(prize) && card->dress_id != 0) cardDressDataList.push_back(card->dress_id);
    const bool completed = Scout::BrokeLimit(prize) && prize.limit_over_count == kLastLimitBreak;
    if (completed && card->over_limit_decoration_id != 0) cardLimitBreakList.push_back(card->over_limit_decoration_id);
  }
}

float ScoutResultPanel::CheckEffectWait() { return Draw().IsLimitBreak() ? 4 : 1; }

Task ScoutResultPanel::ShowPopup(float waitSeconds) {
  Finally uncover([this] { screen->SetActive(false); });
  co_await Seconds(waitSeconds);
  co_await ShowReceipt(kCostumes, cardDressDataList);
  co_await ShowReceipt(kDecorations, cardLimitBreakList);
  if (isBonus) {
    const GachaInfo& option = *Draw().GachaInfo;
    OpenReceipt(Receipt::SCOUT_RESULT_GET_BONUS, Thing(ItemType(option.BonusType), option.BonusID, option.BonusNum));
    co_await ReceiptClosed();
  }
  // Only now the header's button and the back key may lead away: nothing that was granted goes unseen.
  HeaderController::instance()->AddButtonEvent({this, &ScoutResultPanel::OnClickOKButton});
}

void ScoutResultPanel::OnClickContinueButton() {
  const ScoutActInfo& draw = ScoutActInfo::Current();
  if (!draw.GachaInfo->CanGacha()) return;
  if (draw.IsCoin())
    ScoutTopPopupPanel->OpenCoinGachaGo(draw.ScoutData, draw.GachaInfo);
  else if (draw.ScoutData->Type == ScoutData::ScoutType::SELECT_SCOUT)
    ScoutSelectPopupPanel->OpenSelectCard(draw.ScoutData, draw.GachaInfo);
  else
    ScoutTopPopupPanel->OpenPremierGo(draw.ScoutData, draw.GachaInfo);
}

void ScoutResultPanel::OnClickOKButton() {
  ChangeScene<ScoutTopScene>();
  if (ScoutActInfo::Current().IsCoin()) return;
  AudioManager::StopPlayback("BGM_Park", "CMN_BGM_004");
  AudioManager::Play("BGM_Park", "CMN_BGM_006");
}

void ScoutResultPanel::OnBannerCreated(int index, Ref<Object> item) {
  if (Shared<ScoutData> scout = ScoutManager::instance().GetSouctDataByIndex(index))
    item->Get<ScoutBannerUI>()->Initialize(scout);
}

void ScoutResultPanel::OnDisable() {
  if (!ScoutActInfo::Current().IsCoin()) AudioManager::Stop("BGM_Park");
}

Task ScoutResultScene::DoAwake() { co_await NextFrame(); }

void ScoutResultScene::DoStart() { ShowPanel(GetObject().GetBelow<ScoutResultPanel>(WithHidden)); }
