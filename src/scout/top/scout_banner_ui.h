#pragma once
#include "scout/scout_data.h"

// A scout in the list of the scout screen.
class ScoutBannerUI : public Component {
 public:
  FIELDS(OnSelect, OffSelect, selectBannerImage, bannerImage)
  void Initialize(Shared<::ScoutData>);
  void UpdateSelecte(bool select);
  void UpdateImageSize(float x, float y);
  void OnBannerBtnClicked();

  Shared<::ScoutData> ScoutData;

 private:
  Ref<Object> OnSelect, OffSelect;
  Ref<Image> selectBannerImage, bannerImage;
};
