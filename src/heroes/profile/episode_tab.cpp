#include "heroes/profile/episode_tab.h"

#include "heroes/popups/unlock_conditions.h"
#include "heroes/profile/hero_profile_popups.h"
#include "heroes/profile/unlocks.h"
#include "ui/pop_up_manager.h"

REGISTER(HeroProfileEpisodeUI, Component, OnPossessionBtnClicked)
REGISTER(HeroProfileEpisodeInfoUI, Component, OnEpsidoeBtnClicked)

using PopUpType = PopUpManager::PopUpType;

void HeroProfileEpisodeUI::Initialize(std::uint32_t hero) {
  type = episodeType::ALL;
  heroID = hero;
  initializeEpisodeGo();
}

void HeroProfileEpisodeUI::OnPossessionBtnClicked() {
  type = type == episodeType::ALL ? episodeType::GET_ONLY : episodeType::ALL;
  initializeEpisodeGo();
}

void HeroProfileEpisodeUI::initializeEpisodeGo() {
  episodeQueue.Clear(EpisodeScrollRect);
  bool exist = false;
  for (const DB::StoryEpisode& episode : TableManager<DB::StoryEpisode>::GetData()) {
    if (episode.unit_id != int(heroID) || !Unlocks::IsOnOffer(episode)) continue;
    exist = true;
    const DB::UserStoryEpisode* own = Unlocks::Of(episode);
    if (!own && type == episodeType::GET_ONLY) continue;
    episodeQueue.Add(EpisodeScrollRect, EpisodeTemplate)->Get<HeroProfileEpisodeInfoUI>()->Initialize(episode, own);
  }
  empty->SetActive(exist && EpisodeScrollRect->content->GetObject().ChildCount() == 0);
  none->SetActive(!exist);
  UICommonUtility::ShowHideButton(PossessionOnlyBtnGo, type == episodeType::GET_ONLY);
}

void HeroProfileEpisodeInfoUI::Initialize(const DB::StoryEpisode& episode, const DB::UserStoryEpisode* own) {
  storyEpisode = &episode;
  unlocked_ = own != nullptr;
  TitleText->text = episode.title;
  NewIconGo->SetActive(Unlocks::IsNew(own));
  LockGo->SetActive(!unlocked_);
}

void HeroProfileEpisodeInfoUI::OnEpsidoeBtnClicked() {
  if (unlocked_)
    PopUpManager::OpenPopUp<HeroProfilePlaybackConfirmPopupUI>(PopUpType::EpisodePlayConfirmation)
        ->SetStoryEpisodeDataInfo(*storyEpisode);
  else
    PopUpManager::OpenPopUp<PopUpEpisodeBloom>(PopUpType::EpisodeBloom)->Initialize(*storyEpisode);
}
