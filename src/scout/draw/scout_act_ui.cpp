#include "scout/draw/scout_act_ui.h"

#include <fmt/format.h>

#include "app/team_info.h"
#include "assets/asset_bundle_manager.h"
#include "assets/audio_manager.h"
#include "cards/card_status.h"
#include "net/records/cards.h"
#include "scout/draw/scout_act_scene.h"
#include "scout/result/scout_result_panel.h"
#include "ui/showing.h"
#include "ui/ui_common_utility.h"

REGISTER(ScoutActUI, Component)

using UICommonUtility::ShowHideChildGo;

namespace {
// Seconds into the clip "scout-card-ssr": the flash that brings the face, and the end of it.
constexpr float kFaceComes = 3.05f, kFaceStands = 3.5f;

constexpr std::pair<TeamType, const char*> kTeamColours[] = {
    {TeamType::PELMORA, "#fb3295"}, {TeamType::ZOR, "#122763"},     {TeamType::VIZADOZU, "#32B1D6"},
    {TeamType::QUENVAR, "#f47f28"}, {TeamType::DOLVINE, "#18d278"}, {TeamType::MARROWIN, "#9d51a0"}};

// Clear for the troubles, who stand before the bare night.
Colour ColourOf(TeamType team) {
  Colour colour{0, 0, 0, 0};
  for (auto [known, code] : kTeamColours)
    if (known == team) Colour::Parse(code, colour);
  return colour;
}

bool IsRarest(const DB::Card& card) { return card.rarity >= Scout::SSR; }

void PlaySE(const char* cue) { AudioManager::Play("SE_Scout", std::string("GAME_SE_04SCO_") + cue); }
}  // namespace

std::vector<std::string> ScoutActUI::PicturesOf(const DB::Card& card) {
  std::vector paths{fmt::format("Assets/AssetBundle/Images/Card/L/CardL{}_0.png", card.asset_id)};
  if (IsRarest(card))
    paths.push_back(fmt::format("Assets/AssetBundle/Images/Scout/ActText/ScoutActText{}_0.png", card.asset_id));
  return paths;
}

void ScoutActUI::OnEnable() {
  isPlaying = false;
  playIndex = 0;
  GetObject().GetAbove<ScoutActPanel>()->SetScoutActStateFinal();
  StartTask(Begin());
}

Task ScoutActUI::Begin() {
  co_await NextFrame();  // the animator below wakes after this object
  co_await Until([this] { return Bg01Animator->State().time > .001f; });
  if (!ScoutActInfo::Current().IsCoin()) {
    AudioManager::StopPlayback("BGM_Park", "CMN_BGM_003");  // of the ride
    AudioManager::Play("BGM_Park", "CMN_BGM_004");
  }
  if (!playCardEffect()) OnFin();
}

void ScoutActUI::OnUpdate() {
  if (scoutResultPanel->GetObject().Active())
    GetObject().SetActive(false);
  else if (isPlaying && Pointer::Released())
    OnTap();
}

void ScoutActUI::OnTap() {
  const bool isUnseen = IsRarest(*shown_) && Elapsed() < kFaceStands;
  if (isUnseen && Elapsed() < kFaceComes)
    BringFace();
  else if (!isUnseen && !playCardEffect())
    OnFin();
}

float ScoutActUI::Elapsed() const {
  const StateInfo state = Bg01Animator->State();
  return state.time * state.length;
}

void ScoutActUI::BringFace() {
  Bg01Animator->Play("SSR", 0, kFaceComes / Bg01Animator->State().length);
  StopTasks("Card");  // they wait for what is left out
  StartTask(PlayRareBg("SSR", 0), "Card");
  Speak(*shown_);
  StartTask(PlayFaceSounds("0032_Result08_SSR"), "Card");
}

bool ScoutActUI::playCardEffect() {
  isPlaying = false;
  const std::vector<Scout::Prize>& prizes = ScoutActInfo::Current().Result;
  while (playIndex < prizes.size() && !Scout::CardOf(prizes[playIndex])) ++playIndex;
  if (playIndex >= prizes.size()) return false;
  const Scout::Prize& prize = prizes[playIndex++];
  const DB::Card& card = *Scout::CardOf(prize);
  shown_ = &card;
  hasSpoken_ = false;

  Bg01Animator->Play(IsRarest(card) ? "SSR" : "Usually", 0, 0);
  PlaySE("0025_Result01");
  ShowPictures(card);
  ShowTeamAndNames(card);
  newMark->SetActive(Scout::IsNew(prize));

  StopTasks("Card");  // the card before would take this one's cues for its own, and speak with the wrong voice
  std::string rare = CardUtility::GetRareString(&card);
  std::erase(rare, '+');
  StartTask(PlayRareBg(rare, 30), "Card");
  StartTask(PlaySounds(&card), "Card");
  isPlaying = true;
  return true;
}

void ScoutActUI::ShowPictures(const DB::Card& card) {
  const std::vector<std::string> paths = PicturesOf(card);
  AssetBundleManager::GetTexture(paths[0], IsRarest(card) ? SSRCharacterImage : UsuallyCharacterImage);
  for (Ref<Object> echo : (IsRarest(card) ? SSRCharacterGo : UsuallyCharacterGo)->Children())
    AssetBundleManager::GetTexture(paths[0], echo->Get<Image>());
  if (IsRarest(card)) AssetBundleManager::GetTexture(paths[1], SSRBandImage);
}

void ScoutActUI::ShowTeamAndNames(const DB::Card& card) {
  const TeamType team = TeamInfo::GetTeamType(card.unit_id);
  for (Ref<Image> board : {TeamBg, SSRTeamBgBoard1, SSRTeamBgBoard2}) board->colour = ColourOf(team);

  const std::string teamId = std::to_string(TeamInfo::GetTeamId(team));
  const std::string rarity = std::to_string(card.rarity);
  ShowHideChildGo(logoGo, teamId);
  ShowHideChildGo(teamAndRareGo, teamId);
  for (Ref<Object> plates : teamAndRareGo->Children())
    if (plates->Active()) ShowHideChildGo(plates, rarity);
  ShowHideChildGo(heroNameGo, std::to_string(card.unit_id));
  ShowHideChildGo(rareIconGo, rarity + "_0");
  ShowHideChildGo(rareWhiteGo, rarity + "_0");
  ShowHideChildGo(attrIconGo, std::to_string(card.elem), 1);
  cardTitle->text = card.name;
}

Task ScoutActUI::PlayRareBg(std::string rare, int delay) {
  co_await Frames(delay);
  do {
    RareBgAnimator->Play(rare, 0, 0);
    co_await NextFrame();
  } while (RareBgAnimator->State().name != rare);
}

// The clip switches objects on; each sound waits for its own.
Task ScoutActUI::PlaySounds(const DB::Card* card) {
  co_await NextFrame();
  const float length = Bg01Animator->State().length;
  co_await UntilShown(logoGo);
  co_await Frames(8);
  PlaySE("0026_Result02_TeamLogo");
  if (IsRarest(*card)) {
    co_await UntilShown(SSRBandImage->GetObject().Parent());
    PlaySE("0031_Result07_Word");
    Speak(*card);
    co_await UntilShown(Child("Controler/BackCanvas/Bg01/MaskCharacter_SSR"));
    co_await PlayFaceSounds("0032_Result08_SSR");
  } else {
    co_await Until([this, length] { return Bg01Animator->State().time * length >= 1; });
    PlaySE("0027_Result03_Silhouette");
    co_await UntilShown(Child("Controler/BackCanvas/Bg01/MaskCharacter"));
    co_await PlayFaceSounds(card->rarity == Scout::SR ? "0030_Result06_SR" : "0028_Result04_NR");
  }
}

void ScoutActUI::Speak(const DB::Card& card) {
  if (!std::exchange(hasSpoken_, true)) AudioManager::Play("VO_Card_" + card.asset_id, "VO_CARD_004");
}

Task ScoutActUI::PlayFaceSounds(const char* fanfare) {
  PlaySE(fanfare);
  co_await Frames(20);
  PlaySE("0029_Result05_NamePlate");
}

void ScoutActUI::OnFin() {
  playIndex = ScoutActInfo::Current().Result.size();
  scoutResultPanel->Show();
  scoutResultPanel->Initialize();
  GetObject().SetActive(false);
}
