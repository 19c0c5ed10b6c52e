// The start of a scenario: its script, all that the script names, and the heroine's names.
#include <algorithm>

#include <fmt/format.h>

#include "assets/asset_bundle_manager.h"
#include "net/api_manager.h"
#include "net/error_pop_up_manager.h"
#include "scenario/actor.h"
#include "scenario/player/adv_panel_base.h"
#include "scenario/player/adv_text.h"

namespace AdvEngine {
namespace {
constexpr std::size_t SETTING_VIDEO_TUTORIAL = 5;  // fields of a SETTING_VIDEO line that names a kind of scenario
constexpr const char* kLoads = "Load";             // the name of all tasks of a start
constexpr float kLowestFace = 10;                  // a lower one would stand behind the message window

struct PlateColour {
  std::string_view plate, colour;
};

// The first one serves all plates that are not listed.
constexpr PlateColour kPlateColours[] = {{"1", "#0b85db"}, {"2", "#fb3295"},  {"3", "#122763"},
                                         {"4", "#5ccff0"}, {"5", "#f47f28"},  {"6", "#18d278"},
                                         {"7", "#9d51a0"}, {"91", "#441b77"}, {"99", "#fd68bc"}};

void ReportMissing(const std::string& what) { Log::Error("the scenario lacks " + what); }
}  // namespace

void AdvPanelBase::Initialize() {
  isAnalys = false;
  StopTasks(kLoads);
  if (m_scenarioAnalyzer) Destroy(m_scenarioAnalyzer);
  m_scenarioAnalyzer = new AdvScenarioAnalyzer;
  m_scenarioAnalyzer->Initialize(m_scenario, {this, &AdvPanelBase::OnScriptReady});
  if (type != AdvInfo::ScenarioType::Tutorial) Sound::Meter(true);
}

void AdvPanelBase::DropScript() {
  isAnalys = false;
  StopTasks(kLoads);
  if (m_scenarioAnalyzer) DestroyNow(m_scenarioAnalyzer);
}

void AdvPanelBase::OnScriptReady() {
  m_activeCanvas = TEXT_CANVAS::WINDOW_CANVAS;
  StartTask(LoadResources({this, &AdvPanelBase::OnResourcesReady}, m_scenarioAnalyzer->CreateCommandList()), kLoads);
}

void AdvPanelBase::OnResourcesReady() {
  if (lacksActor || lacksSound) return OfferRetry();
  BeginScript();
}

void AdvPanelBase::BeginScript() {
  m_scenarioAnalyzer->SetScenarioIndexTop();
  UpdateTransition(1);
  mActiveCanvasText = mWindowText;
  mWindowText->ClearText();
  mWindowText->m_state = AdvText::state::INIT;
  actorDic.try_emplace("OFF", voiceOff);
  // Another script may have taken its place by the time of the reply.
  const auto begin = [this, script = m_scenarioAnalyzer] {
    if (script && script == m_scenarioAnalyzer) isAnalys = true;
  };
  const auto beginWithNames = [script = m_scenarioAnalyzer, begin] {
    if (script) script->SetHeroineName();
    begin();
  };
  APIManager::Instance().StartTask(APIManager::Get("my_profile/get", {this, beginWithNames}, {this, begin}));
}

void AdvPanelBase::OfferRetry() {
  using Choice = ErrorPopUpManager::Button;
  // A story can be read without a voice; nobody on the stage would make no sense.
  const Choice otherwise = lacksActor ? Choice{"もどる", {this, &AdvPanelBase::GiveUp}}
                                      : Choice{"このまま読む", {this, &AdvPanelBase::BeginScript}};
  ErrorPopUpManager::OpenPopUp(
      ErrorPopUpManager::PopUpType::Error, "通信エラー",
      lacksActor ? "ストーリーのデータを読み込めませんでした。" : "ストーリーの音声を読み込めませんでした。",
      Choice{"リトライ", {this, &AdvPanelBase::OnScriptReady}}, otherwise);
}

void AdvPanelBase::GiveUp() {
  if (tutorialMode || type == AdvInfo::ScenarioType::Tutorial) return AdvScenarioAnalyzer::BackToTitle();
  ReturnToScene(true);
  SceneInfoManager::GetSceneInfo<AdvInfo>().Init();  // nothing has been read: nothing is to be reported
}

void AdvPanelBase::ClearCast() {
  for (Ref<Object> character : actorContent->Children())
    if (character->Get<Actor>() != voiceOff) Destroy(character);
  actorDic = {{"OFF", voiceOff}};
  namebaseDic.clear();
  coloreCodeDic.clear();
  isActorFade = isJump = false;
  actorMoveCount = 0;
}

// ---- what the script names ------------------------------------------------------------------------------------------

Task AdvPanelBase::LoadResources(Callback<void()> complete, std::vector<ScenarioCommand> cmdList) {
  loadCount = 0;
  lacksActor = lacksSound = false;
  for (const ScenarioCommand& cmd : cmdList) StartTask(LoadResource(cmd), kLoads);
  do co_await NextFrame();
  while (loadCount < cmdList.size());
  complete();
}

Task AdvPanelBase::LoadResource(ScenarioCommand cmd) {
  Finally countIn([this] { ++loadCount; });
  const std::string name = cmd.Arg(1);
  switch (cmd.m_commond) {
    case COMMAND::SETTING_LOAD_ACTOR: co_await LoadActor(name, cmd.Arg(2)); break;
    case COMMAND::SETTING_LOAD_BG_IMAGE: co_await LoadPicture(&bgDic, name, "Bg/" + name); break;
    case COMMAND::SETTING_LOAD_STILL_IMAGE: co_await LoadPicture(&stillDic, name, "Still/" + name); break;
    case COMMAND::SETTING_LOAD_POPUP_IMAGE: co_await LoadPicture(&itemDic, name, "Item/" + name); break;
    case COMMAND::SETTING_LOAD_BGM: co_await LoadSheet(name, "BGM"); break;
    case COMMAND::SETTING_LOAD_SE: co_await LoadSheet(name, "SE"); break;
    case COMMAND::SETTING_LOAD_VOICE: co_await LoadSheet(name, "VOICE"); break;
    case COMMAND::SETTING_LOAD_EFFECT: co_await LoadEffect(name); break;
    case COMMAND::SETTING_NAMEBASE: co_await LoadNamebase(name, cmd.Arg(2)); break;
    case COMMAND::SETTING_VIDEO: co_await LoadVideo(cmd); break;
    default: break;
  }
}

Task AdvPanelBase::LoadActor(std::string id, std::string key) {
  if (!actorDic.try_emplace(key).second) co_return;
  const std::string name = "Adv_Chara" + id;
  Ref<Object> original = co_await FetchTemplate(fmt::format("{0}ActorDatas/{1}/{1}.prefab", kAdvAssets, name));
  if (!original) {
    actorDic.erase(key);
    lacksActor = true;
    co_return;
  }
  Ref<Object> character = Copy(original, actorContent);
  character->name = name;
  character->GetOrAdd<Group>()->opacity = 0;
  Ref<Actor> actor = character->GetOrAdd<Actor>();
  ActorInfo info;
  info.ChrID = id;
  info.Key = key;
  co_await actor->SetInfo(info, true);
  actor->KeepFaceAbove(kLowestFace);
  actorDic[key] = actor;
}

Task AdvPanelBase::LoadPicture(Pictures* table, std::string key, std::string path) {
  if (!table->try_emplace(key).second) co_return;
  Shared<Picture> picture = co_await AssetBundleManager::LoadPicture(kAdvAssets + path + ".png");
  if (picture)
    picture->Prepare();
  else
    ReportMissing(path);
  (*table)[key] = picture;
}

Task AdvPanelBase::LoadSheet(std::string sheet, std::string kind) {
  if (CueSheets::SheetNumber(sheet) < 0) co_return ReportMissing("the unknown sheet " + sheet);
  if (!soundDic.try_emplace(sheet, kind).second || AudioManager::GetPlayer(sheet)->cues) co_return;
  Answer<> answered;
  AudioManager::PreLoadAdb(sheet, answered);
  co_await answered;
  if (AudioManager::GetPlayer(sheet)->cues) co_return;
  ReportMissing("the sheet " + sheet);
  soundDic.erase(sheet);
  lacksSound = true;
}

Task AdvPanelBase::LoadEffect(std::string name) {
  if (!effectDic.try_emplace(name).second) co_return;
  Ref<Object> original = co_await FetchTemplate(EffectPath(name));
  effectDic[name] = original;
}

Task AdvPanelBase::LoadNamebase(std::string speaker, std::string plate) {
  if (namebaseDic.contains(speaker)) co_return;
  SetNameColerCode(speaker, plate);
  co_await LoadPicture(&namebaseDic, speaker, "NameBase/AdvName" + plate);
  co_await LoadNamebase(kOthers, "1");
}

void AdvPanelBase::SetNameColerCode(const std::string& charaName, const std::string& nameBaseNum) {
  const PlateColour* found = std::ranges::find(kPlateColours, nameBaseNum, &PlateColour::plate);
  coloreCodeDic[charaName] = (found == std::end(kPlateColours) ? kPlateColours : found)->colour;
}

Task AdvPanelBase::LoadVideo(ScenarioCommand cmd) {
  const bool namesType = cmd.m_textList.size() == SETTING_VIDEO_TUTORIAL;
  if (namesType && cmd.Arg(4) != ToText(type)) co_return;
  co_await PrepareMovie(cmd.Arg(1));
  co_await LoadSheet(cmd.Arg(2), "BGM");
  if (!namesType) co_return;
  videoCueSheetName = cmd.Arg(2);
  videoCueName = cmd.Arg(3);
}

// None, with a line in the log, when it cannot be had.
TaskOf<Ref<Object>> AdvPanelBase::FetchTemplate(std::string path) {
  Answer<Ref<TemplateAsset>> arrived;
  const Callback<void(Ref<TemplateAsset>)> give = arrived;
  AssetBundleManager::GetObject<TemplateAsset>(path, give, {anyone, [give] { give(Ref<TemplateAsset>()); }});
  Ref<TemplateAsset> asset = co_await arrived;
  if (!asset) ReportMissing(path);
  co_return asset ? asset->root : Ref<Object>();
}

std::string AdvPanelBase::EffectPath(const std::string& name) {
  return "Assets/AssetBundle/Effects/Battle/Prefabs/Other/" + name + ".prefab";
}
}  // namespace AdvEngine
