#include "battle/screens/battle_loading_ui.h"

#include <cmath>

#include "assetfw/brisklet.h"

REGISTER(BattleLoadingUI, LoadingView)

void BattleLoadingUI::UpdateProgressBar(float ratio) {
  Get<Text>("ProgressNum")->text = std::to_string(int(std::floor(ratio * 100))) + "％";
  Get<Image>("Gauge/Slc_Gauge")->fill = ratio;
}

Task BattleLoadingUI::WaitForLoadAllResources(bool isWait) {
  UpdateProgressBar(isWait ? .8f : .5f);
  co_return;
}

void BattleLoadingUI::OnHide() { Brisklet::ClearAllIgnoreUnloadAssetBundle(); }
