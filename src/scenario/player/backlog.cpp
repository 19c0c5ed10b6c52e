#include "scenario/player/backlog.h"

#include <algorithm>

#include <fmt/format.h>

#include "scenario/player/adv_panel_base.h"
#include "scenario/player/menu.h"
#include "ui/pop_up_manager.h"

REGISTER(AdvEngine::LogNode, Component, ReplayVoice)
REGISTER(AdvEngine::LogPopUp, Component)
REGISTER(AdvEngine::AdvLog, Component, OnClickLogHide)

namespace AdvEngine {
void LogNode::Set(const std::string& act, const std::string& text, const std::string& colorCode) {
  actor->text = fmt::format("<color={0}>{1}</color>", colorCode, act);
  message->text = text;
  // The label is stretched over the entry: its size is the margins.
  Ref<Rect> label = message->Get<Rect>();
  Ref<Rect> entry = Get<Rect>();
  entry->size.y = std::max(entry->size.y, message->Preferred(entry->size.x + label->size.x).y - label->size.y);
}

void LogNode::VoiceOn(std::string sheetName, std::string name, std::vector<std::string> actorKeys) {
  cueSheetName = std::move(sheetName);
  cueName = std::move(name);
  keys = std::move(actorKeys);
  voiceButton->SetActive(true);
}

Task LogNode::ReplayVoice() {
  AdvPanel->VoiceStop();
  co_await NextFrame();
  AdvPanel->VoicePlay(cueSheetName, cueName, keys, true, true);
}

void LogPopUp::AddLogNode(const std::string& act, const std::string& text, const std::string& colorCode) {
  logList.push_back(Copy(logNode, content)->Get<LogNode>());
  logList.back()->Set(act, text, colorCode);
}

void LogPopUp::OnVoice(std::string sheetName, std::string name, std::vector<std::string> actorkeys) {
  cueSheetName = std::move(sheetName);
  cueName = std::move(name);
  keys = std::move(actorkeys);
  After(1 / 60.f, {this, &LogPopUp::SetOnVoice}, Timing::Unscaled);
}

void LogPopUp::SetOnVoice() {
  if (!logList.empty()) logList.back()->VoiceOn(cueSheetName, cueName, keys);
}

void AdvLog::Initialize() {
  for (Ref<Object> old : content->Children()) DestroyNow(old);
  if (Ref<Menu> menu = Find<Menu>(WithHidden))
    for (Ref<Object> entry : menu->logContent->Children()) Copy(entry, content);
  StartTask(ScrollToEnd());
}

// Twice: the list knows its height only after its next layout.
Task AdvLog::ScrollToEnd() {
  for (int i = 0; i < 2; ++i) {
    co_await NextFrame();
    scrollbar->value = 0;
    scrollbar->GetObject().GetAbove<ScrollView>()->SetPosition({0, 0});
  }
}

void AdvLog::OnClickLogHide() { PopUpManager::ClosePopUp(0); }
}  // namespace AdvEngine
