// What comes and goes over a battle: warnings, smoke, banners, balloons.
#include <algorithm>

#include <fmt/format.h>

#include "app/template_queue.h"
#include "assets/asset_bundle_manager.h"
#include "assets/loading_manager.h"
#include "battle/screens/hud/battle_link_bonus_ui.h"
#include "battle/screens/hud/battle_ui_panel.h"
#include "battle/screens/hud/hud_utility.h"
#include "battle/sim/battle_manager.h"
#include "battle/sim/battle_resources.h"
#include "battle/sim/field/battle_bgm.h"
#include "battle/sim/flow/battle_states.h"
#include "battle/sim/quest/quest_data_manager.h"
#include "battle/sim/special_attack_data_manager.h"
#include "battle/stage/stage_type.h"
#include "net/models.h"
#include "net/records/quests.h"
#include "net/table_manager.h"

using BattleUtility::IsAnimFin;
using HudUtility::HasEnded;
using HudUtility::PlaySound;

namespace {
std::string TrapPicturePath(const std::string& effectID) {
  return "Assets/AssetBundle/Images/Battle/TrapCutIn/" + effectID + ".png";
}

// The ways in which a trap may show itself.
std::vector<const DB::QuestTrapEffect*> EffectsOf(const DB::QuestTrap& trap) {
  std::vector<const DB::QuestTrapEffect*> effects;
  for (const DB::QuestTrapEffect& effect : TableManager<DB::QuestTrapEffect>::GetData()) {
    if (effect.group_id == trap.effect_group_id) effects.push_back(&effect);
  }
  return effects;
}

// One of them by their rates; null when there is none.
const DB::QuestTrapEffect* DrawEffect(const DB::QuestTrap& trap) {
  const auto effects = EffectsOf(trap);
  int sum = 0;
  for (const DB::QuestTrapEffect* effect : effects) sum += effect->rate;
  int drawn = sum > 0 ? Random::LookInt(0, sum) : 0;
  for (const DB::QuestTrapEffect* effect : effects) {
    drawn -= effect->rate;
    if (drawn < 0) return effect;
  }
  return effects.empty() ? nullptr : effects.back();
}
}  // namespace

// ---- between waves --------------------------------------------------------------------------------------------------

Task BattleUIPanel::playWaveChangeStart() {
  constexpr float kCurtainFade = .5f;
  const Ref<BattleManager> director = BattleManager::instance();
  const auto idle = director->BattleFSM->GetState<BattleIdleState>(BattleFSM::BattleState::IDLE);
  const auto& enemies = director->WaveDataList.at(std::size_t(director->CurrentWaveIndex)).BattleUnitDataList;
  if (std::any_of(enemies.begin(), enemies.end(), [](const BattleUnitData& enemy) { return enemy.IsBoss; })) {
    const DB::Model::Quest* quest = TableManager<DB::Model::Quest>::Get(director->QuestID);
    const bool isSpecial = quest && quest->IsEventSpecialBoss();
    const bool isSortie = IsBossFight(stageType());
    const Ref<Object> warning = isSpecial ? SpeialBossEffectGo : isSortie ? SortieBossEffectGo : BossEffectGo;
    if (*LoadingManager::inLoading) {  // a boss in the first wave: the warning is not spent behind the curtain
      co_await Until([] { return !*LoadingManager::inLoading; });
      co_await RealSeconds(kCurtainFade);
    }
    warning->SetActive(true);
    BattleBGM::PlayBossBGM(director->QuestID, director->CurrentWaveIndex);
    co_await Until([warning] { return HasEnded(warning->Get<Animator>(), "Out"); });
    warning->SetActive(false);
  }
  if (idle) idle->OnAnimStateFin();
}

Task BattleUIPanel::playWaveChangeAtEnd() {
  PlaySound("SE_Battle_Smoke");
  const Animators smoke = showEffects(WaveChangeGo);
  co_await NextFrame();
  co_await Until([&smoke] { return IsAnimFin(smoke); });
  showEffects(WaveChangeGo, false);
}

void BattleUIPanel::restartBattle() { StartTask(playEffectForRestartBattle()); }

Task BattleUIPanel::playEffectForRestartBattle() {
  const Animators smoke = showEffects(WaveChangeGo);
  BattleManager::instance()->RestartBattle();
  BattleManager::instance()->SaveBattleData();
  announceSpecialAttackAnew();
  co_await NextFrame();
  co_await Until([&smoke] { return IsAnimFin(smoke); });
  co_await Seconds(.5f);
  showEffects(WaveChangeGo, false);
}

// ---- link bonuses ---------------------------------------------------------------------------------------------------

// One banner after another, in groups; a group waits until the one before has gone.
Task BattleUIPanel::playLinkBonusUI(std::vector<LinkDataInst*> links) {
  using State = BattleLinkBonusUI::LinkBonusState;
  constexpr std::size_t kGroup = 5;
  PlaySound("SE_Battle_LinkBonus");
  LinkBonusGo->SetActive(true);

  std::vector<Ref<BattleLinkBonusUI>> shown;
  auto parkAll = [this, &shown] {
    for (Ref<BattleLinkBonusUI> banner : std::exchange(shown, {})) linkBonusQueue->EnqueueGo(&banner->GetObject());
  };
  for (std::size_t i = 0; i < links.size(); ++i) {
    const Ref<Object> copy = linkBonusQueue->DequeueGo();
    copy->SetParent(LinkBonusTemplate->Parent(), Keep::Nothing);
    copy->SetLocalPosition({0, 1.5f - 40 * float(i % kGroup), 0});
    const Ref<BattleLinkBonusUI> banner = copy->Get<BattleLinkBonusUI>();
    shown.push_back(banner);
    StartTask(banner->Initialize(links[i]));

    if (i + 1 == links.size()) {
      co_await Until([banner] { return banner->State != State::IN; });
      const Ref<Animator> band = LinkBonusGo->Get<Animator>();
      band->Play("Out", 0, 0);
      co_await Until([band] { return HasEnded(band, "Out"); });
    } else if (shown.size() < kGroup) {
      co_await Frames(5);
    } else {
      co_await Until([banner] { return banner->State == State::FIN; });
      parkAll();
    }
  }
  parkAll();
  LinkBonusGo->SetActive(false);
}

// ---- traps ----------------------------------------------------------------------------------------------------------

void BattleUIPanel::preloadTrapPictures() {
  // Not GetQuestData: it would build a sortie anew, without the drops that its enemies have just been given.
  const auto& quests = QuestDataManager::instance().QuestDataDict;
  const auto quest = quests.find(BattleManager::instance()->QuestID);
  if (quest == quests.end()) return;
  for (const WaveData& wave : quest->second.QuestInfo.WaveList) {
    const DB::QuestTrap* trap = TableManager<DB::QuestTrap>::Get(wave.TrapID);
    if (!trap) continue;
    for (const DB::QuestTrapEffect* effect : EffectsOf(*trap)) {
      const std::string id = effect->effect_id;
      if (!distressTrapTexture.try_emplace(id).second) continue;
      AssetBundleManager::GetObject<PictureAsset>(
          TrapPicturePath(id), {this, [this, id](Ref<PictureAsset> asset) { onLoadDistressTrapImageFin(id, asset); }});
    }
  }
}

void BattleUIPanel::onLoadDistressTrapImageFin(const std::string& effectID, Ref<PictureAsset> asset) {
  if (!asset) return;
  asset->picture->Prepare();
  distressTrapTexture[effectID] = asset->picture;
}

// As the battle begins: this quest has a trap.
Task BattleUIPanel::onDistrssTrapOccured(const DB::QuestTrap* trap) {
  const std::vector<Ref<Object>> parts{&TrapBandBaseAnimator->GetObject(), TrapListAnimator->GetObject().Parent(),
                                       BattleMessageGo};
  showEffects(parts);
  TrapListAnimator->GetObject().GetBelow<Text>(WithHidden)->text = trap->name;
  TrapBandBaseAnimator->Play("In");
  TrapListAnimator->Play("In");
  co_await Frames(60);
  TrapBandBaseAnimator->Play("Out");
  TrapListAnimator->Play("Out");
  co_await Until([this] { return HasEnded(TrapBandBaseAnimator, "Out") && HasEnded(TrapListAnimator, "Out"); });
  showEffects(parts, false);
}

// Before each strike: whoever has set the trap looks in and says something.
Task BattleUIPanel::showDistressTrapMessage(const DB::QuestTrap* trap) {
  showEffects({TrapTopGo, TrapGo});
  const DB::QuestTrapEffect* effect = DrawEffect(*trap);
  TrapMessageText->text = effect ? effect->trap_text : trap->detail;
  const Shared<Picture> picture = effect ? distressTrapTexture[effect->effect_id] : Shared<Picture>();
  for (Ref<Image> image : TrapTopGo->Child("Chara/Group")->AllBelow<Image>(WithHidden)) {
    if (effect && !picture)
      AssetBundleManager::GetTexture(TrapPicturePath(effect->effect_id), image);
    else
      image->picture = picture;
  }
  if (effect) PlaySound("SE_Battle_Trap");
  co_await Seconds(1);
  showEffects({TrapTopGo, TrapGo}, false);
}

// ---- talk -----------------------------------------------------------------------------------------------------------

void BattleUIPanel::onQuestTalkStart(Ref<BattleUnit> speaker, const std::string& word) {
  Child("02Canvas")->SetActive(false);
  QuestTalkGo->SetActive(false);  // each line pops up anew
  QuestTalkGo->SetActive(true);
  QuestTalkGo->Get<Text>("Balloon/Right/Text")->text = word;

  const Ref<Rect> field = Get<Rect>("01Canvas");
  Vec2 place = HudUtility::FieldToLocal(*field, speaker->UnitGo->Position() + Vec3{0, 1.6f, 0});
  const float leftEdge = field->GetObject().LocalPosition().x - field->Size().x / 2;
  const float width = QuestTalkGo->Get<Rect>("Balloon/Right/Text")->Size().x;
  if (place.x - width / 2 <= leftEdge) place.x = leftEdge + .7f * width;
  QuestTalkGo->Child("Balloon")->SetLocalPosition(place);

  const int voice = BattleUtility::UnitIdToVoiceID(speaker->BattleUnitData.HeroID);
  AudioManager::Play("VO_BattleTalk", fmt::format("VO_TALK_{:03}", voice));
}

void BattleUIPanel::onQuestTalkEnd() {
  Child("02Canvas")->SetActive(true);
  QuestTalkGo->SetActive(false);
}

// ---- skills and the special attack ----------------------------------------------------------------------------------

// A flash hides the change of the background: it covers that from the first frame on, and fades back along the curve.
Task BattleUIPanel::showHideSkillMaskImage() {
  constexpr float kSeconds = .1f;
  SkillMaskImage->GetObject().SetActive(true);
  for (float elapsed = 0; elapsed <= kSeconds; elapsed += Clock::delta) {
    SkillMaskImage->colour.a = SkillMaskCurve.At(1 - elapsed / kSeconds);
    co_await NextFrame();
  }
  SkillMaskImage->GetObject().SetActive(false);
}

Task BattleUIPanel::showSpeicalAttackName() {
  const Ref<Group> banner = SkillMessageGo->Get<Group>();
  SkillMessageGo->SetActive(true);
  banner->opacity = 1;
  SkillMessageGo->GetBelow<Text>()->text = BattleManager::instance()->SpecialAttackData->Name;
  co_await Seconds(1.5f);
  co_await Tween(1, 0, .5f, Ease::linear, {banner, [banner](float opacity) { banner->opacity = opacity; }});
  SkillMessageGo->SetActive(false);
}

void BattleUIPanel::showHideBattleUI(bool active) {
  for (const char* part : {"01Canvas", "02Canvas/Bottom", "02Canvas/Up", "02Canvas/Band"})
    Child(part)->SetActive(active);
  if (active) return;
  for (const char* band : {"02Canvas/Band/Bonus", "02Canvas/Band/Trap"}) Child(band)->SetActive(false);
}
