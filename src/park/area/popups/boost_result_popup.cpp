#include "park/area/popups/boost_result_popup.h"

#include <algorithm>

#include "app/task_manager.h"
#include "assets/asset_bundle_manager.h"
#include "assets/audio_manager.h"
#include "net/item_manager.h"
#include "net/records/park.h"
#include "net/table_manager.h"
#include "park/area/area_look.h"
#include "park/area/common_area_act_effect.h"
#include "park/area/common_area_scene.h"
#include "park/area/popups/boost_pop_up.h"
#include "park/stage/spine_manager.h"
#include "ui/pop_up_manager.h"

REGISTER(Common::BoostResultPopup, Common::AreaResultPopup, Boost)

namespace Common {
namespace {
constexpr int kGaugeSteps = 100;  // a large gain is counted in about so many frames
constexpr int kTutorialPrizes = 3;

int EndOfFirstAreasSecondLevel() {
  for (const auto& row : TableManager<DB::AreaLevelTable>::GetData())
    if (row.area_id == int(AreaId::PELMORA) && row.area_lv == 2) return row.need_area_exp;
  return 0;
}
}  // namespace

void BoostResultPopup::Present(std::optional<API::BoostResult> result, Ref<CommonAreaScene> area) {
  area->Refresh();
  PopUpManager::ReplacePopUp<BoostResultPopup>(PopUpManager::PopUpType::BoostResult)->Show(result, area, area->effect);
  area->SetWorkData(true);
}

void BoostResultPopup::Show(const std::optional<API::BoostResult>& result, Ref<CommonAreaScene> area,
                            Ref<CommonAreaActEffect> effect) {
  using namespace Utility;
  Open(area, effect, area->AttractionInfo().Level, area->AttractionInfo().CanBoost());
  const auto boostType = ClientAPI::BoostFlag(ClientAPI::BoostParentObject::Attraction);
  ShowCampaign(boostType != ClientAPI::BoostType::Invalide);
  const AreaInfo& model = scene->AreaInfo();
  ShowKiseki(model.GetPreKiseki(), ItemManager::GetNum(Const::ItemType::KISEKI, ItemManager::KisekiID));
  itemNode->Fill(itemParent, AttractionInfo::GetBoostResultItem(result, boostType), boostType);
  presentBoxObj->SetActive(result && !result->to_presento_box_results.empty());

  const auto stories = GetOpenStoryID(result ? result->open_story_list : "");
  CommonAreaScene::StoryAdjustCheck(stories);
  const int rise = std::max(1, (model.GetAreaExp() - model.GetPreExp()) / kGaugeSteps);
  TaskManager::StartCoroutine(GuageAniamtion(stories, rise, 0));
}

void BoostResultPopup::Open(Ref<CommonAreaScene> area, Ref<CommonAreaActEffect> effect, int level, bool mayBoost) {
  scene = area;
  commonAreaActEffect = effect;
  const AttractionInfo& model = scene->AttractionInfo();
  teamObj->Get<Text>("LvText")->text = AreaLook::Level(level);
  teamObj->Get<Text>("NameText")->text = model.GetName();
  AssetBundleManager::GetTexture(AreaLook::MainAttractionPicture(model.ImagePath), mainAttractionImg);
  boostButton01->SetActive(mayBoost);
  closeButton01->SetActive(mayBoost);
  closeButton02->SetActive(!mayBoost);
  AudioManager::Play("SE_Common", "SE_AreaItemGet");
  BasePopup::Show();
}

void BoostResultPopup::Boost() { BoostPopUp::Offer(scene); }

void BoostResultPopup::TutorialShow(Ref<CommonAreaScene> area, Ref<CommonAreaActEffect> effect) {
  Open(area, effect, 1, false);
  ShowCampaign(false);
  const int kiseki = Utility::ItemManager::GetNum(Utility::Const::ItemType::KISEKI, Utility::ItemManager::KisekiID);
  ShowKiseki(kiseki, kiseki);
  holdKisekiNum->text = std::to_string(kiseki);
  itemNode->Fill(itemParent, {});
  for (int i = 0; i < kTutorialPrizes; ++i) itemNode->AddTo(itemParent)->TutorialSet(i);
  TaskManager::StartCoroutine(TutorialGauge());
}

Task BoostResultPopup::TutorialGauge() {
  blockObjeck->SetActive(true);
  for (int count = kTutorialRequestExp; count < kTutorialLevelExp; ++count) {
    ShowGauge(float(count) / kTutorialLevelExp, count - kTutorialRequestExp, kTutorialLevelExp - count);
    co_await NextFrame();
  }
  Clock::scale = 1;
  scene->spineManager->HideSpineUnitList();
  commonAreaActEffect->TutorialShowAreaLevelUp();
  ShowGauge(0, kTutorialLevelExp - kTutorialRequestExp, EndOfFirstAreasSecondLevel() - kTutorialLevelExp);
  scene->areaLvText->text = "2";
  blockObjeck->SetActive(false);
}
}  // namespace Common
