#include "app/start/title_menu.h"
#include "app/task_manager.h"
#include "assets/popup_cache.h"
#include "home/web/support_popups.h"
#include "ui/pop_up_manager.h"

REGISTER(PopupTitleMenu, Component)

namespace {
Task ClearCache() {
  co_await NextFrame();
  PopUpManager::OpenPopUp<PopupCacheExecution>(PopUpManager::PopUpType::CacheExecution)->Initialize();
}
}  // namespace

void PopupTitleMenu::OpenTitleMenuPopUp(Callback<void()> playMovie) {
  action_ = std::move(playMovie);
  if (VideoRawImage) VideoRawImage->SetEnabled(false);
  moveBtn->clicked.Set({this, &PopupTitleMenu::OnClickMoveBtn});
  CacheBtn->clicked.Set({this, &PopupTitleMenu::OnClickCacheBtn});
  supportBtn->clicked.Set({this, &PopupTitleMenu::OnClickSupportBtn});
}

void PopupTitleMenu::OnClickMoveBtn() {
  PopUpManager::CloseAllPopUp();
  action_();
}

void PopupTitleMenu::OnClickCacheBtn() {
  PopUpManager::OpenPopUp(PopUpManager::PopUpType::CacheClearCheck, {},
                          {anyone, [] { TaskManager::StartCoroutine(ClearCache()); }});
}

void PopupTitleMenu::OnClickSupportBtn() {
  PopUpManager::OpenPopUp<PopUpSupportIndex>(PopUpManager::PopUpType::SupportIndex)->Initialize();
}
