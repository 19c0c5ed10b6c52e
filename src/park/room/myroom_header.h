#pragma once
#include "app/singleton.h"

// A strip of counters for a room that is shown without the game's header.
class MyroomHeader : public SingletonMonoBehavior<MyroomHeader> {
 public:
  FIELDS(bpNum, rankNum, kisekiNum, diaNum, rankGauge)
  Ref<Text> bpNum, rankNum, kisekiNum, diaNum;
  Ref<Image> rankGauge;

  // All counters anew.
  static void Draw();

  // Shows the battle points now, and again every 30 seconds.
  static void BpCheck();

 private:
  void ShowBp();

  TaskHandle bpTimer_;
};
