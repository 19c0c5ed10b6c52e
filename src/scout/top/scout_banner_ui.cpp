#include "scout/top/scout_banner_ui.h"

#include <fmt/format.h>

#include "assets/asset_bundle_manager.h"
#include "scout/top/scout_top_panel.h"

REGISTER(ScoutBannerUI, Component, OnBannerBtnClicked)

void ScoutBannerUI::Initialize(Shared<::ScoutData> scout) {
  ScoutData = scout;
  for (Ref<Image> image : {selectBannerImage, bannerImage})
    AssetBundleManager::GetTexture(fmt::format("Assets/AssetBundle/Images/Banner/M/BnrMGacha{}.png", scout->ScoutID),
                                   image);
}

void ScoutBannerUI::UpdateSelecte(bool select) {
  OnSelect->SetActive(select);
  OffSelect->SetActive(!select);
}

void ScoutBannerUI::UpdateImageSize(float x, float y) {
  for (Ref<Image> image : {selectBannerImage, bannerImage}) image->Get<Rect>()->size = {x, y};
}

void ScoutBannerUI::OnBannerBtnClicked() {
  if (!OnSelect->Active()) GetObject().GetAbove<ScoutTopPanel>()->OnSelectBanner(this);
}
