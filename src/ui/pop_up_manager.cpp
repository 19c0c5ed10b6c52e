#include "ui/pop_up_manager.h"

#include <algorithm>
#include <map>

#include "app/common_utility.h"
#include "app/unity_android.h"

REGISTER(PopUpManager, Component)

namespace {
using Type = PopUpManager::PopUpType;

// Templates that are not simply named like their type; all lie below "Prefabs/Popup/".
// A level finds a content again by the last part of its path, so that part is never used twice.
const std::map<Type, const char*> kOtherNames = {
    {Type::MyHeroSelect, "MyFavoriteHeroChange"},
    {Type::Sort, "SortPopup"},
    {Type::CardDetail, "CardDetails"},
    {Type::LevelUp, "LvUp"},
    {Type::LevelUpLimit, "LvLimit"},
    {Type::LevelUpMax, "LvMax"},
    {Type::LimmitBreak, "LimitBreak"},
    {Type::LimmitBreakMax, "LimitBreakMax"},
    {Type::DecorationInfo, "DetailsDecoration"},
    {Type::DiamondUseCheck, "DiamondUse"},
    {Type::JemUseCheck, "JemUse"},
    {Type::VisitConfim, "VisitConfirmation"},
    {Type::UnFollow, "Unfollow"},
    {Type::DataMigrationConfirm, "DataMigrationConfirmation"},
    {Type::DataMigrationShowCode, "CodeConfirmation"},
    {Type::DataMigrationInput, "CodeInput"},
    {Type::DataMigrationComplete, "DataMigrationCompletion"},
    {Type::FavoriteWindow, "ListPopup"},
    {Type::CacheClearCheck, "CacheClearConfirmation"},
    {Type::CacheClear, "CacheClearCompletion"},
    {Type::CacheExecution, "CacheClearExecution"},
    {Type::SupporInformation, "Information"},
    {Type::EpisodePlayConfirmation, "PlaybackConfirmation"},
    {Type::UserIdCopy, "IdCopyCheck"},
    {Type::TitleMoveSkip, "MovieSkip"},
    {Type::ReturnTitle, "MenuTop"},
    {Type::ReceiveCostumeMutiple, "ReceiveCostumeMultiple"},
    {Type::SupportInquiry, "Inquiry"},
    {Type::LinkData, "LinkBonusSetting"},
    {Type::SpecialAttack, "SpecialMoveSetting"},

    {Type::ShopBuyDiamond, "Shop/ShopBuyDiamond"},
    {Type::ShopDetailItemSet, "Shop/ShopDetailItemSet"},
    {Type::ShopDetailItem, "Shop/ShopDetailsItem"},
    {Type::ShopDetailDecoration, "Shop/ShopDetailsDecoration"},
    {Type::ShopDetailsDailyService, "Shop/ShopDetailsDailyService"},
    {Type::ShopBuyItemSet, "Shop/ShopBuyItemSet"},
    {Type::ShopBuyDailyService, "Shop/ShopBuyDailyService"},
    {Type::ShopAgeVerification, "Shop/ShopAgeVerification"},
    {Type::ShopBuyItem, "Shop/ShopBuyItem"},
    {Type::ShopBuyResult, "Shop/ShopBuyResult"},
    {Type::ShopTradeItem, "Shop/ShopTradeItem"},
    {Type::ShopTradeResult, "Shop/ShopTradeResult"},
    {Type::ShopBuySetItemResult, "Shop/ShopBuySetItemResult"},
    {Type::ShopBuyItemSetDiamond, "Shop/ShopBuyItemSetDiamond"},

    {Type::ScoutCardDetails, "Scout/ScoutCardDetails"},
    {Type::LimitBreakSingle, "LimitBreak/LimitBreakSingle"},
    {Type::LimitBreakMultiple, "LimitBreak/LimitBreakMultiple"},
    {Type::ConversionSingle, "Conversion/ConversionSingle"},
    {Type::ConversionMultiple, "Conversion/ConversionMultiple"},

    {Type::EventTradeItem, "EventArea/TradeItem"},
    {Type::EventAreaAttractionInfo, "EventArea/EventAttractionInfo"},
    {Type::EventAreaChargeResult, "EventArea/ChargeResult"},
    {Type::EventAreaLvList, "EventArea/LvList"},
    {Type::EventAreaLvOpenConfirmation, "EventArea/LvOpenConfirmation"},
    {Type::EventAreaExchange, "EventArea/ExchangePopup"},
    {Type::EventAreaLotteryConfirmation, "EventArea/LotteryConfirmation"},
    {Type::EventBonusReceive, "EventArea/BonusReceive"},
    {Type::EventAreaReceivesResultSingle, "EventArea/EventAreaReceivesResultSingle"},
};

// A scene makes it only after its login; a popup that comes earlier must not fail for that.
PopUpManager& Manager() {
  PopUpManager::Create();
  return *PopUpManager::instance();
}
}  // namespace

std::string PopUpManager::TemplatePath(PopUpType type) {
  auto other = kOtherNames.find(type);
  return std::string("Prefabs/Popup/") +
         (other != kOtherNames.end() ? std::string(other->second) : std::string(ToText(type)));
}

void PopUpManager::Create() {
  if (!instance()) Copy(Templates::Get("Prefabs/Popup/PopUpManager"));
}

void PopUpManager::Init() {
  SetCamera();
  if (popUpBase[CurentIndex()]) StartTask(popUpBase[CurentIndex()]->HookOnHide());
}

void PopUpManager::SetCamera() {
  Ref<Object> cameras = FindTagged("UI_CameraBase");
  Ref<Object> popupCamera = cameras ? cameras->Child("UI_CameraPopup") : Ref<Object>();
  for (auto& canvas : Manager().popUpCanvas) canvas->camera = popupCamera ? popupCamera->Get<Camera>() : Ref<Camera>();
}

Ref<Object> PopUpManager::CreatePopUp(PopUpType type, Callback<void()> close, Callback<void()> ok) {
  Log::Debug(std::to_string(CurentIndex()));
  Manager().curentPopUpBase = Manager().popUpBase[CurentIndex()];
  return Manager().curentPopUpBase->OpenToResources(TemplatePath(type), close, ok);
}

void PopUpManager::LeaveTop() {
  const bool open = --Manager().popCnt >= 0;
  if (open)
    Manager().popUpBase[CurentIndex()]->ReleaseBackKey();
  else
    UnityAndroid::ReleaseEscapeCallback();
}

void PopUpManager::ClosePopUp(int level, Callback<void()> done) { Manager().popUpBase[level]->ClosePopUp(done); }

void PopUpManager::CloseAllPopUp() {
  // From the top: each level gives back its own entry of the back key.
  ClosePopUp(1);
  ClosePopUp(0);
}

bool PopUpManager::isExistOpenPopup() {
  if (!instance()) return false;
  return std::any_of(Manager().popUpBase.begin(), Manager().popUpBase.end(),
                     [](auto& level) { return level && level->GetObject().ActiveInTree(); });
}

int PopUpManager::GetOpenPopUpCount() { return Manager().popCnt; }

int PopUpManager::CurentIndex() { return Manager().popCnt == 0 ? 0 : 1; }

Ref<Object> PopUpManager::CurrentPopUpParent() { return GetPopUpParent(CurentIndex()); }

Ref<Object> PopUpManager::GetPopUpParent(int level) { return Manager().popUpParents[level]; }

void PopUpManager::AddPopCount() {
  if (Manager().popCnt < 2) ++Manager().popCnt;
}

void PopUpManager::SubPopCount() {
  Log::Debug("##### SubPopCount()");
  if (Manager().popCnt != 0) --Manager().popCnt;
}

void PopUpManager::RemoveOutSideButton() {
  if (Manager().curentPopUpBase) Manager().curentPopUpBase->RemoveOutButton();
}

void PopUpManager::SetOutBtnAction(Callback<void()> action) {
  if (Manager().curentPopUpBase) Manager().curentPopUpBase->SetOutRangeBtnAction(action);
}

void PopUpManager::ResetPopUp() {
  for (auto& contents : Manager().popUpParents) CommonUtility::DestroyAllChilds(contents);
}
