#include "heroes/profile/hero_profile_popups.h"

#include <fmt/format.h>

#include "app/scenes.h"
#include "cards/details/card_details_popup.h"
#include "heroes/road/road_rules.h"
#include "net/models.h"
#include "net/records/events.h"
#include "net/table_manager.h"
#include "scenario/adv_info.h"
#include "ui/pop_up_base.h"

REGISTER(HeroProfilePlaybackConfirmPopupUI, Component, OnPlayBtnClicked, OnCancelBtnClicked)
REGISTER(HeroProfilePopupPanel, PopupUIBase, OpenCardDetailGo, OpenPlaybackEpisodeGo, OpenConditionEpisodeGo,
         OpenConditionVocieGo)
REGISTER(HeroProfileVoicePopupUI, Component, OnCloseBtnClicked)
REGISTER(HeroProfileEpisodeConditionPopupUI, Component, OnCloseBtnClicked)
REGISTER(HeroProfilePlaybackEpisodeUI, Component, OnPlayBtnClicked, OnCancelBtnClicked)

namespace {
void PlayScenario(AdvInfo::ScenarioType type, std::int64_t story, const std::string& script) {
  AdvInfo& info = SceneInfoManager::GetSceneInfo<AdvInfo>();
  info.Init();
  info.Type = type;
  info.StoryID = story;
  info.ScenariFileName = script;
  info.VoiceFlg = true;
  info.BackScene = ClassName<HeroProfileScene>();
  AppSceneManager::ChangeScene<AdvScene>();
}

void PlayEpisode(const DB::StoryEpisode& episode) {
  PlayScenario(AdvInfo::ScenarioType::Episode, episode.id, episode.scenario);
}

std::string Question(const std::string& title) { return fmt::format("「{}」を\n再生しますか？", title); }
}  // namespace

// ---- before a story is played ---------------------------------------------------------------------------------------
void HeroProfilePlaybackConfirmPopupUI::SetStoryHeroDataInfo(const DB::StoryHero& story) {
  mstStoryHero = &story;
  mstStoryEpisode = nullptr;
  titleText->text = "ストーリー再生確認";
  detailText->text = Question(story.title);
}

void HeroProfilePlaybackConfirmPopupUI::SetStoryEpisodeDataInfo(const DB::StoryEpisode& episode) {
  mstStoryHero = nullptr;
  mstStoryEpisode = &episode;
  titleText->text = "エピソード再生確認";
  detailText->text = Question(episode.title);
}

void HeroProfilePlaybackConfirmPopupUI::OnPlayBtnClicked() {
  OnCancelBtnClicked();
  if (mstStoryEpisode) PlayEpisode(*mstStoryEpisode);
  if (mstStoryHero) PlayScenario(AdvInfo::ScenarioType::Hero, mstStoryHero->id, mstStoryHero->scenario);
}

void HeroProfilePlaybackConfirmPopupUI::OnCancelBtnClicked() { ClosePopupAround(GetObject()); }

// ---- the scene's own panel ------------------------------------------------------------------------------------------
Ref<Object> HeroProfilePopupPanel::ShowOnly(Ref<Object> popup) {
  Show();
  for (const Ref<Object>& each :
       {CardDetailGo, CostumeChangeGo, PlaybackConfirmationGo, PlaybackEpisodeGo, ConditionEpisodeGo, ConditionVoiceGo})
    each->SetActive(each == popup);
  return popup;
}

void HeroProfilePopupPanel::OpenCardDetailGo(std::int64_t cardID) {
  Ref<Object> details = Copy(CardDetailGo, GetObject().Parent());
  details->SetActive(true);
  details->Get<CardDetailsPopup>()->Initialize(cardID);
}

void HeroProfilePopupPanel::OpenCostumeChangeGo(HeroProfileCostumeChangePopupUI::CostumeType type, DB::Dress* worn,
                                                Ref<HeroProfileCostumeUI> owner) {
  ShowOnly(CostumeChangeGo)->Get<HeroProfileCostumeChangePopupUI>()->OpenCostumeChangePopup(type, worn, owner);
}

void HeroProfilePopupPanel::OpenPlaybackEpisodeGo(std::int64_t episodeID) {
  ShowOnly(PlaybackEpisodeGo)->Get<HeroProfilePlaybackEpisodeUI>()->Initialize(episodeID);
}

void HeroProfilePopupPanel::OpenConditionEpisodeGo(std::int64_t episodeID) {
  ShowOnly(ConditionEpisodeGo)->Get<HeroProfileEpisodeConditionPopupUI>()->Initialize(episodeID);
}

void HeroProfilePopupPanel::OpenConditionVocieGo(std::string cardName) {
  ShowOnly(ConditionVoiceGo)->Get<HeroProfileVoicePopupUI>()->Initialize(cardName);
}

// ---- its popups -----------------------------------------------------------------------------------------------------
void HeroProfileVoicePopupUI::Initialize(const std::string& cardName) {
  ConditionText->text = fmt::format("・【{}】の\nヒーローロードでボイスを開放", cardName);
}

void HeroProfileVoicePopupUI::OnCloseBtnClicked() { ClosePopupAround(GetObject()); }

void HeroProfileEpisodeConditionPopupUI::Initialize(std::int64_t episodeID) {
  const DB::Model::HeroRoad* square = RoadRules::SquareThatGives(RoadRules::GridType::STORY, episodeID);
  const DB::Card* card = square ? TableManager<DB::Card>::Get(square->card_id) : nullptr;
  ConditionText->text = card ? fmt::format("・【{}】のヒーローロードでエピソードを開放", card->name) : "";
}

void HeroProfileEpisodeConditionPopupUI::OnCloseBtnClicked() { ClosePopupAround(GetObject()); }

void HeroProfilePlaybackEpisodeUI::Initialize(std::int64_t id) {
  episodeID = id;
  const DB::StoryEpisode* episode = TableManager<DB::StoryEpisode>::Get(episodeID);
  TitleText->text = fmt::format("選択中のストーリー{}を再生しますか？", episode ? episode->title : "");
}

void HeroProfilePlaybackEpisodeUI::OnPlayBtnClicked() {
  OnCancelBtnClicked();
  if (const DB::StoryEpisode* episode = TableManager<DB::StoryEpisode>::Get(episodeID)) PlayEpisode(*episode);
}

void HeroProfilePlaybackEpisodeUI::OnCancelBtnClicked() { ClosePopupAround(GetObject()); }
