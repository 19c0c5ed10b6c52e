#include "park/area/ferris_wheel/ferris_wheel_panel.h"

#include <fmt/format.h>

#include <cmath>
#include <set>

#include "app/common_utility.h"
#include "app/completion_counter.h"
#include "assets/asset_bundle_manager.h"
#include "assets/audio_manager.h"
#include "net/client_api.h"
#include "net/own_rows.h"
#include "net/records/player.h"
#include "park/area/ferris_wheel/ferris_wheel_scene.h"
#include "park/area/ferris_wheel/kiseki_ui.h"

REGISTER(FerrisWheelPanel, AppFw::PanelBase, AddIndex)

namespace ClientAPI = Utility::ClientAPI;

namespace {
constexpr int kFirstHero = 201;
constexpr const char* kPictures = "Assets/AssetBundle/Images/Park/FerrisWheel";
}  // namespace

Task FerrisWheelPanel::DoAwake() { co_await NextFrame(); }

Task FerrisWheelPanel::OnBusiness() {
  co_await FerrisWheelScene::UpdateData();
  ShowTimeOfDay();
  const int remembered = Prefs().Integer(GONDORA_UNIT_ID, kFirstHero);
  cellList.clear();
  UnitIndex = 0;
  for (const DB::UserGondola* gondola : OwnRows<DB::UserGondola>()) {
    const int index = int(cellList.size());
    if (gondola->unit_id == remembered) UnitIndex = index;
    cellList.push_back({fmt::format("Cell {}", index), gondola->unit_id, {}, {}});
  }
  Ref<Utility::CompletionCounter> loads = Utility::CompletionCounter::Create({this, &FerrisWheelPanel::Build});
  LoadPictures(loads);
  co_await Until([loads] { return loads->Count() <= 0; });
  co_await NextFrame();
}

void FerrisWheelPanel::ShowTimeOfDay() {
  const int shown = ClientAPI::GetTimeStatus() == Utility::Const::TimeStatus::NIGHT ? 1 : 0;
  for (int i : {0, 1}) {
    timeObjList.at(i)->SetActive(i == shown);
    arrowObjList.at(i)->SetActive(i == shown);
  }
}

void FerrisWheelPanel::LoadPictures(Ref<Utility::CompletionCounter> loads) {
  std::set<int> teams;
  for (int i = 0; i < std::ssize(cellList); ++i) {
    const std::string path = fmt::format("{}/FerrisWheelUnit{:03}.png", kPictures, cellList[i].UnitID);
    StartTask(LoadInto(this, &FerrisWheelPanel::unitTexDic, i, path, loads));
    teams.insert(ClientAPI::GetTeamIDFromUnitID(cellList[i].UnitID));
  }
  for (int team : teams) {
    const std::string path = fmt::format("{}/FerrisWheelGondora{}.png", kPictures, team);
    StartTask(LoadInto(this, &FerrisWheelPanel::gondoraDic, team, path, loads));
  }
}

// A picture that cannot be had counts as loaded: the wheel is built without it.
Task FerrisWheelPanel::LoadInto(Ref<FerrisWheelPanel> panel, Pictures FerrisWheelPanel::* pictures, int key,
                                std::string path, Ref<Utility::CompletionCounter> loads) {
  loads->Increment();
  const Shared<Picture> picture = co_await AssetBundleManager::LoadPicture(path);
  (panel.Get()->*pictures)[key] = picture;
  loads->Decrement();
}

void FerrisWheelPanel::Build() {
  for (int i = 0; i < std::ssize(cellList); ++i) {
    cellList[i].UnitTex = unitTexDic[i];
    cellList[i].GondoraTex = gondoraDic[ClientAPI::GetTeamIDFromUnitID(cellList[i].UnitID)];
  }
  scrollView->SetEnabled(true);
  scrollView->UpdateData(cellList);
  if (cellList.empty()) return kisekiUI->ShowNobody();
  scrollView->SetChangeIndexCallback({this, &FerrisWheelPanel::ShowGondola});
  scrollView->DefaultSelection(UnitIndex);
  ShowGondola(UnitIndex);
}

void FerrisWheelPanel::ShowGondola(int index) {
  kisekiUI->UpdateInfo(cellList.at(GetLoopIndex(index, int(cellList.size()))).UnitID);
}

void FerrisWheelPanel::DoUpdate() {
  if (cellList.empty()) return;
  if (scrollView->IsMove() != preMove) OnMoveChanged(!preMove);
  const float count = float(cellList.size());
  kisekiUI->SetSeekBar(std::fmod(scrollView->GetCurrentPosition(), count) / count);
}

void FerrisWheelPanel::OnMoveChanged(bool moves) {
  preMove = moves;
  for (const Ref<Object>& part : uiObj) part->SetActive(!moves);
  if (!moves) return;
  if (!firstMoveFlg) AudioManager::Play("SE_Common", "GAME_SE_03PRK_0005_LvUp_Slide");
  firstMoveFlg = false;
}

void FerrisWheelPanel::AddIndex(int value) {
  firstMoveFlg = true;
  scrollView->UpdateSelection(scrollView->GetIndex() + value);
}

int FerrisWheelPanel::GetLoopIndex(int index, int length) {
  return length > 0 ? CommonUtility::Mod(index, length) : index;
}
