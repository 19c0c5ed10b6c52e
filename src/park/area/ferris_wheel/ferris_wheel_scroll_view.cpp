#include "park/area/ferris_wheel/ferris_wheel_scroll_view.h"

#include <cmath>

#include "app/common_utility.h"
#include "assets/audio_manager.h"
#include "ui/loop_scroll.h"

REGISTER(FerrisWheel::FerrisWheelScrollViewCell, Component)
REGISTER(FerrisWheel::FerrisWheelScrollView, Component)

namespace FerrisWheel {
namespace {
constexpr int kCellsBeside = 3;  // at each side of the chosen one
constexpr int kCells = 2 * kCellsBeside + 1;
constexpr float kCellsPerRound = 4;  // of the wheel's clip

void Scrub(Ref<Animator> animator, float time) {
  animator->speed = 0;
  animator->Play("scroll", 0, time);
}
}  // namespace

void FerrisWheelScrollViewCell::OnCreate() {
  Ref<Rect> rect = Get<Rect>();
  rect->at.min = {0, 0};
  rect->at.max = {1, 1};
  rect->pos = {};
  UpdatePosition(0);
}

void FerrisWheelScrollViewCell::UpdateContent(const FerrisWheelCellDto& cell) {
  unit->picture = cell.UnitTex;
  unit->SetEnabled(bool(cell.UnitTex));
  gondora->picture = cell.GondoraTex;
  gondora->SetEnabled(bool(cell.GondoraTex));
  unitID = cell.UnitID;
}

void FerrisWheelScrollViewCell::UpdatePosition(float position) { Scrub(animator, position); }

void FerrisWheelScrollView::OnCreate() {
  scrollPositionController->moved.Add({this, [this](float) { UpdateCells(); }});
  scrollPositionController->changed.Add({this, &FerrisWheelScrollView::OnChangeIndex});
}

void FerrisWheelScrollView::OnUpdate() { SetFerrisWheelPosSet(); }

void FerrisWheelScrollView::UpdateData(std::vector<FerrisWheelCellDto> cells) {
  cellData_ = std::move(cells);
  scrollPositionController->count = int(cellData_.size());
  scrollPositionController->SetEnabled(!cellData_.empty());
  while (cells_.size() < kCells) cells_.push_back(Copy(cellBase, cellContainer)->Get<FerrisWheelScrollViewCell>());
  cellContainer->SetActive(!cellData_.empty());
  UpdateCells();
}

void FerrisWheelScrollView::UpdateCells() {
  if (cellData_.empty()) return;
  const float position = GetCurrentPosition();
  const int leftmost = int(std::lround(position)) - kCellsBeside;
  for (int i = 0; i < kCells; ++i) {
    const int entry = leftmost + i;
    cells_[i]->UpdateContent(cellData_[CommonUtility::Mod(entry, int(cellData_.size()))]);
    cells_[i]->UpdatePosition(.5f + (float(entry) - position) / kCells);
  }
  SetFerrisWheelPosSet();
}

void FerrisWheelScrollView::DefaultSelection(int index) {
  AudioManager::Stop("SE_Common");
  scrollPositionController->ScrollTo(index, 0);
}

void FerrisWheelScrollView::UpdateSelection(int index) { scrollPositionController->ScrollTo(index, scrollToDuration); }

void FerrisWheelScrollView::SetChangeIndexCallback(Callback<void(int)> action) { onChangeIndexCallback = action; }

void FerrisWheelScrollView::OnChangeIndex(int index) { onChangeIndexCallback(index); }

bool FerrisWheelScrollView::IsMove() const { return scrollPositionController->Moving(); }

int FerrisWheelScrollView::GetIndex() const { return scrollPositionController->Index(); }

float FerrisWheelScrollView::GetCurrentPosition() const { return scrollPositionController->Travelled(); }

void FerrisWheelScrollView::SetFerrisWheelPosSet() {
  const float rounds = GetCurrentPosition() / kCellsPerRound;
  Scrub(ferrisWheelMainAnime, rounds - std::floor(rounds));
}
}  // namespace FerrisWheel
