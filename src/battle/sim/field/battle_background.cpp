#include "battle/sim/field/battle_background.h"

#include <fmt/format.h>

#include "app/common_utility.h"
#include "assets/asset_bundle_manager.h"
#include "battle/sim/battle_manager.h"
#include "battle/sim/quest/quest_data_manager.h"

void BattleBackground::Initialize(Ref<Object> bgGo) {
  BgGo = bgGo;
  if (!bgGo) return;
  bgImage = bgGo->GetBelow<Image>(WithHidden);
  effectsGo = bgGo->Child("Effect");
  maskGo = bgGo->Child("mask");
}

void BattleBackground::UpdateBackGround(std::int64_t questID, int waveIndex) {
  // The first picture is asked for before the director has its waves.
  const QuestData* quest = waveIndex == 0 ? QuestDataManager::instance().GetQuestData(questID) : nullptr;
  const std::vector<WaveData>& waves = quest ? quest->QuestInfo.WaveList : BattleManager::instance()->WaveDataList;
  const auto index = std::size_t(waveIndex);
  if (!BgGo || index >= waves.size()) return;

  const int bgID = waves[index].BgID;
  // A resumed battle begins at a later wave with the first one's picture.
  if (bgID == 0 || (index > 0 && bgID == wantedBgID)) return;
  wantedBgID = bgID;
  BattleManager::instance()->StartTask(loadPicture(bgID));
  showEffects(bgID);
}

Task BattleBackground::PreLoad(std::vector<WaveData> waves) {
  if (!BgGo) co_return;
  for (const WaveData& wave : waves) {
    if (wave.BgID == 0) continue;
    if (const Shared<Picture> picture = co_await fetchPicture(wave.BgID)) picture->Prepare();
  }
}

TaskOf<Shared<Picture>> BattleBackground::fetchPicture(int bgID) {
  if (pictures[bgID]) co_return pictures[bgID];
  const std::string path = fmt::format("Assets/AssetBundle/Images/Battle/Bg/BattleBg{}.png", bgID);
  co_return pictures[bgID] = co_await AssetBundleManager::LoadPicture(path);
}

Task BattleBackground::loadPicture(int bgID) {
  const Shared<Picture> picture = co_await fetchPicture(bgID);
  if (!picture || bgID != wantedBgID) co_return;
  picture->Prepare();  // the first one comes long before PreLoad asks for it
  bgImage->picture = picture;
  bgImage->Get<Rect>()->size = {1480, 1000};
}

// The first digit of a background is its place; the name of an effect ends with the place's number.
void BattleBackground::showEffects(int bgID) {
  CommonUtility::DestroyAllChilds(effectsGo);
  const std::string place = "0" + std::to_string(bgID).substr(0, 1);
  for (Ref<Object> original : BattleManager::instance()->BackgroundEffectList) {
    if (!original->name.ends_with(place)) continue;
    const Ref<Object> effect = Copy(original, effectsGo, Keep::Nothing);
    effect->SetLayer(Layer::UI);
    effect->SetActive(true);
  }
}

void BattleBackground::ShowHideMask(bool visible) {
  if (maskGo) maskGo->SetActive(visible);
}

void BattleBackground::ShakeCamera(float x, float y, float time) {
  if (!BgGo) return;
  constexpr float kCanvasUnits = 100;  // in one of the world
  for (Ref<Object> part : {Ref<Object>(&bgImage->GetObject()), effectsGo})
    BattleManager::instance()->StartTask(ShakeObject(part, Vec2{x, y} * kCanvasUnits, time));
}
