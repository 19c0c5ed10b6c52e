#include "scenario/tutorial/tutorial_manager.h"

#include <fmt/format.h>
#include <algorithm>

#include "app/app_scene_manager.h"
#include "app/feature_hooks.h"
#include "app/scenes.h"
#include "battle/sim/quest/quest_data_manager.h"
#include "battle/stage/prepare_battle_scene.h"
#include "cards/details/card_details_popup.h"
#include "home/shell/header_controller.h"
#include "net/error_pop_up_manager.h"
#include "net/models.h"
#include "net/own_rows.h"
#include "net/table_manager.h"
#include "park/room/notice_popup.h"
#include "park/stage/spine_manager.h"
#include "scenario/adv_info.h"
#include "scenario/tutorial/tutorial_adv.h"
#include "ui/pop_up_manager.h"
#include "ui/touch_effect.h"

REGISTER(TutorialManager, Component)

namespace {
// The steps at which something can begin, in their order.
constexpr int kKnownSteps[] = {0,    1100, 1200, 1300, 1500, 1600, 1700, 2100, 2200, 2300,
                               3000, 4000, 4100, 4200, 4300, 5000, 6000, 7000, 9999};

int NearestKnown(int step) { return *std::prev(std::ranges::upper_bound(kKnownSteps, std::max(step, 0))); }

// An attribution event: the setting that holds its token, and the token without that setting.
struct Milestone {
  const char *setting, *token;

  void Track() const { Phone::Track(Config::Text(setting, token)); }
};

constexpr Milestone kStarted{"event_tutorial_start", "ts0a1k"}, kFirstOpeningRead{"event_tutorial_1400", "t14q7d"},
    kSecondOpeningRead{"event_tutorial_1500", "t15m3x"}, kParkDone{"event_tutorial_4000", "t40c8v"},
    kShowWon{"event_tutorial_4200", "t42h5n"}, kBattlesDone{"event_tutorial_5000", "t50r2w"},
    kEnded{"event_tutorial_finish", "tf9z6b"};
}  // namespace

bool FeatureHooks::IsTutorialRunning() { return bool(TutorialManager::instance()); }

// ---- life -----------------------------------------------------------------------------------------------------------

void TutorialManager::OnCreate() {
  if (instance()) return Destroy(GetObject());
  SingletonMonoBehavior::OnCreate();
}

void TutorialManager::Init() {
  GetObject().Persist();
  Ref<Object> guide = Copy(Templates::Get("Prefabs/Tutorial/TutorialAdv"));
  guide->name = "TAdv";
  guide->Persist();
  TAdv = guide->Child(0);
  TAdv->SetActive(false);
  *NoticePopup::isMiniTutorial = true;
  QuestDataManager::instance().IsTutorial = true;
}

void TutorialManager::ErrorEvent() {
  if (TouchEffect) TouchEffect->Get<::TouchEffect>()->PlayTouchEffect = true;
  if (TAdv) TAdv->Get<TutorialAdv>()->DeleteObj();
  // At the title the player may take over an account that is past all this.
  FreeTheGame();
  *NoticePopup::isMiniTutorial = false;
  Destroy(GetObject());
}

void TutorialManager::FreeTheGame() {
  if (HeaderController::instance()) HeaderController::SetFooterDontTouch(false);
  *HeaderController::isTutorial = false;
  *Common::SpineManager::IsDontTouch = false;
  *PrepareBattleScene::ToStageType = StageType::NONE;
  QuestDataManager::instance().IsTutorial = false;
}

// ---- the steps ------------------------------------------------------------------------------------------------------

std::int32_t TutorialManager::StoredSeqNo() {
  const auto* user = OwnUser();
  return user ? user->seq_no : kNotBegun;
}

void TutorialManager::CheckSeqNo() {
  seq_no = StoredSeqNo();
  isSuspend = true;
  CallTutorailSeq();
}

void TutorialManager::CallTutorailSeq() {
  seq_no = NearestKnown(seq_no);
  switch (seq_no) {
    case kNotBegun:
      seq_no = kRegistration;
      kStarted.Track();
      CallTutorailSeq();
      break;
    case kRegistration: AppSceneManager::ChangeScene<TutorialScene>(); break;
    case kRegistered:
    case kFirstOpening:
      PlayOpening(0);
      seq_no = kInFirstOpening;
      break;
    case kSecondOpening: PlayOpening(1); break;
    case kOpeningsRead:
      seq_no = kParkLessons;
      SceneInfoManager::GetSceneInfo<AdvInfo>().Init();
      CallTutorailSeq();
      break;
    case kHeroChosen: UpdateSeqNo(); break;
    case kLeaving:
      UpdateSeqNo();
      kEnded.Track();
      FreeTheGame();
      break;
    case kFinished:
      if (TAdv) TAdv->Get<TutorialAdv>()->DeleteObj();  // it was never started when the program began behind the choice
      AppSceneManager::ChangeScene<MyRoomScene>();
      Destroy(GetObject());
      break;
    default:  // a lesson; a guide that runs goes on to it by itself
      if (GuideRuns())
        TrackReached(seq_no);
      else
        StartGuide();
  }
  isSuspend = false;
}

void TutorialManager::PlayOpening(std::size_t episode) {
  AdvInfo& info = SceneInfoManager::GetSceneInfo<AdvInfo>();
  info.VoiceFlg = true;
  info.Type = AdvInfo::ScenarioType::Tutorial;
  info.ScenariFileName = episodeList.at(episode);
  if (!isSuspend && Scenes::Active() == ClassName<AdvScene>())
    AppSceneManager::ReloadScene();
  else
    AppSceneManager::ChangeScene<AdvScene>();
}

bool TutorialManager::GuideRuns() const { return !TAdv || TAdv->Get<TutorialAdv>()->unInit; }

void TutorialManager::StartGuide() {
  TAdv->SetActive(true);
  TAdv->Get<TutorialAdv>()->TutorialAdvInit(seq_no);
}

void TutorialManager::TrackReached(int step) {
  if (step == kBattleLessons) kParkDone.Track();
  if (step == kFirstVictory) kShowWon.Track();
  if (step == kHeroChoice) kBattlesDone.Track();
}

// ---- reports to the server ------------------------------------------------------------------------------------------

// A failure takes nothing down: its popup may offer to try again, and the reply must then find somebody.
void TutorialManager::Report(APIManager::Params params, Callback<void()> mirrored) {
  const int before = StoredSeqNo();
  const auto mirror = [this, before, params, mirrored] {
    if (StoredSeqNo() == before) return OfferRetry({this, [this, params, mirrored] { Report(params, mirrored); }});
    seq_no = StoredSeqNo();
    mirrored();
  };
  APIManager::Instance().StartTask(APIManager::Get("tutorial/update", {this, mirror}, {}, params));
}

// The reply brought no new step, so there is nothing to go on with.
void TutorialManager::OfferRetry(Callback<void()> report) {
  using Choice = ErrorPopUpManager::Button;
  const Choice toTitle{"タイトルへ", [] { AppSceneManager::ChangeScene<TitleScene>(true); }};
  ErrorPopUpManager::OpenPopUp(ErrorPopUpManager::PopUpType::Error, "通信エラー",
                               "チュートリアルの続きを\n受け取れませんでした。", Choice{"リトライする", report},
                               toTitle);
}

void TutorialManager::UpdateSeqNo(Callback<void()> onDone) {
  if (seq_no == kSecondOpening) kSecondOpeningRead.Track();
  if (seq_no == kInFirstOpening) kFirstOpeningRead.Track();
  const auto goOn = [this, onDone] {
    CallTutorailSeq();
    onDone();
  };
  Report({}, {this, goOn});
}

void TutorialManager::SkipTutorial(int jumpSeq_no) {
  if (jumpSeq_no == kHeroChoice) TrackReached(kFirstVictory);
  if (jumpSeq_no == kHeroChoice || jumpSeq_no == kBattleLessons) TrackReached(jumpSeq_no);
  Report({{"skip", jumpSeq_no}}, {this, &TutorialManager::StartGuide});
}

void TutorialManager::UpdateSeqNoScout(std::int64_t cardId) {
  Report({{"card_id", cardId}}, {this, &TutorialManager::CallTutorailSeq});
}

// ---- the first hero -------------------------------------------------------------------------------------------------

void TutorialManager::PopUpCardDetail(std::uint32_t heroID) {
  if (std::exchange(isOpenCardDetaile, true)) return;
  const Callback<void()> closed{this, [this] { isOpenCardDetaile = false; }};
  PopUpManager::OpenPopUp<CardDetailsPopup>(PopUpManager::PopUpType::CardDetail, closed)
      ->TutorialInitialize(std::stoll(fmt::format("140{}001", heroID)), closed);
}
