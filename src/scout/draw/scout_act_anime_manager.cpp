#include "scout/draw/scout_act_anime_manager.h"

#include <fmt/format.h>

#include <algorithm>

#include "app/common_utility.h"
#include "assets/asset_bundle_manager.h"
#include "assets/audio_manager.h"
#include "assets/loading_manager.h"
#include "net/records/cards.h"
#include "scout/draw/scout_act_scene.h"
#include "scout/draw/scout_act_ui.h"
#include "scout/result/scout_result_panel.h"
#include "ui/showing.h"

REGISTER(Scout::ScoutActAnimeManager::PlayItemCallback, void)
REGISTER(Scout::ScoutActAnimeManager::PlayListItem, void)
REGISTER(Scout::ScoutActAnimeManager::PlayListItemList, void)
REGISTER(Scout::ScoutActAnimeManager, Component, OnNextEffect, PlayEffect01, PlayCoinEffect01, PlayCoinEffect10,
         PlayHeroAndEnemyCharacterEffect, Play10CharacterEffect, StopCartSound, AllSpineRemove,
         WaitForFramwToShowScoutActUI, WaitForFrameToPlayCoinGachaOutAnim)
REGISTER(ScoutAnimeEvent, Component, OnUpdateResultData, OnScreenButton)

namespace Scout {
namespace {
constexpr const char* DEFAULT_VELQUIN_ID = "2001";
constexpr float HERO_SPINE_CORRECTION_POS_Y = -3;
constexpr int SPINE_DATA_CORRECTION = 1;
constexpr std::size_t SINGLE_GACHA = 1;
constexpr int WAIT_FRAME_COIN_GACHA = 3, FIRST_WAIT_FRAME_SCOUT = 76, SECOND_WAIT_FRAME_SCOUT = 30;
constexpr Vec3 SCOUT_SPINE_SCALE{1.6f, 1.6f, 1.6f};

constexpr const char* kCharacter = "spine(Clone)";
constexpr const char* kEnemyId = "1006";
constexpr float kAlmostOver = .999f;  // the callbacks at the clip's end still come

const std::vector<Prize>& Prizes() { return ScoutActInfo::Current().Result; }

std::string SilhouetteOf(const Prize& prize) { return fmt::format("100{}", GetRare(prize) - SPINE_DATA_CORRECTION); }

// With its pictures made, so that no frame of the show waits for them. None when it cannot be had.
TaskOf<Ref<Object>> LoadFigure(std::string id, Ref<Object> parent) {
  Ref<Object> made =
      co_await AssetBundleManager::LoadObject("Assets/AssetBundle/Spines/Gacha/" + id + "/spine.prefab", parent);
  if (Ref<Figure> figure = made ? made->GetBelow<Figure>(WithHidden) : Ref<Figure>()) co_await figure->Prepare();
  co_return made;
}

// Nothing when the place is empty.
void PlayCharacter(Ref<Object> slot, std::string_view motion) {
  if (Ref<Object> character = slot->Child(kCharacter)) character->Get<Animator>()->Play(motion, 0, 0);
}
}  // namespace

void ScoutActAnimeManager::Init() {
  StopTasks();
  loadCount = 0;
  maxLoadCount = 0;
  resultIndex = 0;
  hasEnded_ = false;
  scoutResultPanel->GetObject().SetActive(false);
  GetObject().SetActive(true);
  AllSpineRemove();
  screenButton->clicked.Clear();
  spineGenerateFlg = true;
  OnScreenBtnTappedFlg = false;

  const ScoutActInfo& draw = ScoutActInfo::Current();
  isMulti = draw.Result.size() != SINGLE_GACHA;
  stateName = isMulti ? "MultiIn" : "SingleIn";
  playQueue.clear();
  const auto enqueue = [this](const PlayList& steps) { playQueue.insert(playQueue.end(), steps.begin(), steps.end()); };
  if (draw.IsCoin()) {
    backObj->SetActive(false);
    enqueue(isMulti ? coinMultiEffectList : coinSingleEffectList);
    StartTask(PreparePictures());
  } else {
    if (draw.ScoutData->ScoutID != 0) {
      LoadVelquin();
      LoadVelquinCar();
    }
    LoadHeroAndEnemySpine();
    Expect(PreparePictures());
    enqueue(scoutStartEffectList);
    enqueue(isMulti ? scoutMultiEffectList : socutSingleEffectList);
  }
  PlayEffect();
  StartTask(WaitForLoads());
}

// ---- loading ----

void ScoutActAnimeManager::Expect(Task load) {
  ++maxLoadCount;
  StartTask(CountWhenEnded(std::move(load)));
}

Task ScoutActAnimeManager::CountWhenEnded(Task load) {
  Finally count([this] { ++loadCount; });
  co_await std::move(load);
}

void ScoutActAnimeManager::LoadVelquin() { Expect(LoadOwnOrDefault("velquin", "velquin", &velquin)); }

void ScoutActAnimeManager::LoadVelquinCar() { Expect(LoadOwnOrDefault("cart", "velquin_base", &velquinBase)); }

Task ScoutActAnimeManager::LoadOwnOrDefault(std::string part, std::string name, Ref<Object>* kept) {
  Ref<Object> made = co_await LoadFigure(ScoutActInfo::Current().ScoutData->SpineID + part, velquinImage);
  if (!made) made = co_await LoadFigure(DEFAULT_VELQUIN_ID + part, velquinImage);
  if (!made) co_return;
  made->name = name;
  *kept = made;
  if (velquinBase) velquinBase->SetIndex(0);
}

void ScoutActAnimeManager::LoadHeroAndEnemySpine() {
  std::size_t next = 0;
  for (Ref<Object> slot : spineGo->Children()) {
    if (slot->name == "Hero")
      Expect(LoadCharacter(SilhouetteOf(Prizes().front()), slot, true));
    else if (slot->name == "Enemy")
      Expect(LoadCharacter(kEnemyId, slot, true));
    else if (isMulti && next < Prizes().size())
      Expect(LoadCharacter(SilhouetteOf(Prizes()[next++]), slot, false));
    else if (!isMulti)
      break;
  }
}

Task ScoutActAnimeManager::LoadCharacter(std::string id, Ref<Object> slot, bool isLarge) {
  Ref<Object> made = co_await LoadFigure(id, slot);
  if (!made) co_return;
  made->SetIndex(0);
  if (isLarge)
    made->SetLocalScale(SCOUT_SPINE_SCALE);
  else
    made->SetLocalPosition(made->LocalPosition() + Vec3{0, HERO_SPINE_CORRECTION_POS_Y, 0});
}

Task ScoutActAnimeManager::PreparePictures() {
  prepared_.clear();
  for (const Prize prize : std::vector(Prizes())) {
    const DB::Card* card = CardOf(prize);
    if (!card) continue;
    std::vector<std::string> paths = ScoutActUI::PicturesOf(*card);
    paths.push_back(  // for the result
        fmt::format("Assets/AssetBundle/Images/Card/{0}/Card{0}{1}_0.png", isMulti ? "S" : "LL", card->asset_id));
    for (const std::string& path : paths) {
      Shared<Picture> picture = co_await AssetBundleManager::LoadPicture(path);
      if (!picture) continue;
      picture->Prepare();
      prepared_.push_back(picture);
    }
  }
}

Task ScoutActAnimeManager::WaitForLoads() {
  {
    LoadingManager::Show(LoadingManager::LoadingType::LIGHTWEIGHT_LOADING);
    Finally hide([] { LoadingManager::HideLightWeight(); });
    co_await Until([this] { return loadCount == maxLoadCount; });
  }
  touchScreen->SetEnabled(true);
  StartTask(waitForVelquinActive());
  co_await NextFrame();
  OnScreenBtnTappedFlg = true;
}

// ---- steps ----

void ScoutActAnimeManager::OnNextEffect() { PlayEffect(); }

void ScoutActAnimeManager::PlayEffect() {
  if (playQueue.empty()) return;
  const PlayListItemList step = playQueue.front();
  playQueue.pop_front();
  for (const PlayListItem& item : step.PlayItemList) playItem(item);
}

void ScoutActAnimeManager::playItem(const PlayListItem& item) {
  item.animator->GetObject().SetActive(true);
  item.animator->SetEnabled(true);
  item.animator->ClearEvents(item.clipName);
  item.animator->Play(item.name, 0, 0);
  StartTask(item.type == PlayItemType::SCREEN_TAP ? WaitForTap() : BindCallbacks(item));
}

Task ScoutActAnimeManager::BindCallbacks(PlayListItem item) {
  co_await NextFrame();
  for (const PlayItemCallback& timed : item.callback)
    item.animator->AddEvent(item.clipName, timed.time, {this, [call = timed.callback] { call(); }});
}

Task ScoutActAnimeManager::WaitForTap() {
  co_await Until([this] { return Pointer::Released() && OnScreenBtnTappedFlg; });
  PlayEffect();
}

void ScoutActAnimeManager::OnScreenButton() {
  screenButton->clicked.Set({this, &ScoutActAnimeManager::SkipToLastStep});
}

void ScoutActAnimeManager::SkipToLastStep() {
  screenButton->clicked.Clear();
  while (playQueue.size() > 1) playQueue.pop_front();
  PlayEffect();
}

void ScoutActAnimeManager::PlayEffect01() { PlayOmen(scout01EffectNormalList, scout01EffectRareList); }

void ScoutActAnimeManager::PlayCoinEffect01() { PlayOmen(coin01EffectNormalList, coin01EffectRareList); }

void ScoutActAnimeManager::PlayCoinEffect10() { PlayOmen(coin10EffectNormalList, coin10EffectRareList); }

void ScoutActAnimeManager::PlayOmen(const PlayList& normal, const PlayList& rare) {
  const bool isRare = std::ranges::any_of(Prizes(), [](const Prize& prize) { return GetRare(prize) == SSR; });
  for (const PlayListItemList& step : isRare ? rare : normal)
    for (const PlayListItem& item : step.PlayItemList) playItem(item);
}

void ScoutActAnimeManager::StopCartSound() { AudioManager::StopPlayback("SE_Scout", "GAME_SE_04SCO_0004_Cart_Run"); }

Task ScoutActAnimeManager::WaitForFramwToShowScoutActUI() {
  hasEnded_ = true;
  co_await Frames(FIRST_WAIT_FRAME_SCOUT);
  scoutActUIGo->SetActive(true);
  co_await Frames(SECOND_WAIT_FRAME_SCOUT);
}

Task ScoutActAnimeManager::WaitForFrameToPlayCoinGachaOutAnim() {
  co_await Frames(WAIT_FRAME_COIN_GACHA);
  coinGachaAct->Play("Out", 0, 0);
}

// ---- characters ----

void ScoutActAnimeManager::showHideCharacterEffect(int rare, Ref<Object> character, bool playSound) {
  const std::string_view effect = rare == SSR ? "KiraSSR" : rare == SR ? "KiraSR" : "";
  if (playSound && !effect.empty())
    AudioManager::Play("SE_Scout", rare == SSR ? "GAME_SE_04SCO_0022_Appear_SSR" : "GAME_SE_04SCO_0021_Appear_SR");
  for (Ref<Object> child : character->Children())
    if (child->Get<ParticleSystem>()) child->SetActive(!effect.empty() && NameHas(child, effect));
}

void ScoutActAnimeManager::PlayHeroAndEnemyCharacterEffect() {
  for (Ref<Object> slot : spineGo->Children()) {
    if (slot->name == "Hero" || slot->name == "Enemy") slot->Get<Animator>()->Play(stateName, 0, 0);
    if (slot->name == "Hero") showHideCharacterEffect(GetRare(Prizes().front()), slot, true);
  }
}

Task ScoutActAnimeManager::Play10CharacterEffect() {
  std::vector<Ref<Object>> waiting = spineGo->Children();  // none in the place of each that has come
  std::erase_if(waiting, [](Ref<Object> slot) { return !NameHas(slot, "Result"); });
  for (std::size_t left = waiting.size(); left > 0;) {
    co_await NextFrame();
    if (!spineGenerateFlg) co_return;
    for (std::size_t i = 0; i < waiting.size(); ++i) {
      if (!waiting[i] || !waiting[i]->Active()) continue;
      if (i < Prizes().size()) {
        showHideCharacterEffect(GetRare(Prizes()[i]), waiting[i], true);
        PlayCharacter(waiting[i], "hero_04_more");
      }
      waiting[i]->Get<Animator>()->Play("In", 0, 0);
      waiting[i] = {};
      --left;
    }
  }
}

void ScoutActAnimeManager::UpdateResultData() {
  const auto& things = GetObject().GetAbove<ScoutActScene>()->ScoutResultInfo.ResultItem;
  if (resultIndex < int(things.size())) cardName->text = things[resultIndex++].Name;
}

// ---- the end ----

void ScoutActAnimeManager::ShowScoutResult() {
  if (hasEnded_) return;  // its last callbacks would come a second time
  if (ScoutActInfo::Current().IsCoin()) {
    coinGachaAct->Play(stateName, 0, kAlmostOver);
    return;
  }
  while (!playQueue.empty()) PlayEffect();  // only the last step knows how the show ends
  StopCartSound();
  scoutAct->Play(stateName, 0, kAlmostOver);
  StartTask(waitForVelquinActive());
  StartTask(delayHideEffect());
}

Task ScoutActAnimeManager::waitForVelquinActive() {
  co_await Until([this] { return !velquinBase || velquinBase->ActiveInTree(); });
  co_await Until([this] { return !velquinBase || velquinBase->Get<Animator>()->State().time >= .01f; });
  if (!velquinBase) co_return;
  velquinBase->Get<Animator>()->Play("truck_loop", 0, 1);
  if (velquin) velquin->Get<Animator>()->Play("velkwin_loop", 0, 0);
}

Task ScoutActAnimeManager::delayHideEffect() {
  spineGenerateFlg = false;
  co_await Until([this] { return scoutAct->State().time >= 1; });
  scoutAct->SetEnabled(false);
  for (Ref<ParticleSystem> particles : scoutAct->GetObject().AllBelow<ParticleSystem>()) {
    particles->Stop();
    particles->GetObject().SetActive(false);
  }
  for (Ref<Object> slot : spineGo->Children()) TakeFinalPose(slot);
  co_await NextFrame();
}

void ScoutActAnimeManager::TakeFinalPose(Ref<Object> slot) {
  const bool isHero = slot->name == "Hero";
  const bool stands = isMulti ? NameHas(slot, "Result") : isHero;
  slot->SetActive(stands);
  if (!stands) return;
  const std::size_t index = isHero ? 0 : std::size_t(NumbersIn(slot->name).at(0) - 1);
  if (index >= Prizes().size()) return;
  PlayCharacter(slot, "hero_05_wait_loop");
  if (isHero)
    slot->Get<Animator>()->Play(stateName, 0, 1);
  else
    slot->Get<Animator>()->Play(index == 0 ? "In" : "Loop", 0, 0);
  showHideCharacterEffect(GetRare(Prizes()[index]), slot, false);
}

void ScoutActAnimeManager::ResetScoutAct() {
  StopTasks();  // or a step that waits for a tap would go on behind the result
  playQueue.clear();
  if (ScoutActInfo::Current().IsCoin()) {
    coinGachaAct->Play("Out", 0, 0);
    return;
  }
  StopCartSound();
  scoutAct->SetEnabled(true);
  scoutAct->Play("Out", 0, 0);
  StartTask(waitForVelquinActive());
  for (Ref<Figure> figure : spineGo->AllBelow<Figure>(WithHidden)) figure->replacement = {};
  for (Ref<Object> slot : spineGo->Children()) {
    for (Ref<Object> part : slot->Children())
      if (NameHas(part, "Kira")) part->SetActive(false);
    slot->SetActive(false);
  }
}

void ScoutActAnimeManager::VelquinSpineRemove() {
  CommonUtility::DestroyAllChilds(velquinImage);
  velquinBase = {};
  velquin = {};
}

void ScoutActAnimeManager::SDSpineRemove() {
  for (Ref<Object> slot : spineGo->Children()) {
    for (Ref<Object> part : slot->Children()) {
      if (part->name == kCharacter)
        Destroy(part);
      else
        part->SetActive(false);
    }
  }
}

void ScoutActAnimeManager::AllSpineRemove() {
  VelquinSpineRemove();
  SDSpineRemove();
}
}  // namespace Scout
