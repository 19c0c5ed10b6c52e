#include "assets/loading_manager.h"

#include "assets/loading_ui.h"
#include "ui/modal.h"
#include "ui/ui_motion.h"

namespace {
// What it owns, made at the first use and kept for the whole run.
struct Screens {
  Ref<Group> plain;  // only for TUTORIAL_LOADING
  Ref<Modal> modal;  // takes all touches while anything loads
  Ref<Object> hero;
  Ref<LoadingUI> ui;
  bool callerWaits = false;  // somebody waits for the end of the fade-in: nobody may hide it before
};

Lasting<Screens> screens;

Screens& Get(ManagerInstance& host) {
  if (!screens->plain) {
    Ref<Object> plain = Copy(Templates::Get("Prefabs/UI/System/Loading"), host.GetObject());
    screens->plain = plain->GetBelow<Group>(WithHidden);
    screens->modal = plain->GetBelow<Modal>(WithHidden);
    screens->plain->opacity = 0;
    screens->modal->GetObject().SetActive(false);
  }
  if (!screens->hero) {
    screens->hero = Copy(Templates::Get("Prefabs/UI/System/HeroLoading"));
    screens->hero->Persist();
    screens->ui = screens->hero->GetBelow<LoadingUI>(WithHidden);
  }
  return *screens;
}

Ref<Group> HeroGroup() { return screens->hero->GetBelow<Group>(WithHidden); }
}  // namespace

Ref<LoadingUI> LoadingManager::GetLoadingUI() { return Get(Instance()).ui; }

void LoadingManager::SetModalActive(bool on) { Get(Instance()).modal->GetObject().SetActive(on); }

void LoadingManager::Show(LoadingType type, Callback<void()> shown) {
  Screens& own = Get(Instance());
  SetModalActive(true);
  if (!shown && type == LoadingType::LIGHTWEIGHT_LOADING && *inLoadingType != LoadingType::NONE) return;
  *inLoadingStart = *inLoading = true;
  own.callerWaits = bool(shown);
  *inLoadingType = type;
  Callback<void()> ended{anyone, [shown] {
    shown();
    *inLoadingStart = false;
    screens->callerWaits = false;
  }};
  if (type == LoadingType::TUTORIAL_LOADING) return UIMotion::FadeIn(own.plain, ended);
  own.ui->Initialize(type);
  UIMotion::FadeIn(HeroGroup(), ended);
  if (!shown && type == LoadingType::LIGHTWEIGHT_LOADING) own.ui->ShowLate();
}

void LoadingManager::Change(LoadingType type) {
  *inLoadingType = type;
  Get(Instance()).ui->Initialize(type);
  HeroGroup()->opacity = 1;
}

void LoadingManager::Hide(Callback<void()> hidden) {
  Screens& own = Get(Instance());
  if (own.callerWaits) return;
  if (*inLoadingType == LoadingType::TUTORIAL_LOADING) {
    Instance().StopTasks();
    if (!*inLoading) {
      own.plain->opacity = 0;
      SetModalActive(false);
      return;
    }
    Log::Debug("Start");
    UIMotion::FadeOut(own.plain, {anyone, [] {
      Log::Debug("End");
      SetModalActive(false);
      *inLoading = false;
    }});
  } else {
    SetModalActive(false);
    *inLoading = *inLoadingStart = false;
    if (HeroGroup()->opacity > 0)
      UIMotion::FadeOut(HeroGroup(), hidden);
    else
      hidden();  // a fade would show it first
    own.ui->OnHide();
  }
  *inLoadingType = LoadingType::NONE;
}

void LoadingManager::HideLightWeight() {
  if (*inLoadingType == LoadingType::LIGHTWEIGHT_LOADING) Hide();
}

Task LoadingManager::WaitForLoading(bool isWait) {
  if (Ref<LoadingUI> ui = Get(Instance()).ui) co_await Instance().StartTask(ui->WaitForLoading(isWait));
}

void LoadingManager::UpdateProgressBar(float ratio) { Get(Instance()).ui->UpdateProgress(ratio); }

void LoadingManager::AddProgressMaxCount() {
  if (Ref<LoadingUI> ui = Get(Instance()).ui; !ui->IsPreloadingShown()) ui->GetDownLoadProgressBar()->AddMaxCount();
}

void LoadingManager::AddProgressCurrentCount() {
  if (Ref<LoadingUI> ui = Get(Instance()).ui; !ui->IsPreloadingShown()) ui->GetDownLoadProgressBar()->AddCurrentCount();
}

void LoadingManager::AddDownloadSize(std::int64_t bytes) {
  if (Ref<LoadingUI> ui = Get(Instance()).ui; !ui->IsPreloadingShown())
    ui->GetDownLoadProgressBar()->AddDownloadSize(bytes);
}

void LoadingManager::UpdatePreloadProgress(std::int64_t max, std::int64_t now, std::optional<std::string> unit) {
  Get(Instance()).ui->UpdatePreloadingProgress(max, now, unit);
}

void LoadingManager::UpdatePreloadProgress(float progress) { Get(Instance()).ui->UpdatePreloadingProgress(progress); }

void LoadingManager::HideProgressOnly() { Get(Instance()).ui->HideProgressOnly(); }
