#include "park/area/popups/level_up_pop_up.h"

#include "app/task_manager.h"
#include "assets/asset_bundle_manager.h"
#include "net/api_manager.h"
#include "net/error_manager.h"
#include "park/area/area_look.h"
#include "park/area/common_area_act_effect.h"
#include "park/area/common_area_scene.h"
#include "ui/pop_up_manager.h"
#include "ui/showing.h"

REGISTER(Common::LevelUpPopUp, Common::BasePopup)

namespace Common {
void LevelUpPopUp::ShowMainAttraction(Ref<CommonAreaScene> area, Ref<CommonAreaActEffect> effect) {
  Open(area, effect, true);
}

void LevelUpPopUp::ShowTimeAttraction(Ref<CommonAreaScene> area, Ref<CommonAreaActEffect> effect) {
  Open(area, effect, false);
}

AttractionInfoBase& LevelUpPopUp::Model() const {
  if (isMain) return scene->AttractionInfo();
  return scene->CurrentTimeAttraction();
}

void LevelUpPopUp::Open(Ref<CommonAreaScene> area, Ref<CommonAreaActEffect> effect, bool main) {
  scene = area;
  commonAreaActEffect = effect;
  isMain = main;
  AttractionInfoBase& model = Model();
  AttractionNameText->text = model.GetName();
  levelUpButton->clicked.Clear();
  if (model.Level < model.MaxLevel) ShowPrice(model);

  Show();
  const std::string picture = isMain
                                  ? AreaLook::MainAttractionPicture(model.ImagePath)
                                  : AreaLook::TimeAttractionPicture(scene->CurrentTimeAttractionIndex, model.ImagePath);
  AssetBundleManager::GetTexture(picture, attractionImg, {this, [this] { attractionImg->SetNaturalSize(); }});
}

void LevelUpPopUp::ShowPrice(AttractionInfoBase& model) {
  beforeLevel->text = AreaLook::Level(model.Level);
  afterLevel->text = AreaLook::Level(model.Level + 1);
  needGold->text = std::to_string(model.GetKisekiForLvUp());
  haveGold->text = model.GetHoldKiseki();
  needDetail->text = model.GetDetailForLvUp();
  itemNode->Fill(itemWindow, model.GetItemListForLvUp());
  ShowAnswer(model.CanLvUp());
}

void LevelUpPopUp::ShowAnswer(AttractionInfoBase::LvUpCheck check) {
  const bool possible = check == AttractionInfoBase::kPossible;
  ShowOnly(attentionObject, check - 1);
  levelUpButton->GetObject().SetActive(possible);
  levelUpOffButton->SetActive(!possible);
  if (possible)
    levelUpButton->clicked.Set(
        {this, isMain ? &LevelUpPopUp::AttractionLevelUp : &LevelUpPopUp::TimeAttractionLevelUp});
}

void LevelUpPopUp::AttractionLevelUp() {
  TaskManager::StartCoroutine(LevelUp("attraction/level_up", "attraction_id", scene->AttractionInfo().AttractionId));
}

void LevelUpPopUp::TimeAttractionLevelUp() {
  const int id = scene->CurrentTimeAttraction().TimeAttractionId;
  TaskManager::StartCoroutine(LevelUp("time_attraction/level_up", "time_attraction_id", id));
}

Task LevelUpPopUp::LevelUp(std::string path, std::string key, int id) {
  levelUpButton->clicked.Clear();
  Answer<> done;
  const ErrorManager::LateRefusal refusal;
  co_await APIManager::Get(path, done, {}, {{key, id}});
  if (!done.Given()) {
    // Only the stock of a time attraction can have come in the way since the popup was opened.
    ShowAnswer(refusal.Code() ? AttractionInfoBase::kBusy : AttractionInfoBase::kPossible);
    co_return;
  }
  scene->Refresh();
  commonAreaActEffect->ShowAttractionLevelUp(Model().GetName(), Model().Level, Model().ImagePath, isMain);
  PopUpManager::ClosePopUp(0);
}
}  // namespace Common
