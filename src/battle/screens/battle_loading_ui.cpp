#include "battle/screens/battle_loading_ui.h"

#include <fmt/format.h>
#include <algorithm>
#include <cmath>

#include "app/common_utility.h"
#include "assetfw/brisklet.h"
#include "assets/asset_bundle_manager.h"
#include "assets/audio_manager.h"
#include "battle/sim/battle_resources.h"
#include "battle/sim/battle_save_data.h"
#include "battle/sim/quest/quest_data_manager.h"
#include "battle/stage/stage_type.h"
#include "cards/card_data_manager.h"
#include "decks/deck_edit_manager.h"
#include "net/records/cards.h"

REGISTER(BattleLoadingUI, LoadingView)

namespace {
constexpr Vec3 CENTER_POS{0, -110, 0};
constexpr Vec3 SFX_ADD_POS{0, 110, 0};
constexpr float SPINE_RATIO = 1.1041666f;  // fighters are drawn so much larger
constexpr float kFigureScale = 130, kPitch = 190;
constexpr float kLongestWait = 3;

QuestDataManager& Quests() { return QuestDataManager::instance(); }

std::string getEffetName(std::int64_t hero) {
  // By team: heroes count from 201, 301 … 801.
  constexpr const char* kElements[] = {"fire", "Light", "wind", "Coin", "Cyber", "Smoke", "Distress"};
  const std::int64_t team = std::clamp<std::int64_t>((hero - 201) / 100, 0, std::ssize(kElements) - 1);
  return fmt::format("Assets/AssetBundle/Effects/Battle/Prefabs/Units/Ef_Transform_{}.prefab", kElements[team]);
}

void KeepInMemory(const std::string& path) { Brisklet::AssetBundle_IgnoreUnloadOnMemeoryAssetBundle(path); }

DeckData DeckOf(const BattleSaveData& save) {
  DeckData deck("tmp");
  for (std::size_t slot = 0; slot < std::min(save.HeroUnitSaveDataList.size(), deck.CardIDList.size()); ++slot) {
    deck.CardIDList[slot] = save.HeroUnitSaveDataList[slot].UnitData.UserCardID;
    deck.ClothIDList[slot] = save.HeroUnitSaveDataList[slot].UnitData.ClothID;
  }
  return deck;
}

DeckData ChosenDeck() {
  DeckEditManager& decks = DeckEditManager::instance();
  return Quests().IsTutorial ? decks.GetTutorialDeckData() : decks.GetDeckData(Quests().CurrentDeckIndex);
}

void SayTransform(std::int64_t hero) {
  AudioManager::Play("VO_HENSIN", fmt::format("VO_HENSIN_{:03}", BattleUtility::UnitIdToVoiceID(hero)));
}
}  // namespace

void BattleLoadingUI::OnEnable() {
  AssetBundleManager::SetEnebaleObjectCash();
  holdsCache = true;
  isCanLoad = true;
  Scenes::unloaded.Add({this, &BattleLoadingUI::SceneManager_activeSceneChanged});

  std::optional<BattleSaveData> save;
  if (Quests().UseBattleSaveData) save = CommonUtility::LoadData<BattleSaveData>(BattleUtility::BATTLE_SAVE_FILE_NAME);
  const std::int64_t quest = save ? save->QuestID : Quests().CurrentStageInst;
  const StageType type = quest == 0 ? StageType::HERO_SHOW : StageType(BattleUtility::GetStageType(quest));
  BandGo->Child("ShowBattle")->SetActive(IsShow(type));
  BandGo->Child("SortieBattle")->SetActive(IsBossFight(type));

  deckData = save ? DeckOf(*save) : ChosenDeck();
  loadedBattleUnit = 0;
  needLoadBattleUnit = deckData.CardCount();
  UpdateProgressBar(0);
  preloadEffect();
  loadHero(IsShow(type));
}

void BattleLoadingUI::SceneManager_activeSceneChanged(const std::string&) { isCanLoad = false; }

void BattleLoadingUI::UpdateProgressBar(float ratio) {
  ProgressBarGo->Get<Text>("ProgressNum")->text = fmt::format("{}％", int(std::floor(ratio * 100)));
  ProgressBarGo->Get<Image>("Gauge/Slc_Gauge")->fill = ratio;
  TouchScreenGo->SetActive(ratio >= 1);
}

Task BattleLoadingUI::WaitForLoadAllResources(bool isWait) {
  if (!isWait) {
    isCanLoad = true;
    UpdateProgressBar(.5f);
    co_return;
  }
  for (float elapsed = 0; loadedBattleUnit < needLoadBattleUnit && elapsed < kLongestWait; elapsed += Clock::delta)
    co_await NextFrame();
  UpdateProgressBar(.8f);
}

void BattleLoadingUI::OnHide() {
  Log::Debug("******************************** OnHide()");
  clear();
}

void BattleLoadingUI::OnDisable() { clear(); }

void BattleLoadingUI::clear() {
  if (!std::exchange(holdsCache, false)) return;
  StopTasks();
  Scenes::unloaded.Remove({this, &BattleLoadingUI::SceneManager_activeSceneChanged});
  CommonUtility::DestroyAllChilds(SpineRootGo);
  battleUnitGoList = {};
  effectDict.clear();
  Brisklet::ClearAllIgnoreUnloadAssetBundle();
  AssetBundleManager::SetDisableObjectCash();
}

// ---- the line-up ----------------------------------------------------------------------------------------------------

std::int64_t BattleLoadingUI::getHeroID(int slot) const {
  CardDataManager& cards = CardDataManager::instance();
  const std::int64_t id = deckData.CardIDList[std::size_t(slot)];
  const DB::Card* card = deckData.IsUserCardID ? cards.GetCardByUserCardID(id) : cards.GetCard(id);
  return card ? card->unit_id : id % 1000000 / 1000;  // card 120201001 is of hero 201
}

Vec3 BattleLoadingUI::getPosition(int posIndex) const {
  const float middle = float(needLoadBattleUnit - 1) / 2;
  return CENTER_POS + Vec3{(float(posIndex) - middle) * kPitch, 0, -1};
}

void BattleLoadingUI::preloadEffect() {
  for (int slot = 0; slot < DeckData::MAX_CARD_NUM; ++slot) {
    if (deckData.CardIDList[std::size_t(slot)] == 0) continue;
    const std::int64_t hero = getHeroID(slot);
    if (effectDict.try_emplace(hero).second) StartTask(loadEffectTemplate(hero));
  }
}

Task BattleLoadingUI::loadEffectTemplate(std::int64_t hero) {
  KeepInMemory(getEffetName(hero));
  const Ref<Object> effect = co_await AssetBundleManager::LoadObject(getEffetName(hero), SpineRootGo);
  effectDict[hero] = effect;
  if (!effect) co_return;
  effect->SetActive(false);
  for (Ref<Renderer> renderer : effect->AllBelow<Renderer>(WithHidden)) renderer->sortingLayer = SortingLayer::Effect;
}

void BattleLoadingUI::loadHero(bool isShow) {
  std::vector<int> filled;
  for (int slot = 0; slot < DeckData::MAX_CARD_NUM; ++slot)
    if (deckData.CardIDList[std::size_t(slot)] != 0) filled.push_back(slot);
  if (filled.empty()) return;

  const int voiced = filled[std::size_t(Random::LookInt(0, int(filled.size())))];
  const std::int64_t speaker = getHeroID(voiced);
  AudioManager::Play(fmt::format("VO_Hero_{}", speaker), isShow ? "VO_HERO_019" : "VO_HERO_020");
  After(2.5f, {this, [speaker] { SayTransform(speaker); }});
  for (int posIndex = 0; const int slot : filled) StartTask(loadSDCharacter({slot, posIndex++, slot == voiced}));
}

Task BattleLoadingUI::loadSDCharacter(Performer performer) {
  const auto slot = std::size_t(performer.slot);
  const auto canLoad = [this] { return BattleUtility::IsInit() && isCanLoad; };
  co_await Until(canLoad);
  const std::string hero = Quests().IsTutorial ? fmt::format("{:03}", getHeroID(performer.slot))
                                               : BattleUtility::GetBattleUnitDressHeroID(deckData.ClothIDList[slot]);
  const TaskHandle fighterLoad = StartTask(loadBattleUnit(performer.slot));
  const Ref<Object> everyday = co_await BattleUtility::GetMyRoomUnitGo(hero, {anyone, &KeepInMemory});
  if (everyday) place(everyday, performer.posIndex, kFigureScale);

  co_await Seconds(.5f);
  co_await Until(canLoad);
  co_await loadEffect(performer);
  co_await Until([&] { return !fighterLoad.Running() && canLoad(); });
  if (const Ref<Object> fighter = battleUnitGoList[slot]) {
    if (everyday) everyday->SetActive(false);
    place(fighter, performer.posIndex, kFigureScale * SPINE_RATIO);
  }
  ++loadedBattleUnit;
}

Task BattleLoadingUI::loadBattleUnit(int slot) {
  const BattleUtility::FigureOptions options{
      .showBoneFollow = false, .waitForSetBoneFollow = {}, .assetBundleName = {anyone, &KeepInMemory}};
  Ref<Object> fighter;
  if (Quests().IsTutorial) {
    const std::string hero = fmt::format("{:03}", getHeroID(slot));
    fighter = co_await BattleUtility::GetBattleUnitGo(hero, BattleUnitPathType::HERO, options);
  } else {
    fighter = co_await BattleUtility::GetBattleUnitGo(deckData.ClothIDList[std::size_t(slot)], options);
  }
  if (!fighter) co_return;
  fighter->SetActive(false);
  fighter->SetParent(SpineRootGo, Keep::Nothing);
  battleUnitGoList[std::size_t(slot)] = fighter;
}

Task BattleLoadingUI::loadEffect(Performer performer) {
  const std::int64_t hero = getHeroID(performer.slot);
  co_await Until([this, hero] { return effectDict[hero].has_value(); });
  if (const Ref<Object> original = *effectDict[hero]) {
    const Ref<Object> effect = Copy(original, SpineRootGo, Keep::Nothing);
    effect->SetLocalPosition(getPosition(performer.posIndex) + SFX_ADD_POS);
    effect->SetActive(true);
  }
  if (performer.hasVoice) AudioManager::Play("SE_Common", "SE_BattleLoad_Henshin");
  co_await Seconds(.5f);
}

// Each one stands in front of its neighbour to the right.
void BattleLoadingUI::place(Ref<Object> figure, int posIndex, float scale) {
  figure->SetParent(SpineRootGo, Keep::Nothing);
  figure->SetLocalPosition(getPosition(posIndex));
  figure->SetLocalScale({scale, scale, scale});
  figure->SetActive(true);
  if (const Ref<Renderer> renderer = figure->GetBelow<Renderer>()) renderer->order = needLoadBattleUnit - posIndex;
  if (const Ref<Animator> animator = figure->GetBelow<Animator>()) animator->Play("transform", 0, 0);
}
