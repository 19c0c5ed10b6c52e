#include "battle/screens/results/battle_rank_up_ui.h"
#include <fmt/format.h>
#include <algorithm>
#include "app/team_info.h"
#include "app/unity_android.h"
#include "assets/audio_manager.h"
#include "battle/screens/results/lv_up_slider_anim_manager.h"
#include "battle/stage/stage_data_manager.h"
#include "battle/stage/stage_look.h"
#include "net/find_rows.h"
#include "net/models.h"
#include "net/records/events.h"
#include "net/table_manager.h"

REGISTER(BattleRankUpUI, Component)

namespace {
constexpr const char* Sounds = "SE_Common";

void SetAllActive(const std::vector<Ref<Object>>& objects, bool active) {
  for (const auto& object : objects) object->SetActive(active);
}

const DB::StoryHero* StoryOpenedBy(std::int64_t hero, int trustRank) {
  return FindRow<DB::StoryHero>([&](auto& story) { return story.unit_id == hero && story.trust_rank_id == trustRank; });
}

const DB::Voice* VoiceOpenedBy(std::int64_t hero, int trustRank) {
  constexpr int kOpenedByTrust = 2;  // DB::Voice::open_type
  return FindRow<DB::Voice>([&](auto& voice) {
    return voice.unit_id == hero && voice.open_type == kOpenedByTrust && voice.open_id == trustRank;
  });
}
}  // namespace

void BattleRankUpUI::OnLateUpdate() {
  constexpr float kFadeSeconds = .12f;
  const float step = Clock::unscaledDelta / kFadeSeconds;
  float& opacity = CoveredGo->motion.opacity;
  opacity = std::clamp(opacity + (IsShowRankUp() || EncountGo->Active() ? -step : step), 0.f, 1.f);
}

void BattleRankUpUI::OnUserRankUp(int oriLv, int currentLv, int oriBp, int oriMaxBp) {
  const auto& stages = StageDataManager::instance();
  _isShowUserRankUp = true;
  SetAllActive(UserRankList, true);
  RankBeforeText->text = std::to_string(oriLv);
  RankAfterText->text = std::to_string(currentLv);
  BpText->text = fmt::format("{} → {}", oriBp, stages.GetBp());
  BpMaxText->text = fmt::format("{} → {}", oriMaxBp, stages.GetMaxBp());
  RankUpDescription->text =
      fmt::format("BPが全回復しました！\n最大BPが + {}上昇しました！", stages.GetMaxBp() - oriMaxBp);
  AudioManager::PlayCoroutine(.34f, Sounds, "SE_Battle_Res_UserRankUP");
}

void BattleRankUpUI::OnUserRankUp(const LvUpSliderAnim& anim, int oriBp, int oriMaxBp) {
  OnUserRankUp(anim.OriLv, anim.CurrentLv, oriBp, oriMaxBp);
}

void BattleRankUpUI::CloseUserRankUp() {
  SetAllActive(UserRankList, false);
  _isShowUserRankUp = false;
}

void BattleRankUpUI::OnTrustRankUp(int oriRank, int newRank, std::int64_t heroID) {
  _isShowTrustRankUp = true;
  SetAllActive(TrustRankList, true);
  TrustBeforeText->text = std::to_string(oriRank);
  TrustAfterText->text = std::to_string(newRank);

  if (trustHero) DestroyNow(trustHero);
  TrustHeroFigure->Get<Figure>()->hero = fmt::format("{}_B001", heroID);
  trustHero = Copy(TrustHeroFigure, TrustHeroFigure->Parent());
  trustHero->SetActive(true);
  trustHero->Get<Animator>()->Play("joy", 0, 0);

  const DB::StoryHero* story = StoryOpenedBy(heroID, newRank);
  TrustDetailText->GetObject().SetActive(story != nullptr);
  TrustStoryTitleText->GetObject().SetActive(story != nullptr);
  TrustBondText->GetObject().SetActive(!story);
  TrustBondText->text = fmt::format("{}と\nもっとなかよくなりました！", TeamInfo::GetHeroName(heroID));
  if (story) {
    TrustDetailText->text = fmt::format("{}の\n以下のストーリーが開放されました！", TeamInfo::GetHeroName(heroID));
    TrustStoryTitleText->text = fmt::format("「{}」", story->title);
  }
  const DB::Voice* voice = VoiceOpenedBy(heroID, newRank);
  TrustVoiceText->text = voice ? fmt::format("ボイス「{}」も開放されました", voice->voice_name) : "";
  AudioManager::Play(fmt::format("VO_Rank_{}", heroID), fmt::format("VO_RANK_{:03}", newRank));
  AudioManager::Play(Sounds, "SE_Battle_Res_TrustUP");
}

void BattleRankUpUI::CloseTrustRankUp() {
  SetAllActive(TrustRankList, false);
  _isShowTrustRankUp = false;
}

// ---- a sortie has turned up -----------------------------------------------------------------------------------------
void BattleRankUpUI::OnSortieOccured(const DB::Model::Quest& quest, Callback<void()> onAfterBattle,
                                     Callback<void()> toBattle) {
  EncountGo->SetActive(true);
  StageLook::ShowDifficulty(EncountDifficultIconGo, quest);
  EncountPosterImage->GetObject().SetActive(quest.image_id > 0);  // a mask lies below it
  StageLook::ShowBossPoster(EncountPosterImage, quest);
  EncountNameText->text = quest.name.empty() ? "ションボンの親玉" : quest.name;  // the tutorial's has no name
  EncountHoldBpText->text = StageLook::BpText();
  ShowSortieCost(quest);

  const Callback<void()> later{this, [this, onAfterBattle] { onAfterBattleBtnClicked(onAfterBattle); }};
  ShowBattlePrepareBtn->clicked.Clear();
  AfterBattleBtn->clicked.Clear();
  if (toBattle) ShowBattlePrepareBtn->clicked.Add({this, [this, toBattle] { onToBattleBtnClicked(toBattle); }});
  if (onAfterBattle) AfterBattleBtn->clicked.Add(later);
  AudioManager::Play(Sounds, "SE_Battle_Syutugeki");
  UnityAndroid::VolatilityEscapeCallback(later);
}

void BattleRankUpUI::ShowSortieCost(const DB::Model::Quest& quest) {
  const int cost =
      StageLook::ShowBoostedCost(Utility::ClientAPI::BoostParentObject::BattleStart, quest.cost, BonusIcons);
  StageDataManager::instance().BattleCost = cost;
  EncountBpText->text = cost < quest.cost ? fmt::format("<color=#ff4e00> -{}</color>", cost) : std::to_string(-cost);
}

void BattleRankUpUI::onToBattleBtnClicked(Callback<void()> action) {
  UnityAndroid::ReleaseVolatilityEscapeCallback();
  EncountGo->SetActive(false);
  action();
  AudioManager::PlayOnRom("Sound_OnROM", "SE_00CMN_0005_Button");
}

void BattleRankUpUI::onAfterBattleBtnClicked(Callback<void()> action) {
  UnityAndroid::ReleaseVolatilityEscapeCallback();
  EncountGo->SetActive(false);
  action();
  AudioManager::Play(Sounds, "SE_00CMN_0004_PopClose");
}

// ---- ranks of trust that wait ---------------------------------------------------------------------------------------
void BattleRankUpUI::EntryReservationTrustRankUp(int beforeRank, int afterRank, std::int64_t unitId) {
  _reservationTrustRankUp.push_back({beforeRank, afterRank, unitId});
  Log::Debug(fmt::format("*********************** 信頼度ランクアップ登録 ({})", _reservationTrustRankUp.size()));
}

void BattleRankUpUI::UpdateReservationTrustRankUp() {
  if (_isShowTrustRankUp || _reservationTrustRankUp.empty()) return;
  const ReservationTrustRankUpParam next = _reservationTrustRankUp.front();
  _reservationTrustRankUp.erase(_reservationTrustRankUp.begin());
  OnTrustRankUp(next.beforeRank, next.afterRank, next.unitId);
  Log::Debug(fmt::format("*********************** 信頼度ランクアップ表示 ({})", _reservationTrustRankUp.size()));
}

void BattleRankUpUI::ClearReservationTrustRankUp() { _reservationTrustRankUp.clear(); }
