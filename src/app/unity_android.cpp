#include "app/unity_android.h"
#include <algorithm>
#include "app/feature_hooks.h"
#include "app/game_const.h"
#include "app/scene_base.h"
#include "app/scene_cover.h"
#include "app/singleton.h"
#include "net/api_manager.h"
#include "net/error_pop_up_manager.h"
#include "net/models.h"
#include "net/own_rows.h"
#include "net/table_manager.h"
#include "ui/popup_ui_base.h"

namespace {
struct Entry {
  Callback<void()> action;
  bool blocks = false;    // registered without an action: back does nothing here
  bool ofScreen = false;  // by SetScreenCallback
};

// Whoever has closed without taking its entry away (a popup that another one replaced) has nothing left to close.
bool IsStale(const Entry& entry) {
  if (entry.blocks) return false;
  auto* popup = dynamic_cast<PopupUIBase*>(entry.action.Owner().Get());
  return !entry.action || (popup && !popup->GetObject().ActiveInTree());
}

// Of a popup that is open, or of something in it.
bool IsOfOpenPopup(const Entry& entry) {
  if (entry.ofScreen) return false;
  auto* owner = dynamic_cast<Component*>(entry.action.Owner().Get());
  return owner && owner->GetObject().ActiveInTree() && owner->GetObject().GetAbove<PopupUIBase>();
}

// Looks for the back key in every frame of the run and holds the actions.
class BackKey : public SingletonMonoBehaviorAutoCreateNoDestroy<BackKey> {
 public:
  FIELDS()
  Holds resting;
  Hold switchedOff;  // by DisableEscape
  bool asking = false;
  std::vector<Entry> actions;
  Callback<void()> once;

  bool MayAct() const {
    if (resting.Any() || !*AppFw::SceneBase::isInitializeScene) return false;
    auto* user = OwnUser();
    return !user || user->seq_no == GameConst::Game::TUTORIAL_FINISHED || !FeatureHooks::IsTutorialRunning();
  }

  void Execute();
  void AskToQuit();

 protected:
  void OnUpdate() override {
    if (Phone::BackPressed()) Execute();
  }
};

void BackKey::Execute() {
  if (ErrorPopUpManager::GoBack()) return;  // it lies over everything and outlives scenes
  if (!MayAct()) return UnityAndroid::ShowToast("現在操作できません");
  if (APIManager::IsRequesting()) return;  // the page that has asked must stay to show the answer
  if (SceneCover::IsChanging()) return;
  if (once) {
    Log::Debug("============================= 揮発性バックキー実行");
    once();
    once = {};
    return;
  }
  while (!actions.empty() && IsStale(actions.back())) actions.pop_back();
  if (actions.empty()) return UnityAndroid::ShowToast("現在この操作で行えることはありません");
  Log::Debug("============================= バックキー実行");
  Callback<void()> action = actions.back().action;  // taking the entry away is the action's business
  action();
}

void BackKey::AskToQuit() {
  if (asking) return;
  asking = true;
  Phone::Dialog("確認", "アプリケーションを終了させますか？", "終了", "キャンセル", {this, [this](bool quit) {
    asking = false;
    if (quit) Loop::Quit();
  }});
}
}  // namespace
REGISTER(BackKey, Component)

namespace UnityAndroid {
void StackEscapeCallback(Callback<void()> action) {
  auto& stack = BackKey::instance()->actions;
  bool blocks = !action;
  stack.push_back({std::move(action), blocks});
  Log::Debug("============================= バックキー登録 : スタック数 = " + std::to_string(stack.size()));
}

void SetScreenCallback(Callback<void()> action) {
  auto& stack = BackKey::instance()->actions;
  std::erase_if(stack, [](const Entry& entry) { return !IsOfOpenPopup(entry); });
  const bool blocks = !action;
  stack.insert(stack.begin(), {std::move(action), blocks, true});
  EnableEscape();
}

void ReleaseEscapeCallback() {
  auto& stack = BackKey::instance()->actions;
  Log::Debug("============================= バックキーリリース : スタック数 = " +
             std::to_string(int(stack.size()) - 1));
  if (!stack.empty()) stack.pop_back();
}

void ReleaseEscapeCallback(const Callback<void()>& action) {
  auto& stack = BackKey::instance()->actions;
  auto entry = std::find_if(stack.rbegin(), stack.rend(), [&](const Entry& e) { return e.action == action; });
  if (entry == stack.rend()) return;
  stack.erase(std::next(entry).base());
  Log::Debug("============================= バックキーリリース : スタック数 = " + std::to_string(stack.size()));
}

int EscapeCallbackCount() { return int(BackKey::instance()->actions.size()); }

void VolatilityEscapeCallback(Callback<void()> action) {
  Log::Debug("============================= 揮発性バックキー登録 ");
  BackKey::instance()->once = std::move(action);
}

void ReleaseVolatilityEscapeCallback() {
  Log::Debug("============================= 揮発性バックキーリリース ");
  BackKey::instance()->once = {};
}

void ResetCallbackAll() {
  Log::Debug("============================= バックキーALLリセット ");
  BackKey::instance()->actions.clear();
  EnableEscape();
}

// Not only the switch: a scene that is starting and the tutorial hold the key too.
bool isEnabledEscape() { return BackKey::instance()->MayAct(); }

void ExecuteEscape() { BackKey::instance()->Execute(); }

void ShowApplicationQuitAleart() { BackKey::instance()->AskToQuit(); }

Hold HoldEscape() { return BackKey::instance()->resting.Take(); }

void EnableEscape() { BackKey::instance()->switchedOff = {}; }

void DisableEscape() { BackKey::instance()->switchedOff = HoldEscape(); }

void TitleStackCallback() { StackEscapeCallback({BackKey::instance(), &BackKey::AskToQuit}); }

void ShowToast(const std::string& text) { Phone::Toast(text); }
}  // namespace UnityAndroid
