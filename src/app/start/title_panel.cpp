#include "app/start/title_panel.h"
#include "app/account.h"
#include "app/game_const.h"
#include "app/scenes.h"
#include "app/time_info.h"
#include "assetfw/brisklet.h"
#include "assets/asset_bundle_manager.h"
#include "assets/audio_manager.h"
#include "assets/loading_manager.h"
#include "assets/rebind_atlas.h"
#include "home/account/data_migration.h"
#include "home/account/user_policy.h"
#include "home/shell/local_notification_manager.h"
#include "net/error_manager.h"
#include "net/error_pop_up_manager.h"
#include "net/models.h"
#include "net/network_config.h"
#include "net/table_manager.h"
#include "net/www_manager.h"
#include "rewards/mission_notice.h"
#include "scenario/tutorial/tutorial_manager.h"
#include "ui/pop_up_manager.h"

REGISTER(TitlePanel, AppFw::PanelBase, Login, StartTutorial, OnMenuMoveBackGraoundClickded, OnMenuBtnClicked,
         OnCancelBtnClicked, OnMovieBtnClicked, OnBackgroundClicked, OnTakeOverBtnClicked)

using namespace GameConst::Game;

namespace {
constexpr const char* bundleList = "main_assets";
constexpr const char* tutorialTemplate = "Prefabs/Tutorial/TutorialManager";
constexpr int firstCard = 140201001;

// A plain file of one of the servers; none when it could not be had.
TaskOf<std::optional<std::string>> Fetch(void (*request)(std::string, Pairs, WWWManager::Done, Callback<void()>),
                                         std::string path) {
  Answer<std::optional<std::string>> answer;
  Callback<void(std::optional<std::string>)> give = answer;
  WWWManager::Done done{anyone, [give](int status, std::string text) {
    give(status >= 200 && status < 300 ? std::optional(text) : std::nullopt);
  }};
  request(std::move(path), {}, done, {anyone, [give] { give({}); }});
  co_return co_await answer;
}

// Its button starts the title anew.
void AskForNetwork() { Logic::Network::NetowrkErrorOccurred(NETWORK_ERROR); }

// The bundles that the first start fetches in one go, named in texts that ship with the program.
std::vector<std::string> BundlesToPreload() {
  std::vector<std::string> names;
  for (auto& list : GameConst::Preload::GetPreloadList()) {
    auto text = ReadFile(Paths::Resources() + "/text" + list.substr(list.rfind('/')) + ".txt");
    for (auto& name : SplitText(text.value_or(""), '\n'))
      if (!name.empty()) names.push_back(name);
  }
  return names;
}
}  // namespace

Task TitlePanel::DoAwake() { co_await NextFrame(); }

Task TitlePanel::OnBusiness() {
  state_ = titleState::DEFAULT;
  co_await NextFrame();
}

void TitlePanel::DoStart() {
  if (tutorialToggle) tutorialToggle->on = tutorial_;
  StartTask(PrepareRun(), "PrepareRun");
  After(2, {this, [this] { isSlow_ = true; }});
}

void TitlePanel::StartTutorial(bool) { tutorial_ = tutorialToggle->on; }

// ---- servers and bundles --------------------------------------------------------------------------------------------

Task TitlePanel::PrepareRun() {
  missionsIgnored_ = MissionNotice::Ignore();
  if (auto notice = MissionNotice::instance()) notice->DestroyNoticeList();
  auto& lists = Brisklet::Manifest_LoadRuntimeManifest().resourceInfos;
  // A server that has been given up.
  if (!lists.empty() && !lists[0].listDownloadUrl.starts_with(Network::NetworkConfig::GetAssetBundleURL()))
    Brisklet::Manifest_UpdateRuntimeManifest(Brisklet::DefaultRuntimeManifest());

  auto host = co_await Fetch(&WWWManager::Request, "raw/version_host.json");
  if (!host) co_return AskForNetwork();
  VersionHost review = Json::Read<VersionHost>(*host).value_or(VersionHost{});
  if (review.version == VersionManager::GetAppVersion() && review.applying == 1) {
    *Network::NetworkConfig::isApplying = true;
    Brisklet::Manifest_UpdateRuntimeManifest(Brisklet::DefaultRuntimeManifest());
  }

  auto hash = co_await Fetch(&WWWManager::RequestFromAssetBundle, "raw/main_assets_hash");
  if (!hash || !co_await PrepareBundleList(*hash)) co_return AskForNetwork();
  SetUp(*hash);
}

TaskOf<bool> TitlePanel::PrepareBundleList(std::string hash) {
  Answer<bool> answer;
  Callback<void(bool)> give = answer;
  Callback<void()> done{anyone, [give] { give(true); }}, failed{anyone, [give] { give(false); }};
  if (Prefs().Text(ASSETBUNDLE_HASH_KEY) == hash) {
    for (auto& list : Brisklet::AssetBundle_AssetBundleLists()) {
      if (list.identity != bundleList) continue;
      AssetBundleManager::SetAssetBundleList(list, done, done);
      co_return co_await answer;
    }
  } else {
    AudioManager::RemoveCache();  // bundles stay: the new list tells which of them have changed
    // Of the atlases none tells. A new player's have just been fetched.
    if (!Prefs().Text(ASSETBUNDLE_HASH_KEY).empty()) RebindAtlas::ClearCache();
  }
  AssetBundleManager::LoadAssetBundleList(done, failed);
  co_return co_await answer;
}

void TitlePanel::SetUp(const std::string& hash) {
  AudioManager::PlayOnRom("Sound_OnROM", "VO_CMN_001");
  StartTask(PlayTitleMusic());
  menuMove->GetObject().SetActive(false);
  moveBack->SetActive(false);
  titleMenuButton->clicked.Set({this, &TitlePanel::callback_TitleMenu});
  userID_ = APIManager::userId();
  userIDText->text = userID_->empty() ? "" : "ID：" + *userID_;
  versionText->text = "Ver：" + VersionManager::GetAppVersion();
  video_ = Object::Create("VideoPlayer")->Add<VideoPlayer>();
  Prefs().Set(ASSETBUNDLE_HASH_KEY, hash);  // only now: an interrupted download begins again
  Prefs().Save();
  Account::TellIfLost();
}

Task TitlePanel::PlayTitleMusic() {
  co_await Seconds(1);
  AudioManager::PlayOnRom("Sound_OnROM", "BGM_Title");
}

// ---- login ----------------------------------------------------------------------------------------------------------

void TitlePanel::Login() {
  if (!userID_ && isSlow_) Phone::Toast("サーバーに接続しています…");
  if (!userID_ || isLoginConnect_ || preloadStarted_) return;
  AudioManager::PlayOnRom("Sound_OnROM", "SE_Title");
  Cheer();
  Games::SignIn({});
  UnityAndroidAchievement::instance().Disable();
  StartTask(ExecuteLogin(), "LogIn");
}

// The heroes have waited for this.
void TitlePanel::Cheer() {
  for (auto& animator : TitleBgGo->AllBelow<Animator>())
    if (animator->HasState("joy")) animator->Play("joy", 0, 0);
  if (auto confetti = TitleBgGo->GetBelow<ParticleSystem>()) confetti->Play();
}

void TitlePanel::SetControls(bool on) {
  for (Ref<Object> tap : {Ref<Object>(VideoRawImage->GetObject()), TitleBgGo})
    if (auto button = tap->Get<Button>()) button->interactable = on;
  UIRoot->SetActive(on);
}

Task TitlePanel::ExecuteLogin() {
  HideUI();
  isLoginConnect_ = true;
  bool isNew = userID_->empty();
  const auto login = co_await Account::LogIn();
  if (!login) {
    isLoginConnect_ = false;
    SetControls(true);
    co_return;
  }

  TimeInfo::SetServerTime(login->server_time);
  if (isNew) {
    Account::Keep(*login);
    userID_ = std::to_string(login->user_id);
    Phone::Track("qm4vte");
  }
  auto* user = TableManager<DB::Model::User>::Get(login->user_id);
  AskForTerms(user ? user->perceive_rule_ver : 0, user && user->seq_no != TUTORIAL_FINISHED && tutorial_);
}

void TitlePanel::AskForTerms(int agreed, bool isTutorial) {
  Callback<void()> goOn{this, [this, isTutorial] { StartTask(Preload(isTutorial), "Preload"); }};
  if (agreed == TERMS_VERSION) return goOn();
  // Without an answer: as if refused.
  Callback<void()> closed{anyone, [] { AppSceneManager::ReloadScene(); }};
  PopUpManager::OpenPopUp<UserPolicy>(PopUpManager::PopUpType::UserPolicy, closed)->Initialize(goOn);
}

Task TitlePanel::Preload(bool isTutorial) {
  if (std::exchange(preloadStarted_, true)) co_return;
  if (Prefs().Integer(PRELOADED_FLAG) < 1) {
    Answer<> shown;
    LoadingManager::Show(LoadingManager::LoadingType::LIGHTWEIGHT_LOADING, shown);
    co_await shown;
    Answer<bool> answer;
    Callback<void(bool)> give = answer;
    // A single bundle that cannot be had keeps nobody out of the park: it is asked for again where it is needed.
    Callback<void()> failed{anyone, [give] {
      if (!Brisklet::AssetBundle_IsAssetBundleFeatureReady()) give(false);
    }};
    co_await AssetBundleManager::PreLoadByList(BundlesToPreload(), {}, {anyone, [give] { give(true); }}, failed);
    const bool finished = co_await answer;
    if (!finished) {
      LoadingManager::Hide();
      ErrorManager::Occur(GameConst::ErrorCode::ASSET_DOWNLOAD_ERROR);
    }
    // A full device: its popup starts the title anew, like this one.
    if (!finished || ErrorPopUpManager::IsOpenPopup()) co_return;
    Prefs().Set(PRELOADED_FLAG, 1);
    Prefs().Save();
  }
  co_await GoOn(isTutorial);
}

Task TitlePanel::GoOn(bool isTutorial) {
  ForgetMovie();
  missionsIgnored_ = {};
  UnityAndroidAchievement::instance().Enable();

  if (isTutorial && Templates::Exists(tutorialTemplate)) {
    Copy(Templates::Get(tutorialTemplate))->Get<TutorialManager>()->CheckSeqNo();
    co_return;
  }
  Answer<> through;  // the room comes next also when it has failed
  StartTask(
      APIManager::Get("tutorial/update", through, through, {{"skip", TUTORIAL_FINISHED}, {"card_id", firstCard}}));
  co_await through;
  AudioManager::PreLoadAdb("BGM_Park");
  AudioManager::PreLoadAdb("SE_Common");
  Scene()->ChangeScene(ClassName<MyRoomScene>());
}

void TitlePanel::OnTakeOverBtnClicked() {
  PopUpManager::OpenPopUp<DataMigrationMenuPopup>(PopUpManager::PopUpType::DataMigrationMenu)->Initialize();
}
