#include "assets/loading_ui.h"

#include <algorithm>
#include <cmath>

#include <fmt/format.h>

#include "app/game_const.h"
#include "app/task_manager.h"
#include "assets/loading_view.h"
#include "net/api_manager.h"
#include "net/models.h"
#include "net/own_rows.h"
#include "net/table_manager.h"

REGISTER(LoadingView, Component)
REGISTER(DownLoadProgressBar, Component)
REGISTER(PreloadingProgressBar, Component)
REGISTER(PreloadingTeamScreen, Component, OnLeftArrowBtn, OnRightArrowBtn)
REGISTER(LoadingUI, Component)

using Type = LoadingManager::LoadingType;

namespace {
// In turn, never twice in a row: a tip that was shown goes to the end, and the last one is not drawn.
struct Tips {
  std::vector<const char*> texts{
      "バトルに勝てない時はLvアップしよう\nヒーローボタンからLvアップを選択し\n"
      "強くしたいカードにキセキを使えば、\nヒーローはさらに強くなるぞ！",
      "バトルに勝てない時は\nヒーローロードを進めてみよう\nジェムを使うことでヒーローの力を\n"
      "開放し、強化することができるぞ！",
      "ブーストチケットは、遊園地で\n困っているお客さんのおねがいを叶える\nことで入手することができるぞ！",
      "遊園地のアトラクションをブースト\nすると、ヒーローロードで使用する\nジェムを入手することができるぞ！",
      "コインガチャで手に入るカードは後日、\nプレミアスカウトに追加されるぞ！",
      "出撃を繰り返してパークコインを\n集めよう。コインガチャでは\nSSRカードがゲットできるかも！？",
      "ヒーローボタンからヒーローロードを\n選択し、ヒーローを開花させよう！\n"
      "ヒーローを開花させるとステータスが\n大幅にアップし、絵柄が変化するぞ！",
      "ヒーローショーの合同公演はキセキが\n多くゲットできる。ただし出撃は\n発生しないので注意しよう！",
      "エリアレベルが上がらない時は\n大切なお願いをクリアしてみよう！",
      "時計アイコンをタップすると\nタイムアトラクションの待ち時間を\n"
      "短縮できる。ただし回数には制限が\nあるので注意しよう！",
  };
};

Lasting<Tips> tips;
}  // namespace

// ---- transfers ------------------------------------------------------------------------------------------------------
void DownLoadProgressBar::AddMaxCount() {
  GetObject().SetActive(true);
  if (isEnd) {
    isEnd = false;
    endProgress.Stop();
  }
  ++maxCount;
  UpdateProgressBar();
}

void DownLoadProgressBar::AddCurrentCount() {
  if (currentCount == maxCount) return;  // it began before the bar was dismissed
  ++currentCount;
  UpdateProgressBar();
}

void DownLoadProgressBar::UpdateProgressBar() {
  progressBar->fill = maxCount > 0 ? std::min(1.f, float(currentCount) / float(maxCount)) : 1;
  const float megabytes = std::round(float(donwloadSize) / 1048576 * 10) / 10;
  progressNum->text = fmt::format("{}/{}", currentCount, maxCount);
  if (megabytes > 0) progressNum->text += fmt::format("({}MB)", megabytes);  // requests have no size
  if (currentCount == maxCount && !isEnd) endProgress = TaskManager::StartCoroutine(EndProgressBar());
}

Task DownLoadProgressBar::EndProgressBar() {
  isEnd = true;
  co_await Seconds(1);
  isEnd = false;
  if (currentCount == maxCount) Clear();
}

void DownLoadProgressBar::Dismiss() {
  endProgress.Stop();
  isEnd = false;
  Clear();
}

void DownLoadProgressBar::Clear() {
  currentCount = maxCount = 0;
  donwloadSize = 0;
  GetObject().SetActive(false);
}

// ---- the long downloads ---------------------------------------------------------------------------------------------
void PreloadingProgressBar::UpdateByteNum(std::int64_t max, std::int64_t now, std::optional<std::string> unit) {
  auto megabytes = [](std::int64_t bytes) { return float(bytes) * (1 / 1024.f) * (1 / 1024.f); };
  progressNum->text = unit ? fmt::format("{} / {}{}", now, max, *unit)
                           : fmt::format("{:.2f} / {:.2f}MB", megabytes(now), megabytes(max));
  progressBar->fill = max > 0 ? float(now) / float(max) : 0;
}

void PreloadingProgressBar::UpdatePercentNum(float progress) {
  progressNum->text = fmt::format("{}%", int(progress * 100));
  progressBar->fill = progress;
}

void PreloadingProgressBar::OnDisable() {
  if (team) team->SetActive(false);
}

void PreloadingTeamScreen::OnEnable() {
  page = 0;
  Turn(0);
  bg->SetActive(true);
  LoadingManager::SetModalActive(false);  // or nobody could tap the arrows
}

// Not when the whole screen has gone.
void PreloadingTeamScreen::OnDisable() { LoadingManager::SetModalActive(*LoadingManager::inLoading); }

void PreloadingTeamScreen::OnLeftArrowBtn() { Turn(-1); }

void PreloadingTeamScreen::OnRightArrowBtn() { Turn(1); }

void PreloadingTeamScreen::Turn(int by) {
  const int pages = int(teamImageList.size());
  if (pages == 0) return;
  page = (page + by + pages) % pages;
  UpDateUI();
}

void PreloadingTeamScreen::UpDateUI() { image->picture = teamImageList[std::size_t(page)]; }

// ---- the looks ------------------------------------------------------------------------------------------------------
void LoadingUI::Initialize(Type type) {
  revealing.Stop();
  SetLateOpacity(1);
  if (TutorialGo) TutorialGo->SetActive(false);
  if (!(type == Type::PRE_LOADING && currentLoadingType == Type::FULL_SCREEN_LOADING)) BGGo->SetActive(false);
  for (auto& group : {BattleGo, LightweightGo, FullScreenGo, TipsGo, TipsTextGo, PreloadingProgressGo})
    group->SetActive(false);

  auto show = [](std::initializer_list<Ref<Object>> groups) {
    for (auto& group : groups) group->SetActive(true);
  };
  switch (type) {
    case Type::RESOURCE_DOWNLOAD: show({LightweightGo}); break;
    case Type::BATTLE_LOADING: show({LightweightGo, BattleGo}); break;
    case Type::LIGHTWEIGHT_LOADING:
    case Type::HEAVY_LOADING: show({BGGo, LightweightGo}); break;
    case Type::FULL_SCREEN_LOADING:
      SetTipsText();
      show({FullScreenGo, TipsGo, TipsTextGo, BGGo, LightweightGo});
      break;
    case Type::PRE_LOADING: ShowPreloading(); break;
    default: break;
  }
  currentLoadingType = type;
}

void LoadingUI::ShowLate() { revealing = StartTask(RevealLate()); }

Task LoadingUI::RevealLate() {
  constexpr double kUnseen = .7, kFade = .2;  // seconds; the first outlasts the fade-out of a quick request
  const double from = Clock::realTime + kUnseen;
  for (; Clock::realTime < from + kFade; co_await NextFrame())
    SetLateOpacity(float(std::max(0., Clock::realTime - from) / kFade));
  SetLateOpacity(1);
}

void LoadingUI::SetLateOpacity(float opacity) {
  for (const Ref<Group>& part : lateParts) part->opacity = opacity;
}

void LoadingUI::ShowPreloading() {
  progressBar->Dismiss();  // the large one tells of everything that comes now
  for (auto& group : {FullScreenGo, LightweightGo, PreloadingProgressGo}) group->SetActive(true);
  preloadingProgressBar = PreloadingProgressGo->GetBelow<PreloadingProgressBar>(WithHidden);
  auto* user = OwnUser();
  if (user && user->seq_no != GameConst::Game::TUTORIAL_FINISHED) PreloadingTeamGo->SetActive(true);
}

void LoadingUI::SetTipsText() {
  Ref<Text> text = TipsTextGo->GetBelow<Text>(WithHidden);
  if (!text) return;
  auto& all = tips->texts;
  const auto drawn = all.begin() + Random::LookInt(0, int(all.size()) - 1);
  text->text = *drawn;
  std::rotate(drawn, drawn + 1, all.end());
}

Ref<LoadingView> LoadingUI::Battle() {
  return currentLoadingType == Type::BATTLE_LOADING ? BattleGo->Get<LoadingView>() : Ref<LoadingView>();
}

void LoadingUI::UpdateProgress(float ratio) {
  if (Ref<LoadingView> battle = Battle()) battle->UpdateProgressBar(ratio);
}

Task LoadingUI::WaitForLoading(bool isWait) {
  if (Ref<LoadingView> battle = Battle()) co_await battle->StartTask(battle->WaitForLoadAllResources(isWait));
}

void LoadingUI::OnHide() {
  if (Ref<LoadingView> battle = Battle()) battle->OnHide();
}

void LoadingUI::UpdatePreloadingProgress(std::int64_t max, std::int64_t now, std::optional<std::string> unit) {
  if (preloadingProgressBar) preloadingProgressBar->UpdateByteNum(max, now, unit);
}

void LoadingUI::UpdatePreloadingProgress(float progress) {
  ShowPreloading();
  if (preloadingProgressBar) preloadingProgressBar->UpdatePercentNum(progress);
}

void LoadingUI::HideProgressOnly() { PreloadingProgressGo->SetActive(false); }
