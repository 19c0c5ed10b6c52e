#include "battle/screens/results/card_state_ui.h"
#include <fmt/format.h>
#include <algorithm>
#include <cmath>
#include "assets/audio_manager.h"
#include "battle/screens/results/battle_win_ui.h"
#include "battle/screens/results/lv_up_slider_anim_manager.h"
#include "battle/sim/units/battle_unit.h"
#include "cards/card_data_manager.h"
#include "cards/card_status.h"
#include "net/records/cards.h"
#include "net/records/player.h"

REGISTER(CardStateUI, Component)

namespace {
constexpr const char* Sounds = "SE_Common";
constexpr const char* RiseSound = "SE_Battle_Res_RankUp";

// The experience at which a level begins, and how much it takes.
int LevelStart(int level) { return level > 1 ? CardStatus::GetNowExp(level - 1) : 0; }

int LevelWidth(int level) { return level > 1 ? CardStatus::GetNextExp(level) : CardStatus::GetNowExp(1); }

float Part(int value, int whole) { return whole > 0 ? std::clamp(float(value) / float(whole), 0.f, 1.f) : 1; }

void Beat(Ref<Image> heart, bool full) { heart->GetObject().GetAbove<Animator>()->Play(full ? "Max" : "Default"); }

void PlayLogo(Ref<Object> logo) {
  logo->SetActive(true);
  logo->Get<Animator>()->Play("In", 0, 0);
}
}  // namespace

void CardStateUI::Initialize(Ref<BattleWinUI> winUI, Ref<BattleUnit> unit, int slot,
                             BattleResultPanel::CardStatus before) {
  isFin = false;
  battleWinUI = winUI;
  battleUnit = unit;
  index = slot;
  cardStatus = before;
  cardLvUpGo->SetActive(false);
  trustUpGo->SetActive(false);

  userCard = CardDataManager::instance().GetUserCard(unit->BattleUnitData.UserCardID);
  card = userCard ? CardDataManager::instance().GetCard(userCard->card_id) : nullptr;
  if (!card) return;
  bloomed = UserCardUtility::IsUserCardBloom(userCard->id, card->id);
  ShowExp();
  ShowTrust();
}

int CardStateUI::MaxTrust() const { return card->max_trust * (bloomed ? 2 : 1); }

bool CardStateUI::IsCapped(int level) const { return level >= CardUtility::GetCurrentMaxLevel(*card, *userCard); }

void CardStateUI::ShowExp() {
  const int level = UserCardUtility::GetUserCardLevel(cardStatus.Exp);
  const bool capped = IsCapped(level);
  const int reached = cardStatus.Exp - LevelStart(level);
  expSlider->fill = capped ? 1 : Part(reached, LevelWidth(level));
  toRankUpText->text = fmt::format("あと{}", capped ? 0 : LevelWidth(level) - reached);
  getExpText->text = fmt::format("+{}", capped ? 0 : userCard->exp - cardStatus.Exp);
  lvText->text = fmt::format("Lv.{}", level);
  ShowCap(capped);
}

void CardStateUI::ShowCap(bool capped) {
  toRankUpText->GetObject().SetActive(!capped);
  getExpText->GetObject().SetActive(!capped);
  cardExpMaxGo->SetActive(capped);
}

void CardStateUI::ShowTrust() {
  const int trust = cardStatus.Trust;
  const int heart = card->max_trust;
  heart01Image->fill = Part(trust, heart);
  Beat(heart01Image, bloomed || trust >= heart);
  heart02Image->GetObject().Parent()->SetActive(bloomed);
  if (bloomed) {
    heart02Image->fill = Part(trust - heart, heart);
    Beat(heart02Image, trust >= MaxTrust());
  }
  trustMaxGo->SetActive(trust == MaxTrust());
  trustNextLvText->text = fmt::format("{}/{}", trust, MaxTrust());
  getTrustText->text = fmt::format("+{}", userCard->trust - trust);
  getTrustText->GetObject().SetActive(trust != MaxTrust());
}

void CardStateUI::InitializeBattleUnitPosition(Ref<BattleUnit> unit) {
  Vec3 place = Camera::Main()->ToWorld(Get<Rect>()->ToScreen({0, 95}));
  place.z = 0;
  // Nobody steps aside for a neighbour any more.
  unit->SetPosition(unit->Position() + Vec3(std::exchange(unit->UnitGo->motion.push, {})));
  unit->Move(MoveType::TIME, .5f, place);
}

Task CardStateUI::doCardExpAndTrustAnim() {
  if (card) {
    co_await RaiseExp();
    co_await RaiseTrust();
  }
  isFin = true;
}

void CardStateUI::onGaugeFin(LvUpSliderAnim&) { isUpdate = false; }

// ---- experience -----------------------------------------------------------------------------------------------------
Task CardStateUI::RaiseExp() {
  const int level = UserCardUtility::GetUserCardLevel(cardStatus.Exp);
  const int gain = userCard->exp - cardStatus.Exp;
  if (gain < 1 || CardStatus::IsParfectMaximumCardLevel(level)) co_return;
  battleWinUI->Get<LvUpSliderAnimManager>()->AddLvUpSliderAnim(
      expSlider, level, float(cardStatus.Exp - LevelStart(level)), float(LevelWidth(level)), float(gain), 3,
      {this, &CardStateUI::onCardExpValueChanged}, {this, &CardStateUI::onCardLvUp}, {this, &CardStateUI::onGaugeFin});
  isUpdate = true;
  AudioManager::Play(Sounds, "SE_Battle_Res_Exp");
  co_await Until([this] { return !isUpdate; });
  AudioManager::Stop(Sounds);
}

void CardStateUI::onCardExpValueChanged(LvUpSliderAnim& anim) {
  toRankUpText->text = fmt::format("あと{:02}", std::max(0L, std::lround(anim.MaxValue - anim.CurrnetValue)));
}

void CardStateUI::onCardLvUp(LvUpSliderAnim& anim) {
  lvText->text = fmt::format("Lv.{}", anim.CurrentLv);
  const bool capped = IsCapped(anim.CurrentLv);
  anim.MaxValue = capped ? 0 : float(LevelWidth(anim.CurrentLv));  // a gauge without an end is full
  ShowCap(capped);
  PlayLogo(cardLvUpGo);
  AudioManager::Play(Sounds, RiseSound);
  if (battleUnit && battleUnit->FSM) battleUnit->FSM->SwitchState(UnitState::WIN);
}

// ---- trust: each heart is one level of its gauge --------------------------------------------------------------------
Task CardStateUI::RaiseTrust() {
  const int trust = cardStatus.Trust;
  const int heart = card->max_trust;
  const int gain = userCard->trust - trust;
  const bool inFirst = trust <= heart;
  if (gain <= 0 || (!inFirst && trust >= MaxTrust())) co_return;
  battleWinUI->Get<LvUpSliderAnimManager>()->AddLvUpSliderAnim(
      inFirst ? heart01Image : heart02Image, inFirst ? 1 : 2, float(inFirst ? trust : trust - heart), float(heart),
      float(gain), 1, {this, &CardStateUI::onTrustValueChanged}, {this, &CardStateUI::onTrustValueLvUp},
      {this, &CardStateUI::onGaugeFin});
  isUpdate = true;
  co_await Until([this] { return !isUpdate; });
}

// Drawn from the whole trust: the gauge itself begins anew when a heart is full.
void CardStateUI::onTrustValueChanged(LvUpSliderAnim& anim) {
  const int trust = std::min(cardStatus.Trust + int(anim.ElapsedValue), MaxTrust());
  heart01Image->fill = Part(trust, card->max_trust);
  heart02Image->fill = Part(trust - card->max_trust, card->max_trust);
  trustNextLvText->text = fmt::format("{}/{}", trust, MaxTrust());
}

void CardStateUI::onTrustValueLvUp(LvUpSliderAnim& anim) {
  const bool first = anim.SliderImage == heart01Image;
  Beat(anim.SliderImage, true);
  if (first && bloomed) {
    anim.SliderImage = heart02Image;
  } else {
    trustMaxGo->SetActive(true);
    getTrustText->GetObject().SetActive(false);
  }
  PlayLogo(trustUpGo);
  if (!std::exchange(battleWinUI->playTrustUpVoice, true))
    AudioManager::Play(fmt::format("VO_Rank_{}", card->unit_id), first ? "VO_RANK_009" : "VO_RANK_010");
  AudioManager::Play(Sounds, RiseSound);
}
