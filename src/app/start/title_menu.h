#pragma once
#include "app/engine.h"

// Popup TitleMenu: the park's film, clearing the cache, help.
class PopupTitleMenu : public Component {
 public:
  FIELDS(moveBtn, CacheBtn, supportBtn, VideoRawImage)
  Ref<Button> moveBtn, CacheBtn, supportBtn;
  Ref<RawImage> VideoRawImage;  // a film behind the buttons, off since there is one in full size
  void OpenTitleMenuPopUp(Callback<void()> playMovie);

 private:
  void OnClickMoveBtn();
  void OnClickCacheBtn();
  void OnClickSupportBtn();
  Callback<void()> action_;
};
