#pragma once
#include "assets/loading_manager.h"
#include "assets/rebind_atlas.h"
class LoadingView;

// "3/5(12.4MB)": finished and expected transfers. It comes with the first one and goes a second after the last.
class DownLoadProgressBar : public Component {
 public:
  FIELDS(progressBar, progressNum)
  Ref<Image> progressBar;
  Ref<Text> progressNum;
  void AddMaxCount();
  void AddCurrentCount();

  void AddDownloadSize(std::int64_t bytes) { donwloadSize += bytes; }

  // Goes at once, and forgets what it has counted.
  void Dismiss();

 private:
  void UpdateProgressBar();
  Task EndProgressBar();
  void Clear();
  int currentCount = 0, maxCount = 0;
  std::int64_t donwloadSize = 0;
  bool isEnd = false;  // all are done: the bar goes soon
  TaskHandle endProgress;
};

// The teams introduce themselves while a new player waits for the first download.
class PreloadingTeamScreen : public Component {
 public:
  FIELDS(bg, image, teamImageList)
  Ref<Object> bg;
  Ref<Image> image;
  std::vector<Shared<Picture>> teamImageList;  // from PELMORA on
  void OnLeftArrowBtn();
  void OnRightArrowBtn();

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  void Turn(int by);
  void UpDateUI();
  int page = 0;
};

// The looks of the loading screen, one for each kind.
class LoadingUI : public Component {
 public:
  FIELDS(BGGo, TutorialGo, ResourceGo, BattleGo, LightweightGo, FullScreenGo, TipsGo, TipsTextGo, PreloadingProgressGo,
         PreloadingTeamGo, progressBar, lateParts)
  Ref<Object> BGGo, BattleGo, LightweightGo, FullScreenGo, TipsGo, TipsTextGo, PreloadingProgressGo, PreloadingTeamGo;
  Ref<Object> TutorialGo, ResourceGo;  // no kind switches these on; they may be absent
  Ref<DownLoadProgressBar> progressBar;
  void Initialize(LoadingManager::LoadingType);

  // After Initialize: nothing is seen unless the wait grows long, so that a quick request does not flash.
  void ShowLate();

  void UpdateProgress(float ratio);
  void UpdatePreloadingProgress(std::int64_t max, std::int64_t now, std::optional<std::string> unit);
  void UpdatePreloadingProgress(float progress);
  void HideProgressOnly();
  Task WaitForLoading(bool isWait);
  void OnHide();

  bool IsPreloadingShown() const { return currentLoadingType == LoadingManager::LoadingType::PRE_LOADING; }

  // Transfers are then not counted in the corner as well.
  bool HasLargeBar() const {
    return IsPreloadingShown() || currentLoadingType == LoadingManager::LoadingType::BATTLE_LOADING;
  }

  Ref<DownLoadProgressBar> GetDownLoadProgressBar() const { return progressBar; }

 private:
  void SetTipsText();
  void ShowPreloading();
  Ref<LoadingView> Battle();
  Task RevealLate();
  void SetLateOpacity(float opacity);

  std::vector<Ref<Group>> lateParts;  // all that the light look shows
  TaskHandle revealing;
  Ref<PreloadingProgressBar> preloadingProgressBar;
  LoadingManager::LoadingType currentLoadingType = LoadingManager::LoadingType::NONE;
};
