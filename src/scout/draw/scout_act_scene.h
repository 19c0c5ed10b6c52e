#pragma once
#include "app/panel_base.h"
#include "scout/scout_act_info.h"

class ScoutActUI;

namespace Scout {
class ScoutActAnimeManager;
}

// Shows the draw that stands in ScoutActInfo: the ride, each card, the result.
class ScoutActScene : public AppFw::SceneBase {
 public:
  FIELDS()
  Task DoAwake() override;
  void DoStart() override;

  // Starts over, after the record has got new prizes.
  void Initialize();

  Scout::ScoutResultInfo ScoutResultInfo;
};

// What a tap and the skip button do at each stage of a draw.
class ScoutActPanel : public AppFw::PanelBase {
 public:
  // No show; it begins; it runs and can be hurried; the cards are shown one by one.
  MEMBER_ENUM(ScoutActState, NONE, WAIT, SHOW, FINAL)
  FIELDS(scoutActAnimeManager, skipGo, scoutActUI)

  Task DoAwake() override;
  Task OnBusiness() override;
  void DoUpdate() override;

  // Starts the show.
  void Initialize();

  // A show only goes forward, or back to NONE; from there only to WAIT. Other requests are ignored.
  void setScoutActState(ScoutActState);
  void SetScoutActStateWait();
  void SetScoutActStateShow();
  void SetScoutActStateFinal();

  void OnSkipBtnClicked();

  // The show is over: its characters go.
  void ResetScoutAct();

  ScoutActState scoutActState = ScoutActState::NONE;

 private:
  Ref<Scout::ScoutActAnimeManager> scoutActAnimeManager;
  Ref<Object> skipGo;
  Ref<ScoutActUI> scoutActUI;
  bool fastFlg = true;  // a tap may still hurry this show
};
