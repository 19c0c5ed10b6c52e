#include "park/area/ferris_wheel/lv_up_result_popup.h"

#include "app/common_utility.h"
#include "assets/asset_bundle_manager.h"
#include "assets/latest_load.h"
#include "net/client_api.h"
#include "net/records/cards.h"
#include "net/table_manager.h"
#include "park/area/ferris_wheel/team_plates.h"
#include "park/stage/spine_manager.h"

REGISTER(FerrisWheel::LvUpResultPopup, Component)
REGISTER(FerrisWheel::FerrisWheelPopupPanel, PopupUIBase)
REGISTER(FerrisWheel::AddKisekiResultUpPopUp, Component, Show, Hide)

namespace ClientAPI = Utility::ClientAPI;

namespace FerrisWheel {
void LvUpResultPopup::Show(const Data& data) {
  LoadHero(data.unitID);
  effect->SetActive(true);
  if (Ref<Object> plate = ShowPlateOfTeam(nameList, ClientAPI::GetTeamIDFromUnitID(data.unitID)))
    plate->GetBelow<Text>(WithHidden)->text = ClientAPI::GetUnitNameFrome(data.unitID);
  beforNum->text = std::to_string(data.before);
  afterNum->text = std::to_string(data.after);
  detail->text = data.detail;
  nextExp->text = data.after >= ClientAPI::GeTGondoraMaxLevel() ? "MAX" : std::to_string(data.nextExp);
}

void LvUpResultPopup::LoadHero(std::int32_t unitID) {
  if (spine) Destroy(spine);
  const LatestLoad load(spineParent);
  const auto* costume = TableManager<DB::Dress>::Get(std::to_string(unitID) + "1001");
  if (!costume) return Log::Error("no first costume of hero " + std::to_string(unitID));
  AssetBundleManager::GetMyRoomSpine(costume->spine_id, spineParent, {this, [this, load](Ref<Object> figure) {
    if (load.Arrive()) return PlaceHero(figure);
    Destroy(figure);
  }});
}

void LvUpResultPopup::PlaceHero(Ref<Object> figure) {
  spine = figure;
  CommonUtility::SetLayerRecursively(figure, Layer::Popup);
  figure->SetLocalPosition({20, -160, 0});
  figure->SetLocalRotation({});
  figure->SetLocalScale({140, 140, 140});
  figure->Get<Animator>()->Play("joy");
  Common::SpineManager::ShowSpineShadowColor(figure);
}

void FerrisWheelPopupPanel::ShowLvUpResult(const LvUpResultPopup::Data& data) {
  Show();
  LvUpResult->SetActive(true);
  LvUpResult->Get<LvUpResultPopup>()->Show(data);
}

void AddKisekiResultUpPopUp::Show() { GetObject().SetActive(true); }

void AddKisekiResultUpPopUp::Hide() {
  GetObject().SetActive(false);
  GetObject().GetAbove<FerrisWheelPopupPanel>()->OnCloseBtnClicked();
}
}  // namespace FerrisWheel
