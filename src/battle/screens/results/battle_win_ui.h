#pragma once
#include "app/engine.h"

// The first view after a victory. Its object also carries the LvUpSliderAnimManager and the BattleRankUpUI.
class BattleWinUI : public Component {
 public:
  FIELDS()

  // A hero has spoken of trust on this screen, or is going to: the others keep quiet.
  bool playTrustUpVoice = false;
};
