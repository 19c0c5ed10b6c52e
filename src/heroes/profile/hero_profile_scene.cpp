#include "heroes/profile/hero_profile_scene.h"

#include "app/scenes.h"
#include "assets/audio_manager.h"
#include "assets/loading_manager.h"
#include "assets/my_room_audio.h"
#include "heroes/profile/hero_profile_popups.h"
#include "heroes/profile/hero_select_panel.h"
#include "heroes/profile/unlocks.h"
#include "home/shell/header_controller.h"
#include "net/records/replies.h"
#include "scenario/adv_info.h"
#include "scenario/tutorial/tutorial_manager.h"
#include "story/story_popups.h"
#include "ui/pop_up_manager.h"

REGISTER(HeroProfileScene, AppFw::SceneBase)

using Tab = HeroProfilePanel::InfoType;

namespace {
// The story or episode that the player comes back from.
struct Reading {
  std::uint32_t hero = 0;
  Tab tab = Tab::PROFILE;
  bool firstTime = false;
};

std::optional<Reading> ReadingOf(const AdvInfo& info) {
  if (info.Type == AdvInfo::ScenarioType::Episode)
    if (const DB::StoryEpisode* episode = TableManager<DB::StoryEpisode>::Get(info.StoryID))
      return Reading{std::uint32_t(episode->unit_id), Tab::EPISODE, Unlocks::IsNew(Unlocks::Of(*episode))};
  if (info.Type == AdvInfo::ScenarioType::Hero)
    if (const DB::StoryHero* story = TableManager<DB::StoryHero>::Get(info.StoryID))
      return Reading{std::uint32_t(story->unit_id), Tab::TRUST, Unlocks::IsNew(Unlocks::Of(*story))};
  return {};
}
}  // namespace

// ---- starting -------------------------------------------------------------------------------------------------------
Task HeroProfileScene::DoAwake() {
  HeaderController::instance()->AddButtonEvent({this, &HeroProfileScene::OnReturnBtnClicked}, true);
  isTutorial = bool(TutorialManager::instance());
  if (isTutorial) StartTask(HeaderController::instance()->SetTitleUI("TutorialScene"));
  co_await APIManager::Get("hero_profile/get_data");

  AdvInfo& info = SceneInfoManager::GetSceneInfo<AdvInfo>();
  const std::optional<Reading> reading = ReadingOf(info);
  if (reading && reading->firstTime) co_await ReportReading(int(info.Type), info.StoryID);
  if (info.Type != AdvInfo::ScenarioType::None) info.Init();

  if (reading)
    ShowAfterScenario(reading->hero, reading->tab);
  else if (*otherSceneCallFlg)
    ShowHeroProfile(*heroIDFromOtherScene, true, false, "", *tabTypeFromOtherScene);
  else
    ShowHeroSelectPanel();
  MyRoomAudio::PlayMyRoomBgm();
}

Task HeroProfileScene::ReportReading(int scenarioType, std::int64_t story) {
  Answer<std::optional<API::ReadStory>> reply;
  co_await APIManager::Get<API::ReadStory>("story/read_story", reply, {},
                                           {{"type", scenarioType}, {"story_id", story}});
  if (!reply.Given()) co_return;
  const std::optional<API::ReadStory> result = co_await reply;
  if (!result || !result->diamond_state) co_return;
  const auto showReward = [diamonds = result->diamond_num] {
    PopUpManager::OpenPopUp<StoryReceivePresent>(PopUpManager::PopUpType::StoryReceivesResult)->SetData(diamonds);
  };
  StartTask(CheckLoading({this, showReward}));
}

Task HeroProfileScene::CheckLoading(Callback<void()> action) {
  co_await NextFrame();
  co_await Until([] { return !*LoadingManager::inLoading; });
  action();
}

// The hero stands as in the team list, and the way back leads to that team.
void HeroProfileScene::ShowAfterScenario(std::uint32_t hero, Tab tab) {
  HeroSetting pose;
  if (const TeamOrderData* team = heroProfileHeroSelectPanel->TeamOfHero(hero)) {
    pose = *std::ranges::find(team->HeroList, hero, &HeroSetting::HeroId);
    heroProfileHeroSelectPanel->currentTeamType = team->TeamType;
  }
  heroProfileHeroSelectPanel->isAdv = true;
  ShowHeroProfile(hero, pose.IsDefault, pose.IsMouthOpen, pose.mien, tab);
}

// ---- its two views --------------------------------------------------------------------------------------------------
void HeroProfileScene::ShowHeroSelectPanel() {
  status = state::HERO_SELECT;
  HidePanel(heroProfilePanel);
  if (!isTutorial) {
    HeaderController::SetMainTiele("ヒーロープロフィール");
    HeaderController::SetSubTiele("各ヒーローのプロフィール情報が閲覧できます");
  }
  ShowPanel(heroProfileHeroSelectPanel);
}

void HeroProfileScene::ShowHeroProfile(std::uint32_t heroID, bool isDefault, bool isMouthOpen, const std::string& mien,
                                       Tab tab) {
  *otherSceneCallFlg = false;
  status = state::HERO_PROFILE;
  HidePanel(heroProfileHeroSelectPanel);
  HeaderController::SetMainTiele("ヒーロープロフィール");
  HeaderController::SetSubTiele("ヒーローの詳細なプロフィール情報が閲覧できます");
  ShowPanel(heroProfilePanel);
  heroProfilePanel->Initialize(heroID, isDefault, isMouthOpen, mien, tab);
}

void HeroProfileScene::OnReturnBtnClicked() {
  if (HeaderController::IsBackHeld()) return;  // the back key rests with the button
  if (heroProfilePanel->isPlaying || heroProfileHeroSelectPanel->isPlaying) return;  // one is still coming in
  if (status == state::HERO_SELECT) return ChangeScene(ClassName<HeroScene>());
  AudioManager::Reset();
  ShowHeroSelectPanel();
}
