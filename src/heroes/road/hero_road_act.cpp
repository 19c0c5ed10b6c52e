#include "heroes/road/hero_road_act.h"

#include <fmt/format.h>

#include "app/task_manager.h"
#include "app/unity_android.h"
#include "assets/asset_bundle_manager.h"
#include "assets/audio_manager.h"
#include "cards/card_data_manager.h"
#include "net/records/cards.h"
#include "net/table_manager.h"

REGISTER(HeroRoadAct, Component, Animaiton_DeviceFooter_Evnet, Animaiton_Team_Evnet, Animaiton_CardLL_Event,
         Animaiton_CardL_Event, PlayBloomVoice)

namespace {
void LoadDevicePart(const char* folder, const char* part, std::int64_t id, Ref<Image> image) {
  AssetBundleManager::GetTexture(
      fmt::format("Assets/AssetBundle/Images/Evolution/{}/HeroRoadAct_{}{}.png", folder, part, id), image,
      {image, [image] { image->SetEnabled(bool(image->picture)); }});
}
}  // namespace

void HeroRoadAct::SetDataInfo(const DB::Card& blooming, Callback<void(const DB::CardEvolution*)> ended) {
  card = &blooming;
  unit = TableManager<DB::Unit>::Get(card->unit_id);
  onBloomEnd = ended;
  SetLayerAllChild(GetObject(), Layer::Popup);
  Ref<Object> camera = FindObject("UI_CameraPopup");
  for (const char* canvas : {"Canvas_BG", "Canvas"}) Get<Canvas>(canvas)->camera = camera->Get<Camera>();
  backKeyRests_ = UnityAndroid::HoldEscape();

  // Fetched ahead, so that it is there when the flash fades.
  AssetBundleManager::GetAny(CardPath("L", 1), {});
}

void HeroRoadAct::SetLayerAllChild(Ref<Object> object, Layer layer) { object->SetLayer(layer); }

std::string HeroRoadAct::CardPath(const char* size, int bloom) const {
  return fmt::format("Assets/AssetBundle/Images/Card/{0}/Card{0}{1}_{2}.png", size, card->asset_id, bloom);
}

void HeroRoadAct::Animaiton_DeviceFooter_Evnet() {
  if (unit) LoadDevicePart("DeviceFooter", "DeviceFooter", unit->team_id, deviceFooter);
}

void HeroRoadAct::Animaiton_Team_Evnet() {
  if (!unit) return;
  LoadDevicePart("DeviceIcon", "DeviceTeamIcon", unit->team_id, deviceTeamIcon);
  LoadDevicePart("DeviceName", "DeviceName", unit->id, deviceName);
}

void HeroRoadAct::Animaiton_CardLL_Event() {
  if (!card) return;
  const std::string path = CardPath("LL", 0);
  Log::Debug(" ----- before load path ----- = " + path);
  AssetBundleManager::GetTexture(path, cardLL);
}

void HeroRoadAct::Animaiton_CardL_Event() {
  if (!card) return;
  const std::string path = CardPath("L", 1);
  Log::Debug(" ----- after load path ----- = " + path);
  for (const Ref<Image>& image : cardL) AssetBundleManager::GetTexture(path, image);
  if (Ref<Button> button = hitTF->Get<Button>()) {
    button->interactable = true;
    button->clicked.Set({this, &HeroRoadAct::End});
  }
}

void HeroRoadAct::PlayBloomVoice() {
  if (card) AudioManager::Play(fmt::format("VO_Hero_{}", card->unit_id), "VO_HERO_024");
}

void HeroRoadAct::End() {
  if (!std::exchange(backKeyRests_, {})) return;  // a second tap
  AudioManager::Play("SE_Common", "Lv_BGM_Reset");
  TaskManager::StartCoroutine(coroutine_DelWati());
  onBloomEnd(CardDataManager::instance().GetEvolutionData(card->id));
}

Task HeroRoadAct::coroutine_DelWati() {
  co_await NextFrame();
  Log::Debug("--- 演出削除 ---");
  Destroy(GetObject());
}
