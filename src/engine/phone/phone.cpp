#include "engine/phone.h"

#include <SDL.h>

#include "engine/data.h"
#include "engine/phone/later.h"
#include "engine/ui.h"
#include "engine/ui/input.h"

namespace engine {
namespace {
Lasting<std::vector<Callback<void()>>> answers;

// A panel that lies over everything, whatever scene comes.
Ref<Object> Panel(const char* path) {
  Ref<Object> panel = Copy(Templates::Get(path));
  panel->Persist();
  return panel;
}

Ref<Object> toast, dialog;  // dialog: the one that waits for an answer
Lasting<Callback<void(bool)>> asker;
Lasting<std::uint64_t> dialogFrame;  // in which one last came or went: the back key of that frame is used up

bool BackKeyDown() {
  return (Keys::Pressed(SDLK_ESCAPE) || Keys::Pressed(SDLK_AC_BACK)) && Clock::frame != *dialogFrame;
}

void Reply(bool yes) {
  *dialogFrame = Clock::frame;
  Destroy(std::exchange(dialog, nullptr));
  Later({anyone, [done = std::exchange(*asker, {}), yes] { done(yes); }});
}

void GiveAnswers() {
  for (auto& answer : std::exchange(*answers, {})) answer();
  if (dialog && BackKeyDown()) Reply(false);
}

const Loop::Hook answering(Phase::Tasks, &GiveAnswers);
}  // namespace

void Later(Callback<void()> answer) { answers->push_back(std::move(answer)); }

std::string PhoneFile(std::string_view name) {
  return Config::Text("phone", Paths::Data() + "/phone") + "/" + std::string(name);
}

namespace Phone {
bool IsAndroid() { return true; }

int ApiLevel() { return 30; }

bool BackPressed() { return !dialog && BackKeyDown(); }

std::string PackageId() { return "park.funfair"; }

std::string Version() { return FUNFAIR_VERSION; }

void Toast(std::string text) {
  if (toast) DestroyNow(toast);
  toast = Panel("ui/Toast");
  toast->GetBelow<Text>()->text = std::move(text);
  toast->Get<Canvas>()->After(2, {toast, [] { Destroy(toast); }}, Timing::Real);
}

void Dialog(std::string title, std::string text, std::string yes, std::string no, Callback<void(bool)> done) {
  if (dialog) Reply(false);  // whoever asked before must not wait for ever
  dialog = Panel("ui/Dialog");
  *dialogFrame = Clock::frame;
  *asker = std::move(done);
  dialog->FindBelow("Title")->Get<Text>()->text = std::move(title);
  dialog->FindBelow("Message")->Get<Text>()->text = std::move(text);
  for (const bool answer : {true, false}) {
    Ref<Object> button = dialog->FindBelow(answer ? "YesBtn" : "NoBtn");
    button->GetBelow<Text>()->text = answer ? yes : no;
    if (no.empty()) answer ? void(button->Get<Rect>()->pos.x = 0) : button->SetActive(false);
    button->Get<Button>()->clicked.Add({dialog, [answer, own = dialog] {
      if (dialog == own) Reply(answer);
    }});
  }
}

void Copy(std::string text) { SDL_SetClipboardText(text.c_str()); }

void OpenLink(std::string url) {
  const auto parts = Http::Split(url);
  const std::string scheme = parts ? parts->scheme : url.substr(0, url.find(':'));
  if (scheme == "market") return Toast("ストアを開きます");
  if (scheme != "http" && scheme != "https" && scheme != "mailto") return Log::Error("link refused: " + url);
  SDL_OpenURL(url.c_str());
}

void Track(std::string token, double revenue, std::string currency, std::string transaction) {
  std::string line = "event " + token;
  if (revenue != 0) line += " " + std::to_string(revenue) + " " + currency;
  if (!transaction.empty()) line += " " + transaction;
  Log::Debug(line);
}

Store& Shop() {
  static Lasting<Store> store;
  return *store;
}
}  // namespace Phone
}  // namespace engine
