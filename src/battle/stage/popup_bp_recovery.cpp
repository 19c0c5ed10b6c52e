#include "battle/stage/popup_bp_recovery.h"
#include <fmt/format.h>
#include "app/feature_hooks.h"
#include "app/task_manager.h"
#include "assets/asset_bundle_manager.h"
#include "assets/audio_manager.h"
#include "battle/stage/prepare_battle_scene.h"
#include "battle/stage/stage_data_manager.h"
#include "home/shell/header_controller.h"
#include "net/api_manager.h"
#include "net/error_popup_panel.h"
#include "net/item_manager.h"
#include "net/models.h"
#include "net/records/items.h"
#include "net/table_manager.h"
#include "shop/screen/shop_panel.h"
#include "ui/change_text.h"
#include "ui/pop_up_manager.h"
#include "ui/ui_common_utility.h"

REGISTER(BpRecover, void)
REGISTER(PopupBpRecovery, Component, OnPlusBtnClicked, OnMinusBtnClicked, OnCancelBtnClicked, OnShopBtnClicked)
REGISTER(StageBpRecoverPopupUI, PopupBpRecovery)
REGISTER(BpUseResultUI, Component, OnCloseBtnClicked)
REGISTER(PopupBpRecoveryResult, BpUseResultUI)

using PopUpType = PopUpManager::PopUpType;

namespace {
constexpr int RecoveryItem = Utility::ItemManager::BpRecovery;

int Held() { return Utility::ItemManager::GetNum(Utility::Const::ItemType::ITEM, RecoveryItem); }

int Bp() { return StageDataManager::instance().GetBp(); }

void ShowWithFrame(Object& content) {
  content.SetActive(true);
  content.GetAbove<PopupUIBase>()->Show();
}
}  // namespace

void FeatureHooks::OpenBpRecovery() { PopupBpRecovery::Open(PopupBpRecovery::BpRecoverTyoe::USE, 1, {}); }

void PopupBpRecovery::Open(BpRecoverTyoe mode, int needed, Callback<void()> finished) {
  const auto use = [] { Find<PopupBpRecovery>()->OnOkBtnClicked(); };
  PopUpManager::OpenPopUp<PopupBpRecovery>(PopUpType::BpRecovery, {}, use)->Initialize(mode, needed, finished);
}

void PopupBpRecovery::Initialize(BpRecoverTyoe mode, int needed, Callback<void()> finished) {
  ShowWithFrame(GetObject());
  onRecoverFinCallback = finished;
  type = mode;
  needBp = needed;
  bpRecoverAmount = 0;
  if (const DB::Item* item = TableManager<DB::Item>::Get(RecoveryItem)) {
    bpRecoverAmount = Json::Read<BpRecover>(item->value).value_or(BpRecover{}).amount;
    ItemNameText->text = item->name;
    AssetBundleManager::GetItemSTexture(item->image_id, ItemImage);
  }
  BattlePreparationGo->SetActive(mode == BpRecoverTyoe::BP_RECOVER);
  ItemListGo->SetActive(mode == BpRecoverTyoe::USE);
  ShopGo->SetActive(Held() == 0);
  userNum.Begin({this, [this](int items) { return items <= Held() && !IsOverFlow(items); }},
                {this, &PopupBpRecovery::Refresh});
  Refresh();

  // Like the warning and the plus button it leaves room for one item more than is chosen.
  const bool usable = Held() > 0 && !IsOverFlow(userNum.Count() + 1);
  UICommonUtility::ShowHideButton(OkBtnGo, usable);
  OkBtnGo->Get<Button>()->interactable = usable;
}

bool PopupBpRecovery::IsOverFlow(int items) const { return Bp() + items * bpRecoverAmount > DB::Model::User::BP_LIMIT; }

void PopupBpRecovery::OnUpdate() {
  if (!request.Running() && Bp() != shownBp) Refresh();
}

void PopupBpRecovery::Refresh() {
  shownBp = Bp();
  const int held = Held();
  const int chosen = userNum.Count();
  const bool enough = held >= chosen;
  const int gain = chosen * bpRecoverAmount;
  const int after = enough ? Bp() + gain : Bp();
  const int most = StageDataManager::instance().GetMaxBp();

  if (type == BpRecoverTyoe::USE) {
    ItemListGo->Get<Text>("NumText")->text = fmt::format("{}/{}", after, most);
  } else {
    BattlePreparationGo->Get<Text>("NecessaryBp/Text")->text = std::to_string(needBp);
    BattlePreparationGo->Get<Text>("Bp/NumText")->text =
        Bp() < needBp ? fmt::format("<color=#fa2539>{}</color>/{}", after, most) : fmt::format("{}/{}", after, most);
  }
  DetailText->text = fmt::format("下記アイテムを使用して\nBPを<color=#00a0e9>{}</color>回復しますか？", gain);
  OverflowErrorGo->SetActive(held > 0 && IsOverFlow(chosen + 1));
  HoldNumText->GetObject().SetActive(enough);
  HoldNumText->text = ChangeText(held, held - chosen);
  NotEnoughText->GetObject().SetActive(!enough);
  userNum.Show(CostNumText, MinusGo, PlusGo);
}

void PopupBpRecovery::OnPlusBtnClicked() { userNum.Raise(); }

void PopupBpRecovery::OnMinusBtnClicked() { userNum.Lower(); }

void PopupBpRecovery::OnOkBtnClicked() {
  if (request.Running()) return;
  const int gain = userNum.Count() * bpRecoverAmount;
  request = TaskManager::StartCoroutine(APIManager::Get("item/use", {this, [this, gain] { onUseItemSuccessful(gain); }},
                                                        {this, &PopupBpRecovery::onUseItemFailure},
                                                        {{"item_id", RecoveryItem}, {"amount", userNum.Count()}}));
}

void PopupBpRecovery::onUseItemSuccessful(int gain) {
  shownBp = Bp();  // it leaves with the numbers that the player has agreed to
  const Callback<void()> byBackKey{anyone, [finished = onRecoverFinCallback] {
    PopUpManager::CloseAllPopUp();
    finished();
  }};
  // The player may have closed this one while the request ran.
  const Ref<PopUpBase> level = GetObject().GetAbove<PopUpBase>();
  const auto result = level && level->bOpen
                          ? PopUpManager::SwitchPopUp<PopupBpRecoveryResult>(PopUpType::BpRecoveryResult, byBackKey)
                          : PopUpManager::OpenPopUp<PopupBpRecoveryResult>(PopUpType::BpRecoveryResult, byBackKey);
  result->Initialize(Bp() - gain, Bp(), onRecoverFinCallback);
}

void PopupBpRecovery::OnCancelBtnClicked() { ClosePopupAround(GetObject(), onRecoverFinCallback); }

void PopupBpRecovery::OnShopBtnClicked() {
  AudioManager::Play("SE_Common", "SE_00CMN_0005_Button");
  PopUpManager::CloseAllPopUp();
  HeaderController::instance()->OnclickShop("Bp");
}

// ---- inside the battle top scene ------------------------------------------------------------------------------------
void StageBpRecoverPopupUI::OnCancelBtnClicked() {
  TaskManager::StartCoroutine(PopupUIBase::HideContent(GetObject().GetAbove<PopupUIBase>(), GetObject()));
  onRecoverFinCallback();
}

void StageBpRecoverPopupUI::OnShopBtnClicked() {
  HeaderController::instance()->AddButtonEvent({this, &StageBpRecoverPopupUI::onShopCloseBtnClicked});
  DeckSelectGo->SetActive(false);
  ClosePopupAround(GetObject());
  ShopPanel->onSideMenuBtnClicked(ShopType::ITEM_SHOP);
  ShopPanel->Show();
}

void StageBpRecoverPopupUI::onShopCloseBtnClicked() {
  DeckSelectGo->SetActive(true);
  ShopPanel->Hide();
  const Ref<HeaderController> header = HeaderController::instance();
  const Ref<PrepareBattleScene> scene = GetObject().GetAbove<PrepareBattleScene>();
  header->AddButtonEvent({scene, [scene] { scene->OnReturnBtnClicked(); }});
  TaskManager::StartCoroutine(header->SetTitleUI("PrepareBattleScene"));
}

void StageBpRecoverPopupUI::onUseItemFailure() {
  errorPopupPanel->Initialize("そのアイテムは現在使用できません", "エラー", ErrorPopupPanel::PopupBaseType::TYPE_1,
                              {{ErrorPopupPanel::ErrorBtnType::CLOSE_BTN_2, {}}});
}

// ---- results --------------------------------------------------------------------------------------------------------
void BpUseResultUI::Initialize(int from, int to, Callback<void()> finished) {
  ShowWithFrame(GetObject());
  onRecoverFinCallback = finished;
  HoldNumText->text = fmt::format("　{} → {}", from, to);
}

void BpUseResultUI::OnCloseBtnClicked() { ClosePopupAround(GetObject(), onRecoverFinCallback); }

void PopupBpRecoveryResult::Initialize(int from, int to, Callback<void()> finished) {
  BpUseResultUI::Initialize(from, to, finished);
  HoldNumText->text = fmt::format("　{} → <color=#00a0e9>{}</color>", from, to);
  SetBlackButton();
}

// A tap on the dark around it counts as the close button.
void PopupBpRecoveryResult::SetBlackButton() {
  const Ref<PopUpBase> level = GetObject().GetAbove<PopUpBase>();
  if (level && level->outRangeButton)
    level->outRangeButton->clicked.Set({this, &PopupBpRecoveryResult::OnCloseBtnClicked});
}

void PopupBpRecoveryResult::OnCloseBtnClicked() {
  BpUseResultUI::OnCloseBtnClicked();
  PopUpManager::CloseAllPopUp();
}
