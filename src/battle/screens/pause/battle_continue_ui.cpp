#include "battle/screens/pause/battle_continue_ui.h"

#include "app/common_utility.h"
#include "app/task_manager.h"
#include "assets/asset_bundle_manager.h"
#include "assets/audio_manager.h"
#include "battle/screens/running_battle.h"
#include "battle/sim/battle_manager.h"
#include "net/api_manager.h"
#include "net/item_manager.h"
#include "ui/change_text.h"

REGISTER(BattleContinueUI, Component, OnOkBtnClicked, OnCancelBtnClicked)

namespace {
constexpr const char* kCharacter = "Assets/AssetBundle/Images/Adv/ActorDatas/Adv_Chara110/Adv_Chara110.prefab";
constexpr std::int64_t kDiamondItem = 1;
}  // namespace

void BattleContinueUI::Initialize(Callback<void()> onOk, Callback<void()> onCancel) {
  GetObject().SetActive(true);
  onOkBtnClickCallback = onOk;
  onCancelBtnClickedCallback = onCancel;
  StartTask(showSadCharacter());
  showPrice();
  showDiamond();
  RunningBattle::ShowDrops(KisekiText, GoldText, SiliverText, CopperText);
}

Task BattleContinueUI::showSadCharacter() {
  AdvCharacter->Get<Image>()->SetEnabled(false);
  CommonUtility::DestroyAllChilds(AdvCharacter);
  const Ref<Object> character = co_await AssetBundleManager::LoadObject(kCharacter, AdvCharacter);
  if (!character) co_return;
  character->SetLocal({});
  UICommonUtility::ShowHideChildGo(character->Child("Face"), "Sad");
  for (const char* icon : {"EmotionIcon01", "EmotionIcon02"}) character->Child(icon)->SetActive(false);
}

void BattleContinueUI::showPrice() {
  const int held = Utility::ItemManager::GetNum(Utility::Const::ItemType::DIA);
  const bool canPay = held >= CONTINUE_DIAMOND_NUM;
  CostNumText->text = std::to_string(CONTINUE_DIAMOND_NUM);
  HoldNumText->text = ChangeText(held, held - CONTINUE_DIAMOND_NUM);
  HoldNumText->GetObject().SetActive(canPay);
  NoHoldNumText->text = std::to_string(held);
  NoHoldNumText->GetObject().SetActive(!canPay);
  OkBtnGo->SetActive(canPay);
  OffBtnGo->SetActive(!canPay);
  AttentionGo->SetActive(!canPay);
}

void BattleContinueUI::showDiamond() {
  if (!diamondRowImage) {
    const Ref<Object> icon = Object::Create("DiamondGo", DiamondImage->GetObject());
    icon->Add<Rect>()->size = DiamondImage->Get<Rect>()->Size();
    diamondRowImage = icon->Add<Image>();
    diamondRowImage->picture = DiamondImage->picture;  // until the real one is there
    DiamondImage->SetEnabled(false);
  }
  AssetBundleManager::GetItemSTexture(kDiamondItem, diamondRowImage);
}

void BattleContinueUI::OnOkBtnClicked() {
  if (payment.Running()) return;
  const int wave = BattleManager::instance()->CurrentWaveIndex + 1;
  BattleManager::instance()->SaveBeforeContinue();
  payment = TaskManager::StartCoroutine(
      APIManager::Get("battle/continue", {this, &BattleContinueUI::onContinueSuccessful}, {}, {{"wave", wave}}));
}

void BattleContinueUI::onContinueSuccessful() {
  GetObject().SetActive(false);
  onOkBtnClickCallback();
}

void BattleContinueUI::OnCancelBtnClicked() {
  if (payment.Running()) return;
  GetObject().SetActive(false);
  onCancelBtnClickedCallback();
  RunningBattle::SetReturnTarget();
  AudioManager::Play("SE_Common", "SE_00CMN_0004_PopClose");
}
