#include "scenario/tutorial/tutorial_hero_select.h"

#include <fmt/format.h>

#include "app/team_info.h"
#include "assets/asset_bundle_manager.h"
#include "assets/audio_manager.h"
#include "assets/loading_manager.h"
#include "assets/loading_ui.h"
#include "net/records/cards.h"
#include "net/table_manager.h"
#include "scenario/tutorial/tutorial_manager.h"
#include "ui/pop_up_manager.h"
#include "ui/showing.h"
#include "ui/ui_common_utility.h"

REGISTER(TutorialHeroSelect, Component)
REGISTER(TutorialScoutActUI, Component, OnClickPanel)

using UICommonUtility::ShowHideChildGo;

namespace {
constexpr float kFadeSeconds = 50 / 60.f;

// The first one serves a team that is not listed.
constexpr std::pair<TeamType, const char*> kTeamColours[] = {
    {TeamType::PELMORA, "#FB3295"}, {TeamType::ZOR, "#122763"},     {TeamType::VIZADOZU, "#32B1D6"},
    {TeamType::QUENVAR, "#F47F28"}, {TeamType::DOLVINE, "#18D278"}, {TeamType::MARROWIN, "#9D51A0"},
    {TeamType::DISTRESS, "#854CC9"}};

Colour ColourOf(TeamType team) {
  for (auto [known, code] : kTeamColours)
    if (known == team) return code;
  Log::Error("カラーコード取得失敗");
  return kTeamColours[0].second;
}

void PlaySE(const char* cue) { AudioManager::Play("SE_Scout", cue); }
}  // namespace

// ---- the choice -----------------------------------------------------------------------------------------------------

void TutorialHeroSelect::OnSelectBtn(std::int64_t cardId) {
  GetObject().GetAbove<Canvas>()->sortingLayer = SortingLayer::UIBack;
  const Ref<TutorialScoutActUI> act =
      Copy(Templates::Get("Prefabs/Tutorial/TutorialScoutActUI"))->Get<TutorialScoutActUI>();
  act->Initialize(cardId);

  const Ref<Object> background = Copy(LoadingManager::GetLoadingUI()->BGGo, GetObject().Parent());
  background->SetActive(true);
  for (Ref<Object> part : background->Children()) part->SetActive(false);
  act->BG = background->Child(0);
}

void TutorialHeroSelect::OnCancelBtn() { PopUpManager::ClosePopUp(0); }

// ---- the presentation -----------------------------------------------------------------------------------------------

void TutorialScoutActUI::Initialize(std::int64_t cardId) {
  cardData = TableManager<DB::Card>::Get(cardId);
  unit = cardData ? TableManager<DB::Unit>::Get(cardData->unit_id) : nullptr;
  if (!unit) {
    Log::Error(fmt::format("card {} cannot be presented", cardId));
    return Destroy(GetObject());
  }

  const std::string picture = fmt::format("Assets/AssetBundle/Images/Card/L/CardL{}_0.png", cardData->asset_id);
  for (Ref<Image> card : cardList) AssetBundleManager::GetTexture(picture, card);
  AssetBundleManager::GetTexture(picture, cardWhite);
  AssetBundleManager::GetTexture(
      fmt::format("Assets/AssetBundle/Images/Scout/ActText/ScoutActText{}_0.png", cardData->asset_id), actSerif);
  ShowTeamAndNames();
  StartTask(PlaySounds());
}

void TutorialScoutActUI::ShowTeamAndNames() {
  const Colour colour = ColourOf(TeamInfo::GetTeamType(unit));
  for (Ref<Image> board : boards) board->colour = colour;

  const std::string team = std::to_string(unit->team_id);
  ShowHideChildGo(teamLogo, team);
  ShowHideChildGo(nameBase, team);
  for (Ref<Object> plate : nameBase->Children())
    for (Ref<Object> part : plate->Children()) part->SetActive(part->Index() == 0);
  ShowHideChildGo(heroName, std::to_string(unit->id));
  ShowHideChildGo(attrIcon, fmt::format("IconAttr0{}", cardData->elem));
  iconWhiteBorder->SetActive(true);
  cardTitle->text = cardData->name;
  const auto* costume = TableManager<DB::Dress>::Get(cardData->dress_id);
  costumeText->text = costume ? fmt::format("衣装「{}」×1も受け取りました", costume->name) : "";
}

// The clip switches objects on; each sound waits for its own.
Task TutorialScoutActUI::PlaySounds() {
  co_await NextFrame();
  co_await UntilShown(teamLogo);
  co_await Frames(8);
  PlaySE("GAME_SE_04SCO_0026_Result02_TeamLogo");
  if (BG) BG->SetActive(true);

  co_await UntilShown(ssrBandGo);
  rareBgAnimator->Play("SSR", 0, 0);
  PlaySE("GAME_SE_04SCO_0031_Result07_Word");
  AudioManager::Play(fmt::format("VO_Card_{}", cardData->asset_id), "VO_CARD_004");

  co_await UntilShown(maskCharacterSSR);
  PlaySE("GAME_SE_04SCO_0032_Result08_SSR");
  co_await Frames(20);
  PlaySE("GAME_SE_04SCO_0029_Result05_NamePlate");

  co_await Until([this] { return HasPlayed(); });
  tapHint->SetActive(!isLeaving);
  costumeText->GetObject().SetActive(!isLeaving);
}

bool TutorialScoutActUI::HasPlayed() const { return bg01Animator->State().time > 1; }

void TutorialScoutActUI::OnClickPanel() {
  if (!isLeaving && HasPlayed()) StartTask(Leave());
}

Task TutorialScoutActUI::Leave() {
  isLeaving = true;
  tapHint->SetActive(false);
  costumeText->GetObject().SetActive(false);
  const Callback<void(float)> fade{this, [this](float alpha) { fadeImage->colour.a = alpha; }};
  co_await Tween(0, 1, kFadeSeconds, Ease::linear, fade);
  bg01Animator->GetObject().Parent()->SetActive(false);  // with the rays, and the wall behind both
  co_await NextFrame();
  co_await Tween(1, 0, kFadeSeconds, Ease::linear, fade);
  if (Ref<TutorialManager> manager = TutorialManager::instance()) manager->UpdateSeqNoScout(cardData->id);
  Destroy(GetObject());
}
