#include "tools/reader.h"

#include "app/app_scene_manager.h"
#include "app/scenes.h"
#include "app/texts.h"
#include "scenario/player/adv_text.h"
#include "scenario/script/script_words.h"

using namespace AdvEngine;

namespace {
constexpr const char* kBackScene = "MenuTopScene";

void Start(const std::string& script, AdvInfo::ScenarioType type) {
  AdvInfo& info = SceneInfoManager::GetSceneInfo<AdvInfo>();
  info.Init();
  info.ScenariFileName = script;
  info.Type = type;
  info.BackScene = kBackScene;
  AppSceneManager::ChangeScene<AdvScene>();
}

std::string WithoutTags(std::string text) {
  text = ReplaceAll(text, "<br>", "\n");
  for (std::size_t open, close; (open = text.find('<')) != text.npos && (close = text.find('>', open)) != text.npos;)
    text.erase(open, close - open + 1);
  return text;
}
}  // namespace

Ref<AdvPanel> Reader::Panel() { return Find<AdvPanel>(); }

void Reader::Open(const std::string& script, AdvInfo::ScenarioType type) {
  Start(script, type);
  player_.WaitForScene("AdvScene");
}

// The scene starts on a short script of the world, whose lines are replaced before the first one is read.
void Reader::OpenText(const std::string& text) {
  Start("MiniADV_01_07", AdvInfo::ScenarioType::Main);
  for (int frames = 0; !Panel() || !Panel()->IsAnalys(); ++frames) {
    if (frames > 3600) throw Player::Stuck("the scenario does not begin");
    player_.Wait(1 / 60.0);
  }
  Ref<AdvScenarioAnalyzer> reader = AdvPanelBase::m_scenarioAnalyzer;
  Ref<AdvPanel> panel = Panel();
  panel->SetEnabled(false);
  reader->SetData(200, text);
  TaskHandle loading = panel->StartTask(panel->LoadResources({}, reader->CreateCommandList()));
  player_.WaitFor("what the script names", {anyone, [&] { return !loading.Running(); }});
  player_.WaitForScene("AdvScene");
  panel->SetEnabled(true);
  player_.Wait(.1);
}

void Reader::Tap() { player_.Tap(Vec2{.3f, .5f}); }

std::string Reader::Shown() {
  for (const char* path : {"WindowCanvas/TextSpace/Text", "ScreenCanvas/Novel/Text"}) {
    Ref<Text> label = Panel() ? Panel()->Get<Text>(path) : Ref<Text>();
    if (label && label->GetObject().ActiveInTree()) return PartUtf16(WithoutTags(label->text), 0, label->visible);
  }
  return "";
}

bool Reader::TextWaits() {
  for (Ref<AdvText> text : FindAll<AdvText>())
    if (text->IsPause() || text->IsStop) return true;
  return false;
}

void Reader::TapUntil(const std::string& what, Callback<bool()> reached) {
  for (int taps = 0; !reached(); ++taps) {
    if (taps > 3000) throw Player::Stuck("the scenario never comes to " + what + "; it shows " + Shown());
    if (!player_.Sees("Movie")) Tap();
    player_.Wait(.2);
  }
}

void Reader::ReadUntil(const std::string& words) {
  TapUntil(words, {anyone, [&] { return Contains(Shown(), words); }});
  player_.WaitFor("the end of the text", {anyone, [&] { return TextWaits(); }});
}

void Reader::ReadUntilSeen(const std::string& name) {
  TapUntil(name, {anyone, [&] { return player_.Sees(name); }});
}

void Reader::ReadToEnd() { ReadToEnd(kBackScene); }

void Reader::ReadToEnd(const std::string& backScene) {
  const auto left = [] { return *AppSceneManager::state != AppSceneManager::UPDATE_STATE::IDLE || !Find<AdvPanel>(); };
  TapUntil("its end", {anyone, left});
  player_.WaitForScene(backScene);
}
